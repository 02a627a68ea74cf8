#pragma once
// Plain shapes on the ground: range of a weapon, shadow of a tree. Attacks are announced by DangerSign.h.

#include "Engine/Render/WorldGraphic.h"

namespace Engine {

enum class EGroundShape : uint8_t { Circle, Ring, Box };
REFLECT_ENUM(EGroundShape, Circle, Ring, Box)

class GroundShape final : public WorldGraphic {
public:
    EGroundShape Shape = EGroundShape::Circle;
    Vector2 Size{1, 1};      // in metres, along the object's x and z
    float Softness = 0;      // share of the way inwards over which the edge fades
    float Thickness = 0.08f; // of a ring, in metres
    REFLECT_DERIVED(GroundShape, WorldGraphic, Shape, Size, Softness, Thickness)

    bool LiesOnGround() const override { return true; }
    void Paint(WorldPainter& painter) override;
};

} // namespace Engine
