/*
 * Keeps the registry of component classes and takes single components through their life cycle.
 * Wake injects the services and calls Awake once. Refresh compares whether the component should
 * run with whether it does, and on a change updates the frame's lists and calls OnEnable or
 * OnDisable; it does nothing until Wake has set `awake`.
 */
#include "Engine/Scene/Component.h"

#include "Engine/Inject/CurrentContainer.h"
#include "Engine/Scene/SceneFrame.h"

namespace Engine {

namespace {
struct Classes {
    std::vector<const ComponentClass*> All;
    std::unordered_map<std::string_view, const ComponentClass*> ByName;

    static Classes& Get() {
        static Classes classes;
        return classes;
    }
};
} // namespace

const ComponentClass* ComponentClass::Find(std::string_view name) {
    auto& names = Classes::Get().ByName;
    auto found = names.find(name);
    return found == names.end() ? nullptr : found->second;
}

std::span<const ComponentClass* const> ComponentClass::All() { return Classes::Get().All; }

void ComponentClass::Register(const ComponentClass& type) {
    // Registering the same class again changes nothing. The registry keeps a pointer to `type` and
    // a view of its name, so both must outlive it.
    auto [place, isNew] = Classes::Get().ByName.emplace(type.Name, &type);
    if (isNew)
        Classes::Get().All.push_back(&type);
    else if (*place->second->Id != *type.Id)
        throw Error("Two component classes are called {0}", type.Name);
}

void Detail::MeetComponentClass(const ComponentClass& type) {
    if (!ComponentClass::Find(type.Name)) ComponentClass::Register(type);
}

void Component::SetEnabled(bool on) {
    switchedOn = on;
    Refresh();
}

void Component::Wake() {
    if (awake || !owner->IsActive() || !IsAlive()) return;
    // Without its services a component stays asleep.
    if (type->Inject && !constructed && !RunStep(*this, &Component::InjectServices, "OnConstructed")) return;
    // Set before the call, so that Awake isn't entered again if it causes another Wake.
    awake = true;
    RunStep(*this, &Component::Awake, "Awake");
}

void Component::InjectServices() {
    Container* services = CurrentContainer::Find();
    if (!services) throw Error("there is no container");
    type->Inject(*this, *services);
    constructed = true;
}

void Component::Refresh() {
    // A component that is no longer alive can't start running, but one that already runs isn't
    // stopped by that alone.
    bool due = awake && switchedOn && owner->IsActive() && (IsAlive() || running);
    if (due == running) return;
    // Set before the hooks run, so a hook that calls SetEnabled is compared with the new state.
    running = due;
    SceneFrame& frame = SceneFrame::Current();
    if (due) {
        if (type->Starts && !started) frame.Starting.push_back(this);
        if (type->Updates) frame.Updating.Add(*this, updatePlace);
        if (type->LateUpdates) frame.LateUpdating.Add(*this, lateUpdatePlace);
        RunStep(*this, &Component::OnEnable, "OnEnable");
    } else {
        frame.Updating.Remove(updatePlace);
        frame.LateUpdating.Remove(lateUpdatePlace);
        RunStep(*this, &Component::OnDisable, "OnDisable");
    }
}

} // namespace Engine
