// Converters of effects: what each one does to its entity.

#include "Foundation/EntityCore/GameState.h"
#include "Foundation/REDIzar/Abilities.h"
#include "Foundation/REDIzar/AbilityBlueprint.h"
#include "Foundation/REDIzar/EntityGeneratorSystems/Spawning.h"
#include "Foundation/REDIzar/TargetDetectionSystems/Targets.h"

#include <gtest/gtest.h>

using namespace Foundation;

namespace {

struct EffectCells : testing::Test {
    EffectCells() {
        // The blueprint stays empty, because the tests hand their cells to the converters directly
        // and need no ability table.
        services.Bind<AbilityBlueprint>().FromInstance(abilities);
        SystemList systems;
        RegisterGameState(systems);
        RegisterAbilityKit(systems);
        world = std::make_unique<World>("Test", systems, &services);
        CreateGameState(*world, "InBattle");
    }
    // JSON with ' instead of ".
    template<class... Components> Entity Make(std::string cell, const Components&... more) {
        std::replace(cell.begin(), cell.end(), '\'', '"');
        // The given components are there from creation; the converters only record their changes,
        // which Play() then applies. The entity is therefore complete before the next frame runs.
        CommandBuffer commands(*world);
        Entity made = world->Create(WorldTransform{}, more...);
        for (auto& converter : EntityConverter::ConvertJsonToComponentsData(cell)) converter->Convert(commands, made);
        commands.Play();
        return made;
    }
    Entity AddUnit(Vector3 place) { return world->Create(LocalTransform{place}, WorldTransform{}, TeamOwnerId{1}); }
    void Frames(int count) {
        for (int i = 0; i < count; ++i) world->Update(0.05f);
    }
    Vector3 PlaceOf(Entity who) { return ComputeWorldPosition(*world, who); }

    // Members are destroyed in reverse order, so the world goes first, while the services and the
    // blueprint it was given still exist. Keep world last.
    AbilityBlueprint abilities;
    Container services;
    std::unique_ptr<World> world;
};

TEST_F(EffectCells, WhatHangsOnTheDeadStaysWhereTheyFell) {
    Entity unit = AddUnit({30, 0, 0});
    const char* cell = "[{'$type':'AttachToAffectedTarget+_'},{'$type':'PositionOffset+_','Value':{'y':1}}]";
    Entity flame = Make(cell, LocalTransform{}, AffectedTargetComponent{unit});
    Frames(2);
    EXPECT_EQ(PlaceOf(flame), (Vector3{30, 1, 0}));
    world->Destroy(unit);
    // Checked once without a frame in between and once after two frames: the flame must keep its
    // world position at the moment its target goes, and must not fall back to its bare offset of
    // {0, 1, 0} later.
    EXPECT_EQ(PlaceOf(flame), (Vector3{30, 1, 0}));
    Frames(2);
    EXPECT_EQ(PlaceOf(flame), (Vector3{30, 1, 0}));

    Entity late =
        Make("[{'$type':'AttachToAffectedTarget+_'}]", LocalTransform{{7, 0, 0}}, AffectedTargetComponent{unit});
    Frames(2);
    EXPECT_EQ(PlaceOf(late), (Vector3{7, 0, 0})) << "there is nobody to go to";
}

// Initial positions are set once, on new entities.
TEST_F(EffectCells, EachBeginsWhereItsWordsSay) {
    Entity caster = AddUnit({10, 0, 0}), target = AddUnit({0, 0, 20});
    world->Edit<LocalTransform>(target).Rotation = Quaternion::Euler({0, 90, 0});
    // The range of 3 is a radius for SetScaleByCastRange, whose case expects the diameter 6 as
    // scale.
    Entity state = world->Create(CastRangeComponent{0, 3});
    struct {
        const char* cell;
        Vector3 place;
        // With these defaults a case names scale or direction only if its cell changes them. A yaw
        // of 90 degrees, as the target has, turns the forward direction from +z to +x.
        float scale = 1;
        Vector3 forward = {0, 0, 1};
    } cases[] = {
        {"[{'$type':'PositionOffset+_','Value':{'x':0,'y':1,'z':0}}]", {5, 1, 0}},
        {"[{'$type':'RandomPositionOffset+_','Min':{'x':2,'y':0,'z':0},'Max':{'x':2,'y':0,'z':0}}]", {7, 0, 0}},
        {"[{'$type':'CopyCasterPosition'}]", {10, 0, 0}},
        {"[{'$type':'CopyCasterPosition'},{'$type':'PositionOffset+_','Value':{'x':1}}]", {12, 0, 0}},
        {"[{'$type':'CopyAffectedTargetTransform','Position':true}]", {0, 0, 20}},
        {"[{'$type':'CopyAffectedTargetTransform','Rotation':true}]", {5, 0, 0}, 1, {1, 0, 0}},
        {"[{'$type':'SetScaleByCastRange'}]", {5, 0, 0}, 6},
        {"[{'$type':'AttachToAffectedTarget+_','Position':false}]", {5, 0, 0}},
    };
    for (auto& c : cases) {
        Entity made = Make(c.cell, LocalTransform{{5, 0, 0}}, CasterComponent{caster}, AffectedTargetComponent{target},
                           ActivatedStateEntityOwner{state}, IgnoreCleanupTag{});
        // Three frames and not one, to show that the start is set once: an offset added in each
        // frame would lift the first case to y 3 instead of 1.
        Frames(3);
        const LocalTransform& own = world->Get<LocalTransform>(made);
        EXPECT_LT(Distance(own.Position, c.place), 1e-4f) << c.cell << " stands at " << own.Position.x;
        EXPECT_EQ(own.Scale, c.scale) << c.cell;
        EXPECT_LT(Distance(own.Forward(), c.forward), 1e-4f) << c.cell;
        EXPECT_FALSE(world->Has<Parent>(made)) << c.cell;
    }
}

TEST_F(EffectCells, CopiesStandOnARing) {
    Entity caster = AddUnit({});
    Make(
        "[{'$type':'EntitySpawnerAuthoring','IsDrop':true,'SpawnerRadius':2,'Clockwise':-1,'AttachToAffectedTarget':"
        "false,'AmountRange':{'min':3,'max':3},'StartAngleRange':{'min':90,'max':90},'AngleStepRange':{'min':90,"
        "'max':90},'PositionStepRange':{'min':1,'max':1},'EntityPrefab':{'components':[{'$type':'EndBattleComponent+_'}"
        "]}}]",
        LocalTransform{{30, 0, 0}}, ActivatedStateEntityOwner{caster}, IgnoreCleanupTag{}, CasterComponent{caster},
        AffectedTargetComponent{caster}, AbilityEffectId{}, Buffer<TargetableElement>());
    Frames(1);
    // Angles count from +z towards +x, and Clockwise -1 subtracts the step: 90, 0 and -90 degrees.
    // The radius grows by the position step: 2, 3 and 4. Around x 30 this gives x 32, then z 3,
    // then x 26. Ranges with equal ends leave nothing to chance.
    std::vector<Vector3> expected{{32, 0, 0}, {30, 0, 3}, {26, 0, 0}};
    size_t count = 0;
    world->ForEach<With<EndBattleComponent>>([&](const LocalTransform& own, const TeamOwnerId& team) {
        // Leaves the lambda before a surplus copy could read past the end of expected; the check
        // after the loop catches missing copies.
        ASSERT_LT(count, expected.size());
        EXPECT_LT(Distance(own.Position, expected[count]), 1e-4f) << count;
        EXPECT_LT(Distance(own.Forward(), Normalize(expected[count] - Vector3{30, 0, 0})), 1e-4f)
            << "it looks outwards";
        // The copies take the team of the caster, which AddUnit puts in team 1.
        EXPECT_EQ(team.Value, 1);
        ++count;
    });
    EXPECT_EQ(count, 3u);
}

TEST_F(EffectCells, CopiesOutliveTheirSpawner) {
    Entity caster = AddUnit({});
    Entity spawner =
        Make("[{'$type':'EntitySpawnerAuthoring','IsSetChild':true,'IsDrop':true,'SpawnerRadius':2,"
             "'AttachToAffectedTarget':false,'EntityPrefab':{'components':[{'$type':'EndBattleComponent+_'}"
             "]}}]",
             LocalTransform{{30, 0, 0}}, ActivatedStateEntityOwner{caster}, IgnoreCleanupTag{}, CasterComponent{caster},
             AffectedTargetComponent{caster}, AbilityEffectId{}, Buffer<TargetableElement>());
    Frames(1);
    Entity copy = world->SingleOrNone<With<EndBattleComponent>>();
    ASSERT_TRUE(copy);
    // The cell names neither amount nor angle, so there is one copy at angle 0, which is 2 along
    // +z from the spawner.
    EXPECT_EQ(PlaceOf(copy), (Vector3{30, 0, 2}));
    // The copy was made as a child, so it must survive its parent and keep its world position
    // instead of dropping to its local one.
    world->Destroy(spawner);
    Frames(1);
    EXPECT_EQ(PlaceOf(copy), (Vector3{30, 0, 2}));
}

TEST_F(EffectCells, MoversFlyAsTheyAreTold) {
    Entity leap = Make("[{'$type':'JumpToTargetData','IsInitialized':true,'InitialVelocityVector':{'z':10}}]",
                       LocalTransform{}, TargetPosition{{0, 0, 50}});
    Entity still = Make("[{'$type':'JumpToTargetData'}]", LocalTransform{}, TargetPosition{{0, 0, 50}});
    Entity rocket =
        Make("[{'$type':'CurveForward+_','CurveAngleDegree':0}]", LocalTransform{{}, Quaternion::Euler({-90, 0, 0})});
    // Four frames of 0.05 s are 0.2 s, so a velocity of 10 covers a distance of 2. The rocket's
    // cell gives no speed, and it too is expected to fly at 10 per second. Its pitch of -90
    // degrees turns +z to +y.
    Frames(4);
    EXPECT_NEAR(PlaceOf(leap).z, 2, 1e-4f) << "with its own velocity";
    EXPECT_EQ(PlaceOf(still), Vector3()) << "nothing says how fast";
    EXPECT_NEAR(PlaceOf(rocket).y, 2, 1e-4f) << "straight up";
    EXPECT_NEAR(PlaceOf(rocket).z, 0, 1e-4f);
}

// Random destinations need a WorldBorder; requests made before it exists wait.
TEST_F(EffectCells, WanderersWaitForTheGround) {
    Entity wanderer = Make("[{'$type':'RandomTargetPositionInRange','Range':3}]", LocalTransform{{50, 0, 0}});
    Frames(2);
    EXPECT_FALSE(world->Has<TargetPosition>(wanderer));
    // The wanderer at x 50 is 40 away from both borders, and the one created first is expected to
    // win. Its range reaches from 47 to 53, wholly outside, so any random choice is clamped to the
    // edge at x 10 and the result is exact.
    world->Create(WorldBorderComponent{-10, 10, -10, 10});
    world->Create(WorldBorderComponent{90, 110, -10, 10});
    Frames(1);
    ASSERT_TRUE(world->Has<TargetPosition>(wanderer));
    EXPECT_EQ(world->Get<TargetPosition>(wanderer).Value.x, 10);
    // From x 60 the second border is 30 away and the first 50, so a choice between 57 and 63 is
    // clamped to 90.
    Entity other = Make("[{'$type':'RandomTargetPositionInRange','Range':3}]", LocalTransform{{60, 0, 0}});
    Frames(2);
    EXPECT_EQ(world->Get<TargetPosition>(other).Value.x, 90) << "the nearest border counts";
}

// Enemies of a wave have a WeakPoint component, but no slot for it.
TEST_F(EffectCells, AUnitWithoutAWeakPointSlotIsAimedAt) {
    Entity foe = AddUnit({5, 0, 0}), caster = AddUnit({});
    world->Add(foe, WeakPoint{});
    // The aim is written to the caster, not to the entity of the step. Since the foe has no slot,
    // it must become the aim itself.
    Make("[{'$type':'FindAllTargetAuthoring'},{'$type':'AttachAimingComponent+_'}]", CasterComponent{caster},
         Buffer<TargetableElement>{{foe}});
    Frames(2);
    EXPECT_EQ(world->Get<AimingComponent>(caster).Value, foe);
}

TEST_F(EffectCells, AStepThatWaitsLeavesTheAimAlone) {
    Entity foe = AddUnit({5, 0, 0}), caster = AddUnit({});
    world->Add(caster, AimingComponent{foe, {5, 0, 0}});
    // The step starts with an empty list of targets and an open trigger condition. Until that is
    // met, the empty list must not be taken for a search without result, or it would clear the
    // caster's aim.
    Entity step =
        Make("[{'$type':'FindAllTargetAuthoring'},{'$type':'AttachAimingComponent+_'}]", CasterComponent{caster},
             Buffer<TargetableElement>(), TriggerConditionAmount{2}, CompletedTriggerHashSet{});
    Frames(3);
    EXPECT_EQ(world->Get<AimingComponent>(caster).Value, foe);
    CompleteTrigger<TriggerAfterSecond>(*world, step); // the step searches now, and finds nobody with stats
    Frames(3);
    // AddUnit gives no stats, so the search passes over the foe, and a finished search without
    // result does clear the aim.
    EXPECT_EQ(world->Get<AimingComponent>(caster).Value, NoEntity);
}

} // namespace
