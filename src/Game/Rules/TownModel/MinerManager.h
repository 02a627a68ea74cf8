/*
 * Offers the miners' cooldowns to other game code through IMinerManager and adds the payout for a
 * finished miner. The class keeps no cooldowns of its own: each call looks up the hub again and
 * works directly on the lists in it.
 */
#pragma once
// Cooldowns of mined ore. Saved with the `ResourceCrafterData` that uses the ore; without one nothing is saved.

#include "Foundation/ToolsCollection/TransactionManager.h"
#include "Game/Rules/Services/IMinerManager.h"
#include "Game/Rules/TownModel/TownManager.h"

namespace Game {

// Has no fields, because the cooldowns are stored in the hub; it only serves as the record type
// that BaseDataManager needs.
struct UserMiner {
    REFLECT(UserMiner)
};

class MinerManager final : public BaseDataManager<UserMiner>, public IMinerManager {
public:
    MinerManager(TownManager& towns, TransactionManager& transactions, SignalBus& signals)
        : towns(towns), transactions(transactions), signals(signals) {}

    void CompleteMinerAndStartCooldown(const std::string& resourceId, int amount, const std::string& minerId);
    DateTime StartMinerCooldown(const std::string& resourceId, const std::string& minerId, bool resetExisting,
                                bool fireSignal) override;
    bool HasDepletedMiner(const std::string& resourceId, const std::string& minerId) const override;
    // May correct the stored start time when it lies in the future.
    DateTime GetStartCooldownTime(const std::string& resourceId, const std::string& minerId) const override;
    void RemoveDepletedMiner(const std::string& resourceId, const std::string& minerId) override;
    int GetWorkerCount(const std::string& resourceId) const; // workers assigned to that ore

private:
    // May return null, which callers have to check.
    ExcavationHubBuilding* Hub() const {
        return towns.GetBuildingType<ExcavationHubBuilding>(ResourceBuildingType::Mining);
    }
    std::vector<DepletedMinerTracking>* Depleted(const std::string& resourceId) const; // null: no crafter uses it
    // Points into the hub's list, so it must not be kept while miners are added or removed.
    DepletedMinerTracking* Find(const std::string& resourceId, const std::string& minerId) const;

    TownManager& towns;
    TransactionManager& transactions;
    SignalBus& signals;
};

} // namespace Game
