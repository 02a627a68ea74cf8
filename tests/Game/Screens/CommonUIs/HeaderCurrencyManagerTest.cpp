// A tap on a currency in the header bar opens the shop.

#include "Game/Screens/CommonUIs/HeaderCurrencyManager.h"

#include "Game/Rules/Services/Signals.h"
#include "Game/Rules/UserData/UnlockManager.h"
#include "Game/Screens/ClaimReward/RewardService.h"
#include "Kit/UIModule/RootUICanvas.h"
#include "Support/GameScreens.h"

namespace Game {
namespace {

struct PlainView final : BaseView {
    REFLECT_DERIVED(PlainView, BaseView)
};
// Gives a presenter an empty BindData, so the tests below can open it without a model. What they
// see then comes from the screen and popup base classes.
template<class Base> struct Plain : Base {
    Task<> BindData() override { return {}; }
};
struct MainScreenPresenter final : Plain<BaseScreenPresenter<PlainView>> {};
struct ShopScreenPresenter final : Plain<BaseScreenPresenter<PlainView>> {};
struct MailDetailPresenter final : Plain<BasePopupPresenter<PlainView>> {};
struct WorkshopPresenter final : Plain<BasePopupPresenter<PlainView>> {};
struct WorkersView final : BaseView {
    REFLECT_DERIVED(WorkersView, BaseView)
};
struct WorkersPresenter final : Plain<BasePopupPresenter<WorkersView>> {};

} // namespace

TEST_F(GameScreensTest, TheCountersLeadToTheShop) {
    RegisterScreens<MainScreenPresenter, ShopScreenPresenter, MailDetailPresenter>();
    InstallClaimReward(project);
    InstallCommonUIs(project);
    Start();
    Open<MainScreenPresenter>();
    Instantiate<HeaderCurrencyManager>("HeaderCurrencyManager", &screens->RootUICanvas->Owner());
    Frames(3);
    // Each call is another tap, not a mere question: it presses the button, waits 40 frames and
    // then asks the manager whether the shop screen is opened.
    auto isShopOpen = [&] {
        Press("openShopBtn");
        Frames(40);
        return screens->GetScreenInfo<ShopScreenPresenter>()->IsOpened();
    };
    EXPECT_FALSE(isShopOpen()) << "there is none yet";
    // The shop is unlocked before the popup opens, so that the next refusal can have no reason but
    // the popup.
    project.Resolve<UnlockManager>().TryAddNewUnlockFeature("shop");
    Open<MailDetailPresenter>();
    EXPECT_FALSE(isShopOpen()) << "a letter is read first";
    // The hero changes while the letter is open. After GoBack the header must show Luna's portrait
    // without having been created again.
    User().AddCharacter("Luna");
    User().SelectCharacter("Luna");
    screens->GoBack();
    Frames(40);
    EXPECT_EQ(Find<Image>("BtnProfile/face/portrait").Sprite, "Avatar/Luna|round");
    EXPECT_TRUE(IsShown("openShopBtn/more"));
    EXPECT_TRUE(isShopOpen());
    EXPECT_FALSE(IsShown("openShopBtn/more"));
}

// A popup with currencies of its own has them again when the popup above it closes.
TEST_F(GameScreensTest, TheCountersComeBackWithTheirPopup) {
    RegisterScreens<WorkshopPresenter, WorkersPresenter>();
    InstallClaimReward(project);
    InstallCommonUIs(project);
    Own("stone", 7);
    const auto workshop = Open<WorkshopPresenter>();
    Instantiate<HeaderCurrencyManager>("HeaderCurrencyManager", &screens->RootUICanvas->Owner());
    Frames(3);
    // The signal carries the popup's ScreenId, which ties the list of currencies to this popup and
    // not to the header as a whole.
    project.Signals().Fire(HandleManuallyCurrencyHeaderSignal{workshop->ScreenId(), {"stone"}});
    Frames(60);
    EXPECT_EQ(TextOf("currencyValue"), "7");
    // This popup sends no such signal, so the counters must disappear above it. Nothing is fired
    // after GoBack either: the header has to remember the list by itself.
    Open<WorkersPresenter>();
    Frames(40);
    EXPECT_FALSE(FindShown("currencyValue"));
    screens->GoBack();
    Frames(40);
    EXPECT_TRUE(FindShown("currencyValue"));
}

} // namespace Game
