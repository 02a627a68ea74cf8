// Basic loads of the ECS: iteration, short-lived entities, switched components.

#include "Engine/Entities/System.h"
#include "Engine/Entities/Workers.h"
#include "Ratio.h"

using namespace Engine;

namespace {

struct Position {
    float x = 0, y = 0, z = 0;
};
struct Velocity {
    float x = 1, y = 2, z = 3;
};
struct Weight {
    float Value = 1;
};
// Holds no data: it is only a bit per entity that `Switch` turns on and off without removing the
// component.
struct Awake {
    using Kind = Enableable;
};

// The same data twice: as entities in a world and as plain arrays. The arrays always have `Count`
// elements, even when the constructor is given another number of entities, so `Plain` is a fair
// reference only for the default count.
struct Walk {
    static constexpr size_t Count = 100'000;
    World world{"Bench"};
    std::vector<Entity> entities;
    std::vector<Position> positions{Count};
    std::vector<Velocity> velocities{Count};
    std::vector<Weight> weights{Count};
    // Indexed by `Entity::Index` and not by position in the list; the extra byte lets an index be
    // as large as `Count`. Parentheses are needed because braces would make a list with one byte
    // in it.
    std::vector<uint8_t> bytes = std::vector<uint8_t>(Count + 1);
    bool on = false;

    explicit Walk(size_t count = Count) {
        for (size_t i = 0; i < count; ++i) entities.push_back(world.Create(Position{}, Velocity{}, Weight{}, Awake{}));
    }
    void Plain() {
        for (size_t i = 0; i < Count; ++i) Move(positions[i], velocities[i], weights[i], 0.01f);
        Bench::Use(positions[0]);
    }
    // Both sides call this one function, so the ratio shows the cost of getting to the data and
    // not a difference in arithmetic.
    static void Move(Position& p, const Velocity& v, const Weight& w, float delta) {
        float d = delta * w.Value;
        p.x += v.x * d;
        p.y += v.y * d;
        p.z += v.z * d;
    }
};

RATIO("Walk 100,000 entities against three plain arrays", 1.2, [] {
    auto walk = std::make_shared<Walk>();
    return Ratio{[=] {
                     walk->world.ForEach(
                         [](Position& p, const Velocity& v, const Weight& w) { Walk::Move(p, v, w, 0.01f); });
                 },
                 [=] { walk->Plain(); }};
});

RATIO("Walk them with every second one switched off", 1.5, [] {
    auto walk = std::make_shared<Walk>();
    // Switches off entities 0, 2, 4 and so on. The walk then moves 50,000 of them, with gaps
    // everywhere, while the reference still moves all 100,000.
    for (size_t i = 0; i < walk->entities.size(); i += 2) walk->world.Switch<Awake>(walk->entities[i], false);
    return Ratio{[=] {
                     walk->world.ForEach<With<Awake>>(
                         [](Position& p, const Velocity& v, const Weight& w) { Walk::Move(p, v, w, 0.01f); });
                 },
                 [=] { walk->Plain(); }};
});

RATIO("Switch a bit on 100,000 entities against writing a byte", 4, [] {
    auto walk = std::make_shared<Walk>();
    return Ratio{[=] {
                     // Flipped in each run, so that consecutive runs write opposite values. Both
                     // sides flip the same flag.
                     walk->on = !walk->on;
                     for (Entity entity : walk->entities) walk->world.Switch<Awake>(entity, walk->on);
                 },
                 [=] {
                     walk->on = !walk->on;
                     for (Entity entity : walk->entities) walk->bytes[entity.Index] = walk->on;
                     Bench::Use(walk->bytes[1]);
                 }};
});

RATIO("Walk 1,000,000 entities on 8 threads against one", 0.25, [] {
    auto walk = std::make_shared<Walk>(1'000'000);
    // Four rounds of square roots per entity, each fed by the one before, give the threads
    // arithmetic to share and not just memory to read. An entity touches only its own components,
    // so the order of the walk doesn't matter.
    auto step = [](Position& p, const Velocity& v) {
        for (int i = 0; i < 4; ++i) {
            p.x = std::sqrt(p.x * p.x + v.x);
            p.y = std::sqrt(p.y + v.y);
        }
    };
    return Ratio{[=] { walk->world.ForEach<Parallel>(step); }, [=] { walk->world.ForEach(step); }};
});

// ---- Short-lived entities

template<int N> struct Part {
    float x = N, y = 1, z = 2;
    int Count = 3;
};
// One base for each number, which gives a plain struct with the same fields as an entity with all
// the parts.
template<int... N> struct AllParts : Part<N>... {};
// Creates through the command buffer and destroys directly. `Play` must come between the two,
// because it carries out the recorded creations; until then the world has nothing to destroy. The
// list is cleared first, which keeps its memory for the next run.
template<int... N>
void Live(World& world, CommandBuffer& commands, std::vector<Entity>& entities, std::integer_sequence<int, N...>) {
    entities.clear();
    for (int i = 0; i < 10'000; ++i) entities.push_back(commands.Create(Part<N>{}...));
    commands.Play();
    for (Entity entity : entities) world.Destroy(entity);
}
// Declared without a body: it is used only inside `decltype`, to turn the sequence 0 to 19 into
// the type `AllParts<0, ..., 19>`.
template<int... N> AllParts<N...> MakeAllParts(std::integer_sequence<int, N...>);

RATIO("Create 10,000 entities of 20 components by commands, and destroy them", 20, [] {
    using Twenty = std::make_integer_sequence<int, 20>;
    auto world = std::make_shared<World>("Bench");
    auto commands = std::make_shared<CommandBuffer>(*world);
    auto entities = std::make_shared<std::vector<Entity>>();
    auto structs = std::make_shared<std::vector<decltype(MakeAllParts(Twenty()))>>();
    return Ratio{[=] { Live(*world, *commands, *entities, Twenty()); },
                 [=] {
                     // Clearing destroys the structs of the previous run, so this side also pays
                     // for both creation and destruction, but reuses its memory.
                     structs->clear();
                     for (int i = 0; i < 10'000; ++i) structs->emplace_back();
                     Bench::Use(structs->front());
                 }};
});

} // namespace
