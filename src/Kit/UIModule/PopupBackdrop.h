#pragma once
// What the player sees and touches around a popup: the screen he came from, out of focus. It is a picture of what was
// there when the popup came, so the screen itself can rest until the popup has closed.

#include "Engine/Inject/SignalBus.h"
#include "Engine/UI/Control.h"
#include "Engine/UI/Pointer.h"
#include "Kit/UIModule/ScreenSignals.h"

namespace Kit {

// Lies behind everything else of the popup's view and catches the touches beside it.
class PopupBackdrop final : public Control, public IPointerClick {
public:
    REFLECT(PopupBackdrop)

    void Serve(IScreenPresenter& popup, SignalBus& signals);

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
    std::vector<std::shared_ptr<const Material>> materials; // of its items
    Vector2 pictureSize;                                    // of the screen
    std::shared_ptr<Material> lens; // blurs all that is drawn before it; each picture has one of its own
    float blur = 0;                 // from 0 to 1
    bool isTaken = false, isTold = false;
};

// Gives every popup that wants one its backdrop.
class PopupBlurBackgroundManager {
public:
    explicit PopupBlurBackgroundManager(SignalBus& signals);

private:
    void OnPopupShowed(IScreenPresenter& popup);

    SignalBus& signals;
    Subscription showed;
};

} // namespace Kit
