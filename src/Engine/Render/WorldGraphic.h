#pragma once
// What can be seen in the world besides figures: pictures, tiles, sparks, trails. Later layers cover earlier ones, then
// higher orders lower ones; within an order what stands further away is covered by what stands before it, and what lies
// on the ground by everything.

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
    // For graphics of many parts, each with a place of its own in the order.
    virtual void AddParts(WorldPainter&) {}
    virtual void PaintPart(WorldPainter&, int) {}
    virtual void PaintShadow(WorldPainter&) {} // for what stands

    static std::span<WorldGraphic* const> Shown();
    // From back to front: "Background", "Ground", "Default", "Effects", "Front". Others count as "Default".
    static int PlaceOfLayer(Name layer);
};

// Gives the figures and graphics of its object, and of all below it, one place in the order, as if they were one thing.
class SortingGroup final : public Component {
public:
    Name SortingLayer;
    int SortingOrder = 0;
    REFLECT(SortingGroup, SortingLayer, SortingOrder)

    void OnEnable() override;
    void OnDisable() override;
    static SortingGroup* Above(const Object& object); // none in most scenes, which then costs nothing
};

} // namespace Engine
