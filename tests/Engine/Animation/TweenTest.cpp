/*
 * Checks tweens without any scene: easing curves, loops, delays, sequences, callbacks, killing and
 * waiting. A tween joins a global list when it is created and moves only when Tweens::Update is
 * called with a scaled and an unscaled time step. The tests advance it by hand and compare the
 * value it sets and the words its callbacks leave in a log. Because the list is shared, the
 * fixture kills whatever a test leaves running.
 */
#include "Engine/Animation/Tween.h"
#include "Engine/Async/Task.h"
#include <gtest/gtest.h>

namespace Engine {
namespace {

struct TweenTest : testing::Test {
    void TearDown() override { Tweens::KillAll(); }
    // Rounds the number of frames, because 0.6 / 0.1 is slightly below 6 in binary and cutting it
    // off would lose a frame.
    static void Run(double seconds, double step = 0.1) {
        for (int i = 0, frames = static_cast<int>(std::lround(seconds / step)); i < frames; ++i) {
            Tweens::Update(static_cast<float>(step), static_cast<float>(step));
        }
    }
    // The tweens here start elsewhere, so -1 shows that nothing has been set yet.
    float value = -1;
    std::string log;
    std::function<void(float)> Set = [this](float v) { value = v; };
    // The word is copied into the callback, which is called long after this method has returned.
    std::function<void()> Say(std::string word) {
        return [this, word] { log += word + " "; };
    }
};

TEST(Ease, EveryOneStartsAndEndsInPlace) {
    // Goes through the names known to reflection, so an ease added there is tested without a
    // change here.
    for (const EnumName& name : TypeOf<Ease>().EnumNames) {
        auto ease = static_cast<Ease>(name.Value);
        EXPECT_NEAR(Evaluate(ease, 0), 0, 1e-5) << name.Name;
        EXPECT_NEAR(Evaluate(ease, 1), 1, 1e-5) << name.Name;
    }
    // The number itself is stored in data, so the order of the enum must not change.
    EXPECT_EQ(static_cast<int>(Ease::OutQuad), 6) << "tables name it so";
    EXPECT_FLOAT_EQ(Evaluate(Ease::OutQuad, 0.5f), 0.75f);
    EXPECT_NEAR(Evaluate(Ease::OutBounce, 1 / 2.75f), 1, 1e-5) << "the first time on the ground";
    EXPECT_NEAR(Evaluate(Ease::OutBounce, 1.5f / 2.75f), 0.75f, 1e-5) << "and up again";
    // The one is the other turned round: going in at a quarter mirrors going out at three
    // quarters.
    EXPECT_NEAR(Evaluate(Ease::InBounce, 0.25f) + Evaluate(Ease::OutBounce, 0.75f), 1, 1e-5);
    EXPECT_FLOAT_EQ(Evaluate(Ease::InOutCubic, 0.25f), 0.0625f);
    EXPECT_GT(Evaluate(Ease::OutBack, 0.7f), 1.05f);
    EXPECT_NEAR(Evaluate(Ease::OutFlash, 1, 2), 0, 1e-5) << "two runs: there and back";
}

TEST(Curve, IsFlatAtItsKeys) {
    Curve hump{{{0, 0}, {0.5f, 1}, {1, 0}}};
    struct {
        // Before the first key and after the last one the curve keeps their values. Halfway
        // between two keys it has half the change.
        float time, value;
    } cases[] = {{-1, 0}, {0, 0}, {0.25f, 0.5f}, {0.5f, 1}, {0.75f, 0.5f}, {2, 0}};
    for (auto c : cases) EXPECT_FLOAT_EQ(hump.Evaluate(c.time), c.value) << c.time;
    // A straight line would already have reached 0.1 here; a flat start stays well below.
    EXPECT_LT(hump.Evaluate(0.05f), 0.05f);
    EXPECT_EQ(Curve().Evaluate(0.5f), 0);
}

TEST_F(TweenTest, GoesFromStartToEndAndTellsOfIt) {
    Tween tween = Tween::Float(10, 20, 1, Set).SetEase(Ease::Linear).SetDelay(0.5f);
    tween.OnPlay(Say("play")).OnStep(Say("step")).OnComplete(Say("complete")).OnKill(Say("kill"));
    Run(0.4);
    EXPECT_EQ(value, -1) << "nothing is touched during the delay";
    EXPECT_TRUE(tween.IsPlaying());
    // One second has passed in all, half of it delay, so the tween is halfway from 10 to 20.
    Run(0.6);
    EXPECT_NEAR(value, 15, 1e-3);
    Run(0.6);
    EXPECT_EQ(value, 20);
    EXPECT_EQ(log, "play step complete kill ");
    EXPECT_FALSE(tween.IsActive());
    // The tween ended and was removed, so neither call may bring it back or call anything again.
    tween.Restart();
    tween.Kill(true);
    EXPECT_EQ(log, "play step complete kill ") << "an old handle reaches nothing";
}

TEST_F(TweenTest, LoopsRestartTurnBackOrGoOn) {
    struct {
        ELoop kind;
        // The first number is expected after 1.5 of the 2 rounds. Yoyo is halfway back there,
        // while Incremental adds the 1 of its finished round.
        float atQuarter, end;
    } cases[] = {{ELoop::Restart, 0.5f, 1}, {ELoop::Yoyo, 0.5f, 0}, {ELoop::Incremental, 1.5f, 2}};
    for (auto c : cases) {
        log.clear();
        Tween::Float(0, 1, 1, Set).SetEase(Ease::Linear).SetLoops(2, c.kind).OnStep(Say("step")).OnComplete(Say("end"));
        // A single step crosses the end of the first round, which must still be told as a step.
        Tweens::Update(1.5f, 0);
        EXPECT_FLOAT_EQ(value, c.atQuarter);
        Tweens::Update(1, 0);
        EXPECT_FLOAT_EQ(value, c.end);
        EXPECT_EQ(log, "step step end ");
    }
    Tween endless = Tween::Float(0, 360, 1, Set).SetEase(Ease::Linear).SetLoops(-1, ELoop::Incremental);
    // 100 rounds of 360 each add up to 36000. An endless tween has no end to jump to, so killing
    // it with completion leaves the value alone.
    Run(100, 0.25);
    EXPECT_FLOAT_EQ(value, 36000);
    endless.Kill(true);
    EXPECT_FLOAT_EQ(value, 36000);
    EXPECT_FALSE(endless.IsActive());
}

TEST_F(TweenTest, ReadsItsStartWhenItBeginsAndCanComeFromTheEnd) {
    value = 4;
    auto get = [this] { return value; };
    Tween::To<float>(get, 8, 1, Set).SetEase(Ease::Linear).SetDelay(1);
    // Changed during the delay: the tween reads 6 as its start, not 4, and is at 7 halfway to 8.
    value = 6;
    Run(1.5, 0.5);
    EXPECT_FLOAT_EQ(value, 7);
    Tweens::KillAll();
    // Runs from 0 to the value found at this moment, which is 7.
    Tween::To<float>(get, 0, 1, Set).SetEase(Ease::Linear).From();
    EXPECT_EQ(value, 0) << "a 'from' shows at once";
    Run(1);
    EXPECT_EQ(value, 7);
}

TEST_F(TweenTest, ChangesEveryKindOfValue) {
    int count = 0;
    Vector3 place;
    Quaternion turn;
    // Halfway is 2.5, which is rounded to 3. Cutting off the fraction would show 5 for the very
    // last moment only.
    Tween::Int(0, 5, 1, [&](int v) { count = v; }).SetEase(Ease::Linear);
    // The pieces are 3 and 1 long, together 4. Half the time covers 2 of that, still on the first
    // piece.
    Tween::Path({{0, 0, 0}, {3, 0, 0}, {3, 0, 1}}, 1, [&](Vector3 v) { place = v; }).SetEase(Ease::Linear);
    // The two turns are 20 degrees apart across 0. No ease is set, so the test allows any point
    // between them, while the long way would be near 180.
    Tween::Value(Quaternion::Euler(0, 350, 0), Quaternion::Euler(0, 10, 0), 1, [&](Quaternion v) { turn = v; });
    Run(0.5);
    EXPECT_EQ(count, 3) << "rounded, so that each number shows equally long";
    EXPECT_NEAR(place.x, 2, 1e-4) << "an even speed over all pieces";
    EXPECT_LT(Angle(turn, Quaternion()), 10) << "the shorter way, past 0";
    Run(0.5);
    EXPECT_EQ(count, 5);
    EXPECT_EQ(place, Vector3(3, 0, 1));
}

TEST_F(TweenTest, PunchAndShakeComeToRest) {
    Vector3 punch, shake;
    float furthest = 0, wildest = 0;
    Tween::Punch({1, 1, 0}, 0.5f, [&](Vector3 v) { punch = v, furthest = std::max(furthest, v.x); });
    Tween::Shake({2, 0, 0}, 1, [&](Vector3 v) { shake = v, wildest = std::max(wildest, std::abs(v.x)); });
    // Short steps, so that the highest swings are not skipped between two frames. The punch is
    // over after half of the time and has to stay at rest.
    Run(1, 0.02);
    EXPECT_GT(furthest, 0.5f);
    EXPECT_GT(wildest, 0.5f);
    EXPECT_LE(wildest, 2);
    EXPECT_LT(Length(punch), 1e-4f);
    EXPECT_LT(Length(shake), 1e-4f);
}

TEST_F(TweenTest, ScaledTimeStopsOnlyTheScaledOnes) {
    float other = 0;
    Tween::Float(0, 1, 1, Set);
    Tween::Float(0, 1, 1, [&](float v) { other = v; }).SetUnscaled();
    // The scaled step is 0, as in a paused game, while a second of real time goes by.
    Tweens::Update(0, 1);
    EXPECT_EQ(value, 0);
    EXPECT_EQ(other, 1);
}

TEST_F(TweenTest, SequencePlaysItsPartsInOrder) {
    float a = 0, b = 0;
    // Plan: a runs from 0 to 1, b beside it until 0.5, a pause lasts until 1.5, then comes the
    // call, and the last tween ends at 2.5. The inserted callback lies at 0.2, whatever was
    // appended before it.
    Sequence sequence =
        Sequence::Create()
            .Append(Tween::Float(0, 1, 1, [&](float v) { a = v; }).SetEase(Ease::Linear).OnComplete(Say("a")))
            .Join(Tween::Float(0, 1, 0.5f, [&](float v) { b = v; }).SetEase(Ease::Linear).OnComplete(Say("b")))
            .AppendInterval(0.5f)
            .AppendCallback(Say("call"))
            .Append(Tween::Float(1, 5, 1, [&](float v) { a = v; }).SetEase(Ease::Linear))
            .InsertCallback(0.2f, Say("early"));
    sequence.OnComplete(Say("end"));
    EXPECT_FLOAT_EQ(sequence.Duration(), 2.5f);
    // Tweens handed to a sequence are moved by it and no longer count on their own.
    EXPECT_EQ(Tweens::Count(), 1);
    Run(0.5, 0.25);
    EXPECT_FLOAT_EQ(a, 0.5f);
    EXPECT_FLOAT_EQ(b, 1);
    EXPECT_EQ(log, "early b ");
    // At 2.0 the last tween is halfway from 1 to 5.
    Run(1.5, 0.25);
    EXPECT_FLOAT_EQ(a, 3);
    Run(0.5, 0.25);
    EXPECT_EQ(log, "early b a call end ");
    Run(1);
    EXPECT_EQ(Tweens::Count(), 0);
}

TEST_F(TweenTest, SequenceLoopsMissNothingInALongFrame) {
    int calls = 0;
    float low = 9;
    Sequence sequence = Sequence::Create().Append(Tween::Float(0, 1, 0.1f, Set)).AppendCallback([&] { ++calls; });
    sequence.Append(Tween::Float(1, 0, 0.1f, [&](float v) { value = v, low = std::min(low, v); })).SetLoops(5);
    // One round takes 0.2 seconds, so all five lie within this one step. Each has to make its call
    // and still set its values.
    Tweens::Update(10, 10);
    EXPECT_EQ(calls, 5);
    EXPECT_EQ(low, 0);

    // Yoyo: the way back passes the same values.
    log.clear();
    Sequence::Create()
        .Append(Tween::Float(0, 1, 1, Set).SetEase(Ease::Linear))
        .InsertCallback(0.5f, Say("half"))
        .SetLoops(2, ELoop::Yoyo);
    // At 1.25 the sequence has turned and come back to 0.75. The callback at 0.5 has been passed
    // once; it is passed again at 1.5.
    Run(1.25, 0.25);
    EXPECT_FLOAT_EQ(value, 0.75f);
    Run(0.75, 0.25);
    EXPECT_FLOAT_EQ(value, 0);
    EXPECT_EQ(log, "half half ");
}

// A hit flash is built once and restarted for each further hit.
TEST_F(TweenTest, KeptOneIsRestarted) {
    Sequence flash = Sequence::Create().Append(Tween::Float(0, 1, 0.5f, Set)).Append(Tween::Float(1, 0, 0.5f, Set));
    // Two rounds of 1 second each. Being kept, the sequence stops at its end but stays active, so
    // that Restart still reaches it.
    flash.SetLoops(2).SetKeep().OnComplete(Say("end"));
    Run(2.1);
    EXPECT_EQ(value, 0);
    EXPECT_TRUE(flash.IsActive());
    EXPECT_FALSE(flash.IsPlaying());
    flash.Restart();
    EXPECT_TRUE(flash.IsPlaying());
    Run(0.5, 0.25);
    EXPECT_EQ(value, 1);
    // Interrupts the second run in the middle. That run never tells of its end, so the log holds
    // two ends for three starts.
    flash.Restart();
    EXPECT_EQ(value, 0) << "back at the start at once";
    Run(2.1);
    EXPECT_EQ(log, "end end ");
    flash.Kill();
    EXPECT_FALSE(flash.IsActive());
}

TEST_F(TweenTest, IsKilledWithOrWithoutItsEnd) {
    int unit = 0, other = 0;
    Tween::Float(0, 1, 1, Set).SetTarget(&unit).OnComplete(Say("complete")).OnKill(Say("kill"));
    Tween::Timer(1, Say("other")).SetTarget(&other);
    Run(0.5);
    float before = value;
    // Killed without completion, the value stays where it was and only the kill is told.
    EXPECT_EQ(Tweens::Kill(&unit), 1);
    EXPECT_EQ(value, before);
    EXPECT_EQ(log, "kill ");
    Sequence::Create()
        .AppendInterval(3)
        .AppendCallback(Say("call"))
        .Append(Tween::Float(0, 9, 1, Set))
        .SetTarget(&unit)
        .OnComplete(Say("complete"));
    // Completion jumps over the pause, makes the call on the way and sets the last value of 9
    // before it tells of the end.
    EXPECT_EQ(Tweens::Kill(&unit, true), 1);
    EXPECT_EQ(value, 9);
    EXPECT_EQ(log, "kill call complete ");
    // The timer of the other target was not touched and fires after 1 second in all.
    Run(0.6);
    EXPECT_EQ(log, "kill call complete other ");
}

TEST_F(TweenTest, EndsWithItsOwner) {
    auto object = std::make_shared<int>();
    std::weak_ptr<int> owner = object;
    Tween::Float(0, 1, 1, Set)
        .SetAlive([owner] { return !owner.expired(); })
        .OnComplete(Say("never"))
        .OnKill(Say("never"));
    Run(0.3);
    float before = value;
    object.reset();
    // Once the owner is gone, the tween is dropped in silence: no value, no completion and not
    // even the kill is told.
    Run(1);
    EXPECT_EQ(value, before);
    EXPECT_EQ(log, "");
    EXPECT_EQ(Tweens::Count(), 0);
}

TEST_F(TweenTest, CanBeAwaited) {
    CancelSource lifetime;
    // The lambda captures nothing. Tween and token are copied into the coroutine and stay valid
    // while it waits; the log is a reference and has to outlive it.
    auto wait = [](Tween tween, CancelToken token, std::string& log) -> Task<> {
        try {
            co_await tween.Wait(token);
            log += "on ";
        } catch (const Cancelled&) { log += "cancelled "; }
    };
    Tween tween = Tween::Timer(0.5f);
    wait(tween, {}, log).Forget();
    EXPECT_EQ(log, "");
    Run(0.6);
    EXPECT_EQ(log, "on ");
    wait(tween, {}, log).Forget();
    EXPECT_EQ(log, "on on ") << "an ended one lets go on in place";

    log.clear();
    Tween other = Tween::Timer(5);
    wait(other, lifetime.Token(), log).Forget();
    // Two wait for the same tween. Cancelling the token wakes only the one that holds it; killing
    // the tween lets the other go on as if it had ended.
    wait(other, {}, log).Forget();
    lifetime.Cancel();
    EXPECT_EQ(log, "cancelled ");
    other.Kill();
    EXPECT_EQ(log, "cancelled on ");

    // The first continuation destroys the second one's object.
    log.clear();
    auto second = std::make_unique<CancelSource>();
    Tween shared = Tween::Timer(5);
    // Has a name because the coroutine reads its captures after the wait, so the lambda must still
    // exist then.
    auto first = [&]() -> Task<> {
        co_await shared;
        second.reset();
    };
    first().Forget();
    wait(shared, second->Token(), log).Forget();
    // Wakes the first one, which destroys the source of the second's token. The second must then
    // end as cancelled, although the tween was killed.
    shared.Kill();
    EXPECT_EQ(log, "cancelled ");

    // A coroutine doesn't continue with a destroyed object.
    log.clear();
    // The owner counts as gone from the beginning, so the next update ends the wait with Cancelled
    // instead of going on.
    wait(Tween::Timer(5).SetAlive([] { return false; }), {}, log).Forget();
    Run(0.1);
    EXPECT_EQ(log, "cancelled ");
}

TEST_F(TweenTest, CallbacksMayDoAnything) {
    Tween self;
    // Kills itself from within its own setter, while the list is being updated.
    self = Tween::Float(0, 1, 1, [&](float) { self.Kill(); });
    // Each of the 50 adds another timer during the update. The new ones end one step later, so 0.2
    // seconds leave 50 times "x ", which is 100 characters.
    for (int i = 0; i < 50; ++i) Tween::Timer(0.1f, [this] { Tween::Timer(0.1f, Say("x")); });
    // Empties the whole list from within an update, along with the timer of 5 seconds that is far
    // from done.
    Tween::Timer(0.3f, [] { Tweens::KillAll(); });
    Tween::Timer(5);
    Run(0.2);
    EXPECT_EQ(log.size(), 100u);
    Run(0.2);
    EXPECT_EQ(Tweens::Count(), 0);
}

} // namespace
} // namespace Engine
