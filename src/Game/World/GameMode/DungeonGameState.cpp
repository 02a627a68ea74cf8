/*
 * Tracks a dungeon run from entry to payout: kills per room, collected loot, the victory and the
 * result screen. Loot and victory are in a saved record, so Initialize can pay out a run that was
 * cut short. During a run HandleCollectItem fills the record, OnComplete marks the win and draws
 * the reward pool, and ShowResultSoon opens the result, whose callback requests the way out.
 * AddItemBackToStorage pays the loot and must run before SetDungeonState or Clear, which empty the
 * record without paying.
 */
#include "Game/World/GameMode/DungeonGameState.h"

#include "Engine/Async/Loop.h"
#include "Foundation/EntityCore/GameState.h"
#include "Foundation/REDIzar/StatSystems/Stats.h"
#include "Foundation/ToolsCollection/TransactionManager.h"
#include "Game/Data/Constants/Assets.h"
#include "Game/Data/Constants/Locations.h"
#include "Game/Rules/QuestModule/Signals.h"
#include "Game/Rules/Services/AssetKinds.h"
#include "Game/Rules/Services/PoolSampler.h"
#include "Game/Rules/Services/Signals.h"
#include "Game/Rules/Sound/GameSoundServices.h"
#include "Game/Rules/UserData/InventoryManager.h"
#include "Game/World/CommonSystems/Components.h"
#include "Game/World/GameMode/GameMode.h"
#include "Game/World/WorldController/WayfarWorldController.h"
#include "Kit/DataManager/HandleLocalDataServices.h"

namespace Game {

SAVED_RECORD(DungeonLoot)

// ---- Rooms

void DungeonProgressState::AddRequirement(const std::string& roomId, int required) {
    // The first call creates the room, and later calls add to it: two spawners with 3 and 4
    // enemies require 7 kills.
    if (!roomId.empty()) rooms[roomId].RequireValue += required;
}

// The return value tells whether the room is known, finishRoom whether it is finished. With 5
// required and 3 killed, 2 more finish it, and any further kill reports it finished again. Kills
// in an unknown room are not kept.
bool DungeonProgressState::TryRegisterKill(const std::string& roomId, int kills, bool& finishRoom) {
    auto room = rooms.find(roomId);
    finishRoom = false;
    if (room == rooms.end()) return false;
    room->second.CurrentValue += kills;
    finishRoom = IsFinished(roomId);
    return true;
}

bool DungeonProgressState::IsFinished(const std::string& roomId) const {
    auto room = rooms.find(roomId);
    // An unknown room is never finished, but a known one that requires 0 is finished at once.
    return room != rooms.end() && room->second.CurrentValue >= room->second.RequireValue;
}

int DungeonProgressState::GetCurrentEnemyKillCount(const std::string& roomId) const {
    auto room = rooms.find(roomId);
    return room == rooms.end() ? 0 : room->second.CurrentValue;
}

int DungeonProgressState::GetTotalEnemyCount(const std::string& roomId) const {
    auto room = rooms.find(roomId);
    return room == rooms.end() ? 0 : room->second.RequireValue;
}

void DungeonGameState::CountingEnemyInDungeon(const std::string& roomId, int required) {
    progress.AddRequirement(roomId, required);
    // The count changes for any room, but the signal is only for the room the hero is in.
    if (CachedRequestRoom && CachedRequestRoom->RoomId == roomId) signals.Fire(DungeonEnemyCountChangedSignal{roomId});
}

bool DungeonGameState::KillEnemyInDungeonRoom(const std::string& roomId, int kills) {
    bool isFinished = false;
    if (progress.TryRegisterKill(roomId, kills, isFinished)) signals.Fire(DungeonEnemyCountChangedSignal{roomId});
    return isFinished;
}

// ---- The run

void DungeonGameState::Initialize() {
    GameModeManager::CurrentGameMode = EGameMode::Normal;
    subscriptions += signals.Subscribe<CollectItemSignal>([this](const auto& found) { HandleCollectItem(found); });
    // ShowResult fires this signal too, so opening the result also ends any other wait in
    // ShowResultSoon.
    subscriptions += signals.Subscribe<OpenDungeonResultPopupSignal>([this] { isEndSeen = true; });
    if (!GetListRewardAssets(true).empty() || IsKilledBoss()) { // the program was closed during a run
        AddItemBackToStorage();
        *loot.Data = {};
    }
    // The exchange empties the saved map before the loop, so the items are returned only once and
    // adding them can't disturb the iteration.
    for (const auto& [id, item] : std::exchange(inventory.Data->DroppedOnce, {}))
        inventory.AddItemToStorage(item, StaticValue::Location::Wayfar, true);
}

void DungeonGameState::SetDungeonState(bool isOnDungeon) {
    ExploreBossRoom = false;
    IsOnDungeon = isOnDungeon;
    IsShowPopup = isEndSeen = false;
    *loot.Data = {};
}

void DungeonGameState::OnComplete() {
    loot.Data->IsKilledBoss = true;
    const auto& travel = worlds.WorldInstance()->GetSingle<TravelStateData>();
    // Kept in the saved record because TellQuests may run only after a restart, without this run's
    // TravelStateData.
    loot.Data->Names = {travel.SpawnerId.ToString(), travel.ModeId.ToString()};
    // Drawn before the signal and the save, so that both already include the rewards.
    DrawRewardPool();
    signals.Fire<OnCompleteDungeonSignal>();
    saves.SaveInBackground(); // a crash must not lose the victory, since the payment of the key is saved
}

// Waits while the game is paused: for the revive popup, or any other screen.
Task<> DungeonGameState::ShowResultSoon() {
    const CancelToken token = lifetime.Token();
    co_await Delay(2, token);
    auto isFree = [this] {
        // Also ends the wait when there is nothing left to show; the checks after it then drop the
        // result.
        if (!worlds.IsWorldAlive() || isEndSeen || !IsKilledBoss()) return true;
        return worlds.WorldInstance()->GetSingle<CurrentGameState>().Value == GameStates::InGame;
    };
    co_await Until(isFree, token);
    if (!worlds.IsWorldAlive()) co_return;
    // After this frame's hits, since the result pauses the game at the end of the frame. A hero whose health has just
    // reached 0 revives first; otherwise he would die on the next floor.
    worlds.WorldInstance()->CommandsAt<BeginPresentation>().Run([this](World& world) {
        // Checked again, because the run may have ended between the wait and this command.
        if (!IsOnDungeon || !IsKilledBoss() || isEndSeen) return;
        const auto* stats = world.Find<StatHashMap>(world.SingleOrNone<With<CharacterTag>>());
        // At 0 health the whole wait starts anew, including the delay. A hero without stats gets
        // the result at once.
        stats && stats->Current(StatName::Health) <= 0 ? ShowResultSoon().Forget() : ShowResult();
    });
}

void DungeonGameState::ShowResult() {
    signals.Fire(OpenDungeonResultPopupSignal{GetListRewardAssets(true), [this] { RequestOutDungeon(true); }});
}

void DungeonGameState::Clear() {
    progress.Reset();
    SetDungeonState(false);
    CurrentDungeonId.clear();
    GameModeManager::CurrentGameMode = EGameMode::Normal;
}

void DungeonGameState::RequestOutDungeon(bool grantReward) {
    // Stops a ShowResultSoon that is still waiting, so no result opens while the dungeon unloads.
    isEndSeen = true;
    World& world = *worlds.WorldInstance();
    const Entity request = world.Create(UnloadDungeonRequest{DungeonEntity});
    // Asking for the reward is not enough; without the boss kill the run is unloaded as not
    // completed.
    if (grantReward && IsKilledBoss()) world.Add(request, DungeonRewardTag{});
    TellQuests();
    sounds.ChangeBgmPriority(StaticValue::SoundString::DungeonBGM, 0);
}

void DungeonGameState::TellQuests() {
    // The flag is set before the signal is fired and is part of the record, so the win counts once
    // although both RequestOutDungeon and AddItemBackToStorage call this. Without a win the flag
    // stays untouched.
    if (!IsKilledBoss() || std::exchange(loot.Data->IsToldToQuests, true)) return;
    signals.Fire(TrackingQuestSignal{StaticValue::RequirementQuestStaticValue::CompleteDungeon, loot.Data->Names, 1});
}

// ---- Loot

void DungeonGameState::HandleCollectItem(const CollectItemSignal& found) {
    if (!IsOnDungeon) return;
    if (found.Collectible && !found.Collectible->Id.empty())
        loot.Data->Collectibles[found.Collectible->Id] = found.Collectible;
    if (!found.Currency || found.Currency->AssetId.empty()) return;
    // An id found for the first time is stored with its amount, and only repeats are added: 30 and
    // then 20 make 50. Collectibles, in contrast, are replaced when the id is the same.
    auto [place, isNew] = loot.Data->Currencies.emplace(found.Currency->AssetId, *found.Currency);
    if (!isNew) place->second.Amount += found.Currency->Amount;
}

void DungeonGameState::DrawRewardPool() {
    const Name pool = worlds.WorldInstance()->GetSingle<TravelStateData>().RewardPoolId;
    // A pool already drawn is kept, so a second call can't roll other rewards.
    if (pool.Empty() || !loot.Data->RewardPool.empty()) return;
    std::vector<PayoutRecord> rows;
    for (const auto& asset : pools.Sample(pool.ToString()))
        rows.emplace_back(asset->AssetId, static_cast<int>(asset->Amount), asset->AssetType);
    for (const auto& asset : transactions.GetPayoutAssets(rows)) loot.Data->RewardPool.push_back(*asset);
}

// Builds new assets on each call, so changing the list leaves the record as it is. The flag adds
// the collectibles for display; the payout leaves them out because AddItemBackToStorage stores
// them one by one.
AssetList DungeonGameState::GetListRewardAssets(bool allowAddItemAssets) const {
    AssetList assets;
    if (allowAddItemAssets) {
        for (const auto& [id, thing] : loot.Data->Collectibles) {
            auto asset = std::make_shared<ItemAsset>(thing->BlueprintId, 1.f, EnumText(thing->PayloadType()));
            asset->Rarity = thing->Rarity;
            asset->InitialLevel = thing->GetInitialLevel();
            assets.push_back(asset);
        }
    }
    for (const auto& [id, money] : loot.Data->Currencies) assets.push_back(std::make_shared<Asset>(money));
    if (HasWorker())
        assets.push_back(std::make_shared<Asset>("Poi_resecure_worker", 1.f, StaticValue::AssetDefaultType::Worker));
    for (const Asset& reward : loot.Data->RewardPool) {
        auto found = std::ranges::find_if(assets, [&](const auto& asset) {
            return asset->AssetId == reward.AssetId && asset->AssetType == reward.AssetType;
        });
        // Only currencies are merged; other rewards with the same id and type stay separate
        // entries.
        if (found != assets.end() && reward.AssetType == StaticValue::AssetDefaultType::Currency)
            (*found)->Amount += reward.Amount; // merged with what was picked up
        else
            assets.push_back(std::make_shared<Asset>(reward));
    }
    // Rounded down after merging: 12.6 picked up and 5.7 from the pool give 18, while rounding
    // each first would give 17.
    for (const auto& asset : assets) asset->Amount = std::floor(asset->Amount); // the player gets no fractions
    return assets;
}

void DungeonGameState::AddItemBackToStorage() {
    TellQuests(); // a won floor or stage counts, also when the player continues without going home
    for (const auto& [id, thing] : loot.Data->Collectibles) {
        if (auto item = std::dynamic_pointer_cast<Item>(thing)) {
            inventory.AddItemToStorage(item, StaticValue::Location::Dungeon, true);
        } else if (auto ticket = std::dynamic_pointer_cast<Ticket>(thing)) {
            inventory.AddExpeditionTicket(ticket);
        }
    }
    // The list is built before the record is emptied below, so the payout running in the
    // background doesn't depend on it.
    transactions.ReceivePayouts({StaticValue::Location::Dungeon, GetListRewardAssets(false)}, true).Forget();
    // Emptied so that a second call pays nothing twice. The victory, its names and the quest flag
    // stay, since RequestOutDungeon may still need them.
    loot.Data->Collectibles.clear();
    loot.Data->Currencies.clear();
    loot.Data->HasWorker = false;
    loot.Data->RewardPool.clear();
}

} // namespace Game
