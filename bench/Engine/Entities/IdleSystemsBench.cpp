// The cost of 400 systems without matching entities, as most systems are in most frames.

#include "Engine/Entities/System.h"
#include "Ratio.h"

using namespace Engine;

namespace {

struct Position {
    float x = 0, y = 0, z = 0;
};
// No entity ever gets one of these, so a query that asks for it finds nothing.
template<int N> struct Absent {};
template<int N> struct Looking : System {
    void OnUpdate() override {
        ForEach([](const Absent<N>&, const Position&) {});
    }
};
// Systems 0, 16, 32 and so on share a base and thus a query, 25 of them to each, but every one is
// still a type of its own.
template<int N> struct IdleSystem final : Looking<N % 16> {}; // only 16 different queries, which compile faster
struct Counter {
    virtual ~Counter() = default;
    virtual void Look() = 0;
};
// Every number makes a separate class, so the loop over the counters calls 400 different functions
// through the base.
template<int N> struct CounterOf final : Counter {
    explicit CounterOf(const int& value) : value(value) {}
    void Look() override { seen += value + N; }
    // Only a reference, so the number must outlive the counter. The bench passes a static one.
    const int& value;
    int seen = 0;
};
// Expands once for each number: first all the systems are added, then one counter for each.
template<int... N> void AddIdle(SystemList& systems, std::vector<std::unique_ptr<Counter>>& counters, const int& value,
                                std::integer_sequence<int, N...>) {
    (systems.Add<IdleSystem<N>>(), ...);
    (counters.push_back(std::make_unique<CounterOf<N>>(value)), ...);
}

RATIO("A frame of 400 idle systems against 400 virtual calls", 3, [] {
    static const int value = 1;
    SystemList systems;
    auto counters = std::make_shared<std::vector<std::unique_ptr<Counter>>>();
    AddIdle(systems, *counters, value, std::make_integer_sequence<int, 400>());
    auto world = std::make_shared<World>("Bench", systems);
    // The entity has the `Position` that the queries ask for but no `Absent`, so the world isn't
    // empty and the systems still have nothing to do.
    world->Create(Position{});
    return Ratio{[=] { world->Update(0.01f); },
                 [=] {
                     for (auto& counter : *counters) counter->Look();
                 }};
});

} // namespace
