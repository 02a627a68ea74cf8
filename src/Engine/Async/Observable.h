#pragma once
// Observable value: subscribers get the current value at once and then every change. For the player's level, the active
// screen, the chosen region.
//
//     Observable<int> Level = 1;
//     subscriptions += player.Level.Subscribe([this](int level) { Show(level); });   // told the level at once …
//     player.Level = 2;                                                              // … and whenever it changes
//
// Setting an equal value notifies nobody. A listener may change the value: listeners that were not notified yet get
// only the newest one.

#include "Engine/Async/Event.h"
#include "Engine/Base/Reflect.h"

namespace Engine {

template<class T> class Observable {
    template<class U> static constexpr bool Becomes =
        std::is_convertible_v<U, T> && !std::is_same_v<std::remove_cvref_t<U>, Observable>;

public:
    Observable() = default;
    template<class U>
    requires Becomes<U> Observable(U&& value) : Value(std::forward<U>(value)) {}
    // Copies the value, not the listeners.
    Observable(const Observable& other) : Value(other.Value) {}
    Observable& operator=(const Observable& other) {
        Set(other.Value);
        return *this;
    }
    template<class U>
    requires Becomes<U> Observable& operator=(U&& value) {
        Set(std::forward<U>(value));
        return *this;
    }

    const T& Get() const { return Value; }
    operator const T&() const { return Value; }
    void Set(T value) {
        if constexpr (std::equality_comparable<T>) {
            if (Value == value) return;
        }
        SetAndNotify(std::move(value));
    }
    // Notifies even if the value is equal.
    void SetAndNotify(T value) {
        Value = std::move(value);
        ++changes;
        listeners.Call(this);
    }

    template<class F> [[nodiscard]] Subscription Subscribe(F handler) {
        for (auto told = changes - 1; told != changes;) {
            told = changes;
            handler(T(Value));
        }
        return SubscribeSkipFirst(std::move(handler));
    }
    // Notifies on changes only, not with the current value.
    template<class F> [[nodiscard]] Subscription SubscribeSkipFirst(F handler) {
        return listeners.Add([handler = std::move(handler), told = changes](const void* message) mutable {
            auto& source = *static_cast<const Observable*>(message);
            if (std::exchange(told, source.changes) != source.changes) handler(T(source.Value));
        });
    }
    // The handler gets the previous and the new value.
    template<class F> [[nodiscard]] Subscription SubscribePairs(F handler) {
        return SubscribeSkipFirst([handler = std::move(handler), previous = Value](const T& current) mutable {
            T before = std::exchange(previous, current);
            handler(before, current);
        });
    }

private:
    // The save format contains these two names.
    T Value{};
    bool HasValue = true;
    uint32_t changes = 0;
    ListenerList listeners;

public:
    REFLECT(Observable, Value, HasValue)
};

} // namespace Engine
