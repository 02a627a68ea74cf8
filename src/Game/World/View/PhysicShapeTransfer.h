#pragma once
// Hitbox that follows a part of the figure; its hits count for the unit. In the unit's template, below its object
// holder:
//
//     horns  PhysicShapeTransfer followSlotName=Head shape=Sphere size=0.8

#include "Foundation/EntityCore/EntityViews.h"
#include "Foundation/REDIzar/VisualEffectSystems/Bodies.h"

namespace Game {

class PhysicShapeTransfer final : public EntityBehaviour {
public:
    std::string followSlotName; // decoration slot of the figure
    ShapeType shape = ShapeType::Box;
    Vector3 size{1, 1, 1}, center; // spheres: size.x is the diameter
    uint32_t belongsTo = PhysicLayerMask::Monster, collidesWith = PhysicLayerMask::AbilityEffect;
    REFLECT_DERIVED(PhysicShapeTransfer, EntityBehaviour, followSlotName, shape, size, center, belongsTo, collidesWith)

protected:
    void BindEntity(World& world, Entity entity) override;
};

} // namespace Game
