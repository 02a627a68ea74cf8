// Screen transitions: when callers continue, and that the input is always unlocked again.

#include "Kit/UIModule/Scenes.h"

#include "Kit/UIModule/UIScreenTransition.h"

namespace Kit {

namespace {

// A transition that plays until the test ends it.
struct HeldAnimation final : TransitionAnimationUnit {
    CompletionSource<> End;
    int Played = 0;

    Task<> PlayAnimation(std::string) override {
        ++Played;
        // Each play gets a fresh source, as one that was completed by an earlier play would end
        // this one at once.
        End = {};
        return End.AsTask();
    }
    REFLECT(HeldAnimation)
};

struct TransitionTest : ScenesTest {
    struct Panel {
        Ref<UIScreenTransition> Transition;
        Ref<HeldAnimation> Unit;
    };
    Panel MakePanel() {
        Object& object = Object::Create("Panel", screens->CurrentRootScreen);
        auto& unit = object.Add<HeldAnimation>();
        return {object.Add<UIScreenTransition>(), unit};
    }
    static bool IsListening() { return EventSystem::Current().IsListening(); }
};

TEST_F(TransitionTest, TheInputComesBackHoweverAnAnimationEnds) {
    struct {
        const char* what;
        std::function<void(Panel&)> end;
    } cases[] = {
        {"its end", [](Panel& panel) { panel.Unit->End.Set(); }},
        {"a failure", [](Panel& panel) { panel.Unit->End.Fail("It broke"); }},
        {"the view is switched off", [](Panel& panel) { panel.Transition->Owner().SetActive(false); }},
        {"all views are switched off", [](Panel& panel) { panel.Transition->Owner().Parent()->SetActive(false); }},
        {"the view is destroyed", [](Panel& panel) { panel.Transition->Owner().DestroyNow(); }},
    };
    // Each round ends the first animation in its own way while a second one runs beside it. The
    // input may come back only when both have let go of it, so a plain on/off flag would not do.
    for (auto& c : cases) {
        SCOPED_TRACE(c.what);
        Log::Capture capture;
        Panel first = MakePanel(), second = MakePanel();
        Task<> one = first.Transition->PlayIntroAnim(), other = second.Transition->PlayOutroAnim();
        // The dropped call returns a finished task, so its caller isn't left waiting, and the unit
        // is not started a second time.
        EXPECT_TRUE(first.Transition->PlayIntroAnim().IsDone()); // dropped, as it plays already
        EXPECT_EQ(first.Unit->Played, 1);
        c.end(first);
        EXPECT_TRUE(one.IsDone());
        // One case switches off the root that all panels share. Without this the panels of the
        // next round would be made under an inactive parent.
        second.Transition->Owner().Parent()->SetActive(true);
        // Switching off all views has ended the second animation too. In the other cases it must
        // still hold the lock.
        if (!other.IsDone()) {
            EXPECT_FALSE(IsListening()); // the other one still plays
            second.Unit->End.Set();
        }
        EXPECT_TRUE(other.IsDone());
        EXPECT_TRUE(IsListening());
    }
}

TEST_F(TransitionTest, AViewMayGoAtOnceAndLeaveTheInputLocked) {
    Panel panel = MakePanel();
    panel.Transition->waitTransition = false;
    // The caller goes on at once, but the lock belongs to the animation and stays until that ends.
    EXPECT_TRUE(panel.Transition->PlayOutroAnim().IsDone());
    EXPECT_FALSE(IsListening());
    panel.Unit->End.Set();
    EXPECT_TRUE(IsListening());
    // The animation before is over, so the intro really plays here and just takes no lock.
    panel.Transition->lockInput = false;
    panel.Transition->PlayIntroAnim().Forget();
    EXPECT_TRUE(IsListening());
}

// Seconds until an animation of these two tweens is over.
TEST_F(TransitionTest, TweensPlayTogetherOrOneAfterTheOther) {
    // Tween a takes 0.1 + 0.2 = 0.3 s with its delay, and b takes 0.3 s. Together they need 0.3 s.
    // A sequenceDelay of 0.2 puts that off to 0.5 s, and one after the other they need 0.3 + 0.3 =
    // 0.6 s.
    struct {
        const char* data;
        float expected;
    } cases[] = {{"[]", 0.3f},
                 {R"([{"animationType":"Intro","sequenceDelay":0.2}])", 0.5f},
                 {R"([{"animationType":"Intro","playInSequence":true}])", 0.6f}};
    for (auto c : cases) {
        auto view = Template::Parse(
            Format("View  UIScreenTransition  TweenTransition tweenAnimations={0}\n"
                   "    a  CanvasGroup  TweenAnimation Id=Intro Kind=Fade To=0 IsFrom=true Duration=0.2 Delay=0.1\n"
                   "    b  CanvasGroup  TweenAnimation Id=Intro Kind=Fade To=0 IsFrom=true Duration=0.3\n"
                   "        + TweenAnimation Id=Outro Kind=Fade To=0.2 Duration=0.1\n",
                   c.data),
            "View");
        Object& object = view->Instantiate(screens->CurrentRootScreen);
        auto* transition = object.Get<UIScreenTransition>();
        auto* b = object.Find("b")->Get<CanvasGroup>();
        // The second round shows that an intro returns to the alpha the view was made with: b has
        // to reach 1 again, not the 0.2 where the outro left it.
        for (int round = 0; round < 2; ++round) {
            float time = 0;
            // The limit of 2 s turns an intro that never ends into a failed check instead of an
            // endless loop.
            for (Task<> playing = transition->PlayIntroAnim(); !playing.IsDone() && time < 2; time += 0.01f)
                Frame(0.01f);
            // The leeway is two steps of 0.01 s and a little for float sums.
            EXPECT_NEAR(time, c.expected, 0.021f) << c.data;
            EXPECT_EQ(b->Alpha, 1);
            Finish(transition->PlayOutroAnim());
            EXPECT_FLOAT_EQ(b->Alpha, 0.2f); // the next intro begins with this
        }
        object.DestroyNow();
    }
}

} // namespace

namespace {
struct PlainHintPopupView final : BaseView {
    Ref<Text> txtTitle;
    REFLECT_DERIVED(PlainHintPopupView, BaseView, txtTitle)
};
struct PlainHintPresenter final : BasePopupPresenter<PlainHintPopupView> {
    Task<> BindData() override { return {}; }
};
} // namespace

TEST_F(TransitionTest, PopupsWithoutAFileComeAndGo) {
    auto opening = screens->OpenScreen<PlainHintPresenter>();
    // No frame has run yet, so opening neither waits for the intro nor keeps the input locked.
    ASSERT_TRUE(opening.IsDone());
    EXPECT_TRUE(IsListening());
    Object* frame = opening.Result()->View->Owner().Find("~frame");
    ASSERT_TRUE(frame);
    EXPECT_LT(frame->LocalScale().x, 1);
    // Twenty frames of 0.02 s are 0.4 s, enough for the frame to grow to full size.
    Frames(20);
    EXPECT_EQ(frame->LocalScale().x, 1);
    opening.Result()->CloseView();
    // After 0.06 s the fade is caught halfway, which a view that vanishes at once would fail.
    Frames(3);
    EXPECT_GT(opening.Result()->View->viewRoot->Alpha, 0.1f);
    EXPECT_LT(opening.Result()->View->viewRoot->Alpha, 0.9f);
    Frames(10);
    EXPECT_FALSE(frame->IsActive());
    // The second opening uses the first one's view again, which is why the old result is checked
    // below. Its alpha was faded out and has to come back to 1.
    Finish(screens->OpenScreen<PlainHintPresenter>());
    Frames(20);
    EXPECT_EQ(opening.Result()->View->viewRoot->Alpha, 1);
}

} // namespace Kit
