#pragma once
// Fingers and mouse on the interface, as components hear of them. A component derives from the interfaces of the events
// it wants; what nobody on the touched object wants goes to the first parent that does.

#include "Engine/Base/Log.h"
#include "Engine/Scene/Object.h"

namespace Engine {

// One report of the window, or of a test. Positions are pixels from the top left corner.
struct PointerInput {
    enum EPhase : uint8_t { Down, Move, Up, Cancel, Wheel } Phase = Move;
    int Finger = 0; // the mouse is finger 0
    Vector2 Position;
    Vector2 Scroll; // Wheel: in steps, up and right are positive
};

struct PointerEvent {
    int Finger = 0;
    Vector2 Position, Delta, PressPosition; // in pixels from the top left corner
    Vector2 Scroll;
    Ref<Object> Over;    // the topmost thing under the finger
    Ref<Object> Pressed; // what took the press; it gets the release, and the click if the finger is still over it
    Ref<Object> Dragged; // gets the drag. Set another one while it runs, and the drag goes on there
    bool IsDragging = false, WasDragged = false;
    bool CanClick = true;
    bool UseDragThreshold = true; // a drag begins after some way; OnPotentialDrag may switch that off
    double PressTime = 0;         // real time in seconds
};

struct IPointerDown {
    virtual void OnPointerDown(PointerEvent& event) = 0;
};
struct IPointerUp {
    virtual void OnPointerUp(PointerEvent& event) = 0;
};
struct IPointerEnter {
    virtual void OnPointerEnter(PointerEvent& event) = 0;
};
struct IPointerExit {
    virtual void OnPointerExit(PointerEvent& event) = 0;
};
struct IPointerClick {
    virtual void OnPointerClick(PointerEvent& event) = 0;
};
struct IPotentialDrag {
    virtual void OnPotentialDrag(PointerEvent& event) = 0;
};
struct IBeginDrag {
    virtual void OnBeginDrag(PointerEvent& event) = 0;
};
struct IDrag {
    virtual void OnDrag(PointerEvent& event) = 0;
};
struct IEndDrag {
    virtual void OnEndDrag(PointerEvent& event) = 0;
};
struct IScroll {
    virtual void OnScroll(PointerEvent& event) = 0;
};

// Covers the whole screen, and takes only the touches that nobody beneath it wants: signs in the world can be tapped
// although the stick lies over them.
struct ITakesTheRest {
    virtual ~ITakesTheRest() = default;
};

// Sends an event to all components of one object that want it; false when there is none. What goes wrong in one of them
// is logged, and the game goes on.
//     SendPointer(holder, event, &IBeginDrag::OnBeginDrag);
template<class T> bool SendPointer(Object* object, PointerEvent& event, void (T::*method)(PointerEvent&)) {
    if (!object || !object->IsAlive() || !object->IsActive()) return false;
    bool heard = false;
    for (size_t i = 0; i < object->Components().size(); ++i) {
        Component* component = object->Components()[i];
        T* listener = component->IsActiveAndEnabled() ? dynamic_cast<T*>(component) : nullptr;
        if (!listener) continue;
        heard = true;
        try {
            (listener->*method)(event);
        } catch (const std::exception& error) {
            Log::Error("A touch of \"{0}\" failed: {1}", object->Path(), error.what());
        }
    }
    return heard;
}

// The object itself, or the nearest parent, that wants the event.
template<class T> Object* FindPointerListener(Object* object) {
    for (; object; object = object->Parent()) {
        for (Component* component : object->Components()) {
            if (component->IsActiveAndEnabled() && dynamic_cast<T*>(component)) return object;
        }
    }
    return nullptr;
}

} // namespace Engine
