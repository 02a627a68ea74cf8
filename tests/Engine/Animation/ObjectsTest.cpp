/*
 * Checks how animation acts on scene objects: tweens that move them, skeleton figures, timelines
 * and animators driven by triggers. Every test starts with one fresh object, adds components to it
 * and lets time pass through Run or Scene::Update, then compares the object's state or the words
 * that subscribers wrote into a log. Tweens and the scene are global, so the fixture empties both
 * after each test.
 */
#include "Engine/Animation/Animation.h"
#include "Engine/Base/Log.h"
#include "Engine/Scene/Assets.h"
#include "Engine/Scene/Scene.h"
#include <gtest/gtest.h>

namespace Engine {
namespace {

struct Panel : Component {
    float Alpha = 1;
    REFLECT(Panel, Alpha)
};

// The scene owns the object, so the fixture holds only a reference. The subscriptions are declared
// after the log and are therefore released before it.
struct AnimationOfObjects : testing::Test {
    Object& object = Object::Create("Thing");
    std::string log;
    Subscriptions listening;

    static void SetUpTestSuite() { RegisterAnimation(); }
    void TearDown() override {
        Tweens::KillAll();
        Scene::Active().DestroyObjects();
        Scene::EndFrame();
    }
    // Advances in frames of an eighth of a second, which a float holds exactly, so sums of frames
    // can be compared with EXPECT_EQ. Times are rounded to whole frames: 0.5 gives 4. Tweens move
    // first, then the scene updates, and the frame ends last.
    static void Run(float seconds) {
        for (int i = 0, frames = static_cast<int>(std::lround(seconds / 0.125f)); i < frames; ++i) {
            Tweens::Update(0.125f, 0.125f);
            Scene::Update(0.125f);
            Scene::LateUpdate();
            Scene::EndFrame();
        }
    }
};

TEST_F(AnimationOfObjects, TweensMoveTurnAndFadeThem) {
    object.Add<Panel>();
    object.SetLocalEuler({0, 0, 350});
    Tween::LocalMove(object, {4, 0, 0}, 1).SetEase(Ease::Linear);
    Tween::Fade(object, 0, 1).SetEase(Ease::Linear);
    // From 350 to 10 degrees the shorter way is 20 degrees up through 360, so half the time lands
    // on 0. The longer way would stand at 180.
    Tween::Rotate(object, {0, 0, 10}, 1).SetEase(Ease::Linear);
    Run(0.5f);
    EXPECT_FLOAT_EQ(object.LocalPosition().x, 2);
    EXPECT_FLOAT_EQ(object.Get<Panel>()->Alpha, 0.5f);
    // The angle may be read as 0, 360 or a hair below; the remainder brings all of these close to
    // 0.
    EXPECT_NEAR(std::remainder(object.LocalEuler().z, 360), 0, 0.01f) << "the shorter way";
    // None of the three was given a target here, yet all are found by the object they change.
    EXPECT_EQ(Tweens::Kill(&object), 3);

    object.SetLocalEuler({});
    // By the shorter way, 720 degrees would be no turn at all. A full turn keeps both rounds, so
    // an eighth of the second makes 90 degrees.
    Tween::Rotate(object, {0, 0, 720}, 1, ETurn::Full).SetEase(Ease::Linear);
    Run(0.125f);
    EXPECT_NEAR(object.LocalEuler().z, 90, 0.01f);
    object.Destroy();
    Run(0.25f);
    EXPECT_EQ(Tweens::Count(), 0) << "they end with their object";
}

TEST_F(AnimationOfObjects, TweenOfAFileIsPlayedAgain) {
    // The object is off while the fields are filled in, so that switching it on starts the tween
    // with all of them.
    object.SetActive(false);
    auto& tween = object.Add<TweenAnimation>();
    tween.Kind = ETweenKind::Scale;
    tween.To = {0, 0, 0};
    // The scale begins at To, which is 0, and grows to the object's own scale of 1. The second
    // round shows that the 0 of the first start was not taken for the object's own scale.
    tween.IsFrom = true;
    tween.Duration = 0.5f;
    for (int time = 0; time < 2; ++time) {
        object.SetActive(true);
        EXPECT_EQ(object.LocalScale().x, 0);
        Run(0.5f);
        EXPECT_EQ(object.LocalScale().x, 1);
        object.SetActive(false);
    }
}

TEST_F(AnimationOfObjects, FigureIdlesUntilItIsToldOtherwise) {
    auto& view = object.Add<SkeletonView>();
    EXPECT_EQ(view.Animation().Current(0)->Name, "Idle");
    EXPECT_FALSE(view.Parts().empty());
    listening += view.Animation().Completed.Subscribe([&](TrackEntry& entry) { log += entry.Name + " "; });
    // Attack does not loop. It completes once within the second and then stays on the track; no
    // Idle follows by itself, not even after the object was off and on.
    view.Animation().Set(0, "Attack", false);
    Run(1);
    EXPECT_EQ(log, "Attack ");
    object.SetActive(false);
    Run(1);
    object.SetActive(true);
    EXPECT_EQ(view.Animation().Current(0)->Name, "Attack") << "who drives the figure decides what comes next";
    view.SetData(Assets::Load<SkeletonData>("Wolf_3").Wait());
    EXPECT_EQ(view.Data().FirstSkin, "wolf");
    EXPECT_GT(view.Data().Body.width, 0);
}

// Copies the placements, so that a pose can be compared after the view has moved on.
static std::vector<Placement> PoseOf(SkeletonView& view) {
    std::vector<Placement> pose;
    for (const PosedPart& part : view.Parts()) pose.push_back(part.Place);
    return pose;
}

// Pooled figures serve one unit after the other.
TEST_F(AnimationOfObjects, AFigureUsedAgainDoesNotRiseFromItsDeath) {
    auto idles = [&](SkeletonView& view) {
        // No time passes between Set and reading the pose, so a mix of half a second would still
        // show the old pose in full. That makes any rest of Dead visible.
        view.Animation().Set(0, "Idle", true)->MixDuration = 0.5f;
        return PoseOf(view);
    };
    auto& view = object.Add<SkeletonView>();
    view.Animation().Set(0, "Dead", false);
    Run(2);
    auto dead = PoseOf(view);
    object.SetActive(false);
    object.SetActive(true);
    auto again = idles(view), fresh = idles(Object::Create("Thing").Add<SkeletonView>());
    // Without this check the next one would also hold if Dead and Idle looked alike.
    EXPECT_TRUE(dead != fresh);
    EXPECT_TRUE(again == fresh);
}

TEST_F(AnimationOfObjects, TheStartAnimationPlaysEachTimeTheObjectIsEnabled) {
    auto& view = object.Add<SkeletonView>();
    view.StartAnimation = "Dead", view.StartLoops = false;
    // Lets two seconds pass first, so an entry that merely went on would show a track time above
    // 0.
    auto enableAgain = [&] {
        Run(2);
        object.SetActive(false);
        object.SetActive(true);
        return view.Animation().Current(0);
    };
    // The view was already enabled when StartAnimation was set, so the first round is what brings
    // Dead onto the track. The second one then has to start it anew.
    enableAgain();
    auto again = enableAgain();
    EXPECT_EQ(again->Name, "Dead");
    EXPECT_EQ(again->TrackTime, 0);
    auto other = view.Animation().Set(0, "Idle", true);
    EXPECT_EQ(enableAgain(), other) << "one that was set in the meantime goes on";
}

TEST_F(AnimationOfObjects, ABlowShowsAndLeavesNothingBehind) {
    auto& view = object.Add<SkeletonView>();
    auto flashes = [&] {
        return std::ranges::any_of(view.Parts(), [](const PosedPart& part) { return part.Look == EPartLook::Flash; });
    };
    auto rest = view.Parts().back().Place;
    view.Strike(Blow::Critical({1, 0, 0}));
    // Run's frames would be too coarse here. After 0.05 seconds the figure is pushed 0.3 along the
    // blow; after 0.35 in all, flash and shift are gone.
    Scene::Update(0.05f);
    EXPECT_TRUE(flashes());
    EXPECT_NEAR(view.Shift().x, 0.3f, 0.01f);
    EXPECT_NE(view.Parts().back().Place, rest) << "it is pressed flat";
    EXPECT_EQ(object.Position(), Vector3()) << "the unit stays where it is";
    Scene::Update(0.3f);
    EXPECT_FALSE(flashes());
    EXPECT_EQ(view.Shift(), Vector3());
}

TEST_F(AnimationOfObjects, TimelineShowsClipsAndTellsItsEnd) {
    Object& panel = Object::Create("panel", &object);
    panel.Add<Panel>();
    auto& player = object.Add<TimelinePlayer>();
    // The clips are written in the wrong order on purpose; the track sorts them by start. Fade and
    // move name the child object "panel", and the whole lasts 2 seconds.
    player.SetData(std::make_shared<Timeline>(Timeline::Parse(R"(
track MarkerTrack
clip 1 1 second
clip 0 1 first
marker 0 begin
marker 1.5 thunder
fade panel 0:0 1:1
move panel 1:0 2:8,0
)",
                                                              "story")));
    listening += player.Stopped.Subscribe([&] { log += "stopped "; });
    listening += player.Passed.Subscribe([&](const Timeline::Marker& marker) { log += marker.Name + " "; });
    auto* track = player.Data()->FindTrack("MarkerTrack");
    ASSERT_TRUE(track);
    EXPECT_EQ(track->Clips[0].Name, "first");
    EXPECT_EQ(player.Data()->FindTrack("Other"), nullptr);

    player.Play();
    // Applies the current time without waiting for a frame, so the fade already shows its first
    // value.
    player.Evaluate();
    EXPECT_EQ(panel.Get<Panel>()->Alpha, 0);
    Run(0.5f);
    EXPECT_EQ(panel.Get<Panel>()->Alpha, 0.5f);
    // Jumps from 0.5 to 1, where the fade is complete. The second that follows passes the marker
    // at 1.5 and reaches the end at 2.
    player.SetTime(track->Clips[1].Start);
    player.Evaluate();
    EXPECT_EQ(panel.Get<Panel>()->Alpha, 1);
    Run(1);
    EXPECT_EQ(panel.LocalPosition().x, 8);
    EXPECT_EQ(log, "begin thunder stopped ");
    EXPECT_FALSE(player.IsPlaying());

    // Played again, it passes the marker at 0 once more. Switching the object off after 0.25
    // seconds counts as an end, though the timeline has not run out.
    player.Play();
    Run(0.25f);
    object.SetActive(false);
    EXPECT_EQ(log, "begin thunder stopped begin stopped ") << "whoever waits hears of every end";

    // A name without a file still gives a usable timeline with a length of 1, not a null pointer.
    auto missing = Assets::Load<Timeline>("NoSuchStory");
    EXPECT_EQ(missing->Length, 1);
}

TEST_F(AnimationOfObjects, AnimatorFollowsItsTriggers) {
    object.Add<Panel>();
    auto& animator = object.Add<Animator>();
    listening += animator.Left.Subscribe([&](const std::string& state) { log += state + " "; });
    // Intro gets its length of 0.5 from its last fade key and then goes on to Idle. Outro can be
    // reached from Idle only. The dot stands for the animator's own object.
    animator.SetData(std::make_shared<AnimatorStates>(AnimatorStates::Parse(R"(
mix 0.25
state Idle loop length 1
state Intro next Idle
fade . 0:0 0.5:1
state Outro
fade . 0:1 1:0
on Intro Intro
on Outro Outro from Idle
)",
                                                                            "popup")));
    EXPECT_TRUE(animator.IsIn("Idle"));
    animator.SetTrigger("Intro");
    EXPECT_TRUE(animator.IsIn("Intro"));
    EXPECT_TRUE(animator.IsInTransition());
    animator.SetTrigger("Outro"); // not available in this state
    EXPECT_TRUE(animator.IsIn("Intro"));
    // A quarter second ends the mix and is half of Intro.
    Run(0.25f);
    EXPECT_FALSE(animator.IsInTransition());
    EXPECT_FLOAT_EQ(animator.NormalizedTime(), 0.5f);
    // Intro ends here and Idle begins, which accepts the waiting Outro at once. Idle is therefore
    // left a second time, as the log shows at the end.
    Run(0.25f);
    EXPECT_TRUE(animator.IsIn("Outro")) << "the waiting trigger is taken as soon as a state knows it";
    // Outro lasts 1 second and names no next state, so it stays and holds its last value.
    Run(1.25f);
    EXPECT_GE(animator.NormalizedTime(), 1);
    EXPECT_EQ(object.Get<Panel>()->Alpha, 0);
    object.SetActive(false);
    EXPECT_EQ(log, "Idle Intro Idle Outro ") << "switching the object off leaves the last state, too";
}

TEST_F(AnimationOfObjects, AnimatorWithoutAFileKnowsEveryTrigger) {
    auto& figure = object.Add<SkeletonView>();
    auto& animator = object.Add<Animator>();
    // With no states loaded, the trigger's name serves as the state and as the name of the
    // animation that the figure plays.
    animator.SetTrigger("Dead");
    EXPECT_TRUE(animator.IsIn("Dead"));
    EXPECT_EQ(figure.Animation().Current(0)->Name, "Dead");
    // Run rounds to the nearest frame and may drop up to half of one; the additional frame makes
    // sure the end is reached.
    Run(figure.Data().Duration("Dead") + 0.125f);
    EXPECT_GE(animator.NormalizedTime(), 1);
    EXPECT_TRUE(figure.Animation().Current(0)->IsComplete());
}

} // namespace
} // namespace Engine
