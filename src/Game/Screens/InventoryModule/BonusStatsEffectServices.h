#pragma once
// Some items grant abilities to the hero as long as they lie in his backpack, or when things stand there in a certain way.
// Whenever the backpack changes, all such grants are taken back and worked out anew. A new kind of arrangement is a new
// condition:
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
    // Whom the rule of this item reaches; one that is reached twice is there twice.
    virtual Placements EffectedItems(const BackpackItemData& caster, const InventoryRuleRecord& rule,
                                     const PresetItems& placed) const = 0;
};

class BonusStatsEffectServices {
public:
    BonusStatsEffectServices(const InventoryRuleBlueprint& rules, InventoryManager& inventory, UserDataManager& user,
                             SignalBus& signals, std::vector<std::shared_ptr<ITriggerCondition>> conditions);

private:
    // By ability, who grants it and at which level.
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
