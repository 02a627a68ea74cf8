#pragma once
// Town production, computed on demand: the time since the last call, offline time included, becomes whole cycles, as
// many as the inputs allow.
//
//     service.RefreshCrafter(crafter, mine);                  // finished jobs are in mine.WaitingCraftPayouts

#include "Foundation/ToolsCollection/Requirements.h"
#include "Foundation/ToolsCollection/TransactionManager.h"
#include "Game/Rules/TownModel/Types.h"

namespace Game {

class ResourceGenerateService {
public:
    ResourceGenerateService(TransactionManager& transactions, RequirementService& requirements, SignalBus& signals)
        : transactions(transactions), requirements(requirements), signals(signals) {}

    // ---- Generators, which produce continuously
    void RefreshGenerate(DateTime now, ResourceGenerator& generator, BuildingType& building, bool isLimitOneCycle,
                         bool isRequireWorker);
    void FinishItemSalvage(ItemSalvageBuilding& building); // finishes the whole salvage queue at once

    // ---- Crafters, which produce on request
    void RefreshCrafter(ResourceCrafterData& crafter, BuildingType& building);
    void CreateNewCraftRequest(int cycles, ResourceCrafterData& crafter, BuildingType& building); // takes the inputs
    void CancelCraftRequests(ResourceCrafterData& crafter, BuildingType& building);               // refunds all inputs
    bool ReduceResourceCrafterTime(ResourceCrafterData& crafter, BuildingType& building, float seconds);
    static double GetResourceCrafterQueueTimeLeft(const ResourceCrafterData& crafter,
                                                  const std::vector<ResourceCrafterJob>& jobs, DateTime now);

    // ---- Input and output of a cycle
    static int GetInputAmount(int input, const ResourceGenerator& generator);
    static int GetInputAmount(int input, const ResourceCrafterData& crafter); // at least 1
    // Fractions are carried over until they make a whole unit.
    static int GetOutputAmountWithRemainder(int output, const std::string& assetId, const GeneratorRates& rates,
                                            ResourceCrafterData& remainders);
    static int PreviewOutputAmountWithRemainder(int output, const std::string& assetId, const GeneratorRates& rates,
                                                const ResourceCrafterData& remainders);
    template<class Producer> bool IsEnoughInput(int cycles, const Producer& producer) const;
    template<class Producer> int BinarySearchCycle(int most, const Producer& producer) const; // most that can be paid

    void AnimateBuilding(ResourceBuildingType type) const;

private:
    template<class Producer> static std::vector<CostRecord> Costs(int cycles, const Producer& producer);
    void Pay(std::vector<CostRecord> costs, ResourceBuildingType type);
    void MakeResourceGeneratorPayment(const ResourceGenerator& generator, int cycles, BuildingType& building);
    static void Store(std::vector<PayoutRecord>& waiting, const PayoutRecord& payout);

    TransactionManager& transactions;
    RequirementService& requirements;
    SignalBus& signals;
};

std::string BuildingLocation(ResourceBuildingType type);                        // tag of its transactions
void TellPayouts(SignalBus& signals, const std::vector<PayoutRecord>& payouts); // signals for quests

} // namespace Game
