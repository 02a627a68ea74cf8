#pragma once
// What objects and components leave for the frame to do: first steps, updates, and the end of what was destroyed.
// Only this module includes it.

#include "Engine/Scene/Object.h"

namespace Engine {

// Components that want a call in every frame, in the order in which they were enabled.
struct UpdateList {
    std::vector<Component*> Items; // null where one has left
    bool HasHoles = false;

    void Add(Component& component, int& place);
    void Remove(int& place);
};

struct SceneFrame {
    std::vector<Component*> Starting;
    UpdateList Updating, LateUpdating;
    std::vector<Object*> Dying; // go at the end of the frame
    std::vector<Object*> Gone;  // only their memory is left
    std::vector<Component*> GoneComponents;
    float Delta = 0, UnscaledDelta = 0;

    static SceneFrame& Current();
    void RunStarts();
    void RunUpdates();
    void RunLateUpdates();
    void End();

private:
    void Run(UpdateList& list, int Component::*place, void (Component::*hook)(), const char* name);
};

// A step that fails is logged with the object's path; the frame goes on.
void RunStep(Component& component, void (Component::*hook)(), const char* name);

} // namespace Engine
