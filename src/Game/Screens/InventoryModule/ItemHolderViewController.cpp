/*
 * Moves one item between storage, finger and backpack grid, driven by pointer events and by calls
 * from outside. A placed item is entered in the profile and owns the cells in overlay;
 * StartSetting takes both away, and Place writes them again. While held, the item is in
 * BackpackSettingState over the grid or in InventorySettingState at the finger. CheckValid has to
 * follow each move, because it sets the isValid and startCell that Place relies on.
 * ReturnToStorage and Remove destroy the view's object, so they end the handling of an event.
 */
#include "Game/Screens/InventoryModule/ItemHolderViewController.h"

#include "Engine/Base/Clock.h"
#include "Engine/UI/RectTransform.h"
#include "Game/Data/Constants/LocalizeKeys.h"
#include "Game/Rules/QuestModule/Signals.h"
#include "Game/Rules/Services/AssetService.h"
#include "Game/Rules/Settings/VibrateServices.h"
#include "Game/Rules/Sound/GameSoundServices.h"
#include "Game/Rules/Toasts/ToastMessageService.h"
#include "Game/Rules/UserData/BackpackShapes.h"
#include "Game/Rules/UserData/InventoryManager.h"
#include "Game/Rules/UserData/UserDataManager.h"
#include "Game/Screens/InventoryModule/InventoryMapController.h"
#include "Game/Screens/InventoryModule/InventoryRuntimeDataManager.h"
#include "Game/Screens/InventoryModule/InventorySignals.h"

namespace Game {

namespace {

const Color free{0, 1, 0, 0.45f}, taken{1, 0, 0, 0.45f}, unseen{0, 0, 0, 0};

}

// ---- Position on the grid

bool ItemHolderViewController::IsOverGrid(Vector2 pointer) const {
    return map->Runtime.GetBackpackBounds().Contains(pointer);
}

bool ItemHolderViewController::CheckValid(bool showMask) {
    auto& runtime = map->Runtime;
    const ItemRecord& record = map->Assets.GetItemRecord(ItemData.BlueprintId);
    const ItemShape shape = RotateShape(record.Shape, record.Size, ItemData.CurrentRotation);
    // Only the first block is matched by position. The others follow by row and column, so one
    // item can't be spread over cells that don't adjoin: with the corner at row 1, column 2 and a
    // shape 2 columns wide, block 3 lands on row 2, column 3.
    const BackpackCell* corner = blocks.empty() ? nullptr : runtime.NearestCell(blocks.front()->Owner().Position());
    isValid = corner != nullptr;
    startCell = corner ? corner->Data.Index : -1;
    for (size_t i = 0; i < blocks.size(); ++i) {
        const int row = static_cast<int>(i) / shape.Columns, column = static_cast<int>(i) % shape.Columns;
        const BackpackCell* cell =
            corner ? runtime.Cell(corner->Data.Row + row, corner->Data.Column + column) : nullptr;
        // The whole box must lie on the grid, but only solid cells need an unlocked, uncovered
        // cell below. The item's own overlay must be empty by now, or it would block itself.
        bool fits = cell != nullptr;
        if (shape.Cells[i] == 1) {
            fits = fits && cell->Data.IsUnlocked && !runtime.IsCovered(cell->Data.Index);
            blocks[i]->Color = !showMask ? unseen : fits ? free : taken;
        }
        // No early exit, since the remaining blocks still need their colour.
        isValid &= fits;
    }
    if (showMask) ShowBonuses();
    return isValid;
}

// Ignores other items, so a result means that only items, not locked cells or the edge of the
// grid, can be in the way at this corner. The corner must be a valid index.
std::optional<std::vector<int>> ItemHolderViewController::UnlockedCellsBelow(int corner) const {
    const ItemRecord& record = map->Assets.GetItemRecord(ItemData.BlueprintId);
    const ItemShape shape = RotateShape(record.Shape, record.Size, ItemData.CurrentRotation);
    const BackPackCellData start = map->Runtime.InventoryMap[corner].Data;
    std::vector<int> below;
    for (size_t i = 0; i < shape.Cells.size(); ++i) {
        const int row = static_cast<int>(i) / shape.Columns, column = static_cast<int>(i) % shape.Columns;
        const BackpackCell* cell = map->Runtime.Cell(start.Row + row, start.Column + column);
        // This is the empty optional, not an empty list of cells.
        if (!cell || (shape.Cells[i] == 1 && !cell->Data.IsUnlocked)) return {};
        if (shape.Cells[i] == 1) below.push_back(cell->Data.Index);
    }
    return below;
}

void ItemHolderViewController::ShowBonuses() {
    auto& runtime = map->Runtime;
    // A placed item goes by its saved cell, a held one by the corner from the last CheckValid.
    const int corner = state == EItemState::BackpackPlacedState ? ItemData.StarterSlotIndex : startCell;
    for (const Bonus& bonus : bonuses) {
        const BackpackCell* cell =
            corner < 0 ? nullptr
                       : runtime.Cell(corner / runtime.Columns + bonus.Row, corner % runtime.Columns + bonus.Column);
        // A star lights up when an item covers the cell below it. Held items don't count, because
        // their overlay is empty.
        const bool isLit = cell && runtime.IsCovered(cell->Data.Index);
        bonus.Star->Color = isLit ? Color{1, 0.85f, 0.3f, 1} : Color{1, 1, 1, 0.45f};
    }
}

// Shifts the whole view by the distance from its first block to the cell, since the view's own
// position is the centre of the box. With the block at (100, 100) and the cell at (130, 90), the
// view moves by (30, -10). Neither startCell nor isValid changes.
void ItemHolderViewController::SnapTo(int cell) {
    const auto& view = map->Runtime.InventoryMap[cell].View;
    if (view && !blocks.empty())
        Owner().SetPosition(Owner().Position() + view->Owner().Position() - blocks.front()->Owner().Position());
}

void ItemHolderViewController::SnapToNearestSlot() {
    const BackpackCell* cell = blocks.empty() ? nullptr : map->Runtime.NearestCell(blocks.front()->Owner().Position());
    if (cell) SnapTo(cell->Data.Index);
}

// Tries corners where all solid cells are unlocked first, nearest one first. Cells covered by
// other items are accepted, because OnPlaceItem can push those items out.
void ItemHolderViewController::SnapToUnlockedCells() {
    SnapToNearestSlot();
    if (blocks.empty()) return;
    const Vector3 corner = blocks.front()->Owner().Position();
    auto snapToNearest = [&](auto isPlace) {
        const BackpackCell* nearest = nullptr;
        float shortest = std::numeric_limits<float>::infinity();
        for (const BackpackCell& cell : map->Runtime.InventoryMap) {
            // A cell without a view gets the current shortest way and is skipped by the next test,
            // which also runs before the costlier isPlace.
            const float way = cell.View ? LengthSquared(cell.View->Owner().Position() - corner) : shortest;
            if (way >= shortest || !isPlace(cell.Data)) continue;
            nearest = &cell;
            shortest = way;
        }
        if (nearest) SnapTo(nearest->Data.Index);
        return nearest != nullptr;
    };
    const bool fits =
        snapToNearest([&](const BackPackCellData& cell) { return UnlockedCellsBelow(cell.Index).has_value(); });
    // Otherwise it stays where it can be seen, and covers no button.
    if (!fits) snapToNearest([](const BackPackCellData& cell) { return cell.IsUnlocked; });
}

void ItemHolderViewController::HandleDrag(Vector2 pointer) {
    Owner().SetAsLast();
    auto* parent = Owner().Parent()->Get<RectTransform>();
    // The pointer is converted into the parent's space, in which pointerOffset is measured, too.
    const Vector2 place = parent->ScreenToLocal(pointer) + pointerOffset;
    Owner().SetLocalPosition({place.x, place.y, 0});
}

// ---- Placing and removing

void ItemHolderViewController::Changed() const {
    map->Signals.Fire<RefreshInventorySignal>();
    map->Signals.Fire<RefreshCharacterTabSignal>();
    map->Signals.Fire<TriggerInventoryAbilitySignal>();
}

void ItemHolderViewController::Place() {
    if (!isValid) return;
    if (!map->Inventory.HaveItem(ItemData.Id)) { // sold or salvaged while held
        Remove();
        return SwitchFocusToOtherSettingItem();
    }
    const bool isWeapon = map->Assets.IsItemWeapon(ItemData.BlueprintId);
    map->Sounds.PlaySound(isWeapon ? StaticValue::SoundString::WeaponPutAudio
                                   : StaticValue::SoundString::EquipmentPutAudio);
    // Moves the view exactly onto the corner found by the last CheckValid, as it may have been let
    // go between cells.
    SnapTo(startCell);
    const ItemRecord& record = map->Assets.GetItemRecord(ItemData.BlueprintId);
    ItemOverlay cells =
        LayOutItem(record, startCell, ItemData.CurrentRotation, map->User.GetBackpack().BackpackMaxSize);
    overlay.clear();
    // The indices must be copied before cells.Item is moved into OnItemPlace below.
    for (const BackPackCellData& cell : cells.Item.GetList) overlay.push_back(cell.Index);
    // From here on, PutBack and LetGo lead back to this cell and rotation.
    ItemData.StarterSlotIndex = startCell;
    lastRotation = ItemData.CurrentRotation;

    map->Inventory.ChangeItemEquipState(ItemData.Id, true);
    map->User.AddItemToBackpack(ItemData.Id, ItemData.CurrentRotation, startCell, ItemData.BlueprintId);
    map->User.OnItemPlace(ItemData.Id, std::move(cells.Item), std::move(cells.Bonus));
    map->Signals.Fire(TrackingQuestSignal{StaticValue::RequirementQuestStaticValue::EquipInventoryItem,
                                          {ItemData.BlueprintId, EnumText(record.ItemType)},
                                          1});
    for (const auto& block : blocks) block->Color = unseen;
    SetPictureScale(1);
    SetActiveShake(false);
    map->Vibration.PlayPresetType(IFeatureVibrationPresetType::MediumImpact);
    TransitionTo(EItemState::BackpackPlacedState);
    // Fired once profile, overlay and state agree, so that listeners see the finished placement.
    Changed();
    if (map->Runtime.OnResetSlotImage) map->Runtime.OnResetSlotImage();
    SwitchFocusToOtherSettingItem();
}

void ItemHolderViewController::UnEquipItem() {
    // Frees the cells even if the preset doesn't hold the item. StarterSlotIndex and lastRotation
    // stay, so the item can still go back.
    overlay.clear();
    if (!map->User.GetCurrentPreset().contains(ItemData.Id)) return;
    map->User.RemoveItemFromBackpack(ItemData.Id);
    map->Inventory.ChangeItemEquipState(ItemData.Id, false);
}

void ItemHolderViewController::PushOut(ItemHolderViewController& other) {
    // Fires no refresh signals of its own, unlike ReturnToStorage.
    other.UnEquipItem();
    other.Remove();
}

void ItemHolderViewController::OnPlaceItem(bool showToast) {
    if (!CheckValid(true) && startCell >= 0) {
        // An item that blocks unlocked cells is moved to the storage; locked cells block for good.
        if (const auto below = UnlockedCellsBelow(startCell)) {
            // GetOverlayItemInSlots returns its own list, so PushOut may erase views from the
            // shared one during the loop.
            for (ItemHolderViewController* other : map->Runtime.GetOverlayItemInSlots(*below)) PushOut(*other);
            // The cells are free now, so isValid has to be worked out again.
            CheckValid(true);
        }
    }
    if (isValid) {
        Place();
    } else if (showToast) {
        map->Sounds.PlaySound("item_no_fit");
        map->Toasts.ShowText(Texts::ToastMesCannotPlace);
    }
}

// True means that the item is no longer held: it was placed, or its view was destroyed on the way
// to the storage. The caller must leave it alone then. False means that it is over the grid but
// doesn't fit.
bool ItemHolderViewController::CheckPlaceItem(Vector2 pointer) {
    if (!IsOverGrid(pointer)) {
        ReturnToStorage();
        return true;
    }
    if (!CheckValid(true)) return false;
    Place();
    return true;
}

void ItemHolderViewController::SnapToAvailablePosition() {
    auto& runtime = map->Runtime;
    // Goes by index with the current rotation only, so the first fit counts from the lower left
    // corner. SnapTo has to come first, as CheckValid reads the position of the first block.
    for (const BackpackCell& cell : runtime.InventoryMap) {
        SnapTo(cell.Data.Index);
        if (CheckValid(false)) return Place();
    }
    // Held above an unlocked cell: the frame doesn't show the locked ones.
    auto open = std::ranges::find_if(runtime.InventoryMap, [](const auto& cell) { return cell.Data.IsUnlocked; });
    if (open != runtime.InventoryMap.end()) SnapTo(open->Data.Index);
    StartSetting();
}

// Returns the item to its saved cell and rotation. A view still in state None just takes over its
// saved cells; a held one must claim them again through OnPlaceItem, which may push out items that
// lie there now. Without a valid cell the view is removed.
void ItemHolderViewController::PutBack() {
    const int cell = ItemData.StarterSlotIndex;
    if (cell < 0 || cell >= static_cast<int>(map->Runtime.InventoryMap.size())) {
        Remove();
        return SwitchFocusToOtherSettingItem();
    }
    if (state != EItemState::None && ItemData.CurrentRotation != lastRotation) {
        ItemData.CurrentRotation = lastRotation;
        map->CreateDisPlay(*this);
    }
    // Comes after CreateDisPlay, which replaces the block that SnapTo measures from.
    SnapTo(cell);
    if (state != EItemState::None) return OnPlaceItem(true);
    lastRotation = ItemData.CurrentRotation;
    if (ItemData.OverLayItemSlots) {
        for (const BackPackCellData& own : ItemData.OverLayItemSlots->GetList) overlay.push_back(own.Index);
    }
    TransitionTo(EItemState::BackpackPlacedState);
}

// Gentler than PutBack: it pushes nothing out, and an item whose old cells are covered by now
// stays held above them.
void ItemHolderViewController::LetGo() {
    const bool isHeld = state == EItemState::BackpackSettingState || state == EItemState::InventorySettingState;
    const int cell = ItemData.StarterSlotIndex;
    if (!isHeld || cell < 0 || cell >= static_cast<int>(map->Runtime.InventoryMap.size())) return;
    // exchange gives the rotation from before: if it was 1 and lastRotation is 0, the item is set
    // to 0 and rebuilt; if both are 0, nothing is rebuilt.
    if (std::exchange(ItemData.CurrentRotation, lastRotation) != lastRotation) map->CreateDisPlay(*this);
    SnapTo(cell);
    if (CheckValid(false)) Place();
}

void ItemHolderViewController::ReturnToStorage() {
    UnEquipItem();
    map->Sounds.PlaySound(StaticValue::SoundString::ItemRemoveAudio);
    Remove();
    // Comes after Remove, so that listeners no longer find this view in the list.
    Changed();
    if (map->Runtime.OnResetSlotImage) map->Runtime.OnResetSlotImage();
    SwitchFocusToOtherSettingItem();
}

void ItemHolderViewController::Remove() {
    // Changes the shared list, so a loop that can lead here must use a copy or stop at once.
    std::erase_if(map->Runtime.BackPackItemsList, [&](const auto& holder) { return holder.Get() == this; });
    Owner().Destroy();
}

void ItemHolderViewController::RotateItem() {
    map->Sounds.PlaySound("item_turn");
    // Rotation 3 is followed by 0. lastRotation stays until the item is placed, so PutBack can
    // undo the turns.
    ItemData.CurrentRotation = static_cast<ItemRotation>((static_cast<int>(ItemData.CurrentRotation) + 1) % 4);
    // Blocks and picture are new after this, so scale, position, colours and shake all have to be
    // set again, in this order.
    map->CreateDisPlay(*this);
    SetPictureScale(scaleMultiplier);
    SnapToUnlockedCells();
    SetActiveShake(true, CheckValid(true));
}

// ---- Held item

void ItemHolderViewController::DisableActive() {
    // While subscribed, the end of a cell selection would switch isActive on again.
    choosing = {};
    isActive = false;
}

void ItemHolderViewController::TransitionTo(EItemState next) {
    // Only leaving the state hides the buttons; entering it again keeps them as they are.
    if (state == EItemState::BackpackSettingState && next != state)
        map->Runtime.SetActiveFunctionButtonGroupView(false);
    state = next;
}

void ItemHolderViewController::StartSetting() {
    // Ends the long press, so Update doesn't start it a second time.
    pressed = -1;
    const bool isPickedUp = state == EItemState::BackpackPlacedState;
    if (isPickedUp) {
        // Has to precede CheckValid below, otherwise the item's own cells would count as covered.
        UnEquipItem();
        Changed();
        map->Sounds.PlaySound("item_take");
        map->Vibration.PlayPresetType(IFeatureVibrationPresetType::SoftImpact);
    }
    TransitionTo(EItemState::BackpackSettingState);
    if (map->Runtime.OnResetSlotImage) map->Runtime.OnResetSlotImage();
    // Other held items that fit where they are get placed.
    for (const auto& other : std::vector(map->Runtime.BackPackItemsList)) {
        if (other && other.Get() != this && other->state == EItemState::BackpackSettingState && other->CheckValid(true))
            other->Place();
    }
    SetActiveShake(isPickedUp, CheckValid(true));
    // Comes last, since Place on another item may have moved the focus.
    Focus();
}

void ItemHolderViewController::TakeIntoHand(Vector2 pointer) {
    // Divided by the parent's scale to look the same at each zoom: at scale 0.5 the gap is 80
    // local units, which shrink to 40.
    const float gap = 40 / Owner().Parent()->LocalScale().y; // between finger and item
    pointerOffset = {0, Owner().Get<RectTransform>()->Height() / 2 + gap};
    TransitionTo(EItemState::InventorySettingState);
    map->Runtime.CurrentSelectItemView = *this;
    SetPictureScale(scaleMultiplier);
    map->Vibration.PlayPresetType(IFeatureVibrationPresetType::SoftImpact);
    map->Signals.Fire(CreateItemViewPermissionSignal{false});
    HandleDrag(pointer);
}

void ItemHolderViewController::Focus() {
    Owner().SetAsLast();
    map->Runtime.SetActiveFunctionButtonGroupView(true);
    SetPictureScale(scaleMultiplier);
    map->Runtime.CurrentSelectItemView = *this;
    map->Signals.Fire(CreateItemViewPermissionSignal{false});
}

// Passes the focus to the first other item still held over the grid. Only when none is left do the
// list and the hero power get updated and the buttons disappear.
void ItemHolderViewController::SwitchFocusToOtherSettingItem() {
    for (const auto& other : map->Runtime.BackPackItemsList) {
        if (!other || other.Get() == this || other->state != EItemState::BackpackSettingState) continue;
        other->Focus();
        return other->SetActiveShake(true);
    }
    map->Runtime.CurrentSelectItemView = {};
    map->Signals.Fire(CreateItemViewPermissionSignal{true});
    map->Runtime.SetActiveFunctionButtonGroupView(false);
    map->User.CalculateCurrentHeroPower(true);
}

void ItemHolderViewController::SetPictureScale(float scale) {
    if (picture) Tween::Scale(*picture, Vector3{scale, scale, 1}, scaleDuration).SetEase(Ease::OutBack).SetUnscaled();
}

void ItemHolderViewController::SetActiveShake(bool active, bool isPulsing) {
    shake.Kill();
    if (!picture) return;
    // A shake killed halfway would leave the picture off its centre.
    picture->SetLocalPosition({});
    if (!active) return;
    // A pulse shows that the item fits, a sideways shake that it doesn't or that it waits.
    Tween move = isPulsing ? Tween::PunchScale(*picture, {0.1f, 0.1f, 0}, 0.15f)
                           : Tween::ShakePosition(*picture, {8, 0, 0}, 0.15f, 10, 1);
    shake = Sequence::Create()
                .AppendInterval(delayBetweenShakes)
                .Append(move)
                .AppendInterval(delayBetweenShakes)
                .SetLoops(-1)
                .SetUnscaled()
                .SetOwner(picture);
}

// ---- Input

void ItemHolderViewController::Update() {
    if (pressed < 0 || !isActive || state != EItemState::BackpackPlacedState) return;
    // With a threshold of 0.3, a press at 10.0 picks the item up at 10.3 without waiting for the
    // release.
    if (Clock::RealTime() - pressed >= hoverThreshold) StartSetting();
}

void ItemHolderViewController::OnPointerDown(PointerEvent& event) {
    if (isActive) pressed = event.PressTime;
}

void ItemHolderViewController::OnPointerUp(PointerEvent& event) {
    pressed = -1;
    // An item taken into the hand but never dragged is sent back here, as OnEndDrag handles only
    // drags.
    if (isActive && state == EItemState::InventorySettingState && !event.WasDragged) ReturnToStorage();
}

void ItemHolderViewController::OnPointerClick(PointerEvent& event) {
    if (!isActive) return;
    // The release that ends a long press also arrives as a click. It must not put down the item
    // that the press has just picked up.
    const bool wasHeld = Clock::RealTime() - event.PressTime >= hoverThreshold;
    if (state == EItemState::BackpackPlacedState) {
        if (map->Runtime.IsBackpackInEditMode()) return StartSetting();
        if (map->OpenDetailPopup) map->OpenDetailPopup(ItemData.Id);
    } else if (state == EItemState::BackpackSettingState && !wasHeld && !CheckPlaceItem(event.Position)) {
        StartSetting();
        // StartSetting leaves the shake off for an item that was already held.
        SetActiveShake(true);
    }
}

void ItemHolderViewController::OnBeginDrag(PointerEvent& event) {
    if (!isActive || state == EItemState::InventorySettingState) return;
    StartSetting();
    SetActiveShake(false);
    // Keeps the grabbed point under the finger.
    const Vector2 touched = Owner().Parent()->Get<RectTransform>()->ScreenToLocal(event.PressPosition);
    pointerOffset = Vector2{Owner().LocalPosition().x, Owner().LocalPosition().y} - touched;
}

void ItemHolderViewController::OnDrag(PointerEvent& event) {
    if (!isActive || state == EItemState::None || state == EItemState::BackpackPlacedState) return;
    // Starts from the finger each time, so the snapping below never adds up over several events.
    HandleDrag(event.Position);
    if (IsOverGrid(event.Position)) {
        if (state == EItemState::InventorySettingState) StartSetting();
        SnapToNearestSlot();
        // The buttons are needed only while the item doesn't fit; otherwise letting go places it.
        map->Runtime.SetActiveFunctionButtonGroupView(!CheckValid(true));
    } else {
        // Outside the grid there are no cells to mark, and letting go sends the item to the
        // storage.
        TransitionTo(EItemState::InventorySettingState);
        for (const auto& block : blocks) block->Color = unseen;
    }
}

void ItemHolderViewController::OnEndDrag(PointerEvent& event) {
    if (!isActive) return;
    if (state == EItemState::InventorySettingState) return ReturnToStorage();
    if (state == EItemState::BackpackSettingState && !CheckPlaceItem(event.Position)) {
        // The item didn't fit and stays held, so the buttons return for turning it or putting it
        // away.
        map->Runtime.SetActiveFunctionButtonGroupView(true);
        SetActiveShake(true);
    }
}

} // namespace Game
