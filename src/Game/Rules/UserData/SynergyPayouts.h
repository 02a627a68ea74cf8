#pragma once
// Payout services of synergies (set bonuses): count items with a trait, turn the reached level into stat bonuses.

#include "Engine/Inject/Container.h"
#include "Game/Data/Blueprints/Backpack.h"
#include "Game/Data/Blueprints/ItemProgress.h"
#include "Game/Data/Blueprints/Items.h"
#include "Game/Data/Blueprints/MiscParam.h"

namespace Game {

// Turns the bonus of a synergy level into a BonusStatRecord without a table row.
class DynamicModifierHelper {
public:
    DynamicModifierHelper(const MiscParam& params, const StatBlueprint& stats) : params(params), stats(stats) {}
    std::vector<BonusStatRecord> GetDynamicModifier(int multiplier, const SynergyAsset& asset) const;

private:
    const MiscParam& params;
    const StatBlueprint& stats;
};

void InstallSynergyPayouts(Container& project); // also binds the requirement "item_amount"

} // namespace Game
