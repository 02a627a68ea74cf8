// Stats and effects: layers, damage, temporary modifiers, change reports.

#include "Foundation/REDIzar/LogicEffectSystems/Effects.h"
#include "Foundation/REDIzar/StatSystems/Modifiers.h"
#include "Support/Battles.h"

using namespace Foundation;

namespace {

// The layers combine as the sum of base and flat bonuses times the product of the percent bonuses,
// which act as plain factors. Here (10 + 5 + 5) * 2 * 1.5 = 60, and without the run-time layers
// (10 + 5) * 2 = 30.
TEST(Stat, IsBuiltInLayers) {
    StatDataElement stat("Damage", 10);
    stat.AddBonusFlatValue(5);
    stat.AddBonusRunTimeFlatValue(5);
    stat.AddBonusPercentValue(2);
    stat.AddBonusRunTimePercentValue(1.5f);
    EXPECT_EQ(stat.CurrentValue(), 60);
    EXPECT_EQ(stat.CurrentValueWithoutRuntimeBonus(), 30);
    EXPECT_EQ(stat.OldCurrentValue, 10) << "the value before the first change";
    // A factor of zero has to be removable again, so a stat can't undo a factor by dividing the
    // current value by it.
    stat.AddBonusRunTimePercentValue(0);
    EXPECT_EQ(stat.CurrentValue(), 0);
    stat.RemoveBonusRunTimePercentValue(0);
    EXPECT_EQ(stat.CurrentValue(), 60);
    // Zero counts as a real override, while -1 takes the override off and lets the layers show
    // again.
    stat.SetOverrideValue(0);
    EXPECT_EQ(stat.CurrentValue(), 0);
    stat.SetOverrideValue(-1);
    EXPECT_EQ(stat.CurrentValue(), 60);
    // The reset drops the plain bonuses but leaves the run-time ones: (10 + 5) * 1.5 = 22.5.
    stat.ResetBonusValue();
    EXPECT_EQ(stat.CurrentValue(), 22.5f);
}

// Two units for the effect tests. The caster stands at the origin and the target at (3, 0, 4), so
// they are 5 apart, which the push test relies on.
struct Effects : BattlesTest {
    Entity caster, target;

    Effects() {
        caster = world->Create(
            LocalTransform{},
            StatHashMap{{"CriticalStrikeChance", 0}, {"CriticalStrikeDamage", 0.5f}, {"AttackDamage", 40}});
        target = world->Create(LocalTransform{{3, 0, 4}}, WorldTransform{},
                               StatHashMap{{"Health", 100}, {"MaxHealth", 100}, {"Armor", 30}, {"MovementSpeed", 4}});
        Frame();
    }
    // A quarter of a second has an exact binary value, so four frames add up to exactly one second
    // in the timing tests.
    void Frame(float delta = 0.25f) { world->Update(delta); }
    float Stat(Name name) const { return BattlesTest::Stat(target, name); }

    // An effect with one modifier, as the ability system creates it.
    template<class... Policy> Entity Apply(Name stat, ModifierOperatorType type, float amount, Policy... policy) {
        Entity modifier = world->Create(StatModifierData{stat, type}, ScalableFloatMagnitudeCalculation{amount});
        Entity effect =
            world->Create(AbilityEffectId{}, CasterComponent{caster}, AffectedTargetComponent{target},
                          Buffer<ModifierAggregatorData>{}, Buffer<StatModifierEntityElement>{{modifier}}, policy...);
        world->Add(modifier, Parent{effect});
        // The group names the effect itself first and then its modifier, so destroying the effect
        // takes the modifier with it.
        world->Add(effect, Buffer<LinkedEntity>{{effect}, {modifier}});
        return effect;
    }
    // The amount goes to the damage stat rather than to Health, so armour, critical strikes and
    // evasion can act on it before health is lost.
    Entity Hit(float damage) {
        return Apply(StatName::CalculateDamage, ModifierOperatorType::Add, damage, InstantEffect{}, DealDamageTag{},
                     DefaultDealDamageTag{});
    }
};

TEST_F(Effects, DamageGoesThroughArmourAndStopsAtZero) {
    world->Edit<StatHashMap>(caster).SetStatValue("CriticalStrikeChance", 1);
    Entity hit = Hit(60); // critical: 90, less 30 armour
    Frame();
    // Critical damage of 0.5 is an extra half: 60 * 1.5 = 90, less 30 armour is 60, and 100 - 60 =
    // 40.
    EXPECT_EQ(Stat("Health"), 40);
    EXPECT_TRUE(world->Get<DealDamageTag>(hit).IsCritical);
    EXPECT_EQ(world->Get<DealDamageTag>(hit).OutputDamage, 60);
    world->Destroy(hit);
    world->Destroy(Hit(10)); // destroyed before it was applied
    Entity last = Hit(1000);
    Frame();
    EXPECT_EQ(Stat("Health"), 0);
    world->Destroy(last);

    // A chance of 1 makes the miss certain, which keeps the test free of luck.
    world->Edit<StatHashMap>(target).Add("Evasion", 1);
    world->Edit<StatHashMap>(target).SetStatValue("Health", 50);
    Entity missed = Hit(1000);
    Frame();
    EXPECT_EQ(Stat("Health"), 50);
    EXPECT_TRUE(world->Get<DealDamageTag>(missed).IsMiss);
}

TEST_F(Effects, BuffsLastAsLongAsTheyLastAndLeaveNothing) {
    Entity slow = Apply("MovementSpeed", ModifierOperatorType::Multiply, 0.5f, DurationEffect{}, IgnoreCleanupTag{});
    Entity root = Apply("MovementSpeed", ModifierOperatorType::Multiply, 0, InfiniteEffect{}, IgnoreCleanupTag{});
    // This frame sets both effects up; their factors take part from the next one, where 4 * 0.5 *
    // 0 = 0.
    Frame();
    EXPECT_EQ(Stat("MovementSpeed"), 4) << "they are set up at the end of the frame";
    Frame();
    EXPECT_EQ(Stat("MovementSpeed"), 0);
    world->Destroy(root);
    Frame();
    EXPECT_EQ(Stat("MovementSpeed"), 2);
    // An effect that ends before it was applied subtracts nothing.
    Entity brief = Apply("MovementSpeed", ModifierOperatorType::Add, 10, DurationEffect{});
    // One frame is enough to set the effect up but not to add its 10. Taking 10 away at its end
    // would leave the speed wrong.
    Frame();
    world->Destroy(brief);
    world->Destroy(slow);
    Frame();
    Frame();
    EXPECT_EQ(Stat("MovementSpeed"), 4);
    EXPECT_EQ(world->Get<LinkedEntity>(target).size(), 2u) << "the dead leave the target's group";
    world->Destroy(target);
    Frame();
    EXPECT_EQ(world->CountOf<With<StatModifierEntityElement>>(), 0u);
}

// The period of 1 second is four frames, and one further frame passes before the effect applies
// again, so the steps fall on frames 1, 6 and 11. Eleven frames are just enough to see the third.
TEST_F(Effects, PeriodsApplyAtOnceAndThenAgain) {
    world->CommandsAt<EndInitialization>().Run([this](World& world) { // the point at which effects are created
        Entity effect =
            Apply("Health", ModifierOperatorType::Add, -10, PeriodEffect{}, InfiniteEffect{}, IgnoreCleanupTag{});
        world.AddSwitched(effect, EndTimeComponent{1}, false);
    });
    std::vector<float> health;
    for (int i = 0; i < 11; ++i) {
        Frame();
        health.push_back(Stat("Health"));
    }
    EXPECT_EQ(health, (std::vector<float>{90, 90, 90, 90, 90, 80, 80, 80, 80, 80, 70}));
}

// A pause doesn't expire projectiles in flight.
TEST_F(Effects, NothingEndsWhileTheGameIsPaused) {
    // Two frames before the pause and two after it make up the 1 second, and the end is seen one
    // frame later. The nine paused frames last 2.25 seconds, so a clock that ran on would have
    // ended the shot.
    Entity shot = world->Create(EndTimeComponent{1});
    for (int i = 0; i < 2; ++i) Frame();
    RequestGameState(*world, "Pause");
    for (int i = 0; i < 9; ++i) Frame();
    RequestGameState(*world, "InBattle");
    for (int i = 0; i < 2; ++i) Frame();
    EXPECT_TRUE(world->IsOn<EndTimeComponent>(shot));
    Frame();
    EXPECT_FALSE(world->IsOn<EndTimeComponent>(shot));
}

TEST_F(Effects, LowerTheKillCounterByOne) {
    world->Edit<StatHashMap>(target).Add("Kills", 5);
    // These effects carry no modifiers. The stat to lower is named by a component of the caster,
    // while the count that changes is the target's.
    auto count = [this](auto policy) {
        return world->Create(AbilityEffectId{}, CasterComponent{caster}, AffectedTargetComponent{target},
                             Buffer<ModifierAggregatorData>{}, UpdateKillCountStat{}, policy);
    };
    Entity idle = count(InstantEffect{});
    Frame();
    world->Destroy(idle);
    EXPECT_EQ(Stat("Kills"), 5) << "the caster has no counter";
    world->Add(caster, UpdateKillCountStatNameComponent{"Kills"});
    Entity lasting = count(InfiniteEffect{});
    for (int i = 0; i < 4; ++i) Frame();
    EXPECT_EQ(Stat("Kills"), 4) << "however long it lasts";
    // The end of a lasting effect gives its one back, from 4 to 5 again.
    world->Destroy(lasting);
    Frame();
    EXPECT_EQ(Stat("Kills"), 5);
    count(InstantEffect{});
    Frame();
    EXPECT_EQ(Stat("Kills"), 4);
}

TEST_F(Effects, HealthKeepsItsShareAndItsLimit) {
    world->Edit<StatHashMap>(target).SetStatValue("Health", 50);
    // The change to 50 settles first, so the share to be kept is one half: 50 of 100 becomes 100
    // of 200.
    Frame();
    Frame();
    world->Edit<StatHashMap>(target).SetStatValue("MaxHealth", 200);
    Frame();
    EXPECT_EQ(Stat("Health"), 100);
    Frame();
    Frame();
    Apply("Health", ModifierOperatorType::Add, 500, InstantEffect{});
    Frame();
    EXPECT_EQ(Stat("Health"), 200);
}

TEST_F(Effects, PushesAndDeath) {
    Entity push = world->Create(MoveBackComponent{1}, AffectedTargetComponent{target}, CasterComponent{caster});
    Frame();
    // One frame moves the target a whole unit away from the caster although it lasts 0.25 seconds:
    // the distance grows from 5 to 6 along (0.6, 0, 0.8).
    EXPECT_TRUE(Approximately(world->Get<LocalTransform>(target).Position, Vector3{3.6f, 0, 4.8f}));
    // Now both stand at the origin and the direction has length zero. Dividing by that length
    // would give a position that isn't a number and fails the comparison.
    world->Edit<LocalTransform>(target).Position = {};
    Frame();
    EXPECT_EQ(world->Get<LocalTransform>(target).Position, Vector3()) << "on one spot there is no way away";

    world->Edit<LocalTransform>(target).Position = {3, 0, 4};
    Entity guard = world->Create(IgnoreKnockBackTag{}, AffectedTargetComponent{target});
    Frame();
    EXPECT_EQ(world->Get<LocalTransform>(target).Position, (Vector3{3, 0, 4})) << "immune";
    world->Destroy(guard);
    Frame();
    EXPECT_NE(world->Get<LocalTransform>(target).Position, (Vector3{3, 0, 4})) << "as long as the effect lasts";
    EXPECT_EQ(world->CountOf<With<IgnoreKnockBackTagCleanup>>(), 0u);
    world->Destroy(push);

    Entity death = world->Create(AttachDeathTagComponent{}, AffectedTargetComponent{target});
    Frame();
    EXPECT_TRUE(world->IsOn<DeathTag>(target));
    world->Destroy(death);
    Frame();
    EXPECT_FALSE(world->Exists(target));
}

TEST_F(Effects, ReachTheAbilitiesOfTheirTarget) {
    auto ability = [this] {
        Entity made = world->Create(LocalTransform{}, WorldTransform{});
        world->AddSwitched(made, ActivatedTag{}, false);
        world->AddSwitched(made, RequestActivate{}, false);
        world->AddSwitched(made, RequestCancel{}, false);
        return made;
    };
    Entity shot = ability(), death = ability();
    world->Add(death, IgnoreCancelAndBlockAbilityTag{});
    // The order in the container gives the index that a trigger uses: Shot is 0 and Death is 1.
    world->Add(target, Buffer<AbilityContainerElement>{{"Shot", {}, 1, shot}, {"Death", {}, 1, death}});

    Entity stun =
        world->Create(CancelAndBlockAbilityComponent{}, RestoreOnBlockEndTag{}, AffectedTargetComponent{target});
    Frame();
    Frame();
    EXPECT_TRUE(world->Has<BlockedTag>(shot) && world->IsOn<RequestCancel>(shot));
    EXPECT_FALSE(world->Has<BlockedTag>(death)) << "it cannot be blocked";
    world->Destroy(stun);
    Frame();
    EXPECT_FALSE(world->Has<BlockedTag>(shot));
    EXPECT_TRUE(world->IsOn<RequestActivate>(shot)) << "it starts again";
    EXPECT_FALSE(world->Exists(stun));

    // An index of 2 is past the end of two abilities and must be passed over without harm to the
    // valid trigger.
    world->Create(TriggerAbilityComponent{2}, AffectedTargetComponent{target}); // there is no third ability
    world->Create(TriggerAbilityComponent{1}, AffectedTargetComponent{target});
    Entity gift =
        world->Create(Buffer<AddAbilityToAffectedTargetElement>{{"Fly", 2}},
                      Buffer<RemoveAbilityFromAffectedTargetElement>{{"Shot"}}, AffectedTargetComponent{target});
    Frame();
    EXPECT_TRUE(world->IsOn<RequestActivate>(death));
    ASSERT_EQ(world->Get<RequestAddOrUpgradeAbility>(target).size(), 1u);
    EXPECT_EQ(world->Get<RequestAddOrUpgradeAbility>(target)[0].Level, 2);
    world->Edit<RequestAddOrUpgradeAbility>(target).clear(); // an ability that the test's table lacks
    world->Destroy(gift);
    Frame();
    EXPECT_FALSE(world->Exists(shot));
    EXPECT_EQ(world->Get<AbilityContainerElement>(target).size(), 1u);
}

// The chase leaves out height, so the distance is 5 and the arrow stays at height 2. At speed 1 it
// needs five updates of one second; nine leave some to spare, and on arrival the direction turns
// to zero.
TEST_F(BattlesTest, MoversArriveAndFollow) {
    World& world = *this->world;
    Entity leader = world.Create(LocalTransform{{3, 0, 4}}, WorldTransform{});
    Entity arrow =
        world.Create(LocalTransform{{0, 2, 0}}, WorldTransform{}, StatHashMap{{"MovementSpeed", 1}},
                     TargetPosition{{}, 0.01f}, ChaseTargetEntity{leader, {false, true, false}}, MoveTowardTarget{});
    for (int i = 0; i < 3; ++i) world.Update(1);
    EXPECT_TRUE(Approximately(world.Get<MovementDirection>(arrow).Value, Vector3{0.6f, 0, 0.8f}));
    for (int i = 0; i < 6; ++i) world.Update(1);
    EXPECT_EQ(world.Get<LocalTransform>(arrow).Position, (Vector3{3, 2, 4}));
    EXPECT_EQ(world.Get<MovementDirection>(arrow).Value, Vector3());

    Quaternion sideways = Quaternion::AngleAxis(90, Vector3::Up());
    // The sideways part is tiny but not zero, so a check for exactly zero would miss it and turn
    // the rocket along a meaningless direction.
    Entity rocket =
        world.Create(LocalTransform{{}, sideways}, StatHashMap{{"RotateSpeed", 1}}, MovementDirection{{1e-7f, 1, 0}});
    world.Update(1);
    EXPECT_EQ(world.Get<LocalTransform>(rocket).Rotation, sideways) << "straight up there is no way to look";
}

} // namespace
