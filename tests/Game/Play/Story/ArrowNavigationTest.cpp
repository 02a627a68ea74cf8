// The arrow at the screen's edge that points to an object out of sight.

#include "Game/Play/Story/ArrowNavigation.h"

#include "Engine/Scene/Camera.h"
#include "Engine/Scene/Template.h"
#include "Support/Screens.h"

namespace Game {

// Moves an object to chosen places of the camera's image and checks whether the arrow of a small
// overlay appears, how it is turned and where it stands. The arrow finds the object by its name,
// "far".
struct ArrowNavigationTest : ScreensTest {};

TEST_F(ArrowNavigationTest, PointsToWhatIsOutOfSight) {
    RegisterComponents<ArrowNavigation>();
    Start();
    Object& eye = Object::Create("eye");
    eye.Add<Camera>();
    Camera::SetScreen({1080, 1920});
    Object& far = Object::Create("far");
    Object& screen =
        Template::Parse("hud inset=0  ArrowNavigation\n    arrow  Image\n        arrowIcon  Image\n", "Test")
            ->Instantiate(screens->CurrentOverlayRoot);
    auto& arrow = *screen.Get<ArrowNavigation>();
    arrow.InitTarget("far");
    struct {
        Vector2 Place; // as a share of the image
        bool IsShown;
        float Degrees, X;
    } cases[] = {{{1, 1}, false, 0, 0}, {{1.01f, 0.5f}, true, 0, 432}, {{0.5f, -3}, true, 270, 0}};
    for (const auto& one : cases) {
        // The depth of 10 keeps the object in front of the camera, so only its place in the image
        // differs between cases.
        far.SetPosition(Camera::Main()->ViewportToWorld({one.Place.x, one.Place.y, 10}));
        Frame();
        EXPECT_EQ(arrow.arrowIcon->Owner().IsSetActive(), one.IsShown) << one.Place.x;
        if (!one.IsShown) continue;
        EXPECT_NEAR(arrow.arrow->Owner().LocalEuler().z, one.Degrees, 0.1f);
        EXPECT_NEAR(arrow.arrow->AnchoredPosition.x, one.X, 1);
    }
}

} // namespace Game
