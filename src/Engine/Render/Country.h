#pragma once
// All lands of the scene as one country: their ground runs into one another, and their light is mixed on the way from
// one to the next. Paths, brooks and the patches of the ground go on over the edges.
//
// What lies still is painted once (GroundCanvas.h): tones, paths, the beds of waters, stones, shadows of what grows.
// What moves is painted in every frame: the light on the water and what lies there, what floats, the light of the day.

#include "Engine/Render/LandPlan.h"

namespace Engine {

class Land;
class WorldPainter;

class Country {
public:
    static void Add(Land& land);
    static void Remove(Land& land);
    static void Change() { ++version; } // the ground looks different from now on
    static bool IsFirst(const Land& land) { return lands.front() == &land; }
    static std::span<Land* const> Lands() { return lands; } // in an order that follows from their places

    static void Advance(float seconds) {
        time += seconds;
        blown += seconds * wind;
    }
    static float Time() { return time; }

    static void PaintGround(WorldPainter& painter);
    static void PaintAir(WorldPainter& painter);
    static void PaintLight(WorldPainter& painter);

    // Calls f(land, share) for those that have a say at a place; the shares are 1 together. On the way over an edge
    // they change within `width` metres.
    template<class F> static void Mix(Vector2 point, float width, F&& f) {
        Share shares[4];
        for (int i = 0, count = Weigh(point, width, shares); i < count; ++i) f(*shares[i].Of, shares[i].Weight);
    }
    static std::optional<Vector2> ShadowAt(Vector2 point); // how a metre's shadow lies there
    static const Land* At(Vector2 point);                  // none where no land is
    static Name FootingAt(Vector2 point);                  // LandPlan::FootingAt; empty where no land is

private:
    struct Share {
        const Land* Of = nullptr;
        float Weight = 0;
    };
    static int Weigh(Vector2 point, float width, Share (&shares)[4]);

    static inline std::vector<Land*> lands;
    static inline uint64_t version = 0;
    static inline float time = 0, wind = 1, blown = 0; // wind: around the eye; blown: how far it has driven the clouds
};

} // namespace Engine
