#pragma once
// Battle pass screen: the season's milestones, highest level on top. Claimable ones are golden.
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
    bool IsCurrent = false; // the next level to reach
    bool IsLocked = false;  // premium milestone without the premium pass
    std::function<void(const BattlePassMileStoneProgress&, Object&cell)> OnClaim, OnShowToolTip;
};

// Three variants of one cell, of which one is active: normal, next level, claimable (CanClaim).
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
    Ref<RectTransform> top, bottom; // ends of the progress line
    Ref<Button> btnBack, btnUnlockPremium;
    Ref<PurchaseButton> btnUnlockNextMileStone;
    Ref<AssetItemView> inventoryTabItemCardView; // the weapon that comes with the premium pass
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
    int Refresh(); // returns the list index of the next level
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
    TooltipControllerView* tooltips; // null outside the play scene
    int currentLevel = 0;
    CancelSource shown;
};

// Button on the main screen: cup with the level, and a ring with the progress to the next one.
class BattlePassButtonView final : public TViewMono {
public:
    Ref<Image> imgBattlePassMileStoneFill;
    Ref<Text> txtLevelBattlePass;
    REFLECT(BattlePassButtonView, imgBattlePassMileStoneFill, txtLevelBattlePass)
    void Show(const BattlePassMileStoneManager& milestones); // hidden between two seasons
};

void InstallBattlePassScreens(Container& project);

} // namespace Game
