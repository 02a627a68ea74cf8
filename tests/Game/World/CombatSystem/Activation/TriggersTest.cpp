// Trigger conditions: time, states of the caster, joystick, deaths, hits.

#include "ActivationFixture.h"
#include "Foundation/REDIzar/CasterSystems/Components.h"
#include "Foundation/REDIzar/StatSystems/Modifiers.h"
#include "Game/World/CommonSystems/Hits.h"

namespace Game {
namespace {

using TriggersTest = ActivationTest;

// Tests of the conditions that let an ability go off: waits measured by the caster's stats,
// comparisons of stats, an enemy's state of mind, the joystick, deaths and hits. A test gives a
// caster a trigger entity whose condition is written as text, changes the world, runs frames and
// asks whether the condition is met. Frames have to pass between the change and the question,
// because the world's systems do the work. A trigger that is asked a second time is rearmed first.
struct TimeCase {
    std::string_view Word;
    int First, Again; // frames of 0.1 s
};

} // namespace

// AttackSpeed 2 means a cooldown of 0.5 s, about five frames of 0.1 s and within one of the 6 in
// the table. Duration 0.2 times SkillDuration 2 is 0.4 s, within one of 5; without a Duration the
// first frame is enough. The fixed cooldown adds 0.3 s and 0.2 s to 5 frames, but only from the
// second run on. A negative stat means no wait, an unknown one a condition that is not met,
// written as 0.
TEST_F(TriggersTest, TimeIsMeasuredByTheCastersStats) {
    Entity caster = Unit({{"AttackSpeed", 2}, {"SkillDuration", 2}, {"Charge", 0.3f}, {"Debt", -1}, {"Frozen", 0}});
    const TimeCase cases[] = {
        {"TriggerAfterCasterCooldown+_", 6, 6},
        {"TriggerAfterCasterCooldown+_ \"TriggerImmediatelyOnFirstRun\":true", 1, 6},
        {"TriggerAfterCasterSkillDuration+_ \"Duration\":0.2", 5, 5},
        {"TriggerAfterCasterSkillDuration+_", 1, 1},
        {"TriggerAfterCasterStatDuration+_ \"StatName\":\"Charge\"", 3, 3},
        {"TriggerAfterCasterStatDuration+_ \"StatName\":\"Charge\",\"TriggerImmediatelyOnFirstRun\":true", 1, 3},
        {"TriggerAfterCasterStatDuration+_ \"StatName\":\"Debt\"", 1, 1},
        {"TriggerAfterCasterStatDuration+_ \"StatName\":\"Unknown\"", 0, 0},
        {"TriggerAfterFixedCooldown+_ \"CooldownSeconds\":0.3,\"DurationSeconds\":0.2", 1, 5},
    };
    for (const TimeCase& one : cases) {
        Entity trigger = Trigger(caster, one.Word);
        // Longer waits may be off by one frame, but 0 (not met) and 1 (met at once) have to match
        // exactly.
        EXPECT_NEAR(FramesUntilMet(trigger), one.First, one.First > 1 ? 1 : 0) << one.Word;
        // These frames last 1 s, longer than any wait in the table, so if time ran on here the
        // second count would be too short.
        Frames(10, 0.1f); // no progress while the condition is met
        Rearm(trigger);
        EXPECT_NEAR(FramesUntilMet(trigger), one.Again, one.Again > 1 ? 1 : 0) << one.Word;
        World().Destroy(trigger);
    }
    Entity stuck = Trigger(Unit({{"AttackSpeed", 0}}), "TriggerAfterCasterCooldown+_");
    EXPECT_EQ(FramesUntilMet(stuck), 0) << "who never attacks waits for ever";
}

// Without Above the stat must be at or below Value, with it at or above, so 50 matches 50 both
// ways. Percent compares the share of the clamp stat: 50 / 100 = 0.5 matches 0.5 but not 0.49.
// Without Percent, Value is a plain number, and 50 does not reach 60. Two unknown stats give no
// match.
TEST_F(TriggersTest, StatsAreComparedWithAValueOrWithOneAnother) {
    Entity caster = Unit({{"Health", 50}, {"MaxHealth", 100}});
    struct {
        std::string_view Values;
        bool IsMet;
    } cases[] = {
        {"\"StatName\":\"Health\",\"Value\":50", true},
        {"\"StatName\":\"Health\",\"Value\":49", false},
        {"\"StatName\":\"Health\",\"Value\":50,\"Above\":true", true},
        {"\"StatName\":\"Health\",\"ClampStatName\":\"MaxHealth\",\"IsCompareToClampStat\":true,\"Percent\":true,"
         "\"Value\":0.5",
         true},
        {"\"StatName\":\"Health\",\"ClampStatName\":\"MaxHealth\",\"IsCompareToClampStat\":true,\"Percent\":true,"
         "\"Value\":0.49",
         false},
        {"\"StatName\":\"Health\",\"ClampStatName\":\"MaxHealth\",\"IsCompareToClampStat\":true,\"Value\":60,"
         "\"Above\":true",
         false},
        {"\"StatName\":\"Unknown\",\"ClampStatName\":\"Unknown\",\"IsCompareToClampStat\":true,\"Percent\":true",
         false},
    };
    for (auto& [values, isMet] : cases) {
        Entity trigger = Trigger(caster, "TriggerOnMatchingStat+_ " + std::string(values));
        Frames(1);
        EXPECT_EQ(IsMet(trigger), isMet) << values;
    }
}

TEST_F(TriggersTest, AChangedStatIsComparedWithItsLimit) {
    Entity hero = AddHero();
    constexpr std::string_view low = "TriggerOnStatClampedChanged+_ "
                                     "\"StatName\":\"Health\",\"ClampStatName\":\"MaxHealth\",\"Percent\":true,"
                                     "\"Value\":0.3";
    Entity own = Trigger(hero, low), other = Trigger(AddEnemy("Slime"), low);
    // Health is set as a share of the hero's own maximum, so the test does not depend on its size.
    // A change to 0.5 stays above the limit of 0.3, one to 0.29 falls just below it.
    auto hurtTo = [&](float share) {
        World().Edit<StatHashMap>(hero).SetStatValue("Health", share * Stat(hero, "MaxHealth"));
        Frames(1);
    };
    hurtTo(0.5f);
    EXPECT_FALSE(IsMet(own));
    hurtTo(0.29f);
    EXPECT_TRUE(IsMet(own));
    EXPECT_FALSE(IsMet(other)) << "it is somebody else's health";
}

TEST_F(TriggersTest, TheMindOfAnEnemyTheHeroAndTheThumb) {
    Entity hero = AddHero();
    Entity enemy = AddEnemy("Slime", 1, {100, 0, 0}), stick = World().Create(MoveInputComponent{});
    Frames(1);
    Entity guards = Trigger(enemy, "TriggerOnCasterGuard+_"), angry = Trigger(enemy, "TriggerOnCasterAggro+_"),
           close = Trigger(enemy, "TriggerWhenCloseCharacter+_ \"Range\":5"),
           touched = Trigger(enemy, "TriggerByTouchJoyStick+_"), free = Trigger(enemy, "TriggerByStopTouchJoyStick+_");
    Frames(2);
    EXPECT_TRUE(IsMet(guards));
    EXPECT_FALSE(IsMet(angry));
    EXPECT_FALSE(IsMet(close));
    EXPECT_FALSE(IsMet(touched));
    EXPECT_TRUE(IsMet(free));

    // Three units are within the Range of 5; the 100 units at the start were not.
    World().Edit<LocalTransform>(enemy).Position = World().Get<LocalTransform>(hero).Position + Vector3{3, 0, 0};
    World().Switch<GuardStateTag>(enemy, false);
    World().Switch<AggroStateTag>(enemy, true);
    // Queued for a later point of the frame, since reading the joystick would otherwise replace a
    // value written directly.
    World().CommandsAt<BeginSimulation>().Add(stick, MoveInputComponent{{}, true}); // after the joystick was read
    Frames(1);
    EXPECT_TRUE(IsMet(touched));
    EXPECT_TRUE(IsMet(angry));
    EXPECT_TRUE(IsMet(close));
}

// When Health reaches 0, the trigger's target becomes a marker entity at the place of death. The
// marker is still there 10 frames later and gone after another 6 s, so it can be used for a while
// without staying for good.
TEST_F(TriggersTest, EveryDeathIsToldOnceAndMarksItsPlace) {
    Entity caster = Unit(), trigger = Trigger(caster, "TriggerOnKill+_");
    Entity enemy = World().Create(EnemyTag{}, StatHashMap{{"Health", 5}}, LocalTransform{{7, 0, 1}}, WorldTransform{});
    Frames(2);
    EXPECT_FALSE(IsMet(trigger));

    World().Edit<StatHashMap>(enemy).SetStatValue("Health", 0);
    Frames(1);
    ASSERT_TRUE(IsMet(trigger));
    Entity marker = World().Get<AffectedTargetComponent>(trigger).Value;
    EXPECT_EQ(ComputeWorldPosition(World(), marker), (Vector3{7, 0, 1}));
    Rearm(trigger);
    Frames(10);
    EXPECT_FALSE(IsMet(trigger)) << "he dies only once";
    EXPECT_TRUE(World().Exists(marker));
    Frames(60, 0.1f);
    EXPECT_FALSE(World().Exists(marker));
}

TEST_F(TriggersTest, EveryTenthDeathHealsTheHeroAndSomeSetOffAFirework) {
    Entity hero = AddHero(), bystander = AddEnemy("TrainingDummy", 1, {2, 0, 0});
    // Without weapons, health lost by the bystander can be put down to fireworks.
    World().ForEach<With<WeaponInfo>>([&](Entity weapon) { World().Destroy(weapon); });
    World().Switch<UntargetableTag>(bystander, false);
    World().Edit<StatHashMap>(hero).Add("ExplodeEnemyChance", 0.3f);
    World().Edit<StatHashMap>(bystander).SetStatValue("MaxHealth", 10000);
    World().Edit<StatHashMap>(bystander).SetStatValue("Health", 10000);
    for (Name ability : {"HeadsIWin", "LastFirework"})
        World().Ensure<RequestAddOrUpgradeAbility>(hero).emplace_back(ability, 1);
    // The abilities must be in place before the first death, or the count to ten would start late.
    Frames(10);
    const float half = 0.5f * Stat(hero, "MaxHealth");
    World().Edit<StatHashMap>(hero).SetStatValue("Health", half);
    float healthy = Stat(bystander, "Health");
    int heals = 0, fireworks = 0;
    for (int death = 1; death <= 40; ++death) {
        const float before = Stat(hero, "Health");
        World().Create(EnemyTag{}, StatHashMap{{"Health", 0}}, LocalTransform{{9, 0, 9}}, WorldTransform{});
        Frames(15);
        // Smaller gains of health do not count as the heal that is looked for.
        if (Stat(hero, "Health") > before + 0.04f * Stat(hero, "MaxHealth")) {
            ++heals;
            EXPECT_EQ(death % 10, 0) << death;
        }
        fireworks += Stat(bystander, "Health") < healthy;
        healthy = Stat(bystander, "Health");
    }
    EXPECT_EQ(heals, 4);
    // Fireworks depend on chance, so the bounds are wide. At 0.3 for each death, 40 deaths would
    // give about 12, and none at all less than once in a million runs.
    EXPECT_GT(fireworks, 0);
    EXPECT_LT(fireworks, 40);
}

// The weapon's attack condition is met by every blow in the table, even a miss, its owner's by
// none; a critical one reaches both, hence 1011100. The victim counts as attacked only if damage
// comes through, so a blocked blow gives 1000010. ReflectCounterType 2 answers Magic but not
// Slash.
TEST_F(TriggersTest, BlowsAreAnsweredByWhomTheyConcern) {
    Entity owner = Unit(), weapon = Unit(), victim = Unit({{"ReflectCounterType", 2}});
    World().Add(weapon, WeaponOwner{owner});
    Entity part = World().Create(TargetOwnerProxy{victim}, LocalTransform{}, WorldTransform{});
    // The order matters: each digit of Met stands for the entry at the same place here, so a new
    // entry needs a digit in every row.
    const std::pair<std::string_view, Entity> waits[] = {{"TriggerOnAttack+_", weapon},
                                                         {"TriggerOnAttack+_", owner},
                                                         {"TriggerOnWeaponCritAttack+_", weapon},
                                                         {"TriggerOnWeaponCritAttack+_", owner},
                                                         {"TriggerOnAttacked+_", victim},
                                                         {"TriggerOnBarrierBlocked+_", victim},
                                                         {"TriggerOnCounterWeaponAttacked+_", victim}};
    std::vector<Entity> triggers;
    for (auto& [word, caster] : waits) triggers.push_back(Trigger(caster, word));

    struct {
        std::string_view Name;
        DealDamageTag Blow;
        BackPackDealDamageTag Details;
        std::string_view Met; // indices in the list above
    } cases[] = {
        {"miss", {.IsMiss = true, .OutputDamage = 5}, {}, "1000000"},
        {"nothing", {}, {}, "1000000"},
        {"hit", {.OutputDamage = 5}, {}, "1000100"},
        {"critical", {.IsCritical = true, .OutputDamage = 5}, {}, "1011100"},
        {"blocked", {.OutputDamage = 0}, {.IsBarrierBlocked = true}, "1000010"},
        {"its own kind", {.OutputDamage = 5}, {.CounterType = CounterType::Magic, .HasCounterType = true}, "1000101"},
        {"another kind", {.OutputDamage = 5}, {.CounterType = CounterType::Slash, .HasCounterType = true}, "1000100"},
    };
    for (auto& [name, blow, details, met] : cases) {
        // A hit on the part must count as one on the victim, whom its TargetOwnerProxy names.
        for (Entity target : {victim, part}) {
            for (Entity trigger : triggers) Rearm(trigger);
            Entity effect = World().Create(blow, details, CasterComponent{weapon}, AffectedTargetComponent{target});
            Frames(1);
            World().Destroy(effect);
            std::string now;
            for (Entity trigger : triggers) now += IsMet(trigger) ? '1' : '0';
            EXPECT_EQ(now, met) << name;
        }
    }
    // Periodic damage between two applications.
    for (Entity trigger : triggers) Rearm(trigger);
    // Without EndTimeComponent this blow would give 1011100; with it, all the conditions stay
    // unmet.
    World().Create(DealDamageTag{.IsCritical = true, .OutputDamage = 5}, BackPackDealDamageTag{},
                   CasterComponent{weapon}, AffectedTargetComponent{victim}, EndTimeComponent{9});
    Frames(3);
    for (Entity trigger : triggers) EXPECT_FALSE(IsMet(trigger));
}

} // namespace Game
