#pragma once
// Animated toggle switch:
//
//     autoWork size=140,64  ToggleSwitch fillImage=on  Slider  Image Sprite=switch_ground
//         on inset=0  Image Sprite=switch_on Fill=Horizontal
//
//     autoWork->SetState(crafter.IsAutoCrafting);    // without animation
//     subscriptions += autoWork->onToggleOn.Subscribe([this] { … });

#include "Engine/Animation/Tween.h"
#include "Engine/UI/Image.h"
#include "Engine/UI/Slider.h"

namespace Game {

class ToggleSwitch final : public Component, public IPointerClick, public IDrag {
public:
    bool CurrentValue = false;      // direct changes trigger nothing
    Ref<Image> fillImage;           // filled in proportion to the slider on the same object
    float animationDuration = 0.5f; // seconds for the whole way
    std::vector<Vector2> slideEase{{0, 0}, {1, 1}};
    REFLECT(ToggleSwitch, CurrentValue, fillImage, animationDuration, slideEase)

    Listeners<> onToggleOn, onToggleOff;
    std::function<void()> transitionEffect; // called for each step of the animation

    void SetState(bool isOn);
    void SetStateAndStartAnimation(bool isOn);
    void Toggle() { SetStateAndStartAnimation(!CurrentValue); }

    void Awake() override;
    void OnDisable() override { Show(CurrentValue); }
    void OnPointerClick(PointerEvent&) override { Toggle(); }
    void OnDrag(PointerEvent& event) override;

private:
    void Change(bool isOn);
    void Show(float share);

    Ref<Slider> slider;
    Tween sliding;
};

} // namespace Game
