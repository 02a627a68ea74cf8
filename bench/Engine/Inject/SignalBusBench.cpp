/*
 * Measures how much a signal bus adds to the bare calls of its subscribers. One side fires a
 * signal that ten lambdas receive, and the other passes the same signal to ten listeners through
 * an interface. Everything is subscribed and allocated beforehand, so only the delivery is timed.
 */
#include "Engine/Inject/SignalBus.h"

#include "Ratio.h"

namespace Engine {
namespace {

struct HitSignal {
    int Damage = 0;
};
struct IHitListener {
    virtual ~IHitListener() = default;
    virtual void OnHit(const HitSignal& hit) = 0;
};
struct Counter final : IHitListener {
    void OnHit(const HitSignal& hit) override { Sum += hit.Damage; }
    int64_t Sum = 0;
};
// A second class, so that the compiler can't devirtualise the call.
struct Maximum final : IHitListener {
    void OnHit(const HitSignal& hit) override { Most = std::max(Most, hit.Damage); }
    int Most = 0;
};

RATIO("Fire a signal to 10 subscribers, against 10 virtual calls", 5, [] {
    struct Bus {
        SignalBus bus;
        std::vector<Counter> counters = std::vector<Counter>(10);
        // Declared last and therefore destroyed first, while the bus and the counters that the
        // handlers refer to still exist.
        Subscriptions subscriptions;
    };
    auto bus = std::make_shared<Bus>();
    bus->bus.Declare<HitSignal>();
    auto listeners = std::make_shared<std::vector<std::unique_ptr<IHitListener>>>();
    // The handlers keep references to the elements, so the vector has its ten counters from the
    // start and must not grow afterwards.
    for (auto& counter : bus->counters) {
        bus->subscriptions +=
            bus->bus.Subscribe<HitSignal>([&counter](const HitSignal& hit) { counter.Sum += hit.Damage; });
    }
    for (int i = 0; i < 5; ++i) listeners->push_back(std::make_unique<Counter>());
    for (int i = 0; i < 5; ++i) listeners->push_back(std::make_unique<Maximum>());
    return Ratio{[bus] { bus->bus.Fire(HitSignal{3}); },
                 [listeners] {
                     HitSignal hit{3};
                     for (auto& listener : *listeners) listener->OnHit(hit);
                 }};
});

} // namespace
} // namespace Engine
