/*
 * Holds the lands in a sorted list and answers questions about places on and between them. Weigh
 * turns distances into weights, which Mix hands to ShadowAt and PaintAir, so that shadows and
 * particles change gradually from land to land. At and FootingAt pick a single land instead.
 */
#include "Engine/Render/Country.h"

#include "Engine/Render/Land.h"
#include "Engine/Render/WorldPainter.h"

namespace Engine {

// The list keeps pointers, so a land must be removed before it is destroyed, and its middle must
// not move meanwhile or the order breaks.
void Country::Add(Land& land) {
    auto earlier = [](const Land* a, const Land* b) {
        Vector2 p = a->Middle(), q = b->Middle();
        return std::tie(p.y, p.x) < std::tie(q.y, q.x);
    };
    lands.insert(std::upper_bound(lands.begin(), lands.end(), &land, earlier), &land);
    Change();
}

void Country::Remove(Land& land) {
    if (std::erase(lands, &land)) Change();
}

// The nearest land weighs most. The weights of two neighbours change at the same rate on both sides of their border.
int Country::Weigh(Vector2 point, float width, Share (&shares)[4]) {
    float least = INFINITY;
    for (const Land* land : lands) least = std::min(least, land->Distance(point));
    int count = 0;
    float sum = 0;
    for (const Land* land : lands) {
        // For distances of 2 and 6 and a width of 16, the weights are 1 and 0.75, which end up as
        // 0.57 and 0.43.
        float weight = 1 - (land->Distance(point) - least) / width;
        if (weight <= 0 || count == 4) continue;
        shares[count++] = {land, weight};
        sum += weight;
    }
    // Without lands the sum is 0, but so is the count, and Mix reads no share.
    for (Share& share : shares) share.Weight /= sum;
    return count;
}

std::optional<Vector2> Country::ShadowAt(Vector2 point) {
    if (lands.empty()) return {};
    Vector2 shadow;
    Mix(point, 16, [&](const Land& land, float share) { shadow += land.Data().Shadow * share; });
    return shadow;
}

const Land* Country::At(Vector2 point) {
    // The border counts as inside; where two lands meet, the first in the list wins.
    auto land = std::ranges::find_if(lands, [point](const Land* one) { return one->Distance(point) <= 0; });
    return land != lands.end() ? *land : nullptr;
}

Name Country::FootingAt(Vector2 point) {
    const Land* land = At(point);
    return land ? land->Data().FootingAt(point - land->Middle()) : Name();
}

// Particles in the air are stateless: their position follows from the time.
void Country::PaintAir(WorldPainter& painter) {
    const Rect seen = painter.SeenGround(0);
    auto wrap = [](float value, float low, float size) { return low + value - size * std::floor(value / size); };
    Mix(seen.Center(), 16, [&](const Land& land, float share) {
        for (const LandPlan::AirKind& air : land.Data().Air) {
            for (int i = 0; i < air.Count; ++i) {
                float speed = 0.6f + 0.8f * HashAt(i, 1, 9), phase = HashAt(i, 2, 9) * 2 * Pi;
                // Wraps the place into the view: 125 in a view from 100 to 120 appears at 105.
                // Moving the view thus doesn't drag particles along.
                Vector2 at{wrap(HashAt(i, 3, 9) * 40 + air.Way.x * speed * time - seen.x, seen.x, seen.width),
                           wrap(HashAt(i, 4, 9) * 40 + air.Way.y * speed * time - seen.y, seen.y, seen.height)};
                float high = 0.5f + HashAt(i, 5, 9) * 1.4f + 0.25f * std::sin(time * speed + phase);
                float blink = share * (0.55f + 0.45f * std::sin(time * 1.3f * speed + phase * 3));
                Vector2 middle = painter.ToScreen({at.x, high, at.y});
                float size = air.Size * (0.6f + 0.8f * HashAt(i, 6, 9)) * painter.ScaleAt({at.x, 0, at.y});
                painter.AddDot(middle, size * 2.6f, air.Color.WithAlpha(air.Color.a * blink * 0.25f), {});
                painter.AddDot(middle, size, air.Color.WithAlpha(air.Color.a * blink), {});
            }
        }
    });
}

} // namespace Engine
