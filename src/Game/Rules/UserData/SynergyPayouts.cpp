/*
 * Counts something the player has, such as placed items with a trait or empty backpack cells, and
 * turns that count into stat bonus records. Each payout service supplies only its own count; the
 * shared base divides it by the table's CalculateValue, and DynamicModifierHelper repeats the
 * bonus that many times. The services keep references and no counts of their own, so each call
 * counts again from the current state. The walk over placed items is shared with a requirement
 * validator, so requirements and bonuses count a trait in the same way.
 */
#include "Game/Rules/UserData/SynergyPayouts.h"

#include "Engine/Entities/Worlds.h"
#include "Game/Data/Constants/Payouts.h"
#include "Game/Rules/Services/NewId.h"
#include "Game/Rules/UserData/InventoryManager.h"
#include "Game/Rules/UserData/SynergyManager.h"
#include "Game/Rules/UserData/UserDataManager.h"

namespace Game {

// Builds the records for one grant, then appends that batch once per multiplier step. Ids are made
// while the batch is built, so the copies of a record share its Id. With three stats in
// AllStatSynergy and a multiplier of 2 the result has six records, in the order a b c a b c, with
// three different ids.
std::vector<BonusStatRecord> DynamicModifierHelper::GetDynamicModifier(int multiplier,
                                                                       const SynergyAsset& asset) const {
    std::vector<BonusStatRecord> once, all;
    auto add = [&](const std::string& statId) {
        BonusStatRecord bonus;
        bonus.Id = NewGuid();
        bonus.PoolLevel = 1;
        bonus.TargetType = asset.TargetType;
        bonus.TargetId = asset.TargetId;
        bonus.IsDynamicBonus = true;
        bonus.DynamicStatId = statId;
        bonus.DynamicValue = asset.ModifierValue;
        // Stats that are percentages grow by percentage points, others in relation to their value.
        bonus.IsDynamicPercent = !stats.GetDataById(statId).IsPercentageStatCharacter;
        once.push_back(bonus);
    };
    // A multiplier of zero or less grants nothing, and returning here also skips the stat lookups.
    if (multiplier <= 0) return all;
    if (asset.ModifierType == SyneryModifierType::AllStat) {
        // The stats come from the parameters here, so the asset's ModifierId plays no part for
        // this type.
        for (const std::string& statId : params.AllStatSynergy) add(statId);
    } else {
        add(asset.ModifierId);
    }
    for (; multiplier > 0; --multiplier) all.insert(all.end(), once.begin(), once.end());
    return all;
}

namespace {

// Calls f once for each entry of the current preset, so two placed copies of one blueprint count
// twice. An entry is passed over when its blueprint has no item record or when the inventory
// doesn't have the item. Without a selected hero f isn't called, and the callers keep their
// starting count.
template<class F> void ForEachPlaced(const UserDataManager& user, const InventoryManager& inventory, F f) {
    if (!user.GetSelectedCharacter()) return;
    for (auto& [id, placement] : user.GetCurrentPreset()) {
        if (const ItemRecord* record = inventory.FindItemRecord(placement.BlueprintId);
            record && inventory.HaveItem(id))
            f(*record);
    }
}

int PlacedItemsWithTrait(const UserDataManager& user, const InventoryManager& inventory, const std::string& trait) {
    int count = 0;
    // The comparison adds 0 or 1, so a trait that is listed twice on one item still counts once.
    ForEachPlaced(user, inventory,
                  [&](const ItemRecord& item) { count += std::ranges::find(item.Traits, trait) != item.Traits.end(); });
    return count;
}

// Grants the bonus once for each `CalculateValue` of the counted amount.
class CountingPayoutService : public ISynergyPayoutService {
public:
    explicit CountingPayoutService(const DynamicModifierHelper& modifiers) : modifiers(modifiers) {}
    // The remainder is dropped: a count of 7 with a CalculateValue of 3 gives 2. A CalculateValue
    // of zero gives 0, which avoids a division by zero.
    int PayoutMultiplier(const SynergyCalculate& calculate) const override {
        return calculate.CalculateValue == 0 ? 0 : Count(calculate.CalculateId) / calculate.CalculateValue;
    }
    // Uses the same multiplier that PayoutMultiplier reports, so the two can't disagree for one
    // state of the player. Below one full CalculateValue the list is empty.
    std::vector<BonusStatRecord> GetPayout(const SynergyCalculate& calculate,
                                           const SynergyAsset& asset) const override {
        return modifiers.GetDynamicModifier(PayoutMultiplier(calculate), asset);
    }

protected:
    // The raw amount before the division. The id is the CalculateId of the table row; a service
    // with just one thing to count may ignore it.
    virtual int Count(const std::string& id) const = 0;

private:
    const DynamicModifierHelper& modifiers;
};

class ItemTypeAmountSynergyPayoutService final : public CountingPayoutService {
public:
    ItemTypeAmountSynergyPayoutService(const DynamicModifierHelper& modifiers, const UserDataManager& user,
                                       const InventoryManager& inventory)
        : CountingPayoutService(modifiers), user(user), inventory(inventory) {}
    std::string_view SynergyPayoutType() const override { return SynergyPayout::ItemTypeAmount; }
    int Count(const std::string& trait) const override { return PlacedItemsWithTrait(user, inventory, trait); }

private:
    const UserDataManager& user;
    const InventoryManager& inventory;
};

// Unlocked cells that are neither covered nor bonus cells.
class EmptySlotAmountSynergyPayoutService final : public CountingPayoutService {
public:
    EmptySlotAmountSynergyPayoutService(const DynamicModifierHelper& modifiers, const UserDataManager& user,
                                        const InventoryManager& inventory)
        : CountingPayoutService(modifiers), user(user), inventory(inventory) {}
    std::string_view SynergyPayoutType() const override { return SynergyPayout::EmptySlotAmount; }
    // Takes the nonzero cells of each placed item's shape off the size of the backpack. With 12
    // cells and two items that cover 4 and 3, the count is 5.
    int Count(const std::string&) const override {
        int count = static_cast<int>(user.GetBackpack().CurrentBackpackSize.size());
        ForEachPlaced(user, inventory, [&](const ItemRecord& item) {
            count -= static_cast<int>(std::ranges::count_if(item.Shape, [](int cell) { return cell != 0; }));
        });
        return count;
    }

private:
    const UserDataManager& user;
    const InventoryManager& inventory;
};

class StatAmountSynergyPayoutService final : public CountingPayoutService {
public:
    StatAmountSynergyPayoutService(const DynamicModifierHelper& modifiers, const UserDataManager& user)
        : CountingPayoutService(modifiers), user(user) {}
    std::string_view SynergyPayoutType() const override { return SynergyPayout::StatAmount; }
    // A missing hero, world, stat component or stat each leads to 0, so the synergy then grants
    // nothing instead of failing. The entity's stats are looked up at each call and the pointers
    // aren't kept.
    int Count(const std::string& stat) const override {
        const Character* hero = user.GetSelectedCharacter();
        const World* world = DefaultWorld();
        const StatHashMap* stats = hero && world ? world->Find<StatHashMap>(hero->CharacterEntity) : nullptr;
        const StatDataElement* element = stats ? stats->Find(stat) : nullptr;
        return element ? ToInt(element->CurrentValueWithoutRuntimeBonus()) : 0;
    }

private:
    const UserDataManager& user;
};

class SynergyAmountSynergyPayoutService final : public CountingPayoutService {
public:
    // SynergyManager holds the SynergyPayoutManager, which in turn holds this service. The circle
    // can be built because the payout manager collects its services in Initialize and not in its
    // constructor.
    SynergyAmountSynergyPayoutService(const DynamicModifierHelper& modifiers, const SynergyManager& synergies)
        : CountingPayoutService(modifiers), synergies(synergies) {}
    std::string_view SynergyPayoutType() const override { return SynergyPayout::SynergyAmount; }
    int Count(const std::string&) const override { return synergies.GetCurrentActiveSynergyCount(); }

private:
    const SynergyManager& synergies;
};

// Makes the trait count usable as a requirement. Here the count isn't divided: with 7 matching
// items the current value is 7.
class ItemTypeAmountRequirementService final : public IRequirementValidator {
public:
    ItemTypeAmountRequirementService(const UserDataManager& user, const InventoryManager& inventory)
        : user(user), inventory(inventory) {}
    std::string_view Type() const override { return StaticValue::RequirementType::ItemAmount; }
    int CurrentValue(const RequirementsRecord& record) const override {
        return PlacedItemsWithTrait(user, inventory, record.RequirementId);
    }
    std::string Describe(const RequirementsRecord&) const override { return {}; }

private:
    const UserDataManager& user;
    const InventoryManager& inventory;
};

} // namespace

// The four payout services share one interface and are told apart by SynergyPayoutType.
// SynergyPayoutManager collects the services that are bound when it initializes, so these bindings
// have to be made before that.
void InstallSynergyPayouts(Container& project) {
    project.Bind<DynamicModifierHelper>();
    project.Bind<ISynergyPayoutService>().To<ItemTypeAmountSynergyPayoutService>();
    project.Bind<ISynergyPayoutService>().To<EmptySlotAmountSynergyPayoutService>();
    project.Bind<ISynergyPayoutService>().To<StatAmountSynergyPayoutService>();
    project.Bind<ISynergyPayoutService>().To<SynergyAmountSynergyPayoutService>();
    project.Bind<IRequirementValidator>().To<ItemTypeAmountRequirementService>();
}

} // namespace Game
