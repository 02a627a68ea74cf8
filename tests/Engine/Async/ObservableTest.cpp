/*
 * Checks when observable values and events call their listeners, above all when a listener
 * interferes with a call that is still running. Listeners append to a log, so both number and
 * order of calls are compared. A subscription object has to be kept, since the listener hears
 * nothing more once it ends.
 */
#include "Engine/Async/Observable.h"

#include <gtest/gtest.h>

namespace Engine {
namespace {

TEST(Observable, TellsTheValueAtOnceThenChanges) {
    Observable<int> level = 1;
    std::string log;
    Subscriptions all;
    all += level.Subscribe([&](int value) { log += "a" + std::to_string(value); });
    all += level.SubscribeSkipFirst([&](int value) { log += "s" + std::to_string(value); });
    all +=
        level.SubscribePairs([&](int before, int now) { log += "p" + std::to_string(before) + std::to_string(now); });
    EXPECT_EQ(log, "a1");
    // Assigning an equal value tells nobody.
    level = 1;
    EXPECT_EQ(log, "a1");
    level = 2;
    EXPECT_EQ(log, "a1a2s2p12");
    all.Clear();
    level = 3;
    EXPECT_EQ(log, "a1a2s2p12");
    EXPECT_EQ(level, 3);
}

// A listener corrects the value: every listener ends up with the new one, and gets it only once.
TEST(Observable, ListenersMayChangeIt) {
    Observable<int> cap = 0;
    std::vector<int> first, second;
    auto a = cap.Subscribe([&](int value) {
        first.push_back(value);
        if (value > 10) cap = 10;
    });
    auto b = cap.SubscribePairs([&](int before, int now) { second.insert(second.end(), {before, now}); });
    // The first listener gets 50 and sets 10 while that call still runs. The inner round brings 10
    // to both; the outer one then skips the second listener. Its `before` is 0, the value it heard
    // last, not 50.
    cap = 50;
    EXPECT_EQ(first, (std::vector{0, 50, 10}));
    EXPECT_EQ(second, (std::vector{0, 10}));
}

TEST(Observable, CopiesTakeTheValueOnly) {
    Observable<std::string> name = "one";
    int heard = 0;
    auto subscription = name.SubscribeSkipFirst([&](const std::string&) { ++heard; });
    // The copy has no listeners, so changing it leaves `heard` at 0.
    Observable<std::string> copy = name;
    copy = std::string("two");
    EXPECT_EQ(heard, 0);
    name = copy;
    EXPECT_EQ(heard, 1);
    EXPECT_EQ(name.Get(), "two");
    EXPECT_EQ(TypeOf<Observable<std::string>>().Fields.size(), 2u);
}

// All that a listener may do to an event during a call.
TEST(Event, SurvivesItsListeners) {
    auto event = std::make_unique<Event<int&>>();
    std::string log;
    Subscription second, late;
    // The inner call gives "1e3", the outer one the rest: "11e3e3". The second listener is ended
    // before its turn, and the late one, added during the call, waits for the next.
    Subscription first = event->Subscribe([&](int& depth) {
        log += "1";
        second.End();
        if (depth++ == 0) (*event)(depth);
        if (!late) late = event->Subscribe([&] { log += "L"; });
        first.End(); // unsubscribes itself while it runs
        log += "e";
    });
    second = event->Subscribe([&] { log += "2"; });
    Subscription third = event->Subscribe([&] { log += "3"; });
    int depth = 0;
    (*event)(depth);
    EXPECT_EQ(log, "11e3e3");
    log.clear();
    (*event)(depth);
    EXPECT_EQ(log, "3L");

    // Destroys the event in the middle of a call, which must then stop before the next listener.
    auto killer = event->Subscribe([&] { event.reset(); });
    auto after = event->Subscribe([&] { log += "never"; });
    event->Fire(depth);
    EXPECT_EQ(log, "3L3L");
    after.End(); // after the event was destroyed
}

} // namespace
} // namespace Engine
