/*
 * Computes an item's stats, random modifiers and power, and the costs and payouts tied to it.
 * Stats are derived anew from the item's row, levels, rarity and the drawn values in BaseSubStats,
 * so they can be recomputed without drifting. Whoever changes one of these has to recompute the
 * stats and then the power, as ApplyRarityUpgrade does. Apart from the methods that check for it,
 * StaticData has to be set beforehand. Draws go through the sampler and GlobalRandom, and a quick
 * reroll pays before each round.
 */
#include "Game/Rules/UserData/ItemService.h"

#include "Engine/Base/Log.h"
#include "Engine/Entities/Transform.h"
#include "Engine/Entities/Worlds.h"
#include "Foundation/EntityCore/GlobalRandom.h"
#include "Foundation/REDIzar/StatSystems/Stats.h"
#include "Game/Data/Constants/Assets.h"
#include "Game/Data/Constants/Locations.h"
#include "Game/Rules/Services/PayServices.h"
#include "Game/Rules/Services/PoolSampler.h"

namespace Game {

namespace {

bool IsWeapon(const Item& item) { return item.StaticData->ItemType == Blueprints::ItemType::Weapon; }

const LevelToAttributeRecord& LevelRow(const OrderedMap<int, LevelToAttributeRecord>& levels, int level) {
    // The rows have to be numbered from 1 without gaps, because the size serves as the highest
    // level. With 30 rows, level 0 reads row 1 and level 45 reads row 30.
    return levels.at(std::clamp(level, 1, static_cast<int>(levels.size())));
}

std::vector<std::string> StatsInUse(const Item& item) {
    std::vector<std::string> names;
    for (auto& [name, value] : item.CurrentStatsDictionary) {
        if (value != 0) names.push_back(name.ToString());
    }
    return names;
}

void AddUniqueStat(std::vector<std::string>& names, const std::string& name) {
    if (!name.empty() && std::ranges::find(names, name) == names.end()) names.push_back(name);
}

} // namespace

// ---- Stats

void ItemService::GenerateStat(Item& item, bool isRollModifier) {
    GenerateMainStats(item);
    GenerateSubStats(item);
    if (isRollModifier) ModifierRoll(item, {}, true);
}

void ItemService::GenerateMainStats(Item& item) {
    const std::string& main = item.StaticData->MainStat;
    // Starts from the row's base value and not the current one, so repeated calls give the same
    // result.
    item.GetCurrentStatsDict()[main] = CalculateStatValue(item, item.StaticData->GetStatDictionary()[main], main);
}

void ItemService::GenerateSubStats(Item& item) {
    if (IsWeapon(item)) return;
    EnsureSubStatsForCurrentRarity(item);
    ReCalculateSubStat(item);
}

void ItemService::ReCalculateSubStat(Item& item) {
    for (auto& [name, base] : item.BaseSubStats)
        item.GetCurrentStatsDict()[name] = CalculateStatValue(item, base, name);
}

// Tops up the sub stats to the number the rarity grants and keeps those already there. New ones
// get only a base value, so ReCalculateSubStat has to follow.
void ItemService::EnsureSubStatsForCurrentRarity(Item& item) {
    if (!item.StaticData || IsWeapon(item)) return;
    const ItemTypePoolRecord* pool = pools.TryGetValue(item.StaticData->ItemType);
    if (!pool || pool->SubStatPoolId.empty()) return;
    std::vector<std::string> taken = StatsInUse(item);
    // StatsInUse leaves out stats at 0 and those not computed yet, so the base stats are added by
    // name.
    for (auto& [name, base] : item.BaseSubStats) AddUniqueStat(taken, name.ToString());
    AddUniqueStat(taken, item.StaticData->MainStat);
    // A rarity with 4 sub stats and an item with 2 give 2 draws; an item that has more loses none.
    for (int missing = GetSubStatCount(item.Rarity) - static_cast<int>(item.BaseSubStats.size()); missing > 0;
         --missing) {
        auto stat = RandomEquipmentStat(pool->SubStatPoolId, taken);
        if (!stat) break;
        item.BaseSubStats[stat->first] = stat->second;
        taken.push_back(stat->first);
    }
}

void ItemService::ApplyRarityUpgrade(Item& item, Rarity targetRarity) {
    if (!item.StaticData) return;
    // The order matters: sub stat count, multipliers and modifier tiers all read the new rarity,
    // new sub stats must exist before they are scaled, and power needs everything else. The old
    // modifiers are all replaced.
    item.Rarity = targetRarity;
    EnsureSubStatsForCurrentRarity(item);
    GenerateMainStats(item);
    ReCalculateSubStat(item);
    ModifierRoll(item, {}, true);
    CalculatePower(item);
}

float ItemService::CalculateStatValue(const Item& item, float baseValue, std::string_view stat) const {
    const auto& rows = levels.GetDataById(item.StaticData->UpgradeId).requirementsRecords;
    // The row of the initial level scales the base value, and the row of the current level
    // multiplies the result. A main stat of 10 with a base modifier of 2, a rarity modifier of 1.5
    // and a level modifier of 1.2 gives 1.2 * (2 * 10 * 1.5) = 36.
    const LevelToAttributeRecord &now = LevelRow(rows, item.CurrentLevel), &found = LevelRow(rows, item.InitialLevel);
    if (stat == item.StaticData->MainStat) {
        return now.MainStatModifier * (found.BaseMainStatModifier * baseValue * GetRarityMainStatModifier(item.Rarity));
    }
    return now.SubStatModifier * (found.BaseSubStatModifier * baseValue * GetRaritySubStatModifier(item.Rarity));
}

float ItemService::GetRarityMainStatModifier(Rarity rarity) const {
    return rarities.GetDataById(rarity).MainStatsModifier;
}
float ItemService::GetRaritySubStatModifier(Rarity rarity) const {
    return rarities.GetDataById(rarity).SubStatsModifier;
}
int ItemService::GetSubStatCount(Rarity rarity) const { return rarities.GetDataById(rarity).AdditionalStatsCount; }

std::optional<std::pair<std::string, float>>
ItemService::RandomEquipmentStat(const std::string& poolId, const std::vector<std::string>& exclusiveStats) {
    // In a stat pool the asset id is the stat's name and the amount its base value.
    AssetList drawn = sampler.Sample(poolId, exclusiveStats);
    if (drawn.empty()) return {};
    return std::pair(drawn.front()->AssetId, drawn.front()->Amount);
}

// ---- Modifiers

int ItemService::GetTotalModifierCount(const Item& item) const {
    int total = 0;
    for (auto [tier, count] : rarities.GetDataById(item.Rarity).GetModifierToValueCount()) total += count;
    return total;
}

std::string ItemService::RandomModifier(int poolLevel, Blueprints::ItemType type) {
    const auto& poolIds = pools.GetDataById(type).TierToModifierPools.at(poolLevel).ModifierPoolIds;
    if (poolIds.empty()) throw Error("Items of type {0} have no modifiers of tier {1}", type, poolLevel);
    // Draws a pool first and then a modifier from it, so a modifier's chance also depends on how
    // many pools the tier has. The upper bound of Range is exclusive, which keeps the index valid.
    AssetList drawn = sampler.Sample(poolIds[GlobalRandom::Range(0, static_cast<int>(poolIds.size()))]);
    return drawn.empty() ? "" : drawn.front()->AssetId;
}

BonusStatRecord ItemService::GenerateItemModifier(const Item& item, int poolLevel) {
    const ItemModifierRecord& record = modifiers.GetDataById(RandomModifier(poolLevel, item.StaticData->ItemType));
    BonusStatRecord modifier;
    modifier.Id = record.Id;
    // Whole division: level 37 gives 3 and level 9 gives 0, before ClampLevel limits it.
    modifier.Level = ItemModifierRecord::ClampLevel(item.CurrentLevel / 10);
    modifier.PoolLevel = poolLevel;
    modifier.TargetType = record.TargetType;
    using Blueprints::TargetType;
    if (record.TargetType == TargetType::Self) {
        // Self points at this very item, other types take the id from the row, and Character and
        // Weapon leave TargetId unset.
        modifier.TargetId = item.Id;
    } else if (record.TargetType != TargetType::Character && record.TargetType != TargetType::Weapon) {
        modifier.TargetId = record.TargetId;
    }
    return modifier;
}

// Draws the modifiers afresh but keeps those whose indexes are in lockModlist, in place. isInit
// takes the tiers from the rarity; otherwise the item's present tiers are dealt out again. With
// tiers 1, 2 and 3 and index 1 locked, the second modifier stays, and the first and third get
// tiers 1 and 3 in random order.
void ItemService::ModifierRoll(Item& item, const std::vector<int>& lockModlist, bool isInit) {
    std::vector<int> tiers; // of the modifiers to draw
    if (isInit) {
        for (auto [tier, count] : rarities.GetDataById(item.Rarity).GetModifierToValueCount())
            tiers.insert(tiers.end(), count, tier);
    } else {
        for (const BonusStatRecord& modifier : item.Modifiers) tiers.push_back(modifier.PoolLevel);
    }
    std::vector<std::optional<BonusStatRecord>> rolled(tiers.size());
    for (int index : lockModlist) {
        // Skips indexes out of range and repeated ones; a repeated one could take a second tier
        // out.
        if (index < 0 || index >= static_cast<int>(std::min(item.Modifiers.size(), rolled.size())) || rolled[index])
            continue;
        rolled[index] = item.Modifiers[index];
        if (auto tier = std::ranges::find(tiers, rolled[index]->PoolLevel); tier != tiers.end()) tiers.erase(tier);
    }
    std::vector<BonusStatRecord> result;
    for (auto& modifier : rolled) {
        if (!modifier) {
            if (tiers.empty()) continue;
            auto tier = tiers.begin() + GlobalRandom::Range(0, static_cast<int>(tiers.size()));
            modifier = GenerateItemModifier(item, *tier);
            tiers.erase(tier);
        }
        result.push_back(std::move(*modifier));
    }
    // Replaced only at the end, so a draw that throws leaves the old modifiers in place.
    item.Modifiers = std::move(result);
}

void ItemService::PremiumModifierRoll(Item& item) {
    std::vector<int> tiers, raisable;
    for (auto [tier, count] : rarities.GetDataById(item.Rarity).GetModifierToValueCount()) {
        for (; count > 0; --count) {
            if (tier < 4) raisable.push_back(static_cast<int>(tiers.size()));
            tiers.push_back(tier);
        }
    }
    // One random modifier below tier 4 goes up by one, so none is raised past 4. Tiers 1, 1 and 4
    // become 2, 1, 4 or 1, 2, 4.
    if (!raisable.empty()) ++tiers[raisable[GlobalRandom::Range(0, static_cast<int>(raisable.size()))]];
    item.Modifiers.clear();
    for (int tier : tiers) item.Modifiers.push_back(GenerateItemModifier(item, tier));
}

Task<bool> ItemService::ModifierQuickReroll(std::shared_ptr<Item> item, std::vector<int> lockModifierId,
                                            int targetPoolLevel, std::vector<CostRecord> costPerReroll) {
    std::vector<int> free;
    for (int i = 0; i < static_cast<int>(item->Modifiers.size()); ++i) {
        if (std::ranges::find(lockModifierId, i) == lockModifierId.end()) free.push_back(i);
    }
    // Without a free slot, or with a tier that is never drawn, the loop below could go on paying
    // without a hit.
    if (free.empty() || targetPoolLevel < 1 || targetPoolLevel > 4) co_return false; // impossible to reach
    try {
        // Each round pays first and then redraws all free modifiers, even after a hit, so several
        // can reach the tier. The next round overwrites them.
        for (bool isHit = false; !isHit;) {
            co_await pay.MakePayments(costPerReroll, StaticValue::Location::RerollItemModifier);
            for (int i : free) {
                int tier = GlobalRandom::Range(1, 5);
                item->Modifiers.at(i) = GenerateItemModifier(*item, tier);
                isHit |= tier == targetPoolLevel;
            }
        }
        co_return true;
    } catch (const Cancelled&) { throw; } catch (const std::exception& failure) {
        // A failure other than a cancellation, such as a payment that throws, ends the reroll with
        // false. Modifiers drawn in earlier, paid rounds stay.
        Log::Warning("Quick reroll: {0}", failure.what());
    }
    co_return false;
}

std::vector<const ItemModifierRecord*> ItemService::GetPossibleModifierPool(const Item& item) {
    std::vector<const ItemModifierRecord*> possible;
    for (auto& [tier, row] : pools.GetDataById(item.StaticData->ItemType).TierToModifierPools) {
        for (const std::string& pool : row.ModifierPoolIds) {
            for (auto& asset : sampler.SampleAllMaxValues(pool))
                possible.push_back(&modifiers.GetDataById(asset->AssetId));
        }
    }
    return possible;
}

// ---- Power

int ItemService::CalculatePower(Item& item) {
    // CurrentPower gets the exact value, while the result is rounded and at least 1: 0.3 is stored
    // as it is and returned as 1. Without a row the result is 0.
    if (!item.StaticData) return 0;
    float power = 0;
    auto addStat = [&](Name name, float value) {
        if (const StatRecord* worth = stats.TryGetValue(name.ToString()))
            power += worth->ImportantValue * (worth->BasePowerMultiplier * value);
    };
    auto addModifiers = [&] {
        for (const BonusStatRecord& modifier : item.Modifiers) {
            if (const ItemModifierRecord* record = modifiers.TryGetValue(modifier.Id))
                power += record->PowerMultiply * record->GetLevelValue(modifier.Level);
        }
    };
    // Weapons count by damage per second, weighted by further stats.
    auto addWeapon = [&](auto valueOf, auto& all) {
        // Sets power instead of adding to it, so it has to run before addModifiers. Damage 100,
        // attack speed 2, critical chance 0.2 and critical damage 0.5 give 100 * 2 * (0.2 * 0.5 +
        // 1) = 220.
        power = valueOf(StatName::Damage) * valueOf(StatName::AttackSpeed) *
                (valueOf(StatName::CriticalStrikeChance) * valueOf(StatName::CriticalStrikeDamage) + 1);
        for (auto& [name, stat] : all) {
            if (name != StatName::Damage && name != StatName::AttackSpeed && name != StatName::CriticalStrikeChance &&
                name != StatName::CriticalStrikeDamage)
                addStat(name, valueOf(name));
        }
    };

    if (!IsWeapon(item)) {
        for (auto& [name, value] : item.GetCurrentStatsDict()) addStat(name, value);
        addModifiers();
    } else {
        const World* world = item.IsEquipped ? DefaultWorld() : nullptr;
        if (world && world->Exists(item.ItemEntity)) { // the weapon's entity includes all bonuses
            if (!world->Has<WorldTransform>(item.ItemEntity)) return 0;
            const StatHashMap& live = world->Get<StatHashMap>(item.ItemEntity);
            // addModifiers isn't called here, or the modifiers would count twice.
            addWeapon([&](Name name) { return live.Current(name); }, live.Value);
        } else {
            const StatDictionary& own = item.GetCurrentStatsDict();
            auto valueOf = [&](Name name) {
                auto found = own.find(name);
                return found == own.end() ? 0 : found->second;
            };
            addWeapon(valueOf, own);
            addModifiers();
        }
        // Scales the modifiers' share too. The cast relies on rows of type Weapon being
        // WeaponRecord.
        power *= static_cast<float>(static_cast<const WeaponRecord&>(*item.StaticData).AbilityMultiplier);
    }
    item.CurrentPower = power;
    return std::max(1, ToInt(RoundHalfEven(power)));
}

float ItemService::GetBonusMultiplyPower(const Item& item) const {
    float factor = 1;
    // The shares add up and don't multiply: 0.1 and 0.25 give 1.35.
    for (const BonusStatRecord& modifier : item.Modifiers) factor += modifiers.GetDataById(modifier.Id).PowerMultiply;
    return factor;
}

// ---- Costs. "shard_type" stands for the shards of the item's counter type.

const std::string& ItemService::Resolve(const std::string& assetId, const std::string& counterType) const {
    // The result may refer to the argument itself, so it mustn't outlive assetId.
    return assetId == StaticValue::CurrencyType::ShardType ? shards.GetDataById(counterType).Shard : assetId;
}

std::vector<CostRecord> ItemService::GetUpgradeCost(const std::string& tag, int level,
                                                    const std::string& upgradeId) const {
    std::vector<CostRecord> costs;
    for (const RequirementsRecord& row :
         levels.GetDataById(upgradeId).requirementsRecords.at(level).requirementsRecords)
        costs.push_back(
            {Resolve(row.RequirementId, tag), static_cast<float>(row.RequirementValue), row.RequirementType});
    return costs;
}

bool ItemService::CheckCanUpgrade(const std::string& tag, int level, const std::string& upgradeId) const {
    // The row is checked first, as GetUpgradeCost throws for a level without one.
    return levels.GetDataById(upgradeId).requirementsRecords.contains(level) &&
           pay.VerifyCosts(GetUpgradeCost(tag, level, upgradeId));
}

std::vector<CostRecord> ItemService::GetRerollCost(const std::string& tag, const std::string& rrType,
                                                   int modifierLockNum) const {
    const auto& rows = rerollCosts.GetDataById(rrType).CostRecords;
    auto row = std::ranges::find(rows, modifierLockNum, &RerollCostRecord::ModifierLockNum);
    if (row == rows.end()) throw Error("There is no price for a {0} reroll that keeps {1}", rrType, modifierLockNum);
    // A copy, because the shard type is filled in below and the table must keep its placeholder.
    std::vector<CostRecord> costs = row->CostRecords;
    for (CostRecord& cost : costs) cost.CostAssetId = Resolve(cost.CostAssetId, tag);
    return costs;
}

std::vector<PayoutRecord> ItemService::GetSalvagePayout(const Item& item, float scrapMultiply) const {
    const ItemSalvagePayoutRecord& row = salvage.GetDataById(item.Rarity);
    const std::string& tag = item.StaticData->CounterType;
    std::vector<PayoutRecord> payouts;
    auto add = [&](const std::string& assetId, int amount, const std::string& type, float chance) {
        if (amount > 0 && !assetId.empty()) payouts.emplace_back(assetId, amount, type, chance);
    };
    for (const PayoutRecord& payout : row.Payouts) {
        const bool isShard = payout.PayoutAssetId == StaticValue::CurrencyType::ShardType;
        // scrapMultiply applies to shards only: with 1.5, 10 shards become 15 and other payouts
        // stay as they are.
        const float factor = isShard ? scrapMultiply : 1;
        add(Resolve(payout.PayoutAssetId, tag), ToInt(static_cast<float>(payout.PayoutAmount) * factor),
            payout.AssetType, payout.Chance);
    }
    // Refunds a share of each upgrade from level 2 on, so an item of level 4 covers rows 2, 3 and
    // 4. Each cost is converted to whole units by itself; 50 at a rate of 0.5 gives 25.
    for (int level = 2; level <= item.CurrentLevel; ++level) {
        for (const CostRecord& cost : GetUpgradeCost(tag, level, item.StaticData->UpgradeId))
            add(cost.CostAssetId, ToInt(cost.CostAmount * row.SalvageRefundRate), cost.PaymentType, 1);
    }
    return payouts;
}

} // namespace Game
