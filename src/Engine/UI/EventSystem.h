#pragma once
// Input of the interface: distributes touches, mouse and keys to controls. A single instance, fed by the window or by
// tests. The application calls Update once a frame, before everything else.

#include "Engine/Async/Event.h"
#include "Engine/UI/Pointer.h"

namespace Engine {

enum class EKey : uint8_t { Backspace, Delete, Left, Right, Home, End, Enter, Escape };

// A touch for controls in the world, such as camera gestures. Also reported while the interface is locked.
struct Touch {
    int Finger = 0;
    enum EPhase : uint8_t { Began, Moved, Stationary, Ended, Canceled } Phase = Began;
    Vector2 Position, Delta, StartPosition;
    bool IsNew = false; // began in this frame, and may have ended in it
};

class EventSystem {
public:
    static EventSystem& Current();

    void Feed(const PointerInput& input) { inputs.push_back(input); }
    void FeedText(std::string_view text); // typed or pasted text
    void FeedKey(EKey key);
    Event<> BackPressed; // Android's Back key, or Escape; not while a text field is selected
    void Update();

    // While disabled or locked, controls get no touches; running presses and drags end without a click.
    bool Enabled = true;
    [[nodiscard]] Subscription Lock();
    int Locks() const { return *locks; }
    bool IsListening() const { return Enabled && *locks == 0; }

    // For the next 0.5 s, or until a press elsewhere, a press beside the last one clicks nothing: the second half of a
    // double tap must not press what has just appeared there. A press that comes 0.5 s or more after the last one is
    // ignored only within the first 0.25 s. Call this when a button that pays can come to lie under the finger.
    void IgnoreDoubleTap();
    // True for a click of this frame that ends a row of quick taps in one place, the first of which was ignored as a
    // double tap. The player may not have seen what he clicks; buttons that pay wait until he has paused for 0.5 s.
    bool IsHastyClick() const { return clicked && isHasty; }

    // Call this when buttons appear. If the player has steered since his last tap, the next presses may be meant for the
    // joystick, which the buttons cover: for 0.5 s they click nothing, then until 2 s only if the finger moves less than
    // 3 mm.
    void IgnoreSteering();

    // The window calls this after each frame. `isComplete`: the interface on the screen is the current one, and not an
    // older one that stays there while pictures are being rasterised. After a call of the two functions above, presses
    // click nothing until the player can see what they press.
    void OnDrawn(bool isComplete);

    // Touches of this frame, including those that have just ended.
    std::span<const Touch> Touches() const { return touches; }
    bool IsTouched() const; // a finger is down
    bool PressedThisFrame() const;
    bool ReleasedThisFrame() const;
    Object* ClickedThisFrame() const { return clicked; }

    // Makes another object the dragged one, for example an item pulled out of a list.
    void HandOver(int finger, Object& dragged);

    // The object that gets typed text. While it is a text field, the window shows the keyboard.
    Object* Selected() const { return selected; }
    void Select(Object* object);

private:
    PointerEvent& EventOf(int finger);
    Touch& TouchOf(const PointerInput& input);
    void Process(const PointerInput& input);
    void MoveOver(PointerEvent& event, Object* over);
    void Press(PointerEvent& event);
    void Move(PointerEvent& event);
    void TakeStick(PointerEvent& event);
    void Release(PointerEvent& event, bool canceled);
    void EndAll();

    std::vector<PointerInput> inputs, processing;
    std::vector<Touch> touches;
    std::vector<PointerEvent> events; // one per finger that is down, plus unused ones
    std::vector<Ref<Object>> under;
    std::shared_ptr<int> locks = std::make_shared<int>(0);
    Ref<Object> selected, clicked;
    Vector2 lastPress;
    double lastPressTime = 0;                                    // Clock::RealTime, also of a press that was ignored
    std::optional<double> tapIgnoredSince, steeringIgnoredSince; // Loop::RealTime
    bool isHasty = false;                                        // of the last press; see IsHastyClick
    bool isSteered = false;                                      // the last drag or click was a drag of the joystick
    bool isChanged = false; // buttons have come or gone since the last complete frame
    bool isUnseen = false;  // the next presses may be older than the frame that shows this change
};

// Implemented by text fields, which get typed text while they are selected.
struct ITyped {
    virtual void OnText(std::string_view text) = 0;
    virtual void OnKey(EKey key) = 0;
    virtual void OnSelected(bool selected) = 0;
};

} // namespace Engine
