#pragma once
// Price of a star upgrade: other items with the same trait and a certain star. The cost's id contains the upgraded
// item, the star and the chosen materials: "sword_1|3" or "sword_1|3>axe_7,axe_9".

#include "Game/Data/Constants/Payouts.h"

namespace Game {

class InventoryManager;
class UserDataManager;
struct Item;

struct StarUpgradeCost {
    static constexpr auto& Type =
        StaticValue::PaymentPayoutType::ItemStarUpgradeMaterial; // key of the cost and of the requirement

    static std::string BuildCostAssetId(const std::string& targetId, int star,
                                        const std::vector<std::string>& materialIds = {});
    static std::optional<StarUpgradeCost> TryParseCostAssetId(std::string_view text);
    // Spare items that can upgrade the target, the oldest first.
    static std::vector<std::shared_ptr<Item>> EligibleMaterials(const Item& target, int star,
                                                                const UserDataManager& user);

    std::vector<std::shared_ptr<Item>> EligibleMaterials(const InventoryManager& inventory,
                                                         const UserDataManager& user) const;
    // The chosen ones of them in that order, or all if none are chosen.
    std::vector<std::shared_ptr<Item>> PayableMaterials(const InventoryManager& inventory,
                                                        const UserDataManager& user) const;

    std::string TargetId;
    int Star = 0;
    std::vector<std::string> MaterialIds;
};

} // namespace Game
