/*
 * Runs the signs over the plots: a timed look at the town decides what a sign shows, and a tap
 * acts on what the last look found. The services must be set and the plot bound before the first
 * look. InBuild replaces the look with a countdown that also finishes the building.
 */
#include "Game/WayfarWorld/BaseBuilding/Interactive/BuildingHandlers.h"

#include "Engine/Async/Loop.h"
#include "Game/UIFeatures/Toasts/ToastMessageService.h"
#include "Game/WayfarWorld/BaseBuilding/Interactive/BuildingPopup.h"
#include "Game/WayfarWorld/View/CameraController.h"
#include "Kit/UIModule/Effects/FormatNumberHelper.h"
#include "Kit/UIModule/ScreenManager.h"
#include "Kit/Utilities/InjectionUtils.h"

namespace Game {

void BaseBuildingInteractHandler::OnConstructed(TownManager& towns, ResourceGeneratorManager& production,
                                                ScreenManager& screens, ToastMessageService& toasts) {
    this->towns = &towns;
    this->production = &production;
    this->screens = &screens;
    this->toasts = &toasts;
}

void BaseBuildingInteractHandler::Awake() { InjectionUtils::GetCurrentContainer().Inject(*this); }

// Copies the component, so no pointer into the world is kept. If the entity has none, the old plot
// stays and the answer is false.
bool BaseBuildingInteractHandler::BindEntityInternal(World& world, Entity entity) {
    const auto* found = world.Find<InteractionButtonSlotComponent>(entity);
    if (found) plot = *found;
    return found;
}

void BaseBuildingInteractHandler::Update() {
    // The null test must come first. AfterBind sets nextLook to 0, so a newly bound sign is not
    // held back; a look at 10.0 allows the next at 10.25.
    if (!buttonView || !buttonView->IsReady() || Loop::Current().Time() < nextLook) return;
    nextLook = Loop::Current().Time() + 0.25;
    Refresh();
}

void BaseBuildingInteractHandler::Refresh() {
    // Who looks over the town sees all signs at once.
    const auto* camera = SingleView<CameraController>(*world);
    // The exchange stores the new state while comparing it with the old one, so the button is
    // touched only when the view changes. On the way back down it stays active only if focused.
    // Without a camera the view counts as not from above.
    if (const bool isSeenFromAbove = camera && camera->CurrentMode.Get() == CameraMode::Free;
        isSeenFromAbove != std::exchange(isFromAbove, isSeenFromAbove)) {
        IsEnemyAround = false;
        buttonView->SetActiveButton(isSeenFromAbove || isFocused);
    }
    const ResourceBuildingType type = towns->GetResourceBuildingType(plot.Id.ToString(), plot.Index);
    // The generators are brought up to date before their payouts are read.
    production->RefreshResourceGeneratorSystem(type);
    isProduceWaiting = !production->GetPayouts(type).empty();
    buttonView->UpdateButtonImage(isProduceWaiting ? "Sign/collect" : "Sign/build");
}

void BaseBuildingInteractHandler::OnInteract() {
    if (IsEnemyAround) return toasts->ShowText("toast_mes_enemies_around");
    if (!isProduceWaiting) return OpenPopup();
    production->ClaimAll(towns->GetResourceBuildingType(plot.Id.ToString(), plot.Index), buttonView->button->Owner());
    // Looks again at once, so the sign does not wait for the next timed look after collecting.
    Refresh();
}

void BaseBuildingInteractHandler::OpenPopup() {
    screens->OpenScreen<BuildingPopupPresenter>(BuildingPopupModel{plot.Id.ToString(), plot.Index}).Forget();
}

void InBuild::AfterBind() {
    BaseBuildingInteractHandler::AfterBind();
    buttonView->SetActiveButton(true);
}

void InBuild::Refresh() {
    BuildingSlot* slot = Plot();
    if (!slot || slot->SlotState != SlotState::Building) return;
    const int64_t left = slot->buildFinishTime - Clock::Now().Ticks;
    // Held at zero for display only: with 200 ticks overdue, left is -200, the text shows zero
    // time, and the code goes on to finish the building.
    timeToFinish->Value = FormatNumberHelper::ToTimeString(TimeSpan{std::max<int64_t>(0, left)});
    if (left > 0) return;
    // The level is read before the finishing call: above 0 the house already stood and was
    // upgraded.
    toasts->ShowText(slot->BuildingInfo.Level > 0 ? "toast_mes_upgrade_success" : "toast_mes_build_success");
    towns->FinishBuildBuilding(plot.Id.ToString(), plot.Index);
}

void InstallBuildingPopups(Container&) {
    RegisterComponents<BaseBuildingInteractHandler, InBuild, BuildingRowView, BuildingRowAdapter, BuildingPopupView>();
    RegisterScreens<BuildingPopupPresenter>();
}

} // namespace Game
