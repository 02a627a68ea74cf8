#pragma once
// A switch that slides over when it is tapped:
//
//     autoWork size=140,64  ToggleSwitch fillImage=on  Slider  Image Sprite=switch_ground
//         on inset=0  Image Sprite=switch_on Fill=Horizontal
//
//     autoWork->SetState(crafter.IsAutoCrafting);          // without sliding
//     subscriptions += autoWork->onToggleOn.Subscribe([this] { … });

#include "Engine/Animation/Tween.h"
#include "Engine/UI/Image.h"
#include "Engine/UI/Slider.h"

namespace Game {

class ToggleSwitch final : public Component, public IPointerClick {
public:
    bool CurrentValue = false;      // written directly, nothing else happens
    Ref<Image> fillImage;           // as full as the slider of the same object
    float animationDuration = 0.5f; // seconds from one end to the other
    std::vector<Vector2> slideEase{{0, 0}, {1, 1}};
    REFLECT(ToggleSwitch, CurrentValue, fillImage, animationDuration, slideEase)

    Listeners<> onToggleOn, onToggleOff;
    std::function<void()> transitionEffect; // at each step of the way

    void SetState(bool isOn);
    void SetStateAndStartAnimation(bool isOn);
    void Toggle() { SetStateAndStartAnimation(!CurrentValue); }

    void Awake() override;
    void OnDisable() override { Show(CurrentValue); }
    void OnPointerClick(PointerEvent&) override { Toggle(); }

private:
    void Change(bool isOn);
    void Show(float share);

    Ref<Slider> slider;
    Tween sliding;
};

} // namespace Game
