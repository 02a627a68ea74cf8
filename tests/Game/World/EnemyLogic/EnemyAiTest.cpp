// State machine of the enemy AI: notice, chase, alert others, return home.

#include "Engine/Entities/Transform.h"
#include "Foundation/REDIzar/StatSystems/Modifiers.h"
#include "Game/World/CommonSystems/Components.h"
#include "Support/Worlds.h"

namespace Game {
namespace {

struct EnemyAiTest : WorldsTest {
    Vector3 PlaceOf(Entity who) { return World().Get<LocalTransform>(who).Position; }
    void Put(Entity who, Vector3 place) { World().Edit<LocalTransform>(who).Position = place; }
    // Makes a condition for Comes. It keeps the entity and looks the state up anew at each call.
    template<class State> auto Is(Entity who) {
        return [this, who] { return World().IsOn<State>(who); };
    }
};

} // namespace

TEST_F(EnemyAiTest, AWolfChasesAndGoesHome) {
    // At a distance of 20 the hero must go unnoticed, so the wolf may only guard or reposition.
    Entity hero = AddHero({20, 0, 0}), wolf = AddEnemy("Wolf", 1, {});
    Frames(30);
    EXPECT_TRUE(World().IsOn<GuardStateTag>(wolf) || World().IsOn<RepositionStateTag>(wolf));
    Put(hero, {6, 0, 0});
    ASSERT_TRUE(Comes(Is<AggroStateTag>(wolf)));
    const float reach = Stat(wolf, "Range");
    // The wolf has to close in from 6 to its own Range, with 0.1 allowed for where it stops.
    ASSERT_TRUE(Comes([&] { return Length(PlaceOf(wolf) - PlaceOf(hero)) <= reach + 0.1f; }));

    // From 60 away the chase is given up. The way home is a state of its own, awaited before
    // guarding, and the wolf must end within 2 of its starting point, the origin.
    Put(hero, {60, 0, 0});
    ASSERT_TRUE(Comes(Is<ReturnGuardStateTag>(wolf), 20));
    ASSERT_TRUE(Comes(Is<GuardStateTag>(wolf), 20));
    EXPECT_LT(Length(PlaceOf(wolf)), 2);
}

TEST_F(EnemyAiTest, WhoIsHitWakesTheOthersOfItsPlace) {
    Entity hero = AddHero({30, 0, 0});
    Entity hit = AddEnemy("Wolf", 1, {}), friendOfIt = AddEnemy("Wolf", 1, {14, 0, 0}),
           deaf = AddEnemy("Wolf", 1, {0, 0, 9});
    // This wolf is 9 from the one that is hit, nearer than the friend at 14, so its silence shows
    // that the spawn point decides who is alerted, not distance alone.
    World().Edit<EnemyAggroComponent>(deaf).SpawnPointId = "Elsewhere";
    Frames(5);
    // A hit is an entity naming its caster and its target, so the hero can deal it from 30 away.
    World().Create(CasterComponent{hero}, AffectedTargetComponent{hit}, DealDamageTag{false, false, 3});
    ASSERT_TRUE(Comes(Is<AggroStateTag>(friendOfIt), 1));
    EXPECT_FALSE(World().IsOn<AggroStateTag>(deaf));
    EXPECT_TRUE(World().IsOn<NoticingStateTag>(hit)) << "it sees nobody yet";
}

// A hit by the hero's weapon.
TEST_F(EnemyAiTest, ARealBlowWakesTheOthers) {
    AddHero({1.5f, 0, 0});
    const Entity hit = AddEnemy("Wolf", 1, {}), far = AddEnemy("Wolf", 1, {14, 0, 0});
    // With Detect at 0 the far wolf cannot notice the hero by itself, which leaves the blow on the
    // other one to rouse it.
    for (Entity wolf : {hit, far}) World().Edit<StatHashMap>(wolf).Find("Detect")->SetBaseValue(0); // blind
    EXPECT_TRUE(Comes(Is<AggroStateTag>(far), 5));
}

TEST_F(EnemyAiTest, WhoBurnsComesAllTheSame) {
    const Entity hero = AddHero({5, 0, 0}), wolf = AddEnemy("Wolf", 1, {});
    // Without weapons the hero cannot strike, so the damage created below is what draws the wolf.
    World().ForEach<With<WeaponInfo>>([&](Entity weapon) { World().Destroy(weapon); });
    World().Create(CasterComponent{hero}, AffectedTargetComponent{wolf}, DealDamageTag{false, false, 3},
                   EndTimeComponent{9});
    EXPECT_TRUE(Comes(Is<AggroStateTag>(wolf), 3));
}

TEST_F(EnemyAiTest, ItIsNeverOfTwoMinds) {
    Entity hero = AddHero({30, 0, 0}), wolf = AddEnemy("Wolf", 1, {});
    Frames(5);
    // A spawner makes it attack while it is being hit.
    World().CommandsAt<EndSimulation>().Switch<AggroStateTag>(wolf, true);
    // Both switches wait in the EndSimulation queue while the hit already exists, so the spawner's
    // choice and the reaction to the hit meet in the same frames.
    World().CommandsAt<EndSimulation>().Switch<GuardStateTag>(wolf, false);
    World().Create(CasterComponent{hero}, AffectedTargetComponent{wolf}, DealDamageTag{false, false, 3});
    Frames(2);
    // The flags add up as 0 or 1 each. A sum of 0 would be a wolf without a state, and 2 a wolf in
    // two states at once.
    EXPECT_EQ(World().IsOn<GuardStateTag>(wolf) + World().IsOn<NoticingStateTag>(wolf) +
                  World().IsOn<AggroStateTag>(wolf) + World().IsOn<RepositionStateTag>(wolf) +
                  World().IsOn<ReturnGuardStateTag>(wolf),
              1);
    // A disabled AI isn't alerted by a hit.
    World().Switch<EnemyAggroComponent>(wolf, false);
    World().Create(CasterComponent{hero}, AffectedTargetComponent{wolf}, DealDamageTag{false, false, 3});
    Frames(3);
    EXPECT_FALSE(World().IsOn<EnemyAggroComponent>(wolf));
}

TEST_F(EnemyAiTest, NobodyTurnsOnAHeroInTown) {
    Entity hero = AddHero({4, 0, 0}), wolf = AddEnemy("Wolf", 1, {});
    World().Switch<PlayerInTownTag>(hero, true);
    // The hero is 4 away, close enough to be noticed, as the last check proves once the tag is
    // off. The long wait rules out a late reaction.
    Frames(200);
    EXPECT_FALSE(World().IsOn<AggroStateTag>(wolf) || World().IsOn<NoticingStateTag>(wolf));
    World().Switch<PlayerInTownTag>(hero, false);
    EXPECT_TRUE(Comes(Is<NoticingStateTag>(wolf)));
}

} // namespace Game
