#pragma once
// What the game can hear of its screens and scenes, on the signal bus of the whole run.

namespace Kit {

class IScreenPresenter;

struct StartLoadingNewSceneSignal {};
struct FinishLoadingNewSceneSignal {};

// It has become the screen in front, but its opening animation has not begun.
struct ScreenShowSignal {
    IScreenPresenter* ScreenPresenter;
};
// Its closing animation is over.
struct ScreenCloseSignal {
    IScreenPresenter* ScreenPresenter;
};
// Its view has been destroyed.
struct ScreenSelfDestroyedSignal {
    IScreenPresenter* ScreenPresenter;
};
// A popup opened, or is in front again.
struct PopupShowedSignal {
    IScreenPresenter* ScreenPresenter;
};
// A popup closed, or another screen covers it.
struct PopupHiddenSignal {
    IScreenPresenter* ScreenPresenter;
};
// The picture behind the popup is there: what it covers need not be drawn any more.
struct PopupBlurBgShowedSignal {
    IScreenPresenter* ScreenPresenter;
};

} // namespace Kit
