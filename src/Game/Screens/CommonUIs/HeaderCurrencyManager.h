#pragma once
// The bar on top of all screens of the main scene: who the player is, and what he has. The table "CurrencyHeader" says
// what each screen shows there; a screen can choose for itself by a HandleManuallyCurrencyHeaderSignal.
//
// While it is there, what is earned and spent counts for quests.

#include "Engine/Animation/Tween.h"
#include "Engine/UI/Button.h"
#include "Engine/UI/Image.h"
#include "Engine/UI/Text.h"
#include "Foundation/ToolsCollection/Wallet.h"
#include "Game/Data/Blueprints/Presentation.h"
#include "Game/Rules/Services/RewardVfxCollectServices.h"
#include "Game/Rules/Services/TweenExtension.h"
#include "Kit/UIModule/ItemPresenter.h"
#include "Kit/UIModule/ScreenPresenter.h"

namespace Game {

class UnlockManager;
class UserDataManager;
struct HandleManuallyCurrencyHeaderSignal;

// One currency. Its number counts to what he has.
class CurrencyView final : public TViewMono {
public:
    Ref<Text> currencyValue;
    Ref<Image> imgIcon;
    Ref<Button> openShopBtn;
    Ref<Object> more; // says that it leads there now
    CountAnimationParameter countAnimationParameter{.Duration = 0.5f, .Punch = {0.2f, 0.2f, 0}};
    REFLECT(CurrencyView, currencyValue, imgIcon, openShopBtn, more, countAnimationParameter)
};

class CurrencyPresenter final : public BaseUIItemPresenter<CurrencyView, std::string>, public IAssetUIHolder {
public:
    CurrencyPresenter(WalletManager& wallet, RewardVfxCollectServices& flights, ScreenManager& screens)
        : wallet(wallet), flights(flights), screens(screens) {}
    void BindData(const std::string& currency) override;
    void Dispose() override;

    RectTransform* GetFlyTargetTransform() const override;
    void OnAssetFlyingPrepare() override { isWaiting = true; }
    void OnAssetFlyingHittedTarget() override { Count(balance); }
    void OnAssetFlyingComplete() override;

private:
    void OnViewReady() override;
    void Count(int value);

    WalletManager& wallet;
    RewardVfxCollectServices& flights;
    ScreenManager& screens;
    std::optional<int> shown;
    int balance = 0; // what he has; the number may wait for what still flies
    bool isWaiting = false;
    Tween counting;
    Subscription target; // as long as the cell exists
};

// The same in words: its sign, and how much of it there is.
class CurrencyTextView final : public TViewMono {
public:
    Ref<Text> txtValue;
    REFLECT(CurrencyTextView, txtValue)
};
class CurrencyTextPresenter final : public BaseUIItemPresenter<CurrencyTextView, std::string> {
public:
    explicit CurrencyTextPresenter(WalletManager& wallet) : wallet(wallet) {}
    void BindData(const std::string& currency) override;

private:
    WalletManager& wallet;
};

class HeaderCurrencyManager final : public Component {
public:
    Ref<Object> TopRectProfile, ExpRoot, PowerRoot, currencyParent;
    Ref<Text> TextUserName, TextLevel, TextPowerPoint;
    Ref<Image> ExpProgressBar;
    Ref<Button> BtnProfile;
    REFLECT(HeaderCurrencyManager, TopRectProfile, ExpRoot, PowerRoot, currencyParent, TextUserName, TextLevel,
            TextPowerPoint, ExpProgressBar, BtnProfile)

    void Start() override;
    void OnDestroy() override;

private:
    void OnScreenChanged(const IScreenPresenter* screen);
    void OnShowCurrencySignal(const HandleManuallyCurrencyHeaderSignal& signal);
    void OnExpGain() const;
    void ShowWayToShop() const;
    template<class P> using Cells = OrderedMap<std::string, std::shared_ptr<P>>; // by currency
    template<class P> void ShowCells(Cells<P>& cells, const std::vector<std::string>& ids);

    UserDataManager* user = nullptr;
    const UnlockManager* unlocks = nullptr;
    ScreenManager* screens = nullptr;
    const CurrencyHeaderBlueprint* table = nullptr;
    const ResourceBlueprint* resources = nullptr;
    Cells<CurrencyPresenter> cells;
    Cells<CurrencyTextPresenter> textCells;
    OrderedSet<std::string> manualLocations; // screens that have chosen for themselves
    Subscriptions subscriptions;
};

void InstallCommonUIs(Container& project);

} // namespace Game
