// Light of the scene: vertex colours by position, and additive glow.
#include "Engine/Render/Country.h"
#include "Engine/Render/Lamp.h"
#include "Engine/Render/Land.h"
#include "Engine/Render/WorldPainter.h"

namespace Engine {

namespace {

constexpr int Across = 20, Down = 36; // resolution of the light grid

// The colour channels, in one register of the processor.
using Channels [[gnu::vector_size(16)]] = float;

struct Shining {
    Vector2 At;
    float High, Reach;
    Engine::Color Color;
    float Glow, Flicker;
};

// All lamps whose light reaches the screen.
std::vector<Shining> FindLamps(const Rect& seen) {
    std::vector<Shining> lamps;
    const float time = Country::Time();
    auto add = [&](Vector2 at, float high, float reach, Color color, float glow) {
        // Lamps without glow are dropped first, as their reach would become 0 and PaintLight
        // divides by it. The area extends further at the near side by the height, because a raised
        // lamp appears higher on the screen than the ground below it.
        if (glow <= 0 ||
            !Rect{seen.x - reach, seen.y - reach - high, seen.width + 2 * reach, seen.height + 2 * reach + high}
                 .Contains(at))
            return;
        lamps.push_back(
            {at, high, reach * glow, color, glow, 0.05f * std::sin(time * 9 + at.x) + 0.035f * std::sin(time * 17)});
    };
    for (const Land* land : Country::Lands()) {
        for (const LandLamp& lamp : land->Data().Lamps)
            add(land->Middle() + lamp.At, lamp.High, lamp.Reach, lamp.Color, 1);
    }
    for (const Lamp* lamp : Lamp::Shown()) {
        Vector3 at = lamp->Owner().Position();
        add({at.x + lamp->Aside, at.z}, lamp->Height, lamp->Reach, lamp->Color, lamp->Glow());
    }
    return lamps;
}

} // namespace

void Country::PaintLight(WorldPainter& painter) {
    const Rect seen = painter.SeenGround(0);
    const std::vector<Shining> lamps = FindLamps(seen);
    // The wind is shared by the whole scene, so it is taken once, at the centre of the view, and
    // blended from the lands around it.
    wind = 0;
    Mix(seen.Center(), 16, [](const Land& land, float share) { wind += land.Data().Wind * share; });
    const Vector2 size{painter.Screen().width, painter.Screen().height};
    WorldPainter::Mesh glow(painter, Across, Down);
    std::vector<Channels> light;
    // Fills `light` along with the glow, one entry per vertex and row by row: 21 times 37 entries.
    // painter.Light below looks them up by this order, so it has to run afterwards.
    glow.Cover([&](Vector2 at, Vector2 share) {
        Color sun{0, 0, 0, 1}, shade = sun;
        Mix(at, 16, [&](const Land& land, float part) {
            const LandPlan& plan = land.Data();
            sun = {sun.r + plan.Sun.r * part, sun.g + plan.Sun.g * part, sun.b + plan.Sun.b * part, 1};
            shade = {shade.r + plan.Shade.r * part, shade.g + plan.Shade.g * part, shade.b + plan.Shade.b * part, 1};
        });
        // Drifting cloud shadows.
        float cloud = Smooth(0.5f, 0.75f, Noise(at * 0.11f + Vector2{0.05f, 0.02f} * blown));
        float corner = Smooth(0.36f, 0.85f, Length((share - Vector2{0.5f, 0.45f}) * Vector2{1.1f, 1.f}));
        // Cloud and corner add up before the clamp. Under a full cloud in the middle of the
        // screen, 0.45 of the sun remains.
        Color color = Lerp(shade, sun, Clamp01(1 - 0.55f * cloud - 0.8f * corner));
        float haze = Smooth(0.75f, 0, Length(share * Vector2{0.9f, 1.3f}));
        Color added{0.13f * haze * sun.r, 0.10f * haze * sun.g, 0.03f * haze, 1};
        for (const Shining& lamp : lamps) {
            float far = Length(lamp.At - at) / lamp.Reach;
            if (far >= 1) continue;
            // Falls off with the square: halfway out, a steady lamp has 0.25 left, which moves the
            // colour 0.375 of the way to the lamp's.
            float near = (1 - far) * (1 - far) * (1 + lamp.Flicker);
            // A lamp never darkens anything.
            Color warm = Lerp(color, Lerp({1, 1, 1, 1}, lamp.Color, 0.42f), Clamp01(near * 1.5f));
            color = {std::max(color.r, warm.r), std::max(color.g, warm.g), std::max(color.b, warm.b), 1};
            added = {added.r + lamp.Color.r * near * 0.30f, added.g + lamp.Color.g * near * 0.26f,
                     added.b + lamp.Color.b * near * 0.2f, 1};
        }
        light.push_back(Channels{color.r, color.g, color.b, 1});
        return added;
    });
    const Vector2 perPixel{Across / size.x, Down / size.y};
    painter.Light([&](Vector2 pixel) {
        float x = std::clamp<float>(pixel.x * perPixel.x, 0, Across),
              y = std::clamp<float>(pixel.y * perPixel.y, 0, Down);
        // Stops one cell before the end, because the right and lower neighbours are read too. At
        // the right border x is 20, which gives column 19 with a fraction of 1.
        int column = std::min(static_cast<int>(x), Across - 1), row = std::min(static_cast<int>(y), Down - 1);
        const Channels* from = &light[static_cast<size_t>(row * (Across + 1) + column)];
        x -= static_cast<float>(column), y -= static_cast<float>(row);
        // Blends the four corners of the cell, first across and then down, with all channels at
        // once.
        const Channels above = from[0] + (from[1] - from[0]) * x,
                       below = from[Across + 1] + (from[Across + 2] - from[Across + 1]) * x,
                       mixed = above + (below - above) * y;
        return Color{mixed[0], mixed[1], mixed[2], 1};
    });
    glow.Finish(EBlend::Add);
    for (const Shining& lamp : lamps) {
        // A small dot over a wide one makes a bright core with a soft halo; both breathe with the
        // flicker.
        for (float wide : {0.7f, 1.9f}) {
            painter.AddDot(painter.ToScreen({lamp.At.x, lamp.High, lamp.At.y}),
                           wide * (1 + lamp.Flicker) * painter.ScaleAt({}), lamp.Color.WithAlpha(0.36f * lamp.Glow),
                           {});
        }
    }
}

} // namespace Engine
