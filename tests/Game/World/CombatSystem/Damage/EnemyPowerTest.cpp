// Enemies' strength by level, monster modifiers, and the time in which new enemies are untargetable.

#include "DamageFixture.h"
#include "Foundation/REDIzar/CasterSystems/Components.h"
#include "Game/Rules/UserData/UserDataManager.h"

namespace Game {
using EnemyPowerTest = DamageTest;

// The frame after creation still finds the slime untargetable. When the tag goes off, the ability
// buffer must already have content, so a blow can't land on an enemy whose abilities are still to
// come.
TEST_F(EnemyPowerTest, NobodyHitsItBeforeItsAbilitiesAreThere) {
    Entity slime = AddEnemy("Slime");
    Frames(1);
    EXPECT_TRUE(World().IsOn<UntargetableTag>(slime));
    EXPECT_TRUE(Comes([&] { return !World().IsOn<UntargetableTag>(slime); }, 1));
    EXPECT_FALSE(World().Get<AbilityContainerElement>(slime).empty());
}

TEST_F(EnemyPowerTest, AboveThePlayersLevelItIsStronger) {
    Entity slime = AddEnemy("Slime", 3);
    // Both stats are read before the modifier is switched on, so they are the plain values that
    // the later factors refer to.
    const float damage = Stat(slime, StatName::Damage), most = Stat(slime, StatName::MaxHealth);
    World().Switch<ApplyEnemyPowerModifier>(slime, true);
    Frames(4);
    EXPECT_NEAR(Stat(slime, StatName::Damage), damage * 1.1f, 0.01f);
    EXPECT_NEAR(Stat(slime, StatName::MaxHealth), most * 1.1f, 0.01f);
    EXPECT_NEAR(Stat(slime, StatName::Health), Stat(slime, StatName::MaxHealth), 0.01f) << "it is whole";
    // Health is set to half of the raised maximum. With a plain maximum of 100 that is 55 of 110,
    // and when the maximum falls back to 100 health must become 50: the share is kept, not the
    // number.
    World().Edit<StatHashMap>(slime).SetStatValue(StatName::Health, most * 0.55f);
    Get<UserDataManager>().SetPlayerPreviousLevel(1);
    Get<UserDataManager>().PlayerLevel() = 3;
    World().Switch<ApplyEnemyPowerModifier>(slime, true);
    Frames(2);
    EXPECT_NEAR(Stat(slime, StatName::MaxHealth), most, 0.01f) << "the player has caught up";
    EXPECT_NEAR(Stat(slime, StatName::Health), most / 2, 0.01f);
}

TEST_F(EnemyPowerTest, ItsStrengthFollowsThePlayerWhoRisesTwoLevelsAtOnce) {
    Entity slime = AddEnemy("Slime", 4);
    const float damage = Stat(slime, StatName::Damage);
    World().Switch<ApplyEnemyPowerModifier>(slime, true);
    Frames(4);
    EXPECT_NEAR(Stat(slime, StatName::Damage), damage * 1.3f, 0.01f);
    // The previous level doesn't match the level that the factor 1.3 came from. The result must
    // still be 1.1 of the plain damage, so the old factor can't be worked out from the previous
    // level.
    Get<UserDataManager>().SetPlayerPreviousLevel(2); // level 1 when the strength was computed
    Get<UserDataManager>().PlayerLevel() = 3;
    World().Switch<ApplyEnemyPowerModifier>(slime, true);
    Frames(1);
    EXPECT_NEAR(Stat(slime, StatName::Damage), damage * 1.1f, 0.01f);
}

TEST_F(EnemyPowerTest, ThePoolOfItsLevelGivesItPowers) {
    Entity snail = AddEnemy("Snail", 3);
    Frames(2);
    const auto& powers = World().Get<MonsterModifierElement>(snail);
    // Stops here on a wrong size, because the next line reads the first element.
    ASSERT_EQ(powers.size(), 1);
    EXPECT_EQ(powers[0].AbilityId, "MonsterBarrierAbility");
    EXPECT_GT(Stat(snail, StatName::BarrierRadius), 0);
}

TEST_F(EnemyPowerTest, OnlyWhoStandsInTheDomeHurtsIt) {
    Entity monster = Unit({{StatName::Health, 100}, {StatName::BarrierRadius, 3}});
    // The dome has radius 3. 3.1 is just outside and 2.9 just inside, though that unit is 10 up:
    // height doesn't count. The weapon is 20 away, but its owner stands inside, and the owner's
    // place decides.
    Entity far = Unit({}, {3.1f, 0, 0}), near = Unit({}, {2.9f, 10, 0}), weapon = Unit({}, {20, 0, 0});
    World().Add(weapon, WeaponOwner{near});
    Entity dome = Effect(monster, monster, "MarkMonsterBarrier+_");
    Frames(2);
    struct {
        Entity Attacker;
        // Expected health after this blow. It runs on from case to case, so the order matters: the
        // blocked blow leaves 100, the next two take 10 each.
        float Health;
    } cases[] = {{far, 100}, {near, 90}, {weapon, 80}};
    for (auto& one : cases) {
        Entity blow = Strike(one.Attacker, monster, 10);
        Frames(1);
        EXPECT_EQ(Stat(monster, StatName::Health), one.Health);
        EXPECT_EQ(World().Get<BackPackDealDamageTag>(blow).IsBarrierBlocked, one.Attacker == far);
        World().Destroy(blow);
    }
    // Only the effect entity goes; the monster keeps its barrier radius of 3. The blow from
    // outside now takes 80 to 70, so the radius alone blocks nothing.
    World().Destroy(dome);
    Frames(2);
    Strike(far, monster, 10);
    Frames(1);
    EXPECT_EQ(Stat(monster, StatName::Health), 70) << "the dome is down";
}

TEST_F(EnemyPowerTest, ItStandsUpOnceMore) {
    Entity monster = Unit({{StatName::Health, 30}});
    // Two separate effects work together: this one holds health at 1 under a lethal blow, the
    // other records that the blow was lethal.
    Entity guard = Effect(monster, monster, "MonsterUndyingGuard+_");
    Entity stand = Effect(monster, monster, "TriggerOnLethalDamage+_");
    World().Add(stand, CompletedTriggerHashSet{});
    // Strikes for 50, more than the monster ever has, and returns the health left. The blow is
    // destroyed within the call, so two strikes never overlap.
    auto strike = [&] {
        Entity blow = Strike(NoEntity, monster, 50);
        Frames(1);
        World().Destroy(blow);
        return Stat(monster, StatName::Health);
    };
    EXPECT_EQ(strike(), 1);
    EXPECT_EQ(World().Get<CompletedTriggerHashSet>(stand).Value.Count(), 1);
    // Emptied so that a second record would show. The next lethal blow is still held at 1, but
    // must not enter anything here.
    World().Edit<CompletedTriggerHashSet>(stand).Value.Clear();
    EXPECT_EQ(strike(), 1);
    EXPECT_TRUE(World().Get<CompletedTriggerHashSet>(stand).Value.IsEmpty()) << "only once";
    // With the guard gone, the same blow takes the last point and health stops at 0, not at -49.
    // The trigger effect that remains doesn't protect.
    World().Destroy(guard);
    EXPECT_EQ(strike(), 0);
}

} // namespace Game
