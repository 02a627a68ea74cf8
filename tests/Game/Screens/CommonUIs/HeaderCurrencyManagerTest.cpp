// A tap on a currency in the header bar opens the shop.

#include "Game/Screens/CommonUIs/HeaderCurrencyManager.h"

#include "Game/Rules/UserData/UnlockManager.h"
#include "Game/Screens/ClaimReward/RewardService.h"
#include "Kit/UIModule/RootUICanvas.h"
#include "Support/GameScreens.h"

namespace Game {
namespace {

struct PlainView final : BaseView {
    REFLECT_DERIVED(PlainView, BaseView)
};
template<class Base> struct Plain : Base {
    Task<> BindData() override { return {}; }
};
struct MainScreenPresenter final : Plain<BaseScreenPresenter<PlainView>> {};
struct ShopScreenPresenter final : Plain<BaseScreenPresenter<PlainView>> {};
struct MailDetailPresenter final : Plain<BasePopupPresenter<PlainView>> {};

} // namespace

TEST_F(GameScreensTest, TheCountersLeadToTheShop) {
    RegisterScreens<MainScreenPresenter, ShopScreenPresenter, MailDetailPresenter>();
    InstallClaimReward(project);
    InstallCommonUIs(project);
    Start();
    Open<MainScreenPresenter>();
    Instantiate<HeaderCurrencyManager>("HeaderCurrencyManager", &screens->RootUICanvas->Owner());
    Frames(3);
    auto isShopOpen = [&] {
        Press("openShopBtn");
        Frames(40);
        return screens->GetScreenInfo<ShopScreenPresenter>()->IsOpened();
    };
    EXPECT_FALSE(isShopOpen()) << "there is none yet";
    project.Resolve<UnlockManager>().TryAddNewUnlockFeature("shop");
    Open<MailDetailPresenter>();
    EXPECT_FALSE(isShopOpen()) << "a letter is read first";
    screens->GoBack();
    Frames(40);
    EXPECT_TRUE(IsShown("openShopBtn/more"));
    EXPECT_TRUE(isShopOpen());
    EXPECT_FALSE(IsShown("openShopBtn/more"));
}

} // namespace Game
