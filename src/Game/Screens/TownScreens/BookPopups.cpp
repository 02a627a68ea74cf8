/*
 * Fills two building popups, one with achievements and one with the items found so far. In both,
 * openType decides whether the list of categories or a single category is visible, and Show
 * rebuilds the visible side from the current data of the managers, so a change of openType must be
 * followed by Show. Taps in the rows come back to the presenter through callbacks in the models,
 * and ClosePanel leads from a category back to the list. The small item presenters copy one model
 * into one row or cell.
 */
#include "Game/Screens/TownScreens/BookPopups.h"

#include "Game/Rules/UserData/InventoryManager.h"
#include "Game/Screens/ClaimReward/AssetCells.h"
#include "Game/Screens/InventoryScreens/ItemWidgets.h"
#include "Game/Screens/TownScreens/BuildPopups.h"
#include "Kit/Localization/TextLocalizer.h"
#include "Kit/UIModule/Effects/LoadImageHelper.h"
#include "Kit/UIModule/ScreenManager.h"
#include "Kit/Utilities/Extensions.h"

namespace Game {

using LocalizationHelper::GetLocalizedStringWithFallback;

namespace {

Name IconOfKind(Blueprints::ItemType type) {
    using Kind = Blueprints::ItemType;
    switch (type) {
    case Kind::Weapon: return "sword";
    case Kind::Helmet: return "helmet";
    case Kind::Armor: return "armor";
    case Kind::Shoes: return "boots";
    case Kind::Gloves: return "glove";
    case Kind::Accessory: return "ring";
    // A type without an icon of its own still gets a picture, so a new type needs no entry here to
    // be shown.
    default: return "GameIcons/unlock_collection";
    }
}

} // namespace

// ---- Achievements

void AchievementTypeItemPresenter::BindData(const AchievementTypeItemModel& model) {
    View->Description->Value = model.Description;
    // This widget is optional in the view; the others are used without a test and must be set.
    if (View->news) View->news->SetActive(model.HasReward);
    subscriptions += View->OpenDetailButton->OnClick.Subscribe(model.OpenDetailViewAction);
}

// Shows the first claimable task, else the one in progress, else the last one.
void AchievementItemPresenter::BindData(const AchievementItemModel& model) {
    const auto& tasks = model.questLog->TaskProgress;
    auto shown = std::ranges::find(tasks, QuestStatus::Completed, &TaskLog::TaskStatus);
    // Must be stored before the next search, after which `shown` may also point at a task that is
    // only in progress.
    const bool canClaim = shown != tasks.end();
    if (!canClaim) shown = std::ranges::find(tasks, QuestStatus::InProgress, &TaskLog::TaskStatus);
    // Neither search found a task, so step back from the end to the last one. Without tasks there
    // is nothing to step back to, and the test below catches the end iterator.
    if (shown == tasks.end() && !tasks.empty()) --shown;
    View->ClaimButton->Owner().SetActive(canClaim);
    // The brackets count the tasks of the whole achievement, not the progress within the shown
    // one: with one of three tasks completed they read [1/3]. The target of the shown task goes
    // into its description.
    View->Description->Value =
        shown == tasks.end() || !shown->TaskRecord
            ? ""
            : Format("{0} [{1}/{2}]", Localized(shown->TaskRecord->Description, shown->ShownShare().Target),
                     std::ranges::count_if(tasks, &TaskLog::IsCompleted), tasks.size());
    subscriptions += View->ClaimButton->OnClick.Subscribe(model.ClaimAction);
}

Task<> AchievementBuildingPresenter::BindData(const BuildingPlotModel& plot) {
    // If the popup is bound again without being entered anew, the open category stays open.
    if (IsEntered()) openType.clear();
    BindFrame(plot);
    subscriptions += View->AchievementTypeDetailView->closeButton->OnClick.Subscribe([this] { ClosePanel(); });
    Show();
    // Achievements are shown in the item collection's building. A deep link may open them before it is built.
    const std::string house = buildings.GetBuildingIdByType(ResourceBuildingType::ItemCollection);
    // The header needs a level that exists: a result of 0 becomes 1, while 3 stays 3.
    ShowPart(headerBuildingPresenter, *View->headerBuildingView,
             HeaderBuildingModel{house, std::max(1, towns.GetMaxLevelOfBuilding(house, true))});
    return {};
}

// Returns true if a category was open and the list is back, false if there was nothing to go back
// from. openType is cleared before Show, which reads it to choose the side.
bool AchievementBuildingPresenter::ClosePanel() {
    const bool isOpen = !openType.empty();
    openType.clear();
    if (isOpen) Show();
    return isOpen;
}

// Counts whole achievements and not their tasks: 2 completed out of 5 give "[2/5]" before the
// name. A category without a translation appears under its raw type.
std::string AchievementBuildingPresenter::Title(const std::string& type) const {
    const auto all = quests.GetAllQuests(QuestProviderType::Achievement, type);
    const auto done = std::ranges::count(all, QuestStatus::Completed, &QuestLog::QuestStatus);
    return Format("[{0}/{1}] {2}", done, all.size(),
                  GetLocalizedStringWithFallback(DefaultTable, Format("quest_type_{0}", type), type));
}

// Both sides are switched by the same condition, so exactly one is visible. It also runs after a
// claim, to draw the new state.
void AchievementBuildingPresenter::Show() {
    View->AchievementTypeDetailView->Owner().SetActive(!openType.empty());
    View->AchievementTypeAdapter->Owner().SetActive(openType.empty());
    if (!openType.empty()) return OpenAchievementDetailView();
    std::vector<AchievementTypeItemModel> rows;
    for (const std::string& type : quests.GetAllQuestsCategoryOfAQuestProvider(QuestProviderType::Achievement)) {
        // One Completed task in one achievement is enough to mark the category. It is the same
        // status that shows the claim button in the row, so the mark leads to something that can
        // be claimed.
        const bool hasReward =
            std::ranges::any_of(quests.GetAllQuests(QuestProviderType::Achievement, type), [](const auto& quest) {
                return std::ranges::count(quest->TaskProgress, QuestStatus::Completed, &TaskLog::TaskStatus) > 0;
            });
        // The callback keeps its own copy of the type, because the loop variable is gone when the
        // row is tapped.
        rows.push_back({Title(type), hasReward, [this, type] {
                            openType = type;
                            Show();
                        }});
    }
    View->AchievementTypeAdapter->InitItemAdapter(std::move(rows));
}

// Call it through Show, which makes sure that a category is open and its panel visible.
void AchievementBuildingPresenter::OpenAchievementDetailView() {
    View->AchievementTypeDetailView->Description->Value = Title(openType);
    std::vector<AchievementItemModel> rows;
    for (const auto& quest : quests.GetAllQuests(QuestProviderType::Achievement, openType)) {
        // The callback holds the quest itself and not a position in the list. Show then reads
        // title and rows again, so the counts follow the claim.
        rows.push_back({quest, [this, quest] {
                            quests.CheckShowPopupCallAllRewardOfTaskAndQuest(quest);
                            Show();
                        }});
    }
    View->AchievementTypeDetailView->AchievementItemAdapter->InitItemAdapter(std::move(rows));
}

// ---- Item collection

void ItemCollectionTypeItemPresenter::BindData(const ItemCollectionTypeModel& model) {
    View->icon->Sprite = model.Icon;
    View->description->Value = model.description;
    subscriptions += View->showDetailButton->OnClick.Subscribe(model.showDetailAction);
}

void ItemCollectionItemPresenter::BindData(const ItemCollectionItemModel& model) {
    // The click callback below keeps this reference and no copy, so the record must live as long
    // as the cell.
    const ItemRecord& item = *model.ItemRecord;
    Localize(View->itemName, DefaultTable, item.Name);
    View->itemImage->Sprite = LoadImageHelper::LoadLocalSprite(item.Icon);
    View->itemImage->Color = model.IsCollected ? Color::White() : Color{0.063f, 0.078f, 0.122f, 0.75f}; // silhouette
    View->backgroundImage->Color = model.IsCollected ? Color{0, 1, 0, 1} : Color{0.5f, 0.5f, 0.5f, 1};
    subscriptions += View->showItemDetailButton->OnClick.Subscribe([this, &item] {
        AssetInfoPopupModel info{item.Name, EnumText(Rarity::Common)};
        for (const auto& [name, value] : item.GetStatDictionary()) {
            if (value == 0) continue;
            const StatRecord* stat = stats.TryGetValue(name.ToString());
            // The same stat may be a percentage on weapons and a plain number on other items, so
            // the item's type picks the flag. A stat missing from the table is printed as a plain
            // number.
            const bool isPercentage =
                stat && (item.ItemType == Blueprints::ItemType::Weapon ? stat->IsPercentageStatWeapon
                                                                       : stat->IsPercentageStatCharacter);
            info.LongDescription +=
                Format("{0}: {1}\n", Localized(Format("stat_{0}", name)), NormalizationString(value, isPercentage));
        }
        info.IconPath = item.Icon;
        screens.OpenScreen<AssetInfoPopupPresenter>(std::move(info)).Forget();
    });
}

Task<> ItemCollectionBuildingPresenter::BindData(const BuildingPlotModel& plot) {
    if (IsEntered()) openType.reset();
    BindFrame(plot);
    subscriptions += View->ItemCollectionTypeDetailView->closeButton->OnClick.Subscribe([this] { ClosePanel(); });
    subscriptions += View->deedsButton->OnClick.Subscribe(
        [this, plot] { Screens().OpenScreen<AchievementBuildingPresenter>(plot).Forget(); });
    // The callback runs once the upgrade popup is open, so this popup closes behind it.
    subscriptions += BindUpgradeButton(*View->upgradeButton, towns, Screens(), plot, [this] { CloseView(); });
    Show();
    // The plot must name an existing slot, since the result is used at once. The header shows the
    // level of this very building, not the highest one in the towns.
    const BuildingInfo& house = towns.GetBuildingSlotFromTown(plot.townId, plot.buildingSlotIndex)->BuildingInfo;
    ShowPart(headerBuildingPresenter, *View->headerBuildingView,
             HeaderBuildingModel{house.BuildingBlueprintId, house.Level});
    return {};
}

bool ItemCollectionBuildingPresenter::ClosePanel() {
    const bool isOpen = openType.has_value();
    openType.reset();
    if (isOpen) Show();
    return isOpen;
}

// Counts kinds of items, not pieces: 12 of 40 kinds of weapon found give "[12/40]" before the
// name. The name of the enum value is the fallback when there is no translation.
std::string ItemCollectionBuildingPresenter::Title(Blueprints::ItemType type) const {
    const std::string name = EnumText(type);
    return Format("[{0}/{1}] {2}", inventory.GetCollectionItemRecords(type).size(),
                  inventory.GetTotalItemRecordAmount(type),
                  GetLocalizedStringWithFallback(DefaultTable, Format("item_type_{0}", name), name));
}

void ItemCollectionBuildingPresenter::Show() {
    View->ItemCollectionTypeDetailView->Owner().SetActive(openType.has_value());
    View->ItemCollectionTypeAdapter->Owner().SetActive(!openType);
    // The way to the achievements belongs to the list of categories and disappears while one of
    // them is open.
    View->deedsButton->Owner().SetActive(!openType);
    if (openType) return OpenDetailView();
    std::vector<ItemCollectionTypeModel> rows;
    for (Blueprints::ItemType type : inventory.GetAllItemTypes()) {
        rows.push_back({IconOfKind(type), Title(type), [this, type] {
                            openType = type;
                            Show();
                        }});
    }
    View->ItemCollectionTypeAdapter->InitItemAdapter(std::move(rows));
}

// openType must hold a value here, as Show has checked; reading an empty optional is undefined.
void ItemCollectionBuildingPresenter::OpenDetailView() {
    View->ItemCollectionTypeDetailView->description->Value = Title(*openType);
    const auto found = inventory.GetCollectionItemRecords(*openType);
    std::vector<ItemCollectionItemModel> cells;
    // Each kind gets a cell, found or not. Items are compared as pointers, so both lists must
    // refer to the same records.
    for (const ItemRecord* item : inventory.GetAllItemRecords(*openType))
        cells.push_back({item, Contains(found, item)});
    View->ItemCollectionTypeDetailView->itemCollectionAdapter->InitItemAdapter(std::move(cells));
}

void RegisterBookPopups() {
    // The views of the two popups are not in this list; only their presenters are named, in the
    // next call.
    RegisterComponents<AchievementItemAdapter, AchievementItemView, AchievementTypeAdapter, AchievementTypeDetailView,
                       AchievementTypeItemView, ItemCollectionAdapter, ItemCollectionItemView,
                       ItemCollectionTypeAdapter, ItemCollectionTypeDetailView, ItemCollectionTypeItemView>();
    RegisterScreens<AchievementBuildingPresenter, ItemCollectionBuildingPresenter>();
}

} // namespace Game
