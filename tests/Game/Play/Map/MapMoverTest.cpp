// Pinch gesture and inertia of a map.

#include "Game/Play/Map/MapMover.h"

#include "Engine/UI/EventSystem.h"
#include "Support/Worlds.h"

namespace Game {
namespace {

struct MapMoverTest : SeenWorldsTest {
    MapMoverTest() {
        window = Object::Create("window", canvas);
        window->SetActive(false);
        window->Require<RectTransform>().Stretch(0);
        window->Add<Image>();
        zoom = Object::Create("zoom", window);
        Object& map = Object::Create("map", zoom);
        map.Require<RectTransform>().Pin({0.5f, 0.5f}, {}, {4000, 4000});
        mover = window->Add<MapMover>();
        mover->zoomHandlerView = zoom->Require<RectTransform>();
        mover->mapImageHolder = map.Require<RectTransform>();
        mover->uxConfig = {.minScale = 1, .maxScale = 4};
        window->SetActive(true);
        Frames(2);
    }
    void Touch(PointerInput::EPhase phase, int finger, Vector2 place) {
        EventSystem::Current().Feed({phase, finger, place});
    }

    Ref<Object> window, zoom;
    Ref<MapMover> mover;
};

} // namespace

// One finger rests, and the other one sends several moves in a frame.
TEST_F(MapMoverTest, GrowsAsFarAsTheFingersPart) {
    const Vector2 thumb{200, 200};
    Touch(PointerInput::Down, 1, thumb);
    Touch(PointerInput::Down, 2, {300, 200});
    Frames(1);
    Touch(PointerInput::Move, 2, {320, 200}); // it begins to drag
    Frames(1);
    const float before = zoom->LocalScale().x;
    for (float x : {340.f, 360.f, 400.f}) Touch(PointerInput::Move, 2, {x, 200});
    Frames(1);
    EXPECT_NEAR(zoom->LocalScale().x / before, 200 / 120.f, 0.01f);
    Touch(PointerInput::Up, 1, thumb);
    Touch(PointerInput::Up, 2, {400, 200});
    Frames(1);
}

// A finger is lifted in a frame of its own, after the last move.
TEST_F(MapMoverTest, GlidesOnceTheFingerIsLifted) {
    const RectTransform& map = *mover->mapImageHolder;
    Touch(PointerInput::Down, 1, {200, 200});
    Frames(1);
    for (float x : {230.f, 260.f}) {
        Touch(PointerInput::Move, 1, {x, 200});
        Frames(1);
    }
    const float released = map.AnchoredPosition.x;
    Touch(PointerInput::Up, 1, {260, 200});
    Frames(1);
    EXPECT_GT(map.AnchoredPosition.x, released + 5) << "inertia of a drag";

    Touch(PointerInput::Down, 1, {200, 200});
    Frames(1);
    Touch(PointerInput::Up, 1, {200, 200});
    mover->GlideTo({300, -100}); // as the tapped pin of a lamp does
    Frames(90);
    EXPECT_NEAR(map.AnchoredPosition.x, -300, 5);
    EXPECT_NEAR(map.AnchoredPosition.y, 100, 5);
}

} // namespace Game
