// Computes the trigger events of a fixed step.
//
// Pairs are identified by their entities, even if their colliders were replaced; a destroyed partner causes an Exit.
// ForEach visits entities in ascending order, so the contacts of this step and of the last one are sorted alike and can
// be compared in one pass.

#include "Engine/Entities/System.h"
#include "Engine/Entities/Transform.h"
#include "Engine/Physics/BroadPhase.h"
#include "Engine/Physics/Physics.h"

namespace Engine {

namespace {

struct TriggerEventSystem final : System {
    static constexpr auto Order = In<FixedStepGroup>.First();

    struct Body {
        Entity Who;
        PlacedCollider Shape;
        bool Listens; // a trigger with an event buffer
    };
    struct Contact {
        StatefulTriggerEvent Event;
        bool TellA, TellB;

        auto Key() const { return std::pair(Event.EntityA, Event.EntityB); }
    };

    void OnUpdate() override {
        CollectBodies();
        std::swap(contacts, before);
        contacts.clear();
        for (auto [a, b] : broadPhase.Find(boxes)) {
            const Body &first = bodies[a], &second = bodies[b];
            if (auto keys = Overlap(first.Shape, second.Shape)) {
                contacts.push_back({{first.Who, second.Who, int32_t(a), int32_t(b), keys->KeyA, keys->KeyB},
                                    first.Listens,
                                    second.Listens});
            }
        }
        assert(std::is_sorted(contacts.begin(), contacts.end(), [](auto& a, auto& b) { return a.Key() < b.Key(); }));

        // Remembers the triggers with events: one that is no trigger any more must still lose its events.
        std::swap(told, toldBefore);
        told.clear();
        for (Entity who : toldBefore) Clear(who);
        Compare();
        for (Entity who : toldBefore) SetTag(who);
        ForEach<Present<OnStatefulTriggerTag>>([](const PhysicsCollider& collider,
                                                  const Buffer<StatefulTriggerEvent>& events,
                                                  Switch<OnStatefulTriggerTag> tag) {
            if (collider.Response == CollisionResponse::RaiseTriggerEvents) tag.Set(!events.empty());
        });
    }

    void CollectBodies() {
        bodies.clear();
        boxes.clear();
        ForEach([&](Entity who, const PhysicsCollider& collider, const PhysicsBody* body,
                    const Buffer<StatefulTriggerEvent>* events) {
            if (collider.Response == CollisionResponse::None) return;
            const bool listens = events && collider.Response == CollisionResponse::RaiseTriggerEvents;
            if (listens && !events->empty()) Clear(who);
            Body& added = bodies.emplace_back(who, PlacedCollider(collider, ComputeWorldMatrix(world, who)), listens);
            const bool moves = body && body->Motion != MotionType::Static;
            boxes.push_back({added.Shape.Bounds, collider.BelongsTo, collider.CollidesWith, moves, listens});
        });
    }

    void Compare() {
        auto old = before.begin();
        for (Contact& contact : contacts) {
            for (; old != before.end() && old->Key() < contact.Key(); ++old) Tell(*old, StatefulEventState::Exit);
            const bool known = old != before.end() && old->Key() == contact.Key();
            if (known) ++old;
            Tell(contact, known ? StatefulEventState::Stay : StatefulEventState::Enter);
        }
        for (; old != before.end(); ++old) Tell(*old, StatefulEventState::Exit);
    }

    void Tell(Contact& contact, StatefulEventState state) {
        contact.Event.State = state;
        if (contact.TellA) Append(contact.Event.EntityA, contact.Event);
        if (contact.TellB) Append(contact.Event.EntityB, contact.Event);
    }
    void Append(Entity who, const StatefulTriggerEvent& event) {
        auto* events = world.TryEdit<StatefulTriggerEvent>(who);
        if (!events) return;
        if (events->empty()) told.push_back(who);
        events->push_back(event);
    }
    void Clear(Entity who) {
        if (auto* events = world.TryEdit<StatefulTriggerEvent>(who)) events->clear();
    }
    void SetTag(Entity who) {
        const auto* events = world.Find<StatefulTriggerEvent>(who);
        if (world.Has<OnStatefulTriggerTag>(who)) world.Switch<OnStatefulTriggerTag>(who, events && !events->empty());
    }

    std::vector<Body> bodies;
    std::vector<BroadPhase::Item> boxes;
    BroadPhase broadPhase;
    std::vector<Contact> contacts, before; // of this step; of the last one
    std::vector<Entity> told, toldBefore;
};

} // namespace

void RegisterPhysics(SystemList& systems) { systems.Add<TriggerEventSystem>(); }

} // namespace Engine
