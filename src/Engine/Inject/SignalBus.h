#pragma once
// Signal bus (publish–subscribe): a fired struct reaches all subscribers of exactly that type at once, in the order of
// subscription. A signal must be declared first, so a forgotten declaration is noticed on first use.
//
//     bus.Declare<EnterTownSignal>();
//     subscriptions += bus.Subscribe<EnterTownSignal>([this](const EnterTownSignal& signal) { … });
//     bus.Fire(EnterTownSignal{townId});

#include "Engine/Base/ListenerList.h"
#include "Engine/Base/TypeName.h"

namespace Engine {

class SignalBus {
public:
    // Signals declared in the parent can be fired and subscribed here, too.
    explicit SignalBus(SignalBus* parent = nullptr);
    ~SignalBus();
    SignalBus(const SignalBus&) = delete;

    // Declaring a signal twice, or again in a child, has no effect.
    template<class... Signals> void Declare() { (Add(Place<Signals>()), ...); }
    template<class Signal> bool IsDeclared() const { return Find(Place<Signal>()) != nullptr; }

    template<class Signal> void Fire(const Signal& signal = {}) const {
        Channel(KeyOf<Signal>(), Place<Signal>()).Call(&signal);
    }
    template<class Signal, class F> [[nodiscard]] Subscription Subscribe(F handler) {
        return Channel(KeyOf<Signal>(), Place<Signal>())
            .Add([handler = std::move(handler), closed = closed](const void* signal) mutable {
                if (*closed) return;
                if constexpr (std::is_invocable_v<F&, const Signal&>) {
                    handler(*static_cast<const Signal*>(signal));
                } else {
                    handler();
                }
            });
    }

    // Ends all subscriptions made here. For a scene that has ended while some of its objects still exist and the
    // project's signals go on.
    void Close() { *closed = true; }

private:
    // Index of each signal type, so that finding its subscribers is one array access.
    static size_t NextPlace();
    template<class Signal> static size_t Place() {
        static const size_t place = NextPlace();
        return place;
    }
    void Add(size_t place);
    ListenerList* Find(size_t place) const {
        for (auto* bus = this; bus; bus = bus->parent) {
            if (place < bus->channels.size() && bus->channels[place]) return bus->channels[place].get();
        }
        return nullptr;
    }
    ListenerList& Channel(TypeKey signal, size_t place) const {
        if (auto* found = Find(place)) return *found;
        ThrowUndeclared(signal);
    }
    [[noreturn]] static void ThrowUndeclared(TypeKey signal);

    SignalBus* parent;
    std::shared_ptr<bool> closed = std::make_shared<bool>(false);
    std::vector<std::unique_ptr<ListenerList>> channels;
};

} // namespace Engine
