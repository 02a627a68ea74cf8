#pragma once
// What one item is worth, in its window: the numbers of the thing itself, and its extras with their locks.

#include "Game/Screens/InventoryScreens/ItemWidgets.h"

namespace Game {

class ItemRerollService;

class ItemStatsPresenter final : public BaseUIItemPresenter<ItemStatAdapter, std::shared_ptr<Item>> {
public:
    explicit ItemStatsPresenter(const StatBlueprint& stats) : stats(stats) {}
    void BindData(const std::shared_ptr<Item>& item) override;
    // To what the item has now, one number after the other with a pause between them.
    Task<> CountUp(std::shared_ptr<Item> item, float pause);

private:
    const StatBlueprint& stats;
};

// Below them stands what it costs to roll for new ones. Those that are locked stay.
class ItemExtrasPresenter final : public BaseUIItemPresenter<ModifierStatAdapter, std::shared_ptr<Item>> {
public:
    ItemExtrasPresenter(const ItemRerollService& rerolls, const ItemModifierBlueprint& modifiers,
                        const TransactionManager& transactions)
        : rerolls(rerolls), modifiers(modifiers), transactions(transactions) {}
    void BindData(const std::shared_ptr<Item>& item) override;

    Ref<UpgradeCostAdapter> Price;
    std::vector<int> Locked; // of the rows; kept from item to item

private:
    const ItemRerollService& rerolls;
    const ItemModifierBlueprint& modifiers;
    const TransactionManager& transactions;
};

} // namespace Game
