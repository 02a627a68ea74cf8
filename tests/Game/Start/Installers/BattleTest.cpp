// Heroes and enemies of the game's tables in a fight: every weapon works, everybody can win and can die.

#include "Foundation/REDIzar/CasterSystems/Components.h"
#include "Game/Data/Blueprints/Items.h"
#include "Game/Data/Blueprints/Units.h"
#include "Game/Rules/Services/AssetService.h"
#include "Game/Rules/UserData/BackpackShapes.h"
#include "Game/Rules/UserData/InventoryManager.h"
#include "Game/Rules/UserData/ItemService.h"
#include "Game/Rules/UserData/UserDataManager.h"
#include "Game/Screens/InventoryModule/InventorySignals.h"
#include "Game/World/CommonSystems/Components.h"
#include "Support/Worlds.h"

namespace Game {
namespace {

// Lets a hero fight enemies with the weapons and stats of the real tables, one step at a time. A
// test usually calls Arm for a single weapon and full health, Face to place an enemy that is ready
// to fight, and Fight to run the world until a condition holds or time is up. The hero is made
// once per test and lives through all rounds of its loops, so each round has to clear away its
// enemies or equipment before the next.
struct TableBattle : WorldsTest {
    TableBattle() : hero(AddHero()) {}

    // Gives the hero this weapon only, and full health.
    void Arm(const std::string& weapon, float health = 0) {
        World().ForEach<With<WeaponInfo>>([&](Entity old) { World().Destroy(old); });
        auto item = Get<AssetService>().GetItemModel(weapon, Rarity::Common, 1, 1);
        // The stats are generated before the factory gets the item, so the weapon is created from
        // an item that already has them.
        Get<ItemService>().GenerateStat(*item, false);
        Get<IWeaponFactory>().CreateEntity(World(), item, hero);
        // The maximum is set first because the next line copies it into Health. With 0 the hero
        // keeps his own maximum.
        if (health > 0) World().Edit<StatHashMap>(hero).SetStatValue("MaxHealth", health);
        World().Edit<StatHashMap>(hero).SetStatValue("Health", Stat(hero, "MaxHealth"));
    }
    Entity Face(const std::string& enemy, Vector3 place) {
        Entity unit = AddEnemy(enemy, 1, place);
        World().Switch<UntargetableTag>(unit, false);
        World().Switch<EnemyAggroComponent>(unit, true); // bosses sleep until their fight begins
        World().Remove<ForceCancelQueuedAbility>(unit);
        return unit;
    }
    // Fights until `isOver`, at most `most` seconds. Returns the duration.
    template<class F> float Fight(float most, F&& isOver) {
        float time = 0;
        // The condition is asked before each step, so a fight that is already over returns 0, and
        // one that never ends returns about `most`. 60 seconds are some 1200 frames of 0.05 s.
        for (; time < most && !isOver(); time += 0.05f) Frames(1, 0.05f);
        return time;
    }

    Entity hero;
};

} // namespace

TEST_F(TableBattle, EveryWeaponBeatsAWolf) {
    for (const auto& [id, weapon] : Get<WeaponBlueprint>()) {
        Arm(id);
        Entity wolf = Face("Wolf", {1.5f, 0, 0});
        Fight(60, [&] { return !World().Exists(wolf) || !World().Exists(hero); });
        // Stops the whole test, since the later weapons would have no hero to hold them.
        ASSERT_TRUE(World().Exists(hero)) << id;
        EXPECT_FALSE(World().Exists(wolf)) << id << " leaves it " << Stat(wolf, "Health");
        // A wolf that survived would otherwise join the fight of the next weapon.
        if (World().Exists(wolf)) World().Destroy(wolf);
    }
}

TEST_F(TableBattle, EveryEnemyHurts) {
    for (const auto& [id, enemy] : Get<EnemyBlueprint>()) {
        if (enemy.Levels[0].Damage == 0) continue; // the training dummy
        Arm("W_Sword", 10000);
        std::vector<Entity> pack;
        // Puts three of them on a circle of radius 2 around the origin, at 0, 2.1 and 4.2 radians,
        // which is about a third of a turn apart.
        for (int i = 0; i < 3; ++i) pack.push_back(Face(id, {std::cos(i * 2.1f) * 2, 0, std::sin(i * 2.1f) * 2}));
        // Ends with the first loss of health. Arm has set Health to exactly 10000, so any value
        // below that is a hit.
        Fight(20, [&] { return Stat(hero, "Health") < 10000; });
        EXPECT_LT(Stat(hero, "Health"), 10000) << id;
        for (Entity one : pack) World().Destroy(one);
        Frames(3);
    }
}

// Roots stop weapons only briefly, and the King heals less than he loses.
TEST_F(TableBattle, TheKingFallsToWhoeverLastsLongEnough) {
    Arm("W_Sword", 1000000);
    Entity king = Face("BrambleKing", {2, 0, 0});
    // Only the King's end stops this fight; should the hero fall, it runs on to 600 s and the
    // check below fails.
    const float time = Fight(600, [&] { return !World().Exists(king); });
    EXPECT_FALSE(World().Exists(king)) << Stat(king, "Health") << " are left";
    // He must not fall too quickly either.
    EXPECT_GT(time, 30);
}

// Nobody hits a hero who keeps walking, so the tower's bosses end such a fight themselves.
TEST_F(TableBattle, AGuestShowsOutWhoeverRunsAroundHimForTooLong) {
    Arm("W_Sword");
    const Entity guest = Face("Guest_Wolf", {25, 0, 0});
    // A guest who can't walk stays 25 away from a hero who doesn't move. The hero's end after
    // about 120 s then comes from the time limit and not from an ordinary fight.
    World().Edit<StatHashMap>(guest).SetStatValue("MovementSpeed", 0);
    EXPECT_NEAR(Fight(200, [&] { return Stat(hero, "Health") <= 0; }), 120, 2);
}

TEST_F(TableBattle, NothingIsLeftAfterwards) {
    Arm("W_Bow");
    Entity slime = Face("Slime", {1.5f, 0, 0});
    Fight(30, [&] { return !World().Exists(slime); });
    // Ten seconds for the remains of the fight to go before counting. The following 1200 frames
    // are a minute in which the bow finds no target, and a leak would add up well beyond the 12
    // entities allowed.
    Frames(200, 0.05f);
    const size_t before = World().Count();
    Frames(1200, 0.05f);
    EXPECT_LE(World().Count(), before + 12) << "weapons that find nobody pile up nothing";
}

// Equipment has abilities, and some of them depend on the item's place in the backpack.
TEST_F(TableBattle, ThingsInThePackHelpUntilTheyAreTakenOut) {
    auto& user = Get<UserDataManager>();
    auto& inventory = Get<InventoryManager>();
    auto tell = [&] {
        Get<SignalBus>().Fire<TriggerInventoryAbilitySignal>();
        Frames(20);
    };
    // Counts instead of only looking, so that an ability given twice shows up as 2.
    auto has = [&](const std::string& ability) {
        const auto& held = World().Get<AbilityContainerElement>(hero);
        return std::ranges::count(held, Name(ability), &AbilityContainerElement::AbilityId);
    };
    Frames(20);
    // Taken before anything is in the pack; each item is measured against it and has to bring the
    // speed back to it when it leaves.
    const float speed = Stat(hero, "MovementSpeed");
    for (const auto& [kind, record] : Get<EquipmentBlueprint>()) {
        // Items without a listed ability are skipped, except E_MudBoots, which has to give
        // SureFoot although its record lists none.
        if (record.Abilities.empty() && kind != "E_MudBoots") continue;
        SCOPED_TRACE(kind);
        const std::string ability = record.Abilities.empty() ? "SureFoot" : record.Abilities[0].AbilityName;
        inventory.AddItemToStorage(kind, kind, 1, 1, Rarity::Common, "", true, false);
        // Works out the cells for an item at cell 12, facing up. The item's own cells and its
        // bonus cells are then reported separately to OnItemPlace, after the item has entered the
        // backpack.
        ItemOverlay cells = LayOutItem(record, 12, ItemRotation::Up, user.GetBackpack().BackpackMaxSize);
        user.AddItemToBackpack(kind, ItemRotation::Up, 12, kind);
        user.OnItemPlace(kind, cells.Item, cells.Bonus);
        tell();
        EXPECT_EQ(has(ability), 1);
        tell(); // something else has moved
        EXPECT_EQ(has(ability), 1);
        const bool isQuick = ability == "SureFoot" || ability == "LightFeet";
        // The two quick abilities have to add at least 5 percent; for the others it is enough that
        // the hero gets no slower.
        EXPECT_GE(Stat(hero, "MovementSpeed"), speed * (isQuick ? 1.05f : 1) - 0.01f); // boots are quick anyway
        user.RemoveItemFromBackpack(kind);
        tell();
        EXPECT_EQ(has(ability), 0);
        EXPECT_NEAR(Stat(hero, "MovementSpeed"), speed, 0.01f);
    }
}

} // namespace Game
