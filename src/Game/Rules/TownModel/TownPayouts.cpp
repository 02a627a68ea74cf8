// Payment, payout and requirement services of the town.
#include "Engine/Base/Log.h"
#include "Game/Data/Constants/Assets.h"
#include "Game/Data/Constants/LocalizeKeys.h"
#include "Game/Data/Constants/Payouts.h"
#include "Game/Rules/Services/AssetKinds.h"
#include "Game/Rules/TownModel/MinerManager.h"
#include "Game/Rules/TownModel/ResourceGeneratorManager.h"
#include "Game/Rules/TownModel/TownModel.h"
#include "Game/Rules/UserData/InventoryManager.h"
#include "Game/Rules/UserData/OneCallServices.h"

namespace Game {

namespace {

// A name that matches no enumerator becomes Unknown instead of failing, so callers go on with a
// type of Unknown.
ResourceBuildingType BuildingTypeOf(const std::string& name) {
    const auto type = EnumValue(TypeOf<ResourceBuildingType>(), name);
    return type ? static_cast<ResourceBuildingType>(*type) : ResourceBuildingType::Unknown;
}

using Rate = float GeneratorRates::*;

// True only when each generator of the type has at least value left in the chosen rate. With rates
// 0.3 and 0.1 a value of 0.2 is refused, because the second falls short. The test for an empty
// list is needed because all_of is true for no elements, and a type without generators would then
// seem able to pay.
template<Rate rate> bool HasRate(ResourceGeneratorManager& production, const std::string& buildingType, float value) {
    const auto generators = production.GetAllResourceGenerator(BuildingTypeOf(buildingType));
    return !generators.empty() &&
           std::ranges::all_of(generators, [&](const auto* generator) { return generator->*rate >= value; });
}
template<Rate rate> void LowerRate(ResourceGeneratorManager& production, const std::string& buildingType, float value) {
    for (auto* generator : production.GetAllResourceGenerator(BuildingTypeOf(buildingType))) generator->*rate -= value;
}
// Raising is lowering by the negated amount: an amount of 0.2 subtracts -0.2. Payment and payout
// thus touch the same generators. AssetId holds the name of a building type here, not of a
// resource.
template<Rate rate> void RaiseRate(ResourceGeneratorManager& production, const Asset& asset) {
    LowerRate<rate>(production, asset.AssetId, -asset.Amount);
}

// Pays with the first item of the salvage queue.
class ItemSavagePaymentService : public IPaymentService {
public:
    ItemSavagePaymentService(InventoryManager& inventory, TownManager& towns) : inventory(inventory), towns(towns) {}
    std::string_view PaymentType() const override { return StaticValue::PaymentPayoutType::ItemSalvage; }
    // Looks at the storage only, not at the salvage queue; the amount plays no part.
    bool VerifyCost(const std::string& itemId, float) const override { return inventory.HaveItem(itemId); }
    // The item is known in two places, the salvage queue and the storage, so paying with it has to
    // clear both. The amount is ignored, since the item id alone says what is paid.
    Task<float> MakePayment(std::string itemId, float) override {
        towns.DequeueItemSalvageQueue(itemId);
        inventory.RemoveItemFromStorage(itemId, StaticValue::PaymentPayoutType::ItemSalvage);
        co_return 0;
    }

private:
    InventoryManager& inventory;
    TownManager& towns;
};

// Supplies the current value for a building level requirement. It doesn't compare that value with
// RequirementValue itself; it only reports it and words the requirement.
class BuildingLevelRequirementValidator : public IRequirementValidator {
public:
    explicit BuildingLevelRequirementValidator(TownManager& towns) : towns(towns) {}
    std::string_view Type() const override { return StaticValue::RequirementType::BuildingLevel; }
    int CurrentValue(const RequirementsRecord& record) const override {
        // RequirementId is a building id here, and false turns off the global search.
        return towns.GetMaxLevelOfBuilding(record.RequirementId, false);
    }
    std::string Describe(const RequirementsRecord& record) const override {
        return Format("Building {0} reached level {1}", record.RequirementId, record.RequirementValue);
    }

private:
    TownManager& towns;
};

void GrantMiner(MinerManager& miners, const Asset& asset) {
    // The cast gives null for an asset that is not a PoiRewardAsset. The miner is then still
    // completed, with an empty id.
    auto* place = dynamic_cast<const PoiRewardAsset*>(&asset);
    std::string minerId = place ? place->PoiId : "";
    miners.CompleteMinerAndStartCooldown(asset.AssetId, ToInt(asset.Amount), minerId);
    Log::Info("ReceivePayout {0} {1} {2}", asset.AssetId, asset.Amount, minerId);
}

} // namespace

// A payment is bound with a check and a deduction, a payout with a grant and, except for miners, a
// function for its text line. The two rates, the salvage cap and the worker cap are bound both
// ways under the same key, so what a payout adds a payment can take back. A change to one side
// needs the matching change on the other.
void InstallTownPayouts(Container& container) {
    container.BindInterfacesAndSelf<ItemSavagePaymentService, IPaymentService>();
    container.BindInterfacesAndSelf<BuildingLevelRequirementValidator, IRequirementValidator>();

    BindPayment<ResourceGeneratorManager>(container, StaticValue::PaymentPayoutType::GenerateResourceDecreaseInput,
                                          HasRate<&GeneratorRates::DecreaseInputRate>,
                                          LowerRate<&GeneratorRates::DecreaseInputRate>);
    BindPayment<ResourceGeneratorManager>(container, StaticValue::PaymentPayoutType::GenerateResourceIncreaseOutput,
                                          HasRate<&GeneratorRates::IncreaseOutputRate>,
                                          LowerRate<&GeneratorRates::IncreaseOutputRate>);
    // There is a single salvage cap for all, so the type name is left unused. With a cap of 3 a
    // value of 2 passes and leaves 1, while 4 is refused.
    BindPayment<ResourceGeneratorManager>(
        container, StaticValue::PaymentPayoutType::ItemSalvagingCap,
        [](auto& production, auto&, float value) {
            return value <= static_cast<float>(production.GetItemSalvageCap());
        },
        [](auto& production, auto&, float value) { production.IncreaseItemSalvageCap(-ToInt(value)); });
    BindPayment<WorkerManager>(
        container, StaticValue::PaymentPayoutType::WorkerCap,
        [](auto& workers, auto& type, float value) {
            return value <= static_cast<float>(workers.GetMaxWorkerCount(BuildingTypeOf(type)));
        },
        [](auto& workers, auto& type, float value) {
            // The cap goes down first, so the removal of workers already runs against the new cap.
            // Both calls get the same number: for a value of 2 the cap changes by -2 and the
            // removal is asked for 2.
            workers.IncreaseWorkerCap(BuildingTypeOf(type), -ToInt(value));
            workers.RemoveWorkerWhenDestroyBuilding(BuildingTypeOf(type), ToInt(value));
        });

    BindPayout<ResourceGeneratorManager>(
        container, StaticValue::PaymentPayoutType::GenerateResourceDecreaseInput,
        RaiseRate<&GeneratorRates::DecreaseInputRate>, [](auto& asset) {
            return PayoutLine{Texts::PayoutDecreaseInputAmount, {asset.AssetId, asset.Amount}};
        });
    BindPayout<ResourceGeneratorManager>(
        container, StaticValue::PaymentPayoutType::GenerateResourceIncreaseOutput,
        RaiseRate<&GeneratorRates::IncreaseOutputRate>, [](auto& asset) {
            return PayoutLine{Texts::PayoutIncreaseOutputAmount, {asset.AssetId, asset.Amount}};
        });
    // Counterpart of the payment above; the text needs only the amount because the cap belongs to
    // no particular type.
    BindPayout<ResourceGeneratorManager>(
        container, StaticValue::PaymentPayoutType::ItemSalvagingCap,
        [](auto& production, auto& asset) { production.IncreaseItemSalvageCap(ToInt(asset.Amount)); },
        [](auto& asset) {
            return PayoutLine{Texts::PayoutIncreaseItemSalvageCap, {asset.Amount}};
        });
    BindPayout<WorkerManager>(
        container, StaticValue::PaymentPayoutType::WorkerCap,
        [](auto& workers, auto& asset) {
            workers.IncreaseWorkerCap(BuildingTypeOf(asset.AssetId), ToInt(asset.Amount));
        },
        [](auto& asset) {
            // The amount comes before the type name here, the reverse of the rate texts. The order
            // has to fit the placeholders of the localized text.
            return PayoutLine{Texts::PayoutIncreaseWorkerCap, {asset.Amount, asset.AssetId}};
        });
    // AssetId goes to the manager as it is, without BuildingTypeOf, and the amount is not used.
    BindPayout<ResourceGeneratorManager>(
        container, StaticValue::PaymentPayoutType::UnlockCurrency,
        [](auto& production, auto& asset) { production.UnlockResourceGenerator(asset.AssetId); },
        [](auto& asset) {
            return PayoutLine{Texts::PayoutUnlockCurrency, {asset.AssetId}};
        });
    // The reduction depends on the amount alone; AssetId serves only the text.
    BindPayout<ResourceGeneratorManager>(
        container, StaticValue::PaymentPayoutType::DecreaseSalvagePeriod,
        [](auto& production, auto& asset) { production.ReducePeriod(asset.Amount); },
        [](auto& asset) {
            return PayoutLine{Texts::PayoutDecreasePeriod, {asset.AssetId, asset.Amount}};
        });
    BindPayout<ResourceGeneratorManager>(
        container, StaticValue::PaymentPayoutType::IncreaseScrap,
        [](auto& production, auto& asset) { production.IncreaseScrap(asset.Amount); },
        [](auto& asset) {
            return PayoutLine{Texts::PayoutIncreaseScrap, {asset.Amount}};
        });
    BindPayout<WorkerManager>(
        container, StaticValue::AssetDefaultType::Worker,
        [](auto& workers, auto&) { workers.AddRandomWorker(); }, // one worker, whatever the amount
        [](auto&) {
            // A fixed 1 rather than asset.Amount, so that the text agrees with the one worker
            // added above.
            return PayoutLine{Texts::PayoutAddWorker, {1}};
        });
    // Bound without a text function, unlike the payouts above.
    BindPayout<MinerManager>(container, StaticValue::AssetDefaultType::Miner, GrantMiner);
}

} // namespace Game
