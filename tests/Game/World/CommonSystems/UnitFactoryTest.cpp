// Factories create heroes, enemies and weapons from tables and profile.

#include "Engine/Entities/Transform.h"
#include "Game/Rules/UserData/UserDataManager.h"
#include "Game/World/CommonSystems/Components.h"
#include "Support/Worlds.h"

namespace Game {

TEST_F(WorldsTest, TheHeroHasHisLevelHisBonusesAndHisWeapons) {
    Entity hero = AddHero({3, 0, 1});
    EXPECT_TRUE(World().Has<CharacterTag>(hero));
    EXPECT_GT(Stat(hero, "MaxHealth"), 100);
    EXPECT_TRUE(World().IsOn<DisableIdleModeTag>(hero));

    // Weapons are entities of their own, tied to the hero by WeaponOwner. The list is fetched
    // before he is destroyed, so that his weapon can still be looked up by its entity afterwards.
    auto weapons = Get<UserDataManager>().GetCurrentEquippedWeapon();
    ASSERT_EQ(weapons.size(), 1u) << "a new player has one";
    EXPECT_EQ(World().Get<WeaponInfo>(weapons[0]).WeaponId, "W_Sword");
    EXPECT_EQ(World().Get<WeaponOwner>(weapons[0]).Value, hero);
    EXPECT_GT(Stat(weapons[0], "Damage"), 0);
    World().Destroy(hero);
    EXPECT_FALSE(World().Exists(weapons[0])) << "they go with him";
}

TEST_F(WorldsTest, EnemiesGrowWithTheirLevel) {
    Entity young = AddEnemy("Slime", 1), old = AddEnemy("Slime", 5, {4, 0, 0});
    EXPECT_NEAR(Stat(young, "MaxHealth"), 28, 0.01f);
    // Level 1 has 28, so level 5 must have more than 4 * 28 = 112.
    EXPECT_GT(Stat(old, "MaxHealth"), 4 * Stat(young, "MaxHealth"));
    // Health has to start at the maximum for the level, not at the value of level 1.
    EXPECT_EQ(Stat(old, "Health"), Stat(old, "MaxHealth"));
    EXPECT_EQ(World().Get<EnemyTag>(old).Type, "Fleshy");
    EXPECT_TRUE(World().IsOn<GuardStateTag>(old));
    EXPECT_TRUE(World().IsOn<UntargetableTag>(old));

    Entity king = AddEnemy("BrambleKing", 8);
    EXPECT_TRUE(World().Has<BossTag>(king));
    EXPECT_FALSE(World().IsOn<EnemyAggroComponent>(king)) << "it wakes when its fight begins";

    // The count is taken just before the failing call. An entity created before the error was
    // thrown, and not removed again, would make the second count larger.
    const size_t count = World().Count();
    EXPECT_THROW(AddEnemy("Slime", -1), Error);
    EXPECT_EQ(World().Count(), count) << "nothing half made stays behind";
}

} // namespace Game
