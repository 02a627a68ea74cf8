#pragma once
// Effects on a unit when its stats change: floating numbers, coins, a flash.

#include "Engine/Animation/SkeletonView.h"
#include "Engine/Animation/Tween.h"
#include "Engine/Async/Task.h"
#include "Engine/Scene/Template.h"
#include "Engine/UI/Text.h"
#include "Foundation/REDIzar/ViewSystems/StatView.h"

namespace Foundation {

// An entry that applies from a threshold on, such as the colour of large numbers.
template<class T> struct Element {
    float value = 0;
    T item{};
    REFLECT(Element, value, item)
};
namespace ListExtensions {
template<class T> void Init(std::vector<Element<T>>& list) {
    std::stable_sort(list.begin(), list.end(), [](auto& a, auto& b) { return a.value > b.value; });
}
// Returns the entry with the highest threshold that the value reaches, else the lowest. The list must not be empty.
template<class T> const T& Get(const std::vector<Element<T>>& list, float currentValue) {
    auto found = std::find_if(list.begin(), list.end(), [&](auto& element) { return element.value <= currentValue; });
    return found != list.end() ? found->item : list.back().item;
}
} // namespace ListExtensions

// Floating text that rises above the unit and returns to its pool.
class TextPopupView : public OnStatChangeExecutor {
public:
    std::string TextPrefab = "DamageText";
    float FadeInTime = 0.25f; // seconds until it has risen
    float TextScale = 1.1f;
    Vector3 RandomPositionOffset{1, 0.5f, 1};
    REFLECT(TextPopupView, TextPrefab, FadeInTime, TextScale, RandomPositionOffset)

    void UpdateStatView(const StatDataElement& stat, float changedValue) override;
    void Awake() override;

protected:
    virtual Color GetColor(const StatDataElement& stat, float value) const = 0;
    Object& Spawn(float value, Color color) const;
    Tween Rise(Object& number) const;

    std::shared_ptr<Template> model; // null when the template can't be read
};

class DamagePopupView : public TextPopupView {
public:
    std::vector<Name> Stats{StatName::Health};
    std::vector<Element<Color>> Colors;
    REFLECT_DERIVED(DamagePopupView, TextPopupView, Stats, Colors)

    std::span<const Name> StatNames() const override { return Stats; }
    void Awake() override;

protected:
    Color GetColor(const StatDataElement&, float value) const override {
        return Colors.empty() ? Color() : ListExtensions::Get(Colors, value);
    }
};

// Shows what the player earns for killing the unit.
class DoAddCoinAffect : public TextPopupView {
public:
    float FadeOutTime = 0.5f;
    int Value = 0;
    bool IsActive = false;
    REFLECT_DERIVED(DoAddCoinAffect, TextPopupView, FadeOutTime, Value, IsActive)

    std::span<const Name> StatNames() const override { return {&StatName::Health, 1}; }
    void UpdateStatView(const StatDataElement& stat, float changedValue) override;

protected:
    Color GetColor(const StatDataElement&, float) const override { return {1, 235 / 255.0f, 4 / 255.0f, 0}; }
};

// Flashes the figure when it is damaged.
class FlashView : public OnStatChangeExecutor {
public:
    Ref<SkeletonView> Figure; // null: the unit's own figure
    float Duration = 0.12f;
    float FlashValue = 0.9f; // strength of the colour, 0 to 1
    Color FlashColor;
    REFLECT(FlashView, Figure, Duration, FlashValue, FlashColor)

    Task<> FlashHit();

    std::span<const Name> StatNames() const override { return {&StatName::Health, 1}; }
    void UpdateStatView(const StatDataElement&, float changedValue) override {
        if (changedValue < 0) FlashHit().Forget();
    }
    void OnDisable() override;

private:
    int flashes = 0; // running flashes; the last one to end resets the colour
};

} // namespace Foundation
