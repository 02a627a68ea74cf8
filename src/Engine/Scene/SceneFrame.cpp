/*
 * Runs the hooks of a frame and frees what was destroyed in it. Components wait in Starting for
 * their Start and sit in two update lists, where each remembers its own index. Hooks may add or
 * remove components while a list is being walked, so the loops go by index, removal leaves a null,
 * and the gaps are closed after the pass.
 */
#include "Engine/Scene/SceneFrame.h"

#include "Engine/Base/Log.h"

namespace Engine {

SceneFrame& SceneFrame::Current() {
    static SceneFrame& frame = *new SceneFrame; // never destroyed, since static objects may outlive it
    return frame;
}

// Only errors derived from std::exception are caught; others leave the frame loop.
bool RunStep(Component& component, void (Component::*hook)(), const char* name) {
    try {
        (component.*hook)();
        return true;
    } catch (const std::exception& error) {
        Log::Error("{0} of {1} \"{2}\" failed: {3}", name, component.Class().Name, component.Owner().Path(),
                   error.what());
        return false;
    }
}

void UpdateList::Add(Component& component, int& place) {
    place = static_cast<int>(Items.size());
    Items.push_back(&component);
}

// The other items keep their indices, so this may happen in the middle of Run. The place becomes
// -1, which makes a second call harmless.
void UpdateList::Remove(int& place) {
    if (place < 0) return;
    Items[std::exchange(place, -1)] = nullptr;
    HasHoles = true;
}

void SceneFrame::RunStarts() {
    // Start may activate further objects, which start in the same frame.
    for (size_t i = 0; i < Starting.size(); ++i) {
        Component& component = *Starting[i];
        // A component may have been disabled, started or destroyed since it was queued.
        if (!component.running || component.started || !component.IsAlive()) continue;
        // Set before the call, so a Start that throws isn't repeated.
        component.started = true;
        RunStep(component, &Component::Start, "Start");
    }
    Starting.clear();
}

void SceneFrame::RunUpdates() { Run(Updating, &Component::updatePlace, &Component::Update, "Update"); }
void SceneFrame::RunLateUpdates() {
    Run(LateUpdating, &Component::lateUpdatePlace, &Component::LateUpdate, "LateUpdate");
}

void SceneFrame::Run(UpdateList& list, int Component::*place, void (Component::*hook)(), const char* name) {
    // Components added during this loop haven't started yet; they follow in the next frame.
    for (size_t i = 0, count = list.Items.size(); i < count; ++i) {
        Component* component = list.Items[i];
        if (component && component->IsAlive()) RunStep(*component, hook, name);
    }
    if (!std::exchange(list.HasHoles, false)) return;
    std::erase(list.Items, nullptr);
    // After [A, null, C] becomes [A, C], the place of C must change from 2 to 1, or Remove would
    // clear the wrong slot.
    for (size_t i = 0; i < list.Items.size(); ++i) list.Items[i]->*place = static_cast<int>(i);
}

void SceneFrame::End() {
    for (size_t i = 0; i < Dying.size(); ++i) Dying[i]->DestroyNow();
    Dying.clear();
    // Must come before the deletion below, which would leave dangling pointers in Starting.
    std::erase_if(Starting, [](Component* component) { return !component->IsAlive(); });
    // Freed objects may release others.
    while (!Gone.empty() || !GoneComponents.empty()) {
        // The exchange empties the list first, so destructors can add to it during the loop; the
        // next round frees those.
        for (Component* component : std::exchange(GoneComponents, {})) delete component;
        for (Object* object : std::exchange(Gone, {})) delete object;
    }
}

} // namespace Engine
