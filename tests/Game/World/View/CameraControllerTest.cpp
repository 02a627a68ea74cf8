// Camera states change at any time, and some cameras are destroyed.

#include "Game/World/View/CameraController.h"

#include "Support/Worlds.h"

namespace Game {
namespace {

namespace State = StaticValue::CameraController;

// Asks the camera controller for states by name and checks which virtual camera the brain then
// shows. Live runs two frames before it answers, so requests made between two calls of it fall
// into the same frame. AddView builds a camera for a state of its own, inactive until the test
// switches it on.
struct CameraControllerTest : SeenWorldsTest {
    CameraController& Eye() { return *cameras->Get<CameraController>(); }
    const VirtualCamera* Live() {
        Frames(2);
        return Eye().Brain().Live();
    }
    Object& AddView(const std::string& state) {
        Object& view = Object::Create("plot", cameras);
        view.SetActive(false); // like the cameras of buildings
        view.Add<VirtualCamera>();
        view.Add<VirtualCamInfo>().Config(state, CameraMode::Fixed);
        return view;
    }
};

} // namespace

TEST_F(CameraControllerTest, TheLastOneAskedForIsSeen) {
    EXPECT_EQ(Live(), Eye().playerTrackingCamera.Get());
    Eye().TransitToState(State::StateTutorial);
    Eye().TransitToState(State::StatePlayer); // in the same frame
    EXPECT_EQ(Live(), Eye().playerTrackingCamera.Get());
    Eye().TransitToState(State::StateTown);
    // No camera has this state, so the request must change nothing: the camera, the current state
    // and the last control state all stay with the town.
    Eye().TransitToState("nobody's");
    EXPECT_EQ(Live(), Eye().townCamera.Get());
    EXPECT_EQ(Eye().CurrentState.Get(), State::StateTown);
    EXPECT_EQ(Eye().LastControlState, State::StateTown);
}

TEST_F(CameraControllerTest, AHouseIsBuiltAnewWhileOneLooksAtIt) {
    Object& old = AddView("plot_0");
    old.SetActive(true);
    Eye().TransitToState("plot_0");
    EXPECT_EQ(Live(), old.Get<VirtualCamera>());
    // The camera is destroyed while it is the live one, and the next two calls come before another
    // frame has run.
    old.DestroyNow();
    Eye().ShakePlayerCamera(0.3f, 2, 0.1f);
    Eye().FreeMoveToPosition({5, 0, 5}, 0.1f).Forget();
    EXPECT_EQ(Live(), Eye().tutorialCamera.Get());
    Object& now = AddView("plot_0");
    now.SetActive(true);
    Eye().TransitToState("plot_0");
    EXPECT_EQ(Live(), now.Get<VirtualCamera>());
}

} // namespace Game
