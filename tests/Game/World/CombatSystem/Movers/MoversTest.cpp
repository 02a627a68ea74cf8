// Movement by abilities.

#include "Engine/Navigation/Agents.h"
#include "Engine/Physics/Physics.h"
#include "Foundation/EntityCore/EntityFactory.h"
#include "Foundation/EntityCore/ViewLink.h"
#include "Foundation/REDIzar/EntityGeneratorSystems/Spawning.h"
#include "Foundation/REDIzar/TargetDetectionSystems/Targets.h"
#include "Foundation/REDIzar/ViewSystems/DecorationSlots.h"
#include "Game/World/CommonSystems/Combat.h"
#include "Game/World/CommonSystems/Components.h"
#include "Game/World/View/PhysicShapeTransfer.h"
#include "Game/World/View/VisualController.h"
#include "Support/Worlds.h"

namespace Game {
namespace {

// Fixture for the movement words. A test places bare entities, attaches converters by their table
// names and lets frames pass, so each mover is built from JSON and not by adding its components by
// hand. A frame counts as a sixtieth of a second in the numbers below.
struct MoversTest : WorldsTest {
    // The place goes into both the local and the world transform, so the two agree even before a
    // first frame has run. An unturned Thing looks along +z, which the straight movers below rely
    // on.
    Entity Thing(Vector3 place = {}, StatHashMap stats = {}) {
        Entity thing = CreatePlaced(World());
        World().Edit<LocalTransform>(thing).Position = place;
        World().Edit<WorldTransform>(thing).Value.T = place;
        World().Add(thing, std::move(stats));
        return thing;
    }
    // Adds a converter of the tables to an entity: its name, and further JSON members.
    void Say(Entity entity, std::string_view word, std::string_view values = {}) {
        // Doubled braces are literal ones. Say(e, "SpinRotation+_", "\"DegreesPerSecond\":90")
        // gives an array with one object, whose $type ends in "Components.SpinRotation+_,
        // Game.Scripts" and whose second member is DegreesPerSecond. The comma is left out when
        // there are no values, since a trailing one would not be valid JSON.
        const std::string cell = Format(
            "[{{\"$type\":\"WayfarWorld.CombatSystem.AbilitySystemExtension.Components.{0}, Game.Scripts\"{1}{2}}}]",
            word, values.empty() ? "" : ",", values);
        // The converters write into the buffer; the entity gets its components when the buffer is
        // played, so a test may look at them as soon as Say returns.
        CommandBuffer commands(World());
        for (auto& converter : EntityConverter::ConvertJsonToComponentsData(cell)) converter->Convert(commands, entity);
        commands.Play();
    }
    // The effect is itself a Thing with a transform at the origin, because some words, such as the
    // circle and the landing mark, move the effect and not its target. It lives until the test
    // destroys it, and its caster counts as its source too.
    Entity Effect(Entity caster, Entity target, std::string_view word, std::string_view values = {}) {
        Entity effect = Thing();
        World().Add(effect, CasterComponent{caster}, SourceComponent{caster}, AffectedTargetComponent{target});
        Say(effect, word, values);
        return effect;
    }
    // Adds a trigger that waits for a condition of the caster.
    Entity Await(Entity caster, std::string_view word) {
        // The set starts empty and fills when the condition comes true for this caster. Each
        // trigger gets a single word, so IsMet need not ask which condition was met.
        Entity trigger = World().Create(CasterComponent{caster}, CompletedTriggerHashSet{});
        Say(trigger, word);
        return trigger;
    }
    bool IsMet(Entity trigger) { return !World().Get<CompletedTriggerHashSet>(trigger).Value.IsEmpty(); }
    Vector3 PlaceOf(Entity who) { return World().Get<LocalTransform>(who).Position; }
    Vector3 LookOf(Entity who) { return World().Get<LocalTransform>(who).Forward(); }
};

} // namespace

// The push is as long as force less weight: 10 - 4 = 6 units along x, away from the hero. While it
// lasts the enemy's aggro is switched off, and each way the push can end has to switch it on
// again.
TEST_F(MoversTest, ABlowPushesAsFarAsItsForceIsAboveTheWeight) {
    Entity hero = Thing({0, 0, 0}, {{"Force", 10}});
    Entity enemy = AddEnemy("ShyCap", 1, {2, 0, 0});
    Frames(5);
    World().Edit<StatHashMap>(enemy).Add(StatName::Weight, 4);
    // Read after the first five frames, so that whatever the enemy walks in them does not count as
    // part of the push.
    const Vector3 before = PlaceOf(enemy);
    // The effect is gone after one frame while the push goes on for several more. The movement
    // therefore has to live on the enemy and not depend on the effect.
    auto push = [&](std::string_view word, std::string_view values = {}) {
        Entity effect = Effect(hero, enemy, word, values);
        Frames(1);
        World().Destroy(effect);
    };
    push("ForceBackAffectedTarget");
    EXPECT_FALSE(World().IsOn<EnemyAggroComponent>(enemy)) << "it has no mind of its own meanwhile";
    Frames(20);
    EXPECT_NEAR(PlaceOf(enemy).x - before.x, 6, 0.5f);
    EXPECT_TRUE(World().IsOn<EnemyAggroComponent>(enemy));

    World().Edit<LocalTransform>(enemy).Position = before;
    push("ForceBackAffectedTarget");
    Frames(3);
    // Moved by something else three frames into the push. A mover that kept writing places along
    // its old path would pull the enemy back to about x = 8, so it has to notice the jump, give up
    // and hand back the aggro.
    World().Edit<LocalTransform>(enemy).Position = {90, 0, 0};
    Frames(20);
    EXPECT_NEAR(PlaceOf(enemy).x, 90, 2) << "a portal has carried it away";
    EXPECT_TRUE(World().IsOn<EnemyAggroComponent>(enemy));

    // Now force less weight is 10 - 11 = -1. That must not turn into a pull towards the hero or a
    // push of one unit.
    World().Edit<StatHashMap>(enemy).Add(StatName::Weight, 11);
    World().Edit<LocalTransform>(enemy).Position = before;
    push("ForceBackAffectedTarget");
    Frames(20);
    EXPECT_LT(PlaceOf(enemy).x - before.x, 1) << "it is too heavy";
    World().AddSwitched(enemy, IgnoreKnockBackTag{}, true);
    const Vector3 now = PlaceOf(enemy);
    // This word brings its own weight and force. Without the tag such a blow does take hold, as
    // the next step shows; the bound of 1 leaves room for what the enemy walks by itself.
    push("CustomForceBackAffectedTarget+_", "\"Weight\":1,\"Force\":5");
    Frames(10);
    EXPECT_LT(Distance(PlaceOf(enemy), now), 1) << "nothing moves the immune";

    World().Switch<IgnoreKnockBackTag>(enemy, false);
    push("CustomForceBackAffectedTarget+_", "\"Weight\":1,\"Force\":5");
    Frames(5);
    EXPECT_FALSE(World().IsOn<EnemyAggroComponent>(enemy));
    // Immunity that begins in the middle of a push must end it. If the push were merely skipped
    // from then on, the aggro would stay off and the enemy would stand there for good.
    World().Switch<IgnoreKnockBackTag>(enemy, true);
    Frames(2);
    EXPECT_TRUE(World().IsOn<EnemyAggroComponent>(enemy)) << "a boss who takes root fights on";
}

// Knockback while the navigation mesh is rebuilt, as when a dungeon room is loaded.
TEST_F(MoversTest, NobodyIsPushedThroughAWall) {
    // A rectangle on the ground from fromX to toX that reaches from -9 to 9 in z, with its corners
    // given in order around the edge.
    auto square = [](float fromX, float toX) {
        return std::vector<Vector3>{{fromX, 0, -9}, {fromX, 0, 9}, {toX, 0, 9}, {toX, 0, -9}};
    };
    // A floor with a hole from x = 4 to x = 5. The hole is as deep as the floor itself, so there
    // is no way round it. Each call makes a new mesh with the same shape.
    auto build = [&] { return std::make_shared<NavMesh>(std::vector<Floor>{{square(-9, 9), {square(4, 5)}}}); };
    Entity region = World().Create(build());
    Entity hero = Thing({0, 0, 0}, {{"Force", 8}});
    Entity enemy = AddEnemy("ShyCap", 1, {2, 0, 0});
    Frames(5);
    // The mesh is exchanged with no frame in between, so the push begins before the enemy has had
    // a frame on the new one. With force 8 and weight 2 it would go from 2 to 2 + 6 = 8, far
    // beyond the wall.
    World().Destroy(region);
    World().Create(build());
    World().Edit<StatHashMap>(enemy).Add(StatName::Weight, 2);
    Entity effect = Effect(hero, enemy, "ForceBackAffectedTarget");
    Frames(1);
    World().Destroy(effect);
    Frames(20);
    // Both bounds matter: above 3 shows that the push did take place, below 4.3 that it ended at
    // the edge of the hole at 4.
    EXPECT_GT(PlaceOf(enemy).x, 3);
    EXPECT_LT(PlaceOf(enemy).x, 4.3f);

    // Straight movement stops at the wall, too.
    World().Edit<LocalTransform>(enemy) = {{2, 0, 0}, Quaternion::LookRotation({1, 0, 0})};
    // At speed 8 the 25 frames below are worth 3.3 units, so without the wall the enemy would be
    // at about 5.3, on the far side.
    World().Edit<StatHashMap>(enemy).SetStatValue(StatName::MovementSpeed, 8);
    effect = Effect(enemy, enemy, "MoveAffectedTargetStraightForward");
    // The movement lasts as long as the effect's Duration is switched on. Half a second is 30
    // frames, so it is still running when the place is checked.
    World().AddSwitched(effect, Duration{0.5f, 0.5f}, true);
    Frames(25);
    EXPECT_GT(PlaceOf(enemy).x, 3);
    EXPECT_LT(PlaceOf(enemy).x, 4.3f);
}

// Eight units at speed 20 take 0.4 seconds, or 24 frames. After 15 frames the flyer must be off
// the straight line and not yet landed; 0.4 seconds more are ample for the rest.
TEST_F(MoversTest, FlightsTakeTheirTimeAndTellOfTheirLanding) {
    // Each flight has a landing condition of its own, so the word for the trigger goes along with
    // the word for the flight.
    struct {
        std::string_view Word, Values, Lands;
    } cases[] = {{"MoveBezierToTargetAuthoring", "\"UpOffset\":{\"Min\":1,\"Max\":2}", "TriggerWhenBezierLand+_"},
                 {"MoveParabolaToTargetAuthoring", "\"Height\":3", "TriggerWhenParabolaLand+_"}};
    for (auto& flight : cases) {
        Entity target = Thing({8, 0, 0});
        Entity flyer = Thing({}, {{"MovementSpeed", 20}});
        World().Add(flyer, ChaseTargetEntity{target}, TargetPosition{{8, 0, 0}});
        Say(flyer, flight.Word, flight.Values);
        // The second trigger waits for the same landing but has the target as its caster. It must
        // stay empty, or a landing would set off the triggers of units that never flew.
        Entity own = Await(flyer, flight.Lands), other = Await(target, flight.Lands);
        Frames(15);
        EXPECT_FALSE(IsMet(own)) << flight.Word;
        // The sideways and the upward distance are added, so the check holds whichever way the arc
        // bends.
        EXPECT_GT(std::abs(PlaceOf(flyer).z) + PlaceOf(flyer).y, 0.5f) << "it flies in an arc";
        EXPECT_TRUE(Comes([&] { return IsMet(own); }, 0.4f)) << flight.Word;
        EXPECT_LT(Distance(PlaceOf(flyer), {8, 0, 0}), 0.4f);
        EXPECT_FALSE(IsMet(other));
    }
}

// Speed is measured along the circle: pi units in one second, on a circumference of 4 pi, make a
// quarter of the way round. From (5, 0, 5) with radius 2 that ends at (5, 0, 7).
TEST_F(MoversTest, OrbitsGoRoundWhereTheTargetStood) {
    Entity middle = Thing({5, 0, 5}), caster = Thing();
    Entity moon = Effect(caster, middle, "MoveCircleAuthoring", "\"Speed\":3.1415927,\"Radius\":2,\"TotalTime\":1");
    // One frame lets the orbit note its centre. The middle then jumps to the origin, and the
    // circle must stay where it was.
    Frames(1);
    World().Edit<LocalTransform>(middle).Position = {};
    Frames(58);
    EXPECT_NEAR(Distance(PlaceOf(moon), {5, 0, 5}), 2, 1e-3f);
    EXPECT_NEAR(PlaceOf(moon).x, 5, 0.1f) << "it has gone a quarter of the way round";
    EXPECT_GT(PlaceOf(moon).z, 6.9f);
    // These frames take it past its TotalTime of one second. After that it must rest exactly,
    // hence the comparison without tolerance.
    Frames(10);
    const Vector3 rest = PlaceOf(moon);
    Frames(5);
    EXPECT_EQ(PlaceOf(moon), rest);
    // It has the caster in common with the moon but not the target. It must land on the centre
    // noted at the start, (5, 0, 5), and not at the origin, where the middle stands by now.
    Entity other = Effect(caster, caster, "CopyCacheCenterPosition");
    Frames(1);
    EXPECT_EQ(PlaceOf(other), Vector3(5, 0, 5));
}

TEST_F(MoversTest, NothingFreezesWhenItsTargetDies) {
    Entity target = Thing({8, 0, 0}), caster = Thing();
    // No TargetPosition is given, so the bee has nothing but the entity to go by. The captures are
    // references, and after the target's death the same lambda makes a bee whose target is already
    // gone.
    auto bee = [&] {
        Entity flyer = Thing({}, {{"MovementSpeed", 20}});
        World().Add(flyer, ChaseTargetEntity{target}, EndTimeComponent{5});
        Say(flyer, "MoveBezierToTargetAuthoring", "\"UpOffset\":{\"Min\":1,\"Max\":2}");
        return flyer;
    };
    // Speed 6 on radius 2 is 3 radians a second. Ten frames turn it by half a radian, a chord of
    // about 0.99, which is why more than 0.8 is asked for below.
    auto moon = [&] {
        return Effect(caster, target, "MoveCircleAuthoring", "\"Speed\":6,\"Radius\":2,\"TotalTime\":5");
    };
    Entity firstBee = bee(), firstMoon = moon();
    Frames(10);
    World().Destroy(target);
    Entity lateBee = bee(), lateMoon = moon();
    Frames(60);
    // The first bee has flown for 70 frames, about 23 units at speed 20, so it must have gone on
    // past x = 8, where the target died.
    EXPECT_GT(PlaceOf(firstBee).x, 10);
    EXPECT_NEAR(PlaceOf(firstBee).y, 0, 0.5f) << "along the ground";
    // This one never had a living target and so no direction to take from it. It follows its own
    // look, +z.
    EXPECT_GT(PlaceOf(lateBee).z, 5) << "straight on";
    // The first orbit keeps the centre it noted while the target lived. The late one goes round
    // the origin, where it was made and where its caster stands.
    for (auto [orbit, middle] : {std::pair(firstMoon, Vector3{8, 0, 0}), std::pair(lateMoon, Vector3())}) {
        const Vector3 before = PlaceOf(orbit);
        Frames(10);
        EXPECT_GT(Distance(PlaceOf(orbit), before), 0.8f);
        EXPECT_NEAR(Distance(PlaceOf(orbit), middle), 2, 0.01f);
    }
}

// The prey is at x = 6 and the leap ends 2 before it, at x = 4. The prey also stands 2 higher,
// which must not lift the beast. The height of the leap is an offset of the picture, and the
// entity itself stays on the ground.
TEST_F(MoversTest, ALeapEndsBeforeTheTargetAndNobodyHangsInTheAir) {
    Entity beast = AddEnemy("ShyCap", 1, {});
    Entity prey = Thing({6, 2, 0});
    Frames(5);
    // Without this the beast might walk by itself and spoil the measured places.
    World().Switch<EnemyAggroComponent>(beast, false);
    auto* figure = FindView<VisualController>(World(), beast);
    ASSERT_TRUE(figure);
    Entity landed = Await(beast, "TriggerWhenParabolaLand+_");
    Entity leap = Effect(beast, prey, "MoveParabolCasterToAffectedTarget+_", "\"LandingDistanceFromTarget\":2");
    // The mark shows where the leap will end and is read while the beast is still in the air. It
    // finds the leap though it is a separate effect with the same caster and target.
    Entity mark = Effect(beast, prey, "PlaceAtMoveParabolLandingPosition+_");
    Frames(21);
    EXPECT_NEAR(figure->VisualOffset().y, 3, 0.1f);
    EXPECT_NEAR(PlaceOf(mark).x, 4, 0.1f);
    EXPECT_FALSE(IsMet(landed));
    Frames(23);
    EXPECT_TRUE(IsMet(landed));
    EXPECT_NEAR(PlaceOf(beast).x, 4, 0.1f);
    EXPECT_NEAR(PlaceOf(beast).y, 0, 0.01f) << "it stays on its ground";
    EXPECT_NEAR(figure->VisualOffset().y, 0, 1e-4f);

    // An effect destroyed in mid-air can no longer bring the figure down, so something else has to
    // put the offset back to zero within two frames.
    World().Destroy(leap);
    leap = Effect(beast, prey, "MoveParabolCasterToAffectedTarget+_");
    Frames(20);
    EXPECT_GT(figure->VisualOffset().y, 1);
    World().Destroy(leap);
    Frames(2);
    EXPECT_NEAR(figure->VisualOffset().y, 0, 1e-4f) << "the ability was cancelled";

    Effect(beast, prey, "MoveParabolCasterToAffectedTarget+_");
    Frames(20);
    // The second leap begins while the first has the figure in the air. If it took that height for
    // its ground, the figure would end up hanging there.
    Effect(beast, prey, "MoveParabolCasterToAffectedTarget+_");
    Frames(60);
    EXPECT_NEAR(figure->VisualOffset().y, 0, 1e-4f) << "it leapt again in the air";
}

TEST_F(MoversTest, ALeapingUnitIsNotPushed) {
    Entity wolf = AddEnemy("Wolf", 1, {}), prey = Thing({6, 0, 0});
    Frames(5);
    World().Switch<EnemyAggroComponent>(wolf, false);
    const Vector3 start = PlaceOf(wolf);
    Effect(wolf, prey, "MoveParabolCasterToAffectedTarget+_");
    Frames(20);
    // The blow comes from the prey at x = 6, so it would throw the wolf back by 3 units, against
    // its leap. It starts while the wolf is on its way.
    Effect(prey, wolf, "CustomForceBackAffectedTarget+_", "\"Weight\":0,\"Force\":3");
    float x = PlaceOf(wolf).x;
    EXPECT_GT(x, start.x + 1);
    for (int i = 0; i < 40; ++i) {
        Frames(1);
        // Compared with the frame before and not just at the end, since a short jerk backwards
        // would be gone by the landing. The 0.01 allows for rounding.
        EXPECT_GE(PlaceOf(wolf).x, x - 0.01f) << "frame " << i;
        x = PlaceOf(wolf).x;
    }
    // With no landing distance given, the leap ends on the prey itself.
    EXPECT_NEAR(x, 6, 0.1f);
}

TEST_F(MoversTest, OthersGoStraightAndSomeStop) {
    Entity target = Thing({3, 0, 0});
    Entity arrow = Thing({}, {{"Range", 3}});
    World().Add(arrow, TargetPosition{{3, 0, 0}});
    // The target is at x = 3. With ContinueThroughTarget the arrow flies on past it, and 62 frames
    // at speed 6 bring it to about 6.
    Say(arrow, "MoveForwardToTargetPosition+_", "\"ContinueThroughTarget\":true");
    // The speed is the base times the stat: 2 * 3 = 6. The arrow has no MovementSpeed of its own,
    // so it could not get there without this word.
    Say(arrow, "MovementSpeedBaseOnStat+_",
        "\"StatName\":\"Range\",\"BaseMovementSpeed\":2,\"ModifierOperatorType\":\"Multiply\"");
    Frames(62);
    EXPECT_NEAR(PlaceOf(arrow).x, 6, 0.3f);
    EXPECT_NEAR(LookOf(arrow).x, 1, 1e-3f);

    Entity walker = Thing({}, {{"MovementSpeed", 6}});
    // Speed 6 for half a second is 3 units. The test runs a full second, in which a walker that
    // never stopped would reach 6.
    Say(walker, "StopMoveStraightForwardAfterSecond+_", "\"Second\":0.5");
    World().Add(walker, MoveStraightForward{});
    Frames(60);
    EXPECT_NEAR(PlaceOf(walker).z, 3, 0.3f);

    // The speed is that of the one who is moved: the arrow that casts has no MovementSpeed. Five
    // units in the one second of the Duration, then rest, though the effect is still there.
    Entity pushed = Thing({}, {{"MovementSpeed", 5}});
    Entity effect = Effect(arrow, pushed, "MoveAffectedTargetStraightForward");
    World().AddSwitched(effect, Duration{1, 1}, true);
    Frames(90);
    EXPECT_NEAR(PlaceOf(pushed).z, 5, 0.4f);
    World().Destroy(effect);
    effect = Effect(arrow, pushed, "MoveAffectedTargetStraightForward");
    World().AddSwitched(effect, Duration{1, 1}, true);
    Frames(30);
    // Cut off after 30 frames, so the way is 5 + 2.5 = 7.5. The three frames after it let the end
    // take hold before the place of rest is noted.
    World().Destroy(effect);
    Frames(3);
    const Vector3 rest = PlaceOf(pushed);
    EXPECT_GT(rest.z, 7);
    Frames(30);
    EXPECT_EQ(PlaceOf(pushed), rest) << "whoever pushed has fallen";

    Entity runner = Thing({}, {{"MovementSpeed", 10}});
    Entity there = Await(runner, "TriggerWhenMoveToAffectedTargetOffsetPositionComplete+_");
    // The goal is the target's place plus the offset, (3, 0, 2). That is about 3.6 units away, or
    // 22 frames at speed 10: not there after 10 frames, there after 30. With radius 0 it must stop
    // exactly on the spot.
    Effect(runner, target, "MoveToAffectedTargetOffsetPosition+_", "\"Offset\":{\"x\":0,\"y\":0,\"z\":2},\"Radius\":0");
    Frames(10);
    EXPECT_FALSE(IsMet(there));
    Frames(20);
    EXPECT_TRUE(IsMet(there));
    EXPECT_EQ(PlaceOf(runner), Vector3(3, 0, 2));
}

// Each word must turn the look from +z by a quarter, or leave it in the third case. The target
// position is 5 above the ground, yet the expected looks are level, so height must not tilt
// anybody.
TEST_F(MoversTest, TheyTurn) {
    struct {
        std::string_view Word, Values;
        Vector3 Look;
    } cases[] = {{"ForceRotation+_", "\"TargetEulerAngles\":{\"x\":0,\"y\":90,\"z\":0}", {1, 0, 0}},
                 {"RotateToTargetPosition", "\"OverrideYawOffset\":true", {1, 0, 0}},
                 {"RotateToTargetPosition", "", {0, 0, 1}}, // its right side points to the target
                 {"SpinRotation+_", "\"DegreesPerSecond\":90", {1, 0, 0}},
                 {"ProjectileSlowRotation+_", "\"DegreesPerSecond\":90", {1, 0, 0}}};
    for (auto& turn : cases) {
        Entity thing = Thing();
        World().Add(thing, TargetPosition{{9, 5, 0}});
        Say(thing, turn.Word, turn.Values);
        Frames(60);
        // At 90 degrees a second one frame turns by 1.5 degrees, which moves the tip of the look
        // by 0.026. The bound is smaller than that, so even one frame too few or too many is
        // noticed.
        EXPECT_LT(Distance(LookOf(thing), turn.Look), 0.02f) << turn.Word;
    }
}

// Sizes are the stat times a factor. With Area 4 the ball has radius 4 * 0.5 = 2 and the box
// starts as 4 by 2 by 2. The stat is on the caster, as the effects have none.
TEST_F(MoversTest, BodiesAreAsLargeAsAStatSays) {
    Entity caster = Thing({}, {{"Area", 4}});
    Entity ball = Effect(caster, caster, "SphereColliderSizeBaseOnStatAuthoring",
                         "\"StatName\":\"Area\",\"RadiusMultiplier\":0.5,\"ColliderBelongsTo\":64");
    Entity box =
        Effect(caster, caster, "BoxColliderSizeBaseOnStatAuthoring",
               "\"StatName\":\"Area\",\"SizeMultiplier\":{\"x\":1,\"y\":0.5,\"z\":0.5},\"ColliderCollidesWith\":5");
    // A second word on the same entity. It adds 6 to z over the Duration of 2 seconds, so halfway
    // z is 2 + 3 = 5. The centre moves by half of what was added, 1.5, which keeps the back face
    // where it was.
    Say(box, "ExtendBoxCollider+_", "\"ExtendAmount\":6,\"ExtendZ\":true");
    World().AddSwitched(box, Duration{2, 2}, true);
    Frames(1);
    EXPECT_EQ(World().Get<PhysicsCollider>(ball).Radius, 2);
    EXPECT_EQ(World().Get<PhysicsCollider>(ball).BelongsTo, 64u);
    Frames(60);
    const PhysicsCollider& body = World().Get<PhysicsCollider>(box);
    // Extent is half the size, hence the doubling.
    EXPECT_TRUE(Distance(body.Extent * 2, {4, 2, 5}) < 0.2f);
    EXPECT_NEAR(body.Center.z, 1.5f, 0.1f) << "it grows to one side";
    EXPECT_EQ(body.CollidesWith, 5u) << "and still meets the same";

    Entity stone = Thing({}, {{"SpawnScale", 3}});
    Say(stone, "ScaleEntityBaseOnStat+_", "\"StatName\":\"SpawnScale\",\"Multiplier\":0.5");
    Frames(1);
    EXPECT_EQ(World().Get<LocalTransform>(stone).Scale, 1.5f);
    // The scale is set and not multiplied: 2 replaces the 1.5 that came from the stat, where a
    // product would give 3.
    Say(stone, "SetScaleComponent+SetScale", "\"scale\":2");
    Frames(1);
    EXPECT_EQ(World().Get<LocalTransform>(stone).Scale, 2);
}

TEST_F(MoversTest, WhileAnEffectLastsNobodyIsInTheWay) {
    Entity enemy = AddEnemy("ShyCap", 1, {});
    Frames(4);
    Entity effect = Effect(enemy, enemy, "TemporaryDisableAgentShape");
    World().AddSwitched(effect, Duration{5, 5}, true);
    Frames(1);
    EXPECT_FALSE(World().IsOn<AgentShape>(enemy));
    // Destroyed long before its 5 seconds are over. The shape must come back then too, or others
    // would walk through the enemy from then on.
    World().Destroy(effect);
    Frames(1);
    EXPECT_TRUE(World().IsOn<AgentShape>(enemy));

    Entity dash = Effect(enemy, enemy, "AffectedTargetDashToTargetPosition+_", "\"Speed\":30");
    // The goal is on the effect, not on the one who dashes. Nine units at speed 30 take 18 frames,
    // and 30 are given.
    World().Add(dash, TargetPosition{{0, 0, 9}});
    Frames(30);
    EXPECT_LT(Distance(PlaceOf(enemy), {0, 0, 9}), 1.1f);
}

// Colliders at the weak point, and colliders that follow a decoration slot.
TEST_F(MoversTest, BodiesFollowTheFigure) {
    Entity enemy = AddEnemy("ShyCap", 1, {});
    Frames(4);
    // The weak point is 1 along x and 1 above the enemy. The enemy is turned by 90 degrees and
    // looks along x, so in its own space the point lies at z = 1. Height is left out, which gives
    // (0, 0, 1).
    Entity point = Thing({2, 1, 0});
    World().Add(enemy, WeakPoint{"Head", point});
    World().Edit<LocalTransform>(enemy) = {{1, 0, 0}, Quaternion::Euler(0, 90, 0)};
    World().Switch<EnemyAggroComponent>(enemy, false);
    Frames(2);
    EXPECT_LT(Distance(World().Get<PhysicsCollider>(enemy).Center, {0, 0, 1}), 0.05f);

    Object& horns = Object::Create("horns");
    // The name ties this collider to the slot object made below, which is called "Head" as well.
    horns.Add<PhysicShapeTransfer>().followSlotName = "Head";
    horns.SetParent(FindView<VisualController>(World(), enemy)->objectHolder);
    Entity part = horns.Get<PhysicShapeTransfer>()->LinkedEntity;
    World().Remove<DecorationSlotHybridLink>(enemy);
    Object& slots = Object::Create("slots");
    auto& places = slots.Add<DecorationSlotController>();
    places.DecorationSlots = {&Object::Create("Head", &slots)};
    places.BindEntity(World(), enemy);
    places.OnCompletedBindEntity();
    Frames(2);
    // An assertion that ends the test, as the owner read in the next line needs the component to
    // be there.
    ASSERT_TRUE(World().Has<ColliderOwner>(part));
    EXPECT_EQ(World().Get<ColliderOwner>(part).Owner, enemy);
    horns.DestroyNow();
    slots.DestroyNow();
}

TEST_F(MoversTest, UnitsHaveDecorationSlots) {
    Entity enemy = AddEnemy("Wolf", 1, {3, 0, 0});
    Frames(5);
    World().Switch<EnemyAggroComponent>(enemy, false);
    Entity hat = Thing();
    World().Add(hat, AffectedTargetComponent{enemy}, AttachToAffectedTargetDecorationSlot{"Head"});
    Frames(3);
    // The world place is read, since that is where the slot carries the hat. The wolf's aggro is
    // off, so both places belong to the same standing figure.
    const Vector3 place = World().Get<WorldTransform>(hat).Position();
    EXPECT_NEAR(Distance(place, PlaceOf(enemy)), 1.3f, 0.05f);
}

TEST_F(MoversTest, TablesKnowAllWordsOfMovement) {
    for (std::string_view word : {"AffectedTargetDashToTargetPosition+_",
                                  "AttachMoveBezierToTarget+_",
                                  "BoxColliderSizeBaseOnStatAuthoring",
                                  "ChangeVisualOffsetComponent+_",
                                  "CopyCacheCenterPosition",
                                  "CustomForceBackAffectedTarget+_",
                                  "ExtendBoxCollider+_",
                                  "ForceBackAffectedTarget",
                                  "ForceRotation+_",
                                  "MoveAffectedTargetStraightForward",
                                  "MoveBezierToTargetAuthoring",
                                  "MoveCircleAuthoring",
                                  "MoveEllipseAuthoring",
                                  "MoveForwardToTargetPosition+_",
                                  "MoveParabolCasterToAffectedTarget+_",
                                  "MoveParabolaToTargetAuthoring",
                                  "MoveParabolaToTargetHeightBaseOnStatAuthoring",
                                  "MoveToAffectedTargetOffsetPosition+_",
                                  "MoveToTargetables+_",
                                  "MoveWeaponOverAffectedTargetStraightForward+_",
                                  "MovementSpeedBaseOnStat+_",
                                  "PlaceAtMoveParabolLandingPosition+_",
                                  "ProjectileSlowRotation+_",
                                  "RandomTargetPositionAroundAffectedTarget+_",
                                  "RotateToTargetPosition",
                                  "ScaleEntityBaseOnStat+_",
                                  "SetScaleComponent+SetScale",
                                  "SphereColliderSizeBaseOnStatAuthoring",
                                  "SpinRotation+_",
                                  "StopMoveStraightForwardAfterSecond+_",
                                  "TemporaryDisableAgentShape",
                                  "TriggerWhenBezierLand+_",
                                  "TriggerWhenMoveToAffectedTargetOffsetPositionComplete+_",
                                  "TriggerWhenParabolaLand+_"}) {
        // No values and a bare entity: each word must be known and must get by with its defaults.
        // No frame is run, so this says nothing of how they move.
        EXPECT_NO_THROW(Say(World().Create(), word)) << word;
    }
}

// Effects that act once before a flight begins.
TEST_F(MoversTest, FlightsAreSetUpByStatsAndChance) {
    // The height is the stat times the base, 3 * 2 = 6. Ten units at speed 10 take a second, so
    // after 30 frames the flyer is at the top. The arc shows in z here.
    Entity flyer = Thing({}, {{"Range", 3}, {"MovementSpeed", 10}});
    World().Add(flyer, TargetPosition{{10, 0, 0}});
    Say(flyer, "MoveParabolaToTargetHeightBaseOnStatAuthoring", "\"StatName\":\"Range\",\"BaseHeight\":2");
    Frames(30);
    EXPECT_NEAR(PlaceOf(flyer).z, 6, 0.1f) << "twice three, halfway";

    Entity bomb = Thing();
    World().Add(bomb, TargetPosition{{5, 1, 5}});
    // The radii are the wrong way round on purpose, and the smaller bound wins: the new place is 4
    // away. It is still 4 away after a second frame, so the word has acted once; another draw
    // would start from the moved point.
    Say(bomb, "RandomTargetPositionAroundAffectedTarget+_", "\"MinRadius\":4,\"MaxRadius\":1");
    Frames(2);
    EXPECT_NEAR(Distance(World().Get<TargetPosition>(bomb).Value, {5, 1, 5}), 4, 1e-3f);

    Entity seeker = Thing({}, {{"MovementSpeed", 10}});
    World().Add(seeker, Buffer<TargetableElement>());
    Say(seeker, "MoveToTargetables+_");
    Frames(5);
    EXPECT_EQ(PlaceOf(seeker), Vector3()) << "there is nobody yet";
    Entity gone = Thing({9, 0, 0});
    World().Destroy(gone);
    // The first in the list is already destroyed and must be passed over. The seeker goes for the
    // second, 5 units in 30 frames at speed 10.
    World().Edit<TargetableElement>(seeker) = {{gone}, {Thing({0, 0, 9})}};
    Frames(30);
    EXPECT_NEAR(PlaceOf(seeker).z, 5, 0.5f);
}

} // namespace Game
