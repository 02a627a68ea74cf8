// Drops: creation, animation, pickup.

#include "Game/World/LootDropLogic/LootDropLogic.h"
#include "Engine/Data/JsonObjects.h"
#include "Engine/Scene/Scene.h"
#include "Foundation/REDIzar/LogicEffectSystems/Effects.h"
#include "Foundation/REDIzar/TargetDetectionSystems/Targets.h"
#include "Foundation/ToolsCollection/Wallet.h"
#include "Game/Data/Blueprints/MiscParam.h"
#include "Game/Rules/UserData/InventoryManager.h"
#include "Game/Rules/UserData/UserDataManager.h"
#include "Game/World/CommonSystems/Components.h"
#include "Game/World/GameMode/DungeonGameState.h"
#include "Game/World/GameMode/GameMode.h"
#include "Game/World/POISpawnerSystem/Components.h"
#include "Kit/DataManager/HandleLocalDataServices.h"
#include "Support/Worlds.h"

namespace Game {
namespace {

// Follows drops from a DropTag, or from the death of an enemy, to the moment when the wallet, the
// inventory or the hero's health changes. The helpers count the items that lie in the world, move
// the hero onto them and read the gold; the tests poll with Comes because falling, flying and
// picking up take many frames. Where a drop goes depends on its kind, on the static game mode and
// on the enemy's spawner, so tests that change the mode set it back to Normal at the end.
struct LootTest : WorldsTest {
    int Loot() { return static_cast<int>(World().CountOf<With<ItemDroppedComponent>>()); }
    // Returns a condition instead of a result, so that Comes can evaluate it again after each
    // step.
    auto NoneLeft() {
        return [this] { return Loot() == 0; };
    }
    // With several items the hero ends up on the one visited last, so one call may not collect
    // them all.
    void GoToLoot(Entity hero) {
        World().ForEach<With<ItemDroppedComponent>>(
            [&](const WorldTransform& place) { World().Edit<LocalTransform>(hero).Position = place.Value.T; });
    }
    // A currency that the wallet doesn't have yet counts as 0.
    int Gold() {
        const Currency* gold = Get<WalletManager>().Get("gold");
        return gold ? gold->Get() : 0;
    }
};

} // namespace

TEST_F(LootTest, CoinsComeFromAfarAndItemsWaitForHim) {
    Entity hero = AddHero();
    const auto& inventory = Get<InventoryManager>();
    const size_t had = inventory.GetAllAvailableItems().size();
    const int gold = Gold();
    World().Create(DropTag{"gold", {30, 0, 0}, 1, 0, 7});
    World().Create(DropTag{"W_Bow", {30, 0, 0}, 4, 3, 1, Rarity::Rare});
    Frames(4);
    EXPECT_EQ(Loot(), 2);
    // Both drops lie equally far away and the hero doesn't move: the gold comes to him, and the
    // one that is left is the bow.
    ASSERT_TRUE(Comes([&] { return Loot() == 1; }, 5));
    EXPECT_EQ(Gold(), gold + 7);
    EXPECT_EQ(World().Get<ShowGoldTextComponent>(hero).GoldAmount, 7);
    EXPECT_EQ(inventory.GetAllAvailableItems().size(), had);

    GoToLoot(hero);
    ASSERT_TRUE(Comes(NoneLeft(), 5));
    ASSERT_EQ(inventory.GetItemFromId("W_Bow", true).size(), 1u);
    const BackupData saved = Get<IHandleLocalDataServices>().GetProfileDataForBackupAsync().Result();
    // Reads the profile data instead of the inventory, so the pickup must have reached the save as
    // well.
    EXPECT_NE(saved.at("LD-UserInventory").find("W_Bow"), std::string::npos);
}

TEST_F(LootTest, AGuestsItemComesFromAfarBeforeTheResult) {
    AddHero();
    GameModeManager::CurrentGameMode = EGameMode::Tower;
    World().Create(DropTag{"W_Bow", {30, 0, 0}, 4, 3, 1, Rarity::Epic});
    // The bow lies 30 away and nobody walks to it; in Tower mode it must still arrive within this
    // short limit.
    EXPECT_TRUE(Comes([&] { return Get<InventoryManager>().GetItemFromId("W_Bow", true).size() == 1; }, 2));
    GameModeManager::CurrentGameMode = EGameMode::Normal;
}

TEST_F(LootTest, ItemsThatArePickedUpTogetherShareASave) {
    AddHero();
    GameModeManager::CurrentGameMode = EGameMode::Tower; // there, items fly to the hero
    auto& saves = Get<IHandleLocalDataServices>();
    const int before = saves.GetCurrentProfileMetadata()->SaveCount;
    for (int i = 0; i < 20; ++i) {
        World().Create(DropTag{"W_Bow", {10, 0, 0}, 4, 3, 1, Rarity::Common});
        // One frame between the drops spreads the pickups out, so they can't share a save merely
        // by happening in the same frame.
        Frames(1);
    }
    ASSERT_TRUE(Comes(NoneLeft(), 5));
    GameModeManager::CurrentGameMode = EGameMode::Normal;
    EXPECT_LE(saves.GetCurrentProfileMetadata()->SaveCount, before + 2);
    const auto saved = ReadJson<UserInventory>(saves.GetProfileDataForBackupAsync().Result().at("LD-UserInventory"));
    // Saving less often must lose nothing: all 20 bows have to be in the stored data, not just
    // those picked up before the first save.
    EXPECT_EQ(std::ranges::count(saved.Storage, "W_Bow", [](auto& one) { return one.second->BlueprintId; }), 20);
}

// An item that falls only once is in the storage after the next start, even if the player has never picked it up.
TEST_F(LootTest, WhatFallsOnceIsHisHoweverTheGameEnds) {
    const struct {
        const char *Spawner, *Enemy;
        bool IsFtue, IsPickedUp;
        // Items is the number gained once the next start is over. The flag alone doesn't decide
        // it: Spawner_Meadow_1 and Spawner_Meadow_5 have the same enemy and the same false flag,
        // but one gives 2 items and the other none.
        size_t Items;
    } cases[] = {{"Spawner_Garden_BrambleKing", "BrambleKing", true, true, 2},
                 {"Spawner_Garden_BrambleKing", "BrambleKing", true, false, 2},
                 {"Spawner_Meadow_1", "Slime", false, false, 2},
                 {"Spawner_Meadow_5", "Slime", false, false, 0}};
    const auto& inventory = Get<InventoryManager>();
    const Entity hero = AddHero();
    for (const auto& [spawner, name, isFtue, isPickedUp, items] : cases) {
        const size_t had = inventory.GetAllAvailableItems().size();
        const Entity home = World().Create(EntitySpawnerComponent{.CommonSpawnerData = {spawner}, .IsFtue = isFtue},
                                           SpawnPointInitedTag{});
        const Entity enemy = AddEnemy(name, 8, {30, 0, 0});
        // This link is the enemy's only connection to the spawner id, on which the expected items
        // depend.
        World().Add(enemy, PoiOwnerComponent{home});
        World().CommandsAt<EndFixedStep>().AddSwitched(enemy, DeathTag{}, true);
        ASSERT_TRUE(Comes([&] {
            // Repeated at each poll, because the loot appears some time after the death and its
            // place isn't known before. Waiting for the enemy to vanish keeps an early count of 0
            // from ending the wait.
            if (isPickedUp) GoToLoot(hero);
            return !World().Exists(enemy) && (!isPickedUp || Loot() == 0);
        }));
        // Before the next start only picked-up items count: 2 in the first case, 0 in the others.
        EXPECT_EQ(inventory.GetAllAvailableItems().size(), had + (isPickedUp ? items : 0)) << spawner;
        // Clears the ground, so that the gain checked below can't come from a late pickup and
        // nothing reaches the next case.
        World().ForEach<With<ItemDroppedComponent>>([&](Entity loot) { World().Destroy(loot); });
        Get<DungeonGameState>().Initialize(); // the next start
        // The first case expects 2 here too, not 4: what was picked up isn't given a second time.
        EXPECT_EQ(inventory.GetAllAvailableItems().size(), had + items) << spawner;
    }
}

// The views of dropped items are pooled objects, which outlive a reload of the scene.
TEST_F(LootTest, NothingLiesThereWhenTheWorldHasEnded) {
    World().Create(DropTag{"W_Bow", {5, 0, 0}, 4, 3, 1, Rarity::Rare});
    Frames(4);
    ASSERT_EQ(Scene::FindComponents<ItemDropEntityBehaviour>().size(), 1u);
    UnloadScene();
    EXPECT_TRUE(Scene::FindComponents<ItemDropEntityBehaviour>().empty());
}

TEST_F(LootTest, AbilitiesFindWhatLiesThere) {
    World().Create(DropTag{"heart", {5, 0, 0}});
    Frames(4);
    CommandBuffer commands(World());
    // The list starts with one NoEntity entry. A size of 1 at the end, with a real drop in it,
    // shows that the filter replaced the entry and didn't append to it.
    Entity search = commands.Create(FindTargetTagComponent{}, Buffer<TargetableElement>{{NoEntity}});
    const char cell[] = R"([{"$type":"WayfarWorld.CombatSystem.AbilitySystemExtension.Components.)"
                        R"(FilterDropItemTag+Option, Game.Scripts"}])";
    for (auto& word : EntityConverter::ConvertJsonToComponentsData(cell)) word->Convert(commands, search);
    // Convert only records into the buffer; the search entity takes part in the world's systems
    // after Play.
    commands.Play();
    Frames(1);
    const auto& found = World().Get<TargetableElement>(search);
    ASSERT_EQ(found.size(), 1u);
    EXPECT_TRUE(World().Has<ItemDroppedComponent>(found[0].Value));
}

TEST_F(LootTest, AHeartHeals) {
    Entity hero = AddHero();
    Frames(5);
    // Leaves room for healing, so that the heart's effect shows as a value above 10.
    World().Edit<StatHashMap>(hero).SetStatValue("Health", 10);
    World().Create(DropTag{"heart", {5, 0, 0}});
    Frames(60);
    GoToLoot(hero);
    ASSERT_TRUE(Comes([&] { return Stat(hero, "Health") > 10; }, 5));
    EXPECT_TRUE(Comes(NoneLeft(), 5));
}

TEST_F(LootTest, AnEnemyLeavesExperienceAndGold) {
    AddHero();
    const int before = Get<UserDataManager>().GetCurrentExp();
    const int gold = Gold();
    // Kills twenty Slimes at once, placed one apart along z. An owner component without an owner
    // is enough to count as having a home.
    auto fell20 = [&](bool hasHome) {
        for (int i = 0; i < 20; ++i) {
            Entity enemy = AddEnemy("Slime", 1, {30, 0, static_cast<float>(i)});
            if (hasHome) World().Add(enemy, PoiOwnerComponent{});
        }
        Frames(3);
        World().ForEach<With<EnemyTag>>(
            [&](Entity who) { World().CommandsAt<EndFixedStep>().AddSwitched(who, DeathTag{}, true); });
        Frames(5);
    };
    fell20(false);
    EXPECT_EQ(Get<UserDataManager>().GetCurrentExp(), before) << "whom another enemy has called gives nothing";
    EXPECT_EQ(Loot(), 0);
    Get<MiscParam>().CoinMultiplier = 0;
    fell20(true);
    EXPECT_GT(Get<UserDataManager>().GetCurrentExp(), before);
    // Gold is a matter of chance for a single enemy, so the check is made on all twenty together.
    EXPECT_TRUE(Comes([&] { return Gold() > gold; }, 5)) << "one of twenty had a coin";
}

TEST_F(LootTest, NothingIsLeftWhateverHappens) {
    Entity hero = AddHero();
    const int gold = Gold();
    {
        Log::Capture log;
        for (const char* id : {"gold", "NobodyKnowsIt", "gold"}) World().Create(DropTag{id, {20, 0, 0}, 1, 0, 7});
        Frames(4);
        // The unknown id in the middle costs exactly one error and must not stop the gold created
        // after it.
        EXPECT_EQ(log.Count(Log::Level::Error), 1u);
    }
    ASSERT_EQ(Loot(), 2) << "what came with it fell all the same";
    ASSERT_TRUE(Comes([&] { return Gold() == gold + 14; }, 5));
    Frames(70); // flying to the hero
    // The gold is already in the wallet, 7 + 7 = 14, while both coins are still on their way.
    // Destroying the hero now takes away the target of their flight, and they have to disappear
    // without him.
    ASSERT_EQ(Loot(), 2);
    World().Destroy(hero);
    EXPECT_TRUE(Comes(NoneLeft(), 3)) << "they are paid, and the hero has gone";
}

} // namespace Game
