// Payment, payout and requirement services of the town.
#include "Engine/Base/Log.h"
#include "Game/Data/Constants/Assets.h"
#include "Game/Data/Constants/LocalizeKeys.h"
#include "Game/Data/Constants/Payouts.h"
#include "Game/Rules/Services/AssetKinds.h"
#include "Game/Rules/Services/OneCallServices.h"

namespace Game {

namespace {

using Rate = float GeneratorRates::*;

// The member pointer is a template argument, so one function serves both rates. Every generator of
// the type must reach the value by itself: rates of 3 and 5 fail for 4. The check for an empty
// list is needed because all_of is true for one, which would let a town without such generators
// pay.
template<Rate rate> bool HasRate(ITownEconomy& town, const std::string& buildingType, float value) {
    auto generators = town.GetAllResourceGenerator(buildingType);
    return !generators.empty() && std::all_of(generators.begin(), generators.end(),
                                              [&](GeneratorRates* generator) { return generator->*rate >= value; });
}
// Takes the full value from each generator instead of dividing it: 5 and 6 become 3 and 4 for a
// value of 2. It checks nothing itself; HasRate is bound next to it for that.
template<Rate rate> void LowerRate(ITownEconomy& town, const std::string& buildingType, float value) {
    for (GeneratorRates* generator : town.GetAllResourceGenerator(buildingType)) generator->*rate -= value;
}
// Reverse of LowerRate for payouts, with the building type in AssetId. Without generators of that
// type it changes nothing.
template<Rate rate> void RaiseRate(ITownEconomy& town, const Asset& asset) {
    for (GeneratorRates* generator : town.GetAllResourceGenerator(asset.AssetId)) generator->*rate += asset.Amount;
}

// Pays with the first item of the salvage queue.
class ItemSavagePaymentService : public IPaymentService {
public:
    ItemSavagePaymentService(IItemStorage& storage, ITownEconomy& town) : storage(storage), town(town) {}
    std::string_view PaymentType() const override { return StaticValue::PaymentPayoutType::ItemSalvage; }
    // The id alone names the price, so the amount is ignored here and in MakePayment.
    bool VerifyCost(const std::string& itemId, float) const override { return storage.HaveItem(itemId); }
    // The id is taken by value because a coroutine keeps its own copy of such a parameter, while a
    // reference could dangle after a suspension.
    Task<float> MakePayment(std::string itemId, float) override {
        town.DequeueItemSalvageQueue(itemId);
        storage.RemoveItemFromStorage(itemId, StaticValue::PaymentPayoutType::ItemSalvage);
        co_return 0;
    }

private:
    IItemStorage& storage;
    ITownEconomy& town;
};

// Supplies the current level and the text for a building requirement. RequirementId names the
// building; RequirementValue appears only in the text and isn't compared here.
class BuildingLevelRequirementValidator : public IRequirementValidator {
public:
    explicit BuildingLevelRequirementValidator(ITownEconomy& town) : town(town) {}
    std::string_view Type() const override { return StaticValue::RequirementType::BuildingLevel; }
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
    // Only a PoiRewardAsset carries the id of a place. Any other asset still completes a miner,
    // with an empty id.
    auto* place = dynamic_cast<const PoiRewardAsset*>(&asset);
    std::string minerId = place ? place->PoiId : "";
    town.CompleteMinerAndStartCooldown(asset.AssetId, ToInt(asset.Amount), minerId);
    Log::Info("ReceivePayout {0} {1} {2}", asset.AssetId, asset.Amount, minerId);
}

} // namespace

// Registers the town's services by type. A payment consists of a check and a deduction, a payout
// of a grant and, except for miners, a line of text. Four types are bound on both sides, and there
// the payout raises what the payment lowers, so a change to one side usually needs the same change
// on the other.
void InstallTownEconomy(Container& container) {
    container.BindInterfacesAndSelf<ItemSavagePaymentService, IPaymentService>();
    container.BindInterfacesAndSelf<BuildingLevelRequirementValidator, IRequirementValidator>();

    BindPayment<ITownEconomy>(container, StaticValue::PaymentPayoutType::GenerateResourceDecreaseInput,
                              HasRate<&GeneratorRates::DecreaseInputRate>,
                              LowerRate<&GeneratorRates::DecreaseInputRate>);
    BindPayment<ITownEconomy>(container, StaticValue::PaymentPayoutType::GenerateResourceIncreaseOutput,
                              HasRate<&GeneratorRates::IncreaseOutputRate>,
                              LowerRate<&GeneratorRates::IncreaseOutputRate>);
    // Paying 2 with a cap of 5 passes the check and adds -2. The check compares the unconverted
    // value, the deduction uses the whole number from ToInt.
    BindPayment<ITownEconomy>(
        container, StaticValue::PaymentPayoutType::ItemSalvagingCap,
        [](auto& town, auto&, float value) { return value <= static_cast<float>(town.GetItemSalvageCap()); },
        [](auto& town, auto&, float value) { town.IncreaseItemSalvageCap(-ToInt(value)); });
    // The cap is kept for each building type, so the type goes to the check as well as to the
    // deduction.
    BindPayment<ITownEconomy>(
        container, StaticValue::PaymentPayoutType::WorkerCap,
        [](auto& town, auto& type, float value) { return value <= static_cast<float>(town.GetMaxWorkerCount(type)); },
        [](auto& town, auto& type, float value) {
            // A lower cap also costs workers: paying 2 changes the cap by -2 and asks for the
            // removal of 2 workers of that type.
            town.IncreaseWorkerCap(type, -ToInt(value));
            town.RemoveWorkerWhenDestroyBuilding(type, ToInt(value));
        });

    BindPayout<ITownEconomy>(container, StaticValue::PaymentPayoutType::GenerateResourceDecreaseInput,
                             RaiseRate<&GeneratorRates::DecreaseInputRate>, [](auto& asset) {
                                 // The arguments are positional, so their order must fit the
                                 // localized text: here the id precedes the amount.
                                 return PayoutLine{Texts::PayoutDecreaseInputAmount, {asset.AssetId, asset.Amount}};
                             });
    BindPayout<ITownEconomy>(container, StaticValue::PaymentPayoutType::GenerateResourceIncreaseOutput,
                             RaiseRate<&GeneratorRates::IncreaseOutputRate>, [](auto& asset) {
                                 return PayoutLine{Texts::PayoutIncreaseOutputAmount, {asset.AssetId, asset.Amount}};
                             });
    // Counterpart of the payment above: an amount of 2 adds 2 to the cap.
    BindPayout<ITownEconomy>(
        container, StaticValue::PaymentPayoutType::ItemSalvagingCap,
        [](auto& town, auto& asset) { town.IncreaseItemSalvageCap(ToInt(asset.Amount)); },
        [](auto& asset) {
            return PayoutLine{Texts::PayoutIncreaseItemSalvageCap, {asset.Amount}};
        });
    BindPayout<ITownEconomy>(
        container, StaticValue::PaymentPayoutType::WorkerCap,
        [](auto& town, auto& asset) { town.IncreaseWorkerCap(asset.AssetId, ToInt(asset.Amount)); },
        [](auto& asset) {
            // Amount first here, unlike in the lines for the rates.
            return PayoutLine{Texts::PayoutIncreaseWorkerCap, {asset.Amount, asset.AssetId}};
        });
    // AssetId selects what is unlocked; the amount plays no part.
    BindPayout<ITownEconomy>(
        container, StaticValue::PaymentPayoutType::UnlockCurrency,
        [](auto& town, auto& asset) { town.UnlockResourceGenerator(asset.AssetId); },
        [](auto& asset) {
            return PayoutLine{Texts::PayoutUnlockCurrency, {asset.AssetId}};
        });
    // The amount is passed on without ToInt, so fractions are kept up to the call. AssetId is used
    // only in the text.
    BindPayout<ITownEconomy>(
        container, StaticValue::PaymentPayoutType::DecreaseSalvagePeriod,
        [](auto& town, auto& asset) { town.ReducePeriod(asset.Amount); },
        [](auto& asset) {
            return PayoutLine{Texts::PayoutDecreasePeriod, {asset.AssetId, asset.Amount}};
        });
    // Also passes the amount unconverted; AssetId isn't used at all.
    BindPayout<ITownEconomy>(
        container, StaticValue::PaymentPayoutType::IncreaseScrap,
        [](auto& town, auto& asset) { town.IncreaseScrap(asset.Amount); },
        [](auto& asset) {
            return PayoutLine{Texts::PayoutIncreaseScrap, {asset.Amount}};
        });
    BindPayout<ITownEconomy>(
        container, StaticValue::AssetDefaultType::Worker,
        [](auto& town, auto&) { town.AddRandomWorker(); }, // one worker, whatever the amount
        [](auto&) {
            // Fixed at 1 to agree with the grant, which ignores the amount.
            return PayoutLine{Texts::PayoutAddWorker, {1}};
        });
    // Bound without a line of text; GrantMiner writes to the log instead.
    BindPayout<ITownEconomy>(container, StaticValue::AssetDefaultType::Miner, GrantMiner);
}

} // namespace Game
