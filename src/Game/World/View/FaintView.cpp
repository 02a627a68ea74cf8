/*
 * Watches health and its maximum, and makes the health bar pulse while the share is low.
 * InitStatView gets one stat at a time and calls Show when the state has to change; Update then
 * animates the bar. If Show finds no bar, the state stays as it was and the next stat change tries
 * again.
 */
#include "Game/World/View/FaintView.h"

#include "Engine/Scene/Scene.h"
#include "Foundation/REDIzar/ViewSystems/FightEffects.h"
#include "Foundation/REDIzar/ViewSystems/HealthBar.h"

namespace Game {

namespace {
constexpr float Beat = 0.8f; // seconds of a pulse
} // namespace

std::span<const Name> FaintView::StatNames() const {
    static const Name names[] = {StatName::Health, StatName::MaxHealth};
    return names;
}

void FaintView::InitStatView(const StatDataElement& stat) {
    (stat.StatName == StatName::Health ? health : most) = stat.CurrentValue();
    const float share = most > 0 ? health / most : 1;
    // Two limits prevent flicker: of 1000 health, the warning starts below 200 and ends at 250. It
    // also ends at zero health.
    const bool isNow = health > 0 && share < (isFaint ? 0.25f : 0.2f);
    if (isNow != isFaint) Show(isNow);
}

void FaintView::Show(bool isNow) {
    if (!bar) {
        auto* view = Owner().GetInChildren<HealthBarView>(true);
        if (!view || !view->uiHpBarView || !view->uiHpBarView->hpBar) return;
        bar = view->uiHpBarView->hpBar;
        healthy = bar->Color;
        plainScale = bar->Owner().Parent()->LocalScale();
    }
    isFaint = isNow;
    // A full beat lets the next Update begin a pulse at once.
    beat = Beat;
    bar->Color = isFaint ? Color{1, 0.29f, 0.227f, 1} : healthy;
    if (!isFaint) bar->Owner().Parent()->SetLocalScale(plainScale);
}

void FaintView::Update() {
    if (!isFaint || !bar) return;
    if ((beat += Scene::Delta()) >= Beat) {
        beat = 0;
        ShowEffect("Fx_HeroFaint", {}, Beat);
    }
    const float swell = std::sin(beat / Beat * std::numbers::pi_v<float>);
    bar->Owner().Parent()->SetLocalScale(plainScale * (1 + 0.12f * swell));
}

void FaintView::OnDisable() {
    if (isFaint && bar) Show(false);
}

} // namespace Game
