/*
 * Switches scenery on and off to match the level of the town centre. Start sets the stages to the
 * current level without waiting for an animation and then subscribes, so later level changes run
 * the transition of one stage. OnConstructed has to come before Start, which uses the pointers it
 * stores.
 */
#include "Game/Play/Town/TownProgress.h"

#include "Game/Rules/TownModel/Signals.h"
#include "Game/Rules/TownModel/TownManager.h"

namespace Game {

namespace {
void SetActive(const std::vector<Ref<Object>>& objects, bool isActive) {
    for (const Ref<Object>& object : objects) {
        if (object) object->SetActive(isActive);
    }
}
} // namespace

void TownProgressVisual::Show(bool isReached) {
    SetActive(EnabledVisuals, isReached);
    SetActive(DisabledVisuals, !isReached);
}

Task<> TownProgressVisual::Reach() {
    const Ref<TownProgressVisual> self(this);
    SetActive(EnabledVisuals, true);
    if (TransitionAnimation) {
        TransitionAnimation->SetupAnim();
        co_await TransitionAnimation->PlayAnimation("");
    }
    // The wait can outlast this component, so its fields are touched again only if it still
    // exists.
    if (self) SetActive(DisabledVisuals, false);
}

void TownProgressVisualController::OnConstructed(TownManager& towns, SignalBus& signals) {
    this->towns = &towns;
    this->signals = &signals;
}

void TownProgressVisualController::Start() {
    // Without a save, as in a scene viewer, there is no town.
    const int level = towns->Data ? towns->GetTownCenterLevel() : 0, count = static_cast<int>(progressVisuals.size());
    for (int i = 0; i < count; ++i) {
        if (progressVisuals[i]->TransitionAnimation) progressVisuals[i]->TransitionAnimation->SetupAnim();
        // At level 2, entries 0 and 1 show as reached and later ones as not.
        progressVisuals[i]->Show(i < level);
    }
    subscription = signals->Subscribe<TownChangeSignal>([this, count](const TownChangeSignal& town) {
        // Level 3 plays entry 2; level 0 or one beyond the list changes nothing.
        if (town.Level >= 1 && town.Level <= count) progressVisuals[town.Level - 1]->Reach().Forget();
    });
}

} // namespace Game
