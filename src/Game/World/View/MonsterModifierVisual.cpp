/*
 * Switches the looks of a monster's modifiers by id. The controller counts requests and passes the
 * result to the matching visual, which reacts only to a change. BindEntity comes first, since it
 * resets the visuals and gives them the world and entity from which Stat reads. Barriers then run
 * their own closing timer, while body looks are merged from all active ones.
 */
#include "Game/World/View/MonsterModifierVisual.h"

#include "Engine/Scene/Scene.h"
#include "Foundation/EntityCore/ViewLink.h"

namespace Game {

// Returns 0 while unbound, and for a monster without stats.
float MonsterModifierVisualBase::Stat(Name name) const {
    const StatHashMap* stats = world ? world->Find<StatHashMap>(monster) : nullptr;
    return stats ? stats->Current(name) : 0;
}

// ---- Barrier

void BarrierModifierVisual::OnActivated() {
    const float radius = Stat(StatName::BarrierRadius);
    // A radius of 2 gives a scale of 2.6 with the default multiplier; without a radius the scale
    // is 1.
    const float size = radius > 0 ? radius * radiusMultiplier : 1;
    for (Object* visual : {activeVisual.Get(), closingVisual.Get()}) {
        if (visual) visual->SetLocalScale(Vector3::One() * size);
    }
    // Clears the timer and the cracked look of an earlier activation before the dome appears.
    OnDeactivated();
    if (activeVisual) activeVisual->SetActive(true);
}

void BarrierModifierVisual::OnDeactivated() {
    closingStarted = false;
    remainingTimeBeforeWarning = 0;
    if (activeVisual) activeVisual->SetActive(false);
    if (closingVisual) closingVisual->SetActive(false);
}

void BarrierModifierVisual::BeginClosing() {
    // Only the first call in an activation counts, so repeated calls can't restart the timer.
    if (!IsVisualActive || std::exchange(closingStarted, true)) return;
    remainingTimeBeforeWarning = std::max(Stat(StatName::BarrierDuration) - warningLeadTime, 0.f);
    // With a lead of 1 s, a duration of 5 s cracks after 4 s. A duration of 0.5 s leaves no wait
    // and must be handled here, because Update skips a timer at 0.
    if (remainingTimeBeforeWarning == 0) ShowClosing();
}

void BarrierModifierVisual::Update() {
    if (!closingStarted || remainingTimeBeforeWarning <= 0) return;
    remainingTimeBeforeWarning -= Scene::Delta();
    if (remainingTimeBeforeWarning <= 0) ShowClosing();
}

void BarrierModifierVisual::ShowClosing() {
    if (activeVisual) activeVisual->SetActive(false);
    if (closingVisual) closingVisual->SetActive(true);
}

// ---- Body

void BodyModifierVisual::Refresh() const {
    auto* controller = Owner().GetInParents<MonsterModifierVisualController>(true);
    auto* figure = controller ? controller->Owner().Get<VisualController>() : nullptr;
    if (!figure || !figure->skeletonAnimation) return;
    const BodyModifierVisual *rim = nullptr, *tint = nullptr;
    // Chosen anew from all body visuals, so that switching off the strongest one brings back the
    // next. This relies on IsVisualActive being set before OnActivated or OnDeactivated is called.
    for (const BodyModifierVisual* one : controller->Owner().GetAllInChildren<BodyModifierVisual>(true)) {
        if (!one->IsVisualActive) continue;
        // Outline and tint are chosen separately and may come from different visuals. At equal
        // priority the first one found stays.
        if (one->outlineWidth > 0 && (!rim || one->priority > rim->priority)) rim = one;
        if (one->skeletonColorEnabled && (!tint || one->priority > tint->priority)) tint = one;
    }
    figure->ShowRim(VisualController::Rim::Power, rim ? rim->outlineWidth : 0, rim ? rim->outlineColor : Color());
    tint ? figure->SetBaseSkeletonColor(tint->skeletonColor) : figure->ClearBaseSkeletonColor();
    // The shadow follows the chosen tint only; hideShadow on a visual without a tint has no
    // effect.
    figure->SetModifierShadowHidden(tint && tint->hideShadow);
}

// ---- Controller

void MonsterModifierVisualController::BindEntity(World& world, Entity entity) {
    activeModifierCounts.clear();
    for (MonsterModifierVisualBase* visual : Owner().GetAllInChildren<MonsterModifierVisualBase>(true)) {
        visual->world = &world;
        visual->monster = entity;
        // Calls OnDeactivated even if the flag is already false, so objects left on are hidden
        // too.
        visual->ResetVisual();
    }
    LinkView(world, entity, *this);
}

void MonsterModifierVisualController::SetModifierActive(std::string_view modifierId, bool isActive) {
    if (modifierId.empty()) return;
    int& count = activeModifierCounts.try_emplace(std::string(modifierId)).first->second;
    // Two requests and one release leave 1, so the visual stays on. A surplus release stops at 0
    // and doesn't swallow the next request.
    count = std::max(count + (isActive ? 1 : -1), 0);
    for (MonsterModifierVisualBase* visual : Owner().GetAllInChildren<MonsterModifierVisualBase>(true)) {
        // Only the first visual with the id is switched.
        if (visual->ModifierId == modifierId) return visual->SetVisualActive(count > 0);
    }
}

} // namespace Game
