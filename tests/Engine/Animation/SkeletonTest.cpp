/*
 * Checks skeleton figures from their text form to the parts that are drawn. ParseSkeleton turns
 * text into SkeletonData, SkeletonAnimation plays its animations on numbered tracks, and
 * SkeletonPose reads those tracks to place the parts. The fixture gathers completed animations and
 * events in one log, so their order can be tested as well. Other tests look at the data alone: how
 * shapes are joined into parts, which fills they paint, and what a faulty text reports.
 */
#include "Engine/Animation/SkeletonPose.h"
#include "Engine/Base/Error.h"
#include "Engine/Base/Log.h"
#include <gtest/gtest.h>

namespace Engine {
namespace {

// The unit halves all lengths: the arm, written at height 2, sits at 1. Attack turns it by 90
// degrees in half a second and hits in the middle, at 0.25. The shapes marked "in rich" show only
// with that skin, where the second hand takes the place of the first.
constexpr std::string_view stick = R"(
unit 0.5
color red #FF0000
bone root - 0 0
bone arm root 0 2
shape body root red box -1 0 2 2
shape hand arm red flat box -0.5 0 1 2
shape glove arm #00FF00 flat in rich box 0 0 1 1
shape hand arm #0000FF flat in rich box -0.5 0 1 4
animation Idle 1 wait
  arm turn 0:0
animation Attack 0.5 swing
  arm turn linear 0:0 0.5:90
  event 0.25 hit
animation Walk 2
  root move linear 0:0,0 2:4,0
  event 0 step
  event 1 step
)";

struct SkeletonTest : testing::Test {
    std::shared_ptr<const SkeletonData> data = std::make_shared<SkeletonData>(ParseSkeleton(stick, "stick"));
    SkeletonAnimation animation;
    Subscriptions listening;
    std::string log;

    // Names of animations begin with a capital and events do not, so both can share one log and
    // still be told apart.
    void SetUp() override {
        animation.SetData(data);
        listening += animation.Completed.Subscribe([this](TrackEntry& entry) { log += entry.Name + " "; });
        listening += animation.Happened.Subscribe([this](TrackEntry&, const std::string& name) { log += name + " "; });
    }
    // Frames of 0.125 are exact in binary, so an event at 0.25 falls precisely on the second
    // frame.
    void Run(float seconds) {
        for (int i = 0, frames = static_cast<int>(std::lround(seconds / 0.125f)); i < frames; ++i)
            animation.Update(0.125f);
    }
};

TEST_F(SkeletonTest, KnowsAnimationsByNameAndByWord) {
    struct {
        const char* asked;
        // In turn: the exact name, another case, a word listed behind the animation ("swing"
        // within "2_SwingHard"), and nothing that fits.
        const char* found;
    } cases[] = {{"Walk", "Walk"}, {"attack", "Attack"}, {"2_SwingHard", "Attack"}, {"Dance", ""}};
    for (auto c : cases) {
        auto* found = data->Find(c.asked);
        EXPECT_EQ(found ? found->Name : "", c.found) << c.asked;
    }
    EXPECT_EQ(data->Duration("Walk"), 2);
    EXPECT_EQ(data->Duration("Dance"), 0);
}

TEST_F(SkeletonTest, CompletesOnceOrAtTheEndOfEachLoop) {
    auto attack = animation.Set(0, "Attack", false);
    int own = 0;
    // An entry has its own signal beside the one of the whole animation. Two seconds are four
    // times the length of Attack, yet without a loop it completes once.
    listening += attack->Completed.Subscribe([&] { ++own; });
    Run(2);
    EXPECT_EQ(log, "hit Attack ");
    EXPECT_EQ(own, 1);
    EXPECT_EQ(animation.Current(0), attack) << "it holds its last pose";

    log.clear();
    animation.Set(0, "Walk", true)->TimeScale = 2;
    // At double speed, 2.25 seconds are 4.5 seconds of Walk: two whole loops of 2, each with steps
    // at 0 and 1, and then the first step of the third.
    Run(2.25f);
    EXPECT_EQ(log, "step step Walk step step Walk step ");

    log.clear();
    animation.Set(0, "Attack", true);
    // 1.3 seconds hold two loops of 0.5 and 0.3 of a third, which is past its hit at 0.25.
    animation.Update(1.3f);
    EXPECT_EQ(log, "hit Attack hit Attack hit ") << "one long frame misses nothing";
}

TEST_F(SkeletonTest, WarnsAsLongAsTheAbilitySays) {
    // Only the stretch before the hit changes its speed: a warning of 1 second slows it to a
    // quarter, one of 0.125 doubles it. In the second case the first Run has no frames at all. The
    // 0.25 seconds after the hit stay as drawn.
    for (float seconds : {1.f, 0.125f}) { // drawn with 0.25
        log.clear();
        animation.Set(0, "Attack", false)->WarnFor(seconds);
        Run(seconds - 0.125f);
        EXPECT_EQ(log, "");
        Run(0.125f);
        EXPECT_EQ(log, "hit ");
        Run(0.25f);
        EXPECT_EQ(log, "hit Attack ") << "the rest has its own pace";
    }
}

TEST_F(SkeletonTest, QueuePlaysOneAfterTheOther) {
    animation.Set(0, "Attack", false);
    // A delay of 0 means after the end of the one before, so Walk begins at 0.5.
    auto walk = animation.Queue(0, "Walk", false, 0);
    // Idle is due 1.5 seconds after Walk began, although Walk lasts 2. Walk is cut off after its
    // steps at 0 and 1 and never tells of completion.
    auto idle = animation.Queue(0, "Idle", true, 1.5f);
    Run(0.5f);
    EXPECT_EQ(animation.Current(0), walk);
    EXPECT_EQ(log, "hit Attack ");
    Run(1.5f);
    EXPECT_EQ(animation.Current(0), idle) << "a delay counts from the start of the one before";
    EXPECT_EQ(log, "hit Attack step step ") << "what is cut off does not complete";
    animation.Clear(0);
    Run(3);
    EXPECT_EQ(animation.Current(0), nullptr);
    EXPECT_EQ(log, "hit Attack step step ");
}

TEST_F(SkeletonTest, ListenersMayPlayTheNextOne) {
    auto attack = animation.Set(0, "Attack", false);
    // Attack has just ended when this is queued, and the delay counts from its start, so Walk is
    // due at 0.5, that very moment. At 0.75 it must have played 0.25.
    auto again = attack->Completed.Subscribe([&] { animation.Queue(0, "Walk", true, 0.5f); });
    Run(0.75f);
    EXPECT_EQ(animation.Current(0)->Name, "Walk");
    EXPECT_NEAR(animation.Current(0)->TrackTime, 0.25f, 1e-5f) << "no time is lost in between";
}

TEST_F(SkeletonTest, WhoeverWaitsForAnEndHearsOfItOnce) {
    std::string ended;
    auto listen = [&](std::shared_ptr<TrackEntry> entry) {
        listening += entry->Ended.Subscribe([&](TrackEntry& it) { ended += it.Name + " "; });
    };
    listen(animation.Set(0, "Attack", false));
    Run(1);
    EXPECT_EQ(ended, "Attack ") << "complete";
    // The first Attack has already told of its end, so replacing it here must not tell of it
    // again.
    listen(animation.Set(0, "Attack", false));
    listen(animation.Queue(0, "Idle", true));
    Run(0.125f);
    // Set drops the running Attack and the queued Idle with it. Both report an end, so nobody
    // waits forever for an entry that never gets its turn.
    listen(animation.Set(0, "Walk", true));
    EXPECT_EQ(ended, "Attack Attack Idle ") << "replaced, and never begun";
    ended.clear();
    Run(5);
    EXPECT_EQ(ended, "") << "a loop goes on";
    animation.Queue(0, "Idle", true);
    Run(2);
    EXPECT_EQ(ended, "Walk ") << "until the next one's turn comes";
    auto attack = animation.Set(1, "Attack", false);
    listen(attack);
    // This runs while ClearAll is emptying the tracks. The Idle it starts must not be swept away
    // with the rest.
    listening += attack->Ended.Subscribe([&] { animation.Set(1, "Idle", true); });
    animation.ClearAll();
    EXPECT_EQ(ended, "Walk Attack ");
    EXPECT_EQ(animation.Current(1)->Name, "Idle") << "what a listener plays stays";
}

TEST_F(SkeletonTest, MissingAnimationLetsItsWaiterGoOn) {
    Log::Capture capture;
    // Asked to loop, the unknown animation still completes only once, and the log names it.
    animation.Set(0, "Dance", true);
    Run(1);
    EXPECT_EQ(log, "Dance ");
    EXPECT_TRUE(capture.Contains("Dance"));
}

TEST_F(SkeletonTest, PoseFollowsTracksSkinTintAndSide) {
    SkeletonPose pose;
    animation.Set(0, "Attack", false);
    // Brings the pose up to date before reading it; changes to the tracks or to the pose's fields
    // show only after Update.
    auto parts = [&] {
        pose.Update(animation);
        return pose.Parts();
    };
    auto tip = [&] { return parts().back().Place.Point({0.5f, 2}); }; // a corner of the hand
    ASSERT_EQ(parts().size(), 3u) << "the line round the body, the body, and the hand";
    // The corner (0.5, 2) is halved to (0.25, 1) and raised by the arm's height of 1.
    EXPECT_EQ(tip(), Vector2(0.25f, 2));
    animation.Update(0.5f);
    // A quarter turn to the left makes (-1, 0.25) of (0.25, 1); with the arm's height that is (-1,
    // 1.25).
    EXPECT_LT(Distance(tip(), Vector2(-1, 1.25f)), 1e-4f) << "a quarter turn to the left";

    // A negative scale mirrors the figure, so the corner goes from -1 to 1.
    pose.Scale.x = -1;
    pose.Tint = {0.5f, 1, 1, 0.5f};
    pose.Skin = "rich";
    ASSERT_EQ(parts().size(), 3u);
    EXPECT_GT(tip().x, 0.9f) << "to the other side";
    EXPECT_EQ(pose.Parts().back().Part->Pieces.size(), 2u) << "the skin brings a glove and its own hand";
    EXPECT_EQ(pose.Parts().back().Color, pose.Tint);

    // The flash is laid over the figure and thus comes last, while the outline comes first.
    pose.Flash = {1, 1, 1, 0.5f};
    EXPECT_EQ(parts().back().Look, EPartLook::Flash);
    pose.OutlineWidth = 0.1f;
    EXPECT_EQ(parts().front().Look, EPartLook::Outline) << "behind everything";
}

TEST(Figure, IsMadeOfAsFewPicturesAsItsMovementsAllow) {
    constexpr std::string_view start = R"(
rim 0
color red #FF0000
bone root - 0 0
bone head root 0 10 90
bone hat head 0 5
shape body root red box 0 0 9 9
shape face head red to red- box 0 0 4 4
)",
                               end = R"(
shape brim hat red flat box 0 0 4 1
shape heel root #000000 flat box 0 0 9 1
animation Nod 1
)";
    // Shapes share a part as long as nothing can move or show them separately and the order of
    // drawing allows it. Heel hangs on the root like body, but is drawn after the head, so it
    // can't join body once the head turns.
    struct {
        const char *shape, *channel;
        size_t parts;
    } cases[] = {{"", "root turn 0:0", 1},
                 {"", "head turn 0:0", 3},                                      // body, head with hat, heel
                 {"", "hat turn 0:0", 3},                                       // body with head, hat, heel
                 {"", "brim show 0:1", 3},                                      // it comes and goes alone
                 {"shape star head #FFF hidden box 0 0 1 1", "", 3},            // and so does this
                 {"shape eye head #FFF glow box 0 0 1 1", "head turn 0:0", 5}}; // an additional part above the light
    for (auto c : cases) {
        // The two pieces of text have line breaks at their inner ends, so the additional shape
        // gets its own line. The channel comes last and belongs to Nod.
        auto figure = ParseSkeleton(std::string(start) + c.shape + std::string(end) + c.channel, "test");
        EXPECT_EQ(figure.Parts({}).size(), c.parts) << c.shape << c.channel;
        EXPECT_FLOAT_EQ(figure.Body.Bottom(), 0.14f) << "however it is cut into parts";
    }
}

TEST(Figure, TakesOverBonesAndMovementsOfAnother) {
    // Stands in for loading by name; a null pointer means that there is no such figure, which the
    // parser turns into an Error.
    auto others = [](std::string_view name) {
        return name == "stick" ? std::make_shared<SkeletonData>(ParseSkeleton(stick, "stick")) : nullptr;
    };
    // What has the same name is replaced, here arm and Walk; the root and Attack are taken over.
    // Once the new figure has shapes of its own, none of the old ones remain.
    auto giant =
        ParseSkeleton("like stick\nbone arm root 0 9\nshape body arm #00F box 0 0 1 1\nanimation Walk 3\n", "", others);
    EXPECT_EQ(giant.Bones.size(), 2u);
    EXPECT_EQ(giant.Bones[1].SetUp.Position.y, 9);
    EXPECT_EQ(giant.Duration("Walk"), 3);
    EXPECT_EQ(giant.Duration("Attack"), 0.5f);
    EXPECT_EQ(giant.Shapes.size(), 1u) << "its body is its own";
    EXPECT_THROW(ParseSkeleton("like nobody", "", others), Error);
}

TEST(Figure, HasALineRoundAllOfItAndOneThatIsAskedFor) {
    auto figure = ParseSkeleton("rim 1\nedge #FFC94A\nbone root - 0 0\nshape coat root #F00 box 0 0 9 9\n"
                                "shape eye root #000 flat box 1 1 2 2",
                                "test");
    const FigurePart& part = figure.Parts({}).front();
    auto line = part.Paint(EPartLook::Line);
    ASSERT_EQ(line.size(), 1u) << "flat shapes have none";
    EXPECT_EQ(line[0].High, ParseColor("#FFC94A"));
    // The rim reaches 1 beyond the coat's edge at 0, so the line has to begin further left than
    // -1.
    EXPECT_LT(line[0].Points[0].x, -1) << "it lies outside the dark rim";
    EXPECT_EQ(part.Paint(EPartLook::Body).size(), 3u) << "coat with rim, eye";
    EXPECT_EQ(part.Paint(EPartLook::Flash).back().High, Color::White());
}

TEST(Figure, SoftLightFadesOutwards) {
    auto figure = ParseSkeleton("bone root - 0 0\nshape halo root #FF0 soft glow ellipse 0 0 10", "test");
    const FigurePart& part = figure.Parts({}).front();
    EXPECT_FALSE(part.Has(EPartLook::Line));
    float clear = 1, innermost = 10;
    // The light is painted as layers from the outside inwards. Each lets through 1 minus its
    // opacity, and the product is what still shines through in the middle: three layers of 0.5
    // would leave 0.125. The ellipse lies round the origin, so the length of a point is its
    // distance from the middle.
    for (const FigurePart::Fill& layer : part.Paint(EPartLook::Body)) {
        clear *= 1 - layer.High.a;
        EXPECT_LE(Length(layer.Points[0]), innermost + 0.01f);
        innermost = Length(layer.Points[0]);
    }
    EXPECT_LT(clear, 0.02f) << "as opaque in the middle as it says";
    EXPECT_LT(innermost, 1);
}

TEST(Figure, LeavesBehindWhatItWasMadeOf) {
    // Larger areas come first: the coat with 25 square units leads before the scarf with 4,
    // although it is written later. The flat eye is the largest shape by far and still does not
    // lead.
    auto colors = ParseSkeleton("bone root - 0 0\nshape eye root #000 flat box 0 0 99 99\n"
                                "shape scarf root #00F box 0 0 2 2\nshape coat root #F00 box 0 0 5 5",
                                "test")
                      .MainColors({});
    ASSERT_EQ(colors.size(), 4u);
    EXPECT_EQ(colors[0], Color(1, 0, 0));
    EXPECT_EQ(colors[3], Color(0, 0, 1));
}

TEST_F(SkeletonTest, MixesWithWhatWasShown) {
    SkeletonPose pose;
    animation.Set(0, "Attack", false);
    animation.Update(0.5f);
    // The mix starts from the pose that was last shown, so Attack's end has to be shown before
    // Idle is set.
    pose.Update(animation);
    animation.Set(0, "Idle", true)->MixDuration = 1;
    auto hand = [&] {
        pose.Update(animation);
        // The part's own x axis, seen from outside, gives the angle of the hand.
        Vector2 way = pose.Parts().back().Place.X;
        return std::atan2(way.y, way.x) * RadToDeg;
    };
    EXPECT_NEAR(hand(), 90, 0.1f);
    // Half of the mix of 1 second has passed, so the hand is halfway between 90 and 0 degrees.
    animation.Update(0.5f);
    EXPECT_NEAR(hand(), 45, 0.1f);
    animation.Update(0.5f);
    EXPECT_NEAR(hand(), 0, 0.1f);

    animation.Set(0, "Attack", false)->TrackTime = 0.5f;
    animation.Update(0.1f);
    pose.Update(animation);
    animation.ClearAll();
    // Clearing the tracks is followed by forgetting the shown pose. Idle then has nothing to mix
    // from and stands at 0 degrees at once, despite its mix of 1 second.
    animation.ResetPose();
    animation.Set(0, "Idle", true)->MixDuration = 1;
    EXPECT_NEAR(hand(), 0, 0.1f) << "a unit from the pool does not get up from its last death";
}

TEST_F(SkeletonTest, NewDataEndsWhatPlayed) {
    auto old = animation.Set(0, "Walk", true);
    bool rebuilt = false;
    listening += animation.Rebuilt.Subscribe([&] { rebuilt = true; });
    animation.SetData(std::make_shared<SkeletonData>(ParseSkeleton("bone root - 0 0\nanimation Rise 1", "other")));
    // Gives up the fixture's own hold on the old data, so the question below has to be answered
    // through the entry.
    data.reset();
    EXPECT_TRUE(rebuilt);
    EXPECT_EQ(animation.Current(0), nullptr);
    EXPECT_EQ(old->Duration(), 2) << "who kept the entry may still ask it";
}

TEST(SkeletonText, SaysWhatIsWrongAndWhere) {
    struct {
        const char* text;
        const char* error;
    } cases[] = {
        {"", "needs a bone"},
        {"bone root - 0", "line 1: something is missing"},
        {"bone root - 0 0\nshape a leg red box 0 0 1 1", "line 2: there is no bone \"leg\""},
        {"bone root - 0 0\n\nshape a root nocolour box 0 0 1 1", "line 3: there is no colour"},
        {"bone root - 0 0\nshape a root #FFF polygon 0,0 1,x 1,1", "\"x\" is no number"},
        {"bone root - 0 0\nshape a root #FFF polygon 0,0 1,1", "three points"},
        {"bone root - 0 0\nanimation A 1\n root turn 0:0 0:1", "order of time"},
        {"wheel 3", "\"wheel\" is not known"},
    };
    for (auto c : cases) {
        try {
            ParseSkeleton(c.text, "file");
            ADD_FAILURE() << c.text;
        } catch (const Error& error) {
            // Looks for a part of the message only, as the text around it may differ. A text that
            // raises no error is reported above.
            EXPECT_NE(std::string(error.what()).find(c.error), std::string::npos) << error.what();
        }
    }
}

} // namespace
} // namespace Engine
