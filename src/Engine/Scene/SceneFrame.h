#pragma once
// Internal to this module. Per-frame work of the scene: Start and Update of components, deletion of destroyed objects.

#include "Engine/Scene/Object.h"

namespace Engine {

// Components with an Update, in the order in which they were enabled.
struct UpdateList {
    std::vector<Component*> Items; // null for those that left
    bool HasHoles = false;

    void Add(Component& component, int& place);
    void Remove(int& place);
};

struct SceneFrame {
    std::vector<Component*> Starting;
    UpdateList Updating, LateUpdating;
    std::vector<Object*> Dying; // destroyed at the end of the frame
    std::vector<Object*> Gone;  // only their memory is left to free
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

// Calls a hook. False if it failed: the error is logged with the object's path, and the frame goes on.
bool RunStep(Component& component, void (Component::*hook)(), const char* name);

} // namespace Engine
