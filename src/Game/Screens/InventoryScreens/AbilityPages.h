#pragma once
// Pages with the abilities of an item, one on each page.

#include "Engine/UI/Image.h"
#include "Engine/UI/Text.h"
#include "Foundation/REDIzar/AbilityBlueprint.h"
#include "Kit/UIModule/Lists/ListAdapter.h"

namespace Game {

class AssetService;
class InventoryRuleBlueprint;
struct Item;

struct AbilityPageItemModel {
    std::string AbilityId;
    int Level = 1;
    std::string Wish; // how the item has to be placed for it; a localisation key
};
class AbilityPageItemView final : public TViewMono {
public:
    Ref<Text> abilityName, abilityDescription, specialTag;
    Ref<Image> abilityIcon;
    REFLECT(AbilityPageItemView, abilityName, abilityDescription, specialTag, abilityIcon)
};
class AbilityPageItemPresenter final : public BaseUIItemPresenter<AbilityPageItemView, AbilityPageItemModel> {
public:
    AbilityPageItemPresenter(const AbilityBlueprint& abilities, const AssetService& assets)
        : abilities(abilities), assets(assets) {}
    void BindData(const AbilityPageItemModel& model) override;

private:
    const AbilityBlueprint& abilities;
    const AssetService& assets;
};
class AbilityPagAdapter final
    : public BasicListAdapter<AbilityPageItemModel, AbilityPageItemView, AbilityPageItemPresenter> {};

// All abilities of an item.
class ItemAbilitiesPresenter final : public BaseUIItemPresenter<AbilityPagAdapter, std::shared_ptr<Item>> {
public:
    ItemAbilitiesPresenter(const AssetService& assets, const InventoryRuleBlueprint& rules)
        : assets(assets), rules(rules) {}
    void BindData(const std::shared_ptr<Item>& item) override;

private:
    const AssetService& assets;
    const InventoryRuleBlueprint& rules;
};

} // namespace Game
