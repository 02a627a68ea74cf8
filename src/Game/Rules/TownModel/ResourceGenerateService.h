#pragma once
// The arithmetic of the town. Nothing ticks: whoever wants to know how things stand asks for them to be brought up to
// now, and the time that has passed becomes whole cycles, as many as could be paid for.
//
//     service.RefreshCrafter(crafter, mine);                  // finished jobs lie in mine.WaitingCraftPayouts

#include "Foundation/ToolsCollection/Requirements.h"
#include "Foundation/ToolsCollection/TransactionManager.h"
#include "Game/Rules/TownModel/Types.h"

namespace Game {

class ResourceGenerateService {
public:
    ResourceGenerateService(TransactionManager& transactions, RequirementService& requirements, SignalBus& signals)
        : transactions(transactions), requirements(requirements), signals(signals) {}

    // ---- Those that produce by themselves
    void RefreshGenerate(DateTime now, ResourceGenerator& generator, BuildingType& building, bool isLimitOneCycle,
                         bool isRequireWorker);
    void FinishItemSalvage(ItemSalvageBuilding& building); // all of it, at once

    // ---- Those that are told to
    void RefreshCrafter(ResourceCrafterData& crafter, BuildingType& building);
    void CreateNewCraftRequest(int cycles, ResourceCrafterData& crafter, BuildingType& building); // pays for it
    void CancelCraftRequests(ResourceCrafterData& crafter, BuildingType& building); // all that was paid comes back
    bool ReduceResourceCrafterTime(ResourceCrafterData& crafter, BuildingType& building, float seconds);
    static double GetResourceCrafterQueueTimeLeft(const ResourceCrafterData& crafter,
                                                  const std::vector<ResourceCrafterJob>& jobs, DateTime now);

    // ---- What a cycle takes and gives
    static int GetInputAmount(int input, const ResourceGenerator& generator);
    static int GetInputAmount(int input, const ResourceCrafterData& crafter); // at least one
    // Parts of a unit are kept until they are a whole one.
    static int GetOutputAmountWithRemainder(int output, const std::string& assetId, const GeneratorRates& rates,
                                            ResourceCrafterData& remainders);
    static int PreviewOutputAmountWithRemainder(int output, const std::string& assetId, const GeneratorRates& rates,
                                                const ResourceCrafterData& remainders);
    template<class Producer> bool IsEnoughInput(int cycles, const Producer& producer) const;
    template<class Producer> int BinarySearchCycle(int most, const Producer& producer) const; // that can be paid for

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

std::string BuildingLocation(ResourceBuildingType type);                        // of its transactions
void TellPayouts(SignalBus& signals, const std::vector<PayoutRecord>& payouts); // to quests that ask for resources

} // namespace Game
