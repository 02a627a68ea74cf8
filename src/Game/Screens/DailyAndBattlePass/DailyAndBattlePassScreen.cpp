/*
 * Builds one scrolling list out of the daily quests and the battle pass quests, and keeps a
 * highlight mark on the tab of the section in view. The list is built when the screen is bound and
 * again on each AddOrRemoveQuestSignal; cells report their real height back through a callback
 * stored in their model. The refill popup at the end sells further daily quests: it binds an
 * exchange package to the purchase button, passes the bought number to the caller's callback and
 * then closes.
 */
#include "Game/Screens/DailyAndBattlePass/DailyAndBattlePassScreen.h"

#include "Engine/Animation/Tween.h"
#include "Game/Rules/QuestModule/Manager/SpawnedQuests.h"
#include "Game/Rules/Shop/PurchaseButton.h"
#include "Kit/Localization/TextLocalizer.h"
#include "Kit/UIModule/ScreenManager.h"

namespace Game {

// ---- Screen

void DailyAndBattlePassScreenPresenter::OnViewReady() {
    subscriptions += View->BtnDailyQuest->OnClick.Subscribe([this] { JumpTo(0, *View->DailyQuestHighlightParent); });
    // The index is looked up at the tap, because every rebuild of the list can move or remove the
    // season header.
    subscriptions +=
        View->BtnBattlePass->OnClick.Subscribe([this] { JumpTo(SeasonIndex(), *View->BattlePassHighlightParent); });
    subscriptions +=
        View->DailyQuestAndBattlePassAdapter->OnScrolled.Subscribe([this](Vector2) { CheckToChangeHighlightButton(); });
}

Task<> DailyAndBattlePassScreenPresenter::BindData() {
    // A claimed quest fires this signal after its animation, which is how its cell leaves the
    // list.
    subscriptions += Signals().Subscribe<AddOrRemoveQuestSignal>([this] { InitDailyQuest(); });
    InitDailyQuest();
    SetHighlight(*View->DailyQuestHighlightParent);
    return {};
}

// The order is fixed: title at 0, the cell with all daily quests at 1, then with a season its
// header at 2 and its quests from 3 on. JumpTo(0) and SeasonIndex rely on it.
void DailyAndBattlePassScreenPresenter::InitDailyQuest() {
    std::vector<std::shared_ptr<DailyQuestAndBattlePassItemModel>> items;
    auto add = [&](auto item) {
        // The index must equal the position in the list, since cells use it to report their height
        // and the tabs to scroll.
        item->Index = static_cast<int>(items.size());
        items.push_back(std::move(item));
    };
    // Cells call this later, so it holds the list itself instead of the presenter and checks that
    // it still exists.
    auto resize = [list = View->DailyQuestAndBattlePassAdapter](int index, float height) {
        if (list) list->SetItemSize(index, height);
    };
    add(std::make_shared<DailyQuestTileModel>());
    auto today = std::make_shared<ListDailyQuestItemModel>();
    today->OnHeight = resize;
    add(std::move(today));

    QuestManager::Quests season = quests.GetAllQuestsType(QuestProviderType::BattlePass, true);
    // Quests with the same QuestIndex keep the order in which the manager returned them.
    std::ranges::stable_sort(season, {}, [](const auto& quest) { return quest->BaseQuestRecord->QuestIndex; });
    View->BtnBattlePass->Owner().SetActive(!season.empty());
    if (!season.empty()) add(std::make_shared<HeaderBattlePassItemModel>());
    for (const QuestManager::Quest& quest : season) {
        auto item = std::make_shared<BattlePassItemModel>();
        item->QuestLog = quest;
        // The expanded state is read from the manager, as the models are new after each rebuild
        // and would otherwise all be collapsed.
        item->IsExpanded =
            std::ranges::find(passes.ListQuestExPandedIds(), quest->QuestId) != passes.ListQuestExPandedIds().end();
        item->OnHeight = resize;
        add(std::move(item));
    }
    View->DailyQuestAndBattlePassAdapter->InitItemAdapter(std::move(items));
}

int DailyAndBattlePassScreenPresenter::SeasonIndex() const {
    for (const auto& item : View->DailyQuestAndBattlePassAdapter->Models()) {
        if (std::dynamic_pointer_cast<HeaderBattlePassItemModel>(item)) return item->Index;
    }
    return -1;
}

void DailyAndBattlePassScreenPresenter::JumpTo(int index, Object& tab) {
    // Without a season SeasonIndex gives -1, and neither the list nor the mark moves.
    if (index < 0) return;
    View->DailyQuestAndBattlePassAdapter->SmoothScrollTo(index, 0.3f);
    SetHighlight(tab);
}

// The highlighted tab follows manual scrolling; a tap on a tab sets it directly.
void DailyAndBattlePassScreenPresenter::CheckToChangeHighlightButton() {
    const auto& list = *View->DailyQuestAndBattlePassAdapter;
    const int season = SeasonIndex();
    // Reacts just to dragging or remaining scroll velocity, so that other scroll events do not
    // override a tab that was tapped.
    if (season < 0 || !(list.IsDragged() || list.Velocity != Vector2())) return;
    bool isSeason = false;
    // The last cell that is not past the check line decides. With the header at index 2 and cells
    // 1, 2 and 3 visible, of which 3 is past the line, cell 2 counts and the battle pass is
    // marked.
    for (const ListCell* cell : list.VisibleCells()) {
        if (cell->Root->Get<RectTransform>()->ScreenRect().y > View->RectCheckHighlight->ScreenRect().y) break;
        isSeason = cell->Index >= season;
    }
    SetHighlight(isSeason ? *View->BattlePassHighlightParent : *View->DailyQuestHighlightParent);
}

void DailyAndBattlePassScreenPresenter::SetHighlight(Object& parent) { View->HighlightObj->SetParent(&parent); }

// ---- Quest refill

namespace {

struct QuestRefillModel {
    std::function<void(int count)> OnCompleted;
};
class QuestRefillPopupView final : public BaseView {
public:
    Ref<Button> btnClose;
    Ref<PurchaseButton> btnRefill;
    Ref<Text> txtAvailableRefill;
    REFLECT_DERIVED(QuestRefillPopupView, BaseView, btnClose, btnRefill, txtAvailableRefill)
};
class QuestRefillPopupPresenter final : public BasePopupPresenter<QuestRefillPopupView, QuestRefillModel> {
public:
    static constexpr PopupInfo Info{"QuestRefillPopupView", false, true};

    QuestRefillPopupPresenter(const QuestConfig& config, const DailyQuestManager& held, ShopManager& shop)
        : config(config), held(held), shop(shop) {}
    Task<> BindData(const QuestRefillModel& model) override;

private:
    const QuestConfig& config;
    const DailyQuestManager& held;
    ShopManager& shop;
};

Task<> QuestRefillPopupPresenter::BindData(const QuestRefillModel& model) {
    // Quests can also arrive while the popup is open, so the limit is checked again on each
    // change.
    subscriptions += Signals().Subscribe<AddOrRemoveQuestSignal>([this] {
        if (held.IsFullQuest()) CloseView(); // a quest that is bought now would not be added
    });
    int left = 0, total = 0;
    // Without a package the button stays unbound and the text reads "0/0".
    if (ShopManager::Package package = shop.QueryExchangePackage(config.RefillExchangePackageId)) {
        PurchaseOrder order;
        order.OpenRewardPopup = false;
        // The purchase may finish after the popup is gone: the popup is therefore held weakly,
        // while the callback is copied so that the bought quests still reach the caller.
        order.OnComplete = [self = weak_from_this(), done = model.OnCompleted](const TransactionResult& bought) {
            // The amount of the first asset is the number of quests. A result without assets adds
            // none, but the popup closes all the same.
            if (done && !bought.Assets.empty()) done(static_cast<int>(bought.Assets.front()->Amount));
            if (auto popup = self.lock(); popup && popup->IsOpened()) popup->CloseView();
        };
        // Has to come before the loop, which would otherwise count yesterday's remaining amounts.
        View->btnRefill->BindData(package, std::move(order)); // also resets the limits of a new day
        for (const PurchaseOptionData& option : package->PurchaseOptions) {
            // Unlimited options do not enter the sums. Limited ones with 2 of 3 and 1 of 2 left
            // give "3/5".
            if (!option.IsLimited()) continue;
            left += option.RemainAmount();
            total += option.Record->LimitAmount;
        }
    }
    View->txtAvailableRefill->Value = Format("{0}/{1}", left, total);
    return {};
}

} // namespace

void OpenQuestRefill(ScreenManager& screens, std::function<void(int)> onCompleted) {
    screens.OpenScreen<QuestRefillPopupPresenter>(QuestRefillModel{std::move(onCompleted)}).Forget();
}

void InstallDailyAndBattlePass(Container&) {
    RegisterComponents<BattlePassElementView, BattlePassInfoItemView, BattlePassItemView, DailyAndBattlePassScreenView,
                       DailyQuestAndBattlePassAdapter, DailyQuestAndBattlePassItemView, DailyQuestItemView,
                       DailyQuestTitle, HeaderBattlePassItemView, ListDailyQuestItemView, QuestRefillPopupView,
                       RewardAdapter, RewardItemView>();
    RegisterScreens<DailyAndBattlePassScreenPresenter, QuestRefillPopupPresenter>();
}

} // namespace Game
