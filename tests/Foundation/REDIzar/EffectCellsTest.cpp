// What single words of a cell do to the entity that they make up.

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
        services.Bind<AbilityBlueprint>().FromInstance(abilities);
        SystemList systems;
        RegisterGameState(systems);
        RegisterAbilityKit(systems);
        world = std::make_unique<World>("Test", systems, &services);
        CreateGameState(*world, "InBattle");
    }
    // With ' for ".
    template<class... Components> Entity Make(std::string cell, const Components&... more) {
        std::replace(cell.begin(), cell.end(), '\'', '"');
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
    EXPECT_EQ(PlaceOf(flame), (Vector3{30, 1, 0}));
    Frames(2);
    EXPECT_EQ(PlaceOf(flame), (Vector3{30, 1, 0}));

    Entity late =
        Make("[{'$type':'AttachToAffectedTarget+_'}]", LocalTransform{{7, 0, 0}}, AffectedTargetComponent{unit});
    Frames(2);
    EXPECT_EQ(PlaceOf(late), (Vector3{7, 0, 0})) << "there is nobody to go to";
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
    EXPECT_EQ(PlaceOf(copy), (Vector3{30, 0, 2}));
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
    Frames(4);
    EXPECT_NEAR(PlaceOf(leap).z, 2, 1e-4f) << "with its own velocity";
    EXPECT_EQ(PlaceOf(still), Vector3()) << "nothing says how fast";
    EXPECT_NEAR(PlaceOf(rocket).y, 2, 1e-4f) << "straight up";
    EXPECT_NEAR(PlaceOf(rocket).z, 0, 1e-4f);
}

// A random way needs the border of the ground; who is there first waits for it.
TEST_F(EffectCells, WanderersWaitForTheGround) {
    Entity wanderer = Make("[{'$type':'RandomTargetPositionInRange','Range':3}]", LocalTransform{{50, 0, 0}});
    Frames(2);
    EXPECT_FALSE(world->Has<TargetPosition>(wanderer));
    world->Create(WorldBorderComponent{-10, 10, -10, 10});
    Frames(1);
    ASSERT_TRUE(world->Has<TargetPosition>(wanderer));
    EXPECT_EQ(world->Get<TargetPosition>(wanderer).Value.x, 10);
}

TEST_F(EffectCells, AStepThatWaitsLeavesTheAimAlone) {
    Entity foe = AddUnit({5, 0, 0}), caster = AddUnit({});
    world->Add(caster, AimingComponent{foe, {5, 0, 0}});
    Entity step =
        Make("[{'$type':'FindAllTargetAuthoring'},{'$type':'AttachAimingComponent+_'}]", CasterComponent{caster},
             Buffer<TargetableElement>(), TriggerConditionAmount{2}, CompletedTriggerHashSet{});
    Frames(3);
    EXPECT_EQ(world->Get<AimingComponent>(caster).Value, foe);
    CompleteTrigger<TriggerAfterSecond>(*world, step); // now it searches, and finds nobody with stats
    Frames(3);
    EXPECT_EQ(world->Get<AimingComponent>(caster).Value, NoEntity);
}

} // namespace
