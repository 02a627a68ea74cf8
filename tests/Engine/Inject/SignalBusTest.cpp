/*
 * Checks a bus that passes signals to subscribers by their type. A type has to be declared before
 * it is fired or subscribed to, otherwise the bus throws. A bus may have a parent: signals
 * declared there are shared by both, while those declared in the child stay unknown to the parent.
 * Handlers run inside Fire, in the order of subscription, and may change the subscriptions
 * meanwhile.
 */
#include "Engine/Inject/SignalBus.h"
#include "Engine/Inject/Container.h"

#include "Engine/Base/Error.h"

#include <gtest/gtest.h>

namespace Engine {
namespace {

struct Hit {
    int Damage = 0;
};
struct CriticalHit : Hit {};

TEST(SignalBus, DeliversByExactTypeInOrder) {
    SignalBus bus;
    // Naming a type twice does no harm.
    bus.Declare<Hit, CriticalHit, Hit>();
    std::string log;
    bus.Fire<Hit>(); // without subscribers, which is normal
    auto first = bus.Subscribe<Hit>([&](const Hit& hit) { log += "a" + std::to_string(hit.Damage); });
    auto second = bus.Subscribe<Hit>([&] { log += "b"; });
    auto third = bus.Subscribe<CriticalHit>([&](const Hit&) { log += "c"; });
    bus.Fire(Hit{5});
    EXPECT_EQ(log, "a5b");
    // The derived signal doesn't reach the subscribers of Hit. The third handler accepts it
    // because a CriticalHit converts to const Hit&.
    bus.Fire(CriticalHit{});
    EXPECT_EQ(log, "a5bc");
    first.End();
    bus.Fire(Hit{6});
    EXPECT_EQ(log, "a5bcb");
}

TEST(SignalBus, CarriesOnlyWhatIsDeclared) {
    SignalBus project;
    SignalBus scene(&project);
    EXPECT_THROW(project.Fire(Hit{}), Error);
    EXPECT_THROW((void)scene.Subscribe<Hit>([] {}), Error);
    project.Declare<Hit>();
    scene.Declare<Hit, CriticalHit>(); // declared in the project already

    int heard = 0;
    auto listener = scene.Subscribe<Hit>([&] { ++heard; });
    project.Fire(Hit{});
    scene.Fire(Hit{});
    // One for each Fire: the repeated declaration neither splits the signal nor delivers it twice.
    EXPECT_EQ(heard, 2);
    EXPECT_THROW(project.Fire(CriticalHit{}), Error);
    scene.Fire(CriticalHit{});
}

// Objects may outlive their scene; their subscriptions end with it.
TEST(SignalBus, ASceneThatHasEndedHearsNothing) {
    struct Loaded {};
    Container project;
    project.DeclareSignal<Loaded>();
    int heard = 0;
    auto scene = project.CreateChild();
    Subscription ofScene = scene->Signals().Subscribe<Loaded>([&] { heard += 10; });
    Subscription ofGame = project.Signals().Subscribe<Loaded>([&] { ++heard; });
    project.Signals().Fire<Loaded>();
    scene->Dispose();
    project.Signals().Fire<Loaded>();
    // The first Fire adds 10 + 1. After Dispose only the game's handler is left and adds 1,
    // although ofScene still exists.
    EXPECT_EQ(heard, 12);
}

// A handler may subscribe, unsubscribe and fire the same signal.
TEST(SignalBus, IsReentrant) {
    SignalBus bus;
    bus.Declare<Hit>();
    std::string log;
    Subscription late, second;
    auto first = bus.Subscribe<Hit>([&](const Hit& hit) {
        log += std::to_string(hit.Damage);
        // Ends the recursion, since this handler fires the signal again.
        if (hit.Damage == 0) return;
        second.End();
        late = bus.Subscribe<Hit>([&](const Hit& hit) { log += "L" + std::to_string(hit.Damage); });
        bus.Fire(Hit{0});
    });
    second = bus.Subscribe<Hit>([&] { log += "never"; });
    auto third = bus.Subscribe<Hit>([&](const Hit& hit) { log += "c" + std::to_string(hit.Damage); });
    bus.Fire(Hit{1});
    // 1 from the outer call, then the inner one runs completely: 0, c0, L0. Back in the outer
    // call, c1 follows, but no L1, because late joined after that Fire had begun.
    EXPECT_EQ(log, "10c0L0c1");
}

} // namespace
} // namespace Engine
