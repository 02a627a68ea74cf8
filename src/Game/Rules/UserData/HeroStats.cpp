// `UserDataManager`: computes the stats of hero and weapons from the saved profile.
//
// Requirements: the result is the same however often it runs; values that fights change (current health, temporary
// effects) are kept; only stats that really changed are reported as changed.
// Steps:
//   1. Add each active bonus to the StatBonuses of the hero and of the weapons that it affects.
//   2. Hero: base stats, plus bonuses, plus equipment.
//   3. Each weapon: stats of the item, plus bonuses, plus six stats of the hero.
#include "Engine/Async/Loop.h"
#include "Engine/Base/Log.h"
#include "Engine/Entities/Transform.h"
#include "Engine/Entities/Worlds.h"
#include "Foundation/EntityCore/GameState.h"
#include "Foundation/REDIzar/CasterSystems/Components.h"
#include "Game/Rules/UserData/InventoryManager.h"
#include "Game/Rules/UserData/SynergyManager.h"
#include "Game/Rules/UserData/UserDataManager.h"
#include "Kit/Utilities/InjectionUtils.h"

namespace Game {

namespace {

// Recomputes equipment and bonuses from scratch; a stat with the same result as before counts as unchanged.
class StatRebuild {
public:
    // Remembers the layers of each stat, then sets bonuses to neutral: 0 for the sum and 1 for the
    // product. The base stays, so a stat without a later `SetBase` keeps it.
    explicit StatRebuild(StatHashMap& stats) : stats(stats) {
        before.reserve(stats.Value.Count());
        for (auto& [name, stat] : stats.Value) {
            before.push_back({stat.BaseValue, stat.BonusFlat, stat.Percent});
            stat.BonusFlat = 0;
            stat.Percent = 1;
        }
    }
    // The comparison waits until the rebuild is complete. Comparing after each `Add` would report
    // changes for values that end up where they began.
    ~StatRebuild() {
        // Old layers are matched by position, so no stat may be added to or removed from the map
        // during the rebuild.
        auto old = before.begin();
        for (auto& [name, stat] : stats.Value) {
            Layers now{stat.BaseValue, stat.BonusFlat, stat.Percent};
            if (now != *old) {
                // The old layers are put back while `MarkDirty` runs, so the mark is made on the
                // state before the change and not on a half-built one.
                Write(stat, *old);
                stat.MarkDirty();
                Write(stat, now);
            }
            ++old;
        }
    }
    // A copy would run the comparison in a second destructor.
    StatRebuild(const StatRebuild&) = delete;

    // Stats that the entity doesn't have are skipped, here and in `Add`; a rebuild creates none.
    void SetBase(Name name, float value) {
        if (StatDataElement* stat = stats.Find(name)) stat->BaseValue = value;
    }
    // Flat parts add up and percent factors multiply: factors of 1.2 and 1.5 give 1.8, not 1.7.
    void Add(Name name, float flat, float percent = 1) {
        if (StatDataElement* stat = stats.Find(name)) stat->BonusFlat += flat, stat->Percent *= percent;
    }

private:
    struct Layers {
        float BaseValue, BonusFlat, Percent;
        // Exact comparison of floats is enough, since the same inputs applied in the same order
        // give the same result.
        bool operator==(const Layers&) const = default;
    };
    static void Write(StatDataElement& stat, const Layers& layers) {
        stat.BaseValue = layers.BaseValue;
        stat.BonusFlat = layers.BonusFlat;
        stat.Percent = layers.Percent;
    }
    StatHashMap& stats;
    std::vector<Layers> before;
};

// Current values: fights change their base value.
bool IsPool(Name stat) { return stat == StatName::Health || stat == StatName::Shield; }

// For these stats the hero's value is a factor on the weapon; the other shared stats are added.
bool MultipliesWeapon(Name stat) { return stat == StatName::Damage || stat == StatName::AttackSpeed; }

// An item without static data is no weapon. Code behind this check may therefore read
// `StaticData`.
bool IsWeapon(const Item& item) { return item.StaticData && item.StaticData->ItemType == Blueprints::ItemType::Weapon; }

// Asks for a transform, so an empty entity or one without a place in the world is left out.
bool IsInWorld(const World& world, Entity entity) { return world.Has<WorldTransform>(entity); }

// Makes one neutral entry for each existing stat. `ApplyBonuses` changes just the stats that have
// an entry, so this also decides which bonuses can take effect.
template<class Stats> OrderedMap<Name, StatBonuses> NeutralBonuses(const Stats& stats) {
    OrderedMap<Name, StatBonuses> bonuses;
    bonuses.reserve(stats.size());
    for (auto& [name, value] : stats) bonuses.emplace(name, StatBonuses());
    return bonuses;
}

// Tells whether a bonus affects this weapon. The item must have passed `IsWeapon`, because the
// subcategory case reads its static data.
bool AimsAt(const BonusStatRecord& bonus, const Item& item) {
    using Blueprints::TargetType;
    switch (bonus.TargetType) {
    // Bonuses for the hero are applied through `BonusEffect::IsForHero` instead.
    case TargetType::Character: return false;
    case TargetType::Weapon: return true;
    case TargetType::WeaponGroup: return bonus.TargetId == "Weapon";
    // The blueprint id matches each copy of a weapon, while `Self` below matches the one item with
    // that id.
    case TargetType::WeaponId: return bonus.TargetId == item.BlueprintId;
    case TargetType::Self: return bonus.TargetId == item.Id;
    case TargetType::SubCategory: {
        // The target is the name of a subcategory as text. A name that isn't in the enum matches
        // no weapon.
        auto category = EnumValue(TypeOf<SubCategory>(), bonus.TargetId);
        return category && std::ranges::find(item.StaticData->SubCategories, SubCategory(*category)) !=
                               item.StaticData->SubCategories.end();
    }
    }
    return false;
}

// Decides which entry a removal takes out. `PoolLevel` isn't compared, so it can't keep a bonus
// from being found.
bool AreEqual(const BonusStatRecord& a, const BonusStatRecord& b) {
    return a.Level == b.Level && a.TargetType == b.TargetType && a.Id == b.Id && a.TargetId == b.TargetId;
}

// Grants missing abilities and removes those that are no longer wanted.
void MatchAbilities(World& world, Entity hero, const std::vector<AbilityIdToLevel>& wanted) {
    // Level and source are part of the identity. If level 1 is held and level 2 is wanted, level 1
    // is removed and level 2 is requested as a separate ability.
    auto is = [](auto& held, const AbilityIdToLevel& ability) {
        return held.Level == ability.Level && held.AbilityId == Name(ability.AbilityId) &&
               held.SourceId == Name(ability.SourceId);
    };
    auto isWanted = [&](auto& held) {
        return std::ranges::any_of(wanted, [&](auto& ability) { return is(held, ability); });
    };
    // Copied out first, as the requests are written after the abilities have been compared.
    std::vector<RequestRemoveAbility> removed;
    auto* held = world.Find<AbilityContainerElement>(hero);
    if (held) {
        for (const AbilityContainerElement& ability : *held) {
            if (!isWanted(ability)) removed.push_back({ability.AbilityId, ability.Level, ability.SourceId});
        }
    }
    // Pending requests are outdated when an ability was replaced before it was granted, or given back before it was
    // removed. Requests without a source come from effects.
    if (auto* requests = world.TryEdit<RequestAddOrUpgradeAbility>(hero))
        std::erase_if(*requests, [&](auto& request) { return !request.SourceId.Empty() && !isWanted(request); });
    // The opposite case of the one above: an ability that is wanted again must not be taken away
    // by an older request.
    if (auto* requests = world.TryEdit<RequestRemoveAbility>(hero))
        std::erase_if(*requests, [&](auto& request) { return !request.SourceId.Empty() && isWanted(request); });
    for (const AbilityIdToLevel& ability : wanted) {
        auto isThis = [&](auto& other) { return is(other, ability); };
        // Held or already requested abilities are skipped, so running this again before the
        // requests are handled doesn't request them twice.
        if (held && std::ranges::any_of(*held, isThis)) continue;
        auto& requests = world.Ensure<RequestAddOrUpgradeAbility>(hero);
        if (std::ranges::none_of(requests, isThis))
            requests.emplace_back(ability.AbilityId, ability.Level, ability.SourceId);
    }
    if (removed.empty()) return;
    auto& requests = world.Ensure<RequestRemoveAbility>(hero);
    requests.insert(requests.end(), removed.begin(), removed.end());
}

} // namespace

// ---- Active bonuses

void UserDataManager::AddToCurrentBonuses(const BonusList& bonuses) {
    Data->Modifiers.insert(Data->Modifiers.end(), bonuses.begin(), bonuses.end());
}

// Each entry removes at most one match. If two items give the same bonus, taking off one leaves
// the other's in place. A bonus that isn't in the list is ignored.
void UserDataManager::RemoveFromCurrentBonuses(const BonusList& bonuses) {
    for (const BonusStatRecord& bonus : bonuses) {
        auto found = std::ranges::find_if(Data->Modifiers, [&](auto& other) { return AreEqual(other, bonus); });
        if (found != Data->Modifiers.end()) Data->Modifiers.erase(found);
    }
}

// With `isChangeCurrentBonuses` the saved list changes and all bonuses are built again from it.
// Without it the bonuses are applied directly to the current sums, and the next
// `ReapplyCurrentBonusState` discards them. A hero must be selected.
void UserDataManager::AppendBonusStat(const BonusList& bonuses, bool isAdd, bool isChangeCurrentBonuses,
                                      bool isRecalculateStat) {
    if (isChangeCurrentBonuses) {
        isAdd ? AddToCurrentBonuses(bonuses) : RemoveFromCurrentBonuses(bonuses);
        ReapplyCurrentBonusState(isRecalculateStat);
        return;
    }
    ApplyBonuses(bonuses, isAdd);
    if (isRecalculateStat) RecalculateHeroAndWeaponStat();
}

// The stat that a bonus changes. None if its row is no longer in the tables.
std::optional<UserDataManager::BonusEffect> UserDataManager::EffectOf(const BonusStatRecord& bonus) const {
    // A dynamic bonus carries its own stat and value, needs no table row and counts for the hero.
    if (bonus.IsDynamicBonus) return BonusEffect{bonus.DynamicStatId, bonus.DynamicValue, bonus.IsDynamicPercent, true};
    const ItemModifierRecord* record = itemModifiers.TryGetValue(bonus.Id);
    if (!record) {
        Log::Warning("The bonus {0} is in no table any more", bonus.Id);
        return {};
    }
    return BonusEffect{record->StatName, record->GetLevelValue(bonus.Level), record->IsMultiply,
                       record->TargetType == Blueprints::TargetType::Character};
}

void UserDataManager::BonusEffect::Apply(StatBonuses& bonuses, bool isAdd) const {
    if (IsPercent) {
        // A value of 0.2 multiplies by 1.2 when added and divides by 1.2 when removed, so percent
        // bonuses can be removed in a different order than they were added.
        bonuses.BonusPercent = isAdd ? (Value + 1) * bonuses.BonusPercent : bonuses.BonusPercent / (Value + 1);
    } else {
        bonuses.BonusFlat += isAdd ? Value : -Value;
    }
}

// Applies one bonus to sums that the caller holds, by the same rule as the real stats; the hero
// and the items stay as they are.
void UserDataManager::AppendDataStat(StatBonuses& statBonuses, const BonusStatRecord& bonus, bool isAdd) const {
    if (auto effect = EffectOf(bonus)) effect->Apply(statBonuses, isAdd);
}

// Adds to what is already there, so applying the whole list needs a reset before it. The selected
// hero is used without a null check.
void UserDataManager::ApplyBonuses(const BonusList& bonuses, bool isAdd) {
    Character& hero = *GetSelectedCharacter();
    std::vector<std::shared_ptr<Item>> weapons = PlacedItems();
    // `AimsAt` must see weapons and nothing else.
    std::erase_if(weapons, [](auto& item) { return !IsWeapon(*item); });
    for (const BonusStatRecord& bonus : bonuses) {
        auto effect = EffectOf(bonus);
        if (!effect) continue;
        auto apply = [&](OrderedMap<Name, StatBonuses>& stats) {
            auto stat = stats.find(effect->Stat);
            if (stat != stats.end()) effect->Apply(stat->second, isAdd);
        };
        // The two checks are independent: a dynamic bonus whose target also matches a weapon
        // changes both.
        if (effect->IsForHero) apply(hero.StatBonuses);
        for (auto& weapon : weapons) {
            if (AimsAt(bonus, *weapon)) apply(weapon->StatBonuses);
        }
    }
}

// Rebuilding the maps also picks up stats that the hero or an item has gained since the last time.
void UserDataManager::ResetRuntimeStatBonuses() {
    Character& hero = *GetSelectedCharacter();
    hero.StatBonuses = NeutralBonuses(hero.CurrentStats);
    for (auto& item : PlacedItems()) item->StatBonuses = NeutralBonuses(item->GetCurrentStatsDict());
}

// The reset must come first; otherwise each call would add the active bonuses once more. Starting
// from neutral values also keeps rounding errors from piling up.
void UserDataManager::ReapplyCurrentBonusState(bool isRecalculateStat) {
    ResetRuntimeStatBonuses();
    ApplyBonuses(Data->Modifiers, true);
    if (isRecalculateStat) RecalculateHeroAndWeaponStat();
}

// ---- Sources of bonuses

std::vector<std::shared_ptr<Item>> UserDataManager::PlacedItems() const {
    std::vector<std::shared_ptr<Item>> items;
    const PresetItems& preset = GetCurrentPreset();
    items.reserve(preset.size());
    for (auto& [id, placement] : preset) {
        if (inventory.HaveItem(id)) items.push_back(inventory.GetSpecificItem(id)); // some may no longer exist
    }
    return items;
}

// Collects the bonuses of placed items of every type, with duplicates, so that removal takes out
// as many entries as the items added.
BonusList UserDataManager::GetAllCurrentEquipItemBonuses() const {
    BonusList bonuses;
    for (auto& item : PlacedItems()) bonuses.insert(bonuses.end(), item->Modifiers.begin(), item->Modifiers.end());
    return bonuses;
}

void UserDataManager::RemoveBonusesFromBackpack() { RemoveFromCurrentBonuses(GetAllCurrentEquipItemBonuses()); }

// Uses the selected hero and the current preset, so it must run before another hero is selected,
// as in `SelectCharacter`.
void UserDataManager::CleanSelectedCharacterBonuses() {
    const Character* hero = GetSelectedCharacter();
    if (!hero) return;
    RemoveBonusesFromBackpack();
    RemoveFromCurrentBonuses(hero->Modifiers);
}

// Computed from stats without any synergy, since some synergies depend on stats and would raise themselves.
void UserDataManager::UpdateSynergy() {
    // Must come before `RefreshSynergy`, while the synergies still list the bonuses that are in
    // effect. Afterwards the old ones might no longer be found.
    RemoveFromCurrentBonuses(synergies.GetAllSynergyBonuses());
    // Brings the entities to the state without synergies, from which the refresh reads. The second
    // pass at the end then adds the new result.
    ReapplyCurrentBonusState(true);
    synergies.RefreshSynergy();
    AddToCurrentBonuses(synergies.GetAllSynergyBonuses());
    ReapplyCurrentBonusState(true);
}

// ---- Stats of the entities

Task<> UserDataManager::InitializeBonuses() {
    co_await NextFrame();
    co_await NextFrame();
    Character* hero = GetSelectedCharacter();
    if (!hero || !DefaultWorld()) co_return; // the world was unloaded meanwhile
    EnsureBaseHeroAbilities(*hero);
    EnsureUnlockedPassiveAbilities(*hero);
    synergies.InitSynergy();
    // Assigned rather than appended, so starting again doesn't double the list. Items and
    // synergies are added after it.
    Data->Modifiers = hero->Modifiers;
    for (auto& item : PlacedItems()) {
        // The weapon entities must exist before `UpdateSynergy` writes stats to them.
        CreateWeapon(item);
        AddToCurrentBonuses(item->Modifiers);
    }
    UpdateSynergy();
    isUserInitialized = true;
    // Restores the power at once, although abilities are granted some frames later.
    if (Data->CurrentPower == 0) CalculateCurrentHeroPower(false);
    co_await CountPowerOnceAllActs();
}

// Waits until the hero's abilities had time to act, then counts the power. Frames in battle
// without pending ability requests count towards 15. If requests are empty from frame 3 on, the
// count ends at frame 17.
Task<> UserDataManager::CountPowerOnceAllActs(bool isShowToast) {
    // Abilities are granted in the first frame of a running world and take effect some frames later. After a revival in
    // a dungeon the world pauses again before that.
    for (int moved = 0, acting = 0; acting < 15;) {
        co_await NextFrame();
        World* world = DefaultWorld();
        // World and hero are looked up anew in each frame, since either may be gone after the
        // wait.
        const Character* hero = world ? GetSelectedCharacter() : nullptr;
        if (!hero) co_return; // the world was unloaded meanwhile
        const Entity state = world->SingleOrNone<With<CurrentGameState>>();
        // Frames in another game state count towards neither number. Without a state entity each
        // frame counts.
        if (state && world->Get<CurrentGameState>(state).Value != "InBattle") continue;
        const auto* requests = world->Find<RequestAddOrUpgradeAbility>(hero->CharacterEntity);
        // Requests that stay pending can't block the count forever: after 300 frames they are
        // disregarded, so it ends at frame 315 at the latest, not counting pauses.
        if (++moved > 300 || !requests || requests->empty()) ++acting;
    }
    CalculateCurrentHeroPower(isShowToast);
}

// Replaces the entity of an item. The old one is destroyed first, and the reference is cleared so
// that it stays empty if no new one can be made.
void UserDataManager::CreateWeapon(const std::shared_ptr<Item>& item) {
    World* world = DefaultWorld();
    if (world) world->Destroy(item->ItemEntity);
    item->ItemEntity = {};
    Container* services = InjectionUtils::FindCurrentContainer();
    IWeaponFactory* weapons = services ? services->TryResolve<IWeaponFactory>() : nullptr;
    Entity hero = GetSelectedCharacter()->CharacterEntity;
    // Other equipment gets no entity; its stats go to the hero in `RecalculateHeroAndWeaponStat`.
    if (world && weapons && world->Exists(hero) && IsWeapon(*item))
        item->ItemEntity = weapons->CreateEntity(*world, item, hero);
}

// New weapon entities lack the bonuses and the hero's share. The hero's own stats haven't changed,
// so recalculating the weapons is enough.
void UserDataManager::RestoreWeapon() {
    for (auto& item : PlacedItems()) CreateWeapon(item);
    RecalculateHeroAndWeaponStat(true);
}

// An entry is an empty entity if the weapon couldn't be created.
std::vector<Entity> UserDataManager::GetCurrentEquippedWeapon() const {
    std::vector<Entity> weapons;
    for (auto& item : PlacedItems()) {
        if (IsWeapon(*item)) weapons.push_back(item->ItemEntity);
    }
    return weapons;
}

bool UserDataManager::IsStatApplyToWeapon(Name stat) {
    return MultipliesWeapon(stat) || stat == StatName::Range || stat == StatName::CriticalStrikeChance ||
           stat == StatName::CriticalStrikeDamage || stat == StatName::LifeSteal;
}

// Writes base values, bonuses and equipment to the entities. The hero comes first because the
// weapons read the finished hero stats. It expects `StatBonuses` to be up to date and does nothing
// while the hero isn't in the world.
void UserDataManager::RecalculateHeroAndWeaponStat(bool isWeaponOnly) {
    Character* hero = GetSelectedCharacter();
    World* world = DefaultWorld();
    if (!hero || !world || !IsInWorld(*world, hero->CharacterEntity)) return;
    const std::vector<std::shared_ptr<Item>> items = PlacedItems();

    // The block ends the life of `StatRebuild`, so the hero's changes are marked before the
    // weapons are calculated.
    if (!isWeaponOnly) {
        StatRebuild stats(world->Edit<StatHashMap>(hero->CharacterEntity));
        for (auto [name, value] : hero->CurrentStats) {
            // Writing the base of health or shield would refill it in the middle of a fight. Their
            // bonuses are still rebuilt.
            if (!IsPool(name)) stats.SetBase(name, value);
        }
        for (auto& [name, bonus] : hero->StatBonuses) stats.Add(name, bonus.BonusFlat, bonus.BonusPercent);
        for (auto& item : items) {
            // Weapon stats stay on the weapon's entity; adding them here would count them for the
            // hero too.
            if (IsWeapon(*item)) continue;
            for (auto [name, value] : item->GetCurrentStatsDict()) stats.Add(name, value);
        }
    }
    if (!isWeaponOnly) MatchAbilities(*world, hero->CharacterEntity, hero->Abilities);

    // Taken after `MatchAbilities`, which can add components to the same entity.
    const StatHashMap& heroStats = world->Get<StatHashMap>(hero->CharacterEntity);
    for (auto& item : items) {
        if (!IsWeapon(*item) || !IsInWorld(*world, item->ItemEntity)) continue;
        // The base isn't set, so the item's stats already on the entity remain the base.
        StatRebuild stats(world->Edit<StatHashMap>(item->ItemEntity));
        for (auto& [name, bonus] : item->StatBonuses) stats.Add(name, bonus.BonusFlat, bonus.BonusPercent);
        for (auto& [name, stat] : heroStats.Value) {
            if (!IsStatApplyToWeapon(name)) continue;
            // Temporary effects are left out; otherwise they would stay in the weapon's stats
            // after they end.
            float value = stat.CurrentValueWithoutRuntimeBonus();
            // A hero damage of 1.5 multiplies a weapon factor of 1.2 to 1.8, while a hero range of
            // 2 is added to the flat part.
            MultipliesWeapon(name) ? stats.Add(name, 0, value) : stats.Add(name, value);
        }
    }
}

// For an item whose stats changed while it is equipped. A weapon gets new base values on its
// existing entity, so it needn't be created again. Other equipment is read afresh by the
// recalculation.
void UserDataManager::UpdateEquippedWeaponStatsInPlace(Item& item) {
    World* world = DefaultWorld();
    if (!world) return;
    if (IsWeapon(item) && IsInWorld(*world, item.ItemEntity)) {
        StatHashMap& stats = world->Edit<StatHashMap>(item.ItemEntity);
        for (auto [name, value] : item.GetCurrentStatsDict()) stats.SetStatValue(name, value);
    }
    RecalculateHeroAndWeaponStat();
}

} // namespace Game
