#pragma once
// A body of its own for a part of a figure: what hits it hits the unit. In the unit's template, below its object holder:
//
//     horns  PhysicShapeTransfer followSlotName=Head shape=Sphere size=0.8

#include "Foundation/EntityCore/EntityViews.h"
#include "Foundation/REDIzar/VisualEffectSystems/Bodies.h"

namespace Game {

class PhysicShapeTransfer final : public EntityBehaviour {
public:
    std::string followSlotName; // the place of the figure that it stays with
    ShapeType shape = ShapeType::Box;
    Vector3 size{1, 1, 1}, center; // a sphere is as wide as it is long
    uint32_t belongsTo = PhysicLayerMask::Monster, collidesWith = PhysicLayerMask::AbilityEffect;
    REFLECT_DERIVED(PhysicShapeTransfer, EntityBehaviour, followSlotName, shape, size, center, belongsTo, collidesWith)

protected:
    void BindEntity(World& world, Entity entity) override;
};

} // namespace Game
