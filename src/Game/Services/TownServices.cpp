// What the town takes and gives: workers, room in its queues, and better resource generators.
#include "Engine/Base/Log.h"
#include "Game/Constants/LocalizeKeys.h"
#include "Game/Constants/StaticValue.h"
#include "Game/Services/AssetKinds.h"
#include "Game/Services/OneCallServices.h"

namespace Game {

using namespace StaticValue;

namespace {

using Rate = float GeneratorRates::*;

// True when every generator of the building type has at least this rate. The test for an empty
// list is needed because all_of is true for no elements, and a town without such a building could
// then pay. Having the member as a template argument lets one function serve both rates.
template<Rate rate> bool HasRate(ITownEconomy& town, const std::string& buildingType, float value) {
    auto generators = town.GetAllResourceGenerator(buildingType);
    return !generators.empty() && std::all_of(generators.begin(), generators.end(),
                                              [&](GeneratorRates* generator) { return generator->*rate >= value; });
}
// Takes the rate from all generators of the type without checking it; HasRate is the check that
// belongs before it.
template<Rate rate> void LowerRate(ITownEconomy& town, const std::string& buildingType, float value) {
    for (GeneratorRates* generator : town.GetAllResourceGenerator(buildingType)) generator->*rate -= value;
}
// The counterpart of LowerRate for payouts: the asset's id is the building type and its amount the
// rate to add to each generator. A type without generators changes nothing.
template<Rate rate> void RaiseRate(ITownEconomy& town, const Asset& asset) {
    for (GeneratorRates* generator : town.GetAllResourceGenerator(asset.AssetId)) generator->*rate += asset.Amount;
}

// The item at the head of the town's salvage queue.
class ItemSavagePaymentService : public IPaymentService {
public:
    ItemSavagePaymentService(IItemStorage& storage, ITownEconomy& town) : storage(storage), town(town) {}
    std::string_view PaymentType() const override { return PaymentPayoutType::ItemSalvage; }
    // Asks only the storage, not the queue; the price plays no part, since the item itself is the
    // payment.
    bool VerifyCost(const std::string& itemId, float) const override { return storage.HaveItem(itemId); }
    Task<float> MakePayment(std::string itemId, float) override {
        // The item has to leave both places: the queue that holds it for salvage and the storage
        // that owns it.
        town.DequeueItemSalvageQueue(itemId);
        storage.RemoveItemFromStorage(itemId, PaymentPayoutType::ItemSalvage);
        co_return 0;
    }

private:
    IItemStorage& storage;
    ITownEconomy& town;
};

// Reports the highest level that a building has reached in the town. The record's id names the
// building and its value the level wanted; this class makes no comparison itself.
class BuildingLevelRequirementValidator : public IRequirementValidator {
public:
    explicit BuildingLevelRequirementValidator(ITownEconomy& town) : town(town) {}
    std::string_view Type() const override { return RequirementType::BuildingLevel; }
    int CurrentValue(const RequirementsRecord& record) const override {
        return town.GetMaxLevelOfBuilding(record.RequirementId);
    }
    std::string Describe(const RequirementsRecord& record) const override {
        return Format("Building {0} reached level {1}", record.RequirementId, record.RequirementValue);
    }

private:
    ITownEconomy& town;
};

void GrantMiner(ITownEconomy& town, const Asset& asset) {
    // Only a PoiRewardAsset knows its place. Another asset completes the miner as well, with an
    // empty place id.
    auto* place = dynamic_cast<const PoiRewardAsset*>(&asset);
    std::string minerId = place ? place->PoiId : "";
    town.CompleteMinerAndStartCooldown(asset.AssetId, ToInt(asset.Amount), minerId);
    Log::Info("ReceivePayout {0} {1} {2}", asset.AssetId, asset.Amount, minerId);
}

} // namespace

// Binds what the town can be charged with and what it can be given. A payment has a check and a
// deduction, a payout has a grant and mostly a line of text for the player. The two rates and the
// two caps appear on both sides with opposite signs, so a change to one side has to be matched on
// the other.
void InstallTownEconomy(Container& container) {
    container.BindInterfacesAndSelf<ItemSavagePaymentService, IPaymentService>();
    container.BindInterfacesAndSelf<BuildingLevelRequirementValidator, IRequirementValidator>();

    // The type string of the payment is the building type, which both functions use to find the
    // generators.
    BindPayment<ITownEconomy>(container, PaymentPayoutType::GenerateResourceDecreaseInput,
                              HasRate<&GeneratorRates::DecreaseInputRate>,
                              LowerRate<&GeneratorRates::DecreaseInputRate>);
    BindPayment<ITownEconomy>(container, PaymentPayoutType::GenerateResourceIncreaseOutput,
                              HasRate<&GeneratorRates::IncreaseOutputRate>,
                              LowerRate<&GeneratorRates::IncreaseOutputRate>);
    // Payable up to the whole cap. The deduction is a raise by a negative number: a price of 2
    // calls IncreaseItemSalvageCap(-2).
    BindPayment<ITownEconomy>(
        container, PaymentPayoutType::ItemSalvagingCap,
        [](auto& town, auto&, float value) { return value <= static_cast<float>(town.GetItemSalvageCap()); },
        [](auto& town, auto&, float value) { town.IncreaseItemSalvageCap(-ToInt(value)); });
    BindPayment<ITownEconomy>(
        container, PaymentPayoutType::WorkerCap,
        [](auto& town, auto& type, float value) { return value <= static_cast<float>(town.GetMaxWorkerCount(type)); },
        [](auto& town, auto& type, float value) {
            // The cap and the workers are separate: a price of 3 lowers the cap of this type by 3
            // and then asks for 3 of its workers to be removed.
            town.IncreaseWorkerCap(type, -ToInt(value));
            town.RemoveWorkerWhenDestroyBuilding(type, ToInt(value));
        });

    BindPayout<ITownEconomy>(container, PaymentPayoutType::GenerateResourceDecreaseInput,
                             RaiseRate<&GeneratorRates::DecreaseInputRate>, [](auto& asset) {
                                 // The arguments go by position, here the building type before the
                                 // amount. Their order has to fit the placeholders of the text.
                                 return PayoutLine{Localize::PayoutDecreaseInputAmount, {asset.AssetId, asset.Amount}};
                             });
    BindPayout<ITownEconomy>(container, PaymentPayoutType::GenerateResourceIncreaseOutput,
                             RaiseRate<&GeneratorRates::IncreaseOutputRate>, [](auto& asset) {
                                 return PayoutLine{Localize::PayoutIncreaseOutputAmount, {asset.AssetId, asset.Amount}};
                             });
    // Gives back what the payment of the same type takes, rounded by the same ToInt, so that the
    // two cancel out for equal amounts.
    BindPayout<ITownEconomy>(
        container, PaymentPayoutType::ItemSalvagingCap,
        [](auto& town, auto& asset) { town.IncreaseItemSalvageCap(ToInt(asset.Amount)); },
        [](auto& asset) {
            return PayoutLine{Localize::PayoutIncreaseItemSalvageCap, {asset.Amount}};
        });
    BindPayout<ITownEconomy>(
        container, PaymentPayoutType::WorkerCap,
        [](auto& town, auto& asset) { town.IncreaseWorkerCap(asset.AssetId, ToInt(asset.Amount)); },
        [](auto& asset) {
            // Here the amount comes before the worker type, the other way round than in the lines
            // for the generator rates.
            return PayoutLine{Localize::PayoutIncreaseWorkerCap, {asset.Amount, asset.AssetId}};
        });
    // Unlocking is a plain yes or no: the id names the resource, and the amount is neither used
    // nor shown.
    BindPayout<ITownEconomy>(
        container, PaymentPayoutType::UnlockCurrency,
        [](auto& town, auto& asset) { town.UnlockResourceGenerator(asset.AssetId); },
        [](auto& asset) {
            return PayoutLine{Localize::PayoutUnlockCurrency, {asset.AssetId}};
        });
    // The amount is handed over without ToInt, unlike the caps. The asset's id appears only in the
    // text; the town is not told it.
    BindPayout<ITownEconomy>(
        container, PaymentPayoutType::DecreaseSalvagePeriod,
        [](auto& town, auto& asset) { town.ReducePeriod(asset.Amount); },
        [](auto& asset) {
            return PayoutLine{Localize::PayoutDecreasePeriod, {asset.AssetId, asset.Amount}};
        });
    BindPayout<ITownEconomy>(
        container, PaymentPayoutType::IncreaseScrap, [](auto& town, auto& asset) { town.IncreaseScrap(asset.Amount); },
        [](auto& asset) {
            return PayoutLine{Localize::PayoutIncreaseScrap, {asset.Amount}};
        });
    BindPayout<ITownEconomy>(
        container, AssetDefaultType::Worker,
        [](auto& town, auto&) { town.AddRandomWorker(); }, // one, whatever the amount
        [](auto&) {
            // The line shows a fixed 1 to match the single worker granted above; showing the
            // amount would promise more.
            return PayoutLine{Localize::PayoutAddWorker, {1}};
        });
    // Miners are bound without a function for the text line.
    BindPayout<ITownEconomy>(container, AssetDefaultType::Miner, GrantMiner);
}

} // namespace Game
