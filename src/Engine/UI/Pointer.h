#pragma once
// Pointer events for touches and the mouse. A component implements the interfaces of the events it needs. Events that
// no component of the touched object handles bubble up to the nearest parent that does.

#include "Engine/Base/Log.h"
#include "Engine/Scene/Object.h"

namespace Engine {

// Raw input from the window or a test. Positions are pixels from the top left corner.
struct PointerInput {
    enum EPhase : uint8_t { Down, Move, Up, Cancel, Wheel } Phase = Move;
    int Finger = 0; // the mouse is finger 0
    Vector2 Position;
    Vector2 Scroll; // for Wheel: in steps, positive to the right and up
};

struct PointerEvent {
    int Finger = 0;
    Vector2 Position, Delta, PressPosition; // in pixels from the top left corner
    Vector2 Scroll;
    Ref<Object> Over;    // topmost object under the finger
    Ref<Object> Pressed; // object that handled the press; gets the release, and a click if the finger is still over it
    Ref<Object> Dragged; // object that gets the drag; may be replaced while dragging
    bool IsDragging = false, WasDragged = false;
    bool CanClick = true;
    // The drag begins when the finger has moved so far along either axis, in units of the reference screen; 24 are about
    // 1.5 mm. OnPotentialDrag may change it.
    Vector2 DragThreshold{24, 24};
    double PressTime = 0; // in seconds of real time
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
struct IPotentialDrag { // a press on the dragged object, or on one inside it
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

// For full-screen controls that get only the touches no control beneath them wants: signs in the world can be tapped
// although the joystick covers them.
struct ITakesTheRest {
    virtual ~ITakesTheRest() = default;
};

// Sends an event to all components of one object that implement T; false if there is none. An error in one of them is
// logged, and the others are called.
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

// The object itself, or its nearest parent, with a component that implements T.
template<class T> Object* FindPointerListener(Object* object) {
    for (; object; object = object->Parent()) {
        for (Component* component : object->Components()) {
            if (component->IsActiveAndEnabled() && dynamic_cast<T*>(component)) return object;
        }
    }
    return nullptr;
}

} // namespace Engine
