/*
 * Answers questions about heroes, enemies and counters that take more than a row lookup by id. The
 * methods scan a table's rows, or the entries inside one row, and leave both unchanged. A returned
 * pointer refers to the entry inside its record, so it is valid only while that record stays in
 * place, and it is null when nothing matches.
 */
#include "Game/Data/Blueprints/Units.h"
#include "Game/Data/Constants/Payouts.h"

namespace Game {

BLUEPRINT_READER(CharacterBlueprint)
BLUEPRINT_READER(CharacterLevelModifierBlueprint)
BLUEPRINT_READER(EnemyBlueprint)
BLUEPRINT_READER(EnemyLevelModifierBlueprint)
BLUEPRINT_READER(EnemyLevelPowerBlueprint)
BLUEPRINT_READER(EnemyTypeBlueprint)
BLUEPRINT_READER(CounterTableBlueprint)
BLUEPRINT_READER(MonsterModifierAbilityStatBlueprint)

bool CharacterRecord::IsAscendLevel(int level) const {
    return std::ranges::any_of(AscendBonuses, [=](const AscendBonus& bonus) { return bonus.AscendLevel == level; });
}
int CharacterRecord::AscendedCount(int level) const {
    // Counts entries, not distinct levels: with bonuses at 10, 20 and 30, level 25 gives 2.
    return static_cast<int>(
        std::ranges::count_if(AscendBonuses, [=](const AscendBonus& bonus) { return bonus.AscendLevel <= level; }));
}
const PassiveBonus* CharacterRecord::GetPassiveBonus(int level) const {
    auto found = std::ranges::find(PassiveBonuses, level, &PassiveBonus::PassiveAcquireLevel);
    return found == PassiveBonuses.end() ? nullptr : &*found;
}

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
    // The last hero and an id that is not listed both lead to the first hero. The end test comes
    // first because `found + 1` is not allowed on the end iterator.
    return found == ids.end() || found + 1 == ids.end() ? ids.front() : found[1];
}
std::string CharacterBlueprint::GetPreviousHeroId(std::string_view currentHeroId) const {
    std::vector<std::string> ids = GetAllHeroIds();
    if (ids.empty()) return {};
    auto found = std::ranges::find(ids, currentHeroId);
    // Mirror of the step forward: with A, B, C, going back from A gives C, and so does an unknown
    // id.
    return found == ids.end() || found == ids.begin() ? ids.back() : found[-1];
}

int CharacterLevelModifierBlueprint::GetNextHeroShardRequire(const std::string& levelModType, int level) const {
    for (const CharacterLevelModifierRecord& record : GetDataById(levelModType).LevelModRecords) {
        // The row of `level` itself still counts. Rows are taken in stored order, so they must
        // ascend for the nearest price to win.
        if (record.Level < level) continue;
        for (const RequirementsRecord& requirement : record.Requirements) {
            if (requirement.RequirementType == StaticValue::PaymentPayoutType::HeroShard)
                return requirement.RequirementValue;
        }
    }
    return 0;
}
int CharacterLevelModifierBlueprint::GetMaxLevel(const std::string& levelModType) const {
    // Compares all rows instead of trusting the last; no rows give 0.
    int most = 0;
    for (const auto& record : GetDataById(levelModType).LevelModRecords) most = std::max(most, record.Level);
    return most;
}

StatDictionary EnemyLevelRecord::GetStatDictionary() const {
    StatDictionary stats = StatsOf(*this);
    stats.erase("OutRangeThreshold"); // these two control its AI
    stats.erase("RePositionThreshold");
    stats["LastDamageTaken"] = 0;
    return stats;
}
float EnemyLevelPowerBlueprint::GetBonusMultiplier(int levelGap) const {
    for (const auto& [id, record] : *this) {
        auto [lowest, highest] = record.LevelGapRange;
        // The first matching row wins, so overlapping ranges depend on table order. A range of 3
        // to 5 takes a gap of 5 but not 6.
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
    // The enum is stored as its number, so a reader must convert it back.
    stats["ReflectCounterType"] = static_cast<float>(ReflectCounterType);
    return stats;
}
const MonsterModifierAbilityStatLevelRecord* MonsterModifierAbilityStatRecord::TryGetLevelRecord(int level) const {
    // Needs the exact level; unlike GetLevelModRecord, it does not fall back to the nearest row.
    auto found = Levels.find(level);
    return found == Levels.end() ? nullptr : &found->second;
}

} // namespace Game
