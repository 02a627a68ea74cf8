/*
 * Keeps one listener list per declared signal type: each type gets a place number shared by all
 * buses, and a list is allocated there unless the bus or a parent has one.
 */
#include "Engine/Inject/SignalBus.h"

#include "Engine/Base/Error.h"

namespace Engine {

SignalBus::SignalBus(SignalBus* parent) : parent(parent) {}
SignalBus::~SignalBus() = default;

size_t SignalBus::NextPlace() {
    static size_t next = 0;
    return next++;
}

void SignalBus::Add(size_t place) {
    if (Find(place)) return;
    if (place >= channels.size()) channels.resize(place + 1);
    channels[place] = std::make_unique<ListenerList>();
}

void SignalBus::ThrowUndeclared(TypeKey signal) { throw Error("The signal {0} is not declared here", signal->Name); }

} // namespace Engine
