#pragma once
// Stats and modifiers of an item in its details popup.

#include "Game/Screens/InventoryScreens/ItemWidgets.h"

namespace Game {

class ItemRerollService;

class ItemStatsPresenter final : public BaseUIItemPresenter<ItemStatAdapter, std::shared_ptr<Item>> {
public:
    explicit ItemStatsPresenter(const StatBlueprint& stats) : stats(stats) {}
    void BindData(const std::shared_ptr<Item>& item) override;
    // Counts each stat up to its new value, one after the other, with a pause in between.
    Task<> CountUp(std::shared_ptr<Item> item, float pause);

private:
    const StatBlueprint& stats;
};

// Modifiers of an item, and the price of a reroll. Locked modifiers stay.
class ItemExtrasPresenter final : public BaseUIItemPresenter<ModifierStatAdapter, std::shared_ptr<Item>> {
public:
    ItemExtrasPresenter(const ItemRerollService& rerolls, const ItemModifierBlueprint& modifiers,
                        const TransactionManager& transactions)
        : rerolls(rerolls), modifiers(modifiers), transactions(transactions) {}
    void BindData(const std::shared_ptr<Item>& item) override;

    Ref<UpgradeCostAdapter> Price;
    std::vector<Ref<Button>> Rerolls; // disabled while all modifiers are locked: a reroll would change nothing
    std::vector<int> Locked;          // indices of locked modifiers; kept when another item is shown

private:
    const ItemRerollService& rerolls;
    const ItemModifierBlueprint& modifiers;
    const TransactionManager& transactions;
};

} // namespace Game
