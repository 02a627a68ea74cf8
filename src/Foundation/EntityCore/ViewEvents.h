#pragma once
// Event queue from systems to views. Systems enqueue events for an entity during the frame; its listeners receive them
// at the end of presentation, in order.

#include "Engine/Entities/System.h"

#include <deque>

namespace Foundation {

// Event listeners of one entity, by the exact type of the event.
class ListenerCollector {
public:
    using Kind = SharedObject;

    // Listeners that take the event are called before those without a parameter.
    // All stay until the entity is destroyed.
    template<class Event> void Subscribe(std::function<void(const Event&)> callback) {
        Entry(KeyOf<Event>()).WithEvent.push_back([callback = std::move(callback)](const void* event) {
            callback(*static_cast<const Event*>(event));
        });
    }
    template<class Event> void Subscribe(std::function<void()> callback) {
        Entry(KeyOf<Event>()).Plain.push_back(std::move(callback));
    }
    // A listener that is added during a dispatch hears the next event.
    // Exceptions are logged, and the other listeners are still called.
    void Dispatch(TypeKey type, const void* event);

private:
    struct Callbacks {
        std::deque<std::function<void(const void*)>> WithEvent; // deque: adding keeps references valid
        std::deque<std::function<void()>> Plain;
    };
    Callbacks& Entry(TypeKey type) { return callbacks[type]; }
    std::unordered_map<TypeKey, Callbacks> callbacks;
    std::string complaint; // last logged exception
};

struct EventQueue {
    using Kind = SharedObject;
    struct Item {
        TypeKey Type;
        std::shared_ptr<const void> Event;
    };
    std::deque<Item> Value;
};
struct PendingViewEventTag {
    using Kind = Enableable;
}; // enabled while the queue may hold events

// Interfaces of view scripts. All scripts of an object are bound first,
// then notified, then they register their listeners.
struct IEntityViewMono {
    virtual ~IEntityViewMono() = default;
    virtual void BindEntity(World& world, Entity entity) = 0;
    virtual void OnCompletedBindEntity() {}
};
struct IViewMonoListener {
    virtual ~IViewMonoListener() = default;
    virtual void RegisterEvent(ListenerCollector& listeners) = 0;
};

namespace EventViewExtension {

// Adds a listener collector to the entity if it has none.
ListenerCollector& TryGetListenerCollector(World& world, Entity entity);
void Enqueue(World& world, Entity target, EventQueue::Item item);
// Enqueues an event; dropped when the entity has no listeners.
template<class Event> void TryEnqueueViewEvent(World& world, Entity target, Event event) {
    if (world.Has<ListenerCollector>(target))
        Enqueue(world, target, {KeyOf<Event>(), std::make_shared<const Event>(std::move(event))});
}

} // namespace EventViewExtension

// Runs after animations are triggered, and before view objects are recycled and game states change.
struct DispatchEventToListenerSystem;

void RegisterViewEvents(SystemList& systems);

} // namespace Foundation
