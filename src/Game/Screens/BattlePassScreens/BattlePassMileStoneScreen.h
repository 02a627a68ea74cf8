#pragma once
// The season: how far the player is, and the road of gifts, the highest on top. Golden ones can be taken.
//
//     screens.OpenScreen<BattlePassMileStoneScreenPresenter>().Forget();          // closes at once between two seasons

#include "Game/Rules/BattlePass/BattlePassMileStoneManager.h"
#include "Game/Rules/Shop/PurchaseButton.h"
#include "Game/Screens/ClaimReward/AssetCells.h"

namespace Game {

class IRewardService;
class ShopManager;
class TooltipControllerView;

struct BattlePassMileStoneItemModel {
    const BattlePassMileStoneProgress* PassMileStoneProgress = nullptr;
    bool IsClaimed = false, CanClaim = false;
    bool IsCurrent = false; // he is on his way there
    bool IsLocked = false;  // only with the pass
    std::function<void(const BattlePassMileStoneProgress&, Object&cell)> OnClaim, OnShowToolTip;
};

// Three looks, of which one is shown: a gift like others, the one he is on his way to, and one to be taken.
class BattlePassMileStoneItemView final : public TViewMono {
public:
    Ref<Text> txtBattlePassLevel, txtCanClaim, txtNext, txtAmount, txtAmountCanClaim, txtAmountNext;
    Ref<Image> imgIcon, imgIconCanClaim, imgIconNext;
    Ref<Object> objPremium, objPremiumCanClaim, objPremiumNext, objIconLock1, objIconLock2, objIconLock3;
    Ref<Object> objCurrentLevel, objNextLevel, objCanClaimNext, objBlur, objBlurCurrent;
    Ref<Button> btnClaim;
    REFLECT(BattlePassMileStoneItemView, txtBattlePassLevel, txtCanClaim, txtNext, txtAmount, txtAmountCanClaim,
            txtAmountNext, imgIcon, imgIconCanClaim, imgIconNext, objPremium, objPremiumCanClaim, objPremiumNext,
            objIconLock1, objIconLock2, objIconLock3, objCurrentLevel, objNextLevel, objCanClaimNext, objBlur,
            objBlurCurrent, btnClaim)
};
class BattlePassMileStoneItemPresenter final
    : public BaseUIItemPresenter<BattlePassMileStoneItemView, BattlePassMileStoneItemModel> {
public:
    void BindData(const BattlePassMileStoneItemModel& model) override;
};
class BattlePassMileStoneAdapter final
    : public BasicGridAdapter<BattlePassMileStoneItemModel, BattlePassMileStoneItemView,
                              BattlePassMileStoneItemPresenter> {};

class BattlePassMileStoneScreenView final : public BaseView {
public:
    Ref<Text> txtCoutDown, txtLevel, txtExp, txtDescription, txtUnlockAt, txtPrice;
    Ref<Image> imgFillExp, imgFillMileStone;
    Ref<Game::BattlePassMileStoneAdapter> battlePassMileStoneAdapter;
    Ref<RectTransform> top, bottom; // the ends of the line along the gifts
    Ref<Button> btnBack, btnUnlockPremium;
    Ref<PurchaseButton> btnUnlockNextMileStone;
    Ref<AssetItemView> inventoryTabItemCardView; // what waits for who buys the pass
    REFLECT_DERIVED(BattlePassMileStoneScreenView, BaseView, txtCoutDown, txtLevel, txtExp, txtDescription, txtUnlockAt,
                    txtPrice, imgFillExp, imgFillMileStone, battlePassMileStoneAdapter, top, bottom, btnBack,
                    btnUnlockPremium, btnUnlockNextMileStone, inventoryTabItemCardView)
};

class BattlePassMileStoneScreenPresenter final : public BaseScreenPresenter<BattlePassMileStoneScreenView> {
public:
    BattlePassMileStoneScreenPresenter(BattlePassMileStoneManager& milestones, const AssetService& assets,
                                       IAssetInfo& info, ShopManager& shop, IRewardService& rewards,
                                       TooltipControllerView* tooltips)
        : milestones(milestones), assets(assets), info(info), shop(shop), rewards(rewards), tooltips(tooltips) {}
    void OnViewReady() override;
    Task<> BindData() override;
    void Dispose() override { shown = {}; }

private:
    int Refresh(); // gives the place of the gift that he is on his way to
    void Setup(const BattlePassMileStoneRecord& season);
    int PrepareModel(const BattlePassMileStoneRecord& season);
    void SetupPurchase(const BattlePassMileStoneRecord& season);
    Task<> ShowTime(DateTime end);
    void SetFillMileStone();
    void OnClaim(const std::string& seasonId, const BattlePassMileStoneProgress& progress, Object& cell);

    BattlePassMileStoneManager& milestones;
    const AssetService& assets;
    IAssetInfo& info;
    ShopManager& shop;
    IRewardService& rewards;
    TooltipControllerView* tooltips; // none outside the world
    int currentLevel = 0;
    CancelSource shown;
};

// On the main screen: a ring around the cup that fills up to the next step.
class BattlePassButtonView final : public TViewMono {
public:
    Ref<Image> imgBattlePassMileStoneFill;
    Ref<Text> txtLevelBattlePass;
    REFLECT(BattlePassButtonView, imgBattlePassMileStoneFill, txtLevelBattlePass)
    void Show(const BattlePassMileStoneManager& milestones); // hidden while no season runs
};

void InstallBattlePassScreens(Container& project);

} // namespace Game
