// Rewards are granted once, and the counters follow when they arrive, however the popup is closed.

#include "Game/Screens/ClaimReward/RewardService.h"

#include "Game/Data/Constants/Assets.h"
#include "Game/Screens/InventoryScreens/InventoryScreen.h"
#include "Kit/UIModule/RootUICanvas.h"
#include "Support/GameScreens.h"

namespace Game {
namespace {

// Stands for a counter on the screen and records the calls it gets: Prepare makes it wait, a hit
// is counted, and Complete lets it go on. place has to be set before a target is asked for, since
// GetFlyTargetTransform follows the pointer without a check.
struct Counter final : IAssetUIHolder {
    RectTransform* GetFlyTargetTransform() const override { return place->Get<RectTransform>(); }
    void OnAssetFlyingPrepare() override { isWaiting = true; }
    void OnAssetFlyingHittedTarget() override { ++hits; }
    void OnAssetFlyingComplete() override { isWaiting = false; }
    Object* place = nullptr;
    bool isWaiting = false;
    int hits = 0;
};

struct HomeView final : BaseView {};
// A screen with nothing to load, so that a reward can be tied to a real screen's id.
struct HomePresenter final : BaseScreenPresenter<HomeView> {
    Task<> BindData() override { return {}; }
};

struct RewardServiceTest : GameScreensTest {
    RewardServiceTest() {
        InstallInventoryScreens(project);
        InstallClaimReward(project);
        Start();
        Own("gold", 100);
        // A real cell under the root canvas gives the flight a transform to aim at. It is placed
        // before gold is registered as a target.
        gold.place = &Instantiate("AssetItemView", &screens->RootUICanvas->Owner());
        target = project.Resolve<RewardVfxCollectServices>().RegisterAssetFlyingTarget("Currency", "gold", gold);
    }
    // Ends the registration while gold, which the service was given, still exists.
    ~RewardServiceTest() override { target.End(); }
    // Wins the amount plus a second asset of 5 gold, so Win(7) pays 12 and raises the 100 gold to
    // 112. Returns after 40 frames, when the popup is open.
    void Win(int amount) {
        AssetList won{std::make_shared<Asset>("gold", amount, "Currency"),
                      std::make_shared<Asset>("gold", 5, "Currency")};
        project.Resolve<IRewardService>()
            .ClaimAndShowPopup(
                TransactionResult("test", std::move(won)), [this] { ++taken; }, true)
            .Forget();
        Frames(40);
    }
    Counter gold;
    Subscription target;
    int taken = 0;
};

} // namespace

TEST_F(RewardServiceTest, EveryKindOfRewardHasAName) {
    namespace Kind = StaticValue::AssetDefaultType;
    // The list is written by hand, so a new kind is checked once it is added here.
    for (auto* kind :
         {Kind::Ability, Kind::Currency, Kind::Exp, Kind::Gacha, Kind::Heal, Kind::Item, Kind::LockedResource,
          Kind::Miner, Kind::Misc, Kind::Modifier, Kind::Pool, Kind::Stat, Kind::Ticket, Kind::Time, Kind::Worker}) {
        const std::string key = Format("asset_type_{0}", kind);
        EXPECT_FALSE(StringTables::Find(DefaultTable, key).empty()) << key;
    }
}

TEST_F(RewardServiceTest, OnlyThingsGoIntoThePack) {
    const auto worker = std::make_shared<Asset>("Poi_resecure_worker", 1.f, "Worker");
    const auto coins = std::make_shared<Asset>("gold", 5.f, "Currency");
    // The worker comes twice: the last case would fail if the button kept the label that the coins
    // gave it in between.
    struct {
        AssetList won;
        std::string_view button;
    } cases[] = {{{worker}, "OK"}, {{worker, coins}, "Take it"}, {{worker}, "OK"}};
    for (const auto& one : cases) {
        project.Resolve<IRewardService>().ShowClaimedRewardPopup(one.won, {}, false, "").Forget();
        Frames(40);
        EXPECT_EQ(TextOf("btnClaim/label"), one.button);
        Press("btnClaim");
        Frames(40);
    }
}

TEST_F(RewardServiceTest, AllThatIsWonIsSeen) {
    const char* things[] = {"gold", "gem", "stone", "iron_ore", "gold_ore", "item_upgrade_mat", "bp_point"};
    // Looks the list up anew at each use, because the popup is closed and opened again between the
    // amounts.
    auto list = [] { return &Find<ClaimRewardAdapter>("claimRewardAdapter"); };
    float height = 0;
    // Begins with the largest amount, so that the box has to shrink when 2 follows 7. A box that
    // merely grows would fail there.
    for (const size_t amount : {7, 2, 5}) {
        AssetList won;
        for (size_t i = 0; i < amount; ++i) won.push_back(std::make_shared<Asset>(things[i], 1.f, "Currency"));
        project.Resolve<IRewardService>().ClaimAndShowPopup(TransactionResult("test", won), {}, false).Forget();
        Frames(40);
        EXPECT_EQ(list()->VisibleCells().size(), amount);
        EXPECT_NEAR(list()->Content->ScreenRect().Center().y, list()->Viewport->ScreenRect().Center().y, 2);
        EXPECT_LE(list()->Content->Width(), list()->Viewport->Width()) << "nothing to scroll";
        const float now = list()->Owner().Parent()->Parent()->Get<RectTransform>()->Height();
        if (amount == 2) { EXPECT_LT(now, height) << "a smaller box"; }
        height = now;
        // With PICTURES set to a folder, each popup is also saved there as an image to look at;
        // otherwise this does nothing.
        if (const char* to = std::getenv("PICTURES")) application.SavePicture(Format("{0}/reward-{1}.png", to, amount));
        Press("btnClaim");
        Frames(40);
    }
}

TEST_F(RewardServiceTest, WhatIsTakenFliesToItsCounter) {
    Win(7);
    // The gold is paid before the button is pressed, but the counter already waits, so it can hold
    // its number until the flight arrives.
    EXPECT_EQ(Owned("gold"), 112);
    EXPECT_EQ(TextOf("claimRewardAdapter/assetValue"), "12") << "both in one cell";
    EXPECT_TRUE(gold.isWaiting);
    Press("btnClaim");
    // The second press must neither call back again nor start another flight: taken and hits both
    // end at 1.
    Press("btnClaim");
    Frames(40);
    EXPECT_EQ(gold.hits, 0) << "still on its way";
    Frames(80);
    EXPECT_EQ(gold.hits, 1);
    EXPECT_FALSE(gold.isWaiting);
    EXPECT_EQ(taken, 1);
    EXPECT_EQ(Owned("gold"), 112);
}

TEST_F(RewardServiceTest, ItFliesToTheNewestPlaceInSight) {
    // Has no transform to fly to and is registered after gold, which makes it the newest target
    // but not a visible one. The flight must fall back to gold, yet this holder was told to wait
    // too and needs its Complete call.
    struct Hidden final : IAssetUIHolder {
        RectTransform* GetFlyTargetTransform() const override { return nullptr; }
        void OnAssetFlyingPrepare() override { isWaiting = true; }
        void OnAssetFlyingHittedTarget() override {}
        void OnAssetFlyingComplete() override { isWaiting = false; }
        bool isWaiting = false;
    } hidden;
    const auto newest =
        project.Resolve<RewardVfxCollectServices>().RegisterAssetFlyingTarget("Currency", "gold", hidden);
    Win(7);
    EXPECT_TRUE(hidden.isWaiting);
    Press("btnClaim");
    Frames(120);
    EXPECT_EQ(gold.hits, 1);
    EXPECT_FALSE(hidden.isWaiting) << "or it would never count again";
}

TEST_F(RewardServiceTest, ATapBesideThePopupLetsTheCounterGoOn) {
    Win(7);
    // Closes the popup without its button. Nothing flies and the callback stays silent, but the
    // counter is released and the gold, paid when it was won, is kept.
    screens->GoBack();
    Frames(40);
    EXPECT_FALSE(gold.isWaiting);
    EXPECT_EQ(gold.hits, 0);
    EXPECT_EQ(taken, 0);
    EXPECT_EQ(Owned("gold"), 112);
}

TEST_F(RewardServiceTest, TwoAtOnceWaitForEachOther) {
    auto& rewards = project.Resolve<IRewardService>();
    // Hides the fixture's counter of the same name; the letters show the order in which the
    // callbacks came.
    std::string taken;
    for (const char* who : {"a", "b"}) {
        AssetList won{std::make_shared<Asset>("gold", 1.f, "Currency")};
        rewards
            .ClaimAndShowPopup(
                TransactionResult("test", won), [&taken, who] { taken += who; }, true)
            .Forget();
    }
    // Checked before a single frame has run: both claims pay 1 gold at once, and just their popups
    // have to queue.
    EXPECT_EQ(Owned("gold"), 102) << "both are his at once";
    Frames(40);
    Press("btnClaim");
    Frames(200);
    // After 200 frames the second popup has had time to open, but its callback must wait for its
    // own press.
    EXPECT_EQ(taken, "a");
    Press("btnClaim");
    Frames(200);
    EXPECT_EQ(taken, "ab");
    EXPECT_EQ(gold.hits, 2);
    EXPECT_FALSE(gold.isWaiting);
}

// Rewards that wait for a screen take their turn with those that are shown at once.
TEST_F(RewardServiceTest, AQueuedRewardReplacesNoOther) {
    RegisterScreens<HomePresenter>();
    Open<HomePresenter>();
    Frames(5);
    const std::string home = screens->CurrentActiveScreen.Get()->ScreenId();
    auto& rewards = project.Resolve<IRewardService>();
    std::string taken;
    auto win = [&](char who, const std::string& location) {
        AssetList won{std::make_shared<Asset>("gold", 1.f, "Currency")};
        rewards
            .ShowClaimedRewardPopup(
                won, [&taken, who] { taken += who; }, false, location)
            .Forget();
    };
    // b and c are tied to the home screen that is open now and are asked for before the other two,
    // so both kinds compete for the same popup.
    win('b', home);
    win('c', home);
    win('d', "");
    win('a', "");
    // Four presses for four rewards, with time in between for the next popup to open. If one
    // replaced another, its letter would be missing.
    for (int i = 0; i < 4; ++i) {
        Frames(60);
        Press("btnClaim");
    }
    Frames(60);
    // The order among the four is left open; sorting checks that each letter came exactly once.
    std::ranges::sort(taken);
    EXPECT_EQ(taken, "abcd");
    EXPECT_FALSE(IsShown("ClaimRewardPopupView"));
}

} // namespace Game
