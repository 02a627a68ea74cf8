// Saved data survives saving and loading, and migrations from older versions.

#include "Engine/Async/Loop.h"
#include "Engine/Base/Random.h"
#include "Engine/Data/Files.h"
#include "Engine/Data/JsonObjects.h"
#include "Engine/Scene/Assets.h"
#include "Foundation/ToolsCollection/Wallet.h"
#include "Game/Rules/UserData/Migrations.h"
#include "Game/Rules/UserData/Progress.h"
#include "Game/Rules/UserData/UserProfile.h"
#include "Kit/DataManager/DataMigration.h"

#include <filesystem>
#include <gtest/gtest.h>
#include <unistd.h>

namespace Game {
namespace {

// Compares texts, not objects: the profile is written, read back and written again, and both texts
// must match. A field missing from both would slip through, so the searches below also look for
// names and values in the text itself.
TEST(SavedRecords, ReadAsTheyWereWritten) {
    UserProfile profile;
    profile.AccountData[AuthProvider::Apple] = {AuthProvider::Apple, true, "me"};
    // The assignment copies the shared pointer, so what is added through luna below also lands in
    // the profile. Luna goes in before Arthur; a map sorted by name would put her second and fail
    // the order check further down.
    auto luna = profile.CharactersData["Luna"] = std::make_shared<Character>("Luna", 3);
    profile.CharactersData["Arthur"] = std::make_shared<Character>("Arthur", 0);
    luna->Modifiers.push_back({.Id = "keen", .Level = 2, .TargetType = Blueprints::TargetType::Weapon});
    BackpackItemData bow{"7", "W_Bow", ItemRotation::Right, 31};
    // Has to be filled before the next line, which copies bow into the preset.
    bow.OverLayItemSlots.emplace().GetList.push_back({31, 3, 4, true});
    luna->Backpack.AllPresets.push_back({"Hunt", {{"7", bow}}});
    profile.UnlockedFeatures = {"shop", "afk"};
    std::string text = JsonText(profile);
    EXPECT_EQ(JsonText(ReadJson<UserProfile>(text)), text);
    for (auto absent : {"Avatar", "SelectedCharacterId"})
        EXPECT_EQ(text.find(absent), text.npos) << "nothing is chosen";
    profile.SelectedCharacterId = "Luna";
    EXPECT_EQ(ReadJson<UserProfile>(JsonText(profile)).SelectedCharacterId, "Luna");
    EXPECT_LT(text.find("\"Luna\""), text.find("\"Arthur\"")) << "in the order in which they came";
    EXPECT_NE(text.find(R"("UserName":{"Value":"Hero","HasValue":true})"), text.npos);
    EXPECT_NE(text.find(R"("OverLayItemSlots":{"GetList":[{"Index":31)"), text.npos);
    EXPECT_EQ(text.find("OverLayBonusSlots"), text.npos);

    UserInventory inventory;
    auto item = inventory.Storage["7"] = std::make_shared<Item>();
    item->Id = "7", item->IsEquipped = true, item->Rarity = Rarity::Epic, item->BaseSubStats = {{"Luck", 0.25f}};
    inventory.Tickets["t"] = std::make_shared<Ticket>();
    text = JsonText(inventory);
    EXPECT_NE(text.find(R"("IsBusy":true)"), text.npos);
    EXPECT_EQ(text.find("$type"), text.npos);
    EXPECT_EQ(JsonText(ReadJson<UserInventory>(text)), text);

    // Pairs are stored under the names Item1 and Item2. The unknown key New must not stop the
    // reading, and CurrentRegionId, which this text lacks, has its default of "1".
    UserCommonData common =
        ReadJson<UserCommonData>(R"({"UnlockedRegionId_Zone":[{"Item1":"1","Item2":"3"}],"New":1})");
    EXPECT_EQ(common.UnlockedRegionId_Zone.at(0).second, "3");
    EXPECT_EQ(common.CurrentRegionId.Get(), "1");
}

TEST(SavedRecords, ItemsKnowTheirStars) {
    Item item;
    // Five levels make a star: levels 1 and 5 give star 1, level 6 begins star 2, and level 50
    // gives star 10.
    for (auto [level, star] : {std::pair(1, 1), {5, 1}, {6, 2}, {50, 10}}) {
        item.InitialLevel = level;
        EXPECT_EQ(item.GetItemStar(), star);
    }
    EquipmentRecord hat;
    hat.MainStat = "Armor", hat.Value = 12;
    item.StaticData = &hat;
    // GetCurrentStatsDict hands out a reference, so 99 overwrites the item's current stat.
    // NextLevelItemData carries that 99 over, while ReApplyStats goes back to the 12 of the hat's
    // record.
    item.GetCurrentStatsDict()["Armor"] = 99;
    EXPECT_EQ(item.NextLevelItemData().GetCurrentStatsDict().at("Armor"), 99);
    item.ReApplyStats();
    EXPECT_EQ(item.GetCurrentStatsDict().at("Armor"), 12);
}

// Loads a save of an older version.
struct OldSaves : testing::Test {
    // A run that broke off may have left files under the same process id. Member initializers run
    // before this body, so config is already filled although it is declared further down.
    OldSaves() { std::filesystem::remove_all(config.Folder); }
    ~OldSaves() override { std::filesystem::remove_all(config.Folder); }

    // Writes the records under the given version, without migrations. The tasks of SaveData are
    // not awaited; SaveNow and Close follow them so that the folder is complete before Open reads
    // it.
    template<class... Records> void Save(std::string version, std::shared_ptr<Records>... records) {
        auto old = MakeLocalDataServices(config, std::move(version));
        old->InitializeAsync().Result();
        (old->SaveData(records).Forget(), ...);
        old->SaveNow();
        old->Close();
    }
    // Opens the same folder as version 0.5.0, this time with migrations. A call binds them into
    // the fixture's container, and the tests here call it once each.
    std::unique_ptr<IHandleLocalDataServices> Open() {
        BindSaveMigrations(container);
        auto data = MakeLocalDataServices(config, "0.5.0", container.ResolveAll<IDataMigration>());
        data->InitializeAsync().Result();
        return data;
    }

    LocalSaveConfig config{testing::TempDir() + "old-save-" + std::to_string(::getpid())};
    Loop loop;
    Container container;
};

TEST_F(OldSaves, ShardsAndZonesOfTheFirstVersion) {
    auto wallet = std::make_shared<WalletData>();
    // hero_shard is merged into arthur_heroshard, 5 + 8 = 13, and the empty hero2_shard
    // disappears, so two of the four balances remain.
    for (auto [id, value] : {std::pair("gold", 7), {"hero_shard", 5}, {"hero2_shard", 0}, {"arthur_heroshard", 8}})
        wallet->Balances[id] = std::make_shared<Currency>(id, value);
    auto common = std::make_shared<UserCommonData>();
    // Zone_1 becomes "1" and counts once though listed twice, Zone_MiniBoss becomes "12", and Town
    // is dropped. Both zones land in region "1", and the quest record counts them as "1_1" and
    // "1_12".
    common->UnlockedZone = {"Zone_1", "Zone_MiniBoss", "Zone_1", "Town"};
    common->LastSavePoint = Vector3{10, 0, 20};
    Save("0.1.0", wallet, common, std::make_shared<TrackingQuestData>());

    auto data = Open();
    wallet = data->LoadData<WalletData>();
    EXPECT_EQ(wallet->Balances.size(), 2u);
    EXPECT_EQ(wallet->Balances.at("arthur_heroshard")->Get(), 13);
    common = data->LoadData<UserCommonData>();
    ASSERT_EQ(common->RegionIdToProgressionData.size(), 1u);
    const RegionProgressionData& region = common->RegionIdToProgressionData.at("1");
    EXPECT_EQ(region.UnlockedZone, (OrderedSet<std::string>{"1", "12"}));
    EXPECT_TRUE(region.LastSpawnPoint.Equals({10, 0, 20}));
    EXPECT_TRUE(common->UnlockedZone.empty() && common->UnlockedRegionId_Zone.empty());
    EXPECT_EQ(data->LoadData<TrackingQuestData>()->TrackingCached.at("unlock_zone"),
              (OrderedMap<std::string, int>{{"1_1", 1}, {"1_12", 1}}));
}

TEST_F(OldSaves, WhoeverSawTheSecondRegionStartsThere) {
    auto common = std::make_shared<UserCommonData>();
    // Region 2 counts as seen because it has an entry, even though its status is false. Region 3
    // appears in the zone list alone, which makes three regions in the end.
    common->RegionIdToUnlockStatus = {{"1", true}, {"2", false}};
    common->UnlockedRegionId_Zone = {{"1", "Zone_3"}, {"1", "3"}, {"3", "5"}};
    common->LastSavePoint = Vector3{10, 0, 20};
    Save("0.1.5", common);

    common = Open()->LoadData<UserCommonData>();
    auto& regions = common->RegionIdToProgressionData;
    ASSERT_EQ(regions.size(), 3u);
    // Unlike in the test above, the saved point (10, 0, 20) is not carried over: regions 1 and 2
    // get fixed starting points and region 3 stays at zero.
    EXPECT_TRUE(regions.at("1").LastSpawnPoint.Equals({97.07f, 0, 94.97f}));
    EXPECT_TRUE(regions.at("2").LastSpawnPoint.Equals({935.72f, 0, -14.67f}));
    EXPECT_TRUE(regions.at("3").LastSpawnPoint.Equals({}));
    EXPECT_EQ(regions.at("1").UnlockedZone.size(), 1u);
    EXPECT_TRUE(common->UnlockPoint.contains("[Region1] TransitGate"));
    EXPECT_TRUE(common->LastSavePoint.Equals({}));
}

// Tables contain "Stat" as well as "stat".
TEST_F(OldSaves, SubStatsHoweverTheTableWritesThem) {
    const std::string real = Assets::Folder(), assets = testing::TempDir() + "stat-" + std::to_string(::getpid());
    std::filesystem::create_directories(assets);
    std::filesystem::copy(real + "/tables", assets + "/tables", std::filesystem::copy_options::recursive);
    std::string loot = ReadFile(assets + "/tables/LootPoolTables.csv");
    // A changed spot no longer matches, so searching again from the same position finds the next
    // one and the loop ends.
    for (size_t at = 0; (at = loot.find(",Stat,", at)) != loot.npos;) loot[at + 1] = 's';
    WriteFileWhole(assets + "/tables/LootPoolTables.csv", loot);
    Assets::SetFolder(assets);

    auto inventory = std::make_shared<UserInventory>();
    auto hat = inventory->Storage["hat"] = std::make_shared<Item>();
    hat->Id = "hat", hat->BlueprintId = "E_SlashHat", hat->Rarity = Rarity::Legendary, hat->FromSource = "dungeon";
    Save("0.4.5", inventory);
    EXPECT_EQ(Open()->LoadData<UserInventory>()->Storage.at("hat")->BaseSubStats.size(), 3u);
    // The folder is a global setting. It goes back before the copy is deleted, or later tests
    // would look for tables in a folder that is gone.
    Assets::SetFolder(real);
    std::filesystem::remove_all(assets);
}

TEST_F(OldSaves, LuckSubStatsAndLevelLimits) {
    Random::Shared().Seed(3);
    auto inventory = std::make_shared<UserInventory>();
    auto add = [&](const char* id, const char* kind, int level, Rarity rarity, const char* source,
                   StatDictionary subStats) {
        auto item = inventory->Storage[id] = std::make_shared<Item>();
        item->Id = id, item->BlueprintId = kind, item->InitialLevel = level, item->Rarity = rarity;
        item->FromSource = source, item->BaseSubStats = std::move(subStats);
    };
    // A Luck of 0 is rolled anew between 0.2 and 0.5, while the spoon below keeps its 9.
    add("gloves", "E_SlashGloves", 49, Rarity::Common, "poi", {{"Luck", 0}});
    add("spoon", "E_Spoon", 51, Rarity::Common, "poi", {{"Luck", 9}});
    // Keeps Regen and gains two more stats to reach three. The ring's source is spelled "Dungeon"
    // with a capital letter, which does not match, so it gains none.
    add("hat", "E_SlashHat", 80, Rarity::Legendary, "dungeon", {{"Regen", 1}});
    add("ring", "E_BlastRing", 1, Rarity::Epic, "Dungeon", {});
    auto profile = std::make_shared<UserProfile>();
    profile->PlayerLevel.CurrentLevel = 60;
    profile->PlayerLevel.PreviousLevel = 59;
    profile->PlayerLevel.CurrentExp = 500;
    Save("0.4.3", inventory, profile);

    auto data = Open();
    auto& items = data->LoadData<UserInventory>()->Storage;
    float luck = items.at("gloves")->BaseSubStats.at("Luck");
    EXPECT_TRUE(0.2f <= luck && luck <= 0.5f) << luck;
    EXPECT_EQ(items.at("spoon")->BaseSubStats.at("Luck"), 9) << "nobody knows its range";
    EXPECT_EQ(items.at("gloves")->InitialLevel, 49);
    EXPECT_EQ(items.at("hat")->InitialLevel, 50);

    const StatDictionary& hat = items.at("hat")->BaseSubStats; // a legendary item has three
    EXPECT_EQ(hat.size(), 3u);
    EXPECT_EQ(hat.at("Regen"), 1);
    EXPECT_FALSE(hat.contains("MaxHealth")) << "its main stat";
    EXPECT_TRUE(items.at("ring")->BaseSubStats.empty()) << "it came from somewhere else";

    const PlayerLevel& level = data->LoadData<UserProfile>()->PlayerLevel;
    // Level 60 falls to 51, one above the item limit of 50. The experience is not kept at 500 but
    // raised to what the next level needs.
    EXPECT_EQ(level.CurrentLevel.Get(), 51);
    EXPECT_EQ(level.PreviousLevel, 50);
    EXPECT_EQ(level.CurrentExp, 26640);
    EXPECT_EQ(level.NextLevelExp, 26640);
}

} // namespace
} // namespace Game
