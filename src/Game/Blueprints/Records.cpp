// What the records of the design tables can tell about themselves.

#include "Engine/Base/Random.h"
#include "Game/Blueprints/Backpack.h"
#include "Game/Blueprints/Drops.h"
#include "Game/Blueprints/ItemProgress.h"
#include "Game/Blueprints/Modes.h"
#include "Game/Blueprints/Presentation.h"
#include "Game/Blueprints/Quests.h"
#include "Game/Blueprints/Town.h"
#include "Game/Blueprints/Units.h"

#include <cctype>

namespace Game {

// Walks the reflected fields and reads the float ones straight from the row's memory, so `row`
// must point to an object of exactly `type`. Whole numbers, texts and lists are skipped.
StatDictionary StatsOf(const TypeInfo& type, const void* row) {
    StatDictionary stats;
    for (const FieldInfo& field : type.Fields) {
        const TypeInfo& column = field.Type();
        if (column.Shape != Shape::Float) continue;
        float value = static_cast<float>(column.GetFloat(field.In(row)));
        // A MaxHealth of 120 gives both MaxHealth and Health the value 120. A float column named
        // Health that comes later in the row replaces this value.
        if (field.Name == "MaxHealth") stats["Health"] = value;
        stats[field.Name] = value;
    }
    return stats;
}

// ---- Heroes

bool CharacterRecord::IsAscendLevel(int level) const {
    return std::ranges::any_of(AscendBonuses, [=](const AscendBonus& bonus) { return bonus.AscendLevel == level; });
}
// Counts the bonuses reached so far, in whatever order they are listed: with ascend levels 10, 20
// and 30, level 20 and level 25 both give 2.
int CharacterRecord::AscendedCount(int level) const {
    return static_cast<int>(
        std::ranges::count_if(AscendBonuses, [=](const AscendBonus& bonus) { return bonus.AscendLevel <= level; }));
}
// Matches only the exact level at which a bonus is acquired; a level between two bonuses gives
// null, not the earlier bonus.
const PassiveBonus* CharacterRecord::GetPassiveBonus(int level) const {
    auto found = std::ranges::find(PassiveBonuses, level, &PassiveBonus::PassiveAcquireLevel);
    return found == PassiveBonuses.end() ? nullptr : &*found;
}

// Keeps the order of the table, which is also the order in which the next and previous hero are
// found.
std::vector<std::string> CharacterBlueprint::GetAllHeroIds() const {
    std::vector<std::string> ids;
    for (const auto& [id, hero] : *this) {
        if (hero.DisplayInHeroBuilding) ids.push_back(id);
    }
    return ids;
}
std::string CharacterBlueprint::GetNextHeroId(std::string_view currentHeroId) const {
    std::vector<std::string> ids = GetAllHeroIds();
    if (ids.empty()) return {};
    auto found = std::ranges::find(ids, currentHeroId);
    // Wraps round: with A, B and C, B leads to C and C to A. An id that is not in the list, such
    // as a hero who is not displayed, leads to the first.
    return found == ids.end() || found + 1 == ids.end() ? ids.front() : found[1];
}
std::string CharacterBlueprint::GetPreviousHeroId(std::string_view currentHeroId) const {
    std::vector<std::string> ids = GetAllHeroIds();
    if (ids.empty()) return {};
    auto found = std::ranges::find(ids, currentHeroId);
    // The mirror of GetNextHeroId, except that an unknown id leads to the last hero.
    return found == ids.end() || found == ids.begin() ? ids.back() : found[-1];
}

int CharacterLevelModifierBlueprint::GetNextHeroShardRequire(const std::string& levelModType, int level) const {
    for (const CharacterLevelModifierRecord& record : GetDataById(levelModType).LevelModRecords) {
        // `level` itself is included, and levels that need no shards are passed over. If levels 5
        // and 10 need shards, 4 and 5 both give the amount of level 5, and 6 gives that of level
        // 10. This relies on records in ascending order.
        if (record.Level < level) continue;
        for (const RequirementsRecord& requirement : record.Requirements) {
            if (requirement.RequirementType == "hero_shard") return requirement.RequirementValue;
        }
    }
    return 0;
}
int CharacterLevelModifierBlueprint::GetMaxLevel(const std::string& levelModType) const {
    // Compares all records and so does not depend on their order; without records the result is 0.
    int most = 0;
    for (const auto& record : GetDataById(levelModType).LevelModRecords) most = std::max(most, record.Level);
    return most;
}

// ---- Enemies

StatDictionary EnemyLevelRecord::GetStatDictionary() const {
    StatDictionary stats = StatsOf(*this);
    stats.erase("OutRangeThreshold"); // these two steer its behaviour
    stats.erase("RePositionThreshold");
    // Written after the columns are read, so the stat starts at 0 whatever the row contains.
    stats["LastDamageTaken"] = 0;
    return stats;
}
float EnemyLevelPowerBlueprint::GetBonusMultiplier(int levelGap) const {
    for (const auto& [id, record] : *this) {
        // Both ends belong to the range: 5 to 10 covers a gap of 5 and one of 10. Where ranges
        // overlap, the first in the table wins. A gap outside all of them gives 0, not 1, so
        // callers must not take the result for a neutral factor.
        auto [lowest, highest] = record.LevelGapRange;
        if (lowest <= levelGap && levelGap <= highest) return record.Multiplier;
    }
    return 0;
}
std::vector<std::string> CounterTableBlueprint::GetAllCounterTypes() const {
    std::vector<std::string> types;
    for (const auto& [type, record] : *this) types.push_back(type);
    return types;
}
StatDictionary MonsterModifierAbilityStatLevelRecord::GetStatDictionary() const {
    StatDictionary stats = StatsOf(*this);
    // StatsOf takes float columns only, so this value is added by hand, as a number that readers
    // must convert back.
    stats["ReflectCounterType"] = static_cast<float>(ReflectCounterType);
    return stats;
}
const MonsterModifierAbilityStatLevelRecord* MonsterModifierAbilityStatRecord::TryGetLevelRecord(int level) const {
    auto found = Levels.find(level);
    return found == Levels.end() ? nullptr : &found->second;
}

// ---- Items and the backpack

std::vector<CostRecord> ItemStarUpgradeBlueprint::GetUpgradeCost(int star) const {
    // A star without a record gives an empty list, which callers cannot tell from an upgrade that
    // costs nothing.
    const ItemStarUpgradeRecord* record = TryGetValue(star);
    return record ? record->CostRecords : std::vector<CostRecord>();
}
int ItemStarUpgradeBlueprint::GetUpgradeCostItemCount(int star) const {
    // Returns the first entry with this payment type; further ones are not added up.
    for (const CostRecord& cost : GetUpgradeCost(star)) {
        if (cost.PaymentType == "item_star_upgrade_material") return static_cast<int>(cost.CostAmount);
    }
    return 0;
}

const SynergyLevel& SynergyRecord::GetNextOrMaxLevel(int level) const {
    // Needed before the clamp, whose upper bound would be -1 for an empty list.
    if (SynergyLevels.empty()) throw Error("The synergy {0} has no levels", Id);
    // Levels count from 1 and the list from 0, so `level` as an index already points to the
    // following entry. With three levels, 0 gives the first, 1 the second, and 3 is clamped to the
    // last.
    return SynergyLevels[std::clamp<int>(level, 0, static_cast<int>(SynergyLevels.size()) - 1)];
}
std::vector<int> SynergyRecord::GetRequirementValueLevels() const {
    std::vector<int> values;
    for (const SynergyLevel& level : SynergyLevels) values.push_back(level.Requirement.RequirementValue);
    return values;
}
std::vector<float> SynergyRecord::GetBonusValueLevels() const {
    std::vector<float> values;
    // Turns a fraction into percent, 0.1 into 10. The values are in the same order as those of
    // GetRequirementValueLevels, so equal indices belong to the same level.
    for (const SynergyLevel& level : SynergyLevels) values.push_back(level.BonusSynergy.ModifierValue * 100);
    return values;
}

// ---- Drops

OrderedMap<Rarity, float> DropRateTableOptionRecord::GetWeightByRarity() const {
    // Rarity::None has no entry, so a draw from this map cannot yield it. GetPoolIdByRarity gives
    // the pools for the rarity drawn.
    return {{Rarity::Common, static_cast<float>(Common)},
            {Rarity::Rare, static_cast<float>(Rare)},
            {Rarity::Epic, static_cast<float>(Epic)},
            {Rarity::Legendary, static_cast<float>(Legendary)},
            {Rarity::Mythic, static_cast<float>(Mythic)}};
}
const std::vector<std::string>& DropRateTableOptionRecord::GetPoolIdByRarity(Rarity rarity) const {
    // The function returns a reference, so the empty result must outlive the call.
    static const std::vector<std::string> none;
    switch (rarity) {
    case Rarity::Common: return CommonPoolId;
    case Rarity::Rare: return RarePoolId;
    case Rarity::Epic: return EpicPoolId;
    case Rarity::Legendary: return LegendaryPoolId;
    case Rarity::Mythic: return MythicPoolId;
    default: return none;
    }
}

// ---- Modes

const DefenderAbilityLevelRecord* AbilityDefenderRecord::TryGetLevelRecord(Rarity rarity) const {
    auto found = LevelByRarity.find(rarity);
    return found == LevelByRarity.end() ? nullptr : &found->second;
}
Rarity AbilityDefenderRecord::GetNextRarity(Rarity current) const {
    Rarity next = Rarity::None;
    for (const auto& [rarity, record] : LevelByRarity) {
        // Looks for the lowest rarity above the current one that has a record, so gaps are
        // skipped: with only Common and Epic, Common leads to Epic. From the highest one the
        // result is None.
        if (rarity > current && (next == Rarity::None || rarity < next)) next = rarity;
    }
    return next;
}

bool ModeThemeRecord::ContainsTarget(std::string_view target) const {
    // std::tolower is undefined for negative values, which a plain char can have, hence the
    // conversion to unsigned.
    auto same = [](char a, char b) { return std::tolower(uint8_t(a)) == std::tolower(uint8_t(b)); };
    // An empty target never matches, even if a record has an empty id. Otherwise the whole id must
    // be equal apart from case.
    return !target.empty() && std::ranges::any_of(TargetIds, [&](const ModeThemeTargetRecord& record) {
        return std::ranges::equal(record.TargetId, target, same);
    });
}
const std::string* ModeThemeBlueprint::TryGetThemeId(std::string_view target) const {
    for (const auto& [id, theme] : *this) {
        // If several themes list the target, the first in the table wins. The pointer refers to
        // the table's own key and is valid only as long as that entry.
        if (theme.ContainsTarget(target)) return &id;
    }
    return nullptr;
}

// ---- The town

const BuildingLevelRecord& BuildingRecord::GetLevelRecord(int level) const {
    // Levels start at 1, so level 1 is entry 0. GetMaxLevel must not exceed the length of the
    // list, since the access below has no check of its own.
    if (level < 1 || level > GetMaxLevel()) throw Error("The building {0} has no level {1}", Id, level);
    return LevelToAttributeValue[level - 1];
}
std::string BuildingBlueprint::GetBuildingIdByType(ResourceBuildingType type) const {
    for (const auto& [id, building] : *this) {
        if (building.BuildingType == type) return id;
    }
    // A type without a building gives the town centre, not an empty id, so callers cannot see that
    // the search failed.
    return "Town_Center";
}
std::vector<ResourceBuildingType> BuildingBlueprint::GetCanWorkOnBuildingsType() const {
    std::vector<ResourceBuildingType> types;
    for (const auto& [id, building] : *this) {
        // Several buildings can share a type; each type is listed once, where it first appears.
        if (building.CanWorkOn && std::ranges::find(types, building.BuildingType) == types.end())
            types.push_back(building.BuildingType);
    }
    return types;
}

const TownSlotRecord* TownRecord::GetSlotRecord(int slotIndex) const {
    // Searches by the SlotIndex of the record, not by position in the list, so a town may list
    // just some of its slots.
    auto found = std::ranges::find(RestrictBuildingTypes, slotIndex, &TownSlotRecord::SlotIndex);
    return found == RestrictBuildingTypes.end() ? nullptr : &*found;
}
bool TownBlueprint::IsThisBuildingSlotRestricted(std::string_view townId, std::string_view buildingId,
                                                 int slotIndex) const {
    const TownRecord* town = TryGetValue(std::string(townId));
    // An unknown town restricts nothing. All records of the slot are considered here, whereas
    // GetSlotRecord stops at the first.
    return town && std::ranges::any_of(town->RestrictBuildingTypes, [&](const TownSlotRecord& slot) {
               return slot.SlotIndex == slotIndex &&
                      std::ranges::find(slot.RestrictBuildingId, buildingId, &RestrictBuilding::RestrictBuildingId) !=
                          slot.RestrictBuildingId.end();
           });
}
const std::string* TownBlueprint::GetCameraStateId(std::string_view townId, int slotIndex) const {
    const TownRecord* town = TryGetValue(std::string(townId));
    const TownSlotRecord* slot = town ? town->GetSlotRecord(slotIndex) : nullptr;
    // Null if the town is unknown or has no record for this slot.
    return slot ? &slot->CameraStateId : nullptr;
}

float WorkerSkill::GetRandomValue(Random& random) const {
    // A step of 0 means a fixed value. It also avoids the division by zero below and leaves the
    // random generator untouched.
    if (ValueStep == 0) return ValueRange.x;
    // Rounds the draw to a multiple of the step, counted from 0 and not from the lower end. With a
    // range of 1 to 2 and a step of 0.25, a draw of 1.4 is 5.6 steps, rounded to 6, which gives
    // 1.5.
    return ValueStep * std::nearbyint(random.NextFloat(ValueRange.x, ValueRange.y) / ValueStep);
}
const Game::WorkerSkill& WorkerRecord::GetRandomWorkerSkill(Random& random) const {
    if (WorkerSkill.empty()) throw Error("Workers of level {0} have no skills", Level);
    // The size is passed as the upper bound, so this relies on NextInt leaving that bound out.
    return WorkerSkill[random.NextInt(0, static_cast<int>(WorkerSkill.size()))];
}

// ---- Quests

namespace {
// Gives task records with different requirement types one common view. The pointers refer to the
// elements of the record's own list, so they are valid only while that list is neither changed nor
// destroyed.
template<class List> std::vector<const QuestRequirement*> Each(const List& requirements) {
    std::vector<const QuestRequirement*> list;
    for (const auto& requirement : requirements) list.push_back(&requirement);
    return list;
}
} // namespace

std::vector<const QuestRequirement*> TaskRecord::RequirementRecords() const { return Each(Requirements); }
std::vector<const QuestRequirement*> MainQuestTaskRecord::RequirementRecords() const { return Each(Requirements); }

// ---- Links

const std::string* AssetToDeeplinkBlueprint::GetDeeplinkId(std::string_view assetType, std::string_view assetId) const {
    for (const auto& [id, record] : *this) {
        // Type and id must both match exactly, including case; the first such row wins.
        if (record.AssetType == assetType && record.AssetId == assetId) return &record.DeeplinkId;
    }
    return nullptr;
}

} // namespace Game
