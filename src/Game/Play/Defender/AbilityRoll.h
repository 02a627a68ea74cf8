#pragma once
// Each new level in the mill brings up to three ideas, of which the player chooses one. What he has chosen before comes
// again only in a rarer form.

#include "Engine/Inject/Hooks.h"
#include "Engine/Inject/SignalBus.h"
#include "Foundation/REDIzar/AbilityBlueprint.h"
#include "Game/Data/Blueprints/Drops.h"
#include "Game/Play/Defender/Signals.h"

namespace Game {

class DefenderAbilityEffectService;
class DropTableService;

class DefenderAbilityRollService final : public IInitializable {
public:
    static constexpr char DropTableId[] = "DefenderAbilityLevelUpDrop";
    static constexpr int ChoiceCount = 3, MaxRollAttempts = 20;

    DefenderAbilityRollService(SignalBus& signals, DropTableService& drops, const ItemDropRateTableBlueprint& tables,
                               const AbilityDefenderBlueprint& ideas, const AbilityBlueprint& abilities,
                               const DefenderAbilityEffectService& effects)
        : signals(signals), drops(drops), tables(tables), ideas(ideas), abilities(abilities), effects(effects) {}
    void Initialize() override;

    // At most so many, and none twice.
    std::vector<DefenderAbilityChoice> RollChoices(int count);

private:
    Rarity ResolveOfferedRarity(const AbilityDefenderRecord& idea, Rarity rolled) const; // None: it cannot be offered
    std::optional<DefenderAbilityChoice> CreateChoice(const AbilityDefenderRecord& idea, Rarity rarity) const;

    SignalBus& signals;
    DropTableService& drops;
    const ItemDropRateTableBlueprint& tables;
    const AbilityDefenderBlueprint& ideas;
    const AbilityBlueprint& abilities;
    const DefenderAbilityEffectService& effects;
    Subscription levelUp;
};

// What a level gives, in a word: "12%", "3.5s", "+20%". Empty when it has no such number.
std::string BuildLevelDescription(const DefenderAbilityLevelRecord& level);

} // namespace Game
