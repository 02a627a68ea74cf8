#pragma once
// State of the current dungeon run, shared by screens and systems: room, enemy counts, loot, completion. Systems write
// it, screens read it, both may request to leave.
//
//     dungeon.CountingEnemyInDungeon("Roots", 6);
//     if (dungeon.KillEnemyInDungeonRoom("Roots", 1)) OpenPortals();
//     signals.Fire(OpenDungeonResultPopupSignal{dungeon.GetListRewardAssets(true), [&] { dungeon.RequestOutDungeon(true); }});
//
// The player keeps the loot however the run ends. It is added when he leaves, or at the next start if the program was
// closed during the run.

#include "Engine/Async/Task.h"
#include "Engine/Inject/SignalBus.h"
#include "Game/Rules/UserData/Collectibles.h"
#include "Game/World/GameMode/Components.h"
#include "Kit/DataManager/BaseDataManager.h"

namespace Foundation {
class TransactionManager;
}
namespace Kit {
class IHandleLocalDataServices;
}

namespace Game {

class GameSoundServices;
class InventoryManager;
class PoolSampler;
class WayfarWorldController;
struct CollectItemSignal;

// The hero's current or next room.
struct CachedRequestRoom {
    std::string RoomId;
    std::shared_ptr<Game::PlayerEnterRoomRequest> PlayerEnterRoomRequest;
};

// Killed and required enemies by room.
class DungeonProgressState {
public:
    void AddRequirement(const std::string& roomId, int required);
    // Returns whether the room is known.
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

// Loot of the current run. Saved with the profile, so that nothing is lost when the program is closed during a run.
struct DungeonLoot {
    OrderedMap<std::string, std::shared_ptr<IDroppedCollectible>> Collectibles; // by item id
    OrderedMap<std::string, Asset> Currencies;
    bool HasWorker = false; // a captive was rescued
    bool IsKilledBoss = false;
    std::vector<Asset> RewardPool;  // drawn when the boss dies
    std::vector<std::string> Names; // ids under which quests know the run: gate, dungeon
    bool IsToldToQuests = false;    // quests were informed of the victory
    REFLECT(DungeonLoot, Collectibles, Currencies, HasWorker, IsKilledBoss, RewardPool, Names, IsToldToQuests)
};
class DungeonLootManager final : public BaseDataManager<DungeonLoot> {};

// One instance per play scene.
class DungeonGameState final : public IInitializable {
public:
    DungeonGameState(SignalBus& signals, TransactionManager& transactions, InventoryManager& inventory,
                     PoolSampler& pools, DungeonLootManager& loot, GameSoundServices& sounds,
                     WayfarWorldController& worlds, IHandleLocalDataServices& saves)
        : signals(signals), transactions(transactions), inventory(inventory), pools(pools), loot(loot), sounds(sounds),
          worlds(worlds), saves(saves) {}
    void Initialize() override;

    // ---- The run
    bool IsOnDungeon = false;     // a dungeon scene is loaded
    bool ExploreBossRoom = false; // the hero is in a boss room: the way out waits for the boss's introduction
    bool IsShowPopup = false;     // the end of the run has begun
    Entity DungeonEntity;         // the loaded scene
    std::string CurrentDungeonId; // row of the table "DungeonRoom"; empty: none
    std::shared_ptr<Game::CachedRequestRoom> CachedRequestRoom; // null before the first room

    bool IsKilledBoss() const { return loot.Data->IsKilledBoss; } // the run is won
    bool HasWorker() const { return loot.Data->HasWorker; }
    void SetWorker(bool hasWorker) { loot.Data->HasWorker = hasWorker; }
    void SetDungeonState(bool isOnDungeon); // at the beginning and the end of a run
    void OnComplete();                      // the run is won: saves victory, reward and progress
    Task<> ShowResultSoon();                // after 2 s, and after an open revive popup
    void ShowResult();
    void Clear();

    // ---- Rooms
    void CountingEnemyInDungeon(const std::string& roomId, int required); // adds to the required kills
    bool KillEnemyInDungeonRoom(const std::string& roomId, int kills);    // true: all enemies of the room are dead
    bool IsFinishRoom(const std::string& roomId) const { return progress.IsFinished(roomId); }
    void ForceFinishRoom(const std::string& roomId) { progress.ForceFinish(roomId); }
    int GetCurrentEnemyKillCount(const std::string& roomId) const { return progress.GetCurrentEnemyKillCount(roomId); }
    int GetTotalEnemyCount(const std::string& roomId) const { return progress.GetTotalEnemyCount(roomId); }

    // ---- Loot
    AssetList GetListRewardAssets(bool allowAddItemAssets) const; // with the found items: for display
    const DungeonLoot& GetCachedLootSnapshot() const { return *loot.Data; }
    void AddItemBackToStorage(); // gives the player the whole loot

    // Requests the way home. Also completes the quest task of a won run, even if the hero died together with the boss.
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
    IHandleLocalDataServices& saves;
    DungeonProgressState progress;
    bool isEndSeen = false; // the result was shown, or the hero is leaving
    Subscriptions subscriptions;
    CancelSource lifetime;
};

} // namespace Game
