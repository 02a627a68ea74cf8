/*
 * Scales interface trees to the screen, maps their units to pixels and decides which canvas covers
 * which. Each canvas enters a shared list when it is added and leaves it in its destructor;
 * InDrawingOrder filters and sorts that list. Fit sets the size and transform of root canvases
 * outside the world, while ToScreen derives the pixel placement, using the same ScaleFactor so
 * that both agree.
 */
#include "Engine/UI/Canvas.h"

#include "Engine/Scene/Camera.h"
#include "Engine/UI/Interface.h"

namespace Engine {

namespace {

// A local static is created on first use, so the list exists however early a canvas is added.
std::vector<Canvas*>& AllCanvases() {
    static std::vector<Canvas*> list;
    return list;
}

// True for a board in the world that shows nothing, such as the hidden health bar of an unhurt unit, or stands further
// outside the screen than any board is wide.
bool IsIdle(const Canvas& canvas, const Camera* eye) {
    if (canvas.Mode != ECanvasMode::World) return false;
    const Object& board = canvas.Owner();
    // A single control means that the object holds nothing but the canvas, so without an active
    // child there is nothing to draw.
    if (canvas.Transform().Controls().size() == 1 && std::ranges::none_of(board.Children(), [](const Object* child) {
            return child->IsAlive() && child->IsSetActive();
        }))
        return true;
    const Vector3 seen = eye ? eye->WorldToViewport(board.Position()) : Vector3{};
    // Written as a negation so that a position that isn't a number counts as outside, too.
    return !(seen.x > -0.75f && seen.x < 1.75f && seen.y > -0.75f && seen.y < 1.75f);
}

} // namespace

void Canvas::OnAdded() {
    Control::OnAdded();
    Transform().canvas = this;
    AllCanvases().push_back(this);
    Transform().isCanvas = IsRoot(); // its size is set when its mode is known
}

Canvas::~Canvas() { std::erase(AllCanvases(), this); }

bool Canvas::IsRoot() const {
    Object* parent = Owner().Parent();
    // Starts at the parent so that the canvas can't find itself.
    return !parent || !parent->GetInParents<Canvas>(true);
}

float Canvas::MatchFor(Vector2 screen) {
    bool landscape = screen.x > screen.y;
    // A portrait screen of 1080 x 2400 has the ratio 0.45 and is scaled by width; 1080 x 1920 has
    // 0.5625 and is scaled by height.
    return screen.x / std::max(screen.y, 1.f) < (landscape ? 1.8f : 0.56f) ? 0 : 1;
}

float Canvas::ScaleFactor() const {
    Vector2 screen = Interface::ScreenSize(), reference = Reference;
    // Turns the reference to the screen's orientation: for 1920 x 1080 pixels, the default becomes
    // 1920 x 1080 units.
    if (Match < 0 && (screen.x > screen.y) != (reference.x > reference.y)) std::swap(reference.x, reference.y);
    float match = Match < 0 ? MatchFor(screen) : Clamp01(Match);
    float wide = std::log2(std::max(screen.x, 1.f) / std::max(reference.x, 1.f));
    float high = std::log2(std::max(screen.y, 1.f) / std::max(reference.y, 1.f));
    // Blends the logarithms, so opposite factors cancel out: 2 by width and 0.5 by height give 1
    // at a match of 0.5, not 1.25.
    return std::exp2(Lerp(wide, high, match));
}

void Canvas::Fit() {
    RectTransform& rect = Transform();
    rect.isCanvas = IsRoot();
    if (!rect.isCanvas || Mode == ECanvasMode::World) return;
    Vector2 screen = Interface::ScreenSize();
    float scale = ScaleFactor();
    // Size in units: 1440 x 2560 pixels at a scale of 1.333 make 1080 x 1920 units.
    rect.SizeDelta = screen / scale;
    rect.Pivot = {0.5f, 0.5f};
    Vector3 place{screen.x / 2, screen.y / 2, 0};
    Quaternion turn;
    auto* eye = Mode == ECanvasMode::Camera && Camera ? Camera->Get<Engine::Camera>() : nullptr;
    if (eye) {
        place = eye->ScreenToWorld({screen.x / 2, screen.y / 2, PlaneDistance});
        turn = eye->Owner().Rotation();
        // Multiplies by the width of one pixel at the plane's distance, which turns pixels per
        // unit into world lengths per unit.
        scale *= Distance(eye->ScreenToWorld({screen.x / 2 + 1, screen.y / 2, PlaneDistance}), place);
    }
    if (Owner().LocalRotation() != turn) Owner().SetRotation(turn);
    if (Owner().LocalPosition() != place) Owner().SetPosition(place);
    if (Owner().LocalScale() != Vector3{scale, scale, scale}) Owner().SetLocalScale({scale, scale, scale});
}

Placement Canvas::ToScreen() const {
    if (Mode == ECanvasMode::World) {
        const Engine::Camera* camera = Engine::Camera::Main();
        Vector3 place = camera ? camera->WorldToScreen(Owner().Position()) : Vector3{};
        // Also taken without a camera, since the place is then zero; the lambda below relies on
        // this when it uses the camera.
        if (!(place.z > 0)) return {{}, {}, {}};
        auto toScreen = [&](Vector3 direction) {
            Vector3 end = camera->WorldToScreen(Owner().WorldMatrix().Point(direction));
            return Vector2{end.x - place.x, end.y - place.y};
        };
        // Each axis is the projected step of one unit from the centre, so perspective within the
        // board is ignored.
        return {toScreen(Vector3::Right()), toScreen(Vector3::Up()), {place.x, place.y}};
    }
    Vector2 screen = Interface::ScreenSize();
    float scale = ScaleFactor();
    // The y axis is negated because units count upwards and pixels downwards.
    return {{scale, 0}, {0, -scale}, screen / 2};
}

std::span<Canvas* const> Canvas::InDrawingOrder() {
    // Sorts by order and index, which is faster than a stable sort: in a fight each unit has a canvas.
    static std::vector<std::tuple<int, int, size_t>> places;
    // Reused between calls to save allocations, so the returned span holds only until the next
    // call.
    static std::vector<Canvas*> sorted;
    places.clear();
    sorted.clear();
    const auto& all = AllCanvases();
    const auto* eye = Engine::Camera::Main();
    for (size_t i = 0; i < all.size(); ++i) {
        const Canvas& canvas = *all[i];
        if (!canvas.IsActiveAndEnabled() || (!canvas.Transform().isCanvas && !canvas.OverrideSorting) ||
            IsIdle(canvas, eye))
            continue;
        // The layer outranks the sorting order: a world canvas of order 100 still lies behind an
        // overlay of order 0. Equal orders fall back to the index in the list.
        int layer = canvas.Mode == ECanvasMode::World ? 0 : canvas.Mode == ECanvasMode::Camera ? 1 : 2;
        places.emplace_back(layer, canvas.SortingOrder, i);
    }
    if (!std::is_sorted(places.begin(), places.end())) std::sort(places.begin(), places.end());
    for (auto [layer, order, i] : places) sorted.push_back(all[i]);
    return sorted;
}

Placement Canvas::LocalPlacement(const Object& object, Vector2 position) {
    Vector3 scale = object.LocalScale();
    Quaternion turn = object.LocalRotation();
    if (turn == Quaternion{}) return {{scale.x, 0}, {0, scale.y}, position};
    // Rotations about x and y are projected: a flipping card becomes narrower.
    Vector3 x = turn * Vector3{scale.x, 0, 0}, y = turn * Vector3{0, scale.y, 0};
    // Dropping z does the projection: a card turned by 60 degrees about y is half as wide.
    return {{x.x, x.y}, {y.x, y.y}, position};
}

Rect Canvas::Surround(const Placement& place, const Rect& area) {
    // Without rotation two opposite corners are enough. Their order may be reversed, as y is
    // flipped on the way to pixels, hence the minimum and the absolute value.
    if (place.X.y == 0 && place.Y.x == 0) {
        Vector2 a = place.Point({area.x, area.y}), b = place.Point({area.Right(), area.Bottom()});
        return {std::min(a.x, b.x), std::min(a.y, b.y), std::abs(b.x - a.x), std::abs(b.y - a.y)};
    }
    Vector2 low = place.Point({area.x, area.y}), high = low;
    for (Vector2 corner :
         {Vector2{area.Right(), area.y}, Vector2{area.x, area.Bottom()}, Vector2{area.Right(), area.Bottom()}}) {
        Vector2 p = place.Point(corner);
        low = {std::min(low.x, p.x), std::min(low.y, p.y)};
        high = {std::max(high.x, p.x), std::max(high.y, p.y)};
    }
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}

} // namespace Engine
