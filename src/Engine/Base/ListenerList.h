#pragma once
// Callback list behind signals, events and observables. Listeners are called in the order of subscription. While they
// are called they may subscribe, unsubscribe, call again or destroy the list. Calling allocates nothing.

#include "Engine/Base/Subscription.h"

namespace Engine {

class ListenerList {
public:
    using Handler = std::function<void(const void* message)>;

    ListenerList() = default;
    ListenerList(ListenerList&&) = default;
    ListenerList& operator=(ListenerList&& other) noexcept;
    ~ListenerList();

    // A listener added during a call is first called by the next one. The subscription may outlive the list.
    [[nodiscard]] Subscription Add(Handler handler);
    void Call(const void* message) const;
    bool Empty() const;

private:
    struct State;
    std::shared_ptr<State> state; // created by the first Add
};

} // namespace Engine
