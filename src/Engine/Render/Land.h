#pragma once
// The country of a zone: its ground, what grows on it and its light, from a plan of a few lines (LandPlan.h). It lies
// around its object's place; lands that lie side by side are one country (Country.h).
//
//     Wood position=0,0,80  Land SortingLayer=Background

#include "Engine/Render/LandPlan.h"
#include "Engine/Render/WorldGraphic.h"

namespace Engine {

struct Cutout;

class Land final : public WorldGraphic {
public:
    std::string Plan; // lands/….land; without one, the object's name
    REFLECT_DERIVED(Land, WorldGraphic, Plan)

    const std::string& Address() const { return Plan.empty() ? Owner().Name : Plan; }
    const LandPlan& Data() const { return *plan; }
    Vector2 Middle() const { return middle; }
    float Distance(Vector2 point) const; // metres to its edge, below 0 inside

    void Awake() override;
    void OnEnable() override;
    void OnDisable() override;
    void Update() override; // the plan is read again when its file changes
    bool LiesOnGround() const override { return true; }
    void Paint(WorldPainter& painter) override; // the first of all lands paints the ground of all
    void AddParts(WorldPainter& painter) override;
    void PaintPart(WorldPainter& painter, int part) override;

    // Of its things, those that can be seen on this part of the ground.
    template<class F> void ForEachThing(const Rect& seen, F&& f) const {
        // Tall things are seen from further south.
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
    bool IsSeen(const LandThing& thing, const Rect& seen) const;
    Vector2 PaintedSize(const WorldPainter& painter, const LandThing& thing) const;
    const Cutout& PictureOf(WorldPainter& painter, const LandThing& thing) const;
    std::array<Vector2, 4> PlaceOf(const WorldPainter& painter, const LandThing& thing) const;

    std::shared_ptr<const LandPlan> plan = std::make_shared<LandPlan>();
    Vector2 middle;
    std::vector<int64_t> written; // when its files were, the last time
    float sinceLook = 0;
    std::vector<LandThing> unpainted; // one of each picture that nobody has seen yet
};

} // namespace Engine
