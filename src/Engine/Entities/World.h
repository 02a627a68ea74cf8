#pragma once
// The entity component system (ECS): entities with their components, the systems that run over them once a frame, and
// the command buffers that change them at fixed points of the frame.
//
//     World world("Test");
//     Entity hero = world.Create(Health{100}, PlayerTag{});
//     world.Edit<Health>(hero).Value -= 5;
//     world.ForEach<Without<PlayerTag>>([](Entity who, Health& health) { health.Value -= 1; });

#include "Engine/Base/Error.h"
#include "Engine/Base/Name.h"
#include "Engine/Entities/CommandBuffer.h"
#include "Engine/Entities/Query.h"
#include "Engine/Entities/Terms.h"

namespace Engine {

class Container;
class RootGroup;
class System;
class SystemList;

// Marks templates (prefabs), from which entities are copied. Queries see neither templates nor disabled entities unless
// they ask for them.
struct TemplateTag {};
struct DisabledTag {};
// On every existing entity. Managed by the world itself.
struct AliveTag {};
// Linked group: entities that are copied, destroyed, enabled and disabled together with this one. Usually the first is
// the entity itself.
struct LinkedEntity {
    using Kind = BufferElement;
    Entity Value;
    bool operator==(const LinkedEntity&) const = default;
};
// Name for debugging only.
struct EntityName {
    Engine::Name Value;
    REFLECT(EntityName, Value)
};

struct FrameTime {
    float Delta = 0;         // seconds of this frame or fixed step
    float UnscaledDelta = 0; // without slow motion
    double Elapsed = 0;      // seconds since the world was created
    uint64_t Frame = 0;
};

class World {
public:
    // With systems, Update runs them; their constructor parameters come from the container.
    explicit World(std::string name);
    World(std::string name, const SystemList& systems, Container* container = nullptr);
    ~World();
    World(const World&) = delete;

    // ---- Entities
    template<class... Components> Entity Create(Components&&... components) {
        Entity entity = CreateEmpty();
        if constexpr (sizeof...(Components) > 0) Add(entity, std::forward<Components>(components)...);
        return entity;
    }
    // Copies the entity and its linked group. References within the group point to the copies. Shared objects are
    // shared; TemplateTag and clean-up components aren't copied.
    Entity Instantiate(Entity source);
    // Destroys the linked group, too. An entity with clean-up components keeps these until they are removed.
    void Destroy(Entity entity);
    void DestroyAll();
    bool Exists(Entity entity) const { return Reaches(entity) && slots[entity.Index].State == Slot::Live; }
    // Disables or enables the entity and its linked group.
    void SetEnabled(Entity entity, bool enabled);
    bool IsEnabled(Entity entity) const;
    size_t Count() const;

    // ---- Components. On destroyed entities, changes do nothing and queries return false.
    // Overwrites an existing value. A new component is on; an existing one keeps its on/off bit.
    template<class Value> void Add(Entity entity, Value&& value) {
        if (!Exists(entity) || !Put(entity, std::forward<Value>(value))) return;
        lists[entity.Index].push_back(ComponentIdOf<ComponentOf<Value>>());
        disturbed = true;
    }
    template<class T> void Add(Entity entity) { Add(entity, StoredAs<T>()); }
    // Adds several components in the order given.
    template<class... Values>
    requires(sizeof...(Values) > 1) void Add(Entity entity, Values&&... values) {
        if constexpr ((std::is_trivially_copyable_v<StoredAs<ComponentOf<Values>>> && ...)) {
            // Trivial values run no code in between, so the entity's component list is written once.
            if (!Exists(entity)) return;
            std::array<ComponentId, sizeof...(Values)> fresh;
            size_t count = 0;
            ((fresh[count] = ComponentIdOf<ComponentOf<Values>>(), count += Put(entity, std::forward<Values>(values))),
             ...);
            lists[entity.Index].insert(lists[entity.Index].end(), fresh.begin(), fresh.begin() + count);
            if (count > 0) disturbed = true;
        } else {
            (Add(entity, std::forward<Values>(values)), ...);
        }
    }
    // Adds or overwrites, and sets the on/off bit.
    template<class Value> void AddSwitched(Entity entity, Value&& value, bool on) {
        using T = ComponentOf<Value>;
        static_assert(IsEnableable<T>);
        Add(entity, std::forward<Value>(value));
        Switch<T>(entity, on);
    }
    template<class T> void Remove(Entity entity) { Remove(entity, ComponentIdOf<T>()); }
    void Remove(Entity entity, ComponentId id);

    template<class T> bool Has(Entity entity) const { return Reaches(entity) && ColumnFor<T>().Has(entity.Index); }
    bool Has(Entity entity, ComponentId id) const { return Reaches(entity) && columns[id]->Has(entity.Index); }
    // True if the component is present and on.
    template<class T> bool IsOn(Entity entity) const { return Reaches(entity) && ColumnFor<T>().IsOn(entity.Index); }
    bool IsOn(Entity entity, ComponentId id) const { return Reaches(entity) && columns[id]->IsOn(entity.Index); }
    template<class T> void Switch(Entity entity, bool on) {
        static_assert(IsEnableable<T>);
        Switch(entity, *columns[ComponentIdOf<T>()], on);
    }
    void Switch(Entity entity, ComponentId id, bool on) {
        if (columns[id]->Type.IsEnableable) Switch(entity, *columns[id], on);
    }

    // Get never counts as a change, Edit always does. Both throw if the component is missing.
    template<class T> const auto& Get(Entity entity) const { return *Demand<T>(entity, Find<T>(entity)); }
    template<class T> auto& Edit(Entity entity) { return *Demand<T>(entity, TryEdit<T>(entity)); }
    // Null if it is missing. Ignores the on/off bit.
    template<class T> auto Find(Entity entity) const -> const Seen<T>* {
        return Has<T>(entity) ? &Unwrap<T>(ColumnFor<T>().At(entity.Index)) : nullptr;
    }
    template<class T> auto TryEdit(Entity entity) -> Seen<T>* {
        if (!Has<T>(entity)) return nullptr;
        Column& column = ColumnFor<T>();
        if (column.Tracked()) column.Stamp(entity.Index, version);
        return &Unwrap<T>(column.At(entity.Index));
    }
    // The entity's buffer, added if it is missing.
    template<class T> Buffer<T>& Ensure(Entity entity) {
        if (!Has<T>(entity)) Add(entity, Buffer<T>());
        return Edit<T>(entity);
    }
    template<class T> std::shared_ptr<T> Share(Entity entity) const {
        static_assert(IsSharedObject<T>);
        return Has<T>(entity) ? *reinterpret_cast<std::shared_ptr<T>*>(ColumnFor<T>().At(entity.Index)) : nullptr;
    }

    // ---- Queries. Parameters of the function select components, terms add conditions (Terms.h).
    template<class... Terms, class F> void ForEach(F&& f);
    template<class... Terms> size_t CountOf();
    template<class... Terms> bool Any();
    // The only matching entity. Several matches throw an Error; Single() also throws without a match.
    template<class... Terms> Entity Single();
    template<class... Terms> Entity SingleOrNone();
    // The matching entity if there is exactly one, else none.
    template<class... Terms> Entity OnlyOne();
    template<class T> const auto& GetSingle() { return Get<T>(Single<Present<T>>()); }
    template<class T> auto& EditSingle() { return Edit<T>(Single<Present<T>>()); }

    // ---- Frames
    void Update(float delta);
    const FrameTime& Time() const { return time; }
    float FixedDelta = 0; // length of the fixed step; 0: that of the frame
    float TimeScale = 1;
    template<class T> T* FindSystem() const { return static_cast<T*>(FindSystem(KeyOf<T>())); }
    RootGroup& Root() { return *root; }
    // A new command buffer, played back at that point of the frame.
    CommandBuffer& CommandsAt(TypeKey point);
    template<class Point> CommandBuffer& CommandsAt() { return CommandsAt(KeyOf<Point>()); }

    // The entity with the names of its components, for debugging.
    std::string Describe(Entity entity) const;

    const std::string Name;

    // ---- Internal
    Column& ColumnOf(ComponentId id) {
        if (columns[id] == &none) MakeColumn(id);
        return *columns[id];
    }
    template<class T> Column& ColumnFor() { return ColumnOf(ComponentIdOf<T>()); }
    template<class T> const Column& ColumnFor() const { return *columns[ComponentIdOf<T>()]; }
    Query& QueryFor(const void* place, QueryTerms (*terms)()); // the cached query of one place in the code
    Entity Reserve();                                          // an entity that a command will create
    void Bring(Entity reserved);                               // … creates it
    void GiveBack(Entity reserved);                            // … or frees it if the command was dropped
    void InstantiateInto(Entity reserved, Entity source);
    Entity EntityAt(uint32_t index) const { return {index, slots[index].Version}; }
    const std::byte* RawValue(Entity entity, ComponentId id) const {
        return Has(entity, id) ? columns[id]->At(entity.Index) : nullptr;
    }
    std::vector<Match>& Scratch() { return scratch; }
    std::vector<Match>& Matches() { return matches; }
    size_t BeginWalk() {
        if (matches.empty()) disturbed = false;
        return matches.size();
    }
    void EndWalk(size_t firstMatch) {
        matches.resize(firstMatch);
        if (firstMatch == 0 && !resting.empty()) ReuseResting();
    }
    uint32_t NextVersion() { return version++; }
    uint32_t Version() const { return version; }
    // True if components or entities came, went or were switched since the outermost loop began. Loops then match
    // again.
    bool Disturbed() const { return disturbed; }
    void SetTime(const FrameTime& value) { time = value; }
    const std::vector<ComponentId>& Components(Entity entity) const; // in the order in which they were added

private:
    struct Slot {
        enum : uint32_t { Free, Reserved, Live, Shell };
        uint32_t Version = 1, State = Free;
    };

    template<class T, class Pointer> Pointer Demand(Entity entity, Pointer found) const {
        if (!found) [[unlikely]]
            Missing(entity, ComponentIdOf<T>());
        return found;
    }
    [[noreturn]] void Missing(Entity entity, ComponentId id) const;
    template<class T> static Seen<T>& Unwrap(std::byte* at) {
        if constexpr (IsSharedObject<T>) {
            return **reinterpret_cast<std::shared_ptr<T>*>(at);
        } else {
            return *reinterpret_cast<Seen<T>*>(at);
        }
    }

    // Writes the component's value; true if the entity didn't have it.
    template<class Value> [[gnu::always_inline]] bool Put(Entity entity, Value&& value) {
        using T = ComponentOf<Value>;
        using Stored = StoredAs<T>;
        Column& column = ColumnFor<T>();
        const bool isNew = column.template Claim<IsEnableable<T>>(entity.Index);
        if constexpr (!IsTag<T>) {
            if (isNew) {
                new (column.template PlaceOf<sizeof(Stored)>(entity.Index)) Stored(std::forward<Value>(value));
            } else {
                *reinterpret_cast<Stored*>(column.At(entity.Index)) = std::forward<Value>(value);
            }
        }
        if ((isNew || !IsTag<T>)&&column.Tracked()) [[unlikely]]
            column.Stamp(entity.Index, version);
        return isNew;
    }

    // True for existing entities and for destroyed ones with clean-up components. Versions of free indices are never
    // handed out.
    bool Reaches(Entity entity) const {
        return entity.Index < slotCount && slotData[entity.Index].Version == entity.Version;
    }
    void Added(Entity entity, Column& column) {
        lists[entity.Index].push_back(column.Type.Id);
        Written(entity, column);
        disturbed = true;
    }
    void Written(Entity entity, Column& column) {
        if (column.Tracked()) column.Stamp(entity.Index, version);
    }
    void Switch(Entity entity, Column& column, bool on) {
        if (!Reaches(entity) || !column.Switch(entity.Index, on)) return;
        Written(entity, column);
        disturbed = true;
    }

    Entity CreateEmpty() {
        Entity entity = Reserve();
        Bring(entity);
        return entity;
    }
    void MakeColumn(ComponentId id);
    Entity SingleOf(const Query& query, bool mustExist) const;
    void CollectGroup(Entity entity, std::vector<Entity>& group);
    void CopyComponents(Entity from, Entity to);
    void DestroyAlone(Entity entity);
    void Release(uint32_t index);
    void ReuseResting();
    System* FindSystem(TypeKey key) const;

    bool disturbed = false;
    uint32_t version = 1;     // counts writes, for change detection
    Slot* slotData = nullptr; // points into `slots`
    uint32_t slotCount = 0;
    std::vector<Slot> slots;
    std::vector<std::vector<ComponentId>> lists;
    BitTree free;
    std::vector<uint32_t> resting; // indices freed during a loop, which must not meet the entities that reuse them
    Column none;
    std::array<Column*, MaxComponentTypes> columns;
    std::vector<std::unique_ptr<Column>> ownColumns;
    std::vector<Match> matches, scratch;
    std::vector<Entity> group, copies; // of the last copy or destruction; their memory is reused
    std::vector<Entity> copyOf;        // during a copy: the copies, by index of the original
    std::unordered_map<const void*, std::unique_ptr<Query>> queries;
    FrameTime time;
    std::unique_ptr<RootGroup> root;
};

} // namespace Engine

#include "Engine/Entities/Walk.h"
