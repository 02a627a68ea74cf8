/*
 * Draws health, shield and delayed loss as fill amounts of one common bar length, with tick marks
 * taken from a pool. HealthBarView collects the stats it is told about, one at a time, and passes
 * all three values to UIHpBarView after each. It also decides when the bar is visible. Start hands
 * the bar over to EntitiesHUDManager, which moves it along with the unit until OnDestroy removes
 * it.
 */
#include "Foundation/REDIzar/ViewSystems/HealthBar.h"

#include "Foundation/REDIzar/ViewSystems/EntitiesHUD.h"
#include "Kit/Utilities/ObjectPoolManager.h"

namespace Foundation {

void SeparateLine::SetupSeparateLine(float posX) { Owner().Require<RectTransform>().AnchoredPosition = {posX, 0}; }

// ---- The bar

void UIHpBarView::Init(float health, float maxHealth, float shield) {
    hpValue = health;
    shieldValue = shield;
    // The shield can lengthen the bar beyond the maximum: 80 health, 50 shield and a maximum of
    // 100 give a length of 130, so health fills 80 / 130, about 0.62, and the shield image fills
    // it all.
    SetupHealthBar(std::max(maxHealth, health + shield));
}

void UIHpBarView::UpdateHealBar(float health, float maxHealth, float shield) {
    if (std::max(maxHealth, health + shield) > 0) {
        Init(health, maxHealth, shield);
    } else {
        // There is no length to divide by, so the numbers are stored but the images stay as they
        // are.
        hpValue = health;
        shieldValue = shield;
    }
}

void UIHpBarView::SetupHealthBar(float maxBarValue) {
    auto share = [&](float value) { return maxBarValue > 0 ? Clamp01(value / maxBarValue) : 0; };
    const float fill = share(hpValue);
    if (hpBar) hpBar->FillAmount = fill;
    if (shieldBar) shieldBar->FillAmount = share(hpValue + shieldValue);
    if (!DivideNumberToSeparateLine.empty() && markedValue != maxBarValue) InitHealthBar(maxBarValue);
    // The old tween must stop first, as it would go on writing its former target. The new one
    // starts from the amount now displayed, so quick hits merge into one movement.
    deduction.Kill();
    if (!deductionHpBar || deductionHpBar->FillAmount == fill) return;
    deduction = Tween::Float(deductionHpBar->FillAmount, fill, DeductionHpBarSpeed,
                             [this](float amount) { deductionHpBar->FillAmount = amount; });
    deduction.SetOwner(deductionHpBar).SetTarget(this);
}

void UIHpBarView::InitHealthBar(float maxBarValue) {
    for (auto& mark : marks) {
        if (mark) Kit::Recycle(*mark);
    }
    marks.clear();
    markedValue = maxBarValue;
    // smaller steps are not visible
    if (!separateGroup || !(StepValue > 0) || !(maxBarValue / StepValue < 200)) return;
    auto models = DivideNumberToSeparateLine;
    std::erase(models, nullptr);
    // Largest divider first, so the rarer mark wins: with dividers 5 and 1, step 10 gets the model
    // for 5. A divider of -1 sorts last and takes the steps that no other model matched.
    std::stable_sort(models.begin(), models.end(), [](auto& a, auto& b) { return a->DivideNumber > b->DivideNumber; });
    // No mark falls on the end of the bar: with steps of 100, a length of 450 gives 4 marks and
    // 400 gives 3.
    const int count = static_cast<int>(std::ceil(maxBarValue / StepValue)) - 1;
    for (int i = 1; i <= count; ++i) {
        auto model = std::find_if(models.begin(), models.end(),
                                  [i](auto& line) { return line->DivideNumber && i % line->DivideNumber == 0; });
        if (model == models.end()) continue;
        SeparateLine& line = Kit::Spawn(**model, &separateGroup->Owner());
        line.SetupSeparateLine(StepValue / maxBarValue * separateGroup->Width() * static_cast<float>(i));
        marks.emplace_back(line.Owner());
    }
}

// ---- The bar of a unit

std::span<const Name> HealthBarView::StatNames() const {
    static const Name names[] = {StatName::Health, StatName::Shield, StatName::MaxHealth};
    return names;
}

void HealthBarView::Record(const StatDataElement& stat) {
    if (stat.StatName == StatName::Health) health = stat.CurrentValue();
    if (stat.StatName == StatName::Shield) shield = stat.CurrentValue();
    if (stat.StatName == StatName::MaxHealth) maxHealth = stat.CurrentValue();
}

void HealthBarView::InitStatView(const StatDataElement& stat) {
    Record(stat);
    if (uiHpBarView) uiHpBarView->Init(health, maxHealth, shield);
}

void HealthBarView::UpdateStatView(const StatDataElement& stat, float changedValue) {
    Record(stat);
    if (!uiHpBarView) return;
    bool wounded = stat.StatName == StatName::Health && changedValue < 0;
    // A hidden bar appears at the first loss of health, but the HidesWhenFull check below has the
    // last word.
    if (wounded && !forceHidden && !uiHpBarView->Owner().IsSetActive()) ShowHealthBar(true);
    uiHpBarView->UpdateHealBar(health, maxHealth, shield);
    if (HidesWhenFull) ShowHealthBar(health < maxHealth || shield > 0);
}

void HealthBarView::ShowHealthBar(bool isShow) {
    if (!uiHpBarView) return;
    Object& bar = uiHpBarView->Owner();
    // The position sync skips inactive objects, so a hidden bar may be far from its unit and is
    // placed before it is shown.
    bar.SetPosition(Owner().Position());
    bar.SetActive(isShow && !forceHidden);
}

void HealthBarView::SetForceHidden(bool isForceHidden) {
    forceHidden = isForceHidden;
    // Lifting the force returns to the initial setting, not to the earlier state: with
    // EnableAtStart false, the bar stays hidden until the next damage.
    ShowHealthBar(!isForceHidden && EnableAtStart);
}

void HealthBarView::Start() {
    if (uiHpBarView) EntitiesHUDManager::Instance().RegisterEntityHUD(Owner(), uiHpBarView->Owner());
}

// The bar is not a child of the unit, so it must be hidden and destroyed explicitly.
void HealthBarView::OnDisable() {
    if (uiHpBarView) uiHpBarView->Owner().SetActive(false);
}

void HealthBarView::OnDestroy() {
    if (uiHpBarView) EntitiesHUDManager::Instance().DestroyEntityHUD(&uiHpBarView->Owner());
}

} // namespace Foundation
