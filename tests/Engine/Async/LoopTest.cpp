/*
 * Drives a loop by hand, with steps of game and real time, and checks when and in which order it
 * resumes tasks, timers and posted work. A test makes its own Loop first, because waits and timers
 * find it through Loop::Current() instead of being given one. Tasks run at once up to their first
 * wait; after that they go on inside Update() or EndFrame(). They append to a string, whose
 * content shows the order.
 */
#include "Engine/Async/Timers.h"

#include "Engine/Base/Log.h"

#include <gtest/gtest.h>
#include <thread>

namespace Engine {
namespace {

// Takes a function that makes the wait, so the wait is created inside the running task. `name` and
// `wait` are copied into the coroutine; `log` is a reference and must outlive it.
template<class Wait> Task<> Note(std::string name, std::string& log, Wait wait) {
    co_await wait();
    log += name;
}

// Due tasks resume in the order in which they began to wait, whatever they wait for.
TEST(Loop, ResumesInOrderOfWaiting) {
    Loop loop;
    std::string log;
    bool open = false;
    // The elements of a braced list are evaluated from left to right, so the tasks begin to wait
    // in the order A to G.
    auto tasks = {
        Note("A", log, [] { return Frames(2); }),
        Note("B", log, [] { return Delay(0.2f); }),
        Note("C", log, [&] { return Until([&] { return open; }); }),
        Note("D", log, [] { return DelayReal(0.4f); }),
        Note("E", log, [] { return NextFrame(); }),
        Note("F", log, [] { return Delay(0); }),
        Note("G", log, [] { return Delay(0.1f); }),
    };
    EXPECT_EQ(log, "");
    // The arguments are game time and real time. After this frame E, F and G are due; A lacks a
    // frame, B 0.1 s of game time, D 0.2 s of real time, and C its condition.
    loop.Update(0.1f, 0.2f);
    EXPECT_EQ(log, "EFG");
    open = true;
    loop.Update(0.1f, 0.2f);
    EXPECT_EQ(log, "EFGABCD");
    for (auto& task : tasks) EXPECT_TRUE(task.IsDone());
}

// Ten frames of 0.1 s make one second, despite rounding errors.
TEST(Loop, CountsSecondsWithoutLosingAFrame) {
    Loop loop;
    std::string log;
    Note("x", log, [] { return Delay(1); }).Forget();
    // Nine frames are 0.9 s and must not be enough. The tenth has to suffice, even if the sum of
    // rounded steps isn't exactly 1.
    for (int i = 0; i < 9; ++i) loop.Update(0.1f);
    EXPECT_EQ(log, "");
    loop.Update(0.1f);
    EXPECT_EQ(log, "x");
}

// LastPoint comes after EndOfFrame: a popup opens after the backdrop was captured.
TEST(Loop, EndsTheFrameInTwoSteps) {
    Loop loop;
    std::string log;
    auto popup = [&]() -> Task<> {
        co_await LastPoint();
        log += "popup ";
        co_await EndOfFrame();
        log += "next end ";
    };
    auto backdrop = [&]() -> Task<> {
        co_await EndOfFrame();
        log += "backdrop ";
        co_await LastPoint();
        log += "after ";
    };
    auto first = popup(), second = backdrop();
    loop.Update(0.1f);
    EXPECT_EQ(log, "");
    // First those at EndOfFrame() resume: "backdrop", which then joins the queue for LastPoint()
    // behind the popup. The second step resumes both in that order. The popup's new wait for
    // EndOfFrame() comes too late for this frame and ends in the next one.
    loop.EndFrame();
    EXPECT_EQ(log, "backdrop popup after ");
    loop.Update(0.1f);
    loop.EndFrame();
    EXPECT_EQ(log, "backdrop popup after next end ");
}

TEST(Loop, FailingConditionsFailTheirTask) {
    Loop loop;
    bool broken = false;
    auto wait = [&]() -> Task<> {
        co_await Until([&]() -> bool {
            if (broken) throw Error("no such view");
            return false;
        });
    };
    auto task = wait();
    loop.Update(0.1f);
    broken = true;
    // The exception of the condition must not leave Update(); it ends up in the waiting task and
    // comes out of Result().
    loop.Update(0.1f);
    ASSERT_TRUE(task.IsDone());
    EXPECT_THROW(task.Result(), Error);
}

// Destroying a loop cancels all waiting tasks, also those that begin another wait while unwinding.
TEST(Loop, CancelsEverybodyWhenItGoes) {
    std::string log;
    auto stubborn = [&]() -> Task<> {
        try {
            co_await NextFrame();
        } catch (const Cancelled&) { log += "cancelled "; }
        // Begins a new wait although the loop is going away. This one must be cancelled as well,
        // or the task would hang for good.
        co_await Delay(1);
        log += "never";
    };
    auto awaits = [&](Task<> inner) -> Task<> {
        co_await inner;
        log += "never";
    };
    // Declared outside of the block, so the tasks outlive the loop and can be asked for their
    // results.
    Task<> inner, outer, end;
    {
        Loop loop;
        inner = stubborn();
        outer = awaits(inner);
        end = Note("never", log, [] { return EndOfFrame(); });
        loop.Update(0);
        // The first stubborn task is now in its Delay(1), past its try block, and is cancelled
        // without a word; `outer` still waits for it. This second one is in NextFrame() when the
        // loop goes, which gives the single "cancelled ".
        inner = stubborn();
    }
    EXPECT_EQ(log, "cancelled ");
    EXPECT_TRUE(inner.IsDone() && outer.IsDone() && end.IsDone());
    EXPECT_THROW(outer.Result(), Cancelled);
    EXPECT_THROW(Loop::Current(), Error);
}

// A resumed task cancels one that is due in the same frame, and one that isn't.
TEST(Loop, TasksMayCancelEachOther) {
    Loop loop;
    std::string log;
    CancelSource others;
    auto killer = [&]() -> Task<> {
        co_await NextFrame();
        others.Cancel();
        log += "k";
    };
    auto victim = [&](float seconds) -> Task<> {
        try {
            co_await Delay(seconds, others.Token());
        } catch (const Cancelled&) {
            log += "v";
            throw;
        }
    };
    // The third task is due in the same frame as the killer but waits behind it. Cancel() unwinds
    // both victims before it returns, so "vv" comes before "k", and the third must not be resumed
    // again afterwards.
    auto first = victim(5), second = killer(), third = victim(0);
    loop.Update(0.1f);
    EXPECT_EQ(log, "vvk");
    loop.Update(10);
    EXPECT_EQ(log, "vvk");
}

TEST(Loop, TakesWorkFromOtherThreads) {
    Loop loop;
    Log::Capture log;
    std::thread::id where;
    std::thread([&] {
        loop.Post([] { throw Error("posted"); });
        loop.Post([&] { where = std::this_thread::get_id(); });
    }).join();
    // A default id stands for no thread: posting alone has run nothing yet.
    EXPECT_EQ(where, std::thread::id());
    loop.Update(0.1f);
    EXPECT_EQ(where, std::this_thread::get_id());
    // The error of the first function goes to the log and doesn't keep the second from running.
    EXPECT_TRUE(log.Contains("posted"));
}

TEST(Timer, RunsWhileItsSubscriptionLives) {
    Loop loop;
    std::string log;
    int left = 3;
    // Declared before its timer, so that the callback can end its own subscription.
    Subscription self;
    auto once = Timer::Once(0.2, [&] { log += "o"; });
    auto every = Timer::Every(0.25, [&] { log += "e"; });
    // Returning false ends the timer: `left` goes 2, 1, 0 and stays there for the other seven
    // frames.
    auto frames = Timer::EveryFrame([&] { return --left > 0; });
    auto countdown = Timer::EveryFromNow(0.3, [&] { log += "n"; });
    self = Timer::Every(0.1, [&] {
        log += "s";
        self.End();
    });
    EXPECT_EQ(log, "n");
    // At 0.1, 0.2, … 1.0: a timer of 0.25 s fires at 0.3, 0.5, 0.8 and 1.0, without drift.
    for (int i = 0; i < 10; ++i) loop.Update(0.1f);
    EXPECT_EQ(std::count(log.begin(), log.end(), 'e'), 4);
    // One call at once, then those at 0.3, 0.6 and 0.9.
    EXPECT_EQ(std::count(log.begin(), log.end(), 'n'), 4);
    EXPECT_EQ(std::count(log.begin(), log.end(), 'o'), 1);
    EXPECT_EQ(std::count(log.begin(), log.end(), 's'), 1);
    EXPECT_EQ(left, 0);
    every.End();
    // Overwriting a subscription with an empty one ends it just as End() does.
    countdown = {};
    log.clear();
    loop.Update(10);
    EXPECT_EQ(log, "");

    // A frame of ten seconds gives one call, and the next comes a full period later.
    auto slow = Timer::Every(
        1, [&] { log += "b"; }, TimerClock::Real);
    loop.Update(0, 10);
    EXPECT_EQ(log, "b");
    // Five seconds of game time don't count for a timer on the real clock, which has moved by 0.5
    // s of the period of 1 s.
    loop.Update(5, 0.5f);
    EXPECT_EQ(log, "b");
}

} // namespace
} // namespace Engine
