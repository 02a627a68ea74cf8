/*
 * Steps coroutines by hand with a Loop and checks when they run and where their results and
 * failures end up. A task runs within the call that makes it until its first real wait;
 * loop.Update then carries it on frame by frame, so the number of updates decides which helper has
 * finished. The tests built on CompletionSource need no Loop, because Set resumes the waiting
 * tasks within its own call. Where tests append letters to a string, their order is the order in
 * which the code ran.
 */
#include "Engine/Async/Loop.h"

#include "Engine/Base/Log.h"

#include <gtest/gtest.h>

namespace Engine {
namespace {

Task<int> Later(int value, int frames = 1) {
    for (int i = 0; i < frames; ++i) co_await NextFrame();
    co_return value;
}
// The long tail puts the text on the heap, so a temporary destroyed twice or never becomes a heap
// error or a leak.
Task<std::string> Text(std::string text) {
    co_await NextFrame();
    co_return text + " that is too long for a short string";
}
Task<> Fail(std::string message, int frames = 1) {
    co_await Frames(frames);
    throw Error(message);
}
// Gives each argument its own digit: Sum(1, 2, 3) is 123, and swapped arguments would show.
int Sum(int a, int b, int c) { return a * 100 + b * 10 + c; }

TEST(Task, StartsAtOnceAndGoesOnInPlace) {
    Loop loop;
    std::string log;
    auto ready = [](std::string& log) -> Task<int> {
        log += "a";
        co_return 5;
    };
    // A coroutine lambda reaches its captures through the closure, not through its own frame.
    // `outer` is a local declared before its task and so outlives it.
    auto outer = [&]() -> Task<int> {
        int five = co_await ready(log);
        log += "b";
        int three = co_await Later(3);
        log += "c";
        co_return five + three;
    };
    auto task = outer();
    EXPECT_EQ(log, "ab");
    EXPECT_FALSE(task.IsDone());
    loop.Update(0.1f);
    EXPECT_EQ(log, "abc");
    EXPECT_EQ(task.Result(), 8);
}

// co_await in every kind of expression. The temporaries around it must be destroyed exactly once.
TEST(Task, CanBeAwaitedAnywhere) {
    Loop loop;
    auto all = []() -> Task<std::string> {
        std::string out;
        out += std::to_string(Sum(co_await Later(1), co_await Later(2), co_await Later(3)));  // arguments
        out += co_await Text(co_await Text("in"));                                            // of awaited ones too
        std::pair<std::string, std::string> pair(co_await Text("one"), co_await Text("two")); // a constructor's
        out += pair.first.substr(0, 3) + pair.second.substr(0, 3);
        std::vector<std::string> list;
        list.push_back(co_await Text("three"));
        out += list[0].substr(0, 5);
        out += co_await Later(1) ? "yes" : "no";                            // conditional
        const bool both = co_await Later(1) && co_await Later(0);           // short circuit
        if (int found = co_await Later(7); found == 7 && !both) out += "7"; // declaration before a condition
        for (int i = co_await Later(0); i < co_await Later(2); i += co_await Later(1)) out += "i";
        for (char letter : (co_await Text("xy")).substr(0, 2)) out += letter;
        switch (int found = co_await Later(2); found) {
        case 2: out += "s"; break;
        default: out += "never";
        }
        // `kept` is read after one more suspension, so co_await has to yield a value whose life
        // the reference extends, not a reference into the temporary task.
        const auto& kept = co_await Text("k");
        co_await NextFrame();
        out += kept[0];
        try {
            co_await Fail("broken");
        } catch (const Error& error) { out += error.what(); }
        out += std::string("<") + (co_await Text("t"))[0] + ">"; // within an expression of temporaries
        co_return out + co_await Text("end");                    // return
    };
    auto task = all();
    // The task makes 25 waits of one frame in sequence, six of them in the header of its counting
    // loop. 40 updates leave room and still end the test if it hangs.
    for (int i = 0; i < 40 && !task.IsDone(); ++i) loop.Update(0.1f);
    ASSERT_TRUE(task.IsDone());
    std::string tail = " that is too long for a short string";
    EXPECT_EQ(task.Result(), "123in" + tail + tail + "onetwothreeyes7iixyskbroken<t>end" + tail);
}

// A failure reaches all tasks that await it, and the log only if there are none.
TEST(Task, FailuresReachSomebody) {
    Loop loop;
    Log::Capture log;
    auto awaits = [](Task<> task) -> Task<std::string> {
        try {
            co_await task;
        } catch (const std::exception& error) { co_return error.what(); }
        co_return "fine";
    };
    Task<> broken = Fail("broken");
    auto first = awaits(broken), second = awaits(broken);
    Fail("lost").Forget();
    { Task<> dropped = Fail("dropped"); }
    loop.Update(0.1f);
    EXPECT_EQ(first.Result() + second.Result(), "brokenbroken");
    EXPECT_THROW(broken.Result(), Error);
    broken.Forget();
    // Only lost and dropped count. `broken` had reached its waiting tasks before Forget, which
    // therefore adds no third entry.
    EXPECT_EQ(log.Count(Log::Level::Error), 2u);
    EXPECT_TRUE(log.Contains("lost") && log.Contains("dropped"));
}

TEST(Task, KeepsWhatARunLambdaHasCaptured) {
    Loop loop;
    auto item = std::make_shared<std::string>("sword");
    std::weak_ptr<std::string> watched = item;
    std::string got;
    // The closure is a temporary that ends with this statement, while the coroutine still reads
    // `item` through it after the wait. RunTask has to keep the closure until the task is done;
    // `watched` shows that it lives on and that it is freed then.
    RunTask([item = std::move(item), &got]() -> Task<> {
        co_await NextFrame();
        got = *item;
    }).Forget();
    EXPECT_FALSE(watched.expired());
    loop.Update(0.1f);
    EXPECT_EQ(got, "sword");
    EXPECT_TRUE(watched.expired());
}

TEST(Task, MovesResultsThatCannotBeCopied) {
    Loop loop;
    auto make = []() -> Task<std::unique_ptr<int>> {
        co_await NextFrame();
        co_return std::make_unique<int>(4);
    };
    auto use = [&]() -> Task<int> {
        auto number = co_await make();
        co_return *number;
    };
    auto task = use();
    loop.Update(0.1f);
    EXPECT_EQ(task.Result(), 4);
}

// 100,000 tasks, each awaiting the one before: resuming them must not overflow the stack.
TEST(Task, LongChainsNeedNoStack) {
#ifdef __SANITIZE_ADDRESS__
    GTEST_SKIP() << "the sanitizer switches off what this rests on";
#endif
    CompletionSource<int> source;
    Task<int> last = source.AsTask();
    static constexpr auto next = [](Task<int> before) -> Task<int> { co_return co_await std::move(before) + 1; };
    // Each task suspends on the one before, so Set(0) below finishes the whole chain within its
    // call, adding 1 per task: 0 becomes 100,000.
    for (int i = 0; i < 100'000; ++i) last = next(std::move(last));
    source.Set(0);
    EXPECT_EQ(last.Result(), 100'000);
}

TEST(CompletionSource, FirstResultCounts) {
    std::string log;
    static constexpr auto wait = [](Task<int> task, std::string name, std::string& log) -> Task<> {
        try {
            log += name + std::to_string(co_await task);
        } catch (const std::exception& error) { log += name + error.what(); }
    };
    CompletionSource<int> source;
    wait(source.AsTask(), "a", log).Forget();
    wait(source.AsTask(), "b", log).Forget();
    EXPECT_TRUE(source.Set(1));
    EXPECT_FALSE(source.Set(2));
    EXPECT_FALSE(source.Fail("late"));
    wait(source.AsTask(), "c", log).Forget();
    EXPECT_EQ(log, "a1b1c1");

    // A CompletionSource destroyed without a result cancels those who wait.
    log.clear();
    {
        CompletionSource<int> gone;
        wait(gone.AsTask(), "d", log).Forget();
        // `copy` shares the state of `gone`, so assigning to `gone` cancels nothing yet. The wait
        // ends when `copy`, the last owner, is destroyed at the brace.
        CompletionSource<int> copy = gone;
        gone = source;
        EXPECT_EQ(log, "");
    }
    EXPECT_EQ(log, "dCancelled");
}

TEST(CompletionSource, MayGoWhileItAnswers) {
    auto popup = std::make_unique<CompletionSource<>>();
    bool closed = false;
    auto wait = [&]() -> Task<> {
        co_await popup->AsTask();
        // This runs inside popup->Set() and destroys the source that is answering, so Set must not
        // touch its object after resuming a task.
        popup.reset();
        closed = true;
    };
    auto task = wait();
    popup->Set();
    EXPECT_TRUE(closed && task.IsDone());
}

TEST(WhenAll, WaitsForEveryoneAndThenFails) {
    Loop loop;
    auto numbers = WhenAll(std::vector<Task<int>>{Later(1, 3), Later(2, 1), Later(3, 2)});
    // "second" fails in the first frame and "first" only in the next, yet "first" is reported: the
    // order of the arguments decides, not that of time.
    auto mixed = WhenAll(Later(1, 2), Fail("first", 2), Fail("second", 1), Text("x"));
    loop.Update(0.1f);
    EXPECT_FALSE(numbers.IsDone() || mixed.IsDone());
    loop.Update(0.1f);
    ASSERT_TRUE(mixed.IsDone());
    try {
        mixed.Result();
        FAIL();
    } catch (const Error& error) { EXPECT_STREQ(error.what(), "first"); }
    loop.Update(0.1f);
    EXPECT_EQ(numbers.Result(), (std::vector{1, 2, 3}));
    EXPECT_TRUE(WhenAll(std::vector<Task<>>()).IsDone());
}

TEST(WhenAny, TellsWhoWasFirst) {
    Loop loop;
    Log::Capture log;
    auto winner = WhenAny(Later(1, 3), Later(2, 1), Fail("late", 2));
    // The first to finish decides even if it fails, so "early" goes to whoever reads `loser` and
    // not to the log.
    auto loser = WhenAny(Fail("early", 1), Later(1, 2));
    loop.Update(0.1f);
    EXPECT_EQ(winner.Result(), 1u);
    EXPECT_THROW(loser.Result(), Error);
    // "late" fails in the second frame, when the winner is already known, so nobody takes its
    // failure and it is logged.
    for (int i = 0; i < 3; ++i) loop.Update(0.1f);
    EXPECT_TRUE(log.Contains("late"));
    EXPECT_FALSE(log.Contains("early"));
}

// Destroying an object ends the waits of its tasks within the destructor, while all other members still exist.
TEST(Cancel, EndsTheWaitsOfAnObjectThatGoes) {
    struct View {
        std::string& log;
        std::string name = "a name that would be freed memory";
        // Members are destroyed in reverse order, so this one goes first. Declared above `name`,
        // it would cancel Show after the string was freed, and `leave` would read freed memory.
        CancelSource lifetime; // the last member

        Task<> Show(Task<> slow) {
            // A shared_ptr calls its deleter even for nullptr, so this is a guard that writes "a"
            // when the coroutine is left, here by the exception.
            auto leave = std::shared_ptr<void>(nullptr, [this](void*) { log += name[0]; });
            co_await WithCancel(slow, lifetime.Token());
            log += "never";
        }
        Task<> Blink() {
            for (;;) {
                co_await Delay(1, lifetime.Token());
                log += "b";
            }
        }
    };
    Loop loop;
    std::string log;
    auto view = std::make_unique<View>(log);
    auto slow = Later(1, 5);
    auto show = view->Show(slow), blink = view->Blink();
    loop.Update(1);
    EXPECT_EQ(log, "b");
    CancelToken token = view->lifetime.Token();
    view.reset();
    EXPECT_EQ(log, "ba");
    EXPECT_TRUE(show.IsDone() && blink.IsDone() && token.IsCancelled());
    EXPECT_THROW(blink.Result(), Cancelled);
    EXPECT_FALSE(slow.IsDone()) << "only the wait was given up";

    // With a cancelled token, a wait doesn't even begin.
    auto late = [](CancelToken token) -> Task<> { co_await NextFrame(token); }(token);
    EXPECT_TRUE(late.IsDone());
}

} // namespace
} // namespace Engine
