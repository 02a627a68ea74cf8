/*
 * Leads from the choice of a building to the finished construction. A choice or an upgrade button
 * goes through AskToBuild to a popup with the requirements and bonuses of the next level, and its
 * button starts the work in TownManager. While the slot is being built, another popup counts down
 * and sells the remaining time, until FinishBuilding ends the work with a toast. That popup looks
 * the slot up again at each tick, because the work may end while it is open.
 */
#include "Game/Screens/TownScreens/BuildPopups.h"

#include "Engine/Async/Timers.h"
#include "Game/Data/Blueprints/MiscParam.h"
#include "Game/Data/Constants/LocalizeKeys.h"
#include "Game/Rules/QuestModule/Signals.h"
#include "Game/Rules/Toasts/ToastMessageService.h"
#include "Game/Rules/TownModel/Signals.h"
#include "Game/Rules/UserData/UnlockManager.h"
#include "Game/Screens/TownScreens/SpeedUp.h"
#include "Kit/Localization/TextLocalizer.h"
#include "Kit/UIModule/Effects/FormatNumberHelper.h"
#include "Kit/UIModule/Effects/LoadImageHelper.h"
#include "Kit/UIModule/ScreenManager.h"

namespace Game {

namespace {

// Level 0 means that nothing stands yet: going from 0 to 1 is building, going from 1 to 2 is an
// upgrade.
std::string BuildWord(int level) { return level < 1 ? Texts::Build : Texts::Upgrade; }

// Calls `then` when the new popup is open: closing the old one first would bring back the main screen for a moment.
// Without the new popup, such as after a reload of the scene, the old one may be gone, too.
Task<> OpenBuilding(ScreenManager& screens, BuildingModel model, std::function<void()> then) {
    // Model and callback are parameters by value, so the coroutine still owns them after this
    // wait.
    const auto popup = co_await screens.OpenScreen<BuildOrUpgradeBuildingPresenter>(std::move(model));
    // The callback may be empty: the compact version passes none, as its panel stays open.
    if (then && popup->IsOpened()) then();
}

} // namespace

// ---- Choice of building

void BuildingItemPresenter::BindData(const BuildingItemModel& model) {
    View->Owner().Name = model.Building->Id;
    Localize(View->BuildingName, DefaultTable, model.Building->Name);
    // Shows the building as it will look first, at level 1, whatever may already stand elsewhere.
    View->BuildingIcon->Sprite = LoadImageHelper::LoadLocalSprite(model.Building->GetLevelRecord(1).IconPath);
    View->SelectedBackground->Owner().SetActive(model.IsSelected);
    View->SelectedMark->Owner().SetActive(model.IsSelected);
    View->UnselectedBackground->Owner().SetActive(!model.IsSelected);
    subscriptions += View->BuildingButton->OnClick.Subscribe(model.BuildAction);
}

Task<> BuildScreenPresenter::BindData(const BuildingPlotModel& plot) {
    BindFrame(plot);
    const auto offers = Offers(plot);
    // The first offer is selected from the start, so the player can go on without a tap in the
    // list.
    Show(plot, offers.empty() ? "" : offers.front()->Id);
    // The fade starts from the present alpha, and a popup that is bound again may have stopped
    // halfway through the last blinking.
    View->tapToCloseButton->Color.a = 1;
    blinking = Tween::Fade(View->tapToCloseButton->Owner(), 0, View->tapToCloseDuration).SetLoops(-1, ELoop::Yoyo);
    return {};
}

std::vector<const BuildingRecord*> BuildScreenPresenter::Offers(const BuildingPlotModel& plot) const {
    std::vector<const BuildingRecord*> offers;
    for (const auto& [id, building] : buildings) {
        // The building must be allowed in this slot, its feature unlocked if it has one, and its
        // number below the limit: with a MaxAmount of 2 it is offered while one stands, but no
        // longer with two.
        if (!rows.IsThisBuildingSlotRestricted(plot.townId, id, plot.buildingSlotIndex) &&
            (building.FeatureId.empty() || unlocks.IsFeatureUnlocked(building.FeatureId)) &&
            towns.GetBuildingCount(id, building.IsGlobalCount) < building.MaxAmount)
            offers.push_back(&building);
    }
    return offers;
}

// Runs for the first selection and again at each tap in the list. The offers are worked out anew
// each time, and the rows are replaced to move the mark.
void BuildScreenPresenter::Show(const BuildingPlotModel& plot, const std::string& selectedId) {
    std::vector<BuildingItemModel> models;
    for (const BuildingRecord* building : Offers(plot)) {
        models.push_back({building, building->Id == selectedId, [this, plot, id = building->Id] { Show(plot, id); }});
    }
    View->buildingListAdapter->InitItemAdapter(std::move(models));
    // Without a record there is nothing to build: the button is hidden and the description says
    // that no building is available.
    const BuildingRecord* selected = buildings.TryGetValue(selectedId);
    if (View->plot) View->plot->SetActive(!selected);
    View->buildButton->Owner().SetActive(selected); // hides a tutorial hand on it, too
    Localize(View->buildingDescription, DefaultTable,
             selected ? selected->GetLevelRecord(1).ShortDescription : Texts::NoAvailableBuilding);
    // Replaces the old callback, because this method runs at each selection. With added ones, a
    // single tap would ask for every building selected before.
    View->buildButton->OnClick.Replace(
        [this, plot, selectedId] { AskToBuild(towns, Screens(), plot, selectedId, [this] { CloseView(); }); });
}

// ---- Requirements and bonuses

Task<> BuildOrUpgradeBuildingPresenter::BindData(const BuildingModel& model) {
    BindFrame(model);
    const BuildingRecord& building = *model.buildingRecord;
    // Time, requirements and bonuses below belong to this level, while the header gets the present
    // one: a building at level 2 shows what 3 costs and brings. The caller must make sure that the
    // next level exists.
    const int next = model.level + 1;
    const BuildingLevelRecord& level = building.GetLevelRecord(next);
    View->buildTimeText->Value = FormatNumberHelper::ToTimeString(TimeSpan::Seconds(level.TimeToBuild));
    ShowPart(headerBuildingPresenter, *View->headerView, HeaderBuildingModel{building.Id, model.level});
    View->requireListAdapter->InitItemAdapter(RequirementRows(level.Requirements, requirements));
    View->bonusListAdapter->InitItemAdapter(BonusRows(towns.GetSpecificBuildingIdAndLevelBonus(building.Id, next)));
    Localize(View->buildButtonText, DefaultTable, BuildWord(model.level));
    View->buildButton->Interactable = towns.ValidateRequirements(building.Id, next);
    // Copies the action out of the model, which is only a reference here and may be gone when the
    // button is pressed.
    subscriptions += View->buildButton->OnClick.Subscribe([this, build = model.buildAction] {
        build();
        CloseView();
    });
    return {};
}

void AskToBuild(TownManager& towns, ScreenManager& screens, const BuildingPlotModel& plot,
                const std::string& buildingId, std::function<void()> then) {
    const BuildingSlot* slot = towns.GetBuildingSlotFromTown(plot.townId, plot.buildingSlotIndex);
    // A missing slot counts as level 0, so the popup offers level 1.
    const int level = slot ? slot->BuildingInfo.Level : 0;
    // The target level is fixed now: opened at level 2, the button asks for 3 even if it is
    // pressed much later. Plot and id are copied, since this function returns before that.
    BuildingModel model{
        level, &towns.GetBuildingRecord(buildingId), [&towns, plot, buildingId, level] {
            towns.StartBuildBuilding(plot.townId, plot.buildingSlotIndex, buildingId, level + 1).Forget();
        }};
    OpenBuilding(screens, std::move(model), std::move(then)).Forget();
}

Subscription BindUpgradeButton(Button& button, TownManager& towns, ScreenManager& screens,
                               const BuildingPlotModel& plot, std::function<void()> then) {
    // The slot must exist. `house` refers to data inside it, so the callback below copies the id
    // and lets AskToBuild read the level again at the time of the tap.
    const BuildingInfo& house = towns.GetBuildingSlotFromTown(plot.townId, plot.buildingSlotIndex)->BuildingInfo;
    // With a highest level of 5, the button is visible at level 4 and hidden at 5. This is decided
    // once, when the button is bound.
    button.Owner().SetActive(house.Level < towns.GetBuildingRecord(house.BuildingBlueprintId).GetMaxLevel());
    return button.OnClick.Subscribe([&towns, &screens, plot, id = house.BuildingBlueprintId, then = std::move(then)] {
        // Passes a copy of `then`, so the button still works if it is pressed again.
        AskToBuild(towns, screens, plot, id, then);
    });
}

// ---- Compact version

void UpgradeBuildingItemPresenter::BindData(const UpgradeBuildingItemModel& model) {
    const BuildingRecord& building = *model.buildingRecord;
    const bool canGrow = model.level < building.GetMaxLevel();
    // Level 2 points to 3; at the highest level the right side reads "Max".
    View->levelText->Value = Format("Level {0} <sprite name=\"RightArrow\"> {1}", model.level,
                                    canGrow ? std::to_string(model.level + 1) : "Max");
    View->levelText->Owner().SetActive(model.isViewFromUpgradePanel);
    View->nextLevelBonus->Owner().SetActive(model.isViewFromUpgradePanel && canGrow);
    // On a confirm panel this button starts the work itself, so the requirements must be met.
    // Elsewhere it only opens the popup that lists them and stays usable while some are missing.
    View->upgradeButton->Interactable =
        canGrow && (!View->isConfirmPanel || towns.ValidateRequirements(building.Id, model.level + 1));
    // The rest needs a next level. Without one the button is locked above and gets no callback.
    if (!canGrow) return;
    View->nextLevelBonus->InitItemAdapter(
        BonusRows(towns.GetSpecificBuildingIdAndLevelBonus(building.Id, model.level + 1)));
    Localize(View->buttonText, DefaultTable, BuildWord(model.level));
    subscriptions += View->upgradeButton->OnClick.Subscribe([this, model, isConfirmed = View->isConfirmPanel] {
        if (!isConfirmed) {
            OpenBuilding(screens, {model.level, model.buildingRecord, model.buildAction}, nullptr).Forget();
            return;
        }
        model.buildAction();
        model.closeView();
    });
}

// ---- Construction site

const BuildingSlot* InBuildPresenter::Site() const {
    // A missing slot and a finished building both give null. Callers must ask again and not keep
    // the pointer, because the state may change between two ticks.
    const BuildingSlot* slot = towns.GetBuildingSlotFromTown(Model->townId, Model->buildingSlotIndex);
    return slot && slot->SlotState == SlotState::Building ? slot : nullptr;
}

Task<> InBuildPresenter::BindData(const BuildingPlotModel& plot) {
    // Checked before anything is bound, so no timer starts for a site that is already finished.
    const BuildingSlot* site = Site();
    if (!site) { // finished while another screen was in front
        CloseView();
        return {};
    }
    BindFrame(plot);
    // The handler doesn't learn which slot has changed, so it asks whether its own site is still
    // being built.
    subscriptions += Signals().Subscribe<UpdateBuildingSlotEntitySignal>([this] {
        if (!Site()) CloseView();
    });
    const BuildingInfo& house = site->BuildingInfo;
    ShowPart(headerBuildingPresenter, *View->headerView,
             HeaderBuildingModel{house.BuildingBlueprintId, house.Level, true});
    View->bonusListAdapter->InitItemAdapter(
        BonusRows(towns.GetSpecificBuildingIdAndLevelBonus(house.BuildingBlueprintId, site->buildFinishLevel)));
    // The remaining seconds are never negative, so -1 makes the first tick write text and prices.
    // It must be set before the timer starts.
    shownSecond = -1;
    subscriptions += Timer::EveryFromNow(0.02, [this] { ShowTime(); });
    return {};
}

// The bar moves every frame; text and prices change once a second.
void InBuildPresenter::ShowTime() {
    const BuildingSlot* site = Site();
    if (!site) return;
    // The finish time may have passed while the slot is still in the Building state; the rest then
    // stays at 0.
    const double left = std::max(0.0, TimeSpan{site->buildFinishTime - Clock::UtcNow().Ticks}.TotalSeconds());
    const double total = towns.GetBuildingRecord(site->BuildingInfo.BuildingBlueprintId)
                             .GetLevelRecord(site->buildFinishLevel)
                             .TimeToBuild;
    // With 30 of 120 seconds left, the bar stands at 1 - 30 / 120 = 0.75. More time left than the
    // record gives is held at 0, and a building time of 0 shows a full bar without a division by
    // zero.
    View->filledTimeBar->FillAmount = total > 0 ? static_cast<float>(std::clamp(1 - left / total, 0.0, 1.0)) : 1;
    // Groups the ticks by second: 12.9 and 12.1 both give 13, so the later tick returns in the
    // next line.
    const auto second = static_cast<int64_t>(std::ceil(left));
    if (std::exchange(shownSecond, second) == second) return;
    View->finishTimeText->Value = FormatNumberHelper::ToTimeString(TimeSpan::Seconds(left));
    SellTimeOf(left);
}

void InBuildPresenter::SellTimeOf(double left) {
    // The popup may be closed and the building finished when the payment completes.
    auto bought = [&towns = towns, &toasts = toasts, plot = *Model](float seconds) {
        const BuildingSlot* slot = towns.GetBuildingSlotFromTown(plot.townId, plot.buildingSlotIndex);
        if (!slot || slot->SlotState != SlotState::Building) return;
        // With 500 seconds left, a purchase of 300 only shortens the work. With 300 or fewer left,
        // it finishes the building at once.
        if (TimeSpan{slot->buildFinishTime - Clock::UtcNow().Ticks}.TotalSeconds() > seconds) {
            towns.ReduceBuildTime(plot.townId, plot.buildingSlotIndex, seconds);
            return;
        }
        towns.Track(StaticValue::RequirementQuestStaticValue::FastForward, plot.townId);
        FinishBuilding(towns, toasts, plot);
    };
    // Both offers share the callback and the time left. They are set again each second, so that
    // they follow the countdown.
    SellTime(*View->fastFinishButton, shop, {params.SpeedUpBuildingPackageId}, left, bought);
    SellFilm(*View->watchAdsButton, shop, {params.SpeedUpBuildingAdsPackageId}, left, bought);
}

bool FinishBuilding(TownManager& towns, ToastMessageService& toasts, const BuildingPlotModel& plot) {
    const BuildingSlot* slot = towns.GetBuildingSlotFromTown(plot.townId, plot.buildingSlotIndex);
    // Must be read before the call below, which may change the level. Level 0 means a first
    // construction, anything above it an upgrade.
    const bool isUpgrade = slot && slot->BuildingInfo.Level > 0;
    // If nothing was finished, no toast appears and the caller learns it from the result.
    if (!towns.FinishBuildBuilding(plot.townId, plot.buildingSlotIndex)) return false;
    toasts.ShowText(isUpgrade ? Texts::ToastMesUpgradeSuccess : Texts::ToastMesBuildSuccess);
    return true;
}

void RegisterBuildPopups() {
    // UpgradeBuildingItemPresenter is no popup of its own, so only its view is registered.
    RegisterComponents<BuildingItemView, BuildingListItemAdapter, UpgradeBuildingItemView>();
    RegisterScreens<BuildScreenPresenter, BuildOrUpgradeBuildingPresenter, InBuildPresenter>();
}

} // namespace Game
