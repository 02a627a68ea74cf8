/*
 * Turns a camera's view of the world into triangles in a batch. Paint first takes the eye's axes
 * and scale from the camera, then collects and sorts the visible entries, and draws them from back
 * to front with the shadows and the light put in between. The projection methods, ToScreen,
 * PlaceOf and their relatives, rely on that eye, so it has to be set before anything is added.
 * AddBand, AddNet, AddCutout and AddRibbon refill the same scratch buffers, whose contents last
 * until the next such call.
 */
#include "Engine/Render/WorldPainter.h"

#include "Engine/Animation/SkeletonView.h"
#include "Engine/Render/Country.h"
#include "Engine/Render/Dim.h"
#include "Engine/Render/FigurePainter.h"
#include "Engine/Render/WorldGraphic.h"
#include "Engine/Scene/Camera.h"
#include "Engine/UI/RectTransform.h"

namespace Engine {

// Makes a painter for another rectangle of the same world, in the pixel coordinates of View(),
// that paints into its own batch. The eye moves by the distance between the two middles: 50 pixels
// to the right at a scale of 100 are 0.5 m along `right`. Pixels count downwards, so `up` is
// subtracted.
WorldPainter::WorldPainter(const WorldPainter& eye, const Rect& view, Batch& into)
    : Shadow(eye.Shadow), textures(eye.textures), batch(into),
      items(eye.textures, into, true), screen{0, 0, view.width, view.height}, right(eye.right), up(eye.up),
      forward(eye.forward), ahead(eye.ahead), scale(eye.scale) {
    Vector2 way = (view.Center() - eye.View().Center()) / scale;
    place = eye.place + right * way.x - up * way.y;
}

Rect WorldPainter::View() const {
    // Pixels from the world's origin, right and down, in whole numbers: an eye 3 m to the right at
    // a scale of 100, with a screen 1000 wide, starts at 300 - 500 = -200.
    return {std::round(Dot(place, right) * scale - screen.width / 2),
            std::round(-Dot(place, up) * scale - screen.height / 2), screen.width, screen.height};
}

void WorldPainter::Paint(const Camera& camera, Vector2 size) {
    begin = batch.Corners().size();
    TakeEye(camera, size);
    const Vector3 middle = OnGround(size / 2);
    // The ground in the middle of the screen decides the direction of the shadows; without a
    // result the previous one stays.
    if (auto shadow = Country::ShadowAt({middle.x, middle.z})) Shadow = *shadow;
    CollectEntries();

    // Shadows are below everything that stands; light is applied before the effects.
    const int ground = WorldGraphic::PlaceOfLayer({}), effects = WorldGraphic::PlaceOfLayer("Effects");
    bool hasShadows = false, isLit = false;
    auto light = [&] {
        // Called before the first effect and again after the loop, for scenes without effects; the
        // flag lets it run once.
        if (std::exchange(isLit, true)) return;
        Dim::PaintAll(*this);
        if (Country::Lands().empty()) return;
        Country::PaintAir(*this);
        Country::PaintLight(*this);
    };
    for (const Entry& entry : entries) {
        // Entries are sorted by layer, and what lies comes before what stands within an order. So
        // the shadows fall on the lower layers and the ground already painted, but not on the
        // first standing thing or those after it.
        if (!hasShadows && entry.Layer >= ground && entry.Stands) {
            PaintShadows();
            hasShadows = true;
        }
        if (entry.Layer >= effects) light();
        if (entry.Part >= 0)
            entry.Graphic->PaintPart(*this, entry.Part);
        else
            entry.Graphic ? entry.Graphic->Paint(*this) : PaintFigure(*entry.Figure);
    }
    light();
}

void WorldPainter::TakeEye(const Camera& camera, Vector2 size) {
    screen = {0, 0, size.x, size.y};
    const Object& eye = camera.Owner();
    const Quaternion turn = eye.Rotation();
    place = eye.Position();
    right = turn * Vector3::Right();
    up = turn * Vector3::Up();
    forward = turn * Vector3::Forward();
    // The direction along the ground that leads up the screen. `forward` alone would vanish when
    // looking straight down, and `up` alone when looking at the horizon; their sum works for both.
    // Looking 45 degrees down along z, they add up to (0, 0, 1).
    ahead = Normalize(Vector3{forward.x + up.x, 0, forward.z + up.z});
    orthographic = camera.Orthographic;
    nearest = camera.Near;
    // Pixels per metre, in a perspective view at a depth of 1: 1920 pixels with a half height of 5
    // m give 960 / 5 = 192. The lower limit avoids a division by zero.
    scale = size.y / 2 / std::max(camera.HalfView(1).y, 1e-4f);
    if (!orthographic) return;
    // Moves by whole pixels, so that the cached ground matches.
    const Vector2 off{Dot(place, right) * scale - size.x / 2, -Dot(place, up) * scale - size.y / 2};
    // The eye moves by at most half a pixel in each direction: an offset of 123.4 becomes 123,
    // which at a scale of 100 is 4 mm to the left.
    place = place + right * ((std::round(off.x) - off.x) / scale) - up * ((std::round(off.y) - off.y) / scale);
}

// Everything visible, from back to front.
void WorldPainter::CollectEntries() {
    entries.clear();
    auto add = [&](const Object& object, Name layer, int sorting, bool stands, WorldGraphic* graphic,
                   SkeletonView* figure) {
        Vector3 at = object.Position();
        // The members take over the group's layer, order and place, so they get the same depth and
        // other things can't slip between them by distance.
        if (SortingGroup* group = SortingGroup::Above(object)) {
            layer = group->SortingLayer;
            sorting = group->SortingOrder;
            at = group->Owner().Position();
        }
        // In the same place, the higher object is in front.
        entries.push_back(
            {WorldGraphic::PlaceOfLayer(layer), sorting, at.y * 0.01f - Dot(at, ahead), stands, graphic, figure});
    };
    for (WorldGraphic* graphic : WorldGraphic::Shown()) {
        // Runs before the visibility test and for graphics outside the screen too, and AddPart
        // tests nothing: leaving out distant parts is up to the graphic.
        graphic->AddParts(*this);
        const bool stands = !graphic->LiesOnGround();
        if (IsNear(graphic->Owner(), graphic->Extent(), stands))
            add(graphic->Owner(), graphic->SortingLayer, graphic->SortingOrder, stands, graphic, nullptr);
    }
    for (SkeletonView* figure : SkeletonView::Shown()) {
        // Figures with a RectTransform belong to the interface. Figures far outside the screen aren't posed.
        if (IsNear(figure->Owner(), figure->Extent(), true) && !figure->Owner().Get<RectTransform>())
            add(figure->Owner(), {}, 0, true, nullptr, figure);
    }
    // False sorts before true, so lying things come first. A stable sort keeps equal entries in
    // the order in which they were added, so that overlapping ones don't swap between frames.
    std::stable_sort(entries.begin(), entries.end(), [](const Entry& a, const Entry& b) {
        return std::tie(a.Layer, a.Order, a.Stands, a.Near) < std::tie(b.Layer, b.Order, b.Stands, b.Near);
    });
}

bool WorldPainter::IsNear(const Object& object, float extent, bool stands) const {
    if (extent == INFINITY) return true;
    const Matrix4& world = object.WorldMatrix();
    // The longest axis counts, so that the sphere also contains an object that is stretched in one
    // direction.
    float radius =
        extent * std::sqrt(std::max({LengthSquared(world.X), LengthSquared(world.Y), LengthSquared(world.Z)}));
    // The shadow lies on the ground, also of an object in the air.
    if (stands) radius = (radius + std::abs(world.T.y)) * (1 + Length(Shadow));
    // Compares a sphere with the planes through the screen's edges. A perspective view widens with the depth.
    const Vector3 way = world.T - place;
    const float depth = orthographic ? 1 : Dot(way, forward);
    auto touches = [&](Vector3 axis, float pixels) {
        const float half = pixels / 2 / scale; // of the view, at a depth of 1
        // In perspective the screen's edge is a slanted plane through the eye, and the root turns
        // the distance from it into a sideways one: with `half` = 1, a radius of 1 reaches 1.41
        // past the edge. Behind the eye the depth is negative, so only a large enough radius still
        // touches.
        return std::abs(Dot(way, axis)) <= half * depth + radius * (orthographic ? 1 : std::sqrt(1 + half * half));
    };
    return touches(right, screen.width) && touches(up, screen.height);
}

// Parts sort one by one in the default layer with order 0, whatever the graphic's own layer, order
// or group. The index decides which part PaintPart is asked for.
void WorldPainter::AddPart(WorldGraphic& graphic, Vector3 at, int part) {
    entries.push_back(
        {WorldGraphic::PlaceOfLayer({}), 0, at.y * 0.01f - Dot(at, ahead), true, &graphic, nullptr, part});
}

void WorldPainter::PaintShadows() {
    // All shadows are painted in one pass, so that the shadow of a near object doesn't cover a
    // farther one. Parts are skipped: the graphic's PaintShadow runs for its whole entry alone.
    for (const Entry& entry : entries) {
        if (!entry.Stands) continue;
        if (entry.Figure && entry.Figure->HasShadow) PaintShadow(*entry.Figure);
        if (entry.Graphic && entry.Part < 0) entry.Graphic->PaintShadow(*this);
    }
}

// Draws the figure's silhouette again, dark and skewed along the sun's direction; a low resolution makes it soft.
void WorldPainter::PaintShadow(SkeletonView& view) {
    const SkeletonData& data = view.Data();
    const FigurePart& silhouette = data.Silhouette(view.Skin);
    const Object& owner = view.Owner();
    Vector3 foot = owner.Position() + view.Shift();
    // A point in the air casts its shadow sideways by its height: 2 m up with Shadow.x = 0.5 moves
    // the foot 1 m along x, and y becomes 0.
    foot = {foot.x + Shadow.x * foot.y, 0, foot.z + Shadow.y * foot.y}; // a jump leaves it on the ground
    const Vector2 size = view.Scale * Vector2{1, view.Uprightness()} * (data.Unit * owner.Scale().x);
    if (!silhouette.Has(EPartLook::Outline)) return;
    Rect area;
    // Roughly a third of the resolution on the screen, at the depth of the foot. The absolute
    // value is needed because a mirrored figure has a negative width.
    const Patch patch = textures.Part(silhouette, EPartLook::Outline, std::abs(size.x) * ScaleAt(foot) * 0.35f, area);
    auto at = [&](float x, float y) {
        // Height in the figure becomes distance along the ground: a point 2 m high lands twice
        // `Shadow` away from the foot.
        float high = y * size.y;
        return ToScreen(foot + Vector3{x * size.x + Shadow.x * high, 0, Shadow.y * high});
    };
    // The figure's y grows upwards, so the area's Bottom() is its head and goes to the top edge of
    // the patch.
    const float low = area.y, top = area.Bottom();
    AddQuad(patch, {at(area.x, top), at(area.Right(), top), at(area.Right(), low), at(area.x, low)},
            ShadowColor.WithAlpha(ShadowColor.a * view.Tint.a));
}

void WorldPainter::AddShadow(const Patch& patch, Vector3 foot, Vector2 size, float footShare, bool flip) {
    if (size.y > 0.8f) {
        // A contact shadow at the foot.
        int edge = 0;
        Patch soft = textures.RoundBox(32, 31, edge);
        // Half the extents on the ground: a width of 2 gives 0.6 along x and 0.4 along z, and the
        // depth stops growing at 0.8.
        Vector3 x{size.x * 0.3f, 0, 0}, z{0, 0, std::min(size.x * 0.2f, 0.8f)};
        AddQuad(soft, {ToScreen(foot - x + z), ToScreen(foot + x + z), ToScreen(foot + x - z), ToScreen(foot - x - z)},
                ShadowColor.WithAlpha(0.42f));
    }
    Vector3 half{size.x / 2, 0, 0}, way{Shadow.x * size.y, 0, Shadow.y * size.y};
    // Swaps the left and right corners while the texture coordinates stay, which mirrors the
    // picture.
    if (flip) half = -half;
    std::array<Vector2, 4> p{ToScreen(foot - half + way), ToScreen(foot + half + way), ToScreen(foot + half),
                             ToScreen(foot - half)};
    const Corner quad[] = {MakeCorner(p[0], ShadowColor, patch.At(0, 0)), MakeCorner(p[1], ShadowColor, patch.At(1, 0)),
                           MakeCorner(p[2], ShadowColor, patch.At(1, 1 - footShare)),
                           MakeCorner(p[3], ShadowColor, patch.At(0, 1 - footShare))};
    batch.AddPolygon(patch.Page, quad, screen);
}

Vector3 WorldPainter::OnGround(Vector2 pixel) const {
    Vector2 half = (pixel - Vector2{screen.width, screen.height} / 2) / scale;
    Vector3 side = right * half.x - up * half.y;
    // The scale holds at a depth of 1, so in perspective `forward + side` is the ray through the
    // pixel; in an orthographic view the rays are parallel and start beside each other.
    Vector3 from = orthographic ? place + side : place, way = orthographic ? forward : forward + side;
    // From 10 m up, a ray that sinks 0.5 per step meets the ground after 20 steps. A ray that is
    // nearly level or rises would miss it, so it ends after 300 steps, above the ground.
    return from + way * (way.y < -0.02f ? std::min(-from.y / way.y, 300.f) : 300.f);
}

void WorldPainter::AddBand(std::span<const BandPoint> points, Color color) {
    // One point in the middle of the white patch serves all corners, so the colour comes from the
    // vertices alone.
    Vector2 uv = White().At(0.5f, 0.5f);
    corners.clear();
    order.clear();
    // A bit for each edge of the screen beyond which both sides of the point lie.
    auto edgesPassed = [&](const BandPoint& p) {
        auto both = [&](auto&& f) { return f(p.LeftClear) && f(p.RightClear); };
        // Left is 1, top 2, right 4 and bottom 8; a point beyond the upper left corner gives 3.
        return both([&](Vector2 q) { return q.x < 0; }) | both([&](Vector2 q) { return q.y < 0; }) << 1 |
               both([&](Vector2 q) { return q.x > screen.width; }) << 2 |
               both([&](Vector2 q) { return q.y > screen.height; }) << 3;
    };
    int before = 0;
    for (size_t i = 0; i < points.size(); ++i) {
        const BandPoint& p = points[i];
        const Corner clear = MakeCorner({}, color.WithAlpha(0), uv),
                     full = MakeCorner({}, color.WithAlpha(color.a * p.Opacity), uv);
        for (auto [place, corner] :
             {std::pair(p.LeftClear, clear), {p.Left, full}, {p.Right, full}, {p.RightClear, clear}}) {
            // Added for hidden points as well, because the indices below count on four corners per
            // point. Being 16 bits wide, they reach 16384 points.
            corners.push_back(corner);
            corners.back().Position = place;
        }
        // A segment is invisible if both its ends are beyond the same edge; it may cross a corner otherwise.
        const int beyond = edgesPassed(p);
        if (i > 0 && !(beyond & before)) {
            for (size_t strip = 0; strip < 3; ++strip) {
                // Three strips join this point to the one before: a fading edge, the full middle
                // and the other fading edge. `a` is a corner of this point, `b` the same corner of
                // the previous one.
                size_t a = i * 4 + strip, b = a - 4;
                for (size_t corner : {b, b + 1, a + 1, b, a + 1, a}) order.push_back(static_cast<uint16_t>(corner));
            }
        }
        before = beyond;
    }
    batch.AddTriangles(White().Page, corners, order);
}

void WorldPainter::AddNet(int page, const Rect& uv) {
    constexpr int across = 14, down = 24;
    corners.clear();
    order.clear();
    for (int y = 0; y <= down; ++y) {
        for (int x = 0; x <= across; ++x) {
            // On whole pixels, and a hundredth inside: SDL's software renderer cuts parts of pixels off.
            Vector2 share = Mesh::ShareOf(x, y, across, down);
            // The texture coordinates are computed from the rounded pixel, so rounding doesn't
            // distort the picture.
            Vector2 pixel{std::round(share.x * screen.width), std::round(share.y * screen.height)};
            // At most 1, else SDL draws nothing at all.
            corners.push_back(MakeCorner(pixel, {},
                                         {std::min(1.f, uv.x + (pixel.x + 0.01f) / screen.width * uv.width),
                                          std::min(1.f, uv.y + (pixel.y + 0.01f) / screen.height * uv.height)}));
            if (x == across || y == down) continue;
            // `a` is the cell's upper left corner and `c` the one below it, a row of 15 further:
            // cell 0 of row 1 has 15 and 30. The last column and row begin no cell.
            size_t a = static_cast<size_t>(y * (across + 1) + x), c = a + across + 1;
            for (size_t corner : {a, a + 1, c + 1, a, c + 1, c}) order.push_back(static_cast<uint16_t>(corner));
        }
    }
    batch.AddTriangles(page, corners, order);
}

void WorldPainter::Mesh::Finish(EBlend blend) {
    // Cells that change nothing are left out.
    auto idle = [&](size_t corner) {
        const Corner& one = corners[corner];
        // Nearly transparent for Over, nearly white for Multiply, nearly black otherwise.
        if (blend == EBlend::Over) return one.Alpha < 2;
        int low = std::min({one.Red, one.Green, one.Blue}), high = std::max({one.Red, one.Green, one.Blue});
        return blend == EBlend::Multiply ? low > 253 : high < 3;
    };
    std::vector<uint16_t> order;
    for (int y = 0; y < down; ++y) {
        for (int x = 0; x < across; ++x) {
            size_t a = static_cast<size_t>(y * (across + 1) + x), c = a + static_cast<size_t>(across) + 1;
            // All four corners must be idle, as colours are blended across the cell. The corners
            // themselves stay in the list, so the indices remain valid.
            if (idle(a) && idle(a + 1) && idle(c) && idle(c + 1)) continue;
            for (size_t corner : {a, a + 1, c + 1, a, c + 1, c}) order.push_back(static_cast<uint16_t>(corner));
        }
    }
    painter.batch.AddTriangles(static_cast<int>(blend), corners, order);
}

float WorldPainter::ScaleAt(Vector3 point) const {
    // A scale of 1000 gives 100 pixels per metre at a depth of 10. The lower limit keeps points
    // beside or behind the eye from dividing by zero or turning over.
    return orthographic ? scale : scale / std::max(Dot(point - place, forward), 0.01f);
}

Vector2 WorldPainter::ToScreen(Vector3 point) const {
    Vector3 way = point - place;
    float s = ScaleAt(point);
    return {screen.width / 2 + Dot(way, right) * s, screen.height / 2 - Dot(way, up) * s};
}

std::optional<Placement> WorldPainter::PlaceOf(const Object& object, bool lies) const {
    const Matrix4& world = object.WorldMatrix();
    // In perspective, what is nearer than the near plane gets no place, and callers have to check
    // for that.
    if (Dot(world.T - place, forward) < nearest && !orthographic) return {};
    float s = ScaleAt(world.T);
    auto seen = [&](Vector3 axis) { return Vector2{Dot(axis, right) * s, -Dot(axis, up) * s}; };
    Placement result{seen(world.X), seen(world.Y), ToScreen(world.T)};
    if (lies) return result;
    // A billboard: the directions on the screen stay, the lengths aren't foreshortened.
    float wide = Length(world.X) * s, high = Length(world.Y) * s;
    Vector2 x = Normalize(result.X), y = Normalize(result.Y);
    // An axis seen end-on has no direction on the screen, so the other one supplies it: with y =
    // (0, -1), x becomes (1, 0). With both gone, the picture is level.
    if (x == Vector2{}) x = y == Vector2{} ? Vector2{1, 0} : Vector2{-y.y, y.x};
    // The axes stay perpendicular: no picture is slanted, whatever its direction.
    Vector2 across{x.y, -x.x};
    // `across` is x turned by a right angle, upwards for x = (1, 0). It is reversed only when y
    // clearly points the other way, so values around zero don't turn the picture over.
    y = Dot(across, y) < -0.2f ? across * -1 : across;
    result.X = x * wide;
    result.Y = y * high;
    return result;
}

// The rectangle around the four corner rays' hits at that height. Its y and height are the world's
// z; in perspective it also contains ground outside the view.
Rect WorldPainter::SeenGround(float height) const {
    Vector2 low{INFINITY, INFINITY}, high{-INFINITY, -INFINITY};
    for (Vector2 corner : {Vector2{-1, -1}, {1, -1}, {1, 1}, {-1, 1}}) {
        Vector2 half = Vector2{screen.width, screen.height} / (2 * scale) * corner;
        Vector3 side = right * half.x + up * half.y;
        Vector3 from = orthographic ? place + side : place, way = orthographic ? forward : forward + side;
        // A view of the horizon is limited to 300 m.
        float distance = way.y < -0.02f ? std::min((height - from.y) / way.y, 300.f) : 300;
        Vector3 hit = from + way * distance;
        low = {std::min(low.x, hit.x), std::min(low.y, hit.z)};
        high = {std::max(high.x, hit.x), std::max(high.y, hit.z)};
    }
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}

void WorldPainter::AddQuad(const Patch& patch, const std::array<Vector2, 4>& p, Color color) {
    // An upright, unmirrored quad takes the shorter way as a rectangle. The corners run from the
    // upper left clockwise; rotated or mirrored ones fail this test and become a polygon.
    if (p[0].y == p[1].y && p[1].x == p[2].x && p[2].y == p[3].y && p[3].x == p[0].x && p[0].x < p[2].x &&
        p[0].y < p[2].y) {
        Rect area{p[0].x, p[0].y, p[2].x - p[0].x, p[2].y - p[0].y};
        return batch.AddRect(patch, area, patch.At(0, 0), patch.At(1, 1), color, screen);
    }
    const Corner quad[] = {MakeCorner(p[0], color, patch.At(0, 0)), MakeCorner(p[1], color, patch.At(1, 0)),
                           MakeCorner(p[2], color, patch.At(1, 1)), MakeCorner(p[3], color, patch.At(0, 1))};
    batch.AddPolygon(patch.Page, quad, screen);
}

void WorldPainter::AddCutout(const CachedPicture& cutout, const std::array<Vector2, 4>& p, Color color) {
    if (!cutout.Patch) return;
    // The octagonal outline saves transparent pixels. Small pictures have few of them: four vertices are cheaper.
    if (LengthSquared(p[2] - p[0]) < 120 * 120) return AddQuad(cutout.Patch, p, color);
    Corner corner = MakeCorner({}, color, {});
    corners.clear();
    for (Vector2 at : cutout.Outline) {
        // The outline is given in shares of the picture: (0.5, 0) lands halfway between p[0] and
        // p[1], also in a skewed quad.
        corner.Position = Lerp(Lerp(p[0], p[1], at.x), Lerp(p[3], p[2], at.x), at.y);
        corner.Uv = cutout.Patch.At(at.x, at.y);
        corners.push_back(corner);
    }
    // Six triangles around corner 0, which need exactly eight outline points in order.
    static constexpr uint16_t fan[] = {0, 1, 2, 0, 2, 3, 0, 3, 4, 0, 4, 5, 0, 5, 6, 0, 6, 7};
    batch.AddTriangles(cutout.Patch.Page, corners, fan);
}

void WorldPainter::AddDot(Vector2 middle, Vector2 along, float width, Color color, Name picture) {
    int edge = 0;
    // Sizes are rounded up to powers of two, so that few textures serve all dots.
    const float painted = std::exp2(std::ceil(std::log2(std::clamp(width, 4.f, 256.f))));
    const Patch patch = picture.Empty() ? textures.RoundBox(painted / 2, painted / 2, edge)
                                        : textures.Picture(picture, {painted, painted});
    const Vector2 x = along / 2, y = Normalize(Vector2{-along.y, along.x}) * (width / 2);
    AddQuad(patch, {middle - x - y, middle + x - y, middle + x + y, middle - x + y}, color);
}

void WorldPainter::AddRibbon(std::span<const RibbonPoint> points) {
    if (points.size() < 2) return;
    Patch white = White();
    Vector2 uv = white.At(0.5f, 0.5f);
    corners.clear();
    order.clear();
    for (size_t i = 0; i < points.size(); ++i) {
        // The direction runs from the previous point to the next, which smooths the bends; at the
        // ends the point itself replaces the missing neighbour.
        Vector2 way = Normalize(points[std::min(i + 1, points.size() - 1)].Place - points[i ? i - 1 : 0].Place);
        Vector2 side{-way.y, way.x};
        // The edge fades over one pixel: a width of 4 is full up to 1.5 from the middle and clear
        // at 2.5. Below a width of 1, the full strip shrinks to nothing.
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
    const Vector3 foot = view.Owner().Position();
    where->T += ToScreen(foot + view.Shift()) - ToScreen(foot);
    // The root of the area that the axes span, a mean of both scales: 200 by 50 pixels give 100.
    const float scale = std::sqrt(std::abs(where->X.x * where->Y.y - where->X.y * where->Y.x));
    for (const PosedPart& part : view.Parts()) {
        if (part.Part->IsShadow && !view.HasShadow) continue;
        // Remembers where this part's corners begin, so that Shine starts there and not at earlier
        // parts.
        const size_t first = batch.Corners().size();
        AddFigurePart(textures, batch, {*part.Part, part.Look, *where * part.Place, scale * part.Unit, part.Color},
                      screen);
        if (part.Part->Glow) batch.Shine(first);
    }
    // Parts that an animation may show next, such as damage: the figure would be incomplete for some frames.
    const float unit = view.Data().Unit * std::sqrt(std::abs(view.Scale.x * view.Scale.y));
    for (const FigurePart& part : view.Data().Parts(view.Skin)) {
        if (part.Hidden) textures.Prepare(part, scale * unit);
    }
}

} // namespace Engine
