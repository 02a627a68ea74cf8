// Trigger events: Enter, Stay and Exit.

#include "Engine/Entities/System.h"
#include "Engine/Entities/Transform.h"
#include "Engine/Physics/Physics.h"

#include <gtest/gtest.h>

using namespace Engine;

namespace {

// Runs a physics world with one trigger and a few moving bodies and checks which events the
// trigger collects. A test moves or changes an entity, then calls Frame, which updates the world
// once and turns the trigger's event buffer into a short text such as "=hero+other". Since Enter,
// Stay and Exit depend on the frame before, the order of the Frame calls matters, and some calls
// serve only to get past a change. The two flags are the categories of the collision masks.
enum : uint32_t { Player = 1, Poi = 2 };

SystemList Systems() {
    SystemList systems;
    RegisterTransforms(systems);
    RegisterPhysics(systems);
    return systems;
}

struct TriggerTest : testing::Test {
    // Must stay the first member: trigger and hero are created in it by their initialisers, which
    // run in the order of declaration.
    World world{"Test", Systems()};
    // Static, as in scenes, and with its tag off.
    Entity trigger =
        world.Create(LocalTransform{}, Buffer<StatefulTriggerEvent>(),
                     PhysicsCollider::Sphere({}, 2).With(CollisionResponse::RaiseTriggerEvents, Poi, Player));
    Entity hero = Walker({10, 0, 0});

    // The tag begins switched off. Frame then checks after each update that it is on exactly when
    // the trigger has events.
    TriggerTest() { world.AddSwitched(trigger, OnStatefulTriggerTag{}, false); }

    Entity Walker(Vector3 place) {
        return world.Create(LocalTransform{place}, PhysicsBody{},
                            PhysicsCollider::Sphere({}, 1).With(CollisionResponse::Collide, Player, Player | Poi));
    }
    void Put(Entity who, float x) { world.Edit<LocalTransform>(who).Position = {x, 0, 0}; }

    // Runs a frame and lists the trigger's events: "+" Enter, "=" Stay, "-" Exit.
    std::string Frame() {
        world.Update(0.1f);
        std::string text;
        for (const StatefulTriggerEvent& event : world.Get<StatefulTriggerEvent>(trigger)) {
            Entity other = event.GetOtherEntity(trigger);
            // Uses the numeric value of the state as an index, so the characters must keep the
            // order Enter = 1, Stay = 2, Exit = 3.
            text += " +=-"[int(event.State)];
            text += other == hero ? "hero" : "other";
        }
        EXPECT_EQ(world.IsOn<OnStatefulTriggerTag>(trigger), !text.empty());
        return text;
    }
};

TEST_F(TriggerTest, TellsWhoComesStaysAndLeaves) {
    EXPECT_EQ(Frame(), "");
    // The radii are 2 and 1, so contact ends beyond a distance of 3.
    Put(hero, 3); // just touches
    EXPECT_EQ(Frame(), "+hero");
    EXPECT_EQ(Frame(), "=hero");
    Entity other = Walker({1, 0, 0});
    EXPECT_EQ(Frame(), "=hero+other");
    Put(hero, 3.01f);
    EXPECT_EQ(Frame(), "-hero=other");
    // The Exit event is still reported in the next frame, although the entity is gone by then.
    world.Destroy(other);
    EXPECT_EQ(Frame(), "-other");
    EXPECT_EQ(Frame(), "");
}

// Invalid sizes from tables must not stop the game.
TEST_F(TriggerTest, ShapesOfAbsurdSizeCostNoMoreThanOthers) {
    for (float size : {1e8f, 1e30f, 3e38f}) {
        // At 3e38 even the diameter is beyond the range of a float. The meeting must still be
        // found, and the normal radius must end it, as the hero at 5 is 2 out of reach.
        world.Edit<PhysicsCollider>(trigger).Radius = size;
        Put(hero, 5);
        EXPECT_EQ(Frame(), "+hero") << size;
        world.Edit<PhysicsCollider>(trigger).Radius = 2;
        EXPECT_EQ(Frame(), "-hero") << size;
    }
}

TEST_F(TriggerTest, ANewColliderIsNoNewMeeting) {
    Put(hero, 3);
    Frame();
    auto& collider = world.Edit<PhysicsCollider>(trigger);
    // The box reaches x = 3, so the hero still touches it. The meeting goes on as Stay, without an
    // Exit and a new Enter.
    collider = PhysicsCollider::Box({}, {6, 0, 6}).With(CollisionResponse::RaiseTriggerEvents, Poi, Player);
    EXPECT_EQ(Frame(), "=hero");
    world.Edit<PhysicsCollider>(trigger).Response = CollisionResponse::None;
    EXPECT_EQ(Frame(), "-hero");
    EXPECT_EQ(Frame(), "");
}

TEST_F(TriggerTest, DisabledOnesHaveLeft) {
    Put(hero, 0);
    Frame();
    world.SetEnabled(hero, false);
    EXPECT_EQ(Frame(), "-hero");
    world.SetEnabled(hero, true);
    EXPECT_EQ(Frame(), "+hero");
    // A re-enabled trigger has no old events.
    world.SetEnabled(trigger, false);
    // The result of the first frame after switching off is left open; only the second must be
    // empty.
    Frame();
    EXPECT_EQ(Frame(), "");
    world.SetEnabled(trigger, true);
    EXPECT_EQ(Frame(), "+hero");
}

TEST_F(TriggerTest, OnlyThoseWhoseMasksAcceptEachOtherMeet) {
    Put(hero, 0);
    struct {
        uint32_t belongsTo, collidesWith;
        bool meet;
    } cases[] = {{Poi, Player, true}, {Poi, Poi, false}, {4, Player, false}, {~0u, ~0u, true}, {0, ~0u, false}};
    for (auto c : cases) {
        auto& collider = world.Edit<PhysicsCollider>(trigger);
        collider = collider.With(CollisionResponse::RaiseTriggerEvents, c.belongsTo, c.collidesWith);
        // This frame takes up the Enter or Exit caused by the new masks, so that the next shows
        // the steady state.
        Frame();
        EXPECT_EQ(Frame(), c.meet ? "=hero" : "") << c.belongsTo << " " << c.collidesWith;
    }
}

TEST_F(TriggerTest, StaticOnesNeverMeetAndTriggersMeetEachOther) {
    // The masks of the plate and the trigger accept each other, so only the lack of motion can
    // keep them from meeting. An entity without a PhysicsBody counts as static, just like one with
    // MotionType::Static.
    auto plate = PhysicsCollider::Box({}, {1, 1, 1}).With(CollisionResponse::RaiseTriggerEvents, Player, Poi);
    Entity other = world.Create(LocalTransform{}, plate, Buffer<StatefulTriggerEvent>());
    EXPECT_EQ(Frame(), "");
    world.Add(other, PhysicsBody{MotionType::Static});
    EXPECT_EQ(Frame(), "");
    world.Add(other, PhysicsBody{});
    EXPECT_EQ(Frame(), "+other");
    // The other trigger gets the event in its own buffer too.
    EXPECT_EQ(world.Get<StatefulTriggerEvent>(other).size(), 1u);
}

// Children collide at their parents' current positions, not at those of the last frame.
TEST_F(TriggerTest, ChildrenMeetWhereTheirParentsAre) {
    Entity cart = world.Create(LocalTransform{{50, 0, 0}, {}, 2});
    Put(hero, 1);
    world.Add(hero, Parent{cart});
    Frame();
    Put(cart, 3); // the hero is at 5 with scale 2
    EXPECT_EQ(Frame(), "");
    // Puts the hero at 2 + 1 * 2 = 4, where its doubled radius of 2 just touches the trigger's 2.
    // With last frame's position, 5, there would be no contact.
    Put(cart, 2);
    EXPECT_EQ(Frame(), "+hero");
}

TEST_F(TriggerTest, CompoundsSayWhichPartTouches) {
    // Part 0 at x = -9 is out of the hero's reach, so the event must name part 1. The hero's
    // collider has no parts and reports WholeCollider.
    world.Edit<PhysicsCollider>(trigger) =
        PhysicsCollider::Compound({{{-9, 0, 0}, 1}, {{0, 0, 0}, 1}}).With(CollisionResponse::RaiseTriggerEvents);
    Put(hero, 0);
    EXPECT_EQ(Frame(), "+hero");
    const StatefulTriggerEvent& event = world.Get<StatefulTriggerEvent>(trigger)[0];
    EXPECT_EQ(event.EntityA, trigger);
    EXPECT_EQ(event.ColliderKeyA, 1u);
    EXPECT_EQ(event.ColliderKeyB, WholeCollider);
}

} // namespace
