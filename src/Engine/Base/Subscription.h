#pragma once
// A promise to listen, kept until its owner goes: every listener of signals, observables and timers is held by one.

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

    // Ends it now; a second call does nothing.
    void End() {
        if (auto action = std::exchange(end, nullptr)) action();
    }
    explicit operator bool() const { return end != nullptr; }

private:
    std::function<void()> end;
};

// All subscriptions of one owner.
class Subscriptions {
public:
    Subscriptions& operator+=(Subscription subscription) {
        list.push_back(std::move(subscription));
        return *this;
    }
    void Clear() {
        // An ending listener may add another one to this very list.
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
