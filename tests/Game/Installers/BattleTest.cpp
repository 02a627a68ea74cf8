// Heroes and enemies as the tables have them, in a fight: every weapon works, and everybody can hurt.

#include "Foundation/REDIzar/LogicEffectSystems/Effects.h"
#include "Game/Services/AssetService.h"
#include "Game/UserData/ItemService.h"
#include "Game/UserData/UserDataManager.h"
#include "Game/WayfarWorld/CommonSystems/Components.h"
#include "Support/Worlds.h"

namespace Game {
namespace {

struct TableBattle : WorldsTest {
    Entity AddHeroWith(const std::string& weaponId) {
        Entity hero = AddHero();
        Frames(3);
        World().ForEach<With<WeaponInfo>>([&](Entity weapon) { World().CommandsAt<EndSimulation>().Destroy(weapon); });
        auto item = Get<AssetService>().GetItemModel(weaponId, Rarity::Common, 1, 1);
        item->Id = weaponId;
        Get<ItemService>().GenerateCommonStat(*item);
        Get<IWeaponFactory>().CreateEntity(World(), item, hero);
        return hero;
    }
};

} // namespace

TEST_F(TableBattle, EveryWeaponBeatsAWolf) {
    for (const auto& [id, weapon] : Get<WeaponBlueprint>()) {
        Entity hero = AddHeroWith(id), wolf = AddEnemy("Wolf", 1, {1.5f, 0, 0});
        EXPECT_TRUE(Comes([&] { return !World().Exists(wolf); }, 60)) << id << " leaves it " << Stat(wolf, "Health");
        EXPECT_GT(Stat(hero, "Health"), 0) << id;
        World().Destroy(hero);
        if (World().Exists(wolf)) World().Destroy(wolf);
        Frames(3);
    }
}

TEST_F(TableBattle, EveryEnemyHurts) {
    Entity hero = AddHeroWith("W_Dagger");
    for (const auto& [id, enemy] : Get<EnemyBlueprint>()) {
        if (enemy.Levels[0].Damage == 0) continue; // made of straw
        World().Edit<StatHashMap>(hero).SetStatValue("MaxHealth", 100000);
        World().Edit<StatHashMap>(hero).SetStatValue("Health", 90000);
        Entity one = AddEnemy(id, 1, {1.4f, 0, 0});
        World().Edit<StatHashMap>(one).SetStatValue("MaxHealth", 100000);
        World().Edit<StatHashMap>(one).SetStatValue("Health", 100000);
        float before = 0;
        EXPECT_TRUE(Comes(
            [&] {
                const float now = Stat(hero, "Health");
                return now < std::exchange(before, now);
            },
            30))
            << id;
        World().Destroy(one);
        Frames(3);
    }
}

} // namespace Game
