/*
 * Rolls the abilities that the player may choose from at a level-up in Defender mode and sends
 * them out as one signal. Ids come from a drop table; the rarity offered depends on what
 * DefenderAbilityEffectService already holds, and the texts come from the ability's own record.
 * Nothing is granted here: a pick reaches that service through DefenderAbilityPickedSignal.
 */
#include "Game/Play/Defender/AbilityRoll.h"

#include "Engine/Base/Log.h"
#include "Game/Play/Defender/AbilityEffects.h"
#include "Game/Rules/Services/DropTableService.h"
#include "Game/World/GameMode/GameMode.h"
#include "Game/World/GameMode/ModeLevel.h"

#include <set>

namespace Game {

void DefenderAbilityRollService::Initialize() {
    levelUp = signals.Subscribe<ModeLevelUpSignal>([this](const ModeLevelUpSignal& level) {
        if (GameModeManager::CurrentGameMode != EGameMode::Defender) return;
        DefenderAbilityChoicesSignal offer{level.NewLevel, RollChoices(ChoiceCount)};
        // No signal goes out if nothing can be offered, for example when every rolled ability is
        // already at its highest rarity.
        if (!offer.Choices.empty()) signals.Fire(offer);
    });
}

// Returns up to `count` different abilities, possibly fewer or none.
std::vector<DefenderAbilityChoice> DefenderAbilityRollService::RollChoices(int count) {
    std::vector<DefenderAbilityChoice> choices;
    const DropRateTableRecord* table = tables.TryGetValue(DropTableId);
    // Without a table this is only a placeholder; the next check tests the table first and so
    // never compares it.
    auto option = table ? table->OptionToValue.find(1) : OrderedMap<int, DropRateTableOptionRecord>::const_iterator();
    if (!table || option == table->OptionToValue.end()) {
        Log::Error("DefenderAbilityRollService: drop table '{0}' has no Option=1 row.", DropTableId);
        return choices;
    }
    std::set<std::string> seen; // includes those that cannot be offered
    // The limit ends the search when the pool is too small: with a count of 3 and only 2 abilities
    // to offer, all attempts are used and 2 are returned.
    for (int i = 0; i < MaxRollAttempts && static_cast<int>(choices.size()) < count; ++i) {
        for (const RarityDrop& drop : drops.RollFromTable(option->second)) {
            const std::string& id = drop.Asset->AssetId;
            // One roll can yield several drops, so the count is checked here, too. As each id
            // passes only once, its errors are logged once per call.
            if (static_cast<int>(choices.size()) >= count || !seen.insert(id).second) continue;
            const AbilityDefenderRecord* idea = ideas.TryGetValue(id);
            if (!idea) {
                Log::Error(
                    "DefenderAbilityRollService: '{0}' rolled from pool but missing in AbilityDefender blueprint.", id);
                continue;
            }
            const Rarity rarity = ResolveOfferedRarity(*idea, drop.Rarity);
            // None means that there is no rarity left to offer.
            if (rarity == Rarity::None) continue;
            if (auto choice = CreateChoice(*idea, rarity)) choices.push_back(std::move(*choice));
        }
    }
    return choices;
}

// For an ability the player already has, the roll decides only that it appears: its rarity is the
// one after the last pick. A new one keeps the rolled rarity if it has a record for it, otherwise
// it starts at its first.
Rarity DefenderAbilityRollService::ResolveOfferedRarity(const AbilityDefenderRecord& idea, Rarity rolled) const {
    auto known = effects.AcquiredAbilities().find(idea.Id);
    if (known != effects.AcquiredAbilities().end()) return idea.GetNextRarity(known->second.Picks.back().Rarity);
    return idea.TryGetLevelRecord(rolled) ? rolled : idea.GetFirstRarity();
}

std::optional<DefenderAbilityChoice> DefenderAbilityRollService::CreateChoice(const AbilityDefenderRecord& idea,
                                                                              Rarity rarity) const {
    // The rarity must have a level record, as the result is used unchecked.
    const DefenderAbilityLevelRecord& level = *idea.TryGetLevelRecord(rarity);
    const AbilityRecord* ability = abilities.TryGetValue(idea.Id);
    if (!ability) {
        Log::Error("DefenderAbilityRollService: '{0}' ({1}) missing in Ability blueprint.", idea.Id,
                   EnumText(idea.Type));
        return {};
    }
    // Keeps a pointer to the blueprint record, which must therefore outlive the choice.
    DefenderAbilityChoice choice{rarity,
                                 &idea,
                                 level.Level,
                                 ability->Name,
                                 ability->Description,
                                 IconOfLevel(ability->Icon, level.Level),
                                 BuildLevelDescription(level)};
    // Fallback for levels without a number to show. Levels count from 1, so three records cover
    // levels 1 to 3, and others keep an empty text.
    if (choice.LevelDescription.empty() && level.Level >= 1 &&
        level.Level <= static_cast<int>(ability->LevelRecords.size()))
        choice.LevelDescription = ability->GetLevelRecord(level.Level).LevelDescription;
    return choice;
}

// Replaces the last digit: "icon_1" with level 3 becomes "icon_3". A name without a digit at the
// end, or shorter than two characters, is returned as it is.
std::string IconOfLevel(const std::string& icon, int level) {
    if (icon.size() < 2 || icon.back() < '0' || icon.back() > '9') return icon;
    return Format("{0}{1}", std::string_view(icon).substr(0, icon.size() - 1), level);
}

std::string BuildLevelDescription(const DefenderAbilityLevelRecord& level) {
    if (level.Chance != 0) return Format("{0:0.#}%", level.Chance * 100);
    if (level.Duration != 0) return Format("{0:0.#}s", level.Duration);
    for (float bonus : {level.StatMagnitude, level.HealAmount, level.AtkSpeedBonus, level.AoeBonus, level.RangeBonus,
                        level.DamageBonus, level.CritChanceBonus, level.CritDmgBonus}) {
        if (bonus != 0) return Format("+{0:0.#}%", bonus * 100);
    }
    // Empty tells CreateChoice to use the text of the ability's level.
    return {};
}

} // namespace Game
