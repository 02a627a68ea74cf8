#pragma once
// RAII handle of a listener: destroying it unsubscribes. Signals, events, observables and timers all return one.

namespace Engine {

class Subscription {
public:
    Subscription() = default;
    explicit Subscription(std::function<void()> end) : end(std::move(end)) {}
    Subscription(Subscription&& other) noexcept : end(std::exchange(other.end, nullptr)) {}
    Subscription& operator=(Subscription&& other) noexcept {
        if (this != &other) {
            End();
            end = std::exchange(other.end, nullptr);
        }
        return *this;
    }
    ~Subscription() { End(); }

    // Unsubscribes now; further calls do nothing.
    void End() {
        if (auto action = std::exchange(end, nullptr)) action();
    }
    explicit operator bool() const { return end != nullptr; }

private:
    std::function<void()> end;
};

// All subscriptions of one owner, ended together.
class Subscriptions {
public:
    Subscriptions& operator+=(Subscription subscription) {
        list.push_back(std::move(subscription));
        return *this;
    }
    void Clear() {
        // Ending one may add another to this list.
        while (!list.empty()) {
            auto ending = std::exchange(list, {});
            ending.clear();
        }
    }
    bool Empty() const { return list.empty(); }
    ~Subscriptions() { Clear(); }

    Subscriptions() = default;
    Subscriptions(Subscriptions&&) = default;
    Subscriptions& operator=(Subscriptions&&) = default;

private:
    std::vector<Subscription> list;
};

} // namespace Engine
