#pragma once
// Trail renderer: a fading ribbon behind a blade, an arrow, a runner.

#include "Engine/Render/WorldGraphic.h"

namespace Engine {

class Trail final : public WorldGraphic {
public:
    float Time = 0.4f;                // seconds until a point has faded
    float Width = 0.3f, EndWidth = 0; // metres, at the object and at the end
    Engine::Color EndColor{1, 1, 1, 0};
    float MinDistance = 0.05f; // metres between two points
    bool Emitting = true;
    REFLECT_DERIVED(Trail, WorldGraphic, Time, Width, EndWidth, EndColor, MinDistance, Emitting)

    void Clear() { points.clear(); }
    size_t Count() const { return points.size(); }

    void OnEnable() override;
    void LateUpdate() override;
    bool LiesOnGround() const override { return false; }
    void Paint(WorldPainter& painter) override;

private:
    struct Point {
        Vector3 Position;
        float Age;
    };
    std::vector<Point> points; // the newest is the last
};

} // namespace Engine
