#pragma once
// What a house needs, what it gives, and what lies in its store: the small cells of all screens of the town.
//
//     View->requireListAdapter->InitItemAdapter(RequirementRows(level.Requirements, requirements));
//     View->bonusListAdapter->InitItemAdapter(BonusRows(towns.GetAllBonusBuildingId(house.Id, 2)));

#include "Engine/UI/Button.h"
#include "Engine/UI/Text.h"
#include "Foundation/ToolsCollection/Requirements.h"
#include "Foundation/ToolsCollection/Wallet.h"
#include "Game/Data/Blueprints/Presentation.h"
#include "Game/Data/Blueprints/Town.h"
#include "Game/Rules/Services/TooltipControllerView.h"
#include "Game/Screens/InventoryScreens/StorageTab.h"
#include "Kit/UIModule/ScreenPresenter.h"

namespace Game {

class AssetService;
class ToastMessageService;

// ---- Something that is asked for, with the way to where it can be had; or something that is given, which a tap explains

struct BuildingRequirementOrBonusItemModel {
    bool IsRequirement = false;
    std::string ItemId, ItemType;
    int CurrentAmount = 0, RequireAmount = 0;
    float BonusAmount = 0;
    bool IsMet = false;
};
std::vector<BuildingRequirementOrBonusItemModel> RequirementRows(const std::vector<RequirementsRecord>& wanted,
                                                                 const RequirementService& requirements);
std::vector<BuildingRequirementOrBonusItemModel> BonusRows(const AssetList& bonuses);

class BuildingRequirementOrBonusItemView final : public BaseItemToolTipView {
public:
    Ref<Button> btnOpenDeeplink;
    Ref<Object> go, requirementObject, bonusObject;
    Ref<Image> requirementIcon, bonusIcon;
    Ref<Text> requirementAmount, bonusAmount;
    REFLECT_DERIVED(BuildingRequirementOrBonusItemView, BaseItemToolTipView, btnOpenDeeplink, go, requirementObject,
                    bonusObject, requirementIcon, bonusIcon, requirementAmount, bonusAmount)
};
class BuildingRequirementOrBonusItemPresenter final
    : public BaseUIItemPresenter<BuildingRequirementOrBonusItemView, BuildingRequirementOrBonusItemModel> {
public:
    BuildingRequirementOrBonusItemPresenter(const AssetToDeeplinkBlueprint& links, const ResourceBlueprint& resources,
                                            const BuildingBlueprint& buildings, const CommonToolTipBlueprint& tooltips,
                                            const AssetService& assets, ToastMessageService& toasts, SignalBus& signals)
        : links(links), resources(resources), buildings(buildings), tooltips(tooltips), assets(assets), toasts(toasts),
          signals(signals) {}
    void BindData(const BuildingRequirementOrBonusItemModel& model) override;

private:
    void BindRequirement(const BuildingRequirementOrBonusItemModel& model);
    void BindBonus(const BuildingRequirementOrBonusItemModel& model);
    void HandleDeeplinkClick(const std::string& type, const std::string& id) const;

    const AssetToDeeplinkBlueprint& links;
    const ResourceBlueprint& resources;
    const BuildingBlueprint& buildings;
    const CommonToolTipBlueprint& tooltips;
    const AssetService& assets;
    ToastMessageService& toasts;
    SignalBus& signals;
};
class BuildingRequirementOrBonusAdapter final
    : public BasicListAdapter<BuildingRequirementOrBonusItemModel, BuildingRequirementOrBonusItemView,
                              BuildingRequirementOrBonusItemPresenter> {};
class BuildingRequirementOrBonusGridAdapter final
    : public BasicGridAdapter<BuildingRequirementOrBonusItemModel, BuildingRequirementOrBonusItemView,
                              BuildingRequirementOrBonusItemPresenter> {};

// ---- A material that a tap explains

struct BuildingMaterialItemModel {
    std::string resourceId;
};
class BuildingMaterialItemView final : public BaseItemToolTipView {
public:
    REFLECT_DERIVED(BuildingMaterialItemView, BaseItemToolTipView)
};
class BuildingMaterialItemPresenter final
    : public BaseUIItemPresenter<BuildingMaterialItemView, BuildingMaterialItemModel> {
public:
    explicit BuildingMaterialItemPresenter(const ResourceBlueprint& resources) : resources(resources) {}
    void BindData(const BuildingMaterialItemModel& model) override;

private:
    const ResourceBlueprint& resources;
};

// ---- A condition in words

struct RequireItemModel {
    std::string requireDescription;
    int currentAmount = 0, requireAmount = 0;
    bool isMet = false;
};
class RequireItemView final : public TViewMono {
public:
    Ref<Text> requireText;
    Ref<Image> requireIcon;
    Name metIcon, notMetIcon;
    REFLECT(RequireItemView, requireText, requireIcon, metIcon, notMetIcon)
};
class RequireItemPresenter final : public BaseUIItemPresenter<RequireItemView, RequireItemModel> {
public:
    void BindData(const RequireItemModel& model) override;
};
class RequireListAdapter final : public BasicListAdapter<RequireItemModel, RequireItemView, RequireItemPresenter> {};

// ---- Materials in a row: those of a store, or those that something takes

class ExcavationMaterialListAdapter final
    : public BasicListAdapter<StorageItemModel, StorageItemView, StorageItemPresenter> {};

} // namespace Game
