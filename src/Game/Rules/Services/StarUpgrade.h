#pragma once
// Price of a star upgrade: other items with the same trait and a certain star. The cost's id contains the upgraded
// item, the star and the chosen materials: "sword_1|3" or "sword_1|3>axe_7,axe_9".

#include "Game/Data/Constants/Payouts.h"
#include "Game/Rules/Services/EconomyOwners.h"

namespace Game {

struct StarUpgradeCost {
    static constexpr auto& Type =
        StaticValue::PaymentPayoutType::ItemStarUpgradeMaterial; // key of the cost and of the requirement

    static std::string BuildCostAssetId(const std::string& targetId, int star,
                                        const std::vector<std::string>& materialIds = {});
    static std::optional<StarUpgradeCost> TryParseCostAssetId(std::string_view text);

    // All suitable items in the inventory, the oldest first.
    std::vector<std::string> EligibleMaterials(const IItemStorage& items) const;
    // The chosen ones of them in that order, or all if none are chosen.
    std::vector<std::string> PayableMaterials(const IItemStorage& items) const;

    std::string TargetId;
    int Star = 0;
    std::vector<std::string> MaterialIds;
};

} // namespace Game
