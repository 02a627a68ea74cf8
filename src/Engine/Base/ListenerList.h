#pragma once
// Who listens to a signal, an event or a value. They are called in the order in which they came, and may do anything
// while they are called: come, go, call again, or destroy what they listen to. Calling them allocates nothing.

#include "Engine/Base/Subscription.h"

namespace Engine {

class ListenerList {
public:
    using Handler = std::function<void(const void* message)>;

    ListenerList() = default;
    ListenerList(ListenerList&&) = default;
    ListenerList& operator=(ListenerList&& other) noexcept;
    ~ListenerList();

    // One that comes while the others are called hears from the next call on. The subscription may outlive the list.
    [[nodiscard]] Subscription Add(Handler handler);
    void Call(const void* message) const;
    bool Empty() const;

private:
    struct State;
    std::shared_ptr<State> state; // made for the first listener
};

} // namespace Engine
