/*
 * Works out which abilities the hero gets from the items in his backpack. A signal starts a full
 * recalculation: the placed items that still exist contribute their own abilities and those of
 * their rules, collected in one `Grants` map. For a rule, a condition picks the items that count,
 * `Targets` narrows them down, and `AddGrants` adds the abilities once for each remaining entry.
 * `Replace` then compares the map with the hero's saved abilities and fires signals for what to
 * take and what to give. Collection bonuses use the same comparison under their own source prefix.
 */
#include "Game/Screens/InventoryModule/BonusStatsEffectServices.h"

#include "Engine/Base/Log.h"
#include "Game/Rules/Services/Signals.h"
#include "Game/Screens/InventoryModule/InventorySignals.h"
#include "Kit/Utilities/Extensions.h"

namespace Game {

namespace {

// Prefixes of AbilityIdToLevel::SourceId, which is saved with the hero.
constexpr std::string_view itemSource = "item_", ruleSource = "ruleCondition_", collectionSource = "Collection_level";

// Splits at commas without trimming: "3,4" gives "3" and "4", "3," gives "3" and an empty part,
// and an empty text gives one empty part. The parts are views into `text`, which must outlive
// them.
std::vector<std::string_view> SplitList(std::string_view text) {
    std::vector<std::string_view> parts;
    for (size_t comma = 0; comma != std::string_view::npos;) {
        comma = text.find(',');
        parts.push_back(text.substr(0, comma));
        text.remove_prefix(comma == std::string_view::npos ? text.size() : comma + 1);
    }
    return parts;
}

// The exception names the rule, so the log shows which table row to correct. During a
// recalculation it costs only that rule; callers of `BonusCellsOf` get it directly.
int NumberOf(std::string_view text, const InventoryRuleRecord& rule) {
    auto number = ParseInt(text);
    if (!number) throw Error("Inventory rule {0}: \"{1}\" is no number", rule.Id, text);
    return *number;
}

// An item without overlay data covers no cell.
bool Covers(const BackpackItemData& item, int cell) {
    return item.OverLayItemSlots && std::ranges::any_of(item.OverLayItemSlots->GetList,
                                                        [&](const BackPackCellData& own) { return own.Index == cell; });
}

// All items of the backpack, if there are at least `SubConditionNumber`.
class CountItemCondition final : public ITriggerCondition {
public:
    std::string_view Condition() const override { return "count_item"; }
    Placements EffectedItems(const BackpackItemData&, const InventoryRuleRecord& rule,
                             const PresetItems& placed) const override {
        // With a `SubConditionNumber` of "3", two placed items give an empty list and three give
        // all three, the caster included. The pointers lead into `placed`, so they are valid only
        // as long as that map.
        Placements all;
        if (static_cast<int>(placed.size()) < NumberOf(rule.SubConditionNumber, rule)) return all;
        for (const auto& [id, item] : placed) all.push_back(&item);
        return all;
    }
};

// Items on the cells listed in `SubCondition`.
class FilledSlotCondition final : public ITriggerCondition {
public:
    static constexpr std::string_view Id = "filled_slot";

    std::string_view Condition() const override { return Id; }
    Placements EffectedItems(const BackpackItemData&, const InventoryRuleRecord& rule,
                             const PresetItems& placed) const override {
        Placements there;
        for (const auto& [id, item] : placed) {
            // `any_of` stops at the first match, so an item that covers both cells of "3,4" is
            // still listed once.
            if (std::ranges::any_of(SplitList(rule.SubCondition),
                                    [&](std::string_view cell) { return Covers(item, NumberOf(cell, rule)); }))
                there.push_back(&item);
        }
        return there;
    }
};

// Items on the caster's own bonus cells, once for each covered cell.
class MultiPositionCondition final : public ITriggerCondition {
public:
    std::string_view Condition() const override { return "multi_position"; }
    Placements EffectedItems(const BackpackItemData& caster, const InventoryRuleRecord&,
                             const PresetItems& placed) const override {
        Placements there;
        if (!caster.OverLayBonusSlots) return there;
        // The outer loop runs over cells, so an item that covers two bonus cells appears twice and
        // earns the rule's abilities twice.
        for (const BackPackCellData& cell : caster.OverLayBonusSlots->GetList) {
            for (const auto& [id, item] : placed) {
                if (Covers(item, cell.Index)) there.push_back(&item);
            }
        }
        return there;
    }
};

} // namespace

// Picks the rules that reward the item itself for lying on given cells. `EffectTarget` must be
// exactly "self"; a longer list does not count. Unknown rule ids are skipped here, whereas
// `AddGrants` throws on them. A cell named by two rules is returned twice.
std::vector<int> BonusCellsOf(const ItemRecord& item, const InventoryRuleBlueprint& rules) {
    std::vector<int> cells;
    for (const std::string& id : item.InventoryAbilities) {
        const InventoryRuleRecord* rule = rules.TryGetValue(id);
        if (!rule || rule->Condition != FilledSlotCondition::Id || rule->EffectTarget != "self") continue;
        for (std::string_view cell : SplitList(rule->SubCondition)) cells.push_back(NumberOf(cell, *rule));
    }
    return cells;
}

BonusStatsEffectServices::BonusStatsEffectServices(const InventoryRuleBlueprint& rules, InventoryManager& inventory,
                                                   UserDataManager& user, SignalBus& signals,
                                                   std::vector<std::shared_ptr<ITriggerCondition>> conditions)
    : rules(rules), inventory(inventory), user(user), signals(signals), conditions(std::move(conditions)) {
    subscriptions += signals.Subscribe<TriggerInventoryAbilitySignal>([this] { OnTriggerInventoryAbility(); });
    // A recalculation compares against the selected hero's own list, so it has to run again when a
    // player is initialised, even if the backpack is the same.
    subscriptions += signals.Subscribe<InitPlayerSignal>([this, &inventory] {
        OnTriggerInventoryAbility();
        inventory.CheckCurrentCollectionLevel(
            inventory.Data->UnlockCollections); // each hero gets the collection's bonus
    });
    // Replaces only grants with the collection prefix; those from items and rules stay untouched.
    subscriptions += signals.Subscribe<CollectionTriggerInventoryAbilitySignal>(
        [this](const auto& news) { Replace({collectionSource}, news.BonusAbilityIds); });
}

// Earlier grants were saved with the hero, so his ability list says which ones to remove.
void BonusStatsEffectServices::Replace(std::initializer_list<std::string_view> kinds, const Grants& grants) {
    // `given` starts with all new grants. Each saved ability of the listed kinds either cancels an
    // equal entry there or goes to `taken`. If the hero has an ability from "item_7" at level 2
    // and the new grant is level 3, level 2 is taken and level 3 given. Abilities from other
    // sources are left alone.
    const Character* hero = user.GetSelectedCharacter();
    if (!hero) return;
    UpdatePlayerAbilitySignal taken{false, {}}, given{true, {}};
    for (const auto& [ability, sources] : grants) {
        for (const auto& [who, level] : sources) given.AbilityIdToLevel.push_back({ability, level, who});
    }
    for (const AbilityIdToLevel& ability : hero->Abilities) {
        if (std::ranges::none_of(kinds, [&](std::string_view kind) { return ability.SourceId.starts_with(kind); }))
            continue;
        if (!std::erase(given.AbilityIdToLevel, ability)) taken.AbilityIdToLevel.push_back(ability); // unchanged
    }
    // Both lists are complete before the first signal, so a handler may change the hero's
    // abilities. Removals go first: an ability whose level changes loses the old entry before it
    // gets the new one.
    for (const UpdatePlayerAbilitySignal& change : {taken, given}) {
        if (!change.AbilityIdToLevel.empty()) signals.Fire(change);
    }
}

// Narrows the condition's result by the words in `EffectTarget`, from left to right. With targets
// A, B and C and caster A, "self" leaves A and "other" leaves B and C; unknown words change
// nothing. The caster is found by address, so it must be an element of `placed` and not a copy.
ITriggerCondition::Placements BonusStatsEffectServices::Targets(const BackpackItemData& caster,
                                                                const InventoryRuleRecord& rule,
                                                                const PresetItems& placed) const {
    auto condition = std::ranges::find(conditions, std::string_view(rule.Condition),
                                       [](const auto& one) { return one->Condition(); });
    if (condition == conditions.end())
        throw Error("Inventory rule {0}: there is no condition \"{1}\"", rule.Id, rule.Condition);
    auto targets = (*condition)->EffectedItems(caster, rule, placed);
    for (std::string_view part : SplitList(rule.EffectTarget)) {
        auto own = std::ranges::find(targets, &caster);
        if (part == "self") {
            // Leaves a single entry even if the condition listed the caster several times, and
            // none if it did not list him.
            targets = own == targets.end() ? ITriggerCondition::Placements{} : ITriggerCondition::Placements{&caster};
        } else if (part == "other" && own != targets.end()) {
            targets.erase(own);
        }
    }
    if (rule.TargetItemType.empty()) return targets;
    // `TargetItemType` may name an item type or a rarity; a target stays if either matches.
    // `GetSpecificItem` is dereferenced, which relies on `placed` holding only existing items.
    std::erase_if(targets, [&](const BackpackItemData* target) {
        return EnumText(inventory.GetItemType(target->BlueprintId)) != rule.TargetItemType &&
               EnumText(inventory.GetSpecificItem(target->Id)->Rarity) != rule.TargetItemType;
    });
    return targets;
}

void BonusStatsEffectServices::OnTriggerInventoryAbility() {
    if (!user.GetSelectedCharacter()) return;
    Grants grants;
    // Filtered before any rule runs, so that vanished items neither count for a condition nor get
    // looked up below.
    PresetItems placed; // without items that no longer exist
    for (const auto& [id, placement] : user.GetCurrentPreset()) {
        if (inventory.HaveItem(id)) placed.emplace(id, placement);
    }
    for (const auto& [id, caster] : placed) {
        // The item id is part of the source, so two items with the same ability keep separate
        // entries, such as "item_7" and "item_8".
        for (const AbilityIdToLevel& own : inventory.GetSpecificItem(id)->GetAllAbilities())
            grants[own.AbilityId][Format("{0}{1}", itemSource, id)] = own.Level;
        for (const std::string& ruleId : inventory.GetItemRecord(caster.BlueprintId).InventoryAbilities) {
            try {
                AddGrants(grants, caster, ruleId, placed);
            } catch (const std::exception& error) { Log::Error("{0}", error.what()); } // other rules still apply
        }
    }
    // Also called with empty grants: that is how the hero loses everything when the last item
    // leaves the backpack.
    Replace({ruleSource, itemSource}, grants);
}

void BonusStatsEffectServices::AddGrants(Grants& grants, const BackpackItemData& caster, const std::string& ruleId,
                                         const PresetItems& placed) const {
    const InventoryRuleRecord* rule = rules.TryGetValue(ruleId);
    if (!rule) throw Error("Ability {0} not found in inventory ability blueprint", ruleId);
    // Runs before the first write to `grants`, so a rule that throws here leaves no partial
    // result.
    const auto targets = Targets(caster, *rule, placed);
    for (const auto& [name, effect] : rule->Effects) {
        // The abilities go to the hero; the targets only decide how often. Two targets and an
        // effect with two abilities make four entries. The new id in each source keeps them apart,
        // as a repeated key would overwrite the earlier level.
        for (size_t i = 0; i < targets.size(); ++i) {
            const std::string source = Format("{0}{1}_{2}", ruleSource, ruleId, NewGuid());
            for (const auto& [ability, level] : effect.AbilityIds) grants[ability][source] = level;
        }
    }
}

// A further condition needs its own binding here to reach the service's `conditions`. The service
// has no public methods and acts only on signals, so nothing else would ask for it: hence
// `NonLazy`.
void InstallInventoryAbilities(Container& scene) {
    scene.BindInterfacesAndSelf<CountItemCondition, ITriggerCondition>();
    scene.BindInterfacesAndSelf<FilledSlotCondition, ITriggerCondition>();
    scene.BindInterfacesAndSelf<MultiPositionCondition, ITriggerCondition>();
    scene.Bind<BonusStatsEffectServices>().NonLazy();
}

} // namespace Game
