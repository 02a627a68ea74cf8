#include "Engine/Base/ListenerList.h"

namespace Engine {

struct ListenerList::State {
    struct Listener {
        Handler handler;
        bool gone = false;
    };

    std::vector<std::unique_ptr<Listener>> listeners; // by pointer: listeners may be added while one is running
    int calls = 0;                                    // nested calls that are running
    bool anyGone = false;
    std::shared_ptr<State> self; // keeps the state alive when the list is destroyed during a call

    void Remove(Listener* listener) {
        listener->gone = anyGone = true;
        Sweep();
    }

    // Removes ended listeners. Destroying a handler may end other subscriptions, so that happens after the list is
    // consistent again.
    void Sweep() {
        if (calls || !anyGone) return;
        anyGone = false;
        auto kept =
            std::stable_partition(listeners.begin(), listeners.end(), [](auto& listener) { return !listener->gone; });
        std::vector<std::unique_ptr<Listener>> ended(std::make_move_iterator(kept),
                                                     std::make_move_iterator(listeners.end()));
        listeners.erase(kept, listeners.end());
    }
};

ListenerList& ListenerList::operator=(ListenerList&& other) noexcept {
    ListenerList(std::move(other)).state.swap(state);
    return *this;
}

ListenerList::~ListenerList() {
    if (!state || !state->calls) return;
    for (auto& listener : state->listeners) listener->gone = state->anyGone = true;
    state->self = std::move(state);
}

Subscription ListenerList::Add(Handler handler) {
    if (!state) state = std::make_shared<State>();
    auto* listener =
        state->listeners.emplace_back(std::make_unique<State::Listener>(State::Listener{std::move(handler)})).get();
    return Subscription([weak = std::weak_ptr(state), listener] {
        if (auto alive = weak.lock()) alive->Remove(listener);
    });
}

void ListenerList::Call(const void* message) const {
    struct Running {
        State& state;
        ~Running() {
            if (--state.calls || !state.anyGone) return;
            auto last = std::move(state.self);
            state.Sweep();
        }
    };
    if (!state) return;
    State& called = *state; // the list itself may be destroyed during the call
    ++called.calls;
    Running running{called};
    for (size_t i = 0, count = called.listeners.size(); i < count; ++i) {
        auto& listener = *called.listeners[i];
        if (!listener.gone) listener.handler(message);
    }
}

bool ListenerList::Empty() const {
    return !state ||
           std::all_of(state->listeners.begin(), state->listeners.end(), [](auto& listener) { return listener->gone; });
}

} // namespace Engine
