/*
 * Carries events from systems to the listeners of an entity. Enqueue appends to the entity's queue
 * and switches on its pending tag; the system then visits the tagged entities and hands each
 * queued item to Dispatch, which looks up the callbacks by type. Queue, tag and collector are
 * added together by TryGetListenerCollector, and Enqueue relies on the first two being there.
 */
#include "Foundation/EntityCore/ViewEvents.h"

#include "Engine/Base/Log.h"

namespace Foundation {

void ListenerCollector::Dispatch(TypeKey type, const void* event) {
    auto found = callbacks.find(type);
    if (found == callbacks.end()) return;
    Callbacks& list = found->second;
    // Both sizes are taken before the first call, so a callback that subscribes to this type
    // doesn't extend the loops. Subscribing to a new type may rehash the map, but that leaves
    // references to its elements valid.
    const size_t withEvent = list.WithEvent.size(), plain = list.Plain.size();
    auto tell = [&](auto& callback, auto... argument) {
        try {
            callback(argument...);
        } catch (const std::exception& error) {
            // A message equal to the last one isn't logged again, so a view that fails the same
            // way every frame writes one line.
            if (std::exchange(complaint, error.what()) != error.what())
                Log::Error("A view fails at {0}: {1}", type->Name, complaint);
        }
    };
    for (size_t i = 0; i < withEvent; ++i) tell(list.WithEvent[i], event);
    for (size_t i = 0; i < plain; ++i) tell(list.Plain[i]);
}

ListenerCollector& EventViewExtension::TryGetListenerCollector(World& world, Entity entity) {
    if (!world.Has<ListenerCollector>(entity)) {
        world.Add(entity, std::make_shared<EventQueue>());
        world.AddSwitched(entity, PendingViewEventTag{}, false);
        world.Add(entity, std::make_shared<ListenerCollector>());
    }
    return world.Edit<ListenerCollector>(entity);
}

void EventViewExtension::Enqueue(World& world, Entity target, EventQueue::Item item) {
    world.Edit<EventQueue>(target).Value.push_back(std::move(item));
    world.Switch<PendingViewEventTag>(target, true);
}

struct DispatchEventToListenerSystem final : System {
    static constexpr auto Order = In<PresentationGroup>.Last();

    void OnUpdate() override {
        ForEach<With<PendingViewEventTag>>([&](Entity who, EventQueue&, ListenerCollector&) {
            // Listeners may destroy the entity. Events that they enqueue are dispatched in the next frame.
            auto queue = world.Share<EventQueue>(who);
            auto listeners = world.Share<ListenerCollector>(who);
            // The count is fixed up front: if 2 events are queued and a listener adds a third, two
            // are dispatched and the third keeps the tag on.
            for (size_t count = queue->Value.size(); count > 0; --count) {
                EventQueue::Item item = std::move(queue->Value.front());
                queue->Value.pop_front();
                listeners->Dispatch(item.Type, item.Event.get());
            }
            if (queue->Value.empty()) world.Switch<PendingViewEventTag>(who, false);
        });
    }
};

void RegisterViewEvents(SystemList& systems) { systems.Add<DispatchEventToListenerSystem>(); }

} // namespace Foundation
