#pragma once
// The run that the hero is on, as screens and the world's systems both see it: the room he is in, who still stands
// there, what was found, whether it is won. Systems write it, screens read it, both may ask to leave.
//
//     dungeon.CountingEnemyInDungeon("Roots", 6);
//     if (dungeon.KillEnemyInDungeonRoom("Roots", 1)) OpenPortals();
//     signals.Fire(OpenDungeonResultPopupSignal{dungeon.GetListRewardAssets(true), [&] { dungeon.RequestOutDungeon(true); }});
//
// What was found is the player's whatever ends the run. He gets it when he leaves, or, if the program ended before that,
// when he comes back.

#include "Engine/Async/Task.h"
#include "Engine/Inject/SignalBus.h"
#include "Game/Rules/UserData/Collectibles.h"
#include "Game/World/GameMode/Components.h"
#include "Kit/DataManager/BaseDataManager.h"

namespace Foundation {
class TransactionManager;
}

namespace Game {

class GameSoundServices;
class InventoryManager;
class PoolSampler;
class WayfarWorldController;
struct CollectItemSignal;

// The room that the hero is in, or on his way to.
struct CachedRequestRoom {
    std::string RoomId;
    std::shared_ptr<Game::PlayerEnterRoomRequest> PlayerEnterRoomRequest;
};

// How many have fallen in each room, and how many must.
class DungeonProgressState {
public:
    void AddRequirement(const std::string& roomId, int required);
    // Tells whether the room is known.
    bool TryRegisterKill(const std::string& roomId, int kills, bool& finishRoom);
    bool IsFinished(const std::string& roomId) const;
    void ForceFinish(const std::string& roomId) { rooms[roomId] = {}; }
    void Reset() { rooms.clear(); }
    int GetCurrentEnemyKillCount(const std::string& roomId) const;
    int GetTotalEnemyCount(const std::string& roomId) const;

private:
    struct DungeonRoomData {
        int CurrentValue = 0, RequireValue = 0;
    };
    std::unordered_map<std::string, DungeonRoomData> rooms;
};

// What a run has given so far. It is saved with everything else, so that a program that ends inside loses nothing.
struct DungeonLoot {
    OrderedMap<std::string, std::shared_ptr<IDroppedCollectible>> Collectibles; // by their own ids
    OrderedMap<std::string, Asset> Currencies;
    bool HasWorker = false; // somebody was rescued
    bool IsKilledBoss = false;
    std::vector<Asset> RewardPool;  // drawn when the boss has fallen
    std::vector<std::string> Names; // under which quests know it: its gate, the dungeon
    bool IsToldToQuests = false;    // that the run was won
    REFLECT(DungeonLoot, Collectibles, Currencies, HasWorker, IsKilledBoss, RewardPool, Names, IsToldToQuests)
};
class DungeonLootManager final : public BaseDataManager<DungeonLoot> {};

// Of one play scene.
class DungeonGameState final : public IInitializable {
public:
    DungeonGameState(SignalBus& signals, TransactionManager& transactions, InventoryManager& inventory,
                     PoolSampler& pools, DungeonLootManager& loot, GameSoundServices& sounds,
                     WayfarWorldController& worlds)
        : signals(signals), transactions(transactions), inventory(inventory), pools(pools), loot(loot), sounds(sounds),
          worlds(worlds) {}
    void Initialize() override;

    // ---- The run
    bool IsOnDungeon = false;     // its scene is there
    bool ExploreBossRoom = false; // the hero is in a room with a boss: the way out waits for the boss's bar
    bool IsShowPopup = false;     // its end has begun
    Entity DungeonEntity;         // of the scene
    std::string CurrentDungeonId; // the row of the table "DungeonRoom"; empty: none
    std::shared_ptr<Game::CachedRequestRoom> CachedRequestRoom; // none before the first room

    bool IsKilledBoss() const { return loot.Data->IsKilledBoss; } // it is won
    bool HasWorker() const { return loot.Data->HasWorker; }
    void SetWorker(bool hasWorker) { loot.Data->HasWorker = hasWorker; }
    void SetDungeonState(bool isOnDungeon); // a run begins, or is over
    void OnComplete();                      // it is won
    Task<> ShowResultSoon();                // and the player shall see it; whoever has fallen is asked first
    void ShowResult();
    void Clear();

    // ---- Its rooms
    void CountingEnemyInDungeon(const std::string& roomId, int required); // more of them
    bool KillEnemyInDungeonRoom(const std::string& roomId, int kills);    // true: nobody is left there
    bool IsFinishRoom(const std::string& roomId) const { return progress.IsFinished(roomId); }
    void ForceFinishRoom(const std::string& roomId) { progress.ForceFinish(roomId); }
    int GetCurrentEnemyKillCount(const std::string& roomId) const { return progress.GetCurrentEnemyKillCount(roomId); }
    int GetTotalEnemyCount(const std::string& roomId) const { return progress.GetTotalEnemyCount(roomId); }

    // ---- What it gives
    AssetList GetListRewardAssets(bool allowAddItemAssets) const; // with the things that were found: to show it
    const DungeonLoot& GetCachedLootSnapshot() const { return *loot.Data; }
    void AddItemBackToStorage(); // all of it is the player's now

    // Asks the world to bring the hero home. Quests hear of a run that was won, also when he has fallen with the boss.
    void RequestOutDungeon(bool grantReward);

private:
    void HandleCollectItem(const CollectItemSignal& found);
    void DrawRewardPool();
    void TellQuests();

    SignalBus& signals;
    TransactionManager& transactions;
    InventoryManager& inventory;
    PoolSampler& pools;
    DungeonLootManager& loot;
    GameSoundServices& sounds;
    WayfarWorldController& worlds;
    DungeonProgressState progress;
    bool isEndSeen = false; // the player has seen its result, or is on his way home
    Subscriptions subscriptions;
    CancelSource lifetime;
};

} // namespace Game
