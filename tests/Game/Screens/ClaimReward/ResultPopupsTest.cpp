// Result popups: a run ends once, the next floor is paid once, an advertisement doubles the rewards once.

#include "Game/Screens/ClaimReward/ResultPopups.h"

#include "Foundation/ToolsCollection/CoreServices.h"
#include "Game/Screens/ClaimReward/RewardService.h"
#include "Game/Screens/InventoryScreens/InventoryScreen.h"
#include "Support/GameScreens.h"

namespace Game {
namespace {

// After an advertisement that wasn't watched to its end, the next one has to be loaded first.
struct Films final : IRewardedAds {
    // By default a film is ready, ends at once and was watched in full; tests change these
    // switches to get the other cases.
    bool IsReady = true, IsSeenToItsEnd = true, IsSlow = false;
    std::function<void()> End; // completes the running advertisement, if IsSlow
    bool IsAdsInitialized() const override { return true; }
    bool IsRewardedAdReady(const std::string&) const override { return IsReady; }
    void ShowRewardedAd(const std::string&, std::function<void()> onCompleted,
                        std::function<void()> onFailed) override {
        // Keeps the callback and returns, so the film runs until the test calls End itself.
        // onFailed is dropped, so a slow film can't fail.
        if (IsSlow) return void(End = std::move(onCompleted));
        // Set before the callbacks, which run within this call and may ask whether another film is
        // ready.
        IsReady = IsSeenToItsEnd;
        IsSeenToItsEnd ? onCompleted() : onFailed();
    }
};

struct ResultPopupsTest : GameScreensTest {
    ResultPopupsTest() {
        InstallInventoryScreens(project);
        InstallShop(project);
        InstallClaimReward(project);
        project.BindInterfacesAndSelf<Films, IRewardedAds>();
        Start();
        Own("gold", 0);
        Own("gem", 10);
    }
    // Opens the popup P for a run that won 30 gold. Going home or up is merely noted in news, so a
    // test can see which happened and how often. The comma in OnNextFloor adds the note and then
    // returns true.
    template<class P> void End(bool hasNextFloor, std::string key, bool isFree = false) {
        auto model = std::make_shared<typename P::ModelType>(
            AssetList{std::make_shared<Asset>("gold", 30.f, "Currency")}, [this] { news += "home "; });
        model->OnNextFloor = [this] { return news += "up ", true; };
        model->HasNextFloor = hasNextFloor;
        model->PackageId = std::move(key);
        model->NextFloorWithoutKey = isFree;
        project.Resolve<IRewardService>().ShowGameModeResultPopup(ScreenClassOf<P>(), model).Forget();
        Frames(30);
    }
    // Ten frames of 0.1 seconds make one second of game time.
    void Seconds(int count) {
        for (int i = 0; i < count * 10; ++i) Frame(0.1f);
    }
    // Empties news as it is read, so the next check sees just what came after this one.
    std::string News() { return std::exchange(news, ""); }
    std::string news;
};

TEST_F(ResultPopupsTest, TheCountdownGoesOnOrHome) {
    User().AddCharacter("Luna");
    User().SelectCharacter("Luna");
    End<TowerResultPopupPresenter>(false, "speedup_building");
    EXPECT_EQ(Find<SkeletonView>("TowerResultPopupView/hero").Address, "Luna");
    EXPECT_FALSE(IsShown("btnNextFloor"));
    screens->GoBack(); // Back doesn't close it
    // The countdown takes 10 seconds: after 8 nothing has happened, and 3 more carry it past the
    // end.
    Seconds(8);
    EXPECT_EQ(News(), "");
    Seconds(3);
    EXPECT_EQ(News(), "home ");

    // The second round also proves that the countdown begins at 10 again in the reused view and
    // not where the first one stopped.
    for (int time : {1, 2}) { // the second time its view exists already
        End<DefenderResultPopupPresenter>(true, "speedup_building", true);
        EXPECT_TRUE(TextOf("txtNextFloorCountdown").starts_with("Next run in 10")) << time;
        // Another popup on top holds the countdown back: 11 seconds would otherwise be enough to
        // go up. After it closes, the countdown has to run out within the next 11.
        screens->OpenScreen<AssetInfoPopupPresenter>(AssetInfoPopupModel{}).Forget();
        Seconds(11);
        EXPECT_EQ(News(), "") << "waits for a player who reads about a reward";
        screens->CloseCurrentScreen().Forget();
        Seconds(11);
        EXPECT_EQ(News(), "up ");
    }
    EXPECT_EQ(Owned("gem"), 10);

    // The same popup with a next floor that costs something: when time runs out it goes home and
    // the gems stay at 10.
    End<TowerResultPopupPresenter>(true, "speedup_building");
    Seconds(11);
    EXPECT_EQ(News(), "home ") << "nobody pays while he looks away";
    EXPECT_EQ(Owned("gem"), 10);
}

TEST_F(ResultPopupsTest, AFloorIsPaidOnceAndReached) {
    End<TowerResultPopupPresenter>(true, "speedup_building");
    Press("btnNextFloor");
    Press("btnClose"); // too late
    // Waits past the countdown, so a second "up " or a late "home " would show in the news. The
    // floor costs 5 of the 10 gems.
    Seconds(12);
    EXPECT_EQ(News(), "up ");
    EXPECT_EQ(Owned("gem"), 5);
}

TEST_F(ResultPopupsTest, AFilmDoublesWhatWasWon) {
    End<TowerResultPopupPresenter>(false, "");
    Press("btnDoubleReward");
    Frames(5);
    EXPECT_EQ(TextOf("assetValue"), "60");
    EXPECT_EQ(Owned("gold"), 30) << "the run itself pays the other half";
    EXPECT_FALSE(IsShown("btnDoubleReward"));
    Press("btnClose");
    // The countdown would have run out by now, and it must not go home a second time.
    Seconds(12);
    EXPECT_EQ(News(), "home ");

    int taken = 0;
    // Here the claim itself pays: 10 gold, and the film adds another 10, so 30 becomes 50. The
    // popup then closes without a press on its close button.
    project.Resolve<IRewardService>()
        .ClaimMineAndShowPopup(
            TransactionResult("mine", {std::make_shared<Asset>("gold", 10.f, "Currency")}), [&] { ++taken; }, false)
        .Forget();
    Frames(30);
    Press("btnDoubleReward");
    Frames(30);
    EXPECT_EQ(Owned("gold"), 50);
    EXPECT_EQ(taken, 1) << "and it closes by itself";
    EXPECT_FALSE(IsShown("MineClaimRewardPopupView"));
}

TEST_F(ResultPopupsTest, AFilmThatBeginsTooLateDoesNotCount) {
    Films& films = project.Resolve<Films>();
    films.IsSlow = true;
    End<TowerResultPopupPresenter>(false, "");
    Press("btnDoubleReward");
    Frames(5);
    // The popup is closed while the film still runs. Its completion then finds no open popup, so
    // it must pay no gold and must not use up one of the 3 offers.
    Press("btnClose");
    Frames(30);
    films.End();
    Frames(5);
    EXPECT_EQ(Owned("gold"), 0);
    auto& shop = project.Resolve<ShopManager>();
    EXPECT_EQ(shop.QueryExchangePackage("tower_double")->PurchaseOptions[0].RemainAmount(), 3);
}

TEST_F(ResultPopupsTest, WhoLeavesAFilmMaySeeTheNextOne) {
    Films& films = project.Resolve<Films>();
    films.IsSeenToItsEnd = false;
    End<TowerResultPopupPresenter>(false, "");
    Press("btnDoubleReward");
    Frames(5);
    EXPECT_FALSE(IsShown("btnDoubleReward"));
    films.IsReady = films.IsSeenToItsEnd = true;
    // Gives the popup time to notice that a film is ready again, yet stays well within its 10
    // seconds. The film that was left must not count as the one doubling.
    Seconds(2);
    Press("btnDoubleReward");
    Frames(5);
    EXPECT_EQ(TextOf("assetValue"), "60");
}

} // namespace
} // namespace Game
