/*
 * Shows one hero with his figure, level, rarity and a miniature of his backpack, and lets the user
 * browse or switch heroes. BindData draws everything for one id, and ShowPack builds the miniature
 * out of cell and item pictures. Browsing and switching both end in the model's Refresh with the
 * id to show next. A hero the user doesn't own is drawn from blueprint values: grey, at level 1,
 * with the starter backpack.
 */
#include "Game/Screens/HeroScreens/HeroDetail.h"

#include "Engine/Async/Loop.h"
#include "Engine/UI/Image.h"
#include "Engine/UI/SkeletonGraphic.h"
#include "Game/Rules/Services/DeepLinks.h"
#include "Game/Rules/UserData/InventoryManager.h"
#include "Game/Rules/UserData/UserCommonManager.h"
#include "Game/Rules/UserData/UserDataManager.h"
#include "Game/World/CommonSystems/Components.h"
#include "Game/World/CommonSystems/WorldStart.h"
#include "Game/World/GameMode/GameMode.h"
#include "Game/World/WorldController/GameplayDataController.h"
#include "Game/World/WorldController/WayfarWorldController.h"
#include "Kit/Localization/TextLocalizer.h"

namespace Game {

void BackPackHeroScaler::SetScale(int width, int height) {
    // The tighter direction decides, so cells stay square. With factors 1, 4 and 4, an area of 5
    // by 4 cells gives min(0.8, 1) = 0.8. Both sizes must be at least 1.
    const float scale = scaleFactor * std::min(widthScaleFactor / static_cast<float>(width),
                                               heightScaleFactor / static_cast<float>(height));
    Owner().SetLocalScale({scale, scale, 1});
}

void BackPackHeroScaler::SetPosition(float widthCell, float heightCell) {
    // Uses the current scale, so SetScale has to run first.
    const float step = cellSize * Owner().LocalScale().x;
    Owner().Require<RectTransform>().AnchoredPosition =
        Vector2{widthCenterCell - widthCell, heightCenterCell - heightCell} * step;
}

void HeroRarityView::SetRarity(Rarity rarity) const {
    std::string name = EnumText(rarity);
    // Only the first letter is lowered; the rest must match the child's name as it is.
    name[0] = static_cast<char>(std::tolower(name[0]));
    for (const auto& sign : Owner().Children()) sign->SetActive(sign->Name == name);
}

void HeroDetailPresenter::BindData(const HeroDetailModel& model) {
    const CharacterRecord& record = characters.GetDataById(model.HeroId);
    const Character* hero = user.GetCharacter(model.HeroId);
    // The figure is loaded only when the path changes, so binding the same hero again doesn't
    // restart his animation. Wait holds up the binding until the data is there.
    if (View->imgCharacter->Address != record.ModelAssetPath) {
        View->imgCharacter->Address = record.ModelAssetPath;
        View->imgCharacter->SetData(Assets::Load<SkeletonData>(record.ModelAssetPath).Wait());
        View->imgCharacter->Animation().Set(0, View->imgCharacter->StartAnimation, true);
    }
    if (auto* figure = View->imgCharacter->Owner().Get<SkeletonGraphic>()) figure->GrayScale = !hero;
    Localize(View->heroName, DefaultTable, record.Name);
    View->heroLevel->Value = std::to_string(hero ? hero->CurrentLevel : 1);
    View->heroRarityView->SetRarity(record.HeroRarity);
    ShowPack(model.HeroId);

    const auto leaf = [&](Button& button, const std::string& heroId) {
        // An empty id means there is no neighbour on that side, and the button disappears. Both
        // are hidden too when the panel was opened from the inventory.
        button.Owner().SetActive(!model.IsOpenFromInventory && !heroId.empty());
        subscriptions += button.OnClick.Subscribe([refresh = model.Refresh, heroId] { refresh(heroId); });
    };
    leaf(*View->nextHeroButton, characters.GetNextHeroId(model.HeroId));
    leaf(*View->previousHeroButton, characters.GetPreviousHeroId(model.HeroId));
    // Heroes can't be switched during a run.
    const bool canSwitch = hero && hero != user.GetSelectedCharacter() && worlds && worlds->WorldInstance() &&
                           GameModeManager::IsOpenWorld(*worlds->WorldInstance());
    // SwitchTo uses the world without a check and relies on this condition to keep the button
    // hidden when there is none.
    View->switchToThisHeroButton->Owner().SetActive(!model.IsOpenFromInventory && canSwitch);
    View->allHeroesButton->Owner().SetActive(model.IsOpenFromInventory);
    subscriptions += View->allHeroesButton->OnClick.Subscribe([this] { signals.Fire(DeepLinkSignal{"bastion"}); });
    subscriptions += View->switchToThisHeroButton->OnClick.Subscribe([this, model] { SwitchTo(model).Forget(); });
}

void HeroDetailPresenter::Dispose() {
    BaseUIItemPresenter::Dispose();
    // SwitchTo takes its token from this source, so a switch still waiting belongs to the one
    // replaced here.
    shown = {};
}

void HeroDetailPresenter::Cheer() const {
    // The cheer plays once, and the looping start animation is queued behind it on the same track.
    View->imgCharacter->Animation().Set(0, "Win", false);
    View->imgCharacter->Animation().Queue(0, View->imgCharacter->StartAnimation, true);
}

// ---- Miniature of the backpack

void HeroDetailPresenter::ShowPack(const std::string& heroId) const {
    const Character* hero = user.GetCharacter(heroId);
    const float pitch = View->backPackHeroScaler->cellSize;
    const int columns = ToInt(params.BackpackMaximumSize.x), rows = ToInt(params.BackpackMaximumSize.y);
    const auto placeOf = [&](int column, int row) {
        // Gives a cell's centre relative to the grid's centre. With 9 columns, column 0 lies at -4
        // cells, column 4 at 0 and column 8 at +4; with 8 columns, column 0 lies at -3.5.
        return Vector2{static_cast<float>(2 * column - columns + 1), static_cast<float>(2 * row - rows + 1)} *
               (pitch / 2);
    };
    // Every binding builds the miniature anew, so the pieces of the last one go first.
    View->backPackHolder->DestroyChildren();
    const auto add = [&](Vector2 place, Vector2 size, Name sprite) -> Image& {
        Object& object = Object::Create("piece", View->backPackHolder);
        object.Require<RectTransform>().Pin({0.5f, 0.5f}, place, size);
        auto& picture = object.Add<Image>();
        picture.Sprite = sprite;
        picture.Touchable = false;
        return picture;
    };

    // The limits start the wrong way round, so the first cell sets all four.
    int left = columns, right = 0, bottom = rows, top = 0;
    std::map<int, Image*> cells;
    for (const int cell : hero ? hero->Backpack.CurrentBackpackSize : params.StarterBackPackSize) {
        // Cells are numbered row by row: with 9 columns, cell 20 is column 2 of row 2, both
        // counted from 0.
        const int column = cell % columns, row = cell / columns;
        left = std::min(left, column), right = std::max(right, column);
        bottom = std::min(bottom, row), top = std::max(top, row);
        cells[cell] = &add(placeOf(column, row), {pitch, pitch}, "slot_open");
    }
    for (const auto& [id, placement] : user.GetPresetItem(hero ? hero->Backpack.CurrentSelectedPreset : 0, heroId)) {
        const ItemRecord* record = inventory.FindItemRecord(placement.BlueprintId);
        // Items the user no longer has are skipped, but only for an owned hero. For others the
        // preset is a preview, drawn in each item's starting rarity.
        if (!record || !placement.OverLayItemSlots || (hero && !inventory.HaveItem(id))) continue;
        std::string rarity = EnumText(hero ? inventory.GetSpecificItem(id)->Rarity : record->StartItemRarity);
        rarity[0] = static_cast<char>(std::tolower(rarity[0]));
        // Bounds of the cells the item covers. The middle between its two corner cells is the
        // picture's centre: columns 2 and 3 give 2.5.
        int first = columns, last = 0, low = rows, high = 0;
        for (const BackPackCellData& cell : placement.OverLayItemSlots->GetList) {
            first = std::min(first, cell.Column), last = std::max(last, cell.Column);
            low = std::min(low, cell.Row), high = std::max(high, cell.Row);
            // Slots under the item take its rarity's colour; a covered cell that isn't unlocked
            // has no slot picture and is passed over.
            if (auto found = cells.find(cell.Index); found != cells.end()) found->second->Sprite = "slot_" + rarity;
        }
        // Same size and rotation as in the backpack.
        Image& picture =
            add((placeOf(first, low) + placeOf(last, high)) / 2, record->Size * (pitch * 0.9f), record->ViewAssetPath);
        picture.PreserveAspect = true;
        // Rotation is stored in quarter turns, so 3 means 270 degrees.
        picture.Owner().SetLocalEuler({0, 0, 90.f * static_cast<float>(placement.CurrentRotation)});
    }
    // Without cells the limits are still reversed and would give meaningless sizes.
    if (cells.empty()) return;
    // Both ends count: columns 3 to 5 are 3 cells. Their middle is 4, or 5 when counted from 1 as
    // SetPosition expects.
    View->backPackHeroScaler->SetScale(right - left + 1, top - bottom + 1);
    View->backPackHeroScaler->SetPosition(static_cast<float>(left + right) / 2 + 1,
                                          static_cast<float>(bottom + top) / 2 + 1);
}

// ---- Switching heroes

Task<> HeroDetailPresenter::SwitchTo(HeroDetailModel model) {
    // Taken before the wait, so that it belongs to the binding in which the tap was made.
    const CancelToken token = shown.Token();
    World& world = *worlds->WorldInstance();
    if (const Entity player = world.SingleOrNone<Present<MoveInputComponent>>())
        world.Edit<MoveInputComponent>(player).UnusedTime = 0;
    // The old character is removed before the respawn signal, since the lookup expects at most
    // one.
    if (const Entity old = world.SingleOrNone<Present<CharacterTag>>()) world.Destroy(old);
    signals.Fire(PlayerRespawnSingal{model.HeroId, common.GetLastTeleportPosition()});
    if (play) play->InitialiseGameplayData();
    co_await Frames(3, token); // the new hero's entity gets its bonuses in the second frame
    // The panel is redrawn only now, when the new hero is in place. `model` is the coroutine's own
    // copy, so it is still valid after the wait.
    model.Refresh(model.HeroId);
}

} // namespace Game
