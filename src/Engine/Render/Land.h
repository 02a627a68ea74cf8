#pragma once
// The country of a zone: its ground, what grows on it, its light and its fog, from a plan of a few lines (LandPlan.h).

#include "Engine/Render/LandPlan.h"
#include "Engine/Render/WorldGraphic.h"

namespace Engine {

class Land final : public WorldGraphic {
public:
    std::string Plan;  // assets/lands/….land; without one, the object's name
    Vector2 LitAt;     // a lamp that is being lit
    float LitGlow = 0; // how bright it is, 0 to 1
    float LitFar = 0;  // metres around it from which the Dim has gone
    REFLECT_DERIVED(Land, WorldGraphic, Plan, LitAt, LitGlow, LitFar)

    void Awake() override;
    void Update() override;
    bool LiesOnGround() const override { return true; }
    void Paint(WorldPainter& painter) override;
    void AddParts(WorldPainter& painter) override;
    void PaintPart(WorldPainter& painter, int part) override;
    void PaintShadow(WorldPainter& painter, int part) override;
    void PaintOver(WorldPainter& painter) override;
    const LandPlan& Data() const { return plan; }

private:
    void PaintGround(WorldPainter& painter);
    // A stroke wider by `more` on both sides; its edge fades over `soft` metres.
    void PaintBand(WorldPainter& painter, const LandStroke& stroke, float more, Engine::Color color, float soft = 0);
    void PaintLedge(WorldPainter& painter, const LandStroke& stroke);
    void PaintWater(WorldPainter& painter, const LandStroke& stroke);
    void PaintThing(WorldPainter& painter, const LandThing& thing);
    void PaintLight(WorldPainter& painter);
    void PaintDim(WorldPainter& painter);
    void PaintAir(WorldPainter& painter);
    float OpacityOf(const LandThing& thing, Vector2 size) const;
    bool IsSeen(const LandThing& thing) const;

    LandPlan plan;
    Rect seen;
    std::vector<Vector2> walkers; // who bends the grass
    float time = 0;
    bool gathered = false;
};

} // namespace Engine
