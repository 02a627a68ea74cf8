/*
 * Fills the overview's rows from their models and the managers. A building row creates one
 * resource row for each crafter of its type, and a resource row in turn fills a list of worker
 * cells through WorkerCells. The Refresh callback travels down the same path, so that a change
 * made from a worker cell can redraw the whole overview. Category and skill rows show just what
 * their models and views hold.
 */
#include "Game/Screens/TownScreens/WorkerOverview.h"

#include "Game/Data/Constants/LocalizeKeys.h"
#include "Kit/Localization/StringTables.h"

namespace Game {

void WorkerResourceIdItemPresenter::BindData(const WorkerResourceIdItemModel& model) {
    const ResourceCrafterData& crafter = *production.GetResourceCrafterData(model.ResourceGeneratorId);
    const ResourceRecord& resource = resources.GetDataById(crafter.StaticData->ReferenceResourceId);
    View->icon->Sprite = resource.Icon;
    View->resourceName->Value = Localized(resource.Name);
    // A share of zero or less clears the text, so no "+0%" appears; 0.07 is shown as 7.
    auto show = [](Text& text, std::string_view key, float share) {
        text.Value = share > 0 ? Localized(key, WholePercentOf(share)) : "";
    };
    show(*View->productionRate, Texts::BuildingPlusProductFormat, crafter.IncreaseOutputRate);
    show(*View->costRate, Texts::BuildingMinusCostFormat, crafter.DecreaseInputRate);
    // A SpeedRate of 0.8 means 20% faster; 1 or more gives no bonus and clears the text.
    show(*View->speedRate, Texts::BuildingPlusSpeedFormat, 1 - crafter.SpeedRate); // factor of the duration
    View->workerListAdapter->InitItemAdapter(
        WorkerCells(workers, crafter.StaticData->ResourceType, crafter.Id, model.Refresh));
}

void WorkerResourceTypeItemPresenter::BindData(const WorkerResourceTypeItemModel& model) {
    const ResourceBuildingType type = model.ResourceType;
    View->resourceTypeText->Value = model.BuildingName;
    View->workerAmountText->Value =
        Format("{0}/{1}", workers.GetTotalActiveWorkersCount(type), workers.GetMaxWorkerCount(type));
    View->icon->Sprite = assets.GetBuildingIconByType(type);
    std::vector<WorkerResourceIdItemModel> rows;
    // Rows take the crafter's id, not the pointer, and look the data up again when they are bound.
    for (const ResourceCrafterData* crafter : production.GetResourceCrafterDatas(type))
        rows.push_back({crafter->Id, model.Refresh});
    View->workerResourceIdAdapter->InitItemAdapter(std::move(rows));
    // Hides the button if there is no jump, for example at the end of the list, and otherwise
    // shows it again.
    auto bind = [this](Button& button, const std::function<void()>& jump) {
        button.Owner().SetActive(jump != nullptr);
        if (jump) subscriptions += button.OnClick.Subscribe(jump);
    };
    bind(*View->jumpNextAdapterButton, model.JumpNextAction);
    bind(*View->jumpPreviousAdapterButton, model.JumpPreviousAction);
}

void WorkerCategoriesItemPresenter::BindData(const WorkerCategoriesItemModel& model) {
    View->WorkerCategoryText->Value = model.WorkerName;
    View->WorkerCountText->Value = std::to_string(model.WorkerCount);
    View->workerCategoryImage->Sprite = model.WorkerCategorySprite;
    if (model.showWorkersAction) subscriptions += View->showWorkersButton->OnClick.Subscribe(model.showWorkersAction);
}

void WorkerSkillItemPresenter::BindData(const WorkerSkillItemModel& model) {
    View->SkillLevel->Value = std::to_string(model.SkillLevel);
    const auto& known = View->NameToSpriteWorkerSkills;
    // The first entry with exactly this name wins; an unknown skill gets an empty sprite name
    // instead of a read past the end.
    auto skill = std::ranges::find(known, model.SkillName, &NameToSpriteWorkerSkill::Name);
    View->SkillIcon->Sprite = skill == known.end() ? Name() : skill->Icon;
}

void RegisterWorkerOverview() {
    RegisterComponents<WorkerCategoriesItemView, WorkerResourceIdAdapter, WorkerResourceIdItemView,
                       WorkerResourceTypeAdapter, WorkerResourceTypeItemView, WorkerSkillAdapter, WorkerSkillItemView,
                       WorkersCategoriesListAdapter>();
}

} // namespace Game
