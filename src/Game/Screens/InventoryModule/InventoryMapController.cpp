/*
 * Turns items into views on the backpack grid and takes them off again. ShowPreset,
 * TakeFromStorage and PutOn all go through CreateHolderView, which fills in the view's data,
 * builds its pictures with CreateDisPlay and adds it to the shared list in Runtime. From then on
 * the view does the placing and removing itself. TakeOff leaves the work to the view if there is
 * one, and changes the profile directly otherwise.
 */
#include "Game/Screens/InventoryModule/InventoryMapController.h"

#include "Engine/Scene/Template.h"
#include "Engine/UI/RectTransform.h"
#include "Game/Data/Blueprints/MiscParam.h"
#include "Game/Rules/Services/AssetService.h"
#include "Game/Rules/UserData/BackpackShapes.h"
#include "Game/Rules/UserData/InventoryManager.h"
#include "Game/Rules/UserData/UserDataManager.h"
#include "Game/Screens/InventoryModule/InventoryRuntimeDataManager.h"
#include "Game/Screens/InventoryModule/InventorySignals.h"

namespace Game {

namespace {

constexpr float gridScale = 192; // screen units for each unit of the grid

Image& AddPicture(Object& parent, std::string_view name, Vector2 position, Vector2 size) {
    Object& object = Object::Create(name, &parent);
    auto& rect = object.Require<RectTransform>();
    rect.SizeDelta = size;
    rect.AnchoredPosition = position;
    rect.Sync();
    return object.Add<Image>();
}

} // namespace

Vector2 InventoryMapController::CellPitch() const {
    // With a ratio of 2 and a delta of 0.25, a pitch is 0.5 + 0.25 = 0.75 grid units, or 144
    // screen units.
    return (Vector2{1, 1} / Params.GridPositionRatio + Params.BagDeltaSize) * gridScale;
}

ItemHolderViewController& InventoryMapController::CreateHolderView(const BackpackItemData& placement, Object* parent) {
    // Only one view for each item, even if two fingers drag it at once.
    for (const auto& other : std::vector(Runtime.BackPackItemsList)) {
        // ReturnToStorage erases the view from BackPackItemsList, so the loop runs over a copy.
        if (other && other->ItemData.Id == placement.Id) other->ReturnToStorage();
    }
    auto& holder = Instantiate<ItemHolderViewController>(Params.ItemHolderViewControllerAddress, parent);
    holder.map = this;
    holder.ItemData = placement;
    holder.choosing = Signals.Subscribe<OnUpgradeBackpackSignal>(
        [&holder](OnUpgradeBackpackSignal news) { holder.isActive = !news.state; });
    // Reads BlueprintId and CurrentRotation, so ItemData must be set before.
    CreateDisPlay(holder);
    Runtime.BackPackItemsList.emplace_back(holder);
    return holder;
}

void InventoryMapController::ShowPreset() {
    for (const auto& [id, placement] : User.GetCurrentPreset())
        CreateHolderView(placement, Runtime.BackpackGridTransform).PutBack();
}

ItemHolderViewController& InventoryMapController::TakeFromStorage(const Item& item) {
    // A start cell of -1 stands for no place on the grid: PutBack would remove such a view, and
    // LetGo leaves it held.
    return CreateHolderView({item.Id, item.BlueprintId, ItemRotation::Up, -1}, Runtime.BackpackGridTransform);
}

void InventoryMapController::PutOn(const Item& item) {
    if (Runtime.BackpackGridTransform && !Runtime.InventoryMap.empty() && Inventory.HaveItem(item.Id))
        TakeFromStorage(item).SnapToAvailablePosition();
}

void InventoryMapController::TakeOff(const Item& item) {
    for (const auto& holder : Runtime.BackPackItemsList) {
        // ReturnToStorage changes the list, so the loop must end here.
        if (holder && holder->ItemData.Id == item.Id) return holder->ReturnToStorage();
    }
    // The backpack screen is closed.
    User.RemoveItemFromBackpack(item.Id);
    Inventory.ChangeItemEquipState(item.Id, false);
    Signals.Fire<RefreshInventorySignal>();
    Signals.Fire<RefreshCharacterTabSignal>();
    Signals.Fire<TriggerInventoryAbilitySignal>();
}

void InventoryMapController::CreateDisPlay(ItemHolderViewController& holder) {
    const ItemRecord& record = Assets.GetItemRecord(holder.ItemData.BlueprintId);
    const ItemShape shape = RotateShape(record.Shape, record.Size, holder.ItemData.CurrentRotation);
    const Vector2 pitch = CellPitch(), box{static_cast<float>(shape.Columns), static_cast<float>(shape.Rows)};
    Object& root = holder.Owner();
    root.DestroyChildren();
    holder.blocks.clear();
    holder.bonuses.clear();
    root.Require<RectTransform>().SetSize(pitch * box);

    // Each cell of the rotated box gets a block, even an empty one, so that blocks[i] belongs to
    // shape.Cells[i] and the first block marks the corner from which the view is snapped.
    for (int cell = 0; cell < shape.Columns * shape.Rows; ++cell) {
        const Vector2 place{static_cast<float>(cell % shape.Columns), static_cast<float>(cell / shape.Columns)};
        // Centres the box on the root: in 3 columns and 2 rows, cell 4 has place (1, 1), less (1,
        // 0.5) is (0, 0.5), so half a pitch along y from the centre.
        const Vector2 position = (place - (box - Vector2{1, 1}) / 2) * pitch;
        Image& block = AddPicture(root, "Block", position, pitch);
        block.Color = {0, 0, 0, 0};
        block.Radius = 14;
        block.Touchable = shape.Cells[cell] == 1; // items below the stars stay touchable
        holder.blocks.emplace_back(block);
        if (shape.Cells[cell] == 2 && !record.BonusPrefAddress.empty()) // bonus cell: an item on it gets a bonus
        {
            Object& star = Instantiate(record.BonusPrefAddress, &root);
            star.Require<RectTransform>().AnchoredPosition = position;
            holder.bonuses.push_back({Ref(star.Get<Image>()), cell / shape.Columns, cell % shape.Columns});
        }
    }
    // Same size as in the table; rotated with the item.
    const Vector2 gap = Params.BagDeltaSize * gridScale;
    // A width of n cells spans n pitches less one gap, as no gap follows the last cell. The
    // unrotated record.Size is right here because the turn comes from SetLocalEuler below.
    Image& picture = AddPicture(root, "Pack_" + holder.ItemData.BlueprintId, {}, pitch * record.Size - gap);
    picture.Sprite = record.ViewAssetPath;
    picture.PreserveAspect = true;
    picture.Touchable = false;
    picture.Owner().SetLocalEuler({0, 0, 90.f * static_cast<float>(holder.ItemData.CurrentRotation)});
    holder.picture = picture.Owner();
}

} // namespace Game
