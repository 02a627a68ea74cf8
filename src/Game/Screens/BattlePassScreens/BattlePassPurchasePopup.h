/*
 * Declares the purchase popup, the cells of its reward list and the countdown text, which the
 * milestone screen uses too. BindData turns the season record into summed reward models for the
 * adapter, whose item presenters fill the cells, and connects both purchase buttons to their
 * packages through Sell. The services are held by reference and must outlive the popup.
 */
#pragma once
// Popup that sells the battle pass (premium, premium plus) and lists its rewards.

#include "Game/Data/Blueprints/Quests.h"
#include "Game/Rules/Shop/PurchaseButton.h"
#include "Game/Screens/InventoryScreens/ItemCard.h"
#include "Kit/UIModule/Lists/ListAdapter.h"
#include "Kit/UIModule/ScreenPresenter.h"

namespace Game {

class AssetService;
class BattlePassMileStoneManager;
class ToastMessageService;
class UserDataManager;
struct BattlePassMileStoneRecord;

// Describes the moment of the call, so both screens ask again each second to keep it current.
std::string SeasonEndText(DateTime end); // "Ends in 03d:07h"

struct BattlePassPurchaseItemModel {
    // A copy of the record's reward, because CalculateReward adds further amounts to it.
    QuestRewardRecord Reward;
};
class BattlePassPurchaseItemView final : public TViewMono {
public:
    Ref<Image> imgIcon;
    Ref<Text> txtAmount;
    REFLECT(BattlePassPurchaseItemView, imgIcon, txtAmount)
};
class BattlePassPurchaseItemPresenter final
    : public BaseUIItemPresenter<BattlePassPurchaseItemView, BattlePassPurchaseItemModel> {
public:
    explicit BattlePassPurchaseItemPresenter(const AssetService& assets) : assets(assets) {}
    void BindData(const BattlePassPurchaseItemModel& model) override;

private:
    const AssetService& assets;
};
class BattlePassPurchaseAdapter final : public BasicGridAdapter<BattlePassPurchaseItemModel, BattlePassPurchaseItemView,
                                                                BattlePassPurchaseItemPresenter> {};

class BattlePassPurchasePopupView final : public BaseView {
public:
    Ref<Button> btnClose;
    Ref<PurchaseButton> btnPremium, premiumPlus;
    Ref<Game::BattlePassPurchaseAdapter> battlePassPurchaseAdapter;
    // An item card with its own presenter, unlike the AssetItemView of the same name on the
    // milestone screen.
    Ref<BaseItemCardView> inventoryTabItemCardView;
    Ref<Text> txtWeaponName, txtCountDown;
    REFLECT_DERIVED(BattlePassPurchasePopupView, BaseView, btnClose, btnPremium, premiumPlus, battlePassPurchaseAdapter,
                    inventoryTabItemCardView, txtWeaponName, txtCountDown)
};

class BattlePassPurchasePopupPresenter final : public BasePopupPresenter<BattlePassPurchasePopupView> {
public:
    static constexpr PopupInfo Info{.Address = "BattlePassPurchasePopupView", .IsEnableBlur = false};

    BattlePassPurchasePopupPresenter(Container& container, const AssetService& assets,
                                     BattlePassMileStoneManager& milestones, const UserDataManager& user,
                                     ToastMessageService& toasts)
        : container(container), assets(assets), milestones(milestones), user(user), toasts(toasts) {}
    void OnViewReady() override;
    Task<> BindData() override;
    // Drops the source whose token the countdown waits on.
    void Dispose() override { shown = {}; }
    // All rewards of the season except items, summed by asset.
    static std::vector<BattlePassPurchaseItemModel> CalculateReward(const BattlePassMileStoneRecord& season);

private:
    Task<> ShowTime(DateTime end); // once a second while the popup is open
    // The flag must match the package, since the unlock after the payment goes by the flag and not
    // by the package.
    void Sell(PurchaseButton& button, const std::string& packageId, const std::string& seasonId, bool isPlus);

    Container& container;
    const AssetService& assets;
    BattlePassMileStoneManager& milestones;
    const UserDataManager& user;
    ToastMessageService& toasts;
    // Null until OnViewReady, which therefore has to run before BindData.
    std::shared_ptr<BaseItemCardItemPresenter<>> card;
    // Renewed by each call of ShowTime.
    CancelSource shown;
};

} // namespace Game
