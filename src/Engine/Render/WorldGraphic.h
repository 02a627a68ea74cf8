#pragma once
// Base class of everything visible in the world except figures: sprites, tiles, particles, trails.
// Drawing order: layer, then `SortingOrder`; within an order what lies on the ground comes first, then things from far
// to near.

#include "Engine/Base/Name.h"
#include "Engine/Scene/Object.h"

namespace Engine {

class WorldPainter;

class WorldGraphic : public Component {
public:
    Engine::Color Color;
    Name SortingLayer;
    int SortingOrder = 0;
    REFLECT(WorldGraphic, Color, SortingLayer, SortingOrder)

    void OnEnable() override;
    void OnDisable() override;
    ~WorldGraphic() override;

    virtual void Paint(WorldPainter& painter) = 0;
    virtual bool LiesOnGround() const;
    // Radius around the object, at its own scale, that everything it paints lies in, its shadow included. Graphics that
    // are further outside the screen aren't painted.
    virtual float Extent() const { return INFINITY; }
    // For graphics of many parts that are sorted one by one, such as the trees of a land.
    virtual void AddParts(WorldPainter&) {}
    virtual void PaintPart(WorldPainter&, int) {}
    virtual void PaintShadow(WorldPainter&) {} // of a standing graphic

    static std::span<WorldGraphic* const> Shown();
    // From back to front: "Background", "Ground", "Default", "Effects", "Front". Any other name counts as "Default".
    static int PlaceOfLayer(Name layer);
};

// Sorts all figures and graphics of this object, and below it, as one thing.
class SortingGroup final : public Component {
public:
    Name SortingLayer;
    int SortingOrder = 0;
    REFLECT(SortingGroup, SortingLayer, SortingOrder)

    void OnEnable() override;
    void OnDisable() override;
    static SortingGroup* Above(const Object& object); // null without a group; cheap in scenes that have none
};

} // namespace Engine
