#pragma once
// Terrain of one zone: ground, vegetation and light, generated from a plan (LandPlan.h).
// It is centred at its object. Neighbouring lands blend into one another (Country.h).
//
//     Wood position=0,0,80  Land SortingLayer=Background

#include "Engine/Render/LandPlan.h"
#include "Engine/Render/WorldGraphic.h"

namespace Engine {

struct CachedPicture;

class Land final : public WorldGraphic {
public:
    std::string Plan; // lands/….land; empty: the object's name
    REFLECT_DERIVED(Land, WorldGraphic, Plan)

    const std::string& Address() const { return Plan.empty() ? Owner().Name : Plan; }
    const LandPlan& Data() const { return *plan; }
    Vector2 Middle() const { return middle; }
    float Distance(Vector2 point) const; // metres to its border, below 0 inside

    void Awake() override;
    void OnEnable() override;
    void OnDisable() override;
    void Update() override; // hot reload: the plan is read again when its file changes
    bool LiesOnGround() const override { return true; }
    void Paint(WorldPainter& painter) override; // the first land draws the ground of all
    void AddParts(WorldPainter& painter) override;
    void PaintPart(WorldPainter& painter, int part) override;

    // Calls f(thing) for those that are visible from this part of the ground.
    template<class F> void ForEachThing(const Rect& seen, F&& f) const {
        // Tall things are visible from further south.
        float wide = plan->Largest.x / 2 + 1, high = plan->Largest.y * 1.5f + 1;
        plan->ForEachThing(
            {seen.x - middle.x - wide, seen.y - middle.y - high, seen.width + 2 * wide, seen.height + high + wide},
            [&](const LandThing& thing) {
                if (IsSeen(thing, seen)) f(thing);
            });
    }
    void PaintThing(WorldPainter& painter, const LandThing& thing) const;
    void PaintShadowOf(WorldPainter& painter, const LandThing& thing) const;

private:
    void Read();
    static bool PrepareSurroundings(WorldPainter& painter);
    bool IsSeen(const LandThing& thing, const Rect& seen) const;
    Vector2 PaintedSize(const WorldPainter& painter, const LandThing& thing) const;
    const CachedPicture& PictureOf(WorldPainter& painter, const LandThing& thing) const;
    std::array<Vector2, 4> PlaceOf(const WorldPainter& painter, const LandThing& thing) const;

    std::shared_ptr<const LandPlan> plan = std::make_shared<LandPlan>();
    Vector2 middle;
    std::vector<int64_t> written; // modification times of its files
    float sinceLook = 0;
    int sincePrepared = 0;            // frames since PrepareSurroundings was finished; of the first land
    std::vector<LandThing> unpainted; // one thing for each picture that hasn't been rasterised yet
};

} // namespace Engine
