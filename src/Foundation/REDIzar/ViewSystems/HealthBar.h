#pragma once
// Health and shield bar, above a unit or at the top of the screen in a boss fight.

#include "Engine/Animation/Tween.h"
#include "Engine/UI/Image.h"
#include "Foundation/REDIzar/ViewSystems/StatView.h"

namespace Foundation {

// Model of a tick mark on the bar.
class SeparateLine : public Component {
public:
    int DivideNumber = 1; // shown at every n-th step; -1: at every step, 0: never
    void SetupSeparateLine(float posX);
    REFLECT(SeparateLine, DivideNumber)
};

// The bar. Health drops at once; a slower bar behind it shows the loss.
class UIHpBarView : public Component {
public:
    Ref<Image> hpBar, shieldBar, deductionHpBar; // shieldBar: behind hpBar, shows health + shield
    Ref<RectTransform> separateGroup;
    std::vector<Ref<SeparateLine>> DivideNumberToSeparateLine;
    float StepValue = 100;            // health between two tick marks
    float DeductionHpBarSpeed = 0.6f; // seconds until the slower bar has followed
    REFLECT(UIHpBarView, hpBar, shieldBar, deductionHpBar, separateGroup, DivideNumberToSeparateLine, StepValue,
            DeductionHpBarSpeed)

    void Init(float health, float maxHealth, float shield);
    void UpdateHealBar(float health, float maxHealth, float shield); // does nothing while all values are 0
    void InitHealthBar(float maxBarValue);                           // creates the tick marks for a new maximum
    int GetCurrentHealthPoint() const { return static_cast<int>(hpValue); }

private:
    void SetupHealthBar(float maxBarValue);

    float hpValue = 0, shieldValue = 0, markedValue = 0;
    Tween deduction;
    std::vector<Ref<Object>> marks;
};

// Health bar of a unit. It may start hidden, and is shown at the first damage.
class HealthBarView : public OnStatChangeExecutor {
public:
    Ref<UIHpBarView> uiHpBarView;
    bool EnableAtStart = true;
    bool HidesWhenFull = false; // hidden again at full health, for example above a training dummy
    REFLECT(HealthBarView, uiHpBarView, EnableAtStart, HidesWhenFull)

    void ShowHealthBar(bool isShow);
    void SetForceHidden(bool isForceHidden); // while set, the bar stays hidden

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
