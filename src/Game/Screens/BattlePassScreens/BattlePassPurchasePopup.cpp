/*
 * Sells the premium pass in two packages and shows what it brings: the season's weapon on a card,
 * the summed rewards in a list, and the time left. The card is created once, when the view is
 * ready, and filled whenever the popup is bound. A finished payment unlocks the pass in the
 * milestone manager, announces it through RefreshNoticeSignal and closes the popup if it is still
 * open.
 */
#include "Game/Screens/BattlePassScreens/BattlePassPurchasePopup.h"

#include "Engine/Async/Loop.h"
#include "Game/Data/Constants/LocalizeKeys.h"
#include "Game/Rules/BattlePass/BattlePassMileStoneManager.h"
#include "Game/Rules/BattlePass/Signals.h"
#include "Game/Rules/Notification/Signals.h"
#include "Game/Rules/QuestModule/Manager/SpawnedQuests.h"
#include "Game/Rules/Services/AssetService.h"
#include "Game/Rules/Toasts/ToastMessageService.h"
#include "Game/Rules/UserData/ItemService.h"
#include "Game/Rules/UserData/UserDataManager.h"
#include "Game/Screens/InventoryScreens/ItemDetail.h"
#include "Kit/UIModule/ScreenManager.h"

#include <sstream>

namespace Game {

// Shows two neighbouring units, the larger first: 3 days and 7 hours end in 03d:07h, 5 hours and 9
// minutes in 05h:09m. At zero or below, the expired text is returned.
std::string SeasonEndText(DateTime end) {
    const TimeSpan left = end - Clock::UtcNow();
    if (left.Ticks <= 0) return StringTables::Find(DefaultTable, Texts::BattlePassMileStoneExpired);
    std::string dayLetter = "d", hourLetter = "h", minuteLetter = "m";
    // The translated letters are separated by spaces. A letter missing at the end keeps its
    // default, because a read at the end of the text leaves the string as it was.
    std::istringstream(StringTables::Find(DefaultTable, "duration_units")) >> dayLetter >> hourLetter >> minuteLetter;
    const int days = left.Day();
    return Format("{0} {1:00}{2}:{3:00}{4}", StringTables::Find(DefaultTable, Texts::BattlePassMileStoneEndIn),
                  days ? days : left.Hour(), days ? dayLetter : hourLetter, days ? left.Hour() : left.Minute(),
                  days ? hourLetter : minuteLetter);
}

void BattlePassPurchaseItemPresenter::BindData(const BattlePassPurchaseItemModel& model) {
    View->imgIcon->Sprite = assets.GetIcon(model.Reward.QuestRewardId, model.Reward.QuestRewardType);
    View->txtAmount->Value = std::to_string(model.Reward.QuestRewardValue);
}

void BattlePassPurchasePopupPresenter::OnViewReady() {
    card = container.Create<BaseItemCardItemPresenter<>>();
    card->SetView(*View->inventoryTabItemCardView);
}

// Rewards are the same when both id and type are equal, and the sums keep the order of first
// appearance: 100 of one asset, 5 of another and 50 more of the first give 150 and 5.
std::vector<BattlePassPurchaseItemModel>
BattlePassPurchasePopupPresenter::CalculateReward(const BattlePassMileStoneRecord& season) {
    std::vector<BattlePassPurchaseItemModel> sums;
    for (const BattlePassMileStoneProgress& row : season.Progresses) {
        for (const QuestRewardRecord& reward : row.RewardRecords) {
            if (reward.QuestRewardType == AssetDefaultType::Item) continue;
            auto same = std::ranges::find_if(sums, [&](const BattlePassPurchaseItemModel& sum) {
                return sum.Reward.QuestRewardId == reward.QuestRewardId &&
                       sum.Reward.QuestRewardType == reward.QuestRewardType;
            });
            // Stores a copy, so that adding to it later leaves the season record unchanged.
            if (same == sums.end())
                sums.push_back({reward});
            else
                same->Reward.QuestRewardValue += reward.QuestRewardValue;
        }
    }
    return sums;
}

Task<> BattlePassPurchasePopupPresenter::BindData() {
    const BattlePassMileStoneRecord* season = milestones.CurrentSeason();
    if (!season) {
        CloseView();
        return {};
    }
    View->battlePassPurchaseAdapter->InitItemAdapter(CalculateReward(*season));
    const auto weapon =
        assets.GetItemModel(season->WeaponId, season->WeaponRarity, user.ResolveRewardInitialLevel(0), 1);
    // The stats are generated before the card and the detail screen get this same model.
    container.Resolve<ItemService>().GenerateMainStats(*weapon);
    BaseCardItemModel model;
    model.item = weapon;
    model.canChangeStatus = false;
    card->Show(model);
    subscriptions += View->inventoryTabItemCardView->selectButton->OnClick.Subscribe([this, weapon] {
        Screens().OpenScreen<ShowItemDetailViewPresenter>(InventoryItemDetailModel{weapon}).Forget();
    });
    Localize(View->txtWeaponName, DefaultTable, assets.GetName(season->WeaponId, AssetDefaultType::Item));
    Sell(*View->btnPremium, season->PremiumPackageId, season->Id, false);
    Sell(*View->premiumPlus, season->PremiumPlusPackageId, season->Id, true);
    ShowTime(NormalizeUtc(season->EndTime)).Forget();
    subscriptions += Signals().Subscribe<BattlePassRolloverStartedSignal>([this] { CloseView(); });
    return {};
}

Task<> BattlePassPurchasePopupPresenter::ShowTime(DateTime end) {
    shown = {};
    for (const CancelToken token = shown.Token(); View; co_await DelayReal(1, token))
        View->txtCountDown->Value = SeasonEndText(end);
}

// When the season ends during the payment, the pass applies to the next season.
void BattlePassPurchasePopupPresenter::Sell(PurchaseButton& button, const std::string& packageId,
                                            const std::string& seasonId, bool isPlus) {
    PurchaseOrder order;
    order.OpenRewardPopup = false;
    // The payment can outlive the popup, so the services are captured apart from it and the pass
    // is unlocked even when the popup is gone.
    order.OnComplete = [&milestones = milestones, &toasts = toasts, &signals = Signals(), self = weak_from_this(),
                        seasonId, isPlus](const TransactionResult&) {
        const bool isForThis = milestones.UnlockPremium(seasonId, isPlus);
        toasts.ShowText(!isForThis ? "toast_mes_bp_next_season"
                        : isPlus   ? Texts::ToastMesBpPurchasedPremiumPlus
                                   : Texts::ToastMesBpPurchasedPremium);
        // Fired after the unlock, so that listeners read the new state.
        signals.Fire<RefreshNoticeSignal>();
        // The locked pointer keeps the popup alive while it closes.
        if (auto popup = self.lock(); popup && popup->IsOpened()) popup->CloseView();
    };
    button.BindData(packageId, std::move(order));
}

} // namespace Game
