// Pets: following, fighting, suspended AI, and being sent beside a target.

#include "Game/Rules/Services/AssetService.h"
#include "Game/Rules/UserData/ItemService.h"
#include "Game/Rules/UserData/UserDataManager.h"
#include "Game/World/CombatSystem/Pets/Systems.h"
#include "Game/World/CombatSystem/Summons/Summons.h"
#include "Support/Worlds.h"

namespace Game {
namespace {

// Fixture for pets that are put together by hand from their components, so that a test controls
// speed, search range and follow distance without needing a table row.
struct PetsTest : WorldsTest {
    // A pet without a view.
    Entity AddPet(Vector3 place, float speed = 4) {
        // The behaviour is given a search range of 10 and a follow distance of 2. Follow and aggro
        // are two switches on the same pet: it starts with the first on and the second present but
        // off.
        const Entity pet = World().Create(LocalTransform{place}, WorldTransform{}, TeamOwnerId{1},
                                          StatHashMap{{StatName::MovementSpeed, speed}}, CasterComponent{},
                                          PendingSummonedEntityNavigationSetup{}, ChaseTargetEntity{},
                                          SummonedEntityPetBehavior{10, 2}, SummonedEntityFollowStateTag{});
        World().AddSwitched(pet, SummonedEntityAggroStateTag{}, false);
        // The pet is created without an AgentBody, which the tests read. These frames let the
        // pending navigation setup supply it.
        Frames(3);
        return pet;
    }
    Vector3 PlaceOf(Entity who) { return World().Get<LocalTransform>(who).Position; }
    // An effect with these converters on a target.
    Entity AddEffect(const std::string& words, Entity target, Entity state = {}) {
        // The caller's words must close the quote of the type name themselves, since only the
        // prefix and the final brackets are added here. "DisableSummonedPetBehavior,
        // Game.Scripts\"" is the shortest form; further members may follow after a comma. The
        // effect is created in the same buffer as its components, so they arrive together. The
        // target is also its source and caster.
        CommandBuffer commands(World());
        const Entity effect =
            commands.Create(AffectedTargetComponent{target}, SourceComponent{target}, CasterComponent{target},
                            ActivatedStateEntityOwner{state}, IgnoreCleanupTag{});
        const std::string prefix = "WayfarWorld.CombatSystem.AbilitySystemExtension.Components.";
        for (const auto& word : EntityConverter::ConvertJsonToComponentsData("[{\"$type\":\"" + prefix + words + "}]"))
            word->Convert(commands, effect);
        commands.Play();
        return effect;
    }
};

} // namespace

// The pet walks from 8 to the follow distance of 2 and stops. A dummy at 9 is then about 7 away,
// inside the search range of 10, so it changes to aggro. When the dummy is gone it must go back to
// following.
TEST_F(PetsTest, ItStaysNearTheHeroUntilAnEnemyComes) {
    const Entity hero = AddHero();
    const Entity pet = AddPet({8, 0, 0});
    EXPECT_TRUE(Comes([&] { return World().Get<AgentBody>(pet).IsStopped; }, 5));
    EXPECT_NEAR(Length(PlaceOf(pet) - PlaceOf(hero)), 2, 0.5f);
    EXPECT_EQ(World().Get<ChaseTargetEntity>(pet).Value, hero);

    const Entity slime = AddEnemy("TrainingDummy", 1, {9, 0, 0});
    Frames(10);
    ASSERT_TRUE(World().IsOn<SummonedEntityAggroStateTag>(pet));
    EXPECT_TRUE(Comes([&] { return World().Get<AgentBody>(pet).IsStopped; }, 5));
    EXPECT_LE(Length(PlaceOf(pet) - PlaceOf(slime)), 1.6f) << "it stands in reach of him";

    World().Destroy(slime);
    Frames(2);
    EXPECT_TRUE(World().IsOn<SummonedEntityFollowStateTag>(pet));
    EXPECT_FALSE(World().IsOn<SummonedEntityAggroStateTag>(pet));
}

// The behaviour is suspended by an effect and must return both when the Duration runs out and when
// the effect is destroyed early.
TEST_F(PetsTest, WhateverEndsAnEffectGivesItsMindBack) {
    AddHero();
    const Entity pet = AddPet({2, 0, 0});
    for (bool isBrokenOff : {false, true}) {
        const Entity effect = AddEffect("DisableSummonedPetBehavior, Game.Scripts\"", pet);
        World().Add(effect, Duration{1, 1});
        Frames(3);
        EXPECT_FALSE(World().IsOn<SummonedEntityPetBehavior>(pet));
        // Switching the Duration off stands for its time being over. Only a few frames pass in
        // either round, far less than the second it was given, so the return is due to this line
        // and not to the clock.
        isBrokenOff ? World().Destroy(effect) : World().Switch<Duration>(effect, false);
        Frames(3);
        EXPECT_TRUE(World().IsOn<SummonedEntityPetBehavior>(pet)) << (isBrokenOff ? "broken off" : "its time is over");
        World().Destroy(effect);
    }
}

// The hero is far off at z = 30 and the dummy at (6, 0, 2). The pet comes from the left, so its
// place is 1.5 to that side, (4.5, 0, 2), and not the one beyond the dummy.
TEST_F(PetsTest, ItGoesToTheNearerSideOfItsTargetAndWaitsThere) {
    AddHero({0, 0, 30});
    const Entity pet = AddPet({0, 0, 0});
    const Entity dummy = AddEnemy("TrainingDummy", 1, {6, 0, 2});
    // The state ties the effect and the trigger together, and by it the loop below finds the
    // effect again.
    const Entity state = World().Create();
    const Entity trigger =
        World().Create(CasterComponent{pet}, ActivatedStateEntityOwner{state}, TriggerWhenCasterReachAttackRange{},
                       CompletedTriggerHashSet{}, IgnoreCleanupTag{});
    AddEffect("SummonedEntityForceMoveToAffectedTargetSide+_, Game.Scripts\",\"WaitDuration\":0.5,"
              "\"EarlyTriggerTime\":0.01",
              pet, state);
    // The effect belongs to the pet itself; the target is another unit.
    World().ForEach([&](AffectedTargetComponent& target, const ActivatedStateEntityOwner& owner) {
        // AddEffect makes one unit both caster and target, so the target is exchanged here. No
        // frame has run since the effect was made, and so the pet is never sent beside itself.
        if (owner.Value == state) target.Value = dummy;
    });
    ASSERT_TRUE(Comes([&] { return World().Has<SummonedEntityMovingToAffectedTargetSide>(pet); }, 1));
    // Its own behaviour is off on the way, or following and searching would compete with the
    // order.
    EXPECT_FALSE(World().IsOn<SummonedEntityPetBehavior>(pet));
    ASSERT_TRUE(Comes([&] { return World().Get<SummonedEntityMovingToAffectedTargetSide>(pet).HasReachedSide; }, 5));
    Frames(2);
    EXPECT_LE(Length(PlaceOf(pet) - Vector3{4.5f, 0, 2}), 0.6f);
    EXPECT_TRUE(World().Get<CompletedTriggerHashSet>(trigger).Value.Contains(
        ComponentIdOf<TriggerWhenCasterReachAttackRange>()))
        << "whoever is there is near, however late it was asked";
    // It waits for the 0.5 seconds of WaitDuration once it has arrived; then the order is taken
    // off and it turns to the dummy by itself.
    EXPECT_TRUE(Comes([&] { return !World().Has<SummonedEntityMovingToAffectedTargetSide>(pet); }, 1));
    EXPECT_TRUE(World().IsOn<SummonedEntityAggroStateTag>(pet)) << "and now it fights him";
}

// The summon of the item Borrowed Lantern.
TEST_F(PetsTest, TheLanternsWispFightsForTwelveSeconds) {
    const Entity hero = AddHero();
    const Entity dummy = AddEnemy("TrainingDummy", 1, {3, 0, 0});
    auto lantern = Get<AssetService>().GetItemModel("W_Lantern", Rarity::Common, 1, 1);
    // The stats are generated before the weapon entity is created from the same model.
    Get<ItemService>().GenerateStat(*lantern, false);
    Get<IWeaponFactory>().CreateEntity(World(), lantern, hero);
    auto wisps = [&] { return World().CountOf<With<TimedSummonLifetime>>(); };
    ASSERT_TRUE(Comes([&] { return wisps() == 1; }, 3));
    EXPECT_TRUE(Comes([&] { return Stat(dummy, "Health") < Stat(dummy, "MaxHealth"); }, 5)) << "it throws sparks";
    // Twenty seconds are longer than one wisp lives, so the count also covers the time when one
    // goes and another may come. There must never be two at one of these checks.
    for (int second = 0; second < 20; ++second) {
        Frames(60);
        EXPECT_LE(wisps(), 1);
    }
}

// A wolf that was made as an enemy gets what a pet needs from the effect: the behaviour with the
// values from the JSON, and a chase target.
TEST_F(PetsTest, AnybodyCanBecomeAPet) {
    AddHero();
    const Entity wolf = AddEnemy("Wolf", 1, {3, 0, 0});
    Frames(3);
    const Entity effect = AddEffect("AddSummonedEntityPetBehaviorToAffectedTargetAuthoring, Game.Scripts\","
                                    "\"EnemySearchRange\":7,\"FollowDistance\":1.5",
                                    wolf);
    Frames(3);
    ASSERT_TRUE(World().Has<SummonedEntityPetBehavior>(wolf));
    EXPECT_FLOAT_EQ(World().Get<SummonedEntityPetBehavior>(wolf).EnemySearchRange, 7);
    EXPECT_TRUE(World().Has<ChaseTargetEntity>(wolf));
    World().Destroy(effect);
}

} // namespace Game
