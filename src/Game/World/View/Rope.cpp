/*
 * Lays a thin strip halfway between this rope's parent and the nearest other one, measured on the
 * ground plane.
 */
#include "Game/World/View/Rope.h"

#include "Engine/Render/GroundShape.h"

namespace Game {

void Rope::Update() {
    constexpr float width = 0.09f;
    const Vector3 here = Owner().Parent()->Position();
    Vector3 way;
    float nearest = Reach;
    for (const Rope* other : all) {
        const Vector3 there = other->Owner().Parent()->Position() - here;
        const float distance = std::hypot(there.x, there.z);
        // Zero distance gives no direction, and a zero `way` means that nothing was found.
        if (other != this && distance < nearest && distance > 0) nearest = distance, way = {there.x, 0, there.z};
    }
    GroundShape& shape = *Owner().Get<GroundShape>();
    // A neighbour 3 m away gives {0.09, 3}.
    shape.Size = way == Vector3() ? Vector2() : Vector2{width, nearest};
    if (way == Vector3()) return;
    Owner().SetPosition(here + way * 0.5f);
    Owner().SetRotation(Quaternion::LookRotation(way));
}

} // namespace Game
