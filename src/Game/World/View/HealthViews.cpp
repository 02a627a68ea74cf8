/*
 * Three listeners to stat changes. Each names its stats in StatNames and receives the values one
 * stat at a time: the first passes new health on as a signal, the second animates losses, the
 * third picks a layer by the share of health left.
 */
#include "Game/World/View/HealthViews.h"

namespace Game {

namespace {
std::span<const Name> OnlyHealth() {
    // Static, because the returned span only points to the array.
    static const Name names[] = {StatName::Health};
    return names;
}
} // namespace

std::span<const Name> CharacterView::StatNames() const { return OnlyHealth(); }
void CharacterView::UpdateStatView(const StatDataElement& health, float) {
    signals->Fire(CharacterHealthChangedSignal{health.CurrentValue()});
}

void OnHitVisualController::Awake() {
    if (!visualController) visualController = Owner().Get<VisualController>();
}
std::span<const Name> OnHitVisualController::StatNames() const { return OnlyHealth(); }
void OnHitVisualController::UpdateStatView(const StatDataElement&, float changedValue) {
    // Idle is queued only if the hit animation was accepted. Healing changes nothing here.
    if (changedValue < 0 && visualController && visualController->TrySetAnimation(animationName))
        visualController->AddAnimation(VisualController::Idle);
}

void LayeredItem::Awake() {
    for (LayerObjectSetting* layer : Owner().GetAllInChildren<LayerObjectSetting>(true)) layers.emplace_back(*layer);
}

std::span<const Name> LayeredItem::StatNames() const {
    static const Name names[] = {StatName::Health, StatName::MaxHealth};
    return names;
}

void LayeredItem::InitStatView(const StatDataElement& stat) {
    (stat.StatName == StatName::Health ? currentValue : maxValue) = stat.CurrentValue();
    // Until the maximum has arrived it is 0, and there is nothing to divide by. 30 of 120 gives a
    // share of 0.25.
    if (maxValue > 0) ChangeLayerByPercentage(currentValue / maxValue);
}

void LayeredItem::ChangeLayerByPercentage(float share) {
    const LayerObjectSetting* shown = nullptr;
    for (const auto& layer : layers) {
        // With thresholds 0.7 and 0, a share of 0.5 shows the second layer. Among equal thresholds
        // the first one stays; if none is reached, all layers are hidden.
        if (layer->statPercentValue <= share && (!shown || layer->statPercentValue > shown->statPercentValue))
            shown = layer.Get();
    }
    for (const auto& layer : layers) layer->Owner().SetActive(layer.Get() == shown);
}

} // namespace Game
