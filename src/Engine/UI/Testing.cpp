/*
 * Operates the interface from code as a player would and checks its layout. Controls are looked up
 * by path in all scenes, preferring the most visible match, and are then touched through the event
 * system at their place on the screen. What can't be found or touched throws an error that names
 * the object. FindLayoutFaults works without touches: it measures the controls below a root and
 * returns its findings as text. Positions are valid only after Interface::Layout, so the entry
 * points that measure call it first.
 */
#include "Engine/UI/Testing.h"

#include "Engine/Scene/Scene.h"
#include "Engine/UI/Button.h"
#include "Engine/UI/Canvas.h"
#include "Engine/UI/EventSystem.h"
#include "Engine/UI/Groups.h"
#include "Engine/UI/Image.h"
#include "Engine/UI/Interface.h"
#include "Engine/UI/ScrollView.h"
#include "Engine/UI/Text.h"

namespace Engine::Testing {

namespace {

Vector2 MiddleOf(Object& object) {
    auto* rect = object.Get<RectTransform>();
    if (!rect) throw Error("{0} has no rectangle and cannot be touched", object.Path());
    if (!object.IsActive()) throw Error("{0} is hidden and cannot be touched", object.Path());
    Interface::Layout();
    return rect->ScreenRect().Center();
}

// Updates after each phase, so that a press and its release aren't left waiting for the same
// update.
void Send(PointerInput::EPhase phase, Vector2 position) {
    EventSystem::Current().Feed({phase, 0, position});
    EventSystem::Current().Update();
}

Object* TopAt(Vector2 place) {
    std::vector<Ref<Object>> under;
    Interface::FindUnder(place, under);
    return under.empty() ? nullptr : under[0].Get();
}

// True if a touch on `top` reaches the object or a listener for it.
bool IsReachedBy(Object& object, Object& top) {
    // Nesting counts both ways: the touch may hit a label inside the wanted button, or the button
    // around a wanted label.
    if (top.IsInside(object) || object.IsInside(top)) return true;
    Object* listener = FindPointerListener<IPointerClick>(&top);
    // Siblings also count if their clicks end up at the same listener.
    return listener && listener == FindPointerListener<IPointerClick>(&object);
}

void ExpectReachable(Object& object, Vector2 at) {
    Object* top = TopAt(at);
    if (!top) throw Error("{0} takes no touches at ({1:0}, {2:0})", object.Path(), at.x, at.y);
    if (!IsReachedBy(object, *top)) throw Error("{0} is covered by {1}", object.Path(), top->Path());
}

// Finds all objects that match a path: each name may be any number of levels below the previous one.
void Collect(Object& object, std::string_view path, bool withHidden, std::vector<Object*>& found) {
    // A hidden object ends the search of its whole branch unless hidden ones are wanted.
    if (!object.IsAlive() || (!withHidden && !object.IsActive())) return;
    // "menu/btnPlay" splits into "menu" and "btnPlay". Without a slash, the name is the whole path
    // and the rest is empty.
    std::string_view name = path.substr(0, path.find('/')), rest = path.substr(std::min(name.size() + 1, path.size()));
    if (object.Name == name && rest.empty()) found.push_back(&object);
    // Below a match, only the rest is searched for. Other objects pass the path on unchanged,
    // which is how levels may be skipped.
    if (object.Name == name && !rest.empty()) path = rest;
    for (Object* child : object.Children()) Collect(*child, path, withHidden, found);
}

std::vector<Object*> Collect(std::string_view path, bool withHidden) {
    std::vector<Object*> found;
    for (Scene* scene : Scene::All()) {
        for (Object* root : scene->Roots()) Collect(*root, path, withHidden, found);
    }
    return found;
}

// 0: hidden, 1: covered by another screen or outside the window, 2: visible.
int VisibilityOf(Object& object) {
    if (!object.IsActive()) return 0;
    auto* rect = object.Get<RectTransform>();
    if (!rect) return 1;
    const Vector2 middle = rect->ScreenRect().Center(), screen = Interface::ScreenSize();
    Object* top = TopAt(middle);
    // With nothing touchable at its middle, an object still counts as visible if that point is on
    // the screen.
    return top ? (IsReachedBy(object, *top) ? 2 : 1) : Rect{0, 0, screen.x, screen.y}.Contains(middle) ? 2 : 1;
}

Object* MostVisible(const std::vector<Object*>& found) {
    if (found.size() < 2) return found.empty() ? nullptr : found.front();
    Interface::Layout();
    // Among equals, max_element returns the first, so the order of scenes and children decides.
    return *std::max_element(found.begin(), found.end(),
                             [](Object* a, Object* b) { return VisibilityOf(*a) < VisibilityOf(*b); });
}

// An object without a rectangle is never transparent.
bool IsTransparent(const Object& object) {
    auto* rect = object.Get<RectTransform>();
    return rect && Interface::StateOf(*rect).Alpha <= 0.01f;
}

} // namespace

// Hidden objects are found too, so that IsShown can tell a hidden control from a wrong path, which
// throws.
Object& FindControl(std::string_view path) {
    if (Object* found = MostVisible(Collect(path, true))) return *found;
    throw Error("There is no object \"{0}\" on any screen", path);
}

Object* FindShown(std::string_view path) {
    Object* found = MostVisible(Collect(path, false));
    return found && !IsTransparent(*found) ? found : nullptr;
}

// Scrolls a list, as a player would, until the object is visible. Returns its middle.
static Vector2 ScrollIntoView(Object& object) {
    Vector2 at = MiddleOf(object);
    for (Object* above = object.Parent(); above; above = above->Parent()) {
        auto* scroll = above->Get<ScrollView>();
        // Skips views that don't move the object, such as one with the object beside its content.
        if (!scroll || !scroll->Content || !object.IsInside(scroll->Content->Owner())) continue;
        RectTransform& window = scroll->Viewport ? *scroll->Viewport : scroll->Transform();
        if (window.ScreenRect().Contains(at)) continue;
        Vector2 away = window.ScreenToLocal(at) - window.Area().Center();
        // Brings the object to the window's middle. Local y grows upwards but Position grows
        // downwards: 300 units below the middle gives away.y = -300 and scrolls by +300.
        // SetPosition clamps, so near an end the object stays off the middle.
        scroll->SetPosition(scroll->Position() + Vector2{away.x, -away.y});
        // The object has moved, and the next view further out must be judged by its new place.
        at = MiddleOf(object);
    }
    return at;
}

void Press(Object& object) {
    const Vector2 at = ScrollIntoView(object);
    // Throws if something covers the object, instead of pressing the wrong control.
    ExpectReachable(object, at);
    Send(PointerInput::Down, at);
    Send(PointerInput::Up, at);
}

void Drag(Object& object, Vector2 way) {
    // The way is given in the object's own units and converted to the screen. It is split into
    // eight moves, so a way of 400 advances by 50 each time.
    Vector2 from = MiddleOf(object), step = object.Get<RectTransform>()->ToScreen().Direction(way) / 8;
    Send(PointerInput::Down, from);
    for (int i = 1; i <= 8; ++i) Send(PointerInput::Move, from + step * static_cast<float>(i));
    Send(PointerInput::Up, from + step * 8);
}

void Type(std::string_view path, std::string_view text) {
    // Text and keys go to the event system, not to the object, so the press has to come first.
    Press(path);
    EventSystem::Current().FeedText(text);
    EventSystem::Current().FeedKey(EKey::Enter);
}

std::string TextOf(std::string_view path) { return Find<Text>(path).PlainValue(); }

bool IsShown(std::string_view path) {
    Object& object = FindControl(path);
    // A control that is merely covered or scrolled away still counts as shown.
    return object.IsActive() && !IsTransparent(object);
}

namespace {

struct Shown {
    Object* object;
    Rect area;
    bool isText;
};

// Bounds of the visible characters, often much smaller than the rectangle.
Rect LettersOf(Text& text) {
    const Rect area = text.Transform().Area();
    // Moves the text's bounds to the corner of its rectangle before converting them to the screen.
    return Canvas::Surround(text.Transform().ToScreen() * Placement{{1, 0}, {0, 1}, {area.x, area.Bottom()}},
                            text.Bounds());
}

bool Covers(const Rect& area, const Rect& other) { return area.Intersect(other) == other; }

// False positives of overlaps: a panel with the other control on it covers this one, or this one scrolls in a window
// below the other. A button may have a badge.
bool LiesBehind(const Shown& one, const Shown& other, const Rect& common) {
    // Only parents that the two don't share matter: a common panel lies behind both and hides
    // neither.
    for (Object* above = other.object->Parent(); above && !one.object->IsInside(*above); above = above->Parent()) {
        auto* panel = above->Get<Image>();
        const bool isBadge = other.isText && !one.isText;
        if (panel && (panel->Touchable || isBadge) && panel->Color.a > 0.5f &&
            Covers(panel->Transform().ScreenRect(), common))
            return true;
    }
    for (Object* above = one.object->Parent(); above && !other.object->IsInside(*above); above = above->Parent()) {
        if (above->Get<Mask>()) return true;
    }
    return false;
}

// A large button may have other controls on it that aren't its children.
bool Carries(const Shown& one, const Shown& other) {
    // For a button of 200 by 100, the limit is 14000: a control of 120 by 100 on it is accepted,
    // one of 150 by 100 is not.
    return !one.isText && Covers(one.area, other.area) &&
           other.area.width * other.area.height < 0.7f * one.area.width * one.area.height;
}

} // namespace

// True inside lists and maps, which show only a part of their content.
static bool IsPushedAlong(const Object& object) {
    return object.GetInParents<ScrollView>() || object.GetInParents<Mask>();
}

// Returns one line for each fault, or an empty string. The first loop checks every control against
// the screen and its own text and collects the visible areas; the second compares these in pairs.
std::string FindLayoutFaults(Object& root) {
    Interface::Layout();
    std::vector<Shown> shown; // from back to front
    std::string faults;
    Vector2 screen = Interface::ScreenSize();
    for (Control* control : root.GetAllInChildren<Control>()) {
        auto* text = dynamic_cast<Text*>(control);
        // Plain images and other decoration may overlap freely, so they are left out.
        if ((!text && !dynamic_cast<Pressable*>(control) && !dynamic_cast<ScrollView*>(control)) ||
            !control->IsActiveAndEnabled())
            continue;
        if (text && text->Value.empty()) continue;
        DrawState state = Interface::StateOf(control->Transform());
        Rect area = control->Transform().ScreenRect(), visible = area.Intersect(state.Clip);
        if (state.Alpha <= 0 || visible.width < 1 || visible.height < 1) {
            // Only controls outside the screen are faults, not those that a list has scrolled away.
            if (state.Alpha > 0 && !area.Overlaps({0, 0, screen.x, screen.y}) && !IsPushedAlong(control->Owner())) {
                faults += control->Owner().Path() + " lies outside the screen\n";
            }
            continue;
        }
        bool cut =
            area.x < -0.5f || area.Right() > screen.x + 0.5f || area.y < -0.5f || area.Bottom() > screen.y + 0.5f;
        if (cut && !IsPushedAlong(control->Owner())) faults += control->Owner().Path() + " reaches out of the screen\n";
        if (text) {
            Rect bounds = text->Bounds();
            Vector2 size = text->Transform().Size();
            // Height has more tolerance than width: a rectangle 40 high accepts text up to 40 *
            // 1.25 + 1 = 51.
            if (bounds.width > size.x + 1 || bounds.height > size.y * 1.25f + 1)
                faults += control->Owner().Path() + " is too small for its text\n";
        }
        // Only the letters count for overlaps, as text rectangles often have empty space that may
        // cross others.
        if (text) visible = visible.Intersect(LettersOf(*text));
        shown.push_back({&control->Owner(), visible, text != nullptr});
    }
    for (size_t i = 0; i < shown.size(); ++i) {
        for (size_t j = i + 1; j < shown.size(); ++j) {
            // A control and its own descendants overlap by design.
            if (shown[i].object->IsInside(*shown[j].object) || shown[j].object->IsInside(*shown[i].object)) continue;
            Rect common = shown[i].area.Intersect(shown[j].area);
            if (common.width <= 1 || common.height <= 1) continue;
            // The list runs from back to front, so the first of the pair is the lower one, as
            // Carries and LiesBehind expect.
            if (!Carries(shown[i], shown[j]) && !LiesBehind(shown[i], shown[j], common))
                faults += shown[i].object->Path() + " lies on " + shown[j].object->Path() + "\n";
        }
    }
    return faults;
}

} // namespace Engine::Testing
