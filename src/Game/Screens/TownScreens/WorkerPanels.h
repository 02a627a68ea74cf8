/*
 * Declares the parts of worker management: cells, rows, the worker tab of a building and the
 * popups for choosing workers. Models carry the data down from tab to row to cell to popup,
 * together with a callback that redraws the tab after a change. Workers are copied into the
 * models, while crafters are passed by pointer because the switch for automatic production changes
 * them in place. In the selection popup, cells and presenter share one flag for each worker, and
 * confirming turns the flags that differ from the worker's state into calls to the managers.
 */
#pragma once
// Worker management of a building: assigned workers by resource, and the list to assign or dismiss workers.

#include "Game/Rules/TownModel/ResourceGeneratorManager.h"
#include "Game/Screens/BaseBuilding/BuildingCells.h"
#include "Game/Screens/BaseBuilding/BuildingFrame.h"
#include "Game/Screens/Widgets/ToggleSwitch.h"

namespace Game {

int WholePercentOf(float share); // rounded up

// ---- Worker cell, or a free place

struct WorkerItemModel {
    // Decides which worker limit applies; the limit is shared by all crafters of this type.
    Game::ResourceBuildingType ResourceType = Game::ResourceBuildingType::Unknown;
    // Crafter to which the selection popup assigns workers when the cell is clicked.
    std::string ResourceCrafterId;
    // The type is written as Game::Worker because the member takes over the name Worker inside the
    // struct.
    std::optional<Game::Worker> Worker; // empty: a free place
    std::function<void()> Refresh;      // called after a change
};
class WorkerItemView final : public TViewMono {
public:
    // One of the two is active at a time: addWorker for a free place, showWorker for an assigned
    // worker.
    Ref<Object> addWorker, showWorker;
    Ref<Button> manageWorkerButton;
    Ref<Text> productionText;
    // Optional: a layout without a portrait leaves it null, and the presenter skips it.
    Ref<Image> face;
    REFLECT(WorkerItemView, addWorker, showWorker, manageWorkerButton, productionText, face)
};
class WorkerItemPresenter final : public BaseUIItemPresenter<WorkerItemView, WorkerItemModel> {
public:
    explicit WorkerItemPresenter(ScreenManager& screens) : screens(screens) {}
    void BindData(const WorkerItemModel& model) override;

private:
    ScreenManager& screens;
};
class WorkerListAdapter final : public BasicListAdapter<WorkerItemModel, WorkerItemView, WorkerItemPresenter> {};

// Cells of a resource's workers, and one for a free place if there is any.
std::vector<WorkerItemModel> WorkerCells(const WorkerManager& workers, ResourceBuildingType type,
                                         const std::string& crafterId, const std::function<void()>& refresh);

// ---- Workers of one resource, and the switch for automatic production

struct WorkerSettingItemModel {
    // Not owned, and must be set before binding, as the presenter reads through it without a test.
    // The switch for automatic production writes to the object it points to.
    Game::ResourceCrafterData* ResourceCrafterData = nullptr;
    // Passed on to the worker cells; the switch for automatic production does not call it.
    std::function<void()> RefreshAction;
};
class WorkerSettingItemView final : public TViewMono {
public:
    // productionText shows the number of workers and the output bonus, and is hidden while the
    // bonus is 0%.
    Ref<Text> productionText, materialName;
    Ref<ToggleSwitch> autoProductionButton;
    Ref<Image> materialIcon;
    Ref<WorkerListAdapter> workerListAdapter;
    REFLECT(WorkerSettingItemView, productionText, materialName, autoProductionButton, materialIcon, workerListAdapter)
};
class WorkerSettingItemPresenter final : public BaseUIItemPresenter<WorkerSettingItemView, WorkerSettingItemModel> {
public:
    WorkerSettingItemPresenter(const WorkerManager& workers, ResourceGeneratorManager& production,
                               const ResourceBlueprint& resources)
        : workers(workers), production(production), resources(resources) {}
    void BindData(const WorkerSettingItemModel& model) override;

private:
    const WorkerManager& workers;
    ResourceGeneratorManager& production;
    const ResourceBlueprint& resources;
};
class WorkerSettingAdapter final
    : public BasicListAdapter<WorkerSettingItemModel, WorkerSettingItemView, WorkerSettingItemPresenter> {};

// ---- Worker tab of a building

struct WorkerManagementModel {
    // Selects the crafters that get a row and the worker limit; the header and the bonus list
    // depend on the id and level below instead.
    Game::ResourceBuildingType ResourceType = Game::ResourceBuildingType::Unknown;
    std::string BuildingId;
    int BuildingLevel = 0;
};
class WorkerManagementView final : public TViewMono {
public:
    Ref<Text> workerCountText;
    Ref<Button> autoAssignButton;
    Ref<BuildingRequirementOrBonusAdapter> currentLevelBonus;
    Ref<HeaderBuildingView> headerBuildingView;
    Ref<WorkerSettingAdapter> workerSettingAdapter;
    REFLECT(WorkerManagementView, workerCountText, autoAssignButton, currentLevelBonus, headerBuildingView,
            workerSettingAdapter)
};
// Its refresh callback holds a copy of the model, so a redraw shows the same building level as
// before until someone binds a new model.
class WorkerManagementPresenter final : public BaseUIItemPresenter<WorkerManagementView, WorkerManagementModel> {
public:
    WorkerManagementPresenter(Container& services, const WorkerManager& workers, ResourceGeneratorManager& production,
                              const TownManager& towns)
        : services(services), workers(workers), production(production), towns(towns) {}
    void BindData(const WorkerManagementModel& model) override;

private:
    Container& services;
    const WorkerManager& workers;
    ResourceGeneratorManager& production;
    const TownManager& towns;
    // A member and not a local variable, so that the header's presenter lives on after BindData
    // and is at hand for the next refresh.
    std::shared_ptr<HeaderBuildingPresenter> headerBuildingPresenter;
};

// ---- Selection popup

struct AddOrRemoveWorkerItemModel {
    Game::Worker Worker;                                            // state when the popup was opened
    std::shared_ptr<bool> IsActive = std::make_shared<bool>(false); // selected; shared by the list and its owner
    // Flips the flag if that is allowed. Null makes the row read-only, as in the dismissal list.
    std::function<void()> RemoveOrAddAction;
};
class AddOrRemoveWorkerItemView final : public TViewMono {
public:
    Ref<Object> selectedPanel;
    Ref<Button> removeOrAddButton;
    Ref<Text> workerModifier, workerLevel;
    Ref<Image> face;
    REFLECT(AddOrRemoveWorkerItemView, selectedPanel, removeOrAddButton, workerModifier, workerLevel, face)
};
class AddOrRemoveWorkerItemPresenter final
    : public BaseUIItemPresenter<AddOrRemoveWorkerItemView, AddOrRemoveWorkerItemModel> {
public:
    void BindData(const AddOrRemoveWorkerItemModel& model) override;
};
class AddOrRemoveWorkerListAdapter final
    : public BasicGridAdapter<AddOrRemoveWorkerItemModel, AddOrRemoveWorkerItemView, AddOrRemoveWorkerItemPresenter> {};

// Describes both uses of the selection popup. Without IsRemoveView, confirming assigns workers to
// the crafter or takes them off it; with it, the selected idle workers are removed from the worker
// manager.
struct WorkerArrangeModel {
    Game::ResourceBuildingType ResourceType = Game::ResourceBuildingType::Unknown;
    // Needed for assignment only; dismissal goes by the worker's id.
    std::string ResourceCrafterId;
    // May be null. Called after the changes have been sent and before the popup closes.
    std::function<void()> Refresh;
    bool IsRemoveView = false; // dismisses idle workers for good
};
class WorkerArrangeView final : public FunctionBuildingView {
public:
    Ref<Button> confirmButton;
    Ref<AddOrRemoveWorkerListAdapter> addOrRemoveWorkerListAdapter;
    Ref<Text> limitWorkerText, title;
    REFLECT_DERIVED(WorkerArrangeView, FunctionBuildingView, confirmButton, addOrRemoveWorkerListAdapter,
                    limitWorkerText, title)
};
// Holds the pending choice between opening and confirming. Closing the popup without confirming
// leaves the managers untouched, as Send is the one place that changes them.
class WorkerArrangePresenter final : public FunctionBuildingPresenter<WorkerArrangeView, WorkerArrangeModel> {
public:
    WorkerArrangePresenter(WorkerManager& workers, ResourceGeneratorManager& production, ToastMessageService& toasts)
        : workers(workers), production(production), toasts(toasts) {}
    Task<> BindData(const WorkerArrangeModel& model) override;

private:
    void ShowLimit() const;
    // Takes the row's shared flag by reference and keeps the counter in step with it, so flags
    // should not be changed in any other way while the popup is open.
    void ChangeWorkerState(bool& isActive);
    void Send(const WorkerArrangeModel& model);

    WorkerManager& workers;
    ResourceGeneratorManager& production;
    ToastMessageService& toasts;
    // Rows on offer, with the flags that their cells share. Send takes the list and leaves it
    // empty.
    std::vector<AddOrRemoveWorkerItemModel> confirmWorkerList;
    // Limit and current count behind the "4/5" text. For dismissal they are the number of idle
    // workers and the number selected so far.
    int maxWorkerThisResourceType = 0, totalActiveWorkerThisResourceType = 0;
};

// ---- Dismissal

struct WorkerResignModel {
    // Not owned and not null; BindData copies each worker, so the pointers need to be valid only
    // until then.
    std::vector<const Game::Worker*> workers;
};
class WorkerResignView final : public FunctionBuildingView {
public:
    Ref<AddOrRemoveWorkerListAdapter> addOrRemoveWorkerListAdapter;
    Ref<Button> confirmButton;
    REFLECT_DERIVED(WorkerResignView, FunctionBuildingView, addOrRemoveWorkerListAdapter, confirmButton)
};
class WorkerResignPresenter final : public FunctionBuildingPresenter<WorkerResignView, WorkerResignModel> {
public:
    Task<> BindData(const WorkerResignModel& model) override;
};

struct KickWorkerModel {
    // Needs a valid IsActive flag, since the nested cell reads it; the default value provides one.
    Game::AddOrRemoveWorkerItemModel AddOrRemoveWorkerItemModel;
    // Runs before the panel is hidden; may be null.
    std::function<void()> kickAction;
};
class KickWorkerView final : public TViewMono {
public:
    Ref<AddOrRemoveWorkerItemView> addOrRemoveWorkerItemView;
    Ref<Button> KickButton, CancelButton;
    REFLECT(KickWorkerView, addOrRemoveWorkerItemView, KickButton, CancelButton)
};
class KickWorkerPresenter final : public BaseUIItemPresenter<KickWorkerView, KickWorkerModel> {
public:
    explicit KickWorkerPresenter(Container& services) : services(services) {}
    void OnViewReady() override;
    void BindData(const KickWorkerModel& model) override;

private:
    Container& services;
    // Kept between bindings, like the header's presenter in the worker tab.
    std::shared_ptr<AddOrRemoveWorkerItemPresenter> addOrRemoveWorkerItemPresenter;
};

void RegisterWorkerPanels();

} // namespace Game
