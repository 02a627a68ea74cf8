// Fights in which random units are destroyed at any moment leave nothing behind.

#include "Engine/Base/Random.h"
#include "Foundation/EntityCore/GlobalRandom.h"
#include "Foundation/REDIzar/CasterSystems/Components.h"
#include "Foundation/REDIzar/StatSystems/Modifiers.h"
#include "Game/Data/Blueprints/Items.h"
#include "Game/Data/Blueprints/Units.h"
#include "Game/Rules/Services/AssetService.h"
#include "Game/Rules/UserData/ItemService.h"
#include "Game/Rules/UserData/UserDataManager.h"
#include "Game/World/CommonSystems/Components.h"
#include "Support/Worlds.h"

namespace Game {
namespace {

// Throws weapons, enemies and sudden removals at one hero for 800 steps and checks that the number
// of entities is afterwards the same as before. Fight makes the disorder, drawing from the weapon
// and enemy names that the test has filled in first. CountWhoIsLeft clears the field and counts
// what remains, and it runs once before the fight and once after it, so both numbers are taken in
// the same way.
struct DisorderTest : WorldsTest {
    void Arm(const std::string& weapon) {
        auto item = Get<AssetService>().GetItemModel(weapon, Rarity::Common, 1, 1);
        Get<ItemService>().GenerateStat(*item, false);
        Get<IWeaponFactory>().CreateEntity(World(), item, hero);
    }
    template<class Tag> Entity Any() {
        std::vector<Entity> all;
        World().ForEach<With<Tag>>([&](Entity one) { all.push_back(one); });
        // Gives NoEntity when nobody has the tag, which happens when all weapons or enemies are
        // already gone.
        return all.empty() ? NoEntity : random.Pick(all);
    }
    template<class Tag> void DestroyAll() {
        World().ForEach<With<Tag>>([&](Entity one) { World().Destroy(one); });
    }
    Vector3 Anywhere() { return {random.NextFloat(-9, 9), 0, random.NextFloat(-9, 9)}; }
    void Fight() {
        for (int step = 0; step < 800; ++step) {
            // Renewed at each step so that the hero outlasts the fight: his entity and what
            // belongs to him are part of both counts.
            for (Name stat : {StatName::MaxHealth, StatName::Health})
                World().Edit<StatHashMap>(hero).SetStatValue(stat, 1e6f);
            // The default case takes all the remaining draws, so enemies arrive more often than
            // anything else happens. The limits of 5 weapons and 12 enemies keep the world from
            // filling up.
            switch (random.NextInt(0, 8)) {
            case 0:
                if (World().CountOf<With<WeaponInfo>>() < 5) Arm(random.Pick(weapons));
                break;
            case 1: World().Destroy(Any<WeaponInfo>()); break;
            case 2: World().Destroy(Any<EnemyTag>()); break;
            case 3: World().Edit<LocalTransform>(hero).Position = Anywhere(); break;
            // One long frame of half a second, as after a stutter, instead of many short ones.
            case 4: Frames(1, 0.5f); break;
            default:
                if (World().CountOf<With<EnemyTag>>() < 12) AddEnemy(random.Pick(enemies), 1, Anywhere());
            }
            Frames(random.NextInt(1, 25), 1 / 30.f);
        }
    }
    size_t CountWhoIsLeft() {
        DestroyAll<WeaponInfo>();
        for (int i = 0; i < 2; ++i) { // who is called by the last of them comes later
            DestroyAll<EnemyTag>();
            // 15 seconds in each of the two rounds, for effects and delayed arrivals to run out.
            Frames(450, 1 / 30.f);
        }
        // Disabled entities count too, or leftovers that are merely switched off would go
        // unnoticed.
        return World().CountOf<IncludeDisabled>();
    }

    Entity hero = AddHero();
    // A fixed seed, like the one given to GlobalRandom in the test, so that a failing fight can be
    // repeated.
    Random random{7};
    std::vector<std::string> weapons, enemies;
};

} // namespace

TEST_F(DisorderTest, NothingRemainsOfAFight) {
    for (const auto& [id, record] : Get<WeaponBlueprint>()) weapons.push_back(id);
    for (const auto& [id, record] : Get<EnemyBlueprint>()) enemies.push_back(id);
    GlobalRandom::Seed(7);
    AddEnemy("CoatMoth", 1, {1, 0, 0}); // it gives him dusty eyes for good
    auto abilities = [&] { return World().Get<AbilityContainerElement>(hero).size(); };
    // The lasting ability has to be there before the first count. If it came only during the
    // fight, the second count could differ without anything having been left behind.
    ASSERT_TRUE(Comes([&, own = abilities()] { return abilities() > own; }, 20));
    const size_t before = CountWhoIsLeft();
    Fight();
    EXPECT_EQ(CountWhoIsLeft(), before);
}

} // namespace Game
