#include "Engine/Render/WorldPainter.h"

#include "Engine/Animation/SkeletonView.h"
#include "Engine/Render/WorldGraphic.h"
#include "Engine/Scene/Camera.h"
#include "Engine/UI/RectTransform.h"

namespace Engine {

void WorldPainter::Paint(const Camera& camera, Vector2 size) {
    screen = {0, 0, size.x, size.y};
    const Object& eye = camera.Owner();
    Quaternion turn = eye.Rotation();
    place = eye.Position();
    right = turn * Vector3::Right();
    up = turn * Vector3::Up();
    forward = turn * Vector3::Forward();
    ahead = Normalize(Vector3{forward.x + up.x, 0, forward.z + up.z});
    orthographic = camera.Orthographic;
    nearest = camera.Near;
    scale = size.y / 2 /
            std::max(orthographic ? camera.OrthographicSize : std::tan(camera.FieldOfView / 2 * DegToRad), 1e-4f);

    entries.clear();
    auto add = [&](const Object& object, Name layer, int sorting, bool stands, WorldGraphic* graphic,
                   SkeletonView* figure) {
        Vector3 at = object.Position();
        if (SortingGroup* group = SortingGroup::Above(object)) {
            layer = group->SortingLayer;
            sorting = group->SortingOrder;
            at = group->Owner().Position();
        }
        // What is higher up hides what stands in the same place.
        entries.push_back(
            {WorldGraphic::PlaceOfLayer(layer), sorting, at.y * 0.01f - Dot(at, ahead), stands, graphic, figure});
    };
    for (WorldGraphic* graphic : WorldGraphic::Shown()) {
        add(graphic->Owner(), graphic->SortingLayer, graphic->SortingOrder, !graphic->LiesOnGround(), graphic, nullptr);
    }
    for (SkeletonView* figure : SkeletonView::Shown()) {
        // Those on a rectangle belong to the interface.
        if (!figure->Owner().Get<RectTransform>()) add(figure->Owner(), {}, 0, true, nullptr, figure);
    }
    std::stable_sort(entries.begin(), entries.end(), [](const Entry& a, const Entry& b) {
        return std::tie(a.Layer, a.Order, a.Stands, a.Near) < std::tie(b.Layer, b.Order, b.Stands, b.Near);
    });
    for (const Entry& entry : entries) entry.Graphic ? entry.Graphic->Paint(*this) : PaintFigure(*entry.Figure);
}

float WorldPainter::ScaleAt(Vector3 point) const {
    return orthographic ? scale : scale / std::max(Dot(point - place, forward), 0.01f);
}

Vector2 WorldPainter::ToScreen(Vector3 point) const {
    Vector3 way = point - place;
    float s = ScaleAt(point);
    return {screen.width / 2 + Dot(way, right) * s, screen.height / 2 - Dot(way, up) * s};
}

std::optional<Placement> WorldPainter::PlaceOf(const Object& object, bool lies) const {
    const Matrix4& world = object.WorldMatrix();
    if (Dot(world.T - place, forward) < nearest && !orthographic) return {};
    float s = ScaleAt(world.T);
    auto seen = [&](Vector3 axis) { return Vector2{Dot(axis, right) * s, -Dot(axis, up) * s}; };
    Placement result{seen(world.X), seen(world.Y), ToScreen(world.T)};
    if (lies) return result;
    // It turns to the eye: the directions stay, the lengths are the full ones.
    float wide = Length(world.X) * s, high = Length(world.Y) * s;
    Vector2 x = Normalize(result.X), y = Normalize(result.Y);
    if (x == Vector2{}) x = y == Vector2{} ? Vector2{1, 0} : Vector2{-y.y, y.x};
    if (y == Vector2{} || std::abs(Dot(x, y)) > 0.98f) y = {x.y, -x.x};
    result.X = x * wide;
    result.Y = y * high;
    return result;
}

Rect WorldPainter::SeenGround(float height) const {
    Vector2 low{INFINITY, INFINITY}, high{-INFINITY, -INFINITY};
    for (Vector2 corner : {Vector2{-1, -1}, {1, -1}, {1, 1}, {-1, 1}}) {
        Vector2 half = Vector2{screen.width, screen.height} / (2 * scale) * corner;
        Vector3 side = right * half.x + up * half.y;
        Vector3 from = orthographic ? place + side : place, way = orthographic ? forward : forward + side;
        // An eye that sees the horizon sees a good deal, but not everything.
        float distance = way.y < -0.02f ? std::min((height - from.y) / way.y, 300.f) : 300;
        Vector3 hit = from + way * distance;
        low = {std::min(low.x, hit.x), std::min(low.y, hit.z)};
        high = {std::max(high.x, hit.x), std::max(high.y, hit.z)};
    }
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}

void WorldPainter::AddQuad(const Patch& patch, const std::array<Vector2, 4>& p, Color color) {
    if (p[0].y == p[1].y && p[1].x == p[2].x && p[2].y == p[3].y && p[3].x == p[0].x && p[0].x < p[2].x &&
        p[0].y < p[2].y) {
        Rect area{p[0].x, p[0].y, p[2].x - p[0].x, p[2].y - p[0].y};
        return batch.AddRect(patch, area, patch.At(0, 0), patch.At(1, 1), color, screen);
    }
    const Corner quad[] = {MakeCorner(p[0], color, patch.At(0, 0)), MakeCorner(p[1], color, patch.At(1, 0)),
                           MakeCorner(p[2], color, patch.At(1, 1)), MakeCorner(p[3], color, patch.At(0, 1))};
    batch.AddPolygon(patch.Page, quad, screen);
}

void WorldPainter::AddDot(Vector2 middle, float size, Color color, Name picture) {
    int edge = 0;
    // Few sizes serve all dots.
    float painted = std::exp2(std::ceil(std::log2(std::clamp(size, 4.f, 256.f))));
    Patch patch =
        picture.Empty() ? stock.RoundBox(painted / 2, painted / 2, edge) : stock.Picture(picture, {painted, painted});
    batch.AddRect(patch, {middle.x - size / 2, middle.y - size / 2, size, size}, patch.At(0, 0), patch.At(1, 1), color,
                  screen);
}

void WorldPainter::AddRibbon(std::span<const RibbonPoint> points) {
    if (points.size() < 2) return;
    Patch white = stock.White();
    Vector2 uv = white.At(0.5f, 0.5f);
    corners.clear();
    order.clear();
    for (size_t i = 0; i < points.size(); ++i) {
        Vector2 way = Normalize(points[std::min(i + 1, points.size() - 1)].Place - points[i ? i - 1 : 0].Place);
        Vector2 side{-way.y, way.x};
        float half = points[i].Width / 2, inner = std::max(half - 0.5f, 0.f);
        Color color = points[i].Color, clear = color.WithAlpha(0);
        corners.push_back(MakeCorner(points[i].Place - side * (half + 0.5f), clear, uv));
        corners.push_back(MakeCorner(points[i].Place - side * inner, color, uv));
        corners.push_back(MakeCorner(points[i].Place + side * inner, color, uv));
        corners.push_back(MakeCorner(points[i].Place + side * (half + 0.5f), clear, uv));
        for (size_t strip = 0; i > 0 && strip < 3; ++strip) {
            size_t a = i * 4 + strip, b = a - 4;
            for (size_t corner : {b, b + 1, a + 1, b, a + 1, a}) order.push_back(static_cast<uint16_t>(corner));
        }
    }
    batch.AddTriangles(white.Page, corners, order);
}

void WorldPainter::PaintFigure(SkeletonView& view) {
    auto where = PlaceOf(view.Owner(), false);
    if (!where) return;
    // Far outside nobody needs to be posed. No figure is larger than this.
    float reach = 8 * std::max(Length(where->X), Length(where->Y));
    if (!Rect{-reach, -reach, screen.width + 2 * reach, screen.height + 2 * reach}.Contains(where->T)) return;
    for (const PosedShape& shape : view.Shapes()) {
        if (shape.Points.size() < 3 || shape.Color.a <= 0) continue;
        outline.clear();
        for (Vector2 point : shape.Points) outline.push_back(where->Point(point));
        batch.AddShape(stock.White(), outline, shape.Triangles, shape.Color, screen);
    }
}

} // namespace Engine
