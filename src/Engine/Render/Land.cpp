#include "Engine/Render/Land.h"

#include "Engine/Animation/SkeletonView.h"
#include "Engine/Base/Log.h"
#include "Engine/Render/Art.h"
#include "Engine/Render/WorldPainter.h"
#include "Engine/Scene/Assets.h"
#include "Engine/Scene/Scene.h"

namespace Engine {

namespace {

constexpr float Foot = 0.04f; // of a picture's height lies below the place where it stands

Vector3 On(Vector2 at, float height = 0) { return {at.x, height, at.y}; }
float Smooth(float from, float to, float value) {
    float t = Clamp01((value - from) / (to - from));
    return t * t * (3 - 2 * t);
}
Color Mul(Color c, float s) { return {c.r * s, c.g * s, c.b * s, c.a}; }

} // namespace

void Land::Awake() {
    std::string file = "lands/" + (Plan.empty() ? Owner().Name : Plan) + ".land";
    try {
        plan = LandPlan::Parse(Assets::ReadText(file), file);
    } catch (const std::exception& error) { Log::Error("{0}", error.what()); }
    if (plan.Ground.empty()) plan.Ground.push_back({0.5f, 0.7f, 0.4f, 1});
}

void Land::Update() { time += Scene::Delta(); }

void Land::Paint(WorldPainter& painter) {
    seen = painter.SeenGround(0);
    if (!std::exchange(gathered, true)) {
        // All pictures of the zone go into the same texture, the highest ones first.
        std::vector<Name> all{"dim_puff"};
        for (const LandThing& thing : plan.Things) {
            if (std::find(all.begin(), all.end(), thing.Picture) == all.end()) all.push_back(thing.Picture);
        }
        std::sort(all.begin(), all.end(), [](Name a, Name b) { return Art::SizeOf(a).y > Art::SizeOf(b).y; });
        for (Name one : all)
            painter.stock.Picture(one,
                                  Art::SizeOf(one) / 100 * (painter.ScaleAt({}) * (one == "dim_puff" ? 1.2f : 1.1f)));
    }
    PaintGround(painter);
    auto visible = [&](const LandStroke& stroke) { return stroke.Bounds.Overlaps(seen); };
    // All paths first grow their edges, then their middle: where they meet, nothing shows.
    auto each = [&](LandStroke::EKind kind, auto&& paint) {
        for (const LandStroke& stroke : plan.Strokes) {
            if (stroke.Kind == kind && visible(stroke)) paint(stroke);
        }
    };
    each(LandStroke::Path,
         [&](const LandStroke& s) { PaintBand(painter, s, 0.42f, Mul(s.Color, 0.86f).WithAlpha(0.42f), 0.5f); });
    each(LandStroke::Path, [&](const LandStroke& s) {
        PaintBand(painter, s, 0.09f, Engine::Color{s.Color.r * 0.74f, s.Color.g * 0.68f, s.Color.b * 0.6f, 1});
    });
    each(LandStroke::Path, [&](const LandStroke& s) { PaintBand(painter, s, 0, Mul(s.Color, 0.94f)); });
    each(LandStroke::Path, [&](const LandStroke& s) {
        PaintBand(painter, s, -0.3f, Lerp(s.Color, Engine::Color{1, 0.97f, 0.86f, 1}, 0.28f), 0.4f);
    });
    each(LandStroke::Water, [&](const LandStroke& s) { PaintWater(painter, s); });
    for (const LandThing& thing : plan.Things) {
        if (thing.Lies && IsSeen(thing)) PaintThing(painter, thing);
    }
    each(LandStroke::Ledge, [&](const LandStroke& s) { PaintLedge(painter, s); });
}

void Land::PaintGround(WorldPainter& painter) {
    const float step = seen.width > 30 ? 2.4f : 0.8f;
    int left = static_cast<int>(std::floor(seen.x / step)), right = static_cast<int>(std::ceil(seen.Right() / step));
    int low = static_cast<int>(std::floor(seen.y / step)), high = static_cast<int>(std::ceil(seen.Bottom() / step));
    if ((right - left) * (high - low) > 60000) return;
    WorldPainter::Mesh mesh(painter, right - left, high - low);
    for (int z = high; z >= low; --z) {
        for (int x = left; x <= right; ++x) {
            Vector2 at{x * step, z * step};
            float tone = 0.65f * Noise(at * 0.22f) + 0.35f * Noise(at * 0.7f + Vector2{9, 4});
            Engine::Color color = plan.Ground[0];
            if (plan.Ground.size() > 1) color = Lerp(color, plan.Ground[1], Smooth(0.5f, 0.2f, tone));
            if (plan.Ground.size() > 2) color = Lerp(color, plan.Ground[2], Smooth(0.5f, 0.8f, tone));
            mesh.Add(painter.ToScreen(On(at)), color);
        }
    }
    mesh.Finish(EBlend::Over);
}

void Land::PaintBand(WorldPainter& painter, const LandStroke& stroke, float more, Engine::Color color, float soft) {
    float pixel = 1 / painter.ScaleAt(On(stroke.Samples[0].At)), fade = std::max(soft, pixel * 1.2f) / 2;
    std::vector<WorldPainter::BandPoint> points;
    for (const LandStroke::Sample& s : stroke.Samples) {
        auto edge = [&](float side, float half, float off) {
            return painter.ToScreen(On(s.At + s.Side * (side * std::max(half + more + off, 0.f))));
        };
        points.push_back(
            {edge(-1, s.Left, fade), edge(-1, s.Left, -fade), edge(1, s.Right, -fade), edge(1, s.Right, fade)});
    }
    painter.AddBand(points, color);
}

void Land::PaintWater(WorldPainter& painter, const LandStroke& s) {
    Engine::Color base = s.Color, deep = Lerp(base, {0.13f, 0.36f, 0.55f, 1}, 0.34f), earth{0.50f, 0.39f, 0.25f, 1};
    Engine::Color grass = Mul(plan.Ground.back(), 0.78f);
    PaintBand(painter, s, 0.5f, grass.WithAlpha(0.5f), 0.5f);
    PaintBand(painter, s, 0.1f, Mul(earth, 0.75f));
    PaintBand(painter, s, 0, base);
    PaintBand(painter, s, -0.55f, deep, 0.9f);
    // Light runs over it, along its way.
    const auto& way = s.Samples;
    int count = static_cast<int>(way.size());
    for (int i = 0; i < count * 2 / 3; ++i) {
        float speed = 1.1f + HashAt(i, 1, 3),
              at = std::fmod(HashAt(i, 2, 3) * count + time * speed, static_cast<float>(count - 14)) + 7;
        float side = HashAt(i, 3, 3) * 1.5f - 0.75f,
              life = std::sin(Pi * std::fmod(time * 0.35f + HashAt(i, 4, 3), 1.f));
        auto place = [&](float k) {
            int n = std::clamp(static_cast<int>(k), 0, count - 2);
            float t = k - n;
            Vector2 middle = Lerp(way[n].At, way[n + 1].At, t), out = Lerp(way[n].Side, way[n + 1].Side, t);
            return middle + out * (side * Lerp(way[n].Half, way[n + 1].Half, t) + 0.05f * std::sin(k * 2.2f));
        };
        if (!seen.Contains(place(at))) continue;
        WorldPainter::RibbonPoint mark[7];
        float size = 0.5f + 1.2f * HashAt(i, 5, 3);
        for (int k = 0; k < 7; ++k) {
            float t = k / 6.f, swell = std::sin(Pi * t);
            mark[k] = {painter.ToScreen(On(place(at + (t - 0.5f) * size * 3))),
                       (1 + 5 * swell) * painter.ScaleAt({}) / 109, Engine::Color{1, 1, 1, 0.34f * life * swell}};
        }
        painter.AddRibbon(mark);
    }
    // The far bank shows its earth, since the water lies lower than the meadow; foam moves at its foot and at ours.
    constexpr float drop = 0.34f;
    // Once round the water: wherever the edge looks away from us, its wall is seen.
    std::vector<Vector2> edge;
    for (const LandStroke::Sample& p : way) edge.push_back(p.At + p.Side * p.Right);
    for (size_t i = way.size(); i-- > 0;) edge.push_back(way[i].At - way[i].Side * way[i].Left);
    std::erase_if(edge, [&, before = Vector2{1e9f, 0}](Vector2 at) mutable {
        if (Length(at - before) < 0.06f) return true;
        before = at;
        return false;
    });
    std::vector<WorldPainter::BandPoint> bank;
    std::vector<WorldPainter::RibbonPoint> foam;
    for (size_t i = 0; i <= edge.size(); ++i) {
        size_t n = edge.size();
        Vector2 at = edge[i % n], along = Normalize(edge[(i + 2) % n] - edge[(i + n - 2) % n]), out{along.y, -along.x};
        float far = Smooth(-0.1f, 0.6f, out.y), fall = drop * far, lap = 0.05f * std::sin(time * 1.3f + at.x * 1.7f);
        Vector2 top = painter.ToScreen(On(at, 0.02f)), foot = painter.ToScreen(On(at, -fall));
        bank.push_back({top, top, foot, foot + Vector2{0, 1}});
        foam.push_back({painter.ToScreen(On(at - out * (0.12f * (1 - far) + lap), -fall - 0.05f * far)),
                        (2.5f + 12 * far * std::abs(lap)) * painter.ScaleAt({}) / 109,
                        {1, 1, 1, 0.45f + 0.3f * far}});
    }
    painter.AddBand(bank, earth);
    painter.AddRibbon(foam);
}

// A step in the ground: light grass on its edge, earth below it, shade at its foot.
void Land::PaintLedge(WorldPainter& painter, const LandStroke& s) {
    std::vector<WorldPainter::BandPoint> wall, low, shade, lip, light;
    float length = 0, whole = 0;
    for (size_t i = 1; i < s.Samples.size(); ++i) whole += Length(s.Samples[i].At - s.Samples[i - 1].At);
    for (size_t i = 0; i < s.Samples.size(); ++i) {
        Vector2 at = s.Samples[i].At;
        if (i) length += Length(at - s.Samples[i - 1].At);
        // It runs out softly at both ends.
        // Seen only where it faces us.
        float high = s.Height * Smooth(0, 0.4f, -s.Samples[i].Side.y) * Smooth(0, 0.5f, length) *
                     Smooth(0, 1.8f, whole - length);
        float ragged = 0.10f + 0.10f * std::abs(std::sin(length * 3.4f)) + 0.05f * std::abs(std::sin(length * 7.9f));
        auto down = [&](float by) { return painter.ToScreen(On(at, -by)); };
        float part = high / s.Height;
        float grass = std::min(ragged + 0.06f, high);
        wall.push_back({down(0), down(0), down(high), down(high + 0.015f)});
        low.push_back({down(high * 0.55f), down(high * 0.75f), down(high), down(high)});
        shade.push_back(
            {down(high * 0.9f), down(high), down(high + 0.12f * part), down(high + (0.12f + 0.45f * s.Height) * part)});
        lip.push_back({down(-0.05f * part), down(-0.03f * part), down(grass), down(grass + 0.015f)});
        light.push_back({down(-0.08f * part), down(-0.04f * part), down(0.02f * part), down(0.05f * part)});
    }
    painter.AddBand(shade, {0.10f, 0.13f, 0.30f, 0.30f});
    painter.AddBand(wall, s.Color);
    painter.AddBand(low, ShadeColor(s.Color, -1.2f));
    painter.AddBand(lip, ShadeColor(plan.Ground[0], -1.f));
    painter.AddBand(light, ShadeColor(plan.Ground.back(), 0.5f));
}

bool Land::IsSeen(const LandThing& thing) const {
    Vector2 size = Art::SizeOf(thing.Picture) / 100 * thing.Size;
    float reach = std::max(size.x / 2, 1.f) + 1, high = thing.Lies ? size.y / 2 + 1 : size.y * 1.5f + 1;
    if (thing.Lies) reach = std::max(reach, high);
    return thing.At.x > seen.x - reach && thing.At.x < seen.Right() + reach && thing.At.y < seen.Bottom() + reach &&
           thing.At.y > seen.y - high;
}

void Land::AddParts(WorldPainter& painter) {
    seen = painter.SeenGround(0);
    painter.Shadow = plan.Shadow;
    walkers.clear();
    for (SkeletonView* figure : SkeletonView::Shown()) {
        Vector3 at = figure->Owner().Position();
        if (seen.Contains({at.x, at.z})) walkers.push_back({at.x, at.z});
    }
    for (size_t i = 0; i < plan.Things.size(); ++i) {
        const LandThing& thing = plan.Things[i];
        if (!thing.Lies && IsSeen(thing)) painter.AddPart(*this, On(thing.At), static_cast<int>(i));
    }
}

void Land::PaintPart(WorldPainter& painter, int part) { PaintThing(painter, plan.Things[static_cast<size_t>(part)]); }

void Land::PaintThing(WorldPainter& painter, const LandThing& thing) {
    Vector2 natural = Art::SizeOf(thing.Picture) / 100, size = natural * thing.Size;
    float scale = painter.ScaleAt(On(thing.At));
    // One painting serves all sizes.
    Patch patch = painter.stock.Picture(thing.Picture, natural * (scale * 1.1f));
    Vector2 at = painter.ToScreen(On(thing.At, thing.Up)), wide{size.x * scale / 2, 0}, high{0, size.y * scale};
    std::array<Vector2, 4> corners;
    if (thing.Lies) {
        Vector2 x = thing.Along * (size.x / 2), z = Vector2{-thing.Along.y, thing.Along.x} * (size.y / 2);
        corners = {painter.ToScreen(On(thing.At - x + z)), painter.ToScreen(On(thing.At + x + z)),
                   painter.ToScreen(On(thing.At + x - z)), painter.ToScreen(On(thing.At - x - z))};
    } else {
        Vector2 foot = at + high * Foot;
        float wind = std::sin(time * 1.7f * plan.Wind - thing.At.x * 0.35f + thing.Phase * 0.4f) +
                     0.4f * std::sin(time * 4.1f * plan.Wind + thing.Phase);
        Vector2 lean{thing.Sway * size.y * scale * wind, 0};
        if (size.y < 0.8f) {
            for (Vector2 walker : walkers) {
                Vector2 off = thing.At - walker;
                float far = Length(off * Vector2{1, 1.4f});
                if (far > 0.75f) continue;
                float press = 1 - far / 0.75f;
                lean += Vector2{(off.x < 0 ? -1.f : 1.f) * press * high.y * 0.9f, 0};
                high = high * (1 - 0.65f * press);
            }
        }
        corners = {foot - wide - high + lean, foot + wide - high + lean, foot + wide, foot - wide};
    }
    Engine::Color tint = thing.Tint;
    if (!thing.Lies) tint.a *= OpacityOf(thing, size);
    if (thing.Flip) corners = {corners[1], corners[0], corners[3], corners[2]};
    painter.AddQuad(patch, corners, tint);
}

// Who walks behind a tree stays visible.
float Land::OpacityOf(const LandThing& thing, Vector2 size) const {
    if (size.y < 1.6f) return 1;
    static Object* hero = Scene::Find("Hero");
    if (!hero) return 1;
    Vector3 at = hero->Position();
    float behind = at.z - thing.At.y, aside = std::abs(at.x - thing.At.x);
    float inside = Smooth(0, 0.4f, behind) * Smooth(size.y * 0.95f, size.y * 0.7f, behind) *
                   Smooth(size.x * 0.55f, size.x * 0.35f, aside);
    return 1 - 0.6f * inside;
}

// Stateless: where each one is follows from the time alone.
void Land::PaintAir(WorldPainter& painter) {
    for (const LandPlan::AirKind& air : plan.Air) {
        for (int i = 0; i < air.Count; ++i) {
            float speed = 0.6f + 0.8f * HashAt(i, 1, 9), phase = HashAt(i, 2, 9) * 2 * Pi;
            auto wrap = [](float value, float low, float size) {
                return low + value - size * std::floor(value / size);
            };
            Vector2 at{wrap(HashAt(i, 3, 9) * 40 + air.Way.x * speed * time - seen.x, seen.x, seen.width),
                       wrap(HashAt(i, 4, 9) * 40 + air.Way.y * speed * time - seen.y, seen.y, seen.height)};
            float high = 0.5f + HashAt(i, 5, 9) * 1.4f + 0.25f * std::sin(time * speed + phase);
            float blink = 0.55f + 0.45f * std::sin(time * 1.3f * speed + phase * 3);
            float size = air.Size * (0.6f + 0.8f * HashAt(i, 6, 9)) * painter.ScaleAt(On(at));
            painter.AddDot(painter.ToScreen(On(at, high)), size * 2.6f,
                           air.Color.WithAlpha(air.Color.a * blink * 0.25f), {});
            painter.AddDot(painter.ToScreen(On(at, high)), size, air.Color.WithAlpha(air.Color.a * blink), {});
        }
    }
}

void Land::PaintShadow(WorldPainter& painter, int part) {
    const LandThing& thing = plan.Things[static_cast<size_t>(part)];
    if (thing.Up > 0) return;
    Vector2 natural = Art::SizeOf(thing.Picture) / 100, size = natural * thing.Size;
    Patch patch = painter.stock.Picture(thing.Picture, natural * (painter.ScaleAt(On(thing.At)) * 1.1f));
    painter.AddShadow(patch, On(thing.At), size, Foot, thing.Flip);
}

void Land::PaintOver(WorldPainter& painter) {
    PaintDim(painter);
    PaintAir(painter);
    PaintLight(painter);
}

// Light multiplies what is there, glow is added: two meshes of a few hundred corners over the whole picture.
void Land::PaintLight(WorldPainter& painter) {
    std::vector<LandLamp> lamps = plan.Lamps;
    if (LitGlow > 0) lamps.push_back({LitAt, 4.5f * LitGlow, 2.85f, {1, 0.784f, 0.416f, 1}});
    const int across = 14, down = 24;
    Vector2 size{painter.Screen().width, painter.Screen().height};
    WorldPainter::Mesh light(painter, across, down), glow(painter, across, down);
    for (int y = 0; y <= down; ++y) {
        for (int x = 0; x <= across; ++x) {
            Vector2 share{static_cast<float>(x) / across, static_cast<float>(y) / down}, pixel = share * size;
            Vector3 ground = painter.OnGround(pixel);
            Vector2 at{ground.x, ground.z};
            // Clouds pass, corners rest.
            float cloud = Smooth(0.5f, 0.75f, Noise(at * 0.11f + Vector2{time * 0.05f, time * 0.02f} * plan.Wind));
            Vector2 off = (share - Vector2{0.5f, 0.45f}) * Vector2{1.1f, 1.f};
            float corner = Smooth(0.36f, 0.85f, Length(off));
            float lit = Clamp01(1 - 0.55f * cloud - 0.8f * corner);
            Engine::Color color = Lerp(plan.Shade, plan.Sun, lit), added{0, 0, 0, 1};
            float haze = Smooth(0.75f, 0, Length(share * Vector2{0.9f, 1.3f}));
            added = {0.13f * haze * plan.Sun.r, 0.10f * haze * plan.Sun.g, 0.03f * haze, 1};
            for (const LandLamp& lamp : lamps) {
                float far = Length((lamp.At - at)) / lamp.Reach;
                if (far >= 1) continue;
                float near =
                    (1 - far) * (1 - far) * (1 + 0.06f * std::sin(time * 9 + lamp.At.x) + 0.04f * std::sin(time * 17));
                // A lamp never takes light away.
                Engine::Color warm = Lerp(color, Lerp({1, 1, 1, 1}, lamp.Color, 0.42f), Clamp01(near * 1.5f));
                color = {std::max(color.r, warm.r), std::max(color.g, warm.g), std::max(color.b, warm.b), 1};
                added = {added.r + lamp.Color.r * near * 0.30f, added.g + lamp.Color.g * near * 0.26f,
                         added.b + lamp.Color.b * near * 0.2f, 1};
            }
            light.Add(pixel, color.WithAlpha(1));
            glow.Add(pixel, added);
        }
    }
    light.Finish(EBlend::Multiply);
    glow.Finish(EBlend::Add);
    painter.PaintGlow();
    for (const LandLamp& lamp : lamps) {
        if (!seen.Contains(lamp.At)) continue;
        float flicker = 1 + 0.05f * std::sin(time * 9 + lamp.At.x) + 0.03f * std::sin(time * 17);
        for (float size : {0.7f, 1.9f})
            painter.AddDot(painter.ToScreen(On(lamp.At, lamp.High)), size * flicker * painter.ScaleAt({}),
                           lamp.Color.WithAlpha(0.36f), {});
    }
}

void Land::PaintDim(WorldPainter& painter) {
    std::vector<const LandStroke*> fogs;
    for (const LandStroke& stroke : plan.Strokes) {
        if (stroke.Kind == LandStroke::Dim && stroke.Bounds.Overlaps(seen)) fogs.push_back(&stroke);
    }
    if (fogs.empty()) return;
    auto distance = [&](Vector2 at) {
        float nearest = INFINITY;
        for (const LandStroke* fog : fogs) nearest = std::min(nearest, fog->Distance(at));
        return LitFar > 0 ? std::max(nearest, LitFar - Length(at - LitAt)) : nearest;
    };
    const int across = 18, down = 32;
    Vector2 size{painter.Screen().width, painter.Screen().height};
    WorldPainter::Mesh mesh(painter, across, down);
    for (int y = 0; y <= down; ++y) {
        for (int x = 0; x <= across; ++x) {
            Vector2 pixel = Vector2{static_cast<float>(x) / across, static_cast<float>(y) / down} * size;
            Vector3 ground = painter.OnGround(pixel);
            Vector2 at{ground.x, ground.z};
            float cloud = Noise(at * 0.35f + Vector2{time * 0.12f, 0});
            float thick = Smooth(0.6f, -3.5f, distance(at) + cloud * 1.2f);
            mesh.Add(pixel, Lerp({0.45f, 0.57f, 0.80f, 1}, {0.66f, 0.76f, 0.93f, 1}, cloud).WithAlpha(0.9f * thick));
        }
    }
    mesh.Finish(EBlend::Over);
    // Its edge is made of small clouds.
    constexpr float cell = 1.5f;
    Name picture = "dim_puff";
    Vector2 natural = Art::SizeOf(picture) / 100;
    for (int z = static_cast<int>(seen.Bottom() / cell) + 1; z >= static_cast<int>(seen.y / cell) - 2; --z) {
        for (int x = static_cast<int>(seen.x / cell) - 1; x <= static_cast<int>(seen.Right() / cell) + 1; ++x) {
            float phase = HashAt(x, z, 5) * 2 * Pi;
            Vector2 at{(x + HashAt(x, z, 1)) * cell + 0.25f * std::sin(time * 0.4f + phase),
                       (z + HashAt(x, z, 2)) * cell};
            float far = distance(at), alpha = Smooth(-9, -3, far), swell = Smooth(0.7f, -0.8f, far);
            if (alpha < 0.02f || swell < 0.05f) continue;
            float scale = painter.ScaleAt(On(at)),
                  grow = swell * (1.0f + 0.7f * HashAt(x, z, 3)) * (1 + 0.04f * std::sin(time * 0.7f + phase));
            Vector2 half = natural * (scale * grow / 2), middle = painter.ToScreen(On(at, 0.5f));
            Patch patch = painter.stock.Picture(picture, natural * (scale * 1.2f));
            float tone = 0.9f + 0.1f * HashAt(x, z, 4);
            painter.AddQuad(
                patch,
                {middle - half, middle + Vector2{half.x, -half.y}, middle + half, middle + Vector2{-half.x, half.y}},
                {tone, tone, 1, alpha});
        }
    }
}

} // namespace Engine
