#pragma once
// Header bar of the main scene: player and currencies. The table "CurrencyHeader" defines it for each screen; a screen
// can override it by `HandleManuallyCurrencyHeaderSignal`.
//
// It also reports earned and spent currencies to the quests, as long as it exists.

#include "Engine/Animation/Tween.h"
#include "Engine/UI/Button.h"
#include "Engine/UI/Image.h"
#include "Engine/UI/Text.h"
#include "Foundation/ToolsCollection/Wallet.h"
#include "Game/Data/Blueprints/Presentation.h"
#include "Game/Rules/Services/RewardVfxCollectServices.h"
#include "Game/Screens/Widgets/TweenExtension.h"
#include "Kit/UIModule/ItemPresenter.h"
#include "Kit/UIModule/ScreenPresenter.h"

namespace Game {

class UnlockManager;
class UserDataManager;
struct HandleManuallyCurrencyHeaderSignal;

// Cell of a currency. Changes are counted up or down.
class CurrencyView final : public TViewMono {
public:
    Ref<Text> currencyValue;
    Ref<Image> imgIcon;
    Ref<Button> openShopBtn;
    Ref<Object> more; // plus sign: a tap opens the shop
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
    int balance = 0; // the real balance; `shown` lags behind while rewards are flying here
    bool isWaiting = false;
    Tween counting;
    Subscription target; // registration as flight target, for the cell's lifetime
};

// Currency as text: inline icon and amount.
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
    Ref<Image> ExpProgressBar, portrait;
    Ref<Button> BtnProfile;
    REFLECT(HeaderCurrencyManager, TopRectProfile, ExpRoot, PowerRoot, currencyParent, TextUserName, TextLevel,
            TextPowerPoint, ExpProgressBar, portrait, BtnProfile)

    void OnConstructed(Container& services, UserDataManager& user, const UnlockManager& unlocks, ScreenManager& screens,
                       const CurrencyHeaderBlueprint& table, const ResourceBlueprint& resources);
    void Start() override;
    void OnDestroy() override;

private:
    void OnScreenChanged(const IScreenPresenter* screen);
    void OnShowCurrencySignal(const HandleManuallyCurrencyHeaderSignal& signal);
    void OnExpGain() const;
    void ShowWayToShop() const;
    template<class P> using Cells = OrderedMap<std::string, std::shared_ptr<P>>; // by currency
    template<class P> void ShowCells(Cells<P>& cells, const std::vector<std::string>& ids);

    Container* services = nullptr;
    UserDataManager* user = nullptr;
    const UnlockManager* unlocks = nullptr;
    ScreenManager* screens = nullptr;
    const CurrencyHeaderBlueprint* table = nullptr;
    const ResourceBlueprint* resources = nullptr;
    Cells<CurrencyPresenter> cells;
    Cells<CurrencyTextPresenter> textCells;
    OrderedMap<std::string, std::vector<std::string>> manualLocations; // currencies of screens that override the table
    Subscriptions subscriptions;
};

void InstallCommonUIs(Container& project);

} // namespace Game
