// ECS world: entity handles, kinds of components, copies, clean-up, queries, and loops that change the world.

#include "Engine/Entities/System.h"
#include "Engine/Entities/Transform.h"

#include <gtest/gtest.h>

using namespace Engine;

namespace {

struct Health {
    float Value = 0;
};
struct EnemyTag {};
// Enableable gives the component a switch beside its value. Switched off, it stays on the entity,
// and its value can still be read and overwritten.
struct Burning {
    using Kind = Enableable;
    float Seconds = 0;
};
struct Hit {
    using Kind = BufferElement;
    Entity Who;
};
struct Trace {
    using Kind = Cleanup;
    int Id = 0;
};
// Who isn't named in REFLECT, yet CopiesPointAtCopies expects it to be redirected just like
// Others.
struct Target {
    Entity Who;
    std::vector<Entity> Others;
    REFLECT(Target, Others) // read by the search for contained entities
};
struct Title {
    std::string Text;
};
struct Brush {
    using Kind = SharedObject;
    int Strokes = 0;
    virtual ~Brush() = default;
};

// GoogleTest builds a new fixture for each test, so entity counts and indices start afresh and no
// test sees another's entities.
struct WorldTest : testing::Test {
    World world{"Test"};
};

TEST_F(WorldTest, AStaleHandleNeverReachesWhoTookItsPlace) {
    Entity old = world.Create(Health{5});
    world.Destroy(old);
    Entity next = world.Create(Health{7});
    // This asserts instead of expecting, because the checks below mean something only if the new
    // entity really sits in the old one's slot.
    ASSERT_EQ(next.Index, old.Index);

    // Changes through a stale handle are silently ignored. If one got through to next, its Health
    // would be 1 or gone instead of 7 at the end.
    world.Add(old, Health{1});
    world.Remove<Health>(old);
    world.Destroy(old);
    EXPECT_FALSE(world.Exists(old));
    EXPECT_FALSE(world.Has<Health>(old));
    EXPECT_EQ(world.Find<Health>(old), nullptr);
    // Find answers a missing component with null, Get with an exception.
    EXPECT_THROW(world.Get<Health>(old), Error);
    EXPECT_EQ(world.Get<Health>(next).Value, 7);
}

TEST_F(WorldTest, AddingAgainOverwritesDataAndLeavesTheSwitch) {
    // The text is long enough that a usual std::string keeps it on the heap, so overwriting it has
    // to go through a real assignment.
    Entity e = world.Create(Burning{3}, Title{"a title that is too long for any small text"});
    EXPECT_TRUE(world.IsOn<Burning>(e));
    world.Switch<Burning>(e, false);
    world.Add(e, Burning{9});
    EXPECT_FALSE(world.IsOn<Burning>(e));
    EXPECT_EQ(world.Get<Burning>(e).Seconds, 9);
    world.Add(e, Title{"new"});
    EXPECT_EQ(world.Get<Title>(e).Text, "new");
    // Still the two components from Create: the repeated Add calls replaced values and attached
    // nothing.
    EXPECT_EQ(world.Components(e).size(), 2u);
}

TEST_F(WorldTest, BuffersAreSetOrEnsured) {
    Entity e = world.Create(Buffer<Hit>{{NoEntity}, {NoEntity}});
    EXPECT_EQ(world.Ensure<Hit>(e).size(), 2u);
    // Add replaces the whole buffer, so the two elements are gone. Ensure keeps an existing buffer
    // and creates an empty one only where there is none.
    world.Add(e, Buffer<Hit>{});
    EXPECT_TRUE(world.Get<Hit>(e).empty());
    EXPECT_TRUE(world.Ensure<Hit>(world.Create()).empty());
}

TEST_F(WorldTest, TheDestroyedLeaveAShellWithTheirCleanup) {
    Entity e = world.Create(Health{1}, Trace{4}, DisabledTag{});
    world.Destroy(e);
    EXPECT_FALSE(world.Exists(e));
    EXPECT_FALSE(world.Has<Health>(e));
    std::vector<int> found;
    // Queries skip disabled entities by default, so finding the shell here also shows that its
    // DisabledTag is gone.
    world.ForEach([&](const Trace& trace) { found.push_back(trace.Id); }); // DisabledTag was removed, too
    EXPECT_EQ(found, std::vector{4});
    world.Destroy(e);        // does nothing
    world.Add(e, Health{2}); // does nothing
    EXPECT_FALSE(world.Has<Health>(e));
    // The handle still reaches the cleanup component although Exists is false. Removing the last
    // one frees the index, which the next Create takes.
    world.Remove<Trace>(e);
    EXPECT_FALSE(world.Has<Trace>(e));
    EXPECT_EQ(world.Create().Index, e.Index);
}

TEST_F(WorldTest, CopiesPointAtCopies) {
    Entity outside = world.Create(), root = world.Create(TemplateTag{}), part = world.Create(Burning{1}),
           deep = world.Create(DisabledTag{});
    world.Switch<Burning>(part, false);
    world.Add(root, Buffer<LinkedEntity>{{root}, {part}});
    world.Add(part, Buffer<LinkedEntity>{{part}, {deep}}); // a nested linked group
    // The groups above make root, part and deep one tree. In the copy, references into the tree
    // must lead to the new entities, while outside belongs to no group and stays as it is.
    world.Add(root, Target{part, {deep, outside, root}});
    auto brush = std::make_shared<Brush>();
    world.Add(root, brush);
    world.Add(root, Trace{1});

    Entity copy = world.Instantiate(root);
    const Target& target = world.Get<Target>(copy);
    EXPECT_TRUE(world.Exists(target.Who));
    EXPECT_NE(target.Who, part);
    EXPECT_NE(target.Others[0], deep);
    EXPECT_TRUE(world.Has<DisabledTag>(target.Others[0]));
    EXPECT_EQ(target.Others[1], outside);
    EXPECT_EQ(target.Others[2], copy);
    // TemplateTag and the cleanup component are left behind, but DisabledTag and the position of a
    // switch are copied along.
    EXPECT_FALSE(world.Has<TemplateTag>(copy));
    EXPECT_FALSE(world.Has<Trace>(copy));
    EXPECT_FALSE(world.IsOn<Burning>(target.Who));
    // The copy holds the same object, not a clone of it.
    EXPECT_EQ(world.Share<Brush>(copy), brush);

    // The handle is copied out first, because target refers to a component of the entity that is
    // destroyed next.
    Entity deepCopy = target.Others[0];
    // Destroying the copy follows the copied groups down to the nested level and leaves the
    // originals alone.
    world.Destroy(copy);
    EXPECT_FALSE(world.Exists(deepCopy));
    EXPECT_TRUE(world.Exists(deep));
}

TEST_F(WorldTest, QueriesAskForBitsAndMarkers) {
    Entity on = world.Create(Burning{}, Health{}), off = world.Create(Burning{}, Health{}),
           plain = world.Create(Health{});
    Entity asleep = world.Create(Burning{}, Health{}), prototype = world.Create(Burning{}, TemplateTag{});
    world.Switch<Burning>(off, false);
    world.SetEnabled(asleep, false);
    // Hands walk a callback that records entities in the order of the visit, so the lists below
    // check the order as well as the matches.
    auto collect = [&](auto&& walk) {
        std::vector<Entity> found;
        walk([&](Entity e) { found.push_back(e); });
        return found;
    };
    using List = std::vector<Entity>;
    EXPECT_EQ(collect([&](auto add) { world.ForEach([&](Entity e, const Burning&) { add(e); }); }), List{on});
    // Without also accepts a component that is switched off. Off, below, needs it to be there, so
    // plain drops out, and Present ignores the switch.
    EXPECT_EQ(collect([&](auto add) { world.ForEach<Without<Burning>>([&](Entity e, const Health&) { add(e); }); }),
              (List{off, plain}));
    EXPECT_EQ(collect([&](auto add) { world.ForEach<Off<Burning>>([&](Entity e) { add(e); }); }), List{off});
    EXPECT_EQ(collect([&](auto add) { world.ForEach<Present<Burning>>([&](Entity e, Burning&) { add(e); }); }),
              (List{on, off}));
    // The two options lift the default exclusion of disabled entities and templates. off is still
    // missing, because const Burning& asks for a component that is switched on.
    EXPECT_EQ(collect([&](auto add) {
                  world.ForEach<IncludeDisabled, IncludeTemplates>([&](Entity e, const Burning&) { add(e); });
              }),
              (List{on, asleep, prototype}));
    EXPECT_EQ(world.Single<Off<Burning>>(), off);
    EXPECT_THROW((world.Single<Present<Burning>>()), Error);
    EXPECT_EQ((world.SingleOrNone<With<EnemyTag>>()), NoEntity);
    EXPECT_EQ((world.OnlyOne<With<EnemyTag>>()), NoEntity);
    // OnlyOne gives NoEntity for none and for several alike, where Single throws.
    EXPECT_EQ((world.OnlyOne<Present<Burning>>()), NoEntity) << "there are two";
    EXPECT_EQ(world.OnlyOne<Off<Burning>>(), off);
}

// ForEach visits the entities that matched at its beginning, and skips those that no longer do.
TEST_F(WorldTest, AWalkMayChangeTheWorld) {
    std::vector<Entity> all;
    for (int i = 0; i < 200; ++i) all.push_back(world.Create(Health{float(i)}));
    int visited = 0;
    world.ForEach([&](Entity e, Health& health) {
        ++visited;
        // Read before the value is overwritten, since it serves as the index into all.
        int i = int(health.Value);
        // If the loop did reach one of these, i would be 1000 and all[i + 1] would lie outside the
        // vector.
        world.Create(Health{1000});                // too late for this loop
        if (i % 2 == 0) world.Destroy(all[i + 1]); // destroys the next entity, which is then skipped
        world.Add(e, EnemyTag{});
        health.Value = -1; // the reference stays valid
        if (i == 150) world.Remove<Health>(all[160]);
    });
    // The even ones from 0 to 158 make 80. Then 160 is skipped, so 161 is visited, and 162 to 198
    // add 19 more: 80 + 1 + 19 = 100.
    EXPECT_EQ(visited, 100); // every second one; 160 isn't visited, so its neighbour survives
    EXPECT_EQ(world.Get<Health>(all[0]).Value, -1);
}

TEST_F(WorldTest, AValueMayReturnWhileItEnds) {
    struct Stubborn {
        World* Home = nullptr;
        Entity Who;
        ~Stubborn() {
            // Home is cleared before Add, and the new value has none, so the destructor puts a
            // value back once and not again when that one ends.
            if (Home) std::exchange(Home, nullptr)->Add(Who, Stubborn{});
        }
        Stubborn() = default;
        // The source loses its Home, otherwise each moved-from temporary would add a value, too.
        Stubborn(Stubborn&& other) noexcept : Home(std::exchange(other.Home, nullptr)), Who(other.Who) {}
        Stubborn& operator=(Stubborn&& other) noexcept {
            std::swap(Home, other.Home);
            Who = other.Who;
            return *this;
        }
    };
    Entity e = world.Create();
    Stubborn value;
    value.Home = &world;
    value.Who = e;
    world.Add(e, std::move(value));
    world.Remove<Stubborn>(e);
    EXPECT_TRUE(world.Has<Stubborn>(e));
    // An empty Home shows that this is the value added by the destructor, not the removed one.
    EXPECT_EQ(world.Get<Stubborn>(e).Home, nullptr);
}

// Destructors of components may destroy other entities and create new ones.
TEST_F(WorldTest, ADestroyedEntityMayTurnTheWorldOver) {
    struct Cargo {
        std::shared_ptr<void> Held;
    };
    Entity e = world.Create(Health{5}, Title{}), other = world.Create(Health{7});
    // A shared_ptr made from nullptr and a deleter still calls the deleter when its last owner
    // ends. So this code runs in the middle of Destroy(e), where its own Remove and Destroy of e
    // must do no harm.
    world.Add(e, Cargo{std::shared_ptr<void>(nullptr, [&](void*) {
                  world.Remove<Health>(e);
                  for (int i = 0; i < 1000; ++i) world.Create(Health{1});
                  world.Destroy(e);
              })});
    world.Destroy(e);
    EXPECT_FALSE(world.Exists(e));
    // other and the 1000 new ones; e is counted neither here nor among those with Health.
    EXPECT_EQ(world.Count(), 1001u);
    EXPECT_EQ(world.CountOf<With<Health>>(), 1001u);
    EXPECT_EQ(world.Get<Health>(other).Value, 7);
    EXPECT_EQ(world.Get<Health>(world.Create(Health{3})).Value, 3);
}

} // namespace
