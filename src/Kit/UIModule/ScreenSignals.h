#pragma once
// Signals of screens and popups, on the project's signal bus.

namespace Kit {

class IScreenPresenter;

struct StartLoadingNewSceneSignal {};
struct FinishLoadingNewSceneSignal {};

// The screen is in front; its opening animation has not begun.
struct ScreenShowSignal {
    IScreenPresenter* ScreenPresenter;
};
// The closing animation is over.
struct ScreenCloseSignal {
    IScreenPresenter* ScreenPresenter;
};
// The screen's view was destroyed.
struct ScreenSelfDestroyedSignal {
    IScreenPresenter* ScreenPresenter;
};
// A popup opened or came back to the front.
struct PopupShowedSignal {
    IScreenPresenter* ScreenPresenter;
};
// A popup closed or was covered by another screen.
struct PopupHiddenSignal {
    IScreenPresenter* ScreenPresenter;
};
// The backdrop has its picture: the screen behind the popup need not be drawn any more.
struct PopupBlurBgShowedSignal {
    IScreenPresenter* ScreenPresenter;
};

} // namespace Kit
