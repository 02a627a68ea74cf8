// Deferred actions run in order when their screen is in front, and never get stuck.

#include "Kit/UIModule/DeferredActions.h"
#include "Kit/UIModule/Scenes.h"

namespace Kit {

namespace {

// Queues actions against real screens and checks when each one runs. Plain actions write their id
// into a shared string and complete at once, so that string shows the order. Popups and tweens go
// through the same queue and hold back whatever depends on their ids. Opening TownView is what
// releases the actions that name it as their location.
struct TownView final : BaseView {
    REFLECT_DERIVED(TownView, BaseView)
};
struct RewardView final : BaseView {
    Ref<Text> txtTitle;
    REFLECT_DERIVED(RewardView, BaseView, txtTitle)
};
// Shared by all presenters, because the screens create them and a test cannot reach one before its
// BindData runs. The fixture resets it for each test.
bool fails = false;
struct TownPresenter final : BaseScreenPresenter<TownView> {
    Task<> BindData() override { return {}; }
};
struct RewardPresenter final : BasePopupPresenter<RewardView, std::string> {
    Task<> BindData(const std::string&) override {
        if (fails) throw Error("There is no reward");
        return {};
    }
};
struct RatingPresenter final : BasePopupPresenter<RewardView> {
    Task<> BindData() override { return {}; }
};

struct DeferredActionsTest : ScenesTest {
    DeferredActionsTest() : later(project.Resolve<GameQueueActionContext>()) { fails = false; }

    // Without a location or dependencies the action runs as soon as it is appended. Complete must
    // be called, as dependent actions wait for it and not for the start.
    void Note(std::string id, std::string location = {}, std::vector<std::string> after = {}) {
        auto action = std::make_shared<BaseQueueAction>(id, location, [this](const QueueAction& self) {
            done += self->actionId + " ";
            self->Complete();
        });
        later.Append(action->SetDependActions(std::move(after)));
    }
    // Empties the string as well, so each check sees only what ran since the one before.
    std::string Done() { return std::exchange(done, ""); }

    GameQueueActionContext& later;
    const std::string town = "First/TownView";
    std::string done;
};

} // namespace

TEST_F(DeferredActionsTest, WaitForTheirScreenAndTheirTurn) {
    Note("anywhere");
    EXPECT_EQ(Done(), "anywhere ");
    // Appended before the action it depends on; the dependency decides, not the order of
    // appending.
    Note("second", town, {"first"});
    Note("first", town);
    Note("last", town);
    // An id that is already waiting is not queued twice, so "last" is noted once.
    Note("last", town); // the same once more
    EXPECT_EQ(Done(), "");
    Finish(screens->OpenScreen<TownPresenter>());
    Frames(3);
    EXPECT_EQ(Done(), "first second last ");
}

TEST_F(DeferredActionsTest, PopupsComeOneAfterTheOther) {
    Finish(screens->OpenScreen<TownPresenter>());
    later.AddScreenToQueueAction<RatingPresenter>("", town);
    // ShowScreen_ and the presenter's type form the id under which the popup waits in the queue.
    Note("arrow", town, {"ShowScreen_RatingPresenter"});
    // The delay keeps this popup closed ten frames after the first one has gone, while "arrow" has
    // already run.
    later.AddScreenToQueueAction<RewardPresenter>("Sword", "", town)->SetDelay(0.5f);
    Frames(5);
    auto rating = screens->GetScreen<RatingPresenter>();
    EXPECT_TRUE(rating->IsOpened());
    EXPECT_EQ(Done(), "");
    // A popup's action ends when the popup closes, not when it opens, and only then may "arrow"
    // run.
    Finish(rating->CloseViewAsync());
    Frames(10);
    EXPECT_EQ(Done(), "arrow ");
    EXPECT_FALSE(screens->GetScreen<RewardPresenter>()->IsOpened());
    Frames(30);
    EXPECT_TRUE(screens->GetScreen<RewardPresenter>()->IsOpened());
}

TEST_F(DeferredActionsTest, NobodyWaitsForWhatFailsOrIsTakenBack) {
    Finish(screens->OpenScreen<TownPresenter>());
    // BindData now throws. The error is logged and the action still counts as done, so its
    // dependents go on.
    fails = true;
    Log::Capture log;
    later.AddScreenToQueueAction<RewardPresenter>("Sword", "reward", town);
    Note("after reward", town, {"reward"});
    Frames(10);
    EXPECT_EQ(Done(), "after reward ");
    EXPECT_TRUE(log.Contains("There is no reward"));

    // Never calls Complete, so only taking it back can free what waits for it.
    auto slow = std::make_shared<BaseQueueAction>("slow", town, [](auto&) {})->SetDelay(1000);
    later.Append(slow);
    Note("after slow", town, {"slow"});
    Frames(10);
    EXPECT_EQ(Done(), "");
    // Dependents run within Remove itself: no frame passes before the next check.
    EXPECT_TRUE(later.Remove(slow));
    EXPECT_EQ(Done(), "after slow ");
}

TEST_F(DeferredActionsTest, TweensStartWhenItIsTheirTurn) {
    float shown = 0;
    auto tween = Tween::Float(0, 1, 0.1f, [&](float value) { shown = value; });
    later.AddTweenToQueueAction(tween, "tween", town);
    Note("after tween", town, {"tween"});
    // Twenty frames are enough for the tween, as the second half shows, so the 0 proves that the
    // queue holds it back.
    Frames(20);
    EXPECT_EQ(shown, 0);
    Finish(screens->OpenScreen<TownPresenter>());
    Frames(20);
    EXPECT_EQ(shown, 1);
    EXPECT_EQ(Done(), "after tween ");
}

} // namespace Kit
