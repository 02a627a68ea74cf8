// Damage calculation of hits, and its display.

#include "Foundation/EntityCore/ViewLink.h"
#include "Game/World/View/FloatingHealthStatText.h"
#include "Game/World/View/VisualController.h"

#include "DamageFixture.h"
#include "Engine/Scene/Scene.h"

namespace Game {
namespace {

// Tests of what a hit does, from the stats of both sides to health, shield and the number on the
// screen. Most tests create a blow with a raw damage, let it land for one frame and compare the
// outcome and the target's stats. Landing copies the results out before the blow is destroyed, and
// it must be destroyed, as it would strike again in the next frame. The last test uses a real
// weapon and enemy instead.
struct BlowTest : DamageTest {
    void Land(Entity blow) {
        Frames(1);
        outcome = World().Get<DealDamageTag>(blow);
        details = World().Get<BackPackDealDamageTag>(blow);
        World().Destroy(blow);
    }
    DealDamageTag outcome;
    BackPackDealDamageTag details;
};

// A critical blow with CriticalStrikeDamage 1 doubles 10 to 20, and double damage makes it 40.
// Armour of 0.9 is held to MaxArmor 0.6, so 50 becomes 20. A shield of 30 takes its part of 50 and
// health loses the other 20, while the output stays 50. An evaded blow leaves even the shield
// alone. Reflected damage skips luck, evasion and armour but not the shield: 40 takes 10 from it
// and 30 from health.
TEST_F(BlowTest, LuckArmourKindAndShieldDecideWhatItTakes) {
    using namespace StatName;
    struct {
        StatHashMap Attacker, Target;
        float Damage, Output, ShieldLeft, HealthLeft;
        bool IsCritical = false, IsMiss = false, IsReflected = false;
    } cases[] = {
        {{}, {{Health, 100}}, 30, 30, 0, 70},
        {{}, {{Health, 100}, {Shield, 30}}, 50, 50, 0, 80},
        {{}, {{Health, 100}}, 500, 500, 0, 0},
        {{{CriticalStrikeChance, 1}, {CriticalStrikeDamage, 1}, {DoubleDamageChance, 1}},
         {{Health, 100}},
         10,
         40,
         0,
         60,
         true},
        {{}, {{Health, 100}, {Armor, 0.9f}, {MaxArmor, 0.6f}}, 50, 20, 0, 80},
        {{}, {{Health, 100}, {Armor, 0.9f}}, 50, 50, 0, 50}, // without MaxArmor, armour has no effect
        {{}, {{Health, 100}, {Evasion, 1}}, 50, 50, 0, 50},  // the same for evasion
        {{}, {{Health, 100}, {Shield, 5}, {Evasion, 1}, {MaxEvasion, 1}}, 50, 0, 5, 100, false, true},
        {{{CriticalStrikeChance, 1}, {CriticalStrikeDamage, 1}},
         {{Health, 100}, {Shield, 10}, {Evasion, 1}, {MaxEvasion, 1}, {Armor, 0.5f}, {MaxArmor, 0.5f}},
         40,
         40,
         0,
         70,
         false,
         false,
         true},
    };
    int number = 0;
    for (auto& one : cases) {
        SCOPED_TRACE(number++);
        Entity target = Unit(one.Target);
        Entity blow = Strike(Unit(one.Attacker), target, one.Damage);
        if (one.IsReflected) World().Add(blow, ReflectDamageTag{});
        Land(blow);
        EXPECT_NEAR(outcome.OutputDamage, one.Output, 1e-3f);
        EXPECT_EQ(outcome.IsCritical, one.IsCritical);
        EXPECT_EQ(outcome.IsMiss, one.IsMiss);
        EXPECT_NEAR(Stat(target, Shield), one.ShieldLeft, 1e-3f);
        EXPECT_NEAR(Stat(target, Health), one.HealthLeft, 1e-3f);
    }
}

// The first entry for a type counts, so Fleshy gives 10 * 0.5 = 5 and the later 9 is ignored. A
// listed type with factor 1 is neutral but still has a counter type; an unlisted one is neutral
// without.
TEST_F(BlowTest, TheRightKindOfWeaponCountsForMore) {
    Entity weapon = Unit({});
    World().Add(weapon, WeaponInfo{.CounterType = CounterType::Magic});
    World().Add(weapon, Buffer<WeaponCounterInfo>{{"Ethereal", 1.5f}, {"Fleshy", 0.5f}, {"Fleshy", 9}, {"None", 1}});
    struct {
        Name Type;
        float Output;
        CounterHitResult Result;
        bool HasType = true;
    } cases[] = {{"Ethereal", 15, CounterHitResult::Strong},
                 {"Fleshy", 5, CounterHitResult::Weak},
                 {"None", 10, CounterHitResult::Neutral},
                 {"Armored", 10, CounterHitResult::Neutral, false}};
    for (auto& one : cases) {
        Entity enemy = Unit({{StatName::Health, 100}});
        World().Add(enemy, EnemyTag{"Somebody", 1, one.Type});
        Land(Strike(weapon, enemy, 10));
        EXPECT_EQ(outcome.OutputDamage, one.Output) << one.Type.View();
        EXPECT_EQ(details.CounterHitResult, one.Result) << one.Type.View();
        EXPECT_EQ(details.HasCounterType, one.HasType) << one.Type.View();
    }
}

TEST_F(BlowTest, AModeOfPlayFavoursSomeAbilities) {
    Entity bonus = World().Create(AbilityDamageBonusData{1.5f}, Buffer<AbilityIdElement>{{"FireRain"}});
    Entity enemy = Unit({{StatName::Health, 1000}});
    auto strike = [&](Name ability) {
        Entity blow = Strike(NoEntity, enemy, 20);
        // The bonus finds the ability's id by way of the blow's state entity and the ability that
        // owns it, so the whole chain is built here.
        Entity state = World().Create(AbilityOwner{World().Create(AbilityId{ability})});
        World().Add(blow, ActivatedStateEntityOwner{state}, IgnoreCleanupTag{});
        Land(blow);
        return outcome.OutputDamage;
    };
    EXPECT_EQ(strike("FireRain"), 30);
    EXPECT_EQ(strike("Slap"), 20);
    // The bonus lasts only as long as its entity: 20 * 1.5 = 30 before, 20 after.
    World().Destroy(bonus);
    EXPECT_EQ(strike("FireRain"), 20);
}

TEST_F(BlowTest, AnEnemyThatLivesByItHealsItself) {
    // Half of the 7 dealt is 3.5, rounded to 4, so health goes from 10 to 14.
    Entity enemy = Unit({{StatName::Health, 10}, {StatName::MaxHealth, 100}, {StatName::LifeSteal, 0.5f}});
    World().Add(enemy, EnemyTag{"Bat"});
    Entity victim = Unit({{StatName::Health, 100}, {StatName::LastDamageTaken, 0}});
    Land(Strike(enemy, victim, 7));
    EXPECT_EQ(Stat(enemy, StatName::Health), 14); // 3.5 rounds to the even number
    EXPECT_EQ(Stat(victim, StatName::LastDamageTaken), 7);
    Frames(2);
    EXPECT_EQ(Stat(enemy, StatName::Health), 14) << "a blow heals once";
}

TEST_F(BlowTest, AWeaponOfTheTablesHurtsAnEnemyOfTheTablesAndTheNumberShows) {
    AddHero();
    Entity slime = AddEnemy("Slime", 1, {2, 0, 0});
    const float whole = Stat(slime, StatName::Health);
    // No blow is created here; the hero's own weapon has to find the slime.
    ASSERT_TRUE(Comes([&] { return Stat(slime, StatName::Health) < whole; }));
    Frames(1);
    EXPECT_TRUE(Comes(
        [&] { return FindView<VisualController>(World(), slime)->skeletonAnimation->Shift() != Vector3(); }, 0.05f))
        << "it gives way";

    auto* shown = Scene::FindComponent<FloatingHealthStatText>();
    ASSERT_TRUE(shown);
    // The damage comes from the tables, so any digit will do.
    EXPECT_NE(shown->tmpText->Value.find_first_of("0123456789"), std::string::npos);
}

} // namespace
} // namespace Game
