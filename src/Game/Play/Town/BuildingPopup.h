#pragma once
// All that can be done at a plot, as a list: build or improve, send somebody to work, collect, give an old thing a second
// chance. It follows the town while it is open.
//
//     screens.OpenScreen<BuildingPopupPresenter>(BuildingPopupModel{"1", 2}).Forget();

#include "Engine/Async/Cancel.h"
#include "Engine/UI/Button.h"
#include "Engine/UI/Image.h"
#include "Engine/UI/Text.h"
#include "Game/Rules/Services/AssetService.h"
#include "Game/Rules/Shop/ShopManager.h"
#include "Game/Rules/TownModel/ResourceGeneratorManager.h"
#include "Kit/Localization/TextLocalizer.h"
#include "Kit/UIModule/Lists/ListAdapter.h"
#include "Kit/UIModule/ScreenPresenter.h"

namespace Game {

class MiscParam;
class ToastMessageService;
class UserDataManager;

// One thing to do: what it is, what it takes, and the button that does it.
struct BuildingRowModel {
    struct Deed {
        std::string Label; // empty: there is no such button
        bool IsPossible = true;
        std::function<void(Object& button)> Do;
    };
    std::string Id; // the row's name: "Town_Center", "stone"
    Name Icon;
    std::string Title, Detail;
    Deed Main, Worker;
};
class BuildingRowView final : public TViewMono {
public:
    Ref<Image> imgIcon;
    Ref<Text> txtTitle, txtDetail, txtMain, txtWorker;
    Ref<Button> btnMain, btnWorker;
    REFLECT(BuildingRowView, imgIcon, txtTitle, txtDetail, txtMain, txtWorker, btnMain, btnWorker)
};
class BuildingRowPresenter final : public BaseUIItemPresenter<BuildingRowView, BuildingRowModel> {
public:
    void BindData(const BuildingRowModel& model) override;

private:
    void Bind(Button& button, Text& label, const BuildingRowModel::Deed& deed);
};
class BuildingRowAdapter final : public BasicListAdapter<BuildingRowModel, BuildingRowView, BuildingRowPresenter> {};

struct BuildingPopupModel {
    std::string townId;
    int buildingSlotIndex = 0;
    REFLECT(BuildingPopupModel, townId, buildingSlotIndex)
};
class BuildingPopupView final : public BaseView {
public:
    Ref<TextLocalizer> title;
    Ref<Button> btnClose;
    Ref<BuildingRowAdapter> rows;
    REFLECT_DERIVED(BuildingPopupView, BaseView, title, btnClose, rows)
};
class BuildingPopupPresenter final : public BasePopupPresenter<BuildingPopupView, BuildingPopupModel> {
public:
    static constexpr PopupInfo Info{.Address = "BuildingPopupView", .IsEnableBlur = false};

    BuildingPopupPresenter(TownManager& towns, const TownBlueprint& townRows, const BuildingBlueprint& buildings,
                           ResourceGeneratorManager& production, WorkerManager& workers, InventoryManager& inventory,
                           RequirementService& requirements, const AssetService& assets, ShopManager& shop,
                           const MiscParam& params, UserDataManager& user, ToastMessageService& toasts)
        : towns(towns), townRows(townRows), buildings(buildings), production(production), workers(workers),
          inventory(inventory), requirements(requirements), assets(assets), shop(shop), params(params), user(user),
          toasts(toasts) {}

    void OnViewReady() override;
    Task<> BindData(const BuildingPopupModel& model) override;
    void Dispose() override { open = {}; }

private:
    using Rows = std::vector<BuildingRowModel>;

    Task<> FollowTown();
    void Show();
    Rows Offers();                                      // for an empty plot
    void AddSite(Rows& rows, const BuildingSlot& slot); // while it is built
    // A package of the shop that takes time off the work, as much as is left or once.
    BuildingRowModel::Deed SpeedUp(const std::string& packageId, double left);
    void AddUpgrade(Rows& rows, const BuildingInfo& house);
    void AddProducers(Rows& rows, ResourceBuildingType type);
    void AddSalvage(Rows& rows, ItemSalvageBuilding& salvage);
    BuildingRowModel NextLevel(const BuildingRecord& building, int level);
    BuildingRowModel::Deed WorkerDeed(const ResourceCrafterData& crafter, ResourceBuildingType type);
    std::string Costs(const std::vector<RequirementsRecord>& wanted) const;

    TownManager& towns;
    const TownBlueprint& townRows;
    const BuildingBlueprint& buildings;
    ResourceGeneratorManager& production;
    WorkerManager& workers;
    InventoryManager& inventory;
    RequirementService& requirements;
    const AssetService& assets;
    ShopManager& shop;
    const MiscParam& params;
    UserDataManager& user;
    ToastMessageService& toasts;
    BuildingPopupModel plot;
    CancelSource open;
};

} // namespace Game
