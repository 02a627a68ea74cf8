/*
 * Declares two popups built in the same way. For each kind of row or cell there is a model, a view
 * with the widgets, a presenter that copies the model into the view, and an adapter that joins the
 * three into a list or grid. The building presenters create the models and put callbacks into
 * them, so a tap returns to the presenter that holds the open category. The rows themselves keep
 * no state about what is open.
 */
#pragma once
// Popups of achievements and of the collection of found items. Each begins with a list of categories; a tap opens one.

#include "Game/Data/Blueprints/Items.h"
#include "Game/Rules/QuestModule/Manager/QuestManager.h"
#include "Game/Rules/TownModel/TownManager.h"
#include "Game/Screens/BaseBuilding/BuildingFrame.h"
#include "Kit/UIModule/Lists/ListAdapter.h"

namespace Game {

// A declaration is enough, as this header only keeps a reference; the .cpp file includes the full
// class.
class InventoryManager;

// ---- Achievements

struct AchievementTypeItemModel {
    std::string Description; // "[2/5] Achievement"
    bool HasReward = false;  // one of its achievements can be claimed
    std::function<void()> OpenDetailViewAction;
};
class AchievementTypeItemView final : public TViewMono {
public:
    Ref<Button> OpenDetailButton;
    Ref<Text> Description;
    // May be unset; the presenter tests it before use.
    Ref<Object> news;
    REFLECT(AchievementTypeItemView, OpenDetailButton, Description, news)
};
class AchievementTypeItemPresenter final
    : public BaseUIItemPresenter<AchievementTypeItemView, AchievementTypeItemModel> {
public:
    void BindData(const AchievementTypeItemModel& model) override;
};
// Has no code of its own: the base class gets model, view and presenter as parameters and must be
// given three that fit together.
class AchievementTypeAdapter final
    : public BasicListAdapter<AchievementTypeItemModel, AchievementTypeItemView, AchievementTypeItemPresenter> {};

struct AchievementItemModel {
    // Shared, so the log stays alive as long as a row or its callback still uses it.
    std::shared_ptr<QuestLog> questLog;
    // Subscribed for each row, but the button is visible only while a task can be claimed.
    std::function<void()> ClaimAction;
};
class AchievementItemView final : public TViewMono {
public:
    Ref<Text> Description;
    Ref<Button> ClaimButton;
    REFLECT(AchievementItemView, Description, ClaimButton)
};
class AchievementItemPresenter final : public BaseUIItemPresenter<AchievementItemView, AchievementItemModel> {
public:
    void BindData(const AchievementItemModel& model) override;
};
class AchievementItemAdapter final
    : public BasicListAdapter<AchievementItemModel, AchievementItemView, AchievementItemPresenter> {};

class AchievementTypeDetailView final : public TViewMono {
public:
    // The member has the same name as its class, so the type needs the prefix Game::. Without it
    // the name would change its meaning within this class, which C++ does not allow. The same
    // holds for the other members written this way.
    Ref<Game::AchievementItemAdapter> AchievementItemAdapter;
    Ref<Button> closeButton;
    Ref<Text> Description;
    REFLECT(AchievementTypeDetailView, AchievementItemAdapter, closeButton, Description)
};
class AchievementBuildingView final : public FunctionBuildingView {
public:
    Ref<Game::AchievementTypeDetailView> AchievementTypeDetailView;
    Ref<Game::AchievementTypeAdapter> AchievementTypeAdapter;
    Ref<HeaderBuildingView> headerBuildingView;
    REFLECT_DERIVED(AchievementBuildingView, FunctionBuildingView, AchievementTypeDetailView, AchievementTypeAdapter,
                    headerBuildingView)
};
class AchievementBuildingPresenter final
    : public FunctionBuildingPresenter<AchievementBuildingView, BuildingPlotModel> {
public:
    // All three are kept as references and must outlive the presenter.
    AchievementBuildingPresenter(QuestManager& quests, TownManager& towns, const BuildingBlueprint& buildings)
        : quests(quests), towns(towns), buildings(buildings) {}
    Task<> BindData(const BuildingPlotModel& plot) override;

private:
    // Returns true if it went back from a category to the list, false if the list was already
    // shown.
    bool ClosePanel() override;
    // Call it after each change of openType; the widgets don't follow that field by themselves.
    void Show();
    void OpenAchievementDetailView();
    std::string Title(const std::string& type) const;

    QuestManager& quests;
    TownManager& towns;
    const BuildingBlueprint& buildings;
    std::string openType; // the open category; empty: the list of categories
    // Starts empty and is handed to ShowPart at each BindData.
    std::shared_ptr<HeaderBuildingPresenter> headerBuildingPresenter;
};

// ---- Item collection

struct ItemCollectionTypeModel {
    Name Icon;
    std::string description; // "[12/40] Weapon"
    std::function<void()> showDetailAction;
};
class ItemCollectionTypeItemView final : public TViewMono {
public:
    Ref<Image> icon;
    Ref<Text> description;
    Ref<Button> showDetailButton;
    REFLECT(ItemCollectionTypeItemView, icon, description, showDetailButton)
};
class ItemCollectionTypeItemPresenter final
    : public BaseUIItemPresenter<ItemCollectionTypeItemView, ItemCollectionTypeModel> {
public:
    void BindData(const ItemCollectionTypeModel& model) override;
};
class ItemCollectionTypeAdapter final
    : public BasicListAdapter<ItemCollectionTypeModel, ItemCollectionTypeItemView, ItemCollectionTypeItemPresenter> {};

struct ItemCollectionItemModel {
    // Not owned. The presenter uses it without a test, so each model must set it in spite of the
    // null default.
    const Game::ItemRecord* ItemRecord = nullptr;
    // Decides only the colors; the details can be opened for items not found yet, too.
    bool IsCollected = false;
};
class ItemCollectionItemView final : public TViewMono {
public:
    Ref<Image> itemImage, backgroundImage; // the second is green when the item was found
    Ref<Text> itemName;
    Ref<Button> showItemDetailButton;
    REFLECT(ItemCollectionItemView, itemImage, backgroundImage, itemName, showItemDetailButton)
};
class ItemCollectionItemPresenter final : public BaseUIItemPresenter<ItemCollectionItemView, ItemCollectionItemModel> {
public:
    // Unlike the other rows, this cell handles its tap itself: the stat table tells how to print
    // the values, and the screen manager opens the popup with them.
    ItemCollectionItemPresenter(const StatBlueprint& stats, ScreenManager& screens) : stats(stats), screens(screens) {}
    void BindData(const ItemCollectionItemModel& model) override;

private:
    const StatBlueprint& stats;
    ScreenManager& screens;
};
// A grid, while the categories above use a list.
class ItemCollectionAdapter final
    : public BasicGridAdapter<ItemCollectionItemModel, ItemCollectionItemView, ItemCollectionItemPresenter> {};

class ItemCollectionTypeDetailView final : public TViewMono {
public:
    Ref<Text> description;
    Ref<Button> closeButton;
    Ref<ItemCollectionAdapter> itemCollectionAdapter;
    REFLECT(ItemCollectionTypeDetailView, description, closeButton, itemCollectionAdapter)
};
class ItemCollectionBuildingView final : public FunctionBuildingView {
public:
    Ref<Game::ItemCollectionTypeAdapter> ItemCollectionTypeAdapter;
    Ref<Game::ItemCollectionTypeDetailView> ItemCollectionTypeDetailView;
    Ref<HeaderBuildingView> headerBuildingView;
    Ref<Button> upgradeButton, deedsButton; // the second one opens the achievements
    REFLECT_DERIVED(ItemCollectionBuildingView, FunctionBuildingView, ItemCollectionTypeAdapter,
                    ItemCollectionTypeDetailView, headerBuildingView, upgradeButton, deedsButton)
};
class ItemCollectionBuildingPresenter final
    : public FunctionBuildingPresenter<ItemCollectionBuildingView, BuildingPlotModel> {
public:
    // The inventory is const because this popup only reads the collection. The towns are not,
    // since an upgrade can be started from here.
    ItemCollectionBuildingPresenter(TownManager& towns, const InventoryManager& inventory)
        : towns(towns), inventory(inventory) {}
    Task<> BindData(const BuildingPlotModel& plot) override;

private:
    bool ClosePanel() override;
    void Show();
    void OpenDetailView();
    std::string Title(Blueprints::ItemType type) const;

    TownManager& towns;
    const InventoryManager& inventory;
    // An optional and not a reserved value, so that each ItemType can be opened.
    std::optional<Blueprints::ItemType> openType; // the open category; empty: the list of categories
    std::shared_ptr<HeaderBuildingPresenter> headerBuildingPresenter;
};

void RegisterBookPopups();

} // namespace Game
