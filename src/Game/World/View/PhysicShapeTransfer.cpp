/*
 * Links the view to its entity and gives that entity a kinematic collider made from the template's
 * shape, size and layers.
 */
#include "Game/World/View/PhysicShapeTransfer.h"

namespace Game {

void PhysicShapeTransfer::BindEntity(World& world, Entity entity) {
    LinkView(world, entity, *this);
    // A capsule is linked but gets no collider from here.
    if (shape == ShapeType::Capsule) return;
    const bool isBox = shape == ShapeType::Box;
    // Whatever isn't a box is built as a sphere: size.x of 0.8 gives a radius of 0.4.
    const EntityColliderData body{.ShapeType = isBox ? PhysicsCollider::Shape::Box : PhysicsCollider::Shape::Sphere,
                                  .CollisionResponse = CollisionResponse::Collide,
                                  .ColliderBelongsTo = belongsTo,
                                  .ColliderCollidesWith = collidesWith,
                                  .Size = size,
                                  .Center = center,
                                  .Radius = isBox ? 0 : size.x / 2};
    world.Add(entity, BuildCollider(body), body, PhysicsBody{MotionType::Kinematic});
}

} // namespace Game
