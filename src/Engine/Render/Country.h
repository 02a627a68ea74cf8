#pragma once
// The terrain of the whole scene: all `Land`s, with ground colours and light blended across their borders.
// Paths, waters and ground colours continue over the edge of a land. Static ground (colours, paths, river beds, stones,
// shadows) is cached in a render target (GroundCanvas.h); moving water, floating particles and light are drawn in every
// frame.

#include "Engine/Render/LandPlan.h"

namespace Engine {

class Land;
class WorldPainter;

class Country {
public:
    static void Add(Land& land);
    static void Remove(Land& land);
    static void Change() { ++version; } // the static ground must be drawn again
    static bool IsFirst(const Land& land) { return lands.front() == &land; }
    static std::span<Land* const> Lands() { return lands; } // sorted by position, so the order is always the same

    static void Advance(float seconds) {
        time += seconds;
        blown += seconds * wind;
    }
    static float Time() { return time; }

    static void PaintGround(WorldPainter& painter);
    static void PaintAir(WorldPainter& painter);
    static void PaintLight(WorldPainter& painter);

    // Calls f(land, weight) for the lands that influence a place; the weights add up to 1. They change within `width`
    // metres of a border.
    template<class F> static void Mix(Vector2 point, float width, F&& f) {
        Share shares[4];
        for (int i = 0, count = Weigh(point, width, shares); i < count; ++i) f(*shares[i].Of, shares[i].Weight);
    }
    static std::optional<Vector2> ShadowAt(Vector2 point); // ground offset of the shadow of 1 m of height
    static const Land* At(Vector2 point);                  // null where there is no land
    static Name FootingAt(Vector2 point);                  // LandPlan::FootingAt; empty where there is no land

private:
    struct Share {
        const Land* Of = nullptr;
        float Weight = 0;
    };
    static int Weigh(Vector2 point, float width, Share (&shares)[4]);

    static inline std::vector<Land*> lands;
    static inline uint64_t version = 0;
    static inline float time = 0, wind = 1, blown = 0; // blown: accumulated wind; moves the clouds
};

} // namespace Engine
