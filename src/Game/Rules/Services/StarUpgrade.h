#pragma once
// The price of a star upgrade: other items of the same trait with a certain star. Which item is upgraded, and which
// materials the player has chosen, stand in the id of the cost: "sword_1|3" or "sword_1|3>axe_7,axe_9".

#include "Game/Data/Constants/Payouts.h"
#include "Game/Rules/Services/EconomyOwners.h"

namespace Game {

struct StarUpgradeCost {
    static constexpr auto& Type =
        StaticValue::PaymentPayoutType::ItemStarUpgradeMaterial; // of the cost, and of the requirement

    static std::string BuildCostAssetId(const std::string& targetId, int star,
                                        const std::vector<std::string>& materialIds = {});
    static std::optional<StarUpgradeCost> TryParseCostAssetId(std::string_view text);

    // What the inventory has for it, the oldest first.
    std::vector<std::string> EligibleMaterials(const IItemStorage& items) const;
    // The same, or those of them that were chosen, in that order.
    std::vector<std::string> PayableMaterials(const IItemStorage& items) const;

    std::string TargetId;
    int Star = 0;
    std::vector<std::string> MaterialIds;
};

} // namespace Game
