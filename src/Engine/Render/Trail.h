#pragma once
// A ribbon along the way that an object has come: behind a blade, an arrow, a runner.

#include "Engine/Render/WorldGraphic.h"

namespace Engine {

class Trail final : public WorldGraphic {
public:
    float Time = 0.4f;                // seconds until a part of it has faded
    float Width = 0.3f, EndWidth = 0; // metres, at the object and at its end
    Engine::Color EndColor{1, 1, 1, 0};
    float MinDistance = 0.05f; // it gets no new part before the object has moved that far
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
