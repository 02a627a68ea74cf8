// Agents: arriving, walking around corners and past others, stopping.

#include "Engine/Navigation/Agents.h"

#include "Engine/Entities/System.h"
#include "Engine/Entities/Transform.h"
#include "Engine/Navigation/AgentIndex.h"

#include <gtest/gtest.h>

using namespace Engine;

namespace {

// The world runs these systems in Update; without them the agents would stay where they are.
SystemList Systems() {
    SystemList systems;
    RegisterNavigation(systems);
    return systems;
}

// A level rectangle at height 0, its corners listed in one direction around it. It serves for
// outlines as well as for holes.
std::vector<Vector3> Area(float x0, float z0, float x1, float z1) {
    return {{x0, 0, z0}, {x0, 0, z1}, {x1, 0, z1}, {x1, 0, z0}};
}

struct AgentsTest : testing::Test {
    World world{"Test", Systems()};

    // Without a call of AddWall there is no mesh in the world, and such an agent walks straight to
    // its destination.
    Entity Make(Vector3 place, float speed = 5, float acceleration = 8) {
        return world.Create(LocalTransform{place}, Agent{}, AgentBody{}, AgentShape{},
                            AgentLocomotion{speed, acceleration}, AgentCollider{}, AgentSeparation{}, NavMeshPath{});
    }
    Vector3 Place(Entity who) { return world.Get<LocalTransform>(who).Position; }
    AgentBody& Body(Entity who) { return world.Edit<AgentBody>(who); }

    // Seconds until the agent has stopped.
    float Arrive(Entity who, float delta = 1 / 60.f, float limit = 60) {
        // Gives 0 if the agent has stopped already, and about limit if it is still walking. Tests
        // also pass a small limit to let it go just part of the way.
        float time = 0;
        for (; time < limit && !Body(who).IsStopped; time += delta) world.Update(delta);
        return time;
    }
    // A field of 20 × 20 with a wall across it, which has a gap in the north.
    void AddWall() {
        // The hole spans x from 9 to 11 and z from 0 to 16, which leaves the strip from z = 16 to
        // 20 open.
        world.Create(std::make_shared<NavMesh>(std::vector<Floor>{{Area(0, 0, 20, 20), {Area(9, 0, 11, 16)}}}));
    }
};

TEST_F(AgentsTest, ArriveWithLongAndShortFrames) {
    for (bool wall : {false, true}) {
        // The first round has no mesh at all, the second one the wall.
        if (wall) AddWall();
        for (float delta : {1 / 120.f, 1 / 30.f, 0.1f, 1.f}) {
            Entity who = Make({5, 0, 10});
            Body(who).SetDestination({15, 0, 10});
            float time = Arrive(who, delta);
            EXPECT_LT(Distance(Place(who), {15, 0, 10}), 0.11f) << delta;
            // The path is 10 long, or 16.4 through the gap; some time goes into starting and braking.
            float fastest = (wall ? 16.4f : 10) / 5;
            // Through the gap it is 7.2 to the corner (9, 16), 2 along the wall and 7.2 down
            // again. Without the wall and with frames of 0.1, the time must lie between 1.9 and 3
            // seconds.
            EXPECT_GT(time, fastest - delta) << delta;
            EXPECT_LT(time, fastest * 1.15f + 0.5f + 2 * delta) << delta;
            EXPECT_EQ(Body(who).Velocity, Vector3()) << delta;
            // Otherwise it would stand at the destination of the next agent.
            world.Destroy(who);
        }
    }
}

TEST_F(AgentsTest, StoppedOnesNeverMove) {
    Entity who = Make({1, 0, 1});
    Body(who).SetDestination({9, 0, 1});
    Arrive(who, 0.1f, 0.5f);
    Body(who).Stop();
    Body(who).Velocity = {3, 0, 4}; // only a viewing direction
    Vector3 place = Place(who);
    // Placed one step ahead and sent straight through the stopped agent, which must not give way.
    Entity pushy = Make(place + Vector3{1, 0, 0});
    Body(pushy).SetDestination({-5, 0, 1});
    Arrive(pushy);
    EXPECT_EQ(Place(who), place);
    EXPECT_EQ(Body(who).Velocity, (Vector3{3, 0, 4}));

    Body(who).IsStopped = false; // continues to its destination, not in its viewing direction
    world.Update(1 / 60.f);
    EXPECT_GT(Place(who).x, place.x);
    // Moving along the set velocity would shift z by 4 / 60, about 0.067, which is more than the
    // tolerance.
    EXPECT_NEAR(Place(who).z, place.z, 0.02f);
    Arrive(who);
    EXPECT_LT(Distance(Place(who), {9, 0, 1}), 0.11f);
}

TEST_F(AgentsTest, WithoutAWayTheyStop) {
    AddWall();
    // Three reasons to give up: lost stands off the mesh, dreamer wants to go far beyond it, and
    // rooted has no AgentLocomotion to move with.
    Entity lost = Make({100, 0, 100}), dreamer = Make({5, 0, 5}),
           rooted = world.Create(LocalTransform{}, Agent{}, AgentBody{});
    Body(lost).SetDestination({5, 0, 5});
    Body(dreamer).SetDestination({100, 0, 100});
    Body(rooted).SetDestination({5, 0, 5});
    world.Update(0.1f);
    for (Entity who : {lost, dreamer, rooted}) EXPECT_TRUE(Body(who).IsStopped);
    EXPECT_EQ(Place(dreamer), (Vector3{5, 0, 5}));

    // A destination slightly beside the mesh means its nearest edge.
    Body(dreamer).SetDestination({5, 0, -3});
    Arrive(dreamer);
    EXPECT_LT(Distance(Place(dreamer), {5, 0, 0}), 0.11f);
}

// The joystick sets a point one step ahead in every frame and needs full speed at once.
TEST_F(AgentsTest, SteeringIsNotSlowedByItsNearDestination) {
    const float delta = 1 / 60.f;
    // This acceleration times the length of a frame is 1, which has to be enough to reach full
    // speed in the first frame.
    Entity hero = Make({2, 0, 5}, 6, 1 / delta);
    AddWall();
    for (int frame = 0; frame < 60; ++frame) {
        Body(hero).SetDestination(Place(hero) + Vector3{1, 0, 0});
        world.Update(delta);
    }
    // 60 frames at speed 6 cover 6 units from x = 2. Any braking before the near destination would
    // miss the tolerance.
    EXPECT_NEAR(Place(hero).x, 8, 0.01f);
    for (int frame = 0; frame < 60; ++frame) { // along the wall
        Body(hero).SetDestination(Place(hero) + Vector3{0.6f, 0, 0.8f});
        world.Update(delta);
    }
    // The edge of the wall stops x at 9, while the part of the step along the wall still carries z
    // forward.
    EXPECT_NEAR(Place(hero).x, 9, 0.01f);
    EXPECT_GT(Place(hero).z, 8);
}

TEST_F(AgentsTest, FollowAMovingTargetAndComeThroughCrowds) {
    AddWall();
    // Three columns and four rows, x from 9.5 to 10.5 and z from 16.5 to 19.5; i / 3 is an integer
    // division.
    for (int i = 0; i < 12; ++i) Make({9.5f + i % 3 * 0.5f, 0, 16.5f + i / 3}); // they block the gap
    Entity hunter = Make({5, 0, 10}), prey = Make({15, 0, 10}, 3);
    Body(prey).SetDestination({15, 0, 2});
    // Up to ten seconds. The prey stops after 8 units, and the hunter's way of about 24 takes some
    // 5 seconds at speed 5, so there is time left for the crowd.
    for (int frame = 0; frame < 600 && Distance(Place(hunter), Place(prey)) > 0.5f; ++frame) {
        Body(hunter).SetDestination(Place(prey));
        world.Update(1 / 60.f);
    }
    EXPECT_LE(Distance(Place(hunter), Place(prey)), 0.5f);
}

TEST_F(AgentsTest, WalkersDrawApart) {
    Entity a = Make({0, 0, 0}), b = Make({0, 0, 0}), ghost = Make({0, 0, 0});
    // With its shape off and its separation removed, ghost isn't pushed aside and stays on the
    // line x = 0.
    world.Switch<AgentShape>(ghost, false);
    world.Remove<AgentSeparation>(ghost);
    for (Entity who : {a, b, ghost}) Body(who).SetDestination({0, 0, 20});
    for (int frame = 0; frame < 60; ++frame) world.Update(1 / 60.f);
    // Both start at the same point, where no direction leads apart, and must separate all the
    // same.
    EXPECT_GT(Distance(Place(a), Place(b)), 0.8f);
    EXPECT_NEAR(Place(ghost).x, 0, 0.001f);
}

// New floors are built in the background and join the ground at the same frame in every run.
TEST_F(AgentsTest, NewFloorsAreBuiltBesideTheGame) {
    // A large island far away makes it the size of a region.
    const Floor island{Area(0, 100, 100, 180), {}};
    Entity region = world.Create(RegionFloors{{{Area(0, 0, 10, 10), {}}, island}, {}});
    const float buildTime = world.Get<RegionFloors>(region).BuildTime();
    auto pass = [&](float seconds) {
        for (; seconds > 0; seconds -= 0.1f) world.Update(0.1f);
    };
    // Stops just short of the build time, and the next pass goes beyond it, so the mesh has to
    // appear in between.
    pass(buildTime - 0.2f);
    EXPECT_FALSE(world.Has<NavMesh>(region));
    pass(0.5f);
    Entity who = Make({5, 0, 5});
    Body(who).SetDestination({15, 0, 5});
    Arrive(who);
    EXPECT_TRUE(Body(who).IsStopped);
    // The destination lies outside the first floor, so the agent ends at the edge at x = 10.
    EXPECT_LT(Place(who).x, 10.2f);

    // The new floor shares the edge at x = 10. Once it is built, the agent can cross to the
    // destination it couldn't reach before.
    world.Edit<RegionFloors>(region).Floors.push_back({Area(10, 0, 20, 10), {}});
    pass(buildTime + 0.2f);
    Body(who).SetDestination({15, 0, 5});
    Arrive(who);
    EXPECT_LT(Distance(Place(who), {15, 0, 5}), 0.11f);
    Entity gone = world.Create(RegionFloors{{{Area(30, 0, 40, 10), {}}, island}, {}});
    world.Update(0.1f);
    // Destroyed while its floors are still being built; the result must not turn up in the world
    // later.
    world.Destroy(gone);
    pass(buildTime + 0.2f);
    EXPECT_EQ(world.CountOf<Present<NavMesh>>(), 1u);
}

TEST_F(AgentsTest, StandStillInAPausedGameAndGoOnAfterwards) {
    Entity who = Make({0, 0, 0});
    Body(who).SetDestination({5, 0, 0});
    Arrive(who, 0.1f, 0.5f);
    // As long as an entity with this component exists, agents stand still.
    Entity pause = world.Create(AgentsStandStill{});
    Vector3 place = Place(who);
    Arrive(who, 0.1f, 1);
    EXPECT_EQ(Place(who), place);
    EXPECT_EQ(Body(who).Velocity, Vector3()) << "it does not walk on the spot either";
    world.Destroy(pause);
    // Works without a new SetDestination, so the pause must not have set IsStopped: Arrive would
    // return at once.
    Arrive(who);
    EXPECT_LT(Distance(Place(who), {5, 0, 0}), 0.11f);
}

// After a knockback or teleport, agents plan a new path.
TEST_F(AgentsTest, FindTheirWayAfterBeingCarriedOff) {
    AddWall();
    Entity who = Make({12, 0, 10});
    Body(who).SetDestination({15, 0, 10});
    Arrive(who, 0.1f, 0.2f);
    // Now the wall lies between the agent and its destination, so the rest of the old path is of
    // no use.
    world.Edit<LocalTransform>(who).Position = {5, 0, 10};
    Arrive(who);
    EXPECT_LT(Distance(Place(who), {15, 0, 10}), 0.11f);
}

TEST_F(AgentsTest, AreFoundByTheCellsTheyStandIn) {
    std::vector<Entity> near;
    for (int i = 0; i < 500; ++i) {
        // A grid with a spacing of 7. Odd ones are in layer 1, even ones in layer 2, and near
        // collects those that the search must find.
        Entity who = world.Create(LocalTransform{{i % 25 * 7.f - 80, 0, i / 25 * 7.f - 70}}, Agent{i % 2 ? 1u : 2u});
        if (Distance(Place(who), {3, 0, 3}) <= 20 && i % 2) near.push_back(who);
    }
    world.Update(0.1f);
    auto visit = [&](float radius, uint32_t layers) {
        std::vector<Entity> found;
        world.GetSingle<AgentIndex>().Visit({3, 0, 3}, radius, layers,
                                            [&](const AgentIndex::Entry& agent) { found.push_back(agent.Who); });
        return found;
    };
    std::vector<Entity> found = visit(20, 1);
    // Compared before sorting, so the order of the visit has to be the same, too.
    EXPECT_EQ(visit(20, 1), found);
    std::sort(found.begin(), found.end());
    EXPECT_EQ(std::unique(found.begin(), found.end()), found.end());
    // std::includes needs both ranges sorted; near is in order of creation. Extra finds are
    // allowed, because whole cells are visited, not an exact circle.
    EXPECT_TRUE(std::includes(found.begin(), found.end(), near.begin(), near.end()));
    EXPECT_LT(found.size(), 60u); // far from all
    EXPECT_EQ(visit(1e9f, AllLayers).size(), 500u);
    world.Destroy(near[0]);
    // No Update has run since Destroy, so the visit itself has to leave out the destroyed agent.
    EXPECT_EQ(visit(1e9f, AllLayers).size(), 499u);
}

TEST(AgentTypes, AreFoundByName) {
    SetAgentTypes({{0, "Default"}, {7, "Giant"}});
    EXPECT_EQ(AgentTypeId("Giant"), 7);
    // An unknown name gives 0, the same id as "Default".
    EXPECT_EQ(AgentTypeId("Nobody"), 0);
    // The table outlives this test, so Giant is taken out again.
    SetAgentTypes({{0, "Default"}});
}

} // namespace
