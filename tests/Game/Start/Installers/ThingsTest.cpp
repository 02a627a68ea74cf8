// Every item in a fight. Prints what each weapon does to one enemy, to five and to an elite, and what every other item
// changes; an item without an effect fails. `--gtest_filter=ThingsTest.*` shows the tables.

#include "Engine/UI/Canvas.h"
#include "Foundation/EntityCore/GlobalRandom.h"
#include "Foundation/REDIzar/StatSystems/Modifiers.h"
#include "Game/Data/Blueprints/Items.h"
#include "Game/Rules/Services/AssetService.h"
#include "Game/Rules/UserData/BackpackShapes.h"
#include "Game/Rules/UserData/InventoryManager.h"
#include "Game/Rules/UserData/ItemService.h"
#include "Game/Rules/UserData/UserDataManager.h"
#include "Game/Screens/InventoryModule/InventorySignals.h"
#include "Game/World/CharacterController/CharacterController.h"
#include "Game/World/CommonSystems/Components.h"
#include "Support/Worlds.h"

#include <cstdio>

namespace Game {
namespace {

// Runs simulated fights and measures what an item changes in them. The shared base places a hero
// and rings of enemies, and the weapon trial arms him with one weapon at a time and compares enemy
// health before and after. The other trial puts an item into the backpack beside a sword and
// fights twice, before and after the signal that triggers backpack abilities, so that the
// difference between the two scores belongs to those abilities. The random generator is seeded
// before each measurement, and enemies, weapons and items are cleared away between measurements
// because one world serves a whole test.
constexpr float Tick = 1 / 30.f; // short frames, since projectiles are fast

struct ThingsTest : WorldsTest {
    ThingsTest() : hero(AddHero()) { Frames(20); }

    // Enemies around the hero, without an enemy type, so that no weapon has an advantage.
    std::vector<Entity> Surround(const std::string& enemy, int count, float health = 0) {
        std::vector<Entity> pack;
        const Vector3 middle = World().Get<LocalTransform>(hero).Position; // some push him
        for (int i = 0; i < count; ++i) {
            // Steps of 2.4 radians, about 137 degrees, spread the enemies around him without two
            // sharing a direction. The distance grows with the index: five of them stand at 2,
            // 2.6, 3.2, 3.8 and 4.4 from the middle.
            const float angle = 2.4f * static_cast<float>(i), far = 2 + 0.6f * static_cast<float>(i);
            Entity one = AddEnemy(enemy, 1, middle + Vector3{std::cos(angle), 0, std::sin(angle)} * far);
            World().Switch<UntargetableTag>(one, false);
            World().Switch<EnemyAggroComponent>(one, true);
            World().Edit<EnemyTag>(one).Type = "None";
            for (Name stat : {StatName::MaxHealth, StatName::Health}) {
                // A health of 0 keeps what AddEnemy gave them, as the fights to the death need.
                // Hurt passes 100000 instead, so that the enemies outlast the measurement.
                if (health > 0) World().Edit<StatHashMap>(one).SetStatValue(stat, health);
            }
            pack.push_back(one);
        }
        return pack;
    }
    // Raises the maximum together with the current value, so that he survives long trials and his
    // death doesn't cut a measurement short.
    void Refresh(float health) {
        World().Edit<StatHashMap>(hero).SetStatValue(StatName::MaxHealth, health);
        World().Edit<StatHashMap>(hero).SetStatValue(StatName::Health, health);
    }
    // Clear and Fight also ask for packs in which some enemies have died during the last frame, so
    // Stat has to cope with entities that are gone.
    float HealthOf(const std::vector<Entity>& pack) const {
        float sum = 0;
        for (Entity one : pack) sum += Stat(one, StatName::Health);
        return sum;
    }

    Entity hero;
};

struct WeaponTrial : ThingsTest {
    void Arm(const std::string& weapon) {
        // The weapon of the previous trial is still in the world. Without this the weapons would
        // add up, and later ones would be credited with the damage of earlier ones.
        World().ForEach<With<WeaponInfo>>([&](Entity old) { World().Destroy(old); });
        auto item = Get<AssetService>().GetItemModel(weapon, Rarity::Common, 1, 1);
        // The stats have to be on the item before the factory makes an entity from it.
        Get<ItemService>().GenerateStat(*item, false);
        Get<IWeaponFactory>().CreateEntity(World(), item, hero);
    }
    // Damage per second to all of them.
    float Hurt(const std::string& weapon, const std::string& enemy, int count) {
        GlobalRandom::Seed(7);
        Arm(weapon);
        Refresh(1e5f);
        const std::vector<Entity> pack = Surround(enemy, count, 1e5f);
        // Two seconds of approach, which aren't measured; otherwise weapons with a short reach
        // would lose time that says nothing about their strength.
        Frames(60, Tick); // until they are there
        const float before = HealthOf(pack), seconds = 20;
        Frames(static_cast<int>(seconds / Tick), Tick);
        // The sum over the pack, so hitting several at once counts several times. Five wolves that
        // fall from 500000 to 499000 together give 1000 / 20 = 50 per second.
        const float taken = before - HealthOf(pack);
        for (Entity one : pack) World().Destroy(one);
        Frames(3);
        return taken / seconds;
    }
    // Seconds until five wolves are dead: the median of three fights, because a single one depends on chance.
    float Clear(const std::string& weapon) {
        std::array<float, 3> times;
        // The seeds are 7, 8 and 9. Times of 12, 15 and 40 seconds give 15 after sorting, so one
        // unlucky fight doesn't decide.
        for (uint32_t seed = 7; float& time : times) time = Clear(weapon, seed++);
        std::ranges::sort(times);
        return times[1];
    }
    float Clear(const std::string& weapon, uint32_t seed) {
        GlobalRandom::Seed(seed);
        Arm(weapon);
        Refresh(1e5f);
        const std::vector<Entity> pack = Surround("Wolf", 5);
        float time = 0;
        // Gives up after 90 seconds, which is well above the 60 the test allows, so a weapon that
        // can't finish them fails instead of hanging. Unlike in Hurt, the enemies' approach is
        // part of the time.
        for (; time < 90 && HealthOf(pack) > 0; time += Tick) Frames(1, Tick);
        for (Entity one : pack) {
            // Those he killed may be gone already; what is left after a timeout must not join the
            // next fight.
            if (World().Exists(one)) World().Destroy(one);
        }
        Frames(3);
        return time;
    }
};

} // namespace

TEST_F(WeaponTrial, EveryWeaponDoesItsWork) {
    std::printf("%-12s cells    one  a cell   five  elite  five wolves fall after\n", "weapon");
    for (const auto& [id, record] : Get<WeaponBlueprint>()) {
        // Counts the cells marked 1 in the shape, the space the weapon takes up in the backpack.
        const auto cells = static_cast<float>(std::ranges::count(record.Shape, 1));
        const float one = Hurt(id, "Wolf", 1), five = Hurt(id, "Wolf", 5), elite = Hurt(id, "SergeantAnvil", 1);
        const float wolves = Clear(id);
        std::printf("%-12s %5.0f %6.1f %7.1f %6.1f %6.1f %8.0f s\n", id.c_str(), cells, one, one / cells, five, elite,
                    wolves);
        // Written out at once, so that the rows stand in order beside the failure messages and
        // survive a crash in a later weapon.
        std::fflush(stdout);
        // Large weapons have to earn their space: one with four cells needs more than 6 damage per
        // second against a single wolf. Against five it may lose at most a fifth of that, and
        // against the elite it must keep more than a quarter.
        EXPECT_GT(one / cells, 1.5f) << id;
        EXPECT_GT(five, one * 0.8f) << id;
        EXPECT_GT(elite, one * 0.25f) << id;
        EXPECT_LT(wolves, 60) << id;
    }
}

// ---- Items other than weapons

namespace {

struct Score { // of a fight, as averages and sums
    // Reading a missing name creates it with 0, so a measure that didn't occur in a fight compares
    // as 0. A misspelled name in the cases gives 0 on both sides and therefore fails.
    std::map<std::string, float> Value;
};

struct WearTrial : ThingsTest {
    WearTrial() {
        World().Create(MoveInputComponent{}, PlayerTag{});
        Object& canvas = Object::Create("Canvas");
        canvas.Add<Canvas>();
        stick = &Object::Create("stick", &canvas).Add<Joystick>();
        World().FindSystem<GetInputSystem>()->SetJoystick(*stick);
        auto& user = Get<UserDataManager>();
        user.UnlockAllBackpackSlot();
        // Starts from an empty backpack, so that the sword and the thing under test are alone in
        // it.
        for (auto& [id, placement] : PresetItems(user.GetCurrentPreset())) user.RemoveItemFromBackpack(id);
        // The sword stays for the whole test. Its id becomes "W_Sword_30", by which Fight finds it
        // again, so kind and cell must agree with the name used there.
        Put("W_Sword", 30);
    }
    void Put(const std::string& kind, int cell) {
        auto& user = Get<UserDataManager>();
        // The cell is part of the id, so several things of one kind can lie in the backpack at
        // once, such as E_Button_0 to E_Button_5.
        const std::string id = Format("{0}_{1}", kind, cell);
        const ItemRecord& record = Get<InventoryManager>().GetItemRecord(kind);
        Get<InventoryManager>().AddItemToStorage(id, kind, 1, 1, Rarity::Common, "", true, false);
        // Works out which cells the item itself covers and which ones its bonus reaches, both of
        // which the preset stores. The item goes into the storage first, then into the preset, and
        // is set up last, by its id.
        const ItemOverlay cells = LayOutItem(record, cell, ItemRotation::Up, user.GetBackpack().BackpackMaxSize);
        user.AddItemToPreset(id, {id, kind, ItemRotation::Up, cell, cells.Item, cells.Bonus});
        user.SetUpItemFromBackpack(id);
    }
    void TakeOut(const std::string& kind, int cell) {
        // Builds the same id as Put, so it needs the same kind and cell.
        const std::string id = Format("{0}_{1}", kind, cell);
        Get<UserDataManager>().RemoveItemFromBackpack(id);
        Get<InventoryManager>().RemoveItemFromStorage(id, "");
    }
    // Forty seconds against respawning wolves. The hero walks half of the time, and is low on health now and then.
    Score Fight() {
        // Both fights of a case begin with the same random sequence, which keeps chance from
        // looking like an effect.
        GlobalRandom::Seed(7);
        Score score;
        std::vector<Entity> pack;
        const auto& sword = *Get<InventoryManager>().GetSpecificItem("W_Sword_30");
        float health = 0;
        const int ticks = 40 * 30;
        for (int tick = 0; tick < ticks; ++tick) {
            // Clears out the dead of the previous frame and counts them, before a new pack is
            // called once nobody is left.
            std::erase_if(pack, [&](Entity one) {
                if (World().Exists(one)) return false;
                score.Value["kills"] += 1;
                return true;
            });
            if (pack.empty()) pack = Surround("Wolf", 4);
            // Set again on every tick, which covers newly arrived wolves too. Their bites stay
            // weak enough for him to last, but still give armor, evasion and healing something to
            // work on.
            for (Entity one : pack) World().Edit<StatHashMap>(one).SetStatValue(StatName::Damage, 0.4f);
            if (tick % 300 == 0) {
                // Every ten seconds his health is set to a share of its maximum: 60% at ticks 0
                // and 600, 30% at 300 and 900. So there is room for healing, and effects that need
                // low health get their chance.
                const float share = tick % 600 == 0 ? 0.6f : 0.3f;
                World().Edit<StatHashMap>(hero).SetStatValue(StatName::Health, share * Stat(hero, StatName::MaxHealth));
                // Takes the new value as the starting point, so the forced jump counts neither as
                // healed nor as lost.
                health = Stat(hero, StatName::Health);
            }
            PointerEvent thumb; // in the middle: he stays where he is
            thumb.Position = stick->Transform().ScreenRect().Center();
            // Held for 150 ticks and released for 150, five seconds each, so that effects of
            // moving and of standing both show.
            if (tick % 300 == 0) stick->OnPointerDown(thumb);
            if (tick % 300 == 150) stick->OnPointerUp(thumb);
            const float before = HealthOf(pack);
            Frames(1, Tick);
            // Without a hero there are no stats to read; the loop ends, and the enemies are still
            // cleared away below.
            if (!World().Exists(hero)) {
                ADD_FAILURE() << "he fell";
                break;
            }
            // Limited to 0, so that enemies who regain health don't take away from the damage
            // already counted.
            score.Value["dealt"] += std::max(before - HealthOf(pack), 0.f);
            const float now = Stat(hero, StatName::Health);
            score.Value[now > health ? "healed" : "lost"] += std::abs(now - health);
            health = now;
            World().ForEach([&](const DealDamageTag& blow, const AffectedTargetComponent& target) {
                // Counts the blows that exist after this frame and do damage, leaving out those
                // against the hero.
                if (target.Value != hero && blow.OutputDamage > 0) score.Value["blows"] += 1;
            });
            // Renewed every tick, so that an effect depending on this chance doesn't have to wait
            // for luck within forty seconds.
            World().Edit<StatHashMap>(hero).SetStatValue(StatName::ExplodeEnemyChance, 1);
            for (const char* stat : {"MaxHealth", "Armor", "Evasion", "MovementSpeed", "Luck"})
                score.Value[stat] += Stat(hero, stat) / ticks;
            // The highest value, since a shield comes and goes and an average would hide it. The
            // stats above are averages: a steady speed of 5 adds 5 / 1200 per tick and ends at 5.
            score.Value["Shield"] = std::max(score.Value["Shield"], Stat(hero, "Shield"));
            for (const char* stat : {"Damage", "AttackSpeed", "CriticalStrikeChance", "CriticalStrikeDamage", "Area",
                                     "DoubleDamageChance"})
                score.Value[std::string("weapon ") + stat] += Stat(sword.ItemEntity, stat) / ticks;
            for (Entity one : pack) {
                // An average over ticks and wolves: with four in the pack each reading weighs 1 /
                // 4800.
                score.Value["enemies' speed"] += Stat(one, "MovementSpeed") / static_cast<float>(ticks * pack.size());
            }
            // Adds up seconds per stunned entity, so two that are stunned for one second count as
            // two.
            World().ForEach<With<StunComponent>>([&](Entity) { score.Value["stunned"] += Tick; });
        }
        for (Entity one : pack) {
            if (World().Exists(one)) World().Destroy(one);
        }
        Frames(3);
        return score;
    }

    Joystick* stick;
};

} // namespace

TEST_F(WearTrial, EveryOtherThingIsFelt) {
    // One item and the place where it lies. The name in felt has to be one of the keys that Fight
    // writes.
    struct Case {
        const char* thing;
        int cell;
        const char* felt;            // what its abilities and its place change at least
        std::vector<int> coins = {}; // cells on which something else lies
    } cases[] = {
        {"E_SlashHat", 48, "weapon CriticalStrikeChance"},
        {"E_PotHelmet", 48, "Shield"},
        {"E_StarHood", 48, "weapon CriticalStrikeChance"},
        {"E_ImpactArmor", 12, "Armor", {0}},
        {"E_PatchCoat", 12, "MaxHealth", {22}},
        {"E_FuseVest", 29, "weapon CriticalStrikeDamage"},
        {"E_MagicBoots", 12, "MovementSpeed"},
        {"E_MudBoots", 12, "MovementSpeed"},
        {"E_OddSocks", 12, "MovementSpeed"},
        {"E_OvenGloves", 38, "weapon AttackSpeed"},
        {"E_Mittens", 38, "weapon AttackSpeed"},
        {"E_BlastRing", 38, "blows"},
        {"E_Teapot", 40, "MaxHealth"},
        {"E_Coin", 38, "healed"},
        {"E_HalfMap", 12, "MaxHealth", {0, 1, 2, 3, 4, 5}},
        {"E_Compass", 21, "weapon Damage"},
        {"E_Candle", 21, "weapon Damage"},
        {"E_Colander", 48, "Evasion"},
        {"E_Nest", 12, "MaxHealth", {21}},
        {"E_Hedgehog", 12, "dealt"},
        {"E_Pillow", 12, "Shield"},
        {"E_Apron", 12, "weapon AttackSpeed"},
        {"E_Skates", 12, "Evasion"},
        {"E_Slippers", 12, "healed"},
        {"E_Clogs", 12, "blows"},
        {"E_Thimble", 12, "healed"},
        {"E_Puppet", 12, "stunned"},
        {"E_Handshake", 12, "weapon Damage"},
        {"E_Button", 32, "MaxHealth"},
        {"E_Jam", 12, "healed"},
        {"E_Marble", 12, "weapon AttackSpeed"},
        {"E_Whistle", 12, "weapon AttackSpeed"},
        {"E_Magnet", 12, "weapon Area", {13}},
        {"E_Clock", 12, "enemies' speed"},
        {"E_Dice", 12, "weapon DoubleDamageChance"},
        {"E_Lid", 12, "Shield"},
        {"E_Scale", 12, "enemies' speed"},
        {"E_Nightcap", 12, "dealt"},
    };
    for (const Case& c : cases) {
        Put(c.thing, c.cell);
        // The neighbors are buttons, put down for abilities that depend on what lies around the
        // item.
        for (int cell : c.coins) Put("E_Button", cell);
        Frames(20);
        // The item is already in the backpack here, so its plain stats are in both scores and
        // cancel out.
        Score without = Fight(); // with what it adds by itself
        Get<SignalBus>().Fire<TriggerInventoryAbilitySignal>();
        Frames(20);
        Score with = Fight();
        std::printf("%-14s", c.thing);
        for (auto& [name, value] : with.Value) {
            const float before = without.Value[name];
            // Prints changes above 2% of the earlier value: from 5 it takes more than 0.1. The
            // lower bound of 0.1 makes the limit 0.002 for values at or near 0.
            if (std::abs(value - before) > 0.02f * std::max(std::abs(before), 0.1f))
                std::printf("  %s %.2f → %.2f", name.c_str(), before, value);
        }
        std::printf("\n");
        std::fflush(stdout);
        const float change = with.Value[c.felt] - without.Value[c.felt];
        // Slowing enemies is the wanted effect, so that one measure counts when it falls. The
        // std::string makes this a comparison of the text and not of two pointers.
        EXPECT_GT(c.felt == std::string("enemies' speed") ? -change : change, 0) << c.thing << ": " << c.felt;
        for (int cell : c.coins) TakeOut("E_Button", cell);
        TakeOut(c.thing, c.cell);
        // Fired once more with the item gone, so that the next case doesn't begin with its
        // abilities.
        Get<SignalBus>().Fire<TriggerInventoryAbilitySignal>();
        Frames(330, Tick); // what it gave for a while has ended
    }
}

} // namespace Game
