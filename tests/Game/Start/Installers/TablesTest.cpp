// The game's tables load and are consistent, and the table check finds mistakes.

#include "Engine/Base/Log.h"
#include "Game/Data/Blueprints/Backpack.h"
#include "Game/Data/Blueprints/Blueprints.h"
#include "Game/Data/Blueprints/MiscParam.h"
#include "Game/Data/Blueprints/Modes.h"
#include "Game/Data/Blueprints/Places.h"
#include "Game/Data/Blueprints/Quests.h"
#include "Game/Data/Blueprints/Town.h"
#include "Game/Data/Blueprints/Units.h"
#include "Game/Start/Installers/GameProjectInstaller.h"
#include "Game/Start/Installers/TableCheck.h"
#include "Kit/DataManager/Blueprints.h"

#include <gtest/gtest.h>

namespace Game {
namespace {

// All tests here share one container that is filled on first use. Get hands out its tables as
// const, so one test cannot change what the next one reads.
struct Tables : testing::Test {
    static Container& All() {
        static Container container;
        // A static initialiser runs only once, on the first call. Mistakes in reading the files
        // are therefore reported in whichever test asks for a table first.
        static bool once = [] {
            InstallGame(container); // registers the converters of all modules
            for (auto& reader : container.ResolveAll<IGenericBlueprintReader>()) {
                // A table without a file is reported and then read as empty text, so the loop goes
                // on and the other tables are still checked.
                auto text = ReadBuiltInBlueprint(reader->Table);
                EXPECT_TRUE(text) << reader->Table << " has no file";
                for (const std::string& mistake : reader->DeserializeFromCsv(text.value_or("")))
                    ADD_FAILURE() << mistake;
            }
            return true;
        }();
        (void)once;
        return container;
    }
    // Going through All ensures that the tables are filled before one is handed out, whichever
    // test runs first or alone.
    template<class Reader> static const Reader& Get() { return All().Resolve<Reader>(); }
};

TEST_F(Tables, LoadAndFitTogether) {
    TableTexts texts = ReadTableTexts(All());
    // A lower bound lets new tables be added freely, but fails if many go missing, when the check
    // below would have little left to find.
    EXPECT_GE(texts.size(), 67u);
    for (const std::string& mistake : CheckTables(texts)) ADD_FAILURE() << mistake;
}

// Each row plants one mistake in otherwise good tables and expects the checker to name it. This
// guards the checker itself: a rule that silently stopped working would still let the test above
// pass.
TEST_F(Tables, CheckerNamesTheFault) {
    const TableTexts good = ReadTableTexts(All());
    struct {
        // In the table, the first occurrence of from becomes to, and told must be part of the
        // message. The first row turns the wolf's "WolfBite" into "WolfKiss" and expects a
        // complaint about the column AbilityName of "Enemy".
        const char *table, *from, *to, *told;
    } faults[] = {
        {"Enemy", "WolfBite", "WolfKiss", "column AbilityName: \"WolfKiss\" is not in the table \"Ability\""},
        {"Enemy", "CommonDeathAbility", "WolfBite", "Slime cannot die at level 1"},
        {"Weapon", "W_Sword,item_w_sword", "W_Sword,item_w_spoon", "row 2, column Name: \"item_w_spoon\""},
        {"Ability", "InstantEffect+_", "InstantRegret+_", "InstantRegret"},
        {"Ability", "CancelOnTargetableEmpty", "CancelOnEmpty",
         "row 2, column AbilityTimeline: [0].components[0]: there is no member \"CancelOnEmpty\""},
        {"Ability", "[\"\"boom\"\"]", "[\"\"blush\"\"]", "this level has no effect \"blush\""},
        {"ItemLevelToAttribute", "\n,3,", "\n,4,", "column Level: 4 stands where 3 is next"},
        {"LootPoolTables", "W_Bomb,Item", "W_Bob,Item",
         "column ElementId: \"W_Bob\" is not in the table \"Weapon Equipment\""},
        {"MiscParam", "RevivePackageId,revive", "RevivePackageId,relive", "column RevivePackageId: \"relive\""},
        {"ItemStarUpgrade", "gold,150,Currency", "W_Sword,1,Item", "\"Item\" may take the same items"},
        {"Resource", "gem,gem,GameIcons[gem]", "gem,gem,", "row 3, column Icon: \"gem\" has none"},
        {"MainQuest", "Slime,5,kill_enemy", "Slime,5,destroy_lock",
         "row 2, column RequirementType: nobody tells the deed \"destroy_lock\""},
        {"DungeonRoom", "Center:Spawner_Dungeon_Boss", "Center:Nobody", "column PoiLinked: \"Nobody\""},
        {"DungeonRoom", "Center:Spawner_Dungeon_Boss", "Centre:Spawner_Dungeon_Boss", "scene has no \"Centre\""},
        {"DungeonRoom", ",Trunk,DungeonRoom", ",Trunc,DungeonRoom", "no scene has the room \"Trunc\""},
        {"DungeonRoom", "Roots_Up,Trunk_Down,Trunk", "Roots_Top,Trunk_Down,Trunk", "scene has no \"Roots_Top\""},
        {"DungeonRoom", "Roots_Up,Trunk_Down,Trunk", "Roots_Up,Trunk_Low,Trunk", "no arrival point \"Trunk_Low\""},
        {"DungeonRoom", "Trunk_Down,Roots_Up,Roots", "Trunk_Down,Crown_Down,Crown", "from \"Trunk\" back to here"},
        {"DungeonRoom", "Path,Line,Roots_In", "Path,Line,Roots_Inn",
         "FirstPortal: the room's scene has no \"Roots_Inn"},
        {"Dungeon", "HollowOak_Path", "HollowOak_Pat", "column GateId: \"HollowOak_Pat\""},
        {"POISpawner", "Spawner_Wood_HollowOak", "Spawner_Wood_HollowOk", "\"Spawner_Wood_HollowOak\" of the scene"},
        {"ZoneBP", "Map/Zone_1_3", "", "row 4, column MapImageAddressable: the zone has none"},
        {"Dungeon", "DungeonHolder", "DungeonFolder", "there is no scene \"DungeonFolder\""},
    };
    for (auto& fault : faults) {
        // Every fault starts from a fresh copy, so mistakes do not add up from row to row.
        TableTexts texts = good;
        // An unknown table name gives an empty text here, and the ASSERT below then stops the
        // test.
        std::string& text = texts[fault.table];
        // Only the first match is changed. That is why some entries include their neighbouring
        // columns: "Trunk_Down" alone could hit a different row or column.
        size_t at = text.find(fault.from);
        // When somebody edits a table, the text to be spoiled may vanish. The test then says which
        // one, instead of checking a table without a fault.
        ASSERT_NE(at, text.npos) << fault.from;
        // The new text may be longer or shorter, or empty, as for the zone's missing map image.
        text.replace(at, strlen(fault.from), fault.to);
        // The whole set is checked again, not just the changed table, because many rules compare
        // one table with another.
        std::vector<std::string> mistakes = CheckTables(texts);
        // One fault may cause several complaints, so it is enough that one of them fits. That one
        // must both begin with the name of the changed table and contain the expected words.
        EXPECT_TRUE(std::ranges::any_of(mistakes,
                                        [&](const std::string& told) {
                                            return told.find(Format("Table \"{0}\"", fault.table)) == 0 &&
                                                   told.find(fault.told) != told.npos;
                                        }))
            << fault.told << "\nfound " << mistakes.size() << ": " << (mistakes.empty() ? "" : mistakes[0]);
    }
}

// Rows nested below other rows must end up with the right parent. Each part follows one such chain
// down to a value that is known from the table.
TEST_F(Tables, SubRecordsFollowTheirRows) {
    const RegionRecord& meadow = Get<RegionBlueprint>().GetDataById("1");
    EXPECT_EQ(meadow.ZoneRecords.size(), 10u);
    // The first zone costs nothing and the third costs gold, so cost rows that slipped to a
    // neighbouring zone would show up here.
    EXPECT_TRUE(meadow.ZoneRecords.at("1").CostRecords.empty());
    EXPECT_EQ(meadow.ZoneRecords.at("3").CostRecords.at(0).CostAssetId, "gold");

    const LayoutRecord& oak = Get<DungeonRoomBlueprint>().GetDataById("HollowOak_Rooms").Layouts.at("HollowOak_Path");
    // The number of rooms is asserted first, since the next lines reach for the second and third
    // by index.
    ASSERT_EQ(oak.DungeonRooms.size(), 3u);
    EXPECT_EQ(oak.DungeonRooms[1].Portraits.at(1).RoomLink, "Crown");
    EXPECT_TRUE(oak.DungeonRooms[2].HasBoss);

    const SideQuestRecord& miner = Get<SideQuestBlueprint>().GetDataById("side_lost_miner");
    EXPECT_EQ(miner.TaskRecords[0].TaskSates.at(QuestStatus::Completed).QuestContext.at(0).QuestContextType,
              "RemoveNPC");
    // The same quest is now read through Tasks and RequirementRecords, which give pointers, so
    // this second way in must lead to the same rows.
    EXPECT_EQ(miner.Tasks().at(0)->RequirementRecords().at(0)->RequirementType, "save_worker");
}

TEST_F(Tables, HeroesEnemiesAndTheirLevels) {
    auto& heroes = Get<CharacterBlueprint>();
    // Past the last hero comes the first, and before the first comes the last. An unknown id also
    // leads to the first.
    EXPECT_EQ(heroes.GetNextHeroId("Oni"), "Arthur") << "they stand in a ring";
    EXPECT_EQ(heroes.GetPreviousHeroId("Arthur"), "Oni");
    EXPECT_EQ(heroes.GetNextHeroId("Nobody"), "Arthur");
    const CharacterRecord& arthur = heroes.GetDataById("Arthur");
    // Levels count from 1, and Arthur has no record for level 2, so both neighbours of his only
    // tested level give null.
    EXPECT_EQ(arthur.GetLevelRecordOrNull(0), nullptr);
    EXPECT_EQ(arthur.GetLevelRecordOrNull(2), nullptr);
    StatDictionary stats = arthur.GetLevelRecordOrNull(1)->GetStatDictionary();
    EXPECT_EQ(stats.at("Health"), stats.at("MaxHealth")) << "at first he is unhurt";
    // He has ascended not once at level 9 and three times at level 40.
    EXPECT_EQ(arthur.AscendedCount(9), 0);
    EXPECT_EQ(arthur.AscendedCount(40), 3);

    auto& levels = Get<CharacterLevelModifierBlueprint>();
    EXPECT_EQ(levels.GetNextHeroShardRequire("hero", 1), 30);
    EXPECT_EQ(levels.GetNextHeroShardRequire("hero", 31), 0);
    // Level 1000 lies beyond the table and gets its last record. Comparing addresses shows that it
    // is that very record and not a copy.
    EXPECT_EQ(&levels.GetDataById("hero").GetLevelModRecord(1000), &levels.GetDataById("hero").LevelModRecords.back());

    StatDictionary wolf = Get<EnemyBlueprint>().GetDataById("Wolf").Levels[0].GetStatDictionary();
    EXPECT_TRUE(wolf.contains("LastDamageTaken"));
    EXPECT_FALSE(wolf.contains("OutRangeThreshold"));
    EXPECT_LT(Get<EnemyLevelPowerBlueprint>().GetBonusMultiplier(-8), 1);
    // A number as large as 5000 gives a multiplier of 0.
    EXPECT_EQ(Get<EnemyLevelPowerBlueprint>().GetBonusMultiplier(5000), 0);
}

TEST_F(Tables, BackpackTownAndModes) {
    auto& params = Get<MiscParam>();
    // The final backpack must fill its whole rectangle, so the number of its cells equals width
    // times height.
    EXPECT_EQ(params.FinalBackPackSize.size(),
              static_cast<size_t>(params.BackpackMaximumSize.x * params.BackpackMaximumSize.y));
    // Cells that are not there at the start have to be bought. With 30 cells in the end and 12 at
    // the start, the upgrade table would need a row with the key "18".
    size_t toBuy = params.FinalBackPackSize.size() - params.StarterBackPackSize.size();
    EXPECT_TRUE(Get<UpgradeBackpackBlueprint>().ContainsKey(std::to_string(toBuy))) << "every cell can be bought";

    const SynergyRecord& steel = Get<SynergyBlueprint>().GetDataById("Steel");
    // With no items the next level is 1. Ten items are enough for the highest, so level 3 is
    // returned instead of a level beyond it.
    EXPECT_EQ(steel.GetNextOrMaxLevel(0).Level, 1);
    EXPECT_EQ(steel.GetNextOrMaxLevel(10).Level, 3);

    // Beginning with the largest number lets any first row pass. After that each threshold must be
    // strictly lower: 50, 30, 10 is fine, but in 10, 30, 50 the first row would hide the other
    // two.
    int least = INT32_MAX; // the first row that a collection reaches is the one in force
    for (const auto& [id, row] : Get<HomeCollectionBlueprint>()) {
        EXPECT_LT(row.OwnerItem, least);
        least = row.OwnerItem;
    }

    EXPECT_EQ(Get<BuildingBlueprint>().GetBuildingIdByType(ResourceBuildingType::Bastion), "Town_Center");
    EXPECT_TRUE(Get<TownBlueprint>().IsThisBuildingSlotRestricted("1", "Town_Center", 3));
    EXPECT_FALSE(Get<TownBlueprint>().IsThisBuildingSlotRestricted("1", "Town_Center", 0));

    AbilityDefenderRecord offered;
    // The higher rarity is deliberately written first. The answers must follow the rank of the
    // rarities, from Rare to Legendary and then None at the end.
    offered.LevelByRarity = {{Rarity::Legendary, {}}, {Rarity::Rare, {}}};
    EXPECT_EQ(offered.GetFirstRarity(), Rarity::Rare);
    EXPECT_EQ(offered.GetNextRarity(Rarity::Rare), Rarity::Legendary);
    EXPECT_EQ(offered.GetNextRarity(Rarity::Legendary), Rarity::None);
    ASSERT_TRUE(Get<ModeThemeBlueprint>().TryGetThemeId("tower_FLOOR_1"));
}

} // namespace
} // namespace Game
