/*
 * Checks the timing and the drawn shape of a danger sign. Both tests share the fixture's scene,
 * its one sign and a log to which the sign's two events append words, so the order of events can
 * be compared as text. Time passes only through Run, which steps the whole scene. The shape test
 * takes one picture per shape from above and reads the red channel at chosen ground points.
 */
#include "Engine/Render/DangerSign.h"
#include "Engine/Render/Particles.h"
#include "Engine/Render/Renderer.h"
#include "Engine/Scene/Camera.h"
#include "Engine/Scene/Scene.h"
#include "Engine/UI/Interface.h"

#include <gtest/gtest.h>

using namespace Engine;

namespace {

struct DangerSignTest : testing::Test {
    Scene scene{"Test"};
    DangerSign* sign;
    Subscriptions listening;
    std::string log;

    DangerSignTest() {
        scene.MakeActive();
        sign = &Object::Create("danger").Add<DangerSign>();
        sign->Dust = {};
        listening += sign->Struck.Subscribe([this] { log += "struck "; });
        listening += sign->Ended.Subscribe([this] { log += "ended "; });
    }
    // Rounds to whole steps of 0.02 s: 0.88 gives 44 steps, where plain truncation could lose one
    // to float error.
    static void Run(float seconds) {
        for (int i = 0; i < std::lround(seconds * 50); ++i) Scene::Update(0.02f);
    }
};

} // namespace

TEST_F(DangerSignTest, StrikesWhenItsTimeHasPassed) {
    Run(1);
    EXPECT_EQ(log, "") << "it waits for its warning";
    sign->Warn(0.9f);
    Run(0.88f);
    EXPECT_TRUE(sign->IsWarning());
    EXPECT_EQ(log, "");
    // Two more steps make 46, or 0.92 s, just past the 0.9 s of the warning.
    Run(0.04f);
    EXPECT_EQ(log, "struck ");
    Run(1);
    EXPECT_EQ(log, "struck ended ");

    // A stopped warning adds neither word to the log.
    sign->Warn(0.9f);
    Run(0.5f);
    sign->Stop(); // as when the attacker dies
    Run(1);
    EXPECT_EQ(log, "struck ended ");

    sign->Owner().SetActive(false);
    sign->Owner().SetActive(true); // pooled: it starts again with the duration of its template
    Run(1);
    EXPECT_EQ(log, "struck ended struck ");
}

// Seen from above, 10 pixels per metre: every shape begins at its object and points to its +z, which is up here.
TEST_F(DangerSignTest, CoversTheGroundThatItSays) {
    constexpr int side = 200;
    Camera::SetScreen({side, side});
    Interface::SetScreen({side, side});
    auto& eye = Object::Create("Eye").Add<Camera>();
    eye.OrthographicSize = 10;
    eye.Background = Color::Black();
    eye.Owner().SetPosition({0, 20, 0});
    eye.Owner().SetRotation(Quaternion::Euler(90, 0, 0));
    Renderer renderer({side, side});
    struct {
        std::function<void(DangerSign&)> Set;
        std::vector<Vector2> Inside, Outside; // x and z
    } cases[] = {
        {[](DangerSign& s) { s.SetRing(3); }, {{0, 0}, {2.5f, 0}, {0, -2.5f}}, {{2.6f, 2.6f}, {0, 3.5f}}},
        {[](DangerSign& s) { // of a unit that looks to the left
             // The sign is shared by the cases, so this mirroring also holds for the cone and the
             // line after it.
             s.SetRing(3);
             s.Owner().SetLocalScale({-1, 1, 1});
         },
         {{1.9f, 1.9f}, {-1.9f, -1.9f}},
         {{2.6f, 2.6f}, {0, 3.5f}}},
        {[](DangerSign& s) { s.SetCone(5, 90); }, {{0, 4}, {2.5f, 3}}, {{0, -1}, {3, 1}, {0, 5.5f}}},
        {[](DangerSign& s) { s.SetLine(6, 2); }, {{0, 5.5f}, {0.7f, 1}}, {{0, -0.5f}, {1.5f, 3}, {0, 6.5f}}},
    };
    for (auto& c : cases) {
        c.Set(*sign);
        sign->Warn(1);
        Run(0.5f);
        Pixels picture = renderer.TakePicture();
        auto redAt = [&](Vector2 at) {
            // Row 0 is the top: the point 2.5,3 is read at row 70, column 125.
            return picture.Row(static_cast<int>(100 - at.y * 10))[static_cast<int>(100 + at.x * 10)] >> 16 & 255;
        };
        for (Vector2 at : c.Inside) EXPECT_GT(redAt(at), 60u) << at.x << ", " << at.y;
        for (Vector2 at : c.Outside) EXPECT_LT(redAt(at), 20u) << at.x << ", " << at.y;
    }
}
