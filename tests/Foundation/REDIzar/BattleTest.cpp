// Integration test of the ability system: two teams find targets, shoot, slow,
// heal and die, with the same result every time.

#include "Engine/Base/Log.h"
#include "Engine/Data/Files.h"
#include "Engine/Entities/Workers.h"
#include "Foundation/REDIzar/LogicEffectSystems/Effects.h"
#include "Support/Battles.h"

using namespace Foundation;

namespace {

struct Battle : BattlesTest {
    Battle() { ReadAbilities(ReadFile("tests/Foundation/REDIzar/Abilities.csv")); }

    Entity AddUnit(int team, Vector3 place, std::initializer_list<Name> known) {
        // Units have Death from the start, besides the abilities under test. The speed of 4 is the
        // value to which the aura test must return.
        Entity unit = BattlesTest::AddUnit(team, place, {"Death"}, {{"Armor", 5}, {"MovementSpeed", 4}});
        for (Name ability : known) world->Ensure<RequestAddOrUpgradeAbility>(unit).emplace_back(ability, 1);
        return unit;
    }
    size_t Left(int team) {
        size_t left = 0;
        // The comparison adds 1 or 0. The filter keeps to entities with both stats and abilities,
        // so other things that carry a team id are not counted as units.
        world->ForEach<With<StatHashMap, AbilityContainerElement>>(
            [&](const TeamOwnerId& own) { left += own.Value == team; });
        return left;
    }
    // All stats and positions, for an exact comparison.
    std::string Describe() {
        std::string text;
        world->ForEach([&](Entity who, const TeamOwnerId& team, const StatHashMap& stats, const LocalTransform& place) {
            text += Format("{0}:{1} {2} {3} {4}\n", who.Index, team.Value, stats.Current("Health"), place.Position.x,
                           place.Position.z);
        });
        return text;
    }
};

TEST_F(Battle, AShotFliesHitsAndCanKill) {
    // The friendly unit is about 2.8 away and the nearest enemy 6, so a search that ignored teams
    // would hit the friend first.
    Entity archer = AddUnit(1, {}, {"Shot"}), near = AddUnit(2, {6, 0, 0}, {}), far = AddUnit(2, {9, 0, 0}, {}),
           friendly = AddUnit(1, {2, 0, 2}, {});
    Frames(30);
    EXPECT_LT(Stat(near, "Health"), 100) << "the nearest enemy is hit";
    EXPECT_EQ(Stat(far, "Health"), 100);
    EXPECT_EQ(Stat(friendly, "Health"), 100);
    Frames(400);
    EXPECT_FALSE(world->Exists(near)) << "and dies of it";
    EXPECT_TRUE(world->Exists(archer));
    // No entities of the battle are left over.
    Frames(1200);
    EXPECT_EQ(Left(2), 0u);
    // An upper limit is enough here: projectiles or effects that piled up over more than 1600
    // frames would exceed it.
    EXPECT_LT(world->Count(), 60u);
}

TEST_F(Battle, AnAuraActsOnEntryAndOnExit) {
    Entity priest = AddUnit(1, {}, {"SlowAura"}), enemy = AddUnit(2, {20, 0, 0}, {});
    Frames(20);
    EXPECT_EQ(Stat(enemy, "MovementSpeed"), 4);
    world->Edit<LocalTransform>(enemy).Position = {3, 0, 0};
    Frames(10);
    EXPECT_EQ(Stat(enemy, "MovementSpeed"), 2);
    // The aura has already taken the speed from 4 to 2. If it acted again on a unit that stays
    // inside, the value would change during these frames.
    Frames(20);
    EXPECT_EQ(Stat(enemy, "MovementSpeed"), 2) << "once, however long it stays";
    world->Edit<LocalTransform>(enemy).Position = {20, 0, 0};
    Frames(10);
    EXPECT_EQ(Stat(enemy, "MovementSpeed"), 4);
    (void)priest;
}

TEST_F(Battle, PoisonHealAndStun) {
    Entity witch = AddUnit(1, {}, {"Poison"}), healer = AddUnit(2, {5, 0, 0}, {"Heal"});
    Frames(60);
    float poisoned = Stat(healer, "Health");
    EXPECT_LT(poisoned, 100);
    // Without the witch no new poison is cast, so the healing can win.
    world->Destroy(witch);
    Frames(200);
    EXPECT_GT(Stat(healer, "Health"), poisoned);
    EXPECT_LE(Stat(healer, "Health"), 100);

    Entity archer = AddUnit(1, {0, 0, 5}, {"Shot"}), guard = AddUnit(2, {0, 0, 8}, {"Stun"});
    Frames(20);
    // The archer may have hit before the stun took hold, so the health is compared with this value
    // and not with 100.
    float before = Stat(guard, "Health");
    Frames(60);
    EXPECT_EQ(Stat(guard, "Health"), before) << "whoever is stunned does not shoot";
    (void)archer;
}

TEST_F(Battle, RunsTheSameOnOneThreadAndOnEight) {
    auto fight = [&](unsigned threads) {
        Workers::Shared().SetThreads(threads);
        Begin();
        for (int i = 0; i < 20; ++i) {
            // Five columns and four rows, 1.5 apart: i = 7 stands at x 3, z 1.5, and its opponent
            // 8 further along x.
            AddUnit(1, {float(i % 5) * 1.5f, 0, float(i / 5) * 1.5f}, {"Shot", "Poison"});
            AddUnit(2, {8 + float(i % 5) * 1.5f, 0, float(i / 5) * 1.5f}, {"Shot", "Heal"});
        }
        std::string course;
        for (int i = 0; i < 12; ++i) {
            Frames(50);
            // A snapshot every 50 frames also shows runs that differ on the way but end alike.
            course += Describe() + "\n";
        }
        return course;
    };
    std::string one = fight(1), again = fight(1), eight = fight(8);
    EXPECT_EQ(one, again);
    EXPECT_EQ(one, eight);
    // Fewer than the 40 units at the start means that some have died. Without a real fight, equal
    // texts would prove little.
    EXPECT_LT(Left(1) + Left(2), 40u);
}

} // namespace
