#pragma once
// Plain shapes on the ground: where a blow will land, how far a weapon reaches, the shadow of a tree.

#include "Engine/Render/WorldGraphic.h"

namespace Engine {

enum class EGroundShape : uint8_t { Circle, Ring, Box };
REFLECT_ENUM(EGroundShape, Circle, Ring, Box)

class GroundShape final : public WorldGraphic {
public:
    EGroundShape Shape = EGroundShape::Circle;
    Vector2 Size{1, 1};      // in metres, along the object's x and z
    float Softness = 0;      // the edge fades over this share of the way inwards
    float Thickness = 0.08f; // of a ring, in metres
    REFLECT_DERIVED(GroundShape, WorldGraphic, Shape, Size, Softness, Thickness)

    bool LiesOnGround() const override { return true; }
    void Paint(WorldPainter& painter) override;
};

} // namespace Engine
