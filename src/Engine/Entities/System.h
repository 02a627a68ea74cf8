#pragma once
// Base class of all ECS systems; `OnUpdate` runs once a frame. A system names its group and its neighbours, from which
// the order is computed once. Idle systems cost next to nothing, so they need no check of their own.
//
//     // Lets one frame pass for every running duration.
//     struct CountdownDurationSystem final : System {
//         static constexpr auto Order = In<AbilityVisualEffectGroup>.Before<NotifySystem>();
//
//         void OnUpdate() override {
//             ForEach([delta = Time().Delta](Duration& duration, Switch<Duration> running) {
//                 duration.Value -= delta;
//                 if (duration.Value <= 0) running.Off();
//             });
//         }
//     };
//
// The module registers it with `systems.Add<CountdownDurationSystem, …>();`. Constructor parameters are injected
// services.

#include "Engine/Entities/World.h"

#include <source_location>

namespace Engine {

class Container;
struct SimulationGroup;

// Position of a system in its group. Names of systems in other groups have no effect.
struct SystemOrder {
    enum Bucket : uint8_t { InFront, Between, AtEnd };
    static constexpr size_t Most = 8;

    TypeKey Group = nullptr;
    std::array<TypeKey, Most> Followed{}, Preceded{};
    Bucket Place = Between;

    template<class... Others> constexpr SystemOrder After() const {
        return With(&SystemOrder::Followed, {KeyOf<Others>()...});
    }
    template<class... Others> constexpr SystemOrder Before() const {
        return With(&SystemOrder::Preceded, {KeyOf<Others>()...});
    }
    // Several systems can be First or Last; these are sorted among themselves.
    constexpr SystemOrder First() const { return At(InFront); }
    constexpr SystemOrder Last() const { return At(AtEnd); }

private:
    constexpr SystemOrder At(Bucket place) const {
        SystemOrder order = *this;
        order.Place = place;
        return order;
    }
    constexpr SystemOrder With(std::array<TypeKey, Most> SystemOrder::*list,
                               std::initializer_list<TypeKey> keys) const {
        SystemOrder order = *this;
        size_t next = 0;
        while ((order.*list)[next]) ++next;
        for (TypeKey key : keys) (order.*list)[next++] = key;
        return order;
    }
};
template<class Group> inline constexpr SystemOrder In{KeyOf<Group>()};

class System {
public:
    System(); // only works while a world constructs its systems
    explicit System(World& world);
    virtual ~System();
    System(const System&) = delete;

    virtual void OnCreate() {}
    virtual void OnStartRunning() {} // before the first update, and again after each stop
    virtual void OnUpdate() {}
    virtual void OnStopRunning() {}
    virtual void OnDestroy() {}

protected:
    template<class... Terms, class F> void ForEach(F&& f) {
        using Function = std::remove_cvref_t<F>;
        using Signature = Detail::Signature<Function>;
        Query& query = QueryFor(&Detail::PlaceOf<Function, Terms...>, &Signature::template MakeTerms<Terms...>);
        Signature::template Visit<(std::is_same_v<Terms, Parallel> || ...), Function>(world, query, f);
    }
    // A new command buffer, played back at that point of the frame: BeginInitialization, EndInitialization,
    // BeginSimulation, EndFixedStep, EndSimulation or BeginPresentation. Take one per update.
    template<class Point> CommandBuffer& Commands() { return world.CommandsAt<Point>(); }
    const FrameTime& Time() const { return world.Time(); }

    // For OnCreate: the system runs only while some entity has all these components, on or off. Several calls must all
    // be met.
    template<class... T> void Require() {
        demands.push_back(MakeDemand(&Detail::Signature<void()>::MakeTerms<Present<T...>>));
    }

    World& world;

private:
    friend class Group;
    friend class RootGroup;

    Query& QueryFor(const void* place, QueryTerms (*terms)()) {
        for (auto& [known, query] : queries) {
            if (known == place) return *query;
        }
        return NewQueryFor(place, terms());
    }
    Query& NewQueryFor(const void* place, const QueryTerms& terms);
    std::unique_ptr<Query> MakeDemand(QueryTerms (*terms)());
    bool DemandsMet() const;
    void Run();

    std::string_view name;
    TypeKey key = nullptr;
    std::vector<std::pair<const void*, std::unique_ptr<Query>>> queries;
    std::vector<std::unique_ptr<Query>> demands;
    bool running = false;
    std::vector<std::string> complaints; // errors that were logged already
    double seconds = 0;                  // total run time, while RootGroup::Measuring is on
};

// A system that runs its children one after the other.
class Group : public System {
public:
    using System::System;
    void OnUpdate() override {
        if (ShouldRun()) RunChildren();
    }
    void RunChildren();
    std::span<const std::unique_ptr<System>> Children() const { return children; }

protected:
    // While it returns false, the children don't run.
    virtual bool ShouldRun() { return true; }

private:
    friend class RootGroup;
    std::vector<std::unique_ptr<System>> children;
};

// List of the systems of a world, filled by the modules.
class SystemList {
public:
    struct Item {
        TypeKey Key;
        SystemOrder Order;
        std::string_view OnlyIn; // name of the only world that gets it; empty: all worlds
        std::unique_ptr<System> (*Make)(Container*);
        std::string_view File; // source file that registered it
    };

    // The source file detects name clashes: two systems of the same name in unnamed namespaces would silently become
    // one.
    template<class... Systems> SystemList& Add(std::source_location from = std::source_location::current()) {
        (Add(Describe<Systems>(from.file_name())), ...);
        return *this;
    }
    std::span<const Item> Items() const { return items; }

private:
    template<class T> static Item Describe(std::string_view file);
    void Add(const Item& item);

    std::vector<Item> items;
};

// One of the six points of a frame at which command buffers are played back.
class PlaybackPoint : public System {
public:
    CommandBuffer& Take(); // valid until it is played
    void OnUpdate() override;

private:
    std::vector<std::unique_ptr<CommandBuffer>> taken, idle;
    bool playing = false;
};

// ---- Groups of the frame
struct InitializationGroup;
struct PresentationGroup;

struct SimulationGroup : Group {
    static constexpr auto Order = In<void>.After<InitializationGroup>();
};
struct InitializationGroup : Group {
    static constexpr auto Order = In<void>;
};
struct PresentationGroup : Group {
    static constexpr auto Order = In<void>.After<SimulationGroup>();
};

struct BeginInitialization : PlaybackPoint {
    static constexpr auto Order = In<InitializationGroup>.First();
};
struct EndInitialization : PlaybackPoint {
    static constexpr auto Order = In<InitializationGroup>.Last();
};

struct BeginSimulation : PlaybackPoint {
    static constexpr auto Order = In<SimulationGroup>.First();
};
// The fixed step runs once a frame and is as long as the frame, unless World::FixedDelta is set.
struct FixedStepGroup : Group {
    static constexpr auto Order = In<SimulationGroup>.First().After<BeginSimulation>();
    void OnUpdate() override;
};
struct EndFixedStep : PlaybackPoint {
    static constexpr auto Order = In<FixedStepGroup>.Last();
};
struct TransformGroup : Group {
    static constexpr auto Order = In<SimulationGroup>.First().After<FixedStepGroup>();
};
struct EndSimulation : PlaybackPoint {
    static constexpr auto Order = In<SimulationGroup>.Last();
};
struct LateSimulationGroup : Group {
    static constexpr auto Order = In<SimulationGroup>.Last().Before<EndSimulation>();
};

struct BeginPresentation : PlaybackPoint {
    static constexpr auto Order = In<PresentationGroup>.First();
};

class RootGroup : public Group {
public:
    RootGroup(World& world, const SystemList& systems, Container* container);
    ~RootGroup();
    void Start(); // calls OnCreate of all systems, once all are constructed
    void RunFrame();

    System* Find(TypeKey key) const;
    PlaybackPoint& Point(TypeKey key) const;

    // Measures the run time of each system.
    bool Measuring = false;
    // All systems in execution order, one per line, with their share of the time if it was measured.
    std::string DescribeOrder() const;

private:
    void Place(std::span<const SystemList::Item> items, Container* container);

    std::unordered_map<TypeKey, System*> byKey;
    std::vector<System*> inOrder; // in order of construction
    int measuredFrames = 0;
};

} // namespace Engine

#include "Engine/Inject/Container.h"

namespace Engine {

template<class T> SystemList::Item SystemList::Describe(std::string_view file) {
    Item item{KeyOf<T>(), In<SimulationGroup>, {}, nullptr, file};
    if constexpr (requires { T::Order; }) item.Order = T::Order;
    if constexpr (requires { T::OnlyIn; }) item.OnlyIn = T::OnlyIn;
    item.Make = [](Container* container) -> std::unique_ptr<System> {
        if constexpr (std::is_default_constructible_v<T>) {
            return std::make_unique<T>();
        } else {
            if (!container) throw Error("{0} needs services, but its world has none", TypeName<T>());
            return container->CreateUnique<T>();
        }
    };
    return item;
}

} // namespace Engine
