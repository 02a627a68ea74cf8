#pragma once
// Loading overlay with a spinner that blocks input. Reference-counted: it hides after as many calls of `Hide` as of
// `Show`.
//
//     overlay.Show();
//     co_await store.Restore();
//     overlay.Hide();

#include "Engine/Animation/Tween.h"
#include "Engine/UI/Groups.h"
#include "Kit/UIModule/ItemPresenter.h"

namespace Kit {
class ScreenManager;
}

namespace Game {

class UILoadingSpinner final : public Component {
public:
    Ref<Object> target; // rotates; null: this object
    bool clockwise = true;
    float degreesPerLoop = 360, loopDuration = 1;
    REFLECT(UILoadingSpinner, target, clockwise, degreesPerLoop, loopDuration)

    void OnEnable() override;
    void OnDisable() override { spin.Kill(); }

private:
    Tween spin;
};

class UILoadingOverlayView final : public TViewMono {
public:
    Ref<UILoadingSpinner> Spinner;
    REFLECT(UILoadingOverlayView, Spinner)
};

class UILoadingOverlayService {
public:
    explicit UILoadingOverlayService(ScreenManager& screens) : screens(screens) {}

    void Show();
    void Hide(); // once for each Show
    void ForceHide();

private:
    ScreenManager& screens;
    Ref<UILoadingOverlayView> overlayView; // destroyed with its scene
    int showCount = 0;
};

} // namespace Game
