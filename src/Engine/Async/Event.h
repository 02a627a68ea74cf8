#pragma once
// Event of a single object (observer pattern): a popup closes, an animation ends. Events of the whole game are signals
// (Engine/Inject/SignalBus.h).
//
//     Event<const Item&> OnPicked;
//     subscriptions += bag.OnPicked.Subscribe([this](const Item& item) { … });
//     OnPicked(item);
//
// Listeners are called in the order of subscription. While they are called they may subscribe, unsubscribe, raise the
// event again or destroy the object that owns it.

#include "Engine/Base/ListenerList.h"

namespace Engine {

template<class... Args> class Event {
public:
    // The handler takes the event's arguments, or none.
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
    // A copy starts without listeners.
    Event(const Event&) {}
    Event& operator=(const Event&) { return *this; }

private:
    using Message = std::tuple<Args&...>;
    ListenerList listeners;
};

} // namespace Engine
