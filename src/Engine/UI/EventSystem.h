#pragma once
// Brings fingers, mouse and keys to the interface. There is one for the whole run. The window feeds it, and so do
// tests; the application calls Update once a frame, before anything else of the frame.

#include "Engine/Async/Event.h"
#include "Engine/UI/Pointer.h"

namespace Engine {

enum class EKey : uint8_t { Backspace, Delete, Left, Right, Home, End, Enter, Escape };

// A finger as the world's own controls read it, whether the interface is locked or not.
struct Touch {
    int Finger = 0;
    enum EPhase : uint8_t { Began, Moved, Stationary, Ended, Canceled } Phase = Began;
    Vector2 Position, Delta, StartPosition;
    bool OverInterface = false;
    bool IsNew = false; // it came down in this frame, and may have gone up again
};

class EventSystem {
public:
    static EventSystem& Current();

    void Feed(const PointerInput& input) { inputs.push_back(input); }
    void FeedText(std::string_view text); // typed, or pasted
    void FeedKey(EKey key);
    Event<> BackPressed; // the phone's Back, or Escape, while nobody types
    void Update();

    // Touches reach nothing while it is switched off or anybody holds a lock; running presses and drags end without a
    // click.
    bool Enabled = true;
    [[nodiscard]] Subscription Lock();
    int Locks() const { return *locks; }
    bool IsListening() const { return Enabled && *locks == 0; }

    // For the next 0.25 s a press beside the last one does nothing: the second half of a double tap on a close button
    // must not press what lies below.
    void IgnoreDoubleTap();

    // Fingers of this frame, those that have just gone up included.
    std::span<const Touch> Touches() const { return touches; }
    bool PressedThisFrame() const;
    bool ReleasedThisFrame() const;
    bool IsOverInterface(int finger = 0) const; // also for a mouse that is not pressed
    Object* ClickedThisFrame() const { return clicked; }

    // The finger drags this object from now on, as if it had taken hold of it: something is pulled out of a list.
    void HandOver(int finger, Object& dragged);

    // What text goes to. The window shows a keyboard while it is a text field.
    Object* Selected() const { return selected; }
    void Select(Object* object);

    float DragThreshold = 18; // units of the reference screen

private:
    PointerEvent& EventOf(int finger);
    Touch& TouchOf(const PointerInput& input);
    void Process(const PointerInput& input);
    void MoveOver(PointerEvent& event, Object* over);
    bool IsDoubleTap(Vector2 position);
    void Press(PointerEvent& event);
    void Move(PointerEvent& event);
    void Release(PointerEvent& event, bool canceled);
    void EndAll();

    std::vector<PointerInput> inputs, processing;
    std::vector<Touch> touches;
    std::vector<PointerEvent> events; // one for each finger that is down, and some to spare
    mutable std::vector<Ref<Object>> under;
    bool hovering = false; // the mouse moves, or its wheel turns, without a press
    std::shared_ptr<int> locks = std::make_shared<int>(0);
    Ref<Object> selected, clicked;
    Vector2 mouse, lastPress;
    std::optional<double> tapIgnoredSince; // Loop::RealTime
};

// What a text field hears while it is selected.
struct ITyped {
    virtual void OnText(std::string_view text) = 0;
    virtual void OnKey(EKey key) = 0;
    virtual void OnSelected(bool selected) = 0;
};

} // namespace Engine
