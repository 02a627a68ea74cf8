#pragma once
// Applies the inventory rules: items grant abilities to the hero, depending on the layout of the backpack. All grants
// are recomputed when it changes. A new kind of rule is a new condition:
//
//     class FilledSlotCondition : public ITriggerCondition { … };
//     container.BindInterfacesAndSelf<FilledSlotCondition, ITriggerCondition>();

#include "Engine/Inject/Container.h"
#include "Game/Rules/UserData/InventoryManager.h"
#include "Game/Rules/UserData/UserDataManager.h"

namespace Game {

class ITriggerCondition {
public:
    using Placements = std::vector<const BackpackItemData*>;

    virtual ~ITriggerCondition() = default;
    virtual std::string_view Condition() const = 0;
    // Items that `caster`'s rule applies to. An item that counts twice is listed twice.
    virtual Placements EffectedItems(const BackpackItemData& caster, const InventoryRuleRecord& rule,
                                     const PresetItems& placed) const = 0;
};

// Cells on which this kind of item has a bonus of its own, according to its "filled_slot" rules.
std::vector<int> BonusCellsOf(const ItemRecord& item, const InventoryRuleBlueprint& rules);

class BonusStatsEffectServices {
public:
    BonusStatsEffectServices(const InventoryRuleBlueprint& rules, InventoryManager& inventory, UserDataManager& user,
                             SignalBus& signals, std::vector<std::shared_ptr<ITriggerCondition>> conditions);

private:
    // Ability id → source id → level.
    using Grants = OrderedMap<std::string, OrderedMap<std::string, int>>;

    void OnTriggerInventoryAbility();
    void AddGrants(Grants& grants, const BackpackItemData& caster, const std::string& ruleId,
                   const PresetItems& placed) const;
    void Replace(std::initializer_list<std::string_view> kinds, const Grants& grants);
    ITriggerCondition::Placements Targets(const BackpackItemData& caster, const InventoryRuleRecord& rule,
                                          const PresetItems& placed) const;

    const InventoryRuleBlueprint& rules;
    InventoryManager& inventory;
    UserDataManager& user;
    SignalBus& signals;
    std::vector<std::shared_ptr<ITriggerCondition>> conditions;
    Subscriptions subscriptions;
};

void InstallInventoryAbilities(Container& scene);

} // namespace Game
