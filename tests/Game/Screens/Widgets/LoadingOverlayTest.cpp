// The overlay is reference-counted.

#include "Game/Screens/Widgets/LoadingOverlay.h"

#include "Game/Screens/Widgets/Widgets.h"
#include "Support/Screens.h"

namespace Game {

// Sends the overlay service unbalanced Show and Hide calls, with two frames before each look at
// the view.
TEST_F(ScreensTest, TheLastRequestTakesTheOverlayAway) {
    RegisterWidgets();
    project.Bind<UILoadingOverlayService>();
    Start();
    auto& overlay = project.Resolve<UILoadingOverlayService>();
    auto isThere = [&] {
        Frames(2);
        return IsShown("UILoadingOverlayView");
    };
    // Must not count below zero: from -1, two Shows and one Hide would end at 0 and hide the
    // overlay too early.
    overlay.Hide(); // without Show
    overlay.Show();
    overlay.Show();
    overlay.Hide();
    EXPECT_TRUE(isThere());
    overlay.Hide();
    EXPECT_FALSE(isThere());
    overlay.Show();
    overlay.Show();
    overlay.ForceHide();
    EXPECT_FALSE(isThere());
}

} // namespace Game
