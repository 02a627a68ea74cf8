#pragma once
// Offers up to three Defender abilities at each new mode level; the player picks one. An ability that he already has is
// offered in its next rarity.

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

    // At most `count` choices, without duplicates.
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

// The main value of a level: "12%", "3.5s", "+20%". Empty when it has none.
std::string BuildLevelDescription(const DefenderAbilityLevelRecord& level);

} // namespace Game
