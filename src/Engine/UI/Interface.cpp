/*
 * Lays out, draws and hit-tests the canvases. InterfaceWalk descends from a canvas and computes
 * the DrawState of a rectangle from that of its parent; drawing and hit tests share this step, so
 * both use the same placement. Layout sizes canvases and groups first, then fills the shared draw
 * list, which Draw returns by reference. Controls reach the shared list of new texts through a
 * pointer in the state.
 */
#include "Engine/UI/Interface.h"
#include "Engine/UI/Pointer.h"

#include "Engine/Scene/Camera.h"
#include "Engine/UI/Canvas.h"
#include "Engine/UI/Groups.h"
#include "Engine/UI/LayoutGroup.h"
#include "Engine/UI/Text.h"

namespace Engine {

namespace {

Vector2 screenSize{1080, 1920};
Rect safeArea{0, 0, 1080, 1920};
DrawList drawList;
std::vector<Ref<Text>> newTexts;

bool IsVisible(const Object& object) { return object.IsAlive() && object.IsSetActive(); }

} // namespace

// Visits the rectangles of a canvas, parents first. Each inherits the drawing state of its parent.
struct InterfaceWalk {
    static DrawState Enter(const Object& object, RectTransform& rect, const DrawState& above) {
        DrawState state = above;
        Vector2 reference = rect.Reference(above.Area);
        rect.Sync(reference);
        state.Place = above.Place * Canvas::LocalPlacement(object, reference + rect.AnchoredPosition);
        // Anchors give a share of the parent's size, and SizeDelta is added: full-width anchors in
        // a parent 400 wide with a delta of -20 give 380, and a pivot of 0.5 then puts the left
        // edge at -190.
        Vector2 size =
            Vector2{above.Area.width, above.Area.height} * (rect.AnchorMax - rect.AnchorMin) + rect.SizeDelta;
        state.Area = {-rect.Pivot.x * size.x, -rect.Pivot.y * size.y, size.x, size.y};
        return Frame(rect, state);
    }

    // Controls can change the state for those after them on the same rectangle and for its
    // children. This runs for drawing, hit tests and StateOf alike, so a control's Frame must
    // tolerate several calls per frame.
    static DrawState Frame(RectTransform& rect, DrawState state) {
        for (Control* control : rect.controls) {
            if (control->IsActiveAndEnabled()) control->Frame(state);
        }
        return state;
    }

    static DrawState Top(RectTransform& rect) {
        DrawState state;
        state.Place = rect.ToScreen();
        state.Area = rect.Area();
        state.Clip = {0, 0, screenSize.x, screenSize.y};
        state.NewTexts = &newTexts;
        return Frame(rect, state);
    }

    // True for nested canvases with their own sorting order, which are drawn separately.
    static bool IsApart(const RectTransform& rect) {
        return rect.canvas && rect.canvas->OverrideSorting && rect.canvas->IsActiveAndEnabled();
    }

    static void Draw(const RectTransform& rect, const DrawState& state) {
        // Zero alpha skips the controls of this rectangle, but its children are still entered, so
        // they are synced and their Frame still runs.
        if (state.Alpha > 0) {
            for (size_t i = 0; i < rect.controls.size(); ++i) {
                if (rect.controls[i]->IsActiveAndEnabled()) rect.controls[i]->Draw(drawList, state);
            }
        }
        for (Object* child : rect.Owner().Children()) {
            if (!IsVisible(*child)) continue;
            auto* childRect = child->Get<RectTransform>();
            if (childRect && !IsApart(*childRect)) Draw(*childRect, Enter(*child, *childRect, state));
        }
    }

    static void FindUnder(const RectTransform& rect, const DrawState& state, Vector2 pixels,
                          std::vector<Ref<Object>>& found) {
        if (state.Place.Determinant() == 0) return; // invisible, such as a canvas behind the camera
        auto children = rect.Owner().Children();
        // Children go before the rectangle itself and from last to first, the reverse of Draw, so
        // the topmost objects are found first.
        for (size_t i = children.size(); i-- > 0;) {
            if (!IsVisible(*children[i])) continue;
            auto* childRect = children[i]->Get<RectTransform>();
            if (childRect && !IsApart(*childRect))
                FindUnder(*childRect, Enter(*children[i], *childRect, state), pixels, found);
        }
        // Tests the point in the rectangle's own coordinates: with its pivot at x 300 and a scale
        // of 2, pixel 380 becomes 40. A miss here doesn't rule out the children, which were tested
        // above.
        if (!state.BlocksTouches || !state.Clip.Contains(pixels) ||
            !state.Area.Contains(Inverse(state.Place).Point(pixels)))
            return;
        for (Control* control : rect.controls) {
            if (control->IsActiveAndEnabled() && control->IsTouchable()) return found.push_back(rect.Owner());
        }
    }
};

void Interface::SetScreen(Vector2 size, Rect safe) {
    screenSize = size;
    Camera::SetScreen(size);
    safeArea = safe.width > 0 && safe.height > 0 ? safe : Rect{0, 0, size.x, size.y};
    for (Canvas* canvas : Canvas::InDrawingOrder()) canvas->Fit();
}
Vector2 Interface::ScreenSize() { return screenSize; }
Rect Interface::SafeArea() { return safeArea; }

void Interface::Layout() {
    // Listeners of new texts may change the interface, which is then laid out once more, at most three times.
    for (int round = 0; round < 3; ++round) {
        for (Canvas* canvas : Canvas::InDrawingOrder()) canvas->Fit();
        ScreenFitter::FitAll();
        LayoutRebuilder::Update();
        newTexts.clear();
        drawList.Begin();
        for (Canvas* canvas : Canvas::InDrawingOrder()) {
            RectTransform& rect = canvas->Transform();
            InterfaceWalk::Draw(rect, StateOf(rect));
            if (canvas->Mode == ECanvasMode::World) drawList.EndWorld();
        }
        drawList.End();
        if (newTexts.empty() || Text::TextChanged().Count() == 0) return;
        // Iterates over a copy, since a state computed by a listener can add to the original. A
        // listener may also destroy a later text, hence the test in the loop.
        auto texts = newTexts;
        for (auto& text : texts) {
            if (text) Text::TextChanged().Invoke(*text);
        }
    }
}

const DrawList& Interface::Draw() { return drawList; }

void Interface::FindUnder(Vector2 pixels, std::vector<Ref<Object>>& found) {
    found.clear();
    auto canvases = Canvas::InDrawingOrder();
    for (size_t i = canvases.size(); i-- > 0;) {
        RectTransform& rect = canvases[i]->Transform();
        InterfaceWalk::FindUnder(rect, StateOf(rect), pixels, found);
    }
    // Moves objects with an ITakesTheRest component, such as a joystick, behind the others and
    // keeps the order otherwise, so a button covered by the joystick still comes first.
    std::ranges::stable_partition(found, [](const Ref<Object>& object) {
        return std::ranges::none_of(object->Components(),
                                    [](Component* one) { return dynamic_cast<ITakesTheRest*>(one) != nullptr; });
    });
}

// Climbs to the root and enters the rectangles on the way back down. The const is cast away
// because Enter syncs the rectangle and runs the Frame of its controls.
DrawState Interface::StateOf(const RectTransform& constRect) {
    auto& rect = const_cast<RectTransform&>(constRect);
    RectTransform* parent = rect.Parent();
    return parent ? InterfaceWalk::Enter(rect.Owner(), rect, StateOf(*parent)) : InterfaceWalk::Top(rect);
}

} // namespace Engine
