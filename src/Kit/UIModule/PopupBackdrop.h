#pragma once
// Backdrop of popups: a blurred snapshot of the screen behind, which can then be hidden. Catches taps beside the popup;
// without blur it draws nothing.

#include "Engine/Inject/SignalBus.h"
#include "Engine/UI/Control.h"
#include "Engine/UI/Pointer.h"
#include "Kit/UIModule/ScreenSignals.h"

namespace Kit {

// First child of the popup's view; catches touches beside the panel.
class PopupBackdrop final : public Control, public IPointerClick {
public:
    REFLECT(PopupBackdrop)

    void Serve(IScreenPresenter& popup, SignalBus& signals);
    static bool HasPicture(const IScreenPresenter& popup);

    bool IsTouchable() const override { return true; }
    void OnPointerClick(PointerEvent& event) override;
    void Draw(DrawList& list, const DrawState& state) override;
    void Update() override;
    void OnDisable() override;

private:
    void TakePicture(const DrawList& behind);
    void Forget();

    std::weak_ptr<IScreenPresenter> popup;
    SignalBus* signals = nullptr;
    DrawList picture;
    std::vector<std::shared_ptr<const Material>> materials; // of the picture's items
    Vector2 pictureSize;                                    // screen size when the picture was taken
    std::shared_ptr<Material> lens; // blurs everything drawn before it; each picture has its own
    float blur = 0;                 // 0 to 1
    bool isTaken = false, isTold = false;
};

// Creates the backdrops of popups.
class PopupBlurBackgroundManager {
public:
    explicit PopupBlurBackgroundManager(SignalBus& signals);

private:
    void OnPopupShowed(IScreenPresenter& popup);

    SignalBus& signals;
    Subscription showed;
};

} // namespace Kit
