#pragma once
// What happens to an entity, told to the views that show it: a bar hears that health has changed, a ring that a range has.
// Systems put events into the entity's queue during the frame; at the end of presentation the listeners get them, in order.

#include "Engine/Entities/System.h"

#include <deque>

namespace Foundation {

// The listeners of one entity, by the exact type of the event.
class ListenerCollector {
public:
    using Kind = SharedObject;

    // With the event, or without it; those with it are called first. Listeners stay as long as the entity.
    template<class Event> void Subscribe(std::function<void(const Event&)> callback) {
        Entry(KeyOf<Event>()).WithEvent.push_back([callback = std::move(callback)](const void* event) {
            callback(*static_cast<const Event*>(event));
        });
    }
    template<class Event> void Subscribe(std::function<void()> callback) {
        Entry(KeyOf<Event>()).Plain.push_back(std::move(callback));
    }
    // Whoever is added while an event is being told hears the next one. One that fails does not keep it from the
    // others.
    void Dispatch(TypeKey type, const void* event);

private:
    struct Callbacks {
        std::deque<std::function<void(const void*)>> WithEvent; // references stay while it grows
        std::deque<std::function<void()>> Plain;
    };
    Callbacks& Entry(TypeKey type) { return callbacks[type]; }
    std::unordered_map<TypeKey, Callbacks> callbacks;
    std::string complaint; // the last one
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
}; // on while the queue may hold events

// View scripts on the object of an entity. First all are bound, then told so, then they register their listeners.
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

// Makes the entity one that can be listened to, if it is not yet.
ListenerCollector& TryGetListenerCollector(World& world, Entity entity);
void Enqueue(World& world, Entity target, EventQueue::Item item);
// An entity that nobody listens to drops it.
template<class Event> void TryEnqueueViewEvent(World& world, Entity target, Event event) {
    if (world.Has<ListenerCollector>(target))
        Enqueue(world, target, {KeyOf<Event>(), std::make_shared<const Event>(std::move(event))});
}

} // namespace EventViewExtension

// Near the end of presentation: after animations are triggered, before objects are given back and states change.
struct DispatchEventToListenerSystem;

void RegisterViewEvents(SystemList& systems);

} // namespace Foundation
