/*
 * Sets up the readers of the mode tables and searches their rows: a Defender ability by rarity,
 * and the theme that lists a target.
 */
#include "Game/Data/Blueprints/Modes.h"

#include "Engine/Base/IgnoreCase.h"

#include <cctype>

namespace Game {

BLUEPRINT_READER(DefenderBlueprint)
BLUEPRINT_READER(AbilityDefenderBlueprint)
BLUEPRINT_READER(TowerBlueprint)
BLUEPRINT_READER(ExpeditionContentBlueprint)
BLUEPRINT_READER(ExpeditionMapTicketBlueprint)
BLUEPRINT_READER(ExpeditionModifierBlueprint)
BLUEPRINT_READER(ModeLevelBlueprint)
BLUEPRINT_READER(ModeThemeBlueprint)

const DefenderAbilityLevelRecord* AbilityDefenderRecord::TryGetLevelRecord(Rarity rarity) const {
    auto found = LevelByRarity.find(rarity);
    return found == LevelByRarity.end() ? nullptr : &found->second;
}
Rarity AbilityDefenderRecord::GetNextRarity(Rarity current) const {
    // None marks that nothing is found yet; after that the smallest rarity above current wins.
    // With rows for Common and Epic, Common gives Epic and Epic gives None.
    Rarity next = Rarity::None;
    for (const auto& [rarity, record] : LevelByRarity) {
        if (rarity > current && (next == Rarity::None || rarity < next)) next = rarity;
    }
    return next;
}

bool ModeThemeRecord::ContainsTarget(std::string_view target) const {
    // An empty target matches nothing, not even a row whose TargetId is empty.
    return !target.empty() && std::ranges::any_of(TargetIds, [&](const ModeThemeTargetRecord& record) {
        return IsSameWord(record.TargetId, target);
    });
}
const std::string* ModeThemeBlueprint::TryGetThemeId(std::string_view target) const {
    // The first theme that lists the target wins, so a target in two themes gets the earlier one.
    for (const auto& [id, theme] : *this) {
        if (theme.ContainsTarget(target)) return &id;
    }
    return nullptr;
}

} // namespace Game
