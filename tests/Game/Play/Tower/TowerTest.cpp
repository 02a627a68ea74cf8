// Tower mode: a won floor leads to the next one, and its key is refunded once.

#include "Game/Play/Tower/TowerScreen.h"

#include "Engine/Data/JsonObjects.h"
#include "Engine/UI/Testing.h"
#include "Foundation/REDIzar/LogicEffectSystems/Effects.h"
#include "Game/Play/GameModes/EnemyPowerService.h"
#include "Game/Play/Revive/Revive.h"
#include "Game/Rules/UserData/InventoryManager.h"
#include "Game/Rules/UserData/UserDataManager.h"
#include "Game/Screens/ClaimReward/ResultPopups.h"
#include "Game/World/CommonSystems/Components.h"
#include "Game/World/CommonSystems/WorldStart.h"
#include "Game/World/GameMode/DungeonGameState.h"
#include "Game/World/LootDropLogic/LootDropLogic.h"
#include "Kit/DataManager/HandleLocalDataServices.h"
#include "Support/Worlds.h"

namespace Game {
namespace {

using namespace Engine::Testing;

struct TowerTest : SeenWorldsTest {
    // Buys a key. False if no enemy appears on the floor.
    bool EnterFloor() {
        Get<SignalBus>().Fire(OpenGameModeSignal{EGameMode::Tower});
        Frames(90);
        Press("btnGetKey");
        return IsEnemyComing();
    }
    bool IsEnemyComing() {
        return Comes([&] { return World().Any<With<EnemyInDungeonTag>>(); }, 30);
    }
    void DefeatEnemies() {
        World().ForEach<With<EnemyInDungeonTag>, Without<DeathTag>>(
            [&](Entity who) { World().CommandsAt<EndFixedStep>().AddSwitched(who, DeathTag{}, true); });
    }
    template<class Popup> bool IsInFront() {
        return dynamic_cast<Popup*>(Get<ScreenManager>().CurrentActiveScreen.Get().get());
    }
};

} // namespace

TEST_F(TowerTest, AFloorThatIsWonLeadsToTheNext) {
    auto& progress = Get<TowerUserDataService>();
    progress.SetCurrentFloor("WindyTower", 19);
    std::vector<std::string> played;
    auto heard = Get<SignalBus>().Subscribe<ChallengeGameModeSignal>(
        [&](const ChallengeGameModeSignal& run) { played.push_back(run.DungeonRoomBlueprintId); });

    Get<SignalBus>().Fire(OpenGameModeSignal{EGameMode::Tower});
    Frames(90);
    EXPECT_EQ(TextOf("txtCurrentFloor"), "Floor 19");
    Press("btnGetKey");
    Frames(5);
    ASSERT_EQ(played, std::vector<std::string>{"Tower_Floor_19"});

    auto tower = Get<ScreenManager>().GetScreenInfo<TowerScreenPresenter>();
    tower->OnCompleteDungeon();
    tower->OnCompleteDungeon(); // fired twice when two enemies are defeated in one frame
    EXPECT_EQ(progress.GetCurrentFloor("WindyTower"), 20);
    auto result = std::dynamic_pointer_cast<TowerResultPopupModel>(tower->CreateResultPopupModel({}));
    ASSERT_TRUE(result && result->HasNextFloor);
    EXPECT_TRUE(result->NextFloorWithoutKey) << "the first one was a gift";
    EXPECT_TRUE(result->OnNextFloor());
    EXPECT_EQ(played.back(), "Tower_Floor_20");

    tower->OnCompleteDungeon();
    result = std::dynamic_pointer_cast<TowerResultPopupModel>(tower->CreateResultPopupModel({}));
    EXPECT_FALSE(result->HasNextFloor);
    EXPECT_FALSE(result->OnNextFloor());
}

// The program may crash before the next regular save. The payment of the key is saved already.
TEST_F(TowerTest, AVictoryIsSavedAtOnceWithItsRewardAndItsKey) {
    AddHero({5, 0, 3});
    Get<TowerUserDataService>().SetCurrentFloor("WindyTower", 5); // the guest of this floor leaves an item
    auto& shop = Get<ShopManager>();
    for (int free = 0; free < 2; ++free) shop.PurchaseExchangePackage(shop.QueryExchangePackage("tower_key"), 1, {});
    auto& wallet = Get<WalletManager>();
    wallet.Add("gem", 50);
    const int gems = wallet.Get("gem")->Get();
    ASSERT_TRUE(EnterFloor());
    EXPECT_EQ(wallet.Get("gem")->Get(), gems - 20);
    Frames(400); // the introduction
    DefeatEnemies();
    ASSERT_TRUE(Comes([&] { return Get<DungeonGameState>().IsKilledBoss(); }));

    const BackupData saved = Get<IHandleLocalDataServices>().GetProfileDataForBackupAsync().Result();
    const auto loot = ReadJson<DungeonLoot>(saved.at("LD-DungeonLoot"));
    EXPECT_TRUE(loot.IsKilledBoss);
    EXPECT_FALSE(loot.RewardPool.empty());
    EXPECT_EQ(ReadJson<UserInventory>(saved.at("LD-UserInventory")).DroppedOnce.size(), 1u) << "it is still falling";
    EXPECT_EQ(ReadJson<TowerUserData>(saved.at("LD-TowerUserData")).currentFloorByTower.at("WindyTower"), 6);
    EXPECT_EQ(ReadJson<WalletData>(saved.at("LD-WalletData")).Balances.at("gem")->Get(), gems);
}

// The tables correct the power of guests, whose long health bars alone would count too much.
TEST_F(TowerTest, GuestsLookStrongerFromFloorToFloor) {
    const auto& powers = Get<EnemyPowerService>();
    int before = 0;
    for (int floor = 1; floor <= 20; ++floor) {
        const int power = powers.CalculateBossPower(Format("Tower_Floor_{0}", floor));
        EXPECT_GT(power, before) << "floor " << floor;
        EXPECT_LT(power, std::max(before * 1.5, 700.0)) << "floor " << floor;
        before = power;
    }
}

// Boss and hero die at once: the hero revives first, then the result is shown.
TEST_F(TowerTest, WhoeverFallsWithHisGuestHasWon) {
    const Entity hero = AddHero({5, 0, 3});
    Frames(5);
    World().Edit<StatHashMap>(hero).SetStatValue(StatName::Health, 20);
    ASSERT_TRUE(EnterFloor());
    EXPECT_EQ(Stat(hero, "Health"), Stat(hero, "MaxHealth")) << "each floor is begun in full health";
    Frames(400); // the introduction
    DefeatEnemies();
    World().Edit<StatHashMap>(World().SingleOrNone<With<CharacterTag>>()).SetStatValue(StatName::Health, 0);

    auto isAsked = [&] { return IsInFront<DungeonReVivePopupPresenter>(); };
    ASSERT_TRUE(Comes(isAsked));
    Frames(300);
    ASSERT_TRUE(isAsked());
    Press("revive");
    EXPECT_TRUE(Comes([&] { return IsInFront<TowerResultPopupPresenter>(); }));
}

// After a victory, a late hit may kill the hero in the frame in which the result opens, or take more than his health
// while the screen is being covered for the next floor.
TEST_F(TowerTest, WhoeverGoesOnBeginsTheNextFloorAlive) {
    auto isWon = [&] { return IsInFront<TowerResultPopupPresenter>(); };
    auto isAsked = [&] { return IsInFront<DungeonReVivePopupPresenter>(); };
    auto hero = [&] { return World().SingleOrNone<With<CharacterTag>>(); };
    auto setHealth = [&](float health) { World().Edit<StatHashMap>(hero()).SetStatValue(StatName::Health, health); };
    AddHero({5, 0, 3});
    ASSERT_TRUE(EnterFloor());
    Frames(400); // the introduction
    DefeatEnemies();
    ASSERT_TRUE(Comes([&] { return Get<DungeonGameState>().IsKilledBoss(); }));
    const double result = Clock::GameTime() + 2;
    while (Clock::GameTime() + 1 / 60. < result) Frames(1);
    ASSERT_FALSE(isWon());
    World().CommandsAt<EndFixedStep>().Run([&](auto&) { setHealth(0); });
    ASSERT_TRUE(Comes(isAsked)) << "he revives before the result";
    Frames(60);
    Press("revive");
    ASSERT_TRUE(Comes([&] { return !hero(); }));
    AddHero({5, 0, 3});
    ASSERT_TRUE(Comes(isWon));

    setHealth(10);
    Frames(60);
    Press("btnNextFloor");
    Frames(15);
    setHealth(Stat(hero(), "Health") - 20);
    ASSERT_TRUE(IsEnemyComing());
    EXPECT_FALSE(isAsked());
}

// His storage is full. Otherwise he could carry home more than fits into it, and double it.
TEST_F(TowerTest, WhatLiesOnTheRoadIsNoFindAndWaitsForHim) {
    AddHero({5, 0, 3});
    Get<InventoryManager>().Data->InventorySlotCount = 0;
    World().Create(DropTag{"W_Bow", {5, 0, 3}, 4, 3, 1, Rarity::Epic});
    World().Create(DropTag{"W_Axe", {15, 0, 3}, 4, 3, 1, Rarity::Epic});
    Frames(60);
    Get<TowerUserDataService>().SetCurrentFloor("WindyTower", 10); // whose guest leaves an item
    ASSERT_TRUE(EnterFloor());
    Frames(400); // the introduction
    DefeatEnemies();
    ASSERT_TRUE(Comes([&] { return FindShown("TowerResultPopupView"); }));
    auto& run = Get<DungeonGameState>();
    EXPECT_EQ(run.GetCachedLootSnapshot().Collectibles.size(), 1u);
    Frames(60);
    Press("TowerResultPopupView/panel/btnClose");
    ASSERT_TRUE(Comes([&] { return !run.IsOnDungeon; }));
    Frames(10);
    std::vector<Name> left;
    World().ForEach([&](const ItemDroppedComponent& thing) { left.push_back(thing.BlueprintItemId); });
    EXPECT_EQ(left, (std::vector<Name>{"W_Bow", "W_Axe"}));
}

// Also with auto-play enabled in the open world, and after a revive.
TEST_F(TowerTest, NobodyFightsByHimself) {
    Get<UserDataManager>().SetEnableAfkMode(true);
    AddHero({5, 0, 3});
    ASSERT_TRUE(EnterFloor());
    Frames(400); // the introduction
    World().Edit<StatHashMap>(World().SingleOrNone<With<CharacterTag>>()).SetStatValue(StatName::Health, 0);
    ASSERT_TRUE(Comes([&] { return FindShown("DungeonRevivePopupView"); }));
    Frames(60);
    bool getsUp = false;
    auto hears = Get<SignalBus>().Subscribe<PlayerRespawnSingal>([&] { getsUp = true; });
    Press("revive");
    ASSERT_TRUE(Comes([&] { return getsUp; }));
    const Entity hero = AddHero();
    EXPECT_TRUE(Comes([&] { return World().IsOn<DisableIdleModeTag>(hero); }, 3));
}

TEST_F(TowerTest, ItsMusicEndsWithALostRun) {
    AddHero({5, 0, 3});
    Get<SignalBus>().Fire(OpenGameModeSignal{EGameMode::Tower});
    Frames(90);
    Press("btnGetKey");
    ASSERT_TRUE(Comes([] { return IsHeard("BGM/boss_bgm.wav"); }, 30));
    auto& run = Get<DungeonGameState>();
    run.RequestOutDungeon(false);
    ASSERT_TRUE(Comes([&] { return !run.IsOnDungeon; }));
    Frames(120);
    EXPECT_FALSE(IsHeard("BGM/boss_bgm.wav"));
}

TEST_F(TowerTest, WhoHasMetEverybodyCannotGoHigher) {
    Get<TowerUserDataService>().SetCurrentFloor("WindyTower", 21);
    Get<SignalBus>().Fire(OpenGameModeSignal{EGameMode::Tower});
    Frames(90);
    EXPECT_EQ(TextOf("txtCurrentFloor"), "Floor 20");
    EXPECT_FALSE(IsShown("btnGetKey"));
    EXPECT_TRUE(IsShown("floorAdapter/comingSoonHolder"));
}

} // namespace Game
