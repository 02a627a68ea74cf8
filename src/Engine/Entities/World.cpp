/*
 * Keeps the entities, component columns and cached queries of one world. A slot holds the state
 * and version of an index, `lists` names the components an entity has, and the columns hold the
 * values, so lists and columns must be kept in step. An entity goes from reserved to live, becomes
 * a shell when destroyed, and is free once no component remains. Bringing and destroying entities
 * and removing components set `disturbed`, which makes running loops match again. Destructors may
 * call back into the world, so slots and lists are looked up anew after them.
 */
#include "Engine/Entities/World.h"

#include "Engine/Base/Clock.h"
#include "Engine/Base/Log.h"
#include "Engine/Entities/System.h"

namespace Engine {

namespace {
const ComponentType noType;

std::vector<ComponentType>& Types() {
    // The first element is a placeholder, so registered ids start at 1.
    static std::vector<ComponentType> types(1);
    return types;
}
} // namespace

ComponentId Detail::Register(ComponentType type) {
    std::vector<ComponentType>& types = Types();
    assert(types.size() < MaxComponentTypes);
    if (types.capacity() < MaxComponentTypes) types.reserve(MaxComponentTypes); // references to elements stay valid
    type.Id = static_cast<ComponentId>(types.size());
    types.push_back(type);
    return type.Id;
}
const ComponentType& ComponentType::Of(ComponentId id) { return Types()[id]; }
ComponentId ComponentType::Count() { return static_cast<ComponentId>(Types().size()); }

void Detail::Require(QueryTerms& terms, ComponentId id, bool mustBeOn) {
    // Without and Changed don't count as mentioned: `Changed<Health>` with a `const Health&`
    // parameter still adds With.
    auto speaksOf = [&](const std::vector<ComponentId>& list) {
        return std::find(list.begin(), list.end(), id) != list.end();
    };
    if (speaksOf(terms.With) || speaksOf(terms.Present) || speaksOf(terms.Off)) return;
    (mustBeOn ? terms.With : terms.Present).push_back(id);
}

// ---- World

World::World(std::string name) : World(std::move(name), SystemList()) {}

World::World(std::string name, const SystemList& systems, Container* container)
    : Name(std::move(name)), slots(1), lists(1), none(noType) {
    // Component types without a column yet share the empty one, so lookups need no null check.
    columns.fill(&none);
    root = std::make_unique<RootGroup>(*this, systems, container);
    root->Start();
}

World::~World() {
    // Systems are destroyed first, then components, whose destructors may still use the world.
    root.reset();
    DestroyAll();
    queries.clear();
}

void World::MakeColumn(ComponentId id) {
    ownColumns.push_back(std::make_unique<Column>(ComponentType::Of(id)));
    columns[id] = ownColumns.back().get();
}

Query& World::QueryFor(const void* place, QueryTerms (*terms)()) {
    // Held by pointer, so the returned reference stays valid when further queries are added.
    std::unique_ptr<Query>& query = queries[place];
    if (!query) query = std::make_unique<Query>(*this, terms());
    return *query;
}

Entity World::SingleOf(const Query& query, bool mustExist) const {
    size_t count = query.Count();
    if (count > 1 || (count == 0 && mustExist))
        throw Error("{0} entities {1}, where one was expected", count, query.Describe());
    return count ? query.First() : NoEntity;
}

// ---- Life of an entity

Entity World::Reserve() {
    uint32_t index;
    if (auto lowest = free.First()) {
        index = *lowest;
        free.Clear(index);
    } else {
        index = static_cast<uint32_t>(slots.size());
        slots.emplace_back();
        // The vector may have moved, so the copies of its address and size are renewed.
        slotData = slots.data();
        slotCount = index + 1;
        lists.emplace_back().reserve(24);
    }
    slots[index].State = Slot::Reserved;
    return {index, slots[index].Version};
}

void World::Bring(Entity reserved) {
    slots[reserved.Index].State = Slot::Live;
    ColumnFor<AliveTag>().Take(reserved.Index);
    disturbed = true;
}

void World::GiveBack(Entity reserved) { Release(reserved.Index); }

void World::Release(uint32_t index) {
    slots[index].State = Slot::Free;
    // Handles with the old version no longer fit the slot. While a loop runs, `matches` isn't
    // empty and the index rests, so that the loop can't meet a new entity under an index it has
    // collected.
    ++slots[index].Version;
    if (matches.empty()) {
        free.Set(index);
    } else {
        resting.push_back(index);
    }
}

void World::ReuseResting() {
    for (uint32_t index : resting) free.Set(index);
    resting.clear();
}

size_t World::Count() const { return ColumnFor<AliveTag>().Count(); }

void World::CollectGroup(Entity entity, std::vector<Entity>& group) {
    // Skipping entities already in the group also ends cycles of links. The given entity comes
    // first, and its links follow depth first.
    if (!Exists(entity) || std::find(group.begin(), group.end(), entity) != group.end()) return;
    group.push_back(entity);
    if (const Buffer<LinkedEntity>* linked = Find<LinkedEntity>(entity)) {
        for (LinkedEntity member : *linked) CollectGroup(member.Value, group);
    }
}

void World::Destroy(Entity entity) {
    if (!Exists(entity)) return;
    if (!Has<LinkedEntity>(entity)) return DestroyAlone(entity);
    // Destructors of components may destroy other entities, which needs a list of its own.
    std::vector<Entity> members = std::exchange(group, {});
    members.clear();
    CollectGroup(entity, members);
    for (Entity member : members) DestroyAlone(member);
    group = std::move(members);
}

void World::DestroyAlone(Entity entity) {
    if (!Exists(entity)) return; // a destructor may have destroyed it already
    uint32_t index = entity.Index;
    // A shell no longer exists, but its remaining components can still be reached, which the loop
    // below and Remove rely on.
    slots[index].State = Slot::Shell;
    ColumnFor<AliveTag>().Remove(index);
    disturbed = true;

    std::erase_if(lists[index], [&](ComponentId id) {
        Column& column = *columns[id];
        if (column.EndsSilently) column.Free(index);
        return column.EndsSilently;
    });
    // Destructors may change the world: `lists` may be reallocated, and this entity may lose further components.
    for (size_t i = lists[index].size(); i-- > 0 && Reaches(entity);) {
        std::vector<ComponentId>& list = lists[index];
        // The list may have shrunk to i or less meanwhile. Cleanup components stay and keep the
        // shell until Remove takes the last one.
        if (i >= list.size() || columns[list[i]]->Type.IsCleanup) continue;
        Column& column = *columns[list[i]];
        list.erase(list.begin() + i);
        column.Remove(index);
    }
    if (Reaches(entity) && lists[index].empty()) Release(index);
}

void World::DestroyAll() {
    // The size is read anew each time, so entities that destructors append are covered too. Index
    // 0 belongs to no entity.
    for (uint32_t index = 1; index < slots.size(); ++index) {
        DestroyAlone(EntityAt(index));
        // Still a shell, so cleanup components are left. Removing the last one releases the slot.
        if (slots[index].State != Slot::Shell) continue;
        while (!lists[index].empty()) Remove(EntityAt(index), lists[index].back());
    }
}

bool World::IsEnabled(Entity entity) const { return Exists(entity) && !Has<DisabledTag>(entity); }

void World::SetEnabled(Entity entity, bool enabled) {
    std::vector<Entity> group;
    CollectGroup(entity, group);
    for (Entity member : group) {
        if (enabled) {
            Remove<DisabledTag>(member);
        } else {
            Add<DisabledTag>(member);
        }
    }
}

void World::Remove(Entity entity, ComponentId id) {
    if (!Reaches(entity) || !columns[id]->Has(entity.Index)) return;
    std::vector<ComponentId>& list = lists[entity.Index];
    list.erase(std::find(list.begin(), list.end(), id));
    disturbed = true;
    // A destructor may make `lists` grow and move, so `list` must not be used after this call.
    columns[id]->Remove(entity.Index);
    if (id == ComponentIdOf<DisabledTag>()) {
        // Re-enabled entities count as changed, so that requests made while they were disabled are served.
        for (ComponentId other : lists[entity.Index]) Written(entity, *columns[other]);
    }
    // The last component of a shell frees its index. The version tells whether a destructor has
    // led to its release already.
    if (lists[entity.Index].empty() && slots[entity.Index].Version == entity.Version &&
        slots[entity.Index].State == Slot::Shell) {
        Release(entity.Index);
    }
}

// ---- Copies

Entity World::Instantiate(Entity source) {
    if (!Exists(source)) return NoEntity;
    Entity copy = Reserve();
    InstantiateInto(copy, source);
    return copy;
}

void World::InstantiateInto(Entity reserved, Entity source) {
    // The source may have gone since the copy was reserved.
    if (!Exists(source)) return GiveBack(reserved);
    group.clear();
    CollectGroup(source, group);
    if (copyOf.size() < slots.size() + group.size()) copyOf.resize(slots.size() + group.size());
    copies.clear();
    // All copies exist before the first component is copied, so references inside the group can be
    // redirected in any order. If 4 and 7 are copied to 9 and 10, a Parent in 7 that names 4
    // becomes one in 10 that names 9.
    for (Entity member : group) {
        Entity copy = member == source ? reserved : Reserve();
        Bring(copy);
        copies.push_back(copy);
        copyOf[member.Index] = copy;
    }
    for (size_t i = 0; i < group.size(); ++i) CopyComponents(group[i], copies[i]);
    // Cleared, or a later copy would redirect references to the entities of this one.
    for (Entity member : group) copyOf[member.Index] = NoEntity;
}

void World::CopyComponents(Entity from, Entity to) {
    struct Redirect {
        World* world;
        static void Visit(void* context, Entity& entity) {
            World& world = *static_cast<Redirect*>(context)->world;
            // An outdated handle can carry the index of a member, so Exists sorts it out.
            // References to entities outside the group stay as they are.
            if (entity.Index >= world.copyOf.size() || !world.Exists(entity)) return;
            if (Entity copy = world.copyOf[entity.Index]) entity = copy;
        }
    } redirect{this};

    const ComponentId templateMarker = ComponentIdOf<TemplateTag>();
    for (ComponentId id : lists[from.Index]) {
        Column& column = *columns[id];
        const ComponentType& type = column.Type;
        // Leaving out the template tag makes the copy of a template an ordinary entity.
        if (id == templateMarker || type.IsCleanup) continue;
        if (type.Size && !type.Copy) {
            Log::Error("[World] A {0} cannot be copied; the copy of {1} goes without", type.Name, from.Index);
            continue;
        }
        bool on = column.IsOn(from.Index);
        void* place = column.Take(to.Index);
        if (type.Size) {
            type.Copy(place, column.At(from.Index));
            if (type.VisitEntities) type.VisitEntities(place, &redirect, &Redirect::Visit);
        }
        if (!on) column.Switch(to.Index, false);
        Added(to, column);
    }
}

// ---- Looking at it

const std::vector<ComponentId>& World::Components(Entity entity) const {
    // List 0 belongs to no entity and is empty, so it answers for those that have gone.
    return lists[Reaches(entity) ? entity.Index : 0];
}

void World::Missing(Entity entity, ComponentId id) const {
    if (!Reaches(entity))
        throw Error("Entity {0} has gone; its {1} was asked for", entity.Index, ComponentType::Of(id).Name);
    throw Error("Entity {0} has no {1}", entity.Index, ComponentType::Of(id).Name);
}

std::string World::Describe(Entity entity) const {
    const EntityName* name = Find<EntityName>(entity);
    std::string text = Format("#{0} {1}", entity.Index, name ? name->Value.View() : "");
    if (!Exists(entity)) text += " (gone)";
    for (ComponentId id : Components(entity)) {
        text.append("\n  ").append(ComponentType::Of(id).Name);
        if (!IsOn(entity, id)) text += " (off)";
    }
    return text;
}

// ---- Frames

void World::Update(float delta) {
    time.UnscaledDelta = delta;
    // With a delta of 0.02, a TimeScale of 0.5 and a clock scale of 1, Delta is 0.01 while
    // UnscaledDelta stays 0.02. The times are set before the frame runs, so systems see the new
    // ones.
    time.Delta = delta * TimeScale * Clock::TimeScale();
    time.Elapsed += time.Delta;
    ++time.Frame;
    root->RunFrame();
}

System* World::FindSystem(TypeKey key) const { return root->Find(key); }

CommandBuffer& World::CommandsAt(TypeKey point) { return root->Point(point).Take(); }

} // namespace Engine
