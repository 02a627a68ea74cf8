// Drawing of the WorldGraphic components: sprites, ground shapes, tile maps, particles and trails.

#include "Engine/Render/Art.h"
#include "Engine/Render/GroundShape.h"
#include "Engine/Render/Particles.h"
#include "Engine/Render/SpriteRenderer.h"
#include "Engine/Render/TileMap.h"
#include "Engine/Render/Trail.h"
#include "Engine/Render/WorldPainter.h"
#include "Engine/Scene/Scene.h"

#include <set>

namespace Engine {

// Size counts only when both sides are positive. Otherwise 100 units of the picture make one unit
// of the world, so a picture of 250 by 100 is 2.5 by 1.
Vector2 SpriteRenderer::ShownSize() const {
    if (Size.x > 0 && Size.y > 0) return Size;
    return Sprite.Empty() ? Vector2{1, 1} : SizeOfPicture(Sprite) / 100;
}

float SpriteRenderer::Extent() const {
    // From the pivot to the corner that is furthest from it.
    return Length(ShownSize() * Vector2{std::max(std::abs(Pivot.x), std::abs(1 - Pivot.x)),
                                        std::max(std::abs(Pivot.y), std::abs(1 - Pivot.y))});
}

void SpriteRenderer::Paint(WorldPainter& painter) {
    auto place = painter.PlaceOf(Owner(), LiesOnGround());
    if (!place || Color.a <= 0) return;
    Vector2 size = ShownSize();
    DrawItem item;
    // DrawItem borders are in units of the picture, so the area is measured in them, too.
    constexpr float unit = 0.01f;
    // Area is measured from the pivot, so a negated axis mirrors the picture around it and leaves
    // the pivot in place.
    item.Place = {place->X * (FlipX ? -unit : unit), place->Y * (FlipY ? -unit : unit), place->T};
    if (Turn != 0) {
        const float cos = std::cos(Turn * DegToRad), sin = std::sin(Turn * DegToRad);
        item.Place = item.Place * Placement{{cos, sin}, {-sin, cos}, {}};
    }
    item.Area = {-Pivot.x * size.x / unit, -Pivot.y * size.y / unit, size.x / unit, size.y / unit};
    item.Clip = painter.Screen();
    item.Color = Color;
    item.Picture = Sprite;
    item.Sliced = Sliced;
    item.GrayScale = GrayScale;
    item.Material = Material.get();
    painter.Add(item);
    if (item.Picture = Art::GlowOf(Sprite); !item.Picture.Empty()) painter.Shine([&] { painter.Add(item); });
}

// A shadow is for sprites that stand on the ground: their pivot lies on the lower edge, at a
// height of at most 0.3. Those in a sorting layer get none.
void SpriteRenderer::PaintShadow(WorldPainter& painter) {
    const Vector3 foot = Owner().Position();
    if (Sprite.Empty() || Pivot.y != 0 || foot.y > 0.3f || !SortingLayer.Empty()) return;
    const Vector2 size = ShownSize() * Owner().Scale().x;
    // Half-size steps: a small picture is soft, and serves until the camera has come much closer.
    const float pixels = std::exp2(std::round(std::log2(painter.ScaleAt(foot) * 0.4f) * 2) / 2);
    painter.AddShadow(painter.textures.Picture(Sprite, size * pixels), foot, size, 0, FlipX);
}

void GroundShape::Paint(WorldPainter& painter) {
    const Matrix4& world = Owner().WorldMatrix();
    Vector3 x = world.X * (Size.x / 2), z = world.Z * (Size.y / 2);
    // `z` must lie along the ground. Once the object's own z axis points more than about 45
    // degrees up or down, its y axis takes over, as after a turn of 90 degrees around x.
    if (std::abs(Normalize(world.Z).y) > 0.7f) z = world.Y * (Size.y / 2); // the object itself lies on its back
    if (Shape == EGroundShape::Ring) {
        constexpr int steps = 48;
        std::array<WorldPainter::RibbonPoint, steps + 1> points;
        float width = Thickness * painter.ScaleAt(world.T);
        for (int i = 0; i <= steps; ++i) {
            float angle = 2 * Pi * i / steps;
            points[i] = {painter.ToScreen(world.T + x * std::cos(angle) + z * std::sin(angle)), width, Color};
        }
        return painter.AddRibbon(points);
    }
    // Rounded up to a power of two, so that zooming asks for few different patches: 50 pixels
    // become 64. Beyond 256 the quad stretches the patch.
    float radius =
        std::clamp(std::exp2(std::ceil(std::log2(std::max(Length(x) * painter.ScaleAt(world.T), 1.f)))), 8.f, 256.f);
    int edge = 0;
    Patch patch = painter.textures.RoundBox(Shape == EGroundShape::Circle ? radius : 0, radius * Softness, edge);
    if (Shape == EGroundShape::Box && Softness == 0) patch = painter.textures.Pages().White(0);
    painter.AddQuad(patch,
                    {painter.ToScreen(world.T - x + z), painter.ToScreen(world.T + x + z),
                     painter.ToScreen(world.T + x - z), painter.ToScreen(world.T - x - z)},
                    Color);
}

// The last string of Rows is z = 0, so the text reads like a map: with three rows, Rows[0] fills z
// = 2. A character missing in Legend leaves its cell to Everywhere.
void TileMap::Awake() {
    for (size_t row = 0; row < Rows.size(); ++row) {
        for (size_t x = 0; x < Rows[row].size(); ++x) {
            auto tile = Legend.find(std::string(1, Rows[row][x]));
            if (tile != Legend.end())
                SetTile(static_cast<int>(x), static_cast<int>(Rows.size() - 1 - row), tile->second);
        }
    }
}

// An empty name removes the entry instead of storing it: the cell shows Everywhere again, which
// need not be a hole.
void TileMap::SetTile(int x, int z, Name tile) {
    if (tile.Empty())
        tiles.erase(Key(x, z));
    else
        tiles[Key(x, z)] = tile;
}

Name TileMap::TileAt(int x, int z) const {
    auto found = tiles.find(Key(x, z));
    return found == tiles.end() ? Everywhere : found->second;
}

std::vector<Name> TileMap::UsedTiles() const {
    std::set<std::string> names;
    if (!Everywhere.Empty()) names.insert(Everywhere.ToString());
    for (const auto& [place, tile] : tiles) names.insert(tile.ToString());
    return {names.begin(), names.end()};
}

// Cells that lose their tile fall back to Everywhere, as with SetTile. If Everywhere was `tile`
// too and `by` is empty, they become holes.
void TileMap::Swap(Name tile, Name by) {
    if (Everywhere == tile) Everywhere = by;
    if (by.Empty())
        std::erase_if(tiles, [&](const auto& one) { return one.second == tile; });
    else
        for (auto& [place, now] : tiles)
            if (now == tile) now = by;
}

void TileMap::Paint(WorldPainter& painter) {
    Vector3 origin = Owner().Position();
    float size = CellSize * Owner().Scale().x;
    if (size <= 0) return;
    Rect seen = painter.SeenGround(origin.y);
    // `floor` matters left of the origin: a cast alone would turn -0.5 into 0, and cell -1 would
    // be missed.
    auto cell = [&](float at) { return static_cast<int>(std::floor(at / size)); };
    int left = cell(seen.x - origin.x), right = cell(seen.Right() - origin.x);
    int low = cell(seen.y - origin.z), high = cell(seen.Bottom() - origin.z);
    if (static_cast<int64_t>(right - left) * (high - low) > 40000) return; // tiles are too small to be seen
    for (int z = high; z >= low; --z) {
        for (int x = left; x <= right; ++x) {
            Name tile = TileAt(x, z);
            if (tile.Empty()) continue;
            // Neighbours share corners on whole pixels, so that no gap shows between them.
            auto corner = [&](int u, int v) {
                Vector2 p = painter.ToScreen(origin + Vector3{u * size, 0, v * size});
                return Vector2{std::round(p.x), std::round(p.y)};
            };
            float pixels = size * painter.ScaleAt(origin + Vector3{(x + 0.5f) * size, 0, (z + 0.5f) * size});
            // Half powers of two limit the number of picture sizes while zooming: 50 pixels give
            // 2^5.5, painted at 45 and stretched to the quad.
            float painted = std::clamp(std::exp2(std::round(std::log2(std::max(pixels, 1.f)) * 2) / 2), 4.f, 512.f);
            painter.AddQuad(painter.textures.Picture(tile, {std::round(painted), std::round(painted)}, false, true),
                            {corner(x, z + 1), corner(x + 1, z + 1), corner(x + 1, z), corner(x, z)}, Color);
        }
    }
}

template<class F> void Particles::ForAll(F&& f) {
    for (Particles* particles : Owner().GetAllInChildren<Particles>(true)) f(*particles);
}

void Particles::Play() {
    ForAll([](Particles& one) {
        one.playing = true;
        one.time = one.owed = 0;
        one.Emit(one.Burst);
    });
}

// Without `clear` the living sparks fly on to their end, since Update moves them before it looks
// at `playing`.
void Particles::Stop(bool clear) {
    ForAll([clear](Particles& one) {
        one.playing = false;
        if (clear) one.sparks.clear();
    });
}

void Particles::OnEnable() {
    WorldGraphic::OnEnable();
    static uint64_t others = 0;
    random.Seed(++others); // every burst looks different
    if (!PlayOnEnable) return;
    playing = true;
    time = owed = 0;
    Emit(Burst);
}

void Particles::OnDisable() {
    WorldGraphic::OnDisable();
    sparks.clear();
    playing = false;
}

void Particles::Emit(int count) {
    const Matrix4& world = Owner().WorldMatrix();
    // Turns the z axis towards Direction. LookRotation needs an up vector that isn't parallel to
    // it, hence z for a steep Direction.
    Quaternion toDirection =
        Quaternion::LookRotation(Direction, std::abs(Direction.y) > 0.9f ? Vector3{0, 0, 1} : Vector3::Up());
    for (int i = 0; i < count && static_cast<int>(sparks.size()) < MaxCount; ++i) {
        float around = random.NextFloat(0, 360), off = random.NextFloat(0, Cone), far = random.NextFloat(0, Radius);
        // `side` serves both for the place within Radius and for the tilt within Cone, so that
        // sparks start off the axis and fly away from it instead of crossing it.
        Vector3 side{std::cos(around * DegToRad), std::sin(around * DegToRad), 0};
        Vector3 way =
            toDirection * Normalize(side * std::sin(off * DegToRad) + Vector3{0, 0, std::cos(off * DegToRad)});
        Vector3 place = toDirection * (side * far);
        auto spread = [&](float value, float share) { return value * (1 + random.NextFloat(-share, share)); };
        Vector3 velocity = way * spread(Speed, SpeedSpread);
        // World sparks are converted once, at birth, and stay behind when the object moves; local
        // ones are converted in Paint and move with it.
        if (!Local) {
            place = world.Point(place);
            velocity = world.Direction(velocity);
        }
        // Life is at least 0.01 because Paint divides by it. `number` alternates the sense of
        // rotation and later picks the colour.
        sparks.push_back({place, velocity, 0, std::max(spread(Lifetime, LifetimeSpread), 0.01f),
                          Spin != 0 ? random.NextFloat(0, 360) : 0,
                          (number % 2 ? Spin : -Spin) * random.NextFloat(0.6f, 1.2f), number});
        ++number;
    }
}

void Particles::Update() {
    float delta = Unscaled ? Scene::UnscaledDelta() : Scene::Delta();
    for (Spark& spark : sparks) {
        spark.Age += delta;
        spark.Velocity.y -= Gravity * delta;
        // Without the limit a long frame would reverse the flight: Drag 5 and 0.3 seconds give
        // -0.5.
        spark.Velocity *= std::max(1 - Drag * delta, 0.f);
        spark.Position += spark.Velocity * delta;
        spark.Angle += spark.Spin * delta;
        // The ground is world height 0, so local sparks are left out; a negative Bounce turns it
        // off. Falling at 4 with Bounce 0.5, a spark rises at 2. A resting one is pulled below 0
        // by Gravity again and put back here.
        if (Bounce >= 0 && !Local && spark.Position.y < 0 && spark.Velocity.y < 0) {
            spark.Position.y = 0;
            spark.Velocity = {spark.Velocity.x * 0.6f, -spark.Velocity.y * Bounce, spark.Velocity.z * 0.6f};
            spark.Spin *= 0.5f;
            if (spark.Velocity.y < 0.6f) { // it lies on the ground
                spark.Velocity = {};
                spark.Spin = 0;
            }
        }
    }
    // Comes before Emit, so that the dead make room under MaxCount.
    std::erase_if(sparks, [](const Spark& spark) { return spark.Age >= spark.Life; });
    if (!playing) return;
    // A single run emits only for what is left of Duration: at 0.95 of 1 second, a frame of 0.1
    // counts as 0.05.
    float left = Looping ? delta : std::clamp(Duration - time, 0.f, delta);
    time += delta;
    // The fraction is carried over: Rate 30 at 0.016 seconds adds 0.48 per frame, which yields the
    // first spark in the third frame and leaves 0.44.
    owed += left * Rate;
    int due = static_cast<int>(owed);
    owed -= static_cast<float>(due);
    Emit(due);
    if (time < Duration) return;
    playing = Looping;
    // The overshoot is kept, so that loops don't drift: 1.03 of 1 becomes 0.03. `fmod` by 0 would
    // give NaN.
    time = Duration > 0 ? std::fmod(time, Duration) : 0;
    if (Looping) Emit(Burst);
}

void Particles::Paint(WorldPainter& painter) {
    const Matrix4& world = Owner().WorldMatrix();
    const float scale = Length(world.X);
    for (const Spark& spark : sparks) {
        // Late bends the course of size and colour: with 2, a spark at half its life has changed
        // by a quarter.
        const float age = std::pow(spark.Age / spark.Life, Late);
        const Vector3 at = Local ? world.Point(spark.Position) : spark.Position;
        const float size = Lerp(StartSize, EndSize, age) * scale * painter.ScaleAt(at);
        if (size <= 0) continue;
        Engine::Color color = Lerp(Color, EndColor, age);
        if (!Colors.empty()) color = color * Colors[static_cast<size_t>(spark.Number) % Colors.size()];
        const Vector2 middle = painter.ToScreen(at);
        Vector2 along{size, 0};
        if (Stretch > 0) {
            const Vector3 flight = Local ? world.Direction(spark.Velocity) : spark.Velocity;
            // Stretch is a time: the dot reaches to where the spark would be after so many
            // seconds. A spark whose way is shorter than its size stays unstretched.
            const Vector2 way = painter.ToScreen(at + flight * Stretch) - middle;
            if (Length(way) > size) along = way;
        } else if (Spin != 0) {
            along = Vector2{std::cos(spark.Angle * DegToRad), std::sin(spark.Angle * DegToRad)} * size;
        }
        painter.AddDot(middle, along, size, color, Sprite);
    }
}

void Trail::OnEnable() {
    WorldGraphic::OnEnable();
    Clear(); // a pooled object must not draw a line from its last place
}

// Points are ordered from oldest to newest, so back() is the last one set, and the next must keep
// MinDistance from it.
void Trail::LateUpdate() {
    for (Point& point : points) point.Age += Scene::Delta();
    std::erase_if(points, [&](const Point& point) { return point.Age >= Time; });
    Vector3 at = Owner().Position();
    if (Emitting && (points.empty() || Distance(points.back().Position, at) >= MinDistance)) points.push_back({at, 0});
}

void Trail::Paint(WorldPainter& painter) {
    std::vector<WorldPainter::RibbonPoint> ribbon;
    auto add = [&](Vector3 at, float age) {
        float width = Lerp(Width, EndWidth, age) * painter.ScaleAt(at);
        ribbon.push_back({painter.ToScreen(at), width, Lerp(Color, EndColor, age)});
    };
    for (const Point& point : points) add(point.Position, Clamp01(point.Age / std::max(Time, 0.001f)));
    // The live position closes the gap between the last point and the object.
    if (Emitting && !points.empty()) add(Owner().Position(), 0);
    painter.AddRibbon(ribbon);
}

} // namespace Engine
