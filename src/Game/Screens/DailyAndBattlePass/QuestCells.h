/*
 * Declares the models, views and presenters of one list that mixes several kinds of cell. Each
 * kind's model derives from a common base and names its own prefab and presenter type, so the list
 * can handle all kinds through base pointers. The presenters receive the model and the view as
 * base types and need a cast to reach the parts of their own kind. Two kinds hold nested rows
 * cloned from a template, which makes their height variable, so their models carry a callback to
 * report it.
 */
#pragma once
// Cells of the list of daily quests and battle pass quests. Rewards are shown in a row; a claimable quest is one large
// button.

#include "Engine/UI/Button.h"
#include "Engine/UI/Image.h"
#include "Engine/UI/Text.h"
#include "Foundation/ToolsCollection/Transactions.h"
#include "Game/Rules/QuestModule/Manager/QuestManager.h"
#include "Kit/UIModule/Lists/ListAdapter.h"
#include "Kit/UIModule/Lists/MixedListAdapter.h"

namespace Kit {
class ScreenManager;
}

namespace Game {

class AssetService;
class BattlePassManager;
class BattlePassMileStoneBlueprint;
class DailyQuestManager;
class DailyQuestProvider;
class IRewardService;
class ToastMessageService;

// ---- Base of the list's cells

struct DailyQuestAndBattlePassItemModel : MultiplePrefabsModel {
    // Place of the cell in the list. The OnHeight callbacks further down take such an index along
    // with the height.
    int Index = 0;
};
// Base view; each kind of cell derives its own.
class DailyQuestAndBattlePassItemView : public TViewMono {
public:
    REFLECT(DailyQuestAndBattlePassItemView)
};
using DailyQuestAndBattlePassItemPresenter =
    BaseUIItemPresenter<DailyQuestAndBattlePassItemView, std::shared_ptr<DailyQuestAndBattlePassItemModel>>;
// Adds nothing of its own, because whatever differs between kinds of cell comes from the virtual
// methods of the model.
class DailyQuestAndBattlePassAdapter final
    : public MultiplePrefabsListAdapter<DailyQuestAndBattlePassItemModel, DailyQuestAndBattlePassItemView> {};

// ---- Rewards

struct RewardItemModel {
    // Held by value, so the cell doesn't depend on the lifetime of the list that the reward came
    // from.
    Asset RewardData;
    bool IsCompleted = false; // claimed
};
class RewardItemView final : public TViewMono {
public:
    Ref<Image> imgBg, imgIcon;
    Ref<Text> txtValue;
    Ref<Object> objComplete;
    REFLECT(RewardItemView, imgBg, imgIcon, txtValue, objComplete)
};
class RewardItemPresenter final : public BaseUIItemPresenter<RewardItemView, RewardItemModel> {
public:
    explicit RewardItemPresenter(const AssetService& assets) : assets(assets) {}
    void BindData(const RewardItemModel& model) override;

private:
    // A reference that isn't owned: the service must outlive the presenter. The same holds for the
    // references in the other presenters below.
    const AssetService& assets;
};
class RewardAdapter final : public BasicListAdapter<RewardItemModel, RewardItemView, RewardItemPresenter> {
public:
    // One flag covers the whole row, although each RewardItemModel has its own IsCompleted, so a
    // partly claimed row can't be expressed through this call.
    void Show(const std::vector<Asset>& assets, bool isTaken); // aligned to the right
};

// ---- Daily quest

struct DailyQuestItemModel {
    // The type is written with Game:: because the member has the same name. Without it the name
    // would change its meaning within the class, which C++ doesn't allow.
    std::shared_ptr<Game::QuestLog> QuestLog;
};
// Not final, as the task rows of the battle pass extend it. Show takes a single task and a list of
// rewards rather than a quest log, so it suits a daily quest as well as one task of a larger
// quest.
class DailyQuestItemView : public TViewMono {
public:
    Ref<Text> txtTitle, title1, txtProgress; // title1: shown while claimable
    Ref<Image> imgIcon, imgFillProgress;
    Ref<Button> btnClaim;
    Ref<Object> objCanClaim, info;
    Ref<RewardAdapter> rewardAdapter;
    REFLECT(DailyQuestItemView, txtTitle, title1, txtProgress, imgIcon, imgFillProgress, btnClaim, objCanClaim, info,
            rewardAdapter)

    void Show(const TaskLog& task, const std::vector<Asset>& rewards);
};
class DailyQuestItemPresenter final : public BaseUIItemPresenter<DailyQuestItemView, DailyQuestItemModel> {
public:
    DailyQuestItemPresenter(IRewardService& rewards, SignalBus& signals, QuestManager& quests, DailyQuestManager& held)
        : rewards(rewards), signals(signals), quests(quests), held(held) {}
    void BindData(const DailyQuestItemModel& model) override;

private:
    // Takes the pointer by value: the task may go on after its caller has returned, and its own
    // copy keeps the log alive until then.
    Task<> AnimationClaim(std::shared_ptr<QuestLog> quest);

    IRewardService& rewards;
    SignalBus& signals;
    QuestManager& quests;
    DailyQuestManager& held;
};

// ---- List of daily quests

struct DailyQuestTileModel final : DailyQuestAndBattlePassItemModel {
    // Returning a view is fine for a literal, which lives as long as the program; a name put
    // together at run time would dangle.
    std::string_view PrefabName() const override { return "DailyQuestTitle"; }
    ItemPresenterType PresenterType() const override;
};
class DailyQuestTitle final : public DailyQuestAndBattlePassItemView {
public:
    // REFLECT_DERIVED names the base class second and then lists only the fields that the class
    // adds, here none.
    REFLECT_DERIVED(DailyQuestTitle, DailyQuestAndBattlePassItemView)
};

// Carries no quests, just the callback; the presenter is given the provider and the managers to
// get them from.
struct ListDailyQuestItemModel final : DailyQuestAndBattlePassItemModel {
    std::function<void(int index, float height)> OnHeight; // reports the cell's height, which depends on its quests
    std::string_view PrefabName() const override { return "ListDailyQuestItemView"; }
    // Only declared here, since the presenter class follows further down and a body at this point
    // couldn't name it.
    ItemPresenterType PresenterType() const override;
};
class ListDailyQuestItemView final : public DailyQuestAndBattlePassItemView {
public:
    Ref<Text> txtTime, txtRemainingQuests;
    Ref<Object> group, txOutOfQuestPrefab;
    Ref<DailyQuestItemView> dailyQuestItemView; // template, cloned for each quest
    Ref<RectTransform> desRect;                 // the part above the quests
    Ref<Button> btnRefill;
    REFLECT_DERIVED(ListDailyQuestItemView, DailyQuestAndBattlePassItemView, txtTime, txtRemainingQuests, group,
                    txOutOfQuestPrefab, dailyQuestItemView, desRect, btnRefill)
};
class ListDailyQuestItemPresenter final : public DailyQuestAndBattlePassItemPresenter {
public:
    ListDailyQuestItemPresenter(Container& container, ScreenManager& screens, DailyQuestProvider& provider,
                                QuestManager& quests, DailyQuestManager& held, ToastMessageService& toasts)
        : container(container), screens(screens), provider(provider), quests(quests), held(held), toasts(toasts) {}
    void BindData(const std::shared_ptr<DailyQuestAndBattlePassItemModel>& model) override;
    void Dispose() override;

private:
    // The cast isn't checked. It holds only as long as ListDailyQuestItemModel pairs this
    // presenter with a prefab that carries a ListDailyQuestItemView.
    ListDailyQuestItemView& Parts() const { return static_cast<ListDailyQuestItemView&>(*View); }
    Task<> ShowTime();
    float InitQuestList(); // returns the height of the whole cell
    void Refill();

    Container& container;
    ScreenManager& screens;
    DailyQuestProvider& provider;
    QuestManager& quests;
    DailyQuestManager& held;
    ToastMessageService& toasts;
    // Presenters of the nested rows. The list's adapter deals with the outer cells, so this
    // presenter has to keep them itself.
    std::vector<std::shared_ptr<DailyQuestItemPresenter>> items;
    // A task such as ShowTime can outlast the call that starts it, so the presenter keeps a source
    // to cancel it with.
    CancelSource shown;
};

// ---- Battle pass quests

struct HeaderBattlePassItemModel final : DailyQuestAndBattlePassItemModel {
    std::string_view PrefabName() const override { return "HeaderBattlePassItemView"; }
    ItemPresenterType PresenterType() const override;
};
class HeaderBattlePassItemView final : public DailyQuestAndBattlePassItemView {
public:
    Ref<Text> txtTime;
    REFLECT_DERIVED(HeaderBattlePassItemView, DailyQuestAndBattlePassItemView, txtTime)
};
class HeaderBattlePassItemPresenter final : public DailyQuestAndBattlePassItemPresenter {
public:
    explicit HeaderBattlePassItemPresenter(const BattlePassMileStoneBlueprint& seasons) : seasons(seasons) {}
    void BindData(const std::shared_ptr<DailyQuestAndBattlePassItemModel>& model) override;
    void Dispose() override;

private:
    Task<> ShowTime();

    const BattlePassMileStoneBlueprint& seasons;
    CancelSource shown;
};

struct BattlePassItemModel final : DailyQuestAndBattlePassItemModel {
    std::shared_ptr<Game::QuestLog> QuestLog;
    // Kept in the model rather than in the view, so the state isn't lost when the view is bound to
    // another cell.
    bool IsExpanded = false;
    std::function<void(int index, float height)> OnHeight;
    std::string_view PrefabName() const override { return "BattlePassItemView"; }
    ItemPresenterType PresenterType() const override;
};
// The quest has a claim button of its own here, apart from the btnClaim in each task row. The
// presenter has ClaimQuest for the one and ClaimTask for the other.
class BattlePassInfoItemView final : public TViewMono {
public:
    Ref<Text> txtTitle, txtValue;
    Ref<Image> imgRewardIcon;
    Ref<Button> btnClaim;
    Ref<Object> objCompleted, objReward;
    REFLECT(BattlePassInfoItemView, txtTitle, txtValue, imgRewardIcon, btnClaim, objCompleted, objReward)
};
class BattlePassElementView final : public DailyQuestItemView { // cell of a task
public:
    Ref<Object> obRewarded;
    Ref<Text> txtTitle2; // shown after the reward was claimed
    // Show comes from the base class, which doesn't declare these two fields, so they need to be
    // set separately.
    REFLECT_DERIVED(BattlePassElementView, DailyQuestItemView, obRewarded, txtTitle2)
};
class BattlePassItemView final : public DailyQuestAndBattlePassItemView {
public:
    Ref<Button> btnExpand;
    Ref<Object> questElementGroup, bg, arrow; // the arrow points up while the tasks are shown
    Ref<BattlePassInfoItemView> battlePassInfoItemView;
    Ref<BattlePassElementView> battlePassElementView; // template, cloned for each task
    REFLECT_DERIVED(BattlePassItemView, DailyQuestAndBattlePassItemView, btnExpand, questElementGroup, bg, arrow,
                    battlePassInfoItemView, battlePassElementView)
};
class BattlePassItemPresenter final : public DailyQuestAndBattlePassItemPresenter {
public:
    BattlePassItemPresenter(QuestManager& quests, BattlePassManager& passes, IRewardService& rewards,
                            const AssetService& assets, SignalBus& signals)
        : quests(quests), passes(passes), rewards(rewards), assets(assets), signals(signals) {}
    void BindData(const std::shared_ptr<DailyQuestAndBattlePassItemModel>& model) override;

private:
    // Unchecked like the cast in ListDailyQuestItemPresenter, and bound to the prefab named by
    // BattlePassItemModel.
    BattlePassItemView& Parts() const { return static_cast<BattlePassItemView&>(*View); }
    void ShowQuest();
    void ShowTasks();
    void ClaimQuest();
    // Takes the row as well, because the rows are clones and no field of the presenter tells which
    // one belongs to a task.
    void ClaimTask(const TaskLog& task, Object& row);

    QuestManager& quests;
    BattlePassManager& passes;
    IRewardService& rewards;
    const AssetService& assets;
    SignalBus& signals;
    // The model on display, already cast to its own type. In the two presenters above, the field
    // of this name is a CancelSource instead.
    std::shared_ptr<BattlePassItemModel> shown;
};

} // namespace Game
