#include "Engine/UI/EventSystem.h"

#include "Engine/Async/Loop.h"
#include "Engine/Base/Clock.h"
#include "Engine/UI/Interface.h"

namespace Engine {

namespace {

ITyped* TypedOn(Object* object) { return object ? object->Get<ITyped>() : nullptr; }

// True if the way, in pixels, is at most this many units of the reference screen.
bool IsWithin(Vector2 way, float units) {
    const Vector2 screen = Interface::ScreenSize();
    return Length(way) <= units * std::min(screen.x, screen.y) / 1080;
}

bool IsSteering(const PointerEvent& event) {
    return event.IsDragging && event.Dragged && event.Dragged->Get<ITakesTheRest>();
}

// Resets a time that is over. One in the future belongs to an earlier loop.
void Expire(std::optional<double>& since, double seconds) {
    const double passed = since ? Loop::Current().RealTime() - *since : 0;
    if (passed < 0 || passed >= seconds) since.reset();
}

} // namespace

EventSystem& EventSystem::Current() {
    static EventSystem system;
    return system;
}

Subscription EventSystem::Lock() {
    ++*locks;
    return Subscription([locks = locks] { --*locks; });
}

void EventSystem::IgnoreDoubleTap() {
    tapIgnoredSince = Loop::Current().RealTime();
    isChanged = true;
}

void EventSystem::IgnoreSteering() {
    if (isSteered) steeringIgnoredSince = Loop::Current().RealTime();
    isChanged = true;
}

void EventSystem::OnDrawn(bool isComplete) {
    isUnseen = isChanged; // also in the frame after the first complete one: its presses are older than the picture
    if (isComplete) isChanged = false;
    if (isUnseen && steeringIgnoredSince) steeringIgnoredSince = Loop::Current().RealTime();
}

void EventSystem::FeedText(std::string_view text) {
    if (!IsListening()) return;
    if (ITyped* typed = TypedOn(selected)) typed->OnText(text);
}

void EventSystem::FeedKey(EKey key) {
    if (!IsListening()) return;
    if (ITyped* typed = TypedOn(selected))
        typed->OnKey(key);
    else if (key == EKey::Escape)
        BackPressed();
}

void EventSystem::Select(Object* object) {
    if (selected.Get() == object) return;
    Ref<Object> before = std::exchange(selected, Ref<Object>(object));
    if (ITyped* typed = TypedOn(before)) typed->OnSelected(false);
    if (ITyped* typed = TypedOn(object)) typed->OnSelected(true);
}

bool EventSystem::IsTouched() const {
    return std::any_of(touches.begin(), touches.end(), [](auto& touch) { return touch.Phase < Touch::Ended; });
}
bool EventSystem::PressedThisFrame() const {
    return std::any_of(touches.begin(), touches.end(), [](auto& touch) { return touch.IsNew; });
}
bool EventSystem::ReleasedThisFrame() const {
    return std::any_of(touches.begin(), touches.end(), [](auto& touch) { return touch.Phase == Touch::Ended; });
}

PointerEvent& EventSystem::EventOf(int finger) {
    for (PointerEvent& event : events) {
        if (event.Finger == finger) return event;
    }
    // Finger numbers can be arbitrary: the entry of a lifted finger is reused.
    events.reserve(32);
    auto idle = std::find_if(events.begin(), events.end(),
                             [](auto& event) { return !event.Pressed && !event.Dragged && !event.Over; });
    PointerEvent& event = idle != events.end() ? *idle : events.emplace_back();
    event.Finger = finger;
    return event;
}

Touch& EventSystem::TouchOf(const PointerInput& input) {
    for (Touch& touch : touches) {
        if (touch.Finger == input.Finger) return touch;
    }
    Touch& touch = touches.emplace_back();
    touch.Finger = input.Finger;
    touch.Position = touch.StartPosition = input.Position;
    return touch;
}

void EventSystem::Update() {
    clicked = nullptr;
    std::erase_if(touches, [](const Touch& touch) { return touch.Phase >= Touch::Ended; });
    for (Touch& touch : touches) touch.Phase = Touch::Stationary, touch.Delta = {}, touch.IsNew = false;
    std::swap(inputs, processing);
    if (!IsListening()) EndAll();
    for (const PointerInput& input : processing) Process(input);
    processing.clear();
    // A finger that doesn't move sends no events, but what lies under it may have changed.
    for (size_t i = 0; i < touches.size(); ++i) {
        if (touches[i].Phase == Touch::Stationary)
            Process({PointerInput::Move, touches[i].Finger, touches[i].Position});
    }
    isUnseen = false; // until the next frame is drawn; nothing is ignored without a window, or if drawing fails
}

void EventSystem::Process(const PointerInput& input) {
    bool isDown = std::any_of(touches.begin(), touches.end(),
                              [&](auto& touch) { return touch.Finger == input.Finger && touch.Phase < Touch::Ended; });
    if (input.Phase != PointerInput::Wheel && input.Phase != PointerInput::Down && !isDown) return; // a hovering mouse
    Interface::FindUnder(input.Position, under);
    Object* over = under.empty() ? nullptr : under[0].Get();

    if (input.Phase == PointerInput::Wheel) {
        PointerEvent event;
        event.Position = input.Position;
        event.Scroll = input.Scroll;
        event.Over = over;
        if (IsListening()) SendPointer(FindPointerListener<IScroll>(over), event, &IScroll::OnScroll);
        return;
    }

    Touch& touch = TouchOf(input);
    Vector2 delta = input.Phase == PointerInput::Down ? Vector2{} : input.Position - touch.Position;
    touch.Delta += delta;
    touch.Position = input.Position;
    if (input.Phase == PointerInput::Down)
        touch.Phase = Touch::Began, touch.IsNew = true, touch.StartPosition = input.Position;
    // A new touch stays Began for the whole frame, so that no reader misses it.
    if (delta != Vector2{} && touch.Phase != Touch::Began) touch.Phase = Touch::Moved;
    if (input.Phase == PointerInput::Up) touch.Phase = Touch::Ended;
    if (input.Phase == PointerInput::Cancel) touch.Phase = Touch::Canceled;
    if (!IsListening()) return;

    PointerEvent& event = EventOf(input.Finger);
    event.Position = input.Position;
    event.Delta = delta;
    event.PressPosition = touch.StartPosition; // its press may have been ignored
    if (input.Phase == PointerInput::Down) {
        event = PointerEvent{input.Finger, input.Position, {}, input.Position};
        event.PressTime = Clock::RealTime();
        const bool isQuick = event.PressTime - std::exchange(lastPressTime, event.PressTime) < 0.5;
        Expire(tapIgnoredSince, isQuick ? 0.5 : 0.25); // a slow second tap means what it meets, such as the next Back
        Expire(steeringIgnoredSince, 2);
        const bool isSamePlace = IsWithin(input.Position - lastPress, 100);
        const bool isDoubleTap = isSamePlace && tapIgnoredSince;
        isHasty = isDoubleTap || (isSamePlace && isQuick && isHasty);
        const bool isSteering = steeringIgnoredSince && Loop::Current().RealTime() - *steeringIgnoredSince < 0.5;
        event.CanClick = !isUnseen && !isSteering && !isDoubleTap;
        if (!isDoubleTap) tapIgnoredSince.reset(), lastPress = input.Position;
    }
    MoveOver(event, over);
    if (input.Phase == PointerInput::Down)
        Press(event);
    else if (input.Phase == PointerInput::Move)
        Move(event);
    else
        Release(event, input.Phase == PointerInput::Cancel);
}

// Sends exit and enter events after the pointer has moved to another object.
void EventSystem::MoveOver(PointerEvent& event, Object* over) {
    if (event.Over.Get() == over) return;
    Ref<Object> before = std::exchange(event.Over, Ref<Object>(over)), now = over;
    for (Object* at = before; at && !(now && now->IsInside(*at)); at = at->Parent())
        SendPointer(at, event, &IPointerExit::OnPointerExit);
    for (Object* at = now; at && !(before && before->IsInside(*at)); at = at->Parent())
        SendPointer(at, event, &IPointerEnter::OnPointerEnter);
}

void EventSystem::Press(PointerEvent& event) {
    Object* over = event.Over;
    Object* taker = FindPointerListener<IPointerDown>(over);
    event.Dragged = FindPointerListener<IDrag>(over);
    event.Pressed = taker ? taker : FindPointerListener<IPointerClick>(over);
    if (selected && !(over && over->IsInside(*selected))) Select(nullptr);
    SendPointer(taker, event, &IPointerDown::OnPointerDown);
    for (Object* at = event.Dragged; at; at = at->Parent()) SendPointer(at, event, &IPotentialDrag::OnPotentialDrag);
}

void EventSystem::Move(PointerEvent& event) {
    const Vector2 way = event.Position - event.PressPosition;
    if (steeringIgnoredSince && !IsWithin(way, 48)) event.CanClick = false;
    TakeStick(event);
    if (!event.Dragged) return;
    if (!event.IsDragging) {
        if (IsWithin({way.x, 0}, event.DragThreshold.x) && IsWithin({0, way.y}, event.DragThreshold.y)) return;
        event.IsDragging = event.WasDragged = true;
        isSteered = IsSteering(event);
        SendPointer(event.Dragged.Get(), event, &IBeginDrag::OnBeginDrag);
    }
    // Dragging a list by one of its buttons doesn't click the button.
    if (event.Pressed && event.Pressed != event.Dragged) {
        event.CanClick = false;
        SendPointer(std::exchange(event.Pressed, nullptr).Get(), event, &IPointerUp::OnPointerUp);
    }
    SendPointer(event.Dragged.Get(), event, &IDrag::OnDrag);
}

// A thumb that lies on a joystick steers with it, even if touches were locked when it was put there, or since then, or if
// another screen has come.
void EventSystem::TakeStick(PointerEvent& event) {
    const bool isHeld = IsSteering(event) ? event.Dragged->IsActive() : event.Pressed || event.Dragged;
    if (isHeld) return;
    Object* stick = FindPointerListener<IDrag>(event.Over);
    if (!stick || !stick->Get<ITakesTheRest>()) return;
    event.Pressed = event.Dragged = stick;
    event.IsDragging = false;
    event.DragThreshold = {}; // the old value may belong to an earlier press
}

void EventSystem::HandOver(int finger, Object& dragged) {
    PointerEvent& event = EventOf(finger);
    event.Dragged = dragged;
    event.Pressed = nullptr;
    event.IsDragging = event.WasDragged = true;
    event.CanClick = false;
}

void EventSystem::Release(PointerEvent& event, bool canceled) {
    Ref<Object> pressed = event.Pressed;
    SendPointer(pressed.Get(), event, &IPointerUp::OnPointerUp);
    Object* click = FindPointerListener<IPointerClick>(event.Over);
    if (!canceled && event.CanClick && pressed && click && (click == pressed || pressed->IsInside(*click))) {
        clicked = click;
        isSteered = std::ranges::any_of(events, IsSteering); // the other thumb
        steeringIgnoredSince.reset();
        SendPointer(click, event, &IPointerClick::OnPointerClick);
    }
    if (event.IsDragging) SendPointer(event.Dragged.Get(), event, &IEndDrag::OnEndDrag);
    event.IsDragging = false;
    event.Pressed = event.Dragged = nullptr;
    MoveOver(event, nullptr);
}

void EventSystem::EndAll() {
    for (size_t i = 0; i < events.size(); ++i) {
        if (events[i].Pressed || events[i].Dragged || events[i].Over) Release(events[i], true);
    }
}

} // namespace Engine
