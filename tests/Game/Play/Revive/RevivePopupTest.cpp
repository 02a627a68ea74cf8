// Revive popup: price, countdown, and taps during a payment.

#include "Game/Play/Revive/Revive.h"

#include "Engine/Base/Log.h"
#include "Foundation/ToolsCollection/CoreServices.h"
#include "Game/Screens/InventoryScreens/InventoryScreen.h"
#include "Support/GameScreens.h"

namespace Game {
namespace {

// A rewarded video that runs until the test ends it.
struct LongFilm final : IRewardedAds {
    bool IsAdsInitialized() const override { return true; }
    bool IsRewardedAdReady(const std::string&) const override { return true; }
    // The film only keeps both callbacks and calls neither, so a payment by video stays open until
    // a test calls Completed or Failed itself. That gives the tests any length of time between the
    // tap and its outcome.
    void ShowRewardedAd(const std::string&, std::function<void()> completed, std::function<void()> failed) override {
        Completed = std::move(completed);
        Failed = std::move(failed);
    }
    std::function<void()> Completed, Failed;
};

// The fake video is bound before the screens are installed and started. Each test begins with 15
// gems, which pay for one revive at 10 but not for two.
struct RevivePopupTest : GameScreensTest {
    RevivePopupTest() {
        project.Bind<IRewardedAds>().To<LongFilm>();
        InstallInventoryScreens(project);
        InstallShop(project);
        InstallRevive(project);
        Start();
        Own("gem", 15);
    }
    void Fall() {
        // Answers of an earlier fall are dropped, so a test that falls several times checks each
        // popup by itself.
        answers.clear();
        Open<RevivePopupPresenter>(
            RevivePopupModel{.ReviveAction = [this](bool isRevived) { answers.push_back(isRevived); }});
    }
    void Seconds(int count) {
        // Ten frames of 0.1 make one second, so Seconds(3) runs 30 frames.
        for (int i = 0; i < 10 * count; ++i) Frame(0.1f);
    }
    std::vector<bool> answers;
};

TEST_F(RevivePopupTest, ShowsTheHeroWhoFell) {
    User().AddCharacter("Oni");
    for (const char* hero : {"Oni", "Arthur"}) {
        User().SelectCharacter(hero);
        Fall();
        EXPECT_EQ(Find<SkeletonView>("RevivePopupView/hero").Address, hero);
        Press("quickSurrender");
        Frames(60);
    }
}

TEST_F(RevivePopupTest, OnceADayForNothingThenForGems) {
    // These are the gems left after each revive: the first is free and leaves 15, the second costs
    // 10 and leaves 5. The third attempt below then fails, because 5 is less than 10.
    for (int gems : {15, 5}) {
        Fall();
        Press("revive");
        Press("quickSurrender"); // ignored: already revived
        Frames(60);
        EXPECT_EQ(answers, std::vector{true});
        EXPECT_EQ(Owned("gem"), gems);
    }
    Fall();
    Press("revive"); // too few gems: the countdown restarts
    Frames(150);
    EXPECT_TRUE(answers.empty());
    Seconds(11);
    EXPECT_EQ(answers, std::vector{false});
    EXPECT_EQ(Owned("gem"), 5);
}

TEST_F(RevivePopupTest, NobodyGivesUpWhileHePays) {
    project.Resolve<MiscParam>().RevivePackageId = "reroll_ads";
    auto& film = static_cast<LongFilm&>(project.Resolve<IRewardedAds>());
    Fall();
    Press("revive");
    Press("revive"); // refused while the video runs
    Press("quickSurrender");
    // Ten seconds are twice the countdown of five, so an answer would have arrived if the
    // countdown went on during the video.
    Seconds(10);
    EXPECT_TRUE(answers.empty());
    {
        Log::Capture log;
        film.Failed();
        Frame();
        EXPECT_EQ(log.Count(Log::Level::Error), 0u); // closing a video early is no error
    }
    // Three seconds are less than a fresh countdown of five, so silence here shows that it began
    // anew and did not resume near its end.
    Seconds(3);
    EXPECT_TRUE(answers.empty()); // the countdown restarts
    Press("revive");
    Seconds(10);
    film.Completed();
    Seconds(1);
    EXPECT_EQ(answers, std::vector{true});
}

TEST_F(RevivePopupTest, CountsDownFromFive) {
    Fall();
    std::string shown;
    // The limit of 100 steps, or ten seconds, ends the loop even if no answer comes.
    for (int tenths = 0; answers.empty() && tenths < 100; ++tenths) {
        const std::string now = TextOf("countDown");
        // A text stays for several frames and is added only when it differs from the last one, so
        // each number appears once in the result.
        if (!shown.ends_with(now + "|")) shown += now + "|";
        Frame(0.1f);
    }
    EXPECT_EQ(shown, "Back to safety in 5 …|Back to safety in 4 …|Back to safety in 3 …|Back to safety in 2 "
                     "…|Back to safety in 1 …|");
    EXPECT_EQ(answers, std::vector{false});
}

TEST_F(RevivePopupTest, WhoTapsBesideItStillGivesAnAnswer) {
    Fall();
    Seconds(2);
    screens->GoBack();
    Frames(60);
    EXPECT_FALSE(screens->CurrentActiveScreen.Get());
    EXPECT_TRUE(answers.empty());
    // Going back closes the popup without an answer. The refusal follows later, so whoever waits
    // for ReviveAction is not left hanging.
    Seconds(10);
    EXPECT_EQ(answers, std::vector{false});

    project.Resolve<MiscParam>().RevivePackageId = "reroll_ads";
    Fall();
    Press("revive");
    // With a payment open, going back must not lead to a refusal: the video still decides, and its
    // completion revives the hero.
    screens->GoBack();
    Seconds(10);
    EXPECT_TRUE(answers.empty());
    static_cast<LongFilm&>(project.Resolve<IRewardedAds>()).Completed();
    Seconds(1);
    EXPECT_EQ(answers, std::vector{true});
}

// The game may be reloaded at any time, such as when the progress of another device arrives.
TEST_F(RevivePopupTest, TheGameReloadsWhileHePaysOrThePopupCloses) {
    auto& film = static_cast<LongFilm&>(project.Resolve<IRewardedAds>());
    // The order matters: "revive" starts no video, so Completed is still empty in the first round.
    // Once "reroll_ads" has filled it, it stays filled.
    for (const char* package : {"revive", "reroll_ads"}) {
        project.Resolve<MiscParam>().RevivePackageId = package;
        Fall();
        Press("revive");
        Frames(3);
        EXPECT_TRUE(answers.empty());
        project.Resolve<SignalBus>().Fire<StartLoadingNewSceneSignal>();
        if (film.Completed) film.Completed();
        Frames(60);
        // Without a video the answer still arrives once after the reload. A video that completes
        // after the reload gives none.
        EXPECT_EQ(answers.size(), film.Completed ? 0u : 1u) << package;
    }
}

} // namespace
} // namespace Game
