#pragma once
// Something that happens to one object, and that others may want to hear of: a popup closes, an animation ends.
//
//     Event<const Item&> OnPicked;
//     subscriptions += bag.OnPicked.Subscribe([this](const Item& item) { … });
//     OnPicked(item);
//
// Listeners are called in the order in which they came. While they are called they may subscribe, end their
// subscription, raise the event again or destroy the object that has it.

#include "Engine/Base/ListenerList.h"

namespace Engine {

template<class... Args> class Event {
public:
    // The handler takes what the event tells, or nothing.
    template<class F> [[nodiscard]] Subscription Subscribe(F handler) {
        return listeners.Add([handler = std::move(handler)](const void* message) mutable {
            if constexpr (std::is_invocable_v<F&, Args&...>) {
                std::apply(handler, *static_cast<const Message*>(message));
            } else {
                handler();
            }
        });
    }
    void operator()(Args... args) const {
        Message message(args...);
        listeners.Call(&message);
    }
    void Fire(Args... args) const { (*this)(args...); }
    bool HasListeners() const { return !listeners.Empty(); }

    Event() = default;
    Event(Event&&) = default;
    Event& operator=(Event&&) = default;
    // Who listens to one object does not listen to its copy.
    Event(const Event&) {}
    Event& operator=(const Event&) { return *this; }

private:
    using Message = std::tuple<Args&...>;
    ListenerList listeners;
};

} // namespace Engine
