// Camera: projection to the screen and back.

#include "Engine/Scene/Camera.h"
#include "Engine/Scene/Scene.h"

#include <gtest/gtest.h>

using namespace Engine;

namespace {

struct CameraTest : testing::Test {
    Scene scene{"Test"};
    Camera* camera;
    CameraTest() {
        RegisterComponents<Camera>();
        scene.MakeActive();
        // Twice as wide as high, so an orthographic view of half height 5 has the half width 10.
        Camera::SetScreen({1000, 500});
        camera = &Object::Create("Camera").Add<Camera>();
    }
    ~CameraTest() {
        scene.DestroyObjects();
        Scene::EndFrame();
    }
};

TEST_F(CameraTest, PointsGoToTheScreenAndBack) {
    camera->Owner().SetLocalPosition({3, 10, -4});
    camera->Owner().SetLocalEuler({50, 20, 0});
    for (bool orthographic : {true, false}) {
        camera->Orthographic = orthographic;
        for (Vector3 point : {Vector3{0, 0, 0}, {5, 1, 7}, {3, 0, 2}}) {
            // WorldToScreen keeps the depth in z, which is what lets ScreenToWorld find the same
            // point again.
            EXPECT_LT(Distance(camera->ScreenToWorld(camera->WorldToScreen(point)), point), 1e-3f);
            Vector3 pixel = camera->WorldToScreen(point);
            Ray ray = camera->ScreenToRay({pixel.x, pixel.y});
            // A pixel without its depth gives only a ray. Cutting it at the point's height must
            // lead back to the point, and the assertion protects the dereference below.
            ASSERT_TRUE(ray.AtHeight(point.y));
            EXPECT_LT(Distance(*ray.AtHeight(point.y), point), 1e-2f);
        }
    }
}

TEST_F(CameraTest, ViewportBeginsAtTheLowerLeft) {
    camera->OrthographicSize = 5;
    // The upper right corner of the view. In the viewport y grows upwards, on the screen
    // downwards, so the upper left corner below becomes pixel (0, 0).
    EXPECT_LT(Distance(camera->WorldToViewport({10, 5, 8}), {1, 1, 8}), 1e-5f);
    EXPECT_LT(Distance(camera->WorldToScreen({-10, 5, 8}), {0, 0, 8}), 1e-3f);
    camera->Orthographic = false;
    camera->FieldOfView = 90;
    // With 90 degrees the half height equals the depth: y = 2 at depth 2 touches the upper edge.
    EXPECT_LT(Distance(camera->WorldToViewport({0, 2, 2}), {0.5f, 1, 2}), 1e-5f);
    // Points behind the camera are mirrored and have a negative depth.
    EXPECT_LT(Distance(camera->WorldToViewport({0, 1, -2}), {0.5f, 0.25f, -2}), 1e-5f);
    EXPECT_EQ(Camera::Main(), camera);
    camera->Overlay = true;
    EXPECT_EQ(Camera::Main(), nullptr);
}

// A 9:20 phone shows the same width as a 9:16 one, and more height.
TEST_F(CameraTest, NarrowScreensLoseNothingAtTheSides) {
    camera->OrthographicSize = 16;
    for (float height : {960.f, 1600.f, 2400.f}) {
        Camera::SetScreen({900, height});
        // A height of 960 gives 480 / 16 = 30 pixels per unit. From 1600 on the width decides,
        // with 450 / 9 = 50.
        EXPECT_NEAR(camera->WorldToScreen({9, 0, 10}).x, height < 1600 ? 450 + 9 * 30 : 900, 0.1f) << height;
        // At 2400 the middle is at 1200 and 16 units take 800 pixels, which leaves 400 above.
        EXPECT_NEAR(camera->WorldToScreen({0, 16, 10}).y, height > 1600 ? 400 : 0, 0.1f) << height;
    }
}

} // namespace
