#pragma once
// What synergies count, and what they pay for it.

#include "Engine/Inject/Container.h"
#include "Game/Data/Blueprints/Backpack.h"
#include "Game/Data/Blueprints/ItemProgress.h"
#include "Game/Data/Blueprints/Items.h"
#include "Game/Data/Blueprints/MiscParam.h"

namespace Game {

// Turns what a level pays into bonuses that have no row of their own.
class DynamicModifierHelper {
public:
    DynamicModifierHelper(const MiscParam& params, const StatBlueprint& stats) : params(params), stats(stats) {}
    std::vector<BonusStatRecord> GetDynamicModifier(int multiplier, const SynergyAsset& asset) const;

private:
    const MiscParam& params;
    const StatBlueprint& stats;
};

void InstallSynergyPayouts(Container& project); // also the requirement "item_amount"

} // namespace Game
