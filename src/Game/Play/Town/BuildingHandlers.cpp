/*
 * Keeps the signs over the town's building slots up to date and reports what workers did. A sign
 * refreshes itself from Update once `nextLook` is due; signals and focus just make it due, and
 * Refresh sets the next time from the production. InBuild replaces this with a countdown that
 * finishes the building at its end. A system shows or hides the signs with the camera mode, and
 * WorkersReport gathers the workers' signals into one toast.
 */
#include "Game/Play/Town/BuildingHandlers.h"

#include "Engine/Async/Timers.h"
#include "Game/Rules/Services/AssetService.h"
#include "Game/Rules/Toasts/ToastMessageService.h"
#include "Game/Rules/TownModel/Signals.h"
#include "Game/Screens/TownScreens/BuildPopups.h"
#include "Game/Screens/TownScreens/TownScreens.h"
#include "Game/World/View/CameraController.h"
#include "Game/World/WorldController/WayfarWorldController.h"
#include "Kit/UIModule/Effects/FormatNumberHelper.h"
#include "Kit/UIModule/ScreenManager.h"

namespace Game {

// Needs at least one payout, which Refresh checks: the largest element of an empty list can't be
// read. Amounts of 5, 12 and 3 show the icon of the second, "12" and "+2".
void ShowPayout::Show(const std::vector<PayoutRecord>& payouts, const AssetService& assets) {
    const PayoutRecord& most = *std::ranges::max_element(payouts, {}, &PayoutRecord::PayoutAmount);
    icon->Sprite = assets.GetIcon(most.PayoutAssetId, most.AssetType);
    MostPayoutAmount->Value = Format("{0}", most.PayoutAmount);
    AdditionalPayout->Value = payouts.size() > 1 ? Format("+{0}", payouts.size() - 1) : "";
}

// ---- Building slots

void BaseBuildingInteractHandler::OnConstructed(TownManager& towns, ResourceGeneratorManager& production,
                                                ScreenManager& screens, ToastMessageService& toasts,
                                                const AssetService& assets) {
    this->towns = &towns;
    this->production = &production;
    this->screens = &screens;
    this->toasts = &toasts;
    this->assets = &assets;
}

void BaseBuildingInteractHandler::Awake() {
    // The panel is optional; a sign without one has nothing to claim.
    if (!claimPanel) return;
    claimPanel->btn->OnClick.Add([this] {
        production->ClaimAll(Type(), claimPanel->icon->Owner());
        Refresh();
    });
}

// Copies the slot's id and index, by which the handler finds the building from then on. An entity
// without the component is refused.
bool BaseBuildingInteractHandler::BindEntityInternal(World& world, Entity entity) {
    const auto* found = world.Find<InteractionButtonSlotComponent>(entity);
    if (found) plot = *found;
    return found;
}

void BaseBuildingInteractHandler::AfterBind() {
    // Refreshed in the next Update: when the signal arrives, the change may be incomplete.
    const auto look = [this] { nextLook = DateTime(); };
    // The first value of each state is skipped because the look at the end covers the present
    // state.
    for (ResourceCrafterData* crafter : production->GetResourceCrafterDatas(Type()))
        subscriptions += crafter->CraftState.SubscribeSkipFirst([look](CraftState) { look(); });
    if (auto* salvage = towns->GetBuildingType<ItemSalvageBuilding>(Type()))
        subscriptions += salvage->CraftState.SubscribeSkipFirst([look](CraftState) { look(); });
    look();
}

void BaseBuildingInteractHandler::OnEnterFocus() {
    InteractHandler::OnEnterFocus();
    nextLook = DateTime();
}

void BaseBuildingInteractHandler::Update() {
    // While the button's view isn't ready the time stays due, so the refresh is caught up in a
    // later frame and not lost.
    if (nextLook && buttonView && buttonView->IsReady() && Clock::UtcNow() >= *nextLook) Refresh();
}

void BaseBuildingInteractHandler::Refresh() {
    // Brings production up to now before the payouts are read, or the panel would show an old
    // state.
    production->RefreshResourceGeneratorSystem(Type());
    const auto payouts = production->GetPayouts(Type());
    if (claimPanel) {
        claimPanel->Owner().SetActive(!payouts.empty());
        if (!payouts.empty()) claimPanel->Show(payouts, *assets);
    }
    // The time of the next completion, so nothing is computed in the frames between.
    nextLook = production->GetNearestCompleteTime(Type());
}

void BaseBuildingInteractHandler::OnInteract() {
    // The camera setup is looked for on the parent of the sign's entity. Without a parent the
    // popup opens and the camera stays.
    if (const auto* owner = world->Find<Parent>(entity)) LookAtPlot(*world, owner->Value);
    OpenBuildingPopup(*screens, *towns, {plot.Id.ToString(), plot.Index});
}

// The camera returns when a gameplay screen is in front again.
void LookAtPlot(World& world, Entity plot) {
    auto* camera = SingleView<CameraController>(world);
    const auto* setup = world.Find<VirtualCameraSetup>(plot);
    if (!camera || !setup) return;
    const std::string state = setup->State.ToString();
    camera->TransitToState(state);
    if (camera->CurrentState.Get() != state) return; // the scene has no such camera
    camera->LookAndZoomAt(world.Get<WorldTransform>(plot).Position() + setup->Offset, setup->ZoomValue,
                          camera->CameraOfState(state), 0.01f);
}

// ---- Buildings under construction

void InBuild::AfterBind() {
    // Doesn't call the base version: a building under construction has no production to listen to.
    const BuildingSlot* slot = Plot();
    totalBuildTime = slot ? slot->buildFinishTime - Clock::UtcNow().Ticks : 0;
    nextLook = DateTime();
    buttonView->SetActiveButton(true);
}

void InBuild::Refresh() {
    const BuildingSlot* slot = Plot();
    // Without a slot or a construction there is nothing to count, and the polling stops.
    if (!slot || slot->SlotState != SlotState::Building) return nextLook.reset();
    const int64_t left = slot->buildFinishTime - Clock::UtcNow().Ticks;
    if (left <= 0) {
        // Cleared before the building is finished, so Update doesn't finish it a second time.
        nextLook.reset();
        FinishBuilding(*towns, *toasts, {plot.Id.ToString(), plot.Index});
        return;
    }
    nextLook = Clock::UtcNow() + TimeSpan::Seconds(0.25);
    timeToFinish->Value = FormatNumberHelper::ToTimeString({left});
    // With 60 seconds left at binding, 15 seconds left fill 0.75. The larger of both as divisor
    // keeps the result from going below 0 when the finish time was moved back, and avoids a
    // division by zero when no slot was found at binding.
    progressBar->FillAmount = 1 - static_cast<float>(left) / static_cast<float>(std::max(totalBuildTime, left));
}

// ---- Town overview, reports

namespace {

// Shows the signs of all plots while the camera is free (the town overview), and hides them afterwards, except beside the
// hero and over buildings in construction.
struct CheckToShowInteractiveBuildingSlotSystem final : System {
    static constexpr auto Order = In<WayfarFixedUpdateGroup>;

    void OnUpdate() override {
        const auto* camera = SingleView<CameraController>(world);
        const bool isOverview = camera && camera->CurrentMode.Get() == CameraMode::Free;
        // One more pass runs after the overview ends, to hide the signs. After that the loop over
        // all signs is saved.
        if (!isOverview && !wasOverview) return;
        wasOverview = isOverview;
        ForEach<With<InteractionButtonSlotComponent>>([isOverview](const ViewLink<InteractiveButton>& sign) {
            if (!sign.Value || !sign.Value->IsReady()) return;
            const InteractHandler& plot = *sign.Value->Handler();
            // Signs in construction count as shown in both modes, but CanShowButton has the last
            // word for them too.
            const bool isShown = isOverview || plot.IsFocused() || dynamic_cast<const InBuild*>(&plot);
            sign.Value->SetActiveButton(isShown && plot.CanShowButton());
        });
    }

private:
    bool wasOverview = false;
};

// Toast with what workers have gained and spent on their own while the player was away. All workers share one, since
// they report in the same frame and text toasts overlap. Shown once the main screen has been in front for a second:
// workers report while the game loads, and offers and rewards open first.
struct WorkersReport {
    WorkersReport(ToastMessageService& toasts, const AssetService& assets, ScreenManager& screens, SignalBus& signals)
        : toasts(toasts) {
        subscriptions += signals.Subscribe<WorkersPaidSignal>([&](const WorkersPaidSignal& work) {
            // Gains and costs of the same name are set off: 10 made and 4 used leave 6 in the
            // toast's gains.
            for (const PayoutRecord& payout : work.Payouts)
                changes[assets.GetLocalizedName(payout.PayoutAssetId, payout.AssetType)] += payout.PayoutAmount;
            for (const CostRecord& cost : work.Costs)
                changes[assets.GetLocalizedName(cost.CostAssetId, cost.PaymentType)] -= ToInt(cost.CostAmount);
            ShowSoon();
        });
        subscriptions += screens.CurrentActiveScreen.Subscribe([this](const ScreenManager::AnyScreen& front) {
            // Null for other screens, which then hold the toast back.
            isSeen = dynamic_cast<IMainPlayScreen*>(front.get());
            ShowSoon();
        });
    }

private:
    void ShowSoon() {
        // Replaces a waiting timer, so a further report or a change of screen starts the second
        // anew, and a covered main screen drops the timer while the changes are kept.
        showing = isSeen && !changes.empty() ? Timer::Once(1, [this] { Show(); }) : Subscription();
    }

    void Show() {
        std::string brought, spent;
        // The collected changes are taken out first, so later reports begin a new toast. Amounts
        // that cancel out to 0 are left out.
        for (const auto& [name, amount] : std::exchange(changes, {})) {
            std::string& list = amount > 0 ? brought : spent;
            if (amount != 0) list += Format("{0}{1} {2}", list.empty() ? "" : ", ", std::abs(amount), name);
        }
        // Gains alone show no toast.
        if (!spent.empty()) toasts.ShowText("toast_mes_workers_paid", brought, spent);
    }

    ToastMessageService& toasts;
    OrderedMap<std::string, int> changes; // by name: one worker's product may be another's material
    bool isSeen = false;                  // the main screen is in front
    Subscription showing;
    Subscriptions subscriptions;
};

} // namespace

void InstallBuildingHandlers(Container& project) {
    // No other class asks for it, so it has to be created at once to hear the signals.
    project.Bind<WorkersReport>().NonLazy();
    RegisterComponents<BaseBuildingInteractHandler, InBuild, ShowPayout>();
    project.Resolve<SystemList>().Add<CheckToShowInteractiveBuildingSlotSystem>();
}

} // namespace Game
