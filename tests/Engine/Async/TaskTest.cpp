#include "Engine/Async/Loop.h"

#include "Engine/Base/Log.h"

#include <gtest/gtest.h>

namespace Engine {
namespace {

Task<int> Later(int value, int frames = 1) {
    for (int i = 0; i < frames; ++i) co_await NextFrame();
    co_return value;
}
Task<std::string> Text(std::string text) {
    co_await NextFrame();
    co_return text + " that is too long for a short string";
}
Task<> Fail(std::string message, int frames = 1) {
    co_await Frames(frames);
    throw Error(message);
}
int Sum(int a, int b, int c) { return a * 100 + b * 10 + c; }
struct Pair {
    std::string first, second;
};

TEST(Task, StartsAtOnceAndGoesOnInPlace) {
    Loop loop;
    std::string log;
    auto ready = [](std::string& log) -> Task<int> {
        log += "a";
        co_return 5;
    };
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

// Every place of the language in which the game awaits something. The temporaries around must live on exactly once.
TEST(Task, CanBeAwaitedAnywhere) {
    Loop loop;
    auto all = []() -> Task<std::string> {
        std::string out;
        out += std::to_string(Sum(co_await Later(1), co_await Later(2), co_await Later(3))); // arguments
        out += co_await Text(co_await Text("in"));                                          // of awaited ones too
        std::pair<std::string, std::string> pair{co_await Text("one"), co_await Text("two")}; // a constructor's braces
        out += pair.first.substr(0, 3) + pair.second.substr(0, 3);
        std::vector<std::string> list;
        list.push_back(co_await Text("three"));
        out += list[0].substr(0, 5);
        out += co_await Later(1) ? "yes" : "no";                                   // conditional
        if (co_await Later(1) && co_await Later(0)) out += "never";                // short circuit
        if (int found = co_await Later(7); found == 7) out += "7";                 // declaration in a condition
        while (co_await Later(0)) out += "never";                                  // loops
        for (int i = co_await Later(0); i < co_await Later(2); i += co_await Later(1)) out += "i";
        for (char letter : (co_await Text("xy")).substr(0, 2)) out += letter;
        switch (co_await Later(2)) {
        case 2: out += "s"; break;
        default: out += "never";
        }
        const auto& kept = co_await Text("k");
        co_await NextFrame();
        out += kept[0];
        try {
            co_await Fail("broken");
        } catch (const Error& error) {
            out += error.what();
        }
        out += std::string("<") + (co_await Text("t"))[0] + ">"; // within an expression of temporaries
        co_return out + co_await Text("end");                    // return
    };
    auto task = all();
    for (int i = 0; i < 40 && !task.IsDone(); ++i) loop.Update(0.1f);
    ASSERT_TRUE(task.IsDone());
    std::string tail = " that is too long for a short string";
    EXPECT_EQ(task.Result(), "123in" + tail + tail + "onetwothreeyes7iixyskbroken<t>end" + tail);
}

} // namespace
} // namespace Engine
