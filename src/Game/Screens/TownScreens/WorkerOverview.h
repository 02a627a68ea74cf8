/*
 * Declares the models, views, presenters and adapters for rows that show workers from four angles.
 * Two kinds are nested: a building row holds a list of resource rows, and a resource row holds a
 * list of worker cells from WorkerPanels. The other two, for categories and skills, stand alone.
 * Each adapter ties one model type to the view and the presenter that display it, so a list is
 * filled by handing its adapter a vector of models.
 */
#pragma once
// Rows for an overview of all workers: by building, resource, category and skill. Not used by any screen yet.

#include "Game/Rules/Services/AssetService.h"
#include "Game/Screens/TownScreens/WorkerPanels.h"

namespace Game {

// ---- Resource with its workers and their bonuses

struct WorkerResourceIdItemModel {
    // Key for GetResourceCrafterData; the row reads the rates, the resource and the worker cells
    // from the crafter found with it.
    std::string ResourceGeneratorId;
    // Not called by the row itself: it goes on to the worker cells, whose selection popup calls it
    // after confirming.
    std::function<void()> Refresh;
};
class WorkerResourceIdItemView final : public TViewMono {
public:
    // Nested list, filled with the crafter's workers and a free place if the building type has one
    // left.
    Ref<WorkerListAdapter> workerListAdapter;
    // The three rate texts are empty when the crafter has no such bonus.
    Ref<Text> resourceName, productionRate, speedRate, costRate;
    Ref<Image> icon;
    REFLECT(WorkerResourceIdItemView, workerListAdapter, resourceName, productionRate, speedRate, costRate, icon)
};
// Keeps references to the managers and the resource table, so these must outlive the presenter.
class WorkerResourceIdItemPresenter final
    : public BaseUIItemPresenter<WorkerResourceIdItemView, WorkerResourceIdItemModel> {
public:
    WorkerResourceIdItemPresenter(const WorkerManager& workers, ResourceGeneratorManager& production,
                                  const ResourceBlueprint& resources)
        : workers(workers), production(production), resources(resources) {}
    void BindData(const WorkerResourceIdItemModel& model) override;

private:
    const WorkerManager& workers;
    ResourceGeneratorManager& production;
    const ResourceBlueprint& resources;
};
class WorkerResourceIdAdapter final
    : public BasicListAdapter<WorkerResourceIdItemModel, WorkerResourceIdItemView, WorkerResourceIdItemPresenter> {};

// ---- Building with its resources

struct WorkerResourceTypeItemModel {
    // Shown as it stands, without a lookup in the string tables, so it must already be in the
    // player's language.
    std::string BuildingName;
    // Selects the crafters to list, the icon, and the pair of active and maximum workers.
    Game::ResourceBuildingType ResourceType = Game::ResourceBuildingType::Unknown;
    std::function<void()> Refresh;
    std::function<void()> JumpNextAction, JumpPreviousAction; // null: no such button
};
class WorkerResourceTypeItemView final : public TViewMono {
public:
    Ref<Text> resourceTypeText, workerAmountText;
    // Gets one row for each crafter of the building type.
    Ref<WorkerResourceIdAdapter> workerResourceIdAdapter;
    Ref<Button> jumpNextAdapterButton, jumpPreviousAdapterButton;
    Ref<Image> icon;
    REFLECT(WorkerResourceTypeItemView, resourceTypeText, workerAmountText, workerResourceIdAdapter,
            jumpNextAdapterButton, jumpPreviousAdapterButton, icon)
};
class WorkerResourceTypeItemPresenter final
    : public BaseUIItemPresenter<WorkerResourceTypeItemView, WorkerResourceTypeItemModel> {
public:
    WorkerResourceTypeItemPresenter(const WorkerManager& workers, ResourceGeneratorManager& production,
                                    const AssetService& assets)
        : workers(workers), production(production), assets(assets) {}
    void BindData(const WorkerResourceTypeItemModel& model) override;

private:
    const WorkerManager& workers;
    ResourceGeneratorManager& production;
    const AssetService& assets;
};
class WorkerResourceTypeAdapter final : public BasicListAdapter<WorkerResourceTypeItemModel, WorkerResourceTypeItemView,
                                                                WorkerResourceTypeItemPresenter> {};

// ---- Workers of one category

struct WorkerCategoriesItemModel {
    std::string WorkerName;
    int WorkerCount = 0;
    // Null adds no click handler; unlike the jump buttons above, the button's visibility is left
    // alone.
    std::function<void()> showWorkersAction;
    Name WorkerCategorySprite;
};
class WorkerCategoriesItemView final : public TViewMono {
public:
    Ref<Text> WorkerCategoryText, WorkerCountText;
    Ref<Button> showWorkersButton;
    Ref<Image> workerCategoryImage;
    REFLECT(WorkerCategoriesItemView, WorkerCategoryText, WorkerCountText, showWorkersButton, workerCategoryImage)
};
class WorkerCategoriesItemPresenter final
    : public BaseUIItemPresenter<WorkerCategoriesItemView, WorkerCategoriesItemModel> {
public:
    void BindData(const WorkerCategoriesItemModel& model) override;
};
class WorkersCategoriesListAdapter final
    : public BasicListAdapter<WorkerCategoriesItemModel, WorkerCategoriesItemView, WorkerCategoriesItemPresenter> {};

// ---- Skill of a worker

struct NameToSpriteWorkerSkill {
    // This member hides the engine's type of the same name inside the struct, which is why Icon
    // spells out Engine::Name.
    std::string Name;
    Engine::Name Icon;
    REFLECT(NameToSpriteWorkerSkill, Name, Icon)
};
struct WorkerSkillItemModel {
    // Compared letter for letter with the names in the view's NameToSpriteWorkerSkills.
    std::string SkillName;
    int SkillLevel = 0;
};
class WorkerSkillItemView final : public TViewMono {
public:
    Ref<Text> SkillLevel;
    Ref<Image> SkillIcon;
    // Icon table that belongs to the view, not to the model. It is searched from the front, so of
    // two entries with the same name the later one is never used.
    std::vector<NameToSpriteWorkerSkill> NameToSpriteWorkerSkills;
    REFLECT(WorkerSkillItemView, SkillLevel, SkillIcon, NameToSpriteWorkerSkills)
};
class WorkerSkillItemPresenter final : public BaseUIItemPresenter<WorkerSkillItemView, WorkerSkillItemModel> {
public:
    void BindData(const WorkerSkillItemModel& model) override;
};
class WorkerSkillAdapter final
    : public BasicListAdapter<WorkerSkillItemModel, WorkerSkillItemView, WorkerSkillItemPresenter> {};

void RegisterWorkerOverview();

} // namespace Game
