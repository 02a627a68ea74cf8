/*
 * Plays a one-finger drag over a stretched image and checks that the town camera, which the
 * handler on that image steers, keeps moving after the finger is lifted.
 */
#include "Game/Play/Main/TownCameraInput.h"

#include "Engine/UI/EventSystem.h"
#include "Engine/UI/Image.h"
#include "Support/Worlds.h"

namespace Game {

using TownCameraInputTest = SeenWorldsTest;

// A finger is lifted in a frame of its own, after the last move.
TEST_F(TownCameraInputTest, GlidesOnceTheFingerIsLifted) {
    Object& area = Object::Create("area", canvas);
    area.Require<RectTransform>().Stretch(0);
    area.Add<Image>();
    auto& camera = *cameras->Get<CameraController>();
    area.Add<TownCameraInputHandler>().Look(World(), camera);
    const Object& eye = camera.townCamera->Owner();
    auto touch = [this](PointerInput::EPhase phase, float x) {
        EventSystem::Current().Feed({phase, 1, {x, 400}});
        Frames(1);
    };
    touch(PointerInput::Down, 200);
    for (float x : {260.f, 320.f}) touch(PointerInput::Move, x);
    const float released = eye.Position().x;
    // Up repeats x 320 of the last move, so the finger adds no distance here. The further 0.1
    // towards smaller x, against the finger's way from 200 to 320, has to come from inertia.
    touch(PointerInput::Up, 320);
    EXPECT_LT(eye.Position().x, released - 0.1f);
}

} // namespace Game
