#pragma once
// Stamina bar of a unit. It uses the view of the health bar.

#include "Foundation/REDIzar/ViewSystems/HealthBar.h"

namespace Game {

class StaminaBarView final : public OnStatChangeExecutor {
public:
    Ref<UIHpBarView> uiStaminaBarView;
    bool enableAtStart = true; // false: hidden until the first change
    REFLECT(StaminaBarView, uiStaminaBarView, enableAtStart)

    std::span<const Name> StatNames() const override {
        static const Name names[] = {StatName::Stamina, StatName::MaxStamina};
        return names;
    }
    void InitStatView(const StatDataElement& stat) override {
        (stat.StatName == StatName::Stamina ? stamina : maxStamina) = stat.CurrentValue();
        if (uiStaminaBarView) uiStaminaBarView->Init(stamina, maxStamina, 0);
    }
    void UpdateStatView(const StatDataElement& stat, float) override {
        if (uiStaminaBarView) uiStaminaBarView->Owner().SetActive(true);
        InitStatView(stat);
    }
    void OnEnable() override {
        if (uiStaminaBarView) uiStaminaBarView->Owner().SetActive(enableAtStart);
    }

private:
    float stamina = 0, maxStamina = 0;
};

} // namespace Game
