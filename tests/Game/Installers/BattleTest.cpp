// Heroes and enemies as the tables have them, in a fight: every weapon works, everybody can win and everybody can die.

#include "Game/Blueprints/Items.h"
#include "Game/Blueprints/Units.h"
#include "Game/Installers/GameProjectInstaller.h"
#include "Kit/DataManager/Blueprints.h"
#include "Support/Battles.h"

namespace Game {
namespace {

// Loads the built-in tables and makes units of their first levels: AddHero and AddEnemy both end
// in Add, and Fight then steps the world until one side is gone.
struct TableBattle : BattlesTest {
    CharacterBlueprint heroes;
    WeaponBlueprint weapons;
    EnemyBlueprint enemies;

    TableBattle() {
        // The fixture is constructed anew for each test, but this container is shared, so the
        // binding is asked for first and the game is installed only once.
        static Container game;
        if (!game.HasBinding<SystemList>()) InstallGame(game); // the abilities use the words of all modules
        for (IGenericBlueprintReader* table :
             std::initializer_list<IGenericBlueprintReader*>{&heroes, &weapons, &enemies, &abilities})
            EXPECT_TRUE(table->DeserializeFromCsv(ReadBuiltInBlueprint(table->Table).value_or("")).empty())
                << table->Table;
    }
    // A template, since levels of heroes and enemies are different types; all it needs of them is
    // their list of Abilities.
    template<class Level> Entity Add(int team, Vector3 place, const Level& level, const StatDictionary& stats) {
        Entity unit = AddUnit(team, place);
        for (auto& [stat, value] : stats) world->Edit<StatHashMap>(unit).Add(stat, value);
        auto& requests = world->Ensure<RequestAddOrUpgradeAbility>(unit);
        for (const auto& ability : level.Abilities) requests.emplace_back(ability.AbilityName, ability.AbilityLevel);
        return unit;
    }
    // The weapon fights from the hero's hands here.
    Entity AddHero(const std::string& id, const std::string& weaponId) {
        const CharacterLevelRecord& level = heroes.GetDataById(id).Levels[0];
        const WeaponRecord& weapon = weapons.GetDataById(weaponId);
        StatDictionary stats = level.GetStatDictionary();
        // The damage of a weapon is a factor, not a sum: a hero with 10 and a weapon with 1.5
        // strike with 15. This has to happen before Add, which hands the stats to the unit.
        stats["Damage"] = stats["Damage"] * weapon.Damage;
        // The hero stands at the origin in team 1, so the place of an enemy, in team 2, is also
        // its way from him.
        Entity hero = Add(1, {}, level, stats);
        for (const WeaponAbilityRecord& ability : weapon.WeaponAbilities)
            world->Ensure<RequestAddOrUpgradeAbility>(hero).emplace_back(ability.WeaponAbilityName,
                                                                         ability.WeaponAbilityLevel);
        return hero;
    }
    Entity AddEnemy(const std::string& id, Vector3 place) {
        const EnemyLevelRecord& level = enemies.GetDataById(id).Levels[0];
        return Add(2, place, level, level.GetStatDictionary());
    }
    float Health(Entity unit) const { return Stat(unit, "Health"); }
    // Until one side is gone; gives the seconds.
    float Fight(Entity hero, const std::vector<Entity>& others, float most) {
        float time = 0;
        auto alive = [&](Entity unit) { return world->Exists(unit); };
        // Running out of time ends a fight just as a death does, so callers must look at who still
        // exists. At 0.05 a step, 60 seconds are about 1200 updates.
        while (time < most && alive(hero) && std::ranges::any_of(others, alive)) {
            world->Update(0.05f);
            time += 0.05f;
        }
        return time;
    }
};

TEST_F(TableBattle, EveryWeaponBeatsAWolf) {
    for (const auto& [id, weapon] : weapons) {
        Begin();
        Entity hero = AddHero("Arthur", id), wolf = AddEnemy("Wolf", {1.5f, 0, 0});
        float time = Fight(hero, {wolf}, 60);
        // The message is only put together when the check fails, that is while the wolf still
        // exists and has a health to read.
        EXPECT_FALSE(world->Exists(wolf)) << id << " leaves it " << Health(wolf);
        EXPECT_GT(Health(hero), 60) << id;
        EXPECT_LT(Health(hero), 120) << id << ": the wolf bites";
        EXPECT_GT(time, 1.5f) << id;
    }
}

TEST_F(TableBattle, EveryEnemyHurts) {
    for (const auto& [id, enemy] : enemies) {
        // Without damage it could never bring the hero down, and the check below would fail.
        if (enemy.Levels[0].Damage == 0) continue; // made of straw
        Begin();
        Entity hero = AddHero("Arthur", "W_Sword");
        std::vector<Entity> pack;
        // A ring with a radius of 1.4 around the hero: twelve steps of 0.52 are 6.24, just short
        // of a full turn of 6.28, so no two stand in the same place.
        for (int i = 0; i < 12; ++i)
            pack.push_back(AddEnemy(id, {std::cos(i * 0.52f) * 1.4f, 0, std::sin(i * 0.52f) * 1.4f}));
        Fight(hero, pack, 60);
        EXPECT_FALSE(world->Exists(hero)) << "twelve of " << id << " are too many";
    }
}

// Roots hold weapons for a moment only, and what grows back is less than what is cut.
TEST_F(TableBattle, TheKingFallsToWhoeverLastsLongEnough) {
    for (const auto& [id, weapon] : weapons) {
        Begin();
        Entity hero = AddHero("Arthur", id), king = AddEnemy("BrambleKing", {2, 0, 0});
        // With so much health the hero outlasts the king, and the fight only shows whether the
        // weapon cuts faster than he regrows. The maximum is raised first, so health never stands
        // above it.
        world->Edit<StatHashMap>(hero).SetStatValue("MaxHealth", 100000);
        world->Edit<StatHashMap>(hero).SetStatValue("Health", 100000);
        float time = Fight(hero, {king}, 600);
        EXPECT_FALSE(world->Exists(king)) << id << " leaves him " << Health(king);
        EXPECT_GT(time, 30) << id;
    }
}

TEST_F(TableBattle, NothingIsLeftAfterwards) {
    Entity hero = AddHero("Luna", "W_Bow"), slime = AddEnemy("Slime", {1.5f, 0, 0});
    Fight(hero, {slime}, 30);
    // Ten seconds let the remains of the fight go before the count is taken. A minute follows, in
    // which at most twelve more may exist at the end: a weapon leaving one thing behind every four
    // seconds would add 15 and fail.
    for (int i = 0; i < 200; ++i) world->Update(0.05f);
    size_t before = world->Count();
    for (int i = 0; i < 1200; ++i) world->Update(0.05f);
    EXPECT_LE(world->Count(), before + 12) << "weapons that find nobody pile up nothing";
}

} // namespace
} // namespace Game
