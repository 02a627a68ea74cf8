/*
 * Tracks which miners are mined out and since when, and pays for the ore they gave. The entries
 * live in the excavation hub's data, grouped by the crafter that uses the resource, so nearly all
 * methods go through Depleted or Find to reach them. Without a hub or a matching crafter, reading
 * finds nothing and starting a cooldown stores nothing.
 */
#include "Game/Rules/TownModel/MinerManager.h"

#include "Game/Rules/QuestModule/Signals.h"
#include "Game/Rules/TownModel/Signals.h"

namespace Game {

SAVED_RECORD(UserMiner)

namespace Deed = StaticValue::RequirementQuestStaticValue;

std::vector<DepletedMinerTracking>* MinerManager::Depleted(const std::string& resourceId) const {
    ExcavationHubBuilding* hub = Hub();
    const std::string crafter = hub ? hub->GetGeneratorCrafterDataId(resourceId) : "";
    // The lookup creates an empty list for a crafter seen for the first time, so even a mere query
    // may add a key to the hub's data.
    return crafter.empty() ? nullptr : &hub->DepletedMinertrackings[crafter];
}
DepletedMinerTracking* MinerManager::Find(const std::string& resourceId, const std::string& minerId) const {
    auto* depleted = Depleted(resourceId);
    if (!depleted) return nullptr;
    auto found = std::ranges::find(*depleted, minerId, &DepletedMinerTracking::MinerId);
    return found == depleted->end() ? nullptr : &*found;
}

void MinerManager::CompleteMinerAndStartCooldown(const std::string& resourceId, int amount,
                                                 const std::string& minerId) {
    // Without a hub nothing is paid, started or signalled.
    if (!Hub()) return;
    AssetList mined{std::make_shared<Asset>(resourceId, static_cast<float>(amount), PaymentTypes::Currency)};
    transactions.ReceivePayouts(TransactionResult("mine", std::move(mined))).Forget();
    // A cooldown that is already running keeps its start time.
    StartMinerCooldown(resourceId, minerId, false, true);
    // One finished miner counts for two kinds of quest: the claim and the start of mining.
    signals.Fire(TrackingQuestSignal{Deed::ClaimMiner, {resourceId}, 1});
    signals.Fire(TrackingQuestSignal{Deed::StartMiningMiner, {resourceId}, 1});
}

// Returns the start that is in force. A new miner, or a known one with resetExisting, starts now;
// a known one without it keeps its old start and fires no signal.
DateTime MinerManager::StartMinerCooldown(const std::string& resourceId, const std::string& minerId, bool resetExisting,
                                          bool fireSignal) {
    const DateTime now = Clock::UtcNow();
    auto* depleted = Depleted(resourceId);
    // Still returns the current time, although nothing is recorded.
    if (minerId.empty() || !depleted) return now;
    auto known = std::ranges::find(*depleted, minerId, &DepletedMinerTracking::MinerId);
    if (known == depleted->end())
        depleted->push_back({now, minerId});
    else if (resetExisting)
        known->StartTime = now;
    else
        return known->StartTime;
    if (fireSignal) signals.Fire(SetMinerCoolDownSignal{minerId});
    return now;
}

bool MinerManager::HasDepletedMiner(const std::string& resourceId, const std::string& minerId) const {
    return Find(resourceId, minerId) != nullptr;
}
DateTime MinerManager::GetStartCooldownTime(const std::string& resourceId, const std::string& minerId) const {
    DepletedMinerTracking* depleted = Find(resourceId, minerId);
    // A date far in the past stands for a miner without an entry, so the time elapsed since then
    // is very long instead of zero.
    if (!depleted) return DateTime(1899, 12, 30);
    // The correction is also stored, despite the const method. A start at 12:00 read at 11:00
    // becomes 11:00, so the cooldown lasts no longer than its normal length from there.
    return depleted->StartTime = std::min(depleted->StartTime, Clock::UtcNow()); // the clock may have been set back
}
void MinerManager::RemoveDepletedMiner(const std::string& resourceId, const std::string& minerId) {
    auto* depleted = Depleted(resourceId);
    if (depleted) std::erase_if(*depleted, [&](const auto& miner) { return miner.MinerId == minerId; });
}
int MinerManager::GetWorkerCount(const std::string& resourceId) const {
    ExcavationHubBuilding* hub = Hub();
    const auto* crafter = hub ? hub->GetResourceCrafterData(hub->GetGeneratorCrafterDataId(resourceId)) : nullptr;
    return crafter ? crafter->WorkerCount : 0;
}

} // namespace Game
