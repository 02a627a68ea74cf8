#include "Game/World/View/HealthViews.h"

#include "Kit/Utilities/InjectionUtils.h"

namespace Game {

namespace {
std::span<const Name> OnlyHealth() {
    static const Name names[] = {StatName::Health};
    return names;
}
} // namespace

std::span<const Name> CharacterView::StatNames() const { return OnlyHealth(); }
void CharacterView::UpdateStatView(const StatDataElement& health, float) {
    InjectionUtils::GetCurrentContainer().Signals().Fire(CharacterHealthChangedSignal{health.CurrentValue()});
}

void OnHitVisualController::Awake() {
    if (!visualController) visualController = Owner().Get<VisualController>();
}
std::span<const Name> OnHitVisualController::StatNames() const { return OnlyHealth(); }
void OnHitVisualController::UpdateStatView(const StatDataElement&, float changedValue) {
    if (changedValue < 0 && visualController && visualController->TrySetAnimation(animationName))
        visualController->AddAnimation(VisualController::Idle);
}

} // namespace Game
