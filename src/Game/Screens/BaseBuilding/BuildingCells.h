/*
 * Each kind of cell is a set of parts: a model with plain values, a view with the references to
 * its UI objects, a presenter that writes the one into the other, and adapters that tie the three
 * together for a list or grid. A screen builds a vector of models and hands it to an adapter.
 * Requirements and bonuses share one set, so that both can use the same cell and the same
 * adapters.
 */
#pragma once
// Cells shared by the town's screens: requirements, bonuses, materials.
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

// Declarations are enough here, since the presenter holds these two only by reference.
class AssetService;
class ToastMessageService;

// ---- Requirement, with a deep link to where it can be met; or bonus, with a tooltip

struct BuildingRequirementOrBonusItemModel {
    // Chooses which fields count: the two int amounts and IsMet for a requirement, BonusAmount for
    // a bonus. ItemId and ItemType serve both.
    bool IsRequirement = false;
    std::string ItemId, ItemType;
    int CurrentAmount = 0, RequireAmount = 0;
    float BonusAmount = 0;
    bool IsMet = false;
};
// The amounts are a snapshot taken during the call; build the rows again after progress changes.
std::vector<BuildingRequirementOrBonusItemModel> RequirementRows(const std::vector<RequirementsRecord>& wanted,
                                                                 const RequirementService& requirements);
std::vector<BuildingRequirementOrBonusItemModel> BonusRows(const AssetList& bonuses);

// One cell holds the objects of both variants, under requirementObject and bonusObject, and the
// presenter activates one of them.
class BuildingRequirementOrBonusItemView final : public BaseItemToolTipView {
public:
    Ref<Button> btnOpenDeeplink;
    // `go` is active only while a requirement is unmet. It is the one reference here that may be
    // left unset; the presenter uses the others without a check.
    Ref<Object> go, requirementObject, bonusObject;
    // bonusHouse shows the building that a worker bonus belongs to, and is hidden for other
    // bonuses.
    Ref<Image> requirementIcon, bonusIcon, bonusHouse;
    Ref<Text> requirementAmount, bonusAmount;
    REFLECT_DERIVED(BuildingRequirementOrBonusItemView, BaseItemToolTipView, btnOpenDeeplink, go, requirementObject,
                    bonusObject, requirementIcon, bonusIcon, bonusHouse, requirementAmount, bonusAmount)
};
// Holds the tables and services for both variants. BindData is the entry; the private methods rely
// on it having switched the view to the right half first.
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

    // Held by reference, so these must outlive the presenter. The first four are tables: links,
    // then the names for the toast, then the tooltip texts.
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
// Same cell, model and presenter as the list above, laid out as a grid, so a change to the
// presenter affects both.
class BuildingRequirementOrBonusGridAdapter final
    : public BasicGridAdapter<BuildingRequirementOrBonusItemModel, BuildingRequirementOrBonusItemView,
                              BuildingRequirementOrBonusItemPresenter> {};

// ---- Material with a tooltip

struct BuildingMaterialItemModel {
    // The presenter looks up name, description and icon by this id, so the id must exist in the
    // resource table.
    std::string resourceId;
};
class BuildingMaterialItemView final : public BaseItemToolTipView {
public:
    REFLECT_DERIVED(BuildingMaterialItemView, BaseItemToolTipView)
};
// Sets only the tooltip of the cell; the model carries no amount.
class BuildingMaterialItemPresenter final
    : public BaseUIItemPresenter<BuildingMaterialItemView, BuildingMaterialItemModel> {
public:
    explicit BuildingMaterialItemPresenter(const ResourceBlueprint& resources) : resources(resources) {}
    void BindData(const BuildingMaterialItemModel& model) override;

private:
    const ResourceBlueprint& resources;
};

// ---- Requirement as a line of text

struct RequireItemModel {
    std::string requireDescription;
    int currentAmount = 0, requireAmount = 0;
    // Set by whoever builds the model. The presenter does not derive it from the amounts, so the
    // two must agree.
    bool isMet = false;
};
class RequireItemView final : public TViewMono {
public:
    Ref<Text> requireText;
    Ref<Image> requireIcon;
    // Sprite names for the two states, kept in the view so that each layout can choose its own.
    Name metIcon, notMetIcon;
    REFLECT(RequireItemView, requireText, requireIcon, metIcon, notMetIcon)
};
class RequireItemPresenter final : public BaseUIItemPresenter<RequireItemView, RequireItemModel> {
public:
    void BindData(const RequireItemModel& model) override;
};
// Unlike the requirement cells above, these rows are text with an icon and have no button or
// tooltip.
class RequireListAdapter final : public BasicListAdapter<RequireItemModel, RequireItemView, RequireItemPresenter> {};

// ---- Row of materials: content of a store, or inputs of a production

class ExcavationMaterialListAdapter final
    : public BasicListAdapter<StorageItemModel, StorageItemView, StorageItemPresenter> {};

} // namespace Game
