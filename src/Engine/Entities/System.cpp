/*
 * Builds the tree of systems of a world, runs it each frame and ends it. RootGroup merges the
 * built-in systems with those of the modules, and Place constructs them group by group, in the
 * order SortChildren finds. After Start, RunFrame goes down the tree: RunChildren calls Run on
 * each child, which checks the demands before updating, and a group's update runs its own
 * children. Playback points are ordinary systems in that order and play the command buffers taken
 * since their last turn.
 */
#include "Engine/Entities/System.h"

#include "Engine/Base/Log.h"
#include "Engine/Entities/Transform.h"

namespace Engine {

namespace {
// The default constructor of System reads this, so derived systems need not pass the world on. It
// is per thread, so worlds built on different threads don't disturb each other.
thread_local World* creating = nullptr; // set while a world constructs its systems

// Topological sort of a group's children: those marked First, the others, those marked Last, each sorted by Before and
// After. Ties keep the order of registration.
std::vector<size_t> SortChildren(const std::vector<const SystemList::Item*>& items) {
    // For each item, the indices that must come before it. Duplicates do no harm.
    std::vector<std::vector<size_t>> waitsFor(items.size());
    auto find = [&](TypeKey key) -> std::optional<size_t> {
        for (size_t i = 0; i < items.size(); ++i) {
            if (items[i]->Key == key) return i;
        }
        return std::nullopt;
    };
    for (size_t i = 0; i < items.size(); ++i) {
        for (size_t other = 0; other < items.size(); ++other) {
            if (items[other]->Order.Place < items[i]->Order.Place) waitsFor[i].push_back(other);
        }
        auto link = [&](TypeKey key, bool follows) {
            if (!key) return;
            auto other = find(key);
            // A neighbour outside this group has no effect, nor has one in another bucket, where
            // First and Last already decide.
            if (!other || items[*other]->Order.Place != items[i]->Order.Place) return;
            follows ? waitsFor[i].push_back(*other) : waitsFor[*other].push_back(i);
        };
        for (TypeKey key : items[i]->Order.Followed) link(key, true);
        for (TypeKey key : items[i]->Order.Preceded) link(key, false);
    }

    std::vector<size_t> order;
    std::vector<char> done(items.size());
    auto ready = [&](size_t i) {
        return std::all_of(waitsFor[i].begin(), waitsFor[i].end(), [&](size_t other) { return done[other]; });
    };
    // Each round starts again at index 0 and takes the first item that is ready, which keeps ties
    // in order of registration. If A, B and C are registered and A follows C, the result is B, C,
    // A.
    while (order.size() < items.size()) {
        size_t next = 0;
        while (next < items.size() && (done[next] || !ready(next))) ++next;
        if (next < items.size()) {
            done[next] = 1;
            order.push_back(next);
            continue;
        }
        // Only cycles are left: follow the dependencies back until a system repeats, to report it.
        size_t at = std::find(done.begin(), done.end(), 0) - done.begin();
        std::vector<size_t> path;
        while (std::find(path.begin(), path.end(), at) == path.end()) {
            path.push_back(at);
            // An unfinished predecessor is sure to exist, as otherwise the item would have been
            // ready.
            at = *std::find_if(waitsFor[at].begin(), waitsFor[at].end(), [&](size_t other) { return !done[other]; });
        }
        std::string ring(items[at]->Key->Name);
        // Systems that merely lead into the ring are left out: the path X, A, B with a return to A
        // is reported as "A after B after A".
        for (size_t i = std::find(path.begin(), path.end(), at) - path.begin() + 1; i < path.size(); ++i) {
            ring.append(" after ").append(items[path[i]]->Key->Name);
        }
        throw Error("Systems wait for each other in a ring: {0} after {1}", ring, items[at]->Key->Name);
    }
    return order;
}
} // namespace

// ---- System

System::System() : System(*creating) {}
System::System(World& world) : world(world) {}
System::~System() = default;

// The query is held by pointer, so the returned reference survives when the list grows.
Query& System::NewQueryFor(const void* place, const QueryTerms& terms) {
    return *queries.emplace_back(place, std::make_unique<Query>(world, terms)).second;
}

std::unique_ptr<Query> System::MakeDemand(QueryTerms (*terms)()) { return std::make_unique<Query>(world, terms()); }

void SystemList::Add(const Item& item) { items.push_back(item); }

bool System::DemandsMet() const {
    // IsIdle is the cheap test and Any the full walk. A system without demands always passes.
    auto met = [](const std::unique_ptr<Query>& query) { return !query->IsIdle() && query->Any(); };
    return std::ranges::all_of(demands, met);
}

void System::Run() {
    const bool may = DemandsMet();
    if (may != running) {
        // Set before the hook, so a hook that throws is not called again in the next frame.
        running = may;
        may ? OnStartRunning() : OnStopRunning();
    }
    if (may) OnUpdate();
}

void Group::RunChildren() {
    // Read once, so that switching it during a child's run can't pair a real end time with an
    // empty begin.
    const bool measuring = world.Root().Measuring;
    for (const std::unique_ptr<System>& child : children) {
        auto begin = measuring ? std::chrono::steady_clock::now() : std::chrono::steady_clock::time_point();
        try {
            child->Run();
        } catch (const std::exception& error) {
            // An error that repeats in every frame is logged once, and doesn't stop the other systems.
            std::vector<std::string>& told = child->complaints;
            // The limit of 20 different texts also stops errors whose message changes each time,
            // for instance through a number in it.
            if (told.size() < 20 && std::find(told.begin(), told.end(), error.what()) == told.end()) {
                Log::Error("[World] {0} failed: {1}", child->name, error.what());
                told.emplace_back(error.what());
            }
        }
        if (measuring)
            child->seconds += std::chrono::duration<double>(std::chrono::steady_clock::now() - begin).count();
    }
}

// ---- Points and steps of the frame

CommandBuffer& PlaybackPoint::Take() {
    // Reuses the last buffer if nothing was recorded in it: most systems are idle in most frames.
    if (!playing && !taken.empty() && taken.back()->Empty()) return *taken.back();
    // Played buffers wait in idle, so a new one is made only when none is left. During playback
    // the last buffer is never shared, as it may itself be about to play.
    if (idle.empty()) idle.push_back(std::make_unique<CommandBuffer>(world));
    taken.push_back(std::move(idle.back()));
    idle.pop_back();
    return *taken.back();
}

void PlaybackPoint::OnUpdate() {
    // Buffers taken during playback are played at the next one.
    const size_t count = taken.size();
    playing = true;
    // Goes by index up to the old count, because playing may call Take and make the list
    // reallocate.
    for (size_t i = 0; i < count; ++i) taken[i]->Play();
    playing = false;
    for (size_t i = 0; i < count; ++i) idle.push_back(std::move(taken[i]));
    // Buffers taken meanwhile move to the front and wait for the next turn.
    taken.erase(taken.begin(), taken.begin() + count);
}

// Children see the fixed step as their time; the frame's own time is put back for the systems
// after this group. With a FixedDelta of 0.02 and a TimeScale of 0.5 they get a Delta of 0.01 and
// an UnscaledDelta of 0.02.
void FixedStepGroup::OnUpdate() {
    const FrameTime frame = Time();
    if (world.FixedDelta > 0) {
        FrameTime step = frame;
        step.Delta = world.FixedDelta * world.TimeScale;
        step.UnscaledDelta = world.FixedDelta;
        world.SetTime(step);
    }
    RunChildren();
    world.SetTime(frame);
}

// ---- The whole

RootGroup::RootGroup(World& world, const SystemList& systems, Container* container) : Group(world) {
    name = "World";
    byKey[nullptr] = this;
    SystemList all;
    // Listed ahead of the modules' systems, so the built-in ones come first in a tie.
    all.Add<InitializationGroup, SimulationGroup, PresentationGroup, BeginInitialization, EndInitialization,
            BeginSimulation, FixedStepGroup, EndFixedStep, TransformGroup, LateSimulationGroup, EndSimulation,
            BeginPresentation>();
    RegisterTransforms(all);
    std::vector<SystemList::Item> items;
    for (const SystemList* list : {&std::as_const(all), &systems}) {
        for (const SystemList::Item& item : list->Items()) {
            // The same key from the same file is one system added twice, and the first entry
            // stays. Items for another world are not kept, so they can't clash here.
            auto known = std::ranges::find(items, item.Key, &SystemList::Item::Key);
            if (known == items.end()) {
                if (item.OnlyIn.empty() || item.OnlyIn == world.Name) items.push_back(item);
            } else if (known->File != item.File) {
                throw Error("{0} is added by {1} and by {2}. If these are two systems, give one another name or an "
                            "unnamed namespace; if they are one, add it once.",
                            item.Key->Name, known->File, item.File);
            }
        }
    }
    // The previous value is put back afterwards, also on an error, so a system's constructor may
    // build another world without losing its own.
    World* outer = std::exchange(creating, &world);
    try {
        Place(items, container);
    } catch (...) {
        creating = outer;
        throw;
    }
    creating = outer;
}

void RootGroup::Place(std::span<const SystemList::Item> items, Container* container) {
    // A system is left out if its group belongs to another world; an unregistered group is an error.
    auto exists = [&](TypeKey key) {
        return key == KeyOf<void>() ||
               std::any_of(items.begin(), items.end(), [&](const auto& item) { return item.Key == key; });
    };
    // Checked ahead of any construction: a group missing from the items, also one dropped through
    // OnlyIn, throws before the first system exists.
    for (const SystemList::Item& item : items) {
        if (!exists(item.Order.Group))
            throw Error("{0} belongs into {1}, which this world does not have", item.Key->Name, item.Order.Group->Name);
    }
    // Groups are created before their children, starting at the root.
    std::vector<TypeKey> groups{KeyOf<void>()};
    byKey[KeyOf<void>()] = this;
    // A queue that grows while it is read, hence the index. Every system is queued, and those
    // without members are passed over.
    for (size_t next = 0; next < groups.size(); ++next) {
        std::vector<const SystemList::Item*> members;
        for (const SystemList::Item& item : items) {
            if (item.Order.Group == groups[next]) members.push_back(&item);
        }
        if (members.empty()) continue;
        auto* parent = dynamic_cast<Group*>(byKey[groups[next]]);
        if (!parent) throw Error("{0} belongs into {1}, which is no group", members[0]->Key->Name, groups[next]->Name);
        for (size_t i : SortChildren(members)) {
            std::unique_ptr<System> system = members[i]->Make(container);
            // Name and key are set after construction, so a constructor can't use them yet.
            system->name = members[i]->Key->Name;
            system->key = members[i]->Key;
            byKey[system->key] = system.get();
            // This is the order of construction, not of execution: all members of the root come
            // before the members of InitializationGroup. The pointers don't own; the parent's
            // children do.
            inOrder.push_back(system.get());
            parent->children.push_back(std::move(system));
            groups.push_back(members[i]->Key);
        }
    }
}

void RootGroup::Start() {
    // Groups come before their members. An error is not caught here and ends the start.
    for (System* system : inOrder) system->OnCreate();
}

void RootGroup::RunFrame() {
    // Adds 1 for a measured frame and 0 otherwise, as the divisor for the averages in
    // DescribeOrder.
    measuredFrames += Measuring;
    RunChildren();
}

// Tells the running systems to stop, then all to clean up, each time in reverse order of
// construction, so members come before their group. The systems are freed only after this body, so
// hooks can still reach each other. Errors are logged because one that left a destructor would end
// the program.
RootGroup::~RootGroup() {
    auto call = [](System& system, void (System::*hook)()) {
        try {
            (system.*hook)();
        } catch (const std::exception& error) {
            Log::Error("[World] {0} failed at its end: {1}", system.name, error.what());
        }
    };
    for (size_t i = inOrder.size(); i-- > 0;) {
        if (std::exchange(inOrder[i]->running, false)) call(*inOrder[i], &System::OnStopRunning);
    }
    for (size_t i = inOrder.size(); i-- > 0;) call(*inOrder[i], &System::OnDestroy);
}

System* RootGroup::Find(TypeKey key) const {
    auto found = byKey.find(key);
    return found == byKey.end() ? nullptr : found->second;
}

// The cast is not checked at run time, so the key must be that of a PlaybackPoint.
PlaybackPoint& RootGroup::Point(TypeKey key) const {
    System* point = Find(key);
    if (!point) throw Error("A frame has no point {0}", key->Name);
    return static_cast<PlaybackPoint&>(*point);
}

std::string RootGroup::DescribeOrder() const {
    std::string text;
    auto describe = [&](auto&& self, const Group& group, int depth) -> void {
        for (const std::unique_ptr<System>& child : group.Children()) {
            text.append(depth * 2, ' ').append(child->name);
            // Average per measured frame: 0.012 seconds over 6 frames show as 2.000 ms. A group's
            // time includes its children, so the lines don't add up to a total.
            if (Measuring) text += Format("  {0:0.000} ms", child->seconds * 1000 / std::max(1, measuredFrames));
            text += '\n';
            if (auto* inner = dynamic_cast<const Group*>(child.get())) self(self, *inner, depth + 1);
        }
    };
    describe(describe, *this, 0);
    return text;
}

} // namespace Engine
