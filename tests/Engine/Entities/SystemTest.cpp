// ECS systems: order within a frame, command playback, conditions for running, change detection.

#include "Engine/Entities/System.h"
#include "Engine/Base/Log.h"
#include "Engine/Entities/Transform.h"

#include <gtest/gtest.h>

using namespace Engine;

namespace {

struct Food {
    float Value = 0;
};
struct Sleeping {
    using Kind = Enableable;
};
struct Note {
    using Kind = BufferElement;
    int Value = 0;
};
struct Friend {
    Entity Who;
};

// Shared by all Step systems. Join empties it, so each check sees only what was written since the
// one before; tests that use it clear it first.
std::vector<std::string> journal;

// The number makes each instance a type of its own and identifies it in the journal.
template<int Number> struct Step : System {
    void OnStartRunning() override { journal.push_back("start " + std::to_string(Number)); }
    void OnUpdate() override { journal.push_back(std::to_string(Number)); }
    void OnStopRunning() override { journal.push_back("stop " + std::to_string(Number)); }
};
std::string Join() {
    std::string text;
    for (const std::string& line : std::exchange(journal, {})) text += text.empty() ? line : ", " + line;
    return text;
}

struct Three;
struct Elsewhere : Step<0> {
    static constexpr auto Order = In<PresentationGroup>;
};
// Three stands in the same group and is bound by this order. Elsewhere runs in another group, so
// "after" it has no effect: One still runs earlier in the frame.
struct One : Step<1> {
    static constexpr auto Order = In<SimulationGroup>.Before<Three>().After<Elsewhere>();
};
struct Two : Step<2> {
    static constexpr auto Order = In<SimulationGroup>.First().Before<EndSimulation>();
};
struct Three : Step<3> {
    static constexpr auto Order = In<SimulationGroup>;
};
struct Four : Step<4> {
    static constexpr auto Order = In<SimulationGroup>.Last();
};
// Belongs only to a world called "Moon", so the world "Earth" below leaves it out although it is
// in the list.
struct Abroad : Step<5> {
    static constexpr std::string_view OnlyIn = "Moon";
};

TEST(Systems, StandInTheOrderTheyDeclare) {
    journal.clear();
    {
        // Added in a different order from the one they must run in, so the result can only come
        // from what each system declares: Two is first, One before Three, Four last, and the
        // presentation group follows the simulation.
        World world("Earth", SystemList().Add<Four, Three, One, Two, Elsewhere, Abroad>());
        world.Update(0.1f);
        EXPECT_EQ(Join(), "start 2, 2, start 1, 1, start 3, 3, start 4, 4, start 0, 0");
    }
    // Leaving the block destroys the world, which stops the systems in the reverse of the order
    // they ran in.
    EXPECT_EQ(Join(), "stop 0, stop 4, stop 3, stop 1, stop 2");
}

struct RingB;
struct RingA : System {
    static constexpr auto Order = In<SimulationGroup>.After<RingB>();
};
struct RingB : System {
    static constexpr auto Order = In<SimulationGroup>.After<RingA>();
};
// Names a system where a group is needed, which must be refused with the name of the culprit.
struct Homeless : System {
    static constexpr auto Order = In<RingA>;
};

TEST(Systems, MistakesInTheOrderAreNamedAtTheStart) {
    // The order is worked out in the constructor of World, so building one is enough to get the
    // message. An empty text means that the list was accepted.
    auto message = [](const SystemList& systems) -> std::string {
        try {
            World world("Test", systems);
        } catch (const Error& error) { return error.what(); }
        return "";
    };
    EXPECT_NE(message(SystemList().Add<RingA, RingB>()).find("RingA after RingB after RingA"), std::string::npos);
    EXPECT_NE(message(SystemList().Add<Homeless>()).find("Homeless"), std::string::npos);
    // An empty location can't equal the one that Add records by default. Adding a system twice
    // from the same place is accepted, but from two different places it is an error. The accepted
    // case also shows that One may name Three and Elsewhere when neither is there.
    std::source_location otherFile;
    EXPECT_EQ(message(SystemList().Add<One>().Add<One>()), "");
    EXPECT_NE(message(SystemList().Add<One>().Add<One>(otherFile)).find("One is added by"), std::string::npos);
}

struct Hungry : Step<6> {
    void OnCreate() override { Require<Food, Sleeping>(); }
};

// Require asks whether an entity has the components, not whether they are switched on. The entity
// with Sleeping off therefore starts the system. Destroying it brings "stop 6", and a new one
// starts the system again.
TEST(Systems, RunWhileTheirDemandsAreMetWhateverTheBits) {
    journal.clear();
    World world("Test", SystemList().Add<Hungry>());
    world.Update(0.1f);
    EXPECT_EQ(Join(), "");
    Entity e = world.Create(Food{}, Sleeping{});
    world.Switch<Sleeping>(e, false);
    world.Update(0.1f);
    world.Destroy(e);
    world.Update(0.1f);
    world.Create(Food{}, Sleeping{});
    world.Update(0.1f);
    EXPECT_EQ(Join(), "start 6, 6, stop 6, start 6, 6");
}

// Entities recorded during initialisation exist in the simulation of the same frame.
struct Cook : System {
    static constexpr auto Order = In<InitializationGroup>;
    void OnUpdate() override {
        auto& commands = Commands<EndInitialization>();
        // The entity can be named at once in later commands, here as the friend of the second one,
        // though it gets its components only when the buffer is played back at the end of the
        // group.
        Entity first = commands.Create(Food{1});
        Entity second = commands.Create(Food{2}, Friend{first}, Buffer<Note>{{7}});
        commands.Append(second, Note{8});
        // Runs during playback, in its turn among the commands, so both entities have their
        // components by then. It finds the Food of the first, which is 1.
        commands.Run([=](World& world) { seen = world.Get<Food>(world.Get<Friend>(second).Who).Value; });
        // Commands after this one that name the destroyed entity are ignored. If Add still worked,
        // the test would count three entities with Food and not two.
        commands.Destroy(gone);
        commands.Add(gone, Food{3});
        commands.Append(first, Note{1}); // has no Note buffer: ignored
    }
    Entity gone = world.Create();
    inline static float seen = 0;
};
struct Guest : System {
    void OnUpdate() override {
        // Only the second entity has both components: its Food is 2 and it holds the notes 7 and
        // 8, so the total is 2 * 2 = 4.
        ForEach([](const Food& food, const Buffer<Note>& notes) { total += food.Value * notes.size(); });
    }
    inline static float total = 0;
};

TEST(Commands, CreatedEntitiesCanBeUsedAtOnce) {
    World world("Test", SystemList().Add<Cook, Guest>());
    world.Update(0.1f);
    EXPECT_EQ(Cook::seen, 1);
    EXPECT_EQ(Guest::total, 4);
    EXPECT_EQ(world.CountOf<With<Food>>(), 2u);
}

TEST(Commands, DroppedOnesLeaveNothing) {
    World world("Test");
    CommandBuffer commands(world);
    Entity dropped = commands.Create(Food{});
    commands.Drop();
    // Creating through the buffer reserves an index at once. Drop must give it back, and the next
    // entity gets that same index.
    EXPECT_EQ(world.Create().Index, dropped.Index);
}

struct Watcher : System {
    void OnUpdate() override {
        ForEach<Changed<Food>, Without<Sleeping>>([](Entity e, Food& food) {
            food.Value += 1; // a query doesn't see its own writes as changes
            seen.push_back(e.Index);
        });
    }
    static std::vector<uint32_t> Take() { return std::exchange(seen, {}); }
    inline static std::vector<uint32_t> seen;
};
// Runs after Watcher, so what it writes in one frame can be seen there only in the next.
struct Writer : System {
    static constexpr auto Order = In<SimulationGroup>.After<Watcher>();
    void OnUpdate() override {
        // NoEntity tests as false, so the system writes nothing until a test sets who.
        if (who) world.Edit<Food>(who);
    }
    Entity who;
};

TEST(Changes, AreSeenOnceByEachSystem) {
    using Seen = std::vector<uint32_t>;
    World world("Test", SystemList().Add<Watcher, Writer>());
    Entity a = world.Create(Food{}), b = world.Create(Food{}), late = world.Create(Food{}, Sleeping{});
    auto frame = [&] {
        world.Update(0.1f);
        return Watcher::Take();
    };
    EXPECT_EQ(frame(), (Seen{a.Index, b.Index}));
    EXPECT_EQ(frame(), Seen{});
    // Get only reads and marks nothing. Edit further down counts as a change by itself, even
    // though no value is assigned.
    world.Get<Food>(a);
    world.Add(b, Friend{});
    EXPECT_EQ(frame(), Seen{}) << "reading and other components are no change";
    world.Edit<Food>(b);
    EXPECT_EQ(frame(), Seen{b.Index});
    // Watcher skipped this entity while Sleeping was on, so its creation was never seen and is
    // reported now.
    world.Switch<Sleeping>(late, false);
    EXPECT_EQ(frame(), Seen{late.Index}) << "it matches for the first time";
    world.FindSystem<Writer>()->who = a;
    EXPECT_EQ(frame(), Seen{});
    // Stops the writing, or the entity would be reported again in each following frame.
    world.FindSystem<Writer>()->who = NoEntity;
    EXPECT_EQ(frame(), Seen{a.Index}) << "written after the watcher had run";
    world.SetEnabled(a, false);
    EXPECT_EQ(frame(), Seen{});
    world.SetEnabled(a, true);
    EXPECT_EQ(frame(), Seen{a.Index}) << "back from sleep";
    world.Destroy(b);
    // The index of the destroyed entity is used again. Its new Food must count as a change,
    // although that index was reported before.
    EXPECT_EQ(world.Create(Food{}).Index, b.Index);
    EXPECT_EQ(frame(), Seen{b.Index}) << "a new entity in an old place";
}

struct Faulty : System {
    // Throws one message in the first two frames and another from the third on.
    void OnUpdate() override { throw Error(++Days < 3 ? "soup is cold" : "there is no soup"); }
    int Days = 0;
    void OnStopRunning() override { throw Error("and the bread is hard"); } // called when the world is destroyed
};

TEST(Systems, AFailingOneDoesNotStopTheRest) {
    journal.clear();
    Log::Capture log;
    World world("Test", SystemList().Add<Faulty, Three>());
    world.Update(0.1f);
    EXPECT_EQ(Join(), "start 3, 3");
    // Five frames in all give five exceptions but only two different messages, so two errors are
    // logged. The world is declared after the log and is destroyed first, so the exception from
    // OnStopRunning is still caught by the capture.
    for (int i = 0; i < 4; ++i) world.Update(0.1f);
    EXPECT_EQ(log.Count(Log::Level::Error), 2u) << "each mistake is told once:\n" << log.Text();
}

TEST(Transforms, FollowTheirParents) {
    World world("Test");
    Entity top = world.Create(LocalTransform{{10, 0, 0}}, WorldTransform{});
    Entity arm = world.Create(LocalTransform{{1, 0, 0}, {}, 2}, WorldTransform{}, Parent{top});
    Entity hand = world.Create(LocalTransform{{1, 0, 0}}, WorldTransform{}, Parent{arm});
    // The arm is at 10 + 1 = 11 and has scale 2, so the hand's offset of 1 counts double: 11 + 2 =
    // 13. This walks up the parents directly and needs no update, while WorldTransform is right
    // only after one.
    EXPECT_EQ(ComputeWorldPosition(world, hand), (Vector3{13, 0, 0}));
    world.Update(0.1f);
    EXPECT_EQ(world.Get<WorldTransform>(hand).Position(), (Vector3{13, 0, 0}));
    EXPECT_EQ(world.Get<Child>(top).size(), 1u);

    world.Add(arm, Parent{hand}); // a cycle of parents must not hang
    world.Update(0.1f);
    world.Add(arm, Parent{top});
    world.Update(0.1f);
    // The hand loses its parent and keeps its world position of 13, both in the direct computation
    // and after the update.
    world.Destroy(arm);
    EXPECT_EQ(ComputeWorldPosition(world, hand), (Vector3{13, 0, 0})) << "alone now, he stays where he was";
    world.Update(0.1f);
    EXPECT_EQ(world.Get<WorldTransform>(hand).Position(), (Vector3{13, 0, 0}));
    // Without a parent the local position is the world position, so this gives 1 and not 13.
    world.Edit<LocalTransform>(hand).Position = {1, 0, 0};
    world.Update(0.1f);
    EXPECT_EQ(world.Get<WorldTransform>(hand).Position(), (Vector3{1, 0, 0}));

    Entity leg = world.Create(LocalTransform{{0, 1, 0}}, WorldTransform{}, Parent{top});
    world.Update(0.1f);
    // The destroyed arm has left the list of children; only the new leg is in it.
    EXPECT_EQ(world.Get<Child>(top), Buffer<Child>{{leg}});
    // Only the parent is marked as changed here. The update must still carry this down, and the
    // leg moves from 10 to 20.
    world.Edit<LocalTransform>(top).Position.x = 20; // … but its child hasn't moved
    world.Update(0.1f);
    EXPECT_EQ(world.Get<WorldTransform>(leg).Position(), (Vector3{20, 1, 0}));
}

// Results are identical on one thread and on eight.
TEST(Walks, SpreadOverThreadsGiveTheSame) {
    World world("Test");
    std::vector<Entity> all;
    for (int i = 0; i < 5000; ++i) all.push_back(world.Create(Food{float(i)}, Sleeping{}));
    auto step = [&](auto mode) {
        // Present also visits entities whose Sleeping is off. From 1 a step gives 2.1, and 2 is no
        // multiple of 3, so the first run switches the bits off; without Present the second run
        // would visit none. The function touches only the components it is given, which lets
        // Parallel call it from several threads. Only the type of mode matters, and With<> adds no
        // condition.
        world.ForEach<decltype(mode), Present<Sleeping>>([](Food& food, Switch<Sleeping> sleeping) {
            food.Value = food.Value * 1.1f + 1;
            sleeping.Set(int(food.Value) % 3 == 0);
        });
    };
    auto result = [&] {
        std::vector<std::pair<float, bool>> values;
        for (Entity e : all) values.emplace_back(world.Get<Food>(e).Value, world.IsOn<Sleeping>(e));
        return values;
    };
    for (Entity e : all) world.Edit<Food>(e).Value = 1;
    step(With<>());
    auto once = result();
    // Puts the starting value back for the second run. The bits need no reset, as each step sets
    // them from the new value alone.
    for (Entity e : all) world.Edit<Food>(e).Value = 1;
    step(Parallel());
    EXPECT_EQ(result(), once);
    // With counts only entities whose bit is on, so it must agree with IsOn asked one by one. This
    // checks the bits written in parallel a second way.
    EXPECT_EQ((world.CountOf<With<Sleeping>>()),
              size_t(std::count_if(once.begin(), once.end(), [](auto& v) { return v.second; })));
}

} // namespace
