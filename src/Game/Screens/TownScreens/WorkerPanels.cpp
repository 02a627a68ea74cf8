/*
 * Runs worker management, from the worker tab down to the calls that assign or dismiss workers.
 * WorkerManagementPresenter builds a row for each crafter, the row builds worker cells, and a
 * click on a cell opens WorkerArrangePresenter. That popup collects the choices in flags shared
 * with its cells and changes nothing in the managers until the confirm button calls Send. It then
 * calls the refresh callback that came down with the models, which shows the tab again with the
 * new state.
 */
#include "Game/Screens/TownScreens/WorkerPanels.h"

#include "Engine/Base/Math.h"
#include "Game/Data/Constants/LocalizeKeys.h"
#include "Game/Rules/Services/AssetService.h"
#include "Game/Rules/Toasts/ToastMessageService.h"
#include "Kit/Localization/TextLocalizer.h"
#include "Kit/UIModule/ScreenManager.h"

namespace Game {

namespace {

// In percent, rounded to 3 decimals: 0.07f is 7, not 7.0000003.
double PercentOf(float share) { return RoundHalfEven(static_cast<double>(share) * 100, 3); }
// Portrait, derived from the worker's id so that it never changes.
Name FaceOf(const Worker& worker) {
    // The position in this list is part of the result: adding, removing or reordering entries
    // gives existing workers other portraits.
    static constexpr std::string_view faces[] = {"worker_face",
                                                 "worker_face|skin#B97B52|coat#C25B4E",
                                                 "worker_face|skin#F6D3B3|coat#4E9A6B",
                                                 "worker_face|skin#8A5A3C|coat#8A6FC0",
                                                 "worker_face|skin#E3AE84|coat#C98A3C",
                                                 "worker_face|skin#F2C6A0|coat#3E8E9A"};
    // Own hash, as std::hash need not give the same value in another run. The sum may wrap around,
    // which is well defined for unsigned numbers, and the cast makes bytes above 127 count alike
    // whether char is signed or not. Id "12" gives 49 * 31 + 50 = 1569, and 1569 % 6 picks entry
    // 3.
    uint32_t sum = 0;
    for (char letter : worker.Id) sum = sum * 31 + static_cast<uint8_t>(letter);
    return faces[sum % std::size(faces)];
}

// "+4% speed"
void ShowSkill(const Ref<Text>& text, WorkerModifier skill, double percent) {
    // There is no default: a modifier without a case would leave the text as it was, so a new one
    // needs its own line here.
    switch (skill) {
    case WorkerModifier::IncreaseSpeed: return Localize(text, DefaultTable, Texts::BuildingPlusSpeedFormat, percent);
    case WorkerModifier::IncreaseOutput: return Localize(text, DefaultTable, Texts::BuildingPlusProductFormat, percent);
    case WorkerModifier::DecreaseInput: return Localize(text, DefaultTable, Texts::BuildingMinusCostFormat, percent);
    }
}

// The selection changes nothing for this worker.
bool Stays(const AddOrRemoveWorkerItemModel& row) {
    // The worker is a copy from when the row was made, so this compares the flag with the task
    // state at that time. An idle worker that is not selected stays, and so does an assigned one
    // that is still selected.
    return *row.IsActive == (row.Worker.WorkerTask.TaskState == TaskState::Assigned);
}

} // namespace

int WholePercentOf(float share) { return static_cast<int>(std::ceil(PercentOf(share) - 0.001)); }

// ---- Worker cell

void WorkerItemPresenter::BindData(const WorkerItemModel& model) {
    // Exactly one of the two halves is visible; both are set on each call, so nothing remains from
    // an earlier model.
    View->addWorker->SetActive(!model.Worker);
    View->showWorker->SetActive(model.Worker.has_value());
    if (model.Worker) {
        ShowSkill(View->productionText, model.Worker->Modifier, WholePercentOf(model.Worker->ModifierValue));
        if (View->face) View->face->Sprite = FaceOf(*model.Worker);
    }
    // A free place and an occupied cell open the same popup, which lists the crafter's workers
    // together with the idle ones. The model is captured by value because the click comes long
    // after this call.
    subscriptions += View->manageWorkerButton->OnClick.Subscribe([this, model] {
        screens
            .OpenScreen<WorkerArrangePresenter>(
                WorkerArrangeModel{model.ResourceType, model.ResourceCrafterId, model.Refresh})
            .Forget();
    });
}

std::vector<WorkerItemModel> WorkerCells(const WorkerManager& workers, ResourceBuildingType type,
                                         const std::string& crafterId, const std::function<void()>& refresh) {
    std::vector<WorkerItemModel> cells;
    for (const Worker* worker : workers.GetWorkersByResourceCrafter(crafterId))
        cells.push_back({type, crafterId, *worker, refresh});
    // The limit belongs to the building type, not to the crafter. With 4 of 5 workers active, each
    // crafter of the type shows a free place; once the fifth is assigned, none does.
    if (workers.GetTotalActiveWorkersCount(type) < workers.GetMaxWorkerCount(type))
        cells.push_back({type, crafterId, std::nullopt, refresh});
    return cells;
}

// ---- Workers of one resource

void WorkerSettingItemPresenter::BindData(const WorkerSettingItemModel& model) {
    // A reference to the manager's own data, not a copy: the switch below writes through it, so
    // the crafter must exist as long as the handlers do.
    ResourceCrafterData& crafter = *model.ResourceCrafterData;
    const ResourceRecord& resource = resources.GetDataById(crafter.StaticData->ReferenceResourceId);
    View->Owner().Name = crafter.Id;
    View->materialIcon->Sprite = resource.Icon;
    Localize(View->materialName, DefaultTable, resource.Name);
    const ResourceBuildingType type = crafter.StaticData->ResourceType;
    const int percent = WholePercentOf(crafter.IncreaseOutputRate);
    // Without an output bonus the whole line disappears, including the number of workers.
    View->productionText->Owner().SetActive(percent > 0);
    View->productionText->Value = Format("<color=#8FE0A0>[{0}x<sprite name=\"WorkerIcon\">]</color> {1}",
                                         workers.GetWorkersByResourceCrafter(crafter.Id).size(),
                                         Localized(Texts::BuildingPlusProductFormat, percent));
    View->workerListAdapter->InitItemAdapter(WorkerCells(workers, type, crafter.Id, model.RefreshAction));

    ToggleSwitch& again = *View->autoProductionButton;
    // Set before the handlers are added, so that showing the current state cannot trigger a write
    // and a refresh of production.
    again.SetState(crafter.IsAutoCrafting);
    auto set = [this, &crafter, type](bool isOn) {
        // The flag has to be written before the refresh, which would otherwise run with the old
        // setting.
        crafter.IsAutoCrafting = isOn;
        production.RefreshResourceGeneratorSystem(type); // production starts at once
    };
    subscriptions += again.onToggleOn.Subscribe([set] { set(true); });
    subscriptions += again.onToggleOff.Subscribe([set] { set(false); });
}

// ---- Worker tab

void WorkerManagementPresenter::BindData(const WorkerManagementModel& model) {
    const ResourceBuildingType type = model.ResourceType;
    View->workerCountText->Value =
        Format("{0}/{1}", workers.GetTotalActiveWorkersCount(type), workers.GetMaxWorkerCount(type));
    ShowPart(services, headerBuildingPresenter, *View->headerBuildingView,
             HeaderBuildingModel{model.BuildingId, model.BuildingLevel});
    View->currentLevelBonus->InitItemAdapter(
        BonusRows(towns.GetAllBonusBuildingId(model.BuildingId, model.BuildingLevel)));
    // Binds the tab anew with the same building and level. It is copied through the rows and cells
    // into the selection popup, and it uses this presenter, so it must not be called after the
    // presenter is gone.
    const std::function<void()> refresh = [this, model] { Show(model); };
    std::vector<WorkerSettingItemModel> rows;
    for (ResourceCrafterData* crafter : production.GetResourceCrafterDatas(type)) rows.push_back({crafter, refresh});
    View->workerSettingAdapter->InitItemAdapter(std::move(rows));
    subscriptions += View->autoAssignButton->OnClick.Subscribe([this, type, refresh] {
        // Assign first, then restart production with the new workers, and redraw last so that the
        // counts and rates are current.
        production.AutoAssignWorkerToTask(type);
        production.RefreshResourceGeneratorSystem(type); // automatic production starts at once
        refresh();
    });
}

// ---- Selection popup

void AddOrRemoveWorkerItemPresenter::BindData(const AddOrRemoveWorkerItemModel& model) {
    const Worker& worker = model.Worker;
    const double percent = PercentOf(worker.ModifierValue);
    // Speed bonuses are rounded to whole percent, the others keep up to 3 decimals: 0.125 shows as
    // 12 for speed and as 12.5 for output or cost.
    ShowSkill(View->workerModifier, worker.Modifier,
              worker.Modifier == WorkerModifier::IncreaseSpeed ? RoundHalfEven(percent, 0) : percent);
    View->workerLevel->Value = std::to_string(worker.Level);
    if (View->face) View->face->Sprite = FaceOf(worker);
    View->selectedPanel->SetActive(*model.IsActive);
    // The copied model shares its flag with the popup's list. The action may refuse the change,
    // for example when all places are taken, so the panel is set from the flag afterwards instead
    // of being flipped here.
    subscriptions += View->removeOrAddButton->OnClick.Subscribe([this, model] {
        if (model.RemoveOrAddAction) model.RemoveOrAddAction();
        View->selectedPanel->SetActive(*model.IsActive);
    });
}

Task<> WorkerArrangePresenter::BindData(const WorkerArrangeModel& model) {
    BindFrame(model);
    Localize(View->title, DefaultTable, model.IsRemoveView ? Texts::BuildingRemoveWorker : Texts::BuildingAssignWorker);
    // Drops the rows of an earlier binding, which would otherwise be listed and sent again.
    confirmWorkerList.clear();
    // Row and click action hold the same flag, so a click is seen by the cell, by ShowLimit and by
    // Send.
    auto add = [this](const Worker* worker, bool isActive) {
        auto chosen = std::make_shared<bool>(isActive);
        confirmWorkerList.push_back({*worker, chosen, [this, chosen] { ChangeWorkerState(*chosen); }});
    };
    const auto idle = workers.GetInactiveWorkers();
    // For assignment, this crafter's workers come first and preselected. For dismissal, only idle
    // workers are listed, and none is selected.
    if (!model.IsRemoveView) {
        for (const Worker* worker : workers.GetWorkersByResourceCrafter(model.ResourceCrafterId)) add(worker, true);
    }
    for (const Worker* worker : idle) add(worker, false);
    if (!model.IsRemoveView) {
        // Mixes assigned and idle workers, so that a worker's place in the list does not depend on
        // the assignment. Ids are compared as text: "10" comes before "2".
        std::ranges::sort(confirmWorkerList, {}, [](const auto& row) { return row.Worker.Id; });
    }
    // For dismissal the counter runs from 0 to the number of idle workers, so all of them can be
    // chosen. For assignment it covers the whole building type, including workers of other
    // crafters that are not in this list: with 4 of 5 active, one more can be selected.
    maxWorkerThisResourceType =
        model.IsRemoveView ? static_cast<int>(idle.size()) : workers.GetMaxWorkerCount(model.ResourceType);
    totalActiveWorkerThisResourceType = model.IsRemoveView ? 0 : workers.GetTotalActiveWorkersCount(model.ResourceType);
    ShowLimit();
    // Passed without a move, as ShowLimit and Send still need the list.
    View->addOrRemoveWorkerListAdapter->InitItemAdapter(confirmWorkerList);
    subscriptions += View->confirmButton->OnClick.Subscribe([this, model] {
        // The changes must reach the managers before the refresh, which reads them to redraw the
        // screen behind the popup.
        Send(model);
        if (model.Refresh) model.Refresh();
        CloseView();
    });
    return {};
}

void WorkerArrangePresenter::ShowLimit() const {
    View->limitWorkerText->Value = Format("{0}/{1}", totalActiveWorkerThisResourceType, maxWorkerThisResourceType);
    // Confirming needs at least one real change; selecting a worker and deselecting it again
    // disables the button. An empty list disables it too, as all_of is true for it.
    View->confirmButton->Interactable = !std::ranges::all_of(confirmWorkerList, Stays);
}

void WorkerArrangePresenter::ChangeWorkerState(bool& isActive) {
    // Deselecting is allowed even when all places are taken, since it frees one. At 5/5 a further
    // selection only shows the toast; after deselecting one worker the count is 4/5 and another
    // can be chosen.
    if (isActive || totalActiveWorkerThisResourceType < maxWorkerThisResourceType) {
        isActive = !isActive;
        totalActiveWorkerThisResourceType += isActive ? 1 : -1;
    } else {
        toasts.ShowText("toast_mes_workers_full");
    }
    ShowLimit();
}

void WorkerArrangePresenter::Send(const WorkerArrangeModel& model) {
    // Empties the member before the first change, so a second click finds no rows to send. The
    // loop keeps the old list alive, and with it the id that the calls below refer to.
    for (const AddOrRemoveWorkerItemModel& row : std::exchange(confirmWorkerList, {})) {
        const std::string& id = row.Worker.Id;
        const bool isActive = *row.IsActive;
        if (Stays(row)) continue;
        // In this view the rows start idle and unselected, so one that gets past Stays has been
        // selected for dismissal.
        if (model.IsRemoveView)
            workers.RemoveWorker(id);
        else if (isActive)
            production.AssignWorkerToTask(id, model.ResourceCrafterId, model.ResourceType);
        else
            production.RemoveWorkerFromTask(id, model.ResourceCrafterId, model.ResourceType);
    }
    // Runs once after the loop, so production sees the final assignment and not the steps in
    // between.
    production.RefreshResourceGeneratorSystem(model.ResourceType); // automatic production starts at once
}

// ---- Dismissal

Task<> WorkerResignPresenter::BindData(const WorkerResignModel& model) {
    BindFrame(model);
    std::vector<AddOrRemoveWorkerItemModel> rows;
    // The rows are for display: all appear selected, and without an action a click leaves the flag
    // as it is.
    for (const Worker* worker : model.workers) rows.push_back({*worker, std::make_shared<bool>(true), {}});
    View->addOrRemoveWorkerListAdapter->InitItemAdapter(std::move(rows));
    subscriptions += View->confirmButton->OnClick.Subscribe([this] { CloseView(); });
    return {};
}

void KickWorkerPresenter::OnViewReady() {
    // Subscribed here and not in BindData because cancelling needs nothing from the model.
    subscriptions += View->CancelButton->OnClick.Subscribe([this] { SetActiveView(false); });
}

void KickWorkerPresenter::BindData(const KickWorkerModel& model) {
    ShowPart(services, addOrRemoveWorkerItemPresenter, *View->addOrRemoveWorkerItemView,
             model.AddOrRemoveWorkerItemModel);
    // Takes just the action from the model, by value, since the model may be gone when the button
    // is clicked. Without an action the panel simply closes.
    subscriptions += View->KickButton->OnClick.Subscribe([this, kick = model.kickAction] {
        if (kick) kick();
        SetActiveView(false);
    });
}

void RegisterWorkerPanels() {
    RegisterComponents<AddOrRemoveWorkerItemView, AddOrRemoveWorkerListAdapter, KickWorkerView, WorkerItemView,
                       WorkerListAdapter, WorkerManagementView, WorkerSettingAdapter, WorkerSettingItemView>();
    RegisterScreens<WorkerArrangePresenter, WorkerResignPresenter>();
}

} // namespace Game
