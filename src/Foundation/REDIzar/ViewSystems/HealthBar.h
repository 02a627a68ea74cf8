#pragma once
// A bar of health and shield, over a unit or at the top of the screen of a boss battle.

#include "Engine/Animation/Tween.h"
#include "Engine/UI/Image.h"
#include "Foundation/REDIzar/ViewSystems/StatView.h"

namespace Foundation {

// A mark on the bar, as a model for copies.
class SeparateLine : public Component {
public:
    int DivideNumber = 1; // stands at every so many steps; -1 at every one, 0 never
    void SetupSeparateLine(float posX);
    REFLECT(SeparateLine, DivideNumber)
};

// The bar itself: health drops at once, and a slower bar behind it shows what was lost.
class UIHpBarView : public Component {
public:
    Ref<Image> hpBar, shieldBar, deductionHpBar; // the shield's also covers the health, and lies behind it
    Ref<RectTransform> separateGroup;
    std::vector<Ref<SeparateLine>> DivideNumberToSeparateLine;
    float StepValue = 100;            // between two marks
    float DeductionHpBarSpeed = 0.6f; // seconds
    REFLECT(UIHpBarView, hpBar, shieldBar, deductionHpBar, separateGroup, DivideNumberToSeparateLine, StepValue,
            DeductionHpBarSpeed)

    void Init(float health, float maxHealth, float shield);
    void UpdateHealBar(float health, float maxHealth, float shield); // does nothing while all is 0
    void InitHealthBar(float maxBarValue);                           // sets the marks; done when the maximum changes
    int GetCurrentHealthPoint() const { return static_cast<int>(hpValue); }

private:
    void SetupHealthBar(float maxBarValue);

    float hpValue = 0, shieldValue = 0, markedValue = 0;
    Tween deduction;
    std::vector<Ref<Object>> marks;
};

// The bar of a unit. It may begin hidden; the first wound shows it.
class HealthBarView : public OnStatChangeExecutor {
public:
    Ref<UIHpBarView> uiHpBarView;
    bool EnableAtStart = true;
    bool HidesWhenFull = false; // after each change, as for a training dummy that recovers
    REFLECT(HealthBarView, uiHpBarView, EnableAtStart, HidesWhenFull)

    void ShowHealthBar(bool isShow);
    void SetForceHidden(bool isForceHidden); // as long as it is set, nothing shows the bar

    std::span<const Name> StatNames() const override;
    void InitStatView(const StatDataElement& stat) override;
    void UpdateStatView(const StatDataElement& stat, float changedValue) override;
    void OnEnable() override { ShowHealthBar(EnableAtStart); }
    void Start() override;
    void OnDisable() override;
    void OnDestroy() override;

protected:
    float health = 0, maxHealth = 0, shield = 0;

private:
    void Record(const StatDataElement& stat);
    bool forceHidden = false;
};

} // namespace Foundation
