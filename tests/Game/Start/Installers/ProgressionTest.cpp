// Player levels unlock storage and item levels, once each, and never take anything back.

#include "Foundation/EntityCore/GameState.h"
#include "Foundation/ToolsCollection/Wallet.h"
#include "Game/Rules/Shop/ShopManager.h"
#include "Game/Rules/UserData/HeroManager.h"
#include "Game/Rules/UserData/UnlockManager.h"
#include "Game/Rules/UserData/UserCommonManager.h"
#include "Game/Screens/PlayerLevel/PlayerProgressionManager.h"
#include "Support/Worlds.h"

namespace Game {

// Checks what player levels and other progress open, and that a promoted hero is worth the same on
// his page as in the running world. The first test climbs levels by the table as loaded, with a
// hero cap of 40 saved beforehand that the rewards must not lower. The second puts its own rows in
// place of the table and evaluates twice, so the second pass meets rewards already given. The
// third switches between Pause and InBattle and compares frame by frame.
TEST_F(WorldsTest, LevelsOpenRoomAndHigherLevels) {
    auto& user = Get<UserDataManager>();
    auto& unlocks = Get<UnlockManager>();
    auto& progression = Get<PlayerProgressionManager>();
    EXPECT_EQ(unlocks.GetTotalItemLevelCap(), 3);
    EXPECT_EQ(unlocks.GetCurrentUnlockBackpackSlotCount(), 0);
    unlocks.SaveBaseHeroLevelCap(40);
    while (user.PlayerLevelValue() < 3) user.ReceiveExp(10);
    EXPECT_TRUE(progression.IsProgressCompleted("Level_3"));
    EXPECT_EQ(unlocks.GetTotalItemLevelCap(), 5);
    EXPECT_EQ(unlocks.GetCurrentUnlockBackpackSlotCount(), 3);
    EXPECT_EQ(unlocks.GetTotalHeroLevelCap(), 40);
    EXPECT_TRUE(unlocks.IsFeatureUnlocked("afk"));
    EXPECT_FALSE(progression.IsProgressCompleted("Level_4"));
}

// Rewards are noted by name: a changed row grants only what is new, and an invalid one affects only itself.
TEST_F(WorldsTest, EachThingOpensOnceWhateverTheTableBecomes) {
    auto& unlocks = Get<UnlockManager>();
    auto& common = Get<UserCommonManager>();
    auto& progression = Get<PlayerProgressionManager>();
    // Replaces the rows and evaluates at once. Rows that begin with commas have no Id and add
    // further rewards to the record above them.
    auto read = [&](const std::string& rows) {
        Get<PlayerLevelProgressionBlueprint>().DeserializeFromCsv(
            "Id,IsOneTime,ProgressId,ProgressType,ProgressValue,IsOptional,FeatureId,FeatureType,FeatureValue\n" +
            rows);
        progression.Evaluate();
    };
    Log::Capture log;
    // Neither "one" as a level nor KindOfTomorrow as a kind of reward is valid, yet a single error
    // is expected in all, and the rows around them still have their effect.
    read("bad,FALSE,level,PlayerLevel,one,FALSE,x,UnlockFeature,x\n"
         "start,FALSE,level,PlayerLevel,1,FALSE,region,UnlockRegion,4\n"
         ",,,,,,package,UnlockExchangePackage,elite_pass\n"
         ",,,,,,later,KindOfTomorrow,x\n"
         "quest,FALSE,q,Quest,\"{\"\"QuestId\"\":\"\"main_1\"\",\"\"QuestStatus\"\":\"\"InProgress\"\"}\",FALSE,q,"
         "UnlockFeature,q\n");
    EXPECT_EQ(log.Count(Log::Level::Error), 1u) << log.Text();
    EXPECT_TRUE(common.IsZoneUnlock("1", "4"));
    // Opening region 4 opens its teleport and its lamp as well, though the table names neither.
    EXPECT_TRUE(common.IsPointUnlock("[Region4] teleport_town_region_4"));
    EXPECT_TRUE(common.IsPointUnlock("Lamp_4_1"));
    EXPECT_TRUE(Get<ShopManager>().QueryExchangePackage("elite_pass")->IsUnlocked);
    EXPECT_TRUE(unlocks.IsFeatureUnlocked("q"));
    // The record is not complete while its reward "later" could not be given.
    EXPECT_FALSE(progression.IsProgressCompleted("start"));
    // "region" now means 5 but was noted as given with 4, so 5 stays closed. "other" is new and
    // opens. With "later" gone, all three rewards are given and the record is complete.
    read("start,FALSE,level,PlayerLevel,1,FALSE,region,UnlockRegion,5\n"
         ",,,,,,other,UnlockFeature,other\n"
         ",,,,,,package,UnlockExchangePackage,elite_pass\n");
    EXPECT_FALSE(common.CheckRegionUnlock("5")) << "it was given already";
    EXPECT_TRUE(unlocks.IsFeatureUnlocked("other"));
    EXPECT_TRUE(progression.IsProgressCompleted("start"));
}

// The world stands still behind the hero's page: what a new passive ability brings is counted before it can act.
TEST_F(WorldsTest, APromotionShowsAtOnceWhatItsPassiveAbilityBrings) {
    const Entity hero = AddHero();
    Frames(60);
    auto& user = Get<UserDataManager>();
    Character& arthur = *user.GetSelectedCharacter();
    for (const char* price : {"gold", "arthur_heroshard"}) Get<WalletManager>().Add(price, 100'000);
    for (const int level : {5, 10, 15}) {
        // In Pause no ability acts, so the promotion's effect on the numbers can be told apart
        // from the ability's own work.
        RequestGameState(World(), "Pause");
        Frames(2);
        while (arthur.CurrentLevel < level) {
            // A promotion needs frames to finish. Ten are allowed for each level, and the
            // assertion keeps the outer loop from running on with an unfinished one.
            Task<> promotion = Get<HeroManager>().UpgradeCharacter(arthur.Id, false);
            for (int i = 0; i < 10 && !promotion.IsDone(); ++i) Frames(1);
            ASSERT_TRUE(promotion.IsDone());
        }
        Frames(60);
        const int power = user.CalculateCurrentHeroPower(false);
        const float health = arthur.CurrentHealth;
        // The page already counts the new ability while the hero in the world, standing still,
        // does not have it yet.
        EXPECT_GT(health, Stat(hero, StatName::MaxHealth)) << level;
        RequestGameState(World(), "InBattle");
        for (int frame = 0; frame < 60; ++frame) { // the ability acts after some of them
            Frames(1);
            // Compared in every frame, because a bonus counted twice, or not at all, might show
            // only in the moment when the ability starts to act.
            EXPECT_EQ(user.CalculateCurrentHeroPower(false), power) << level << ", frame " << frame;
        }
        // After 60 frames of battle the hero in the world has caught up with the number on the
        // page.
        EXPECT_NEAR(Stat(hero, StatName::MaxHealth), health, 0.01) << level;
    }

    // Selecting a hero creates a new entity, on which no ability acts yet.
    const int power = user.PlayerPower();
    RequestGameState(World(), "Pause");
    Frames(2);
    World().Destroy(hero);
    const Entity again = AddHero();
    for (int frame = 0; frame < 120; ++frame) {
        // The first 60 frames are spent in Pause and the other 60 in battle, so the power is
        // watched before, during and after the abilities act on the new entity.
        if (frame == 60) RequestGameState(World(), "InBattle");
        Frames(1);
        EXPECT_EQ(user.CalculateCurrentHeroPower(false), power) << "frame " << frame;
    }
    EXPECT_NEAR(Stat(again, StatName::MaxHealth), arthur.CurrentHealth, 0.01);
}

} // namespace Game
