/*
 * Keeps a list of the enabled box colliders and finds the nearest one that a ray enters, by
 * testing each living box on the requested layers in turn.
 */
#include "Engine/Scene/BoxCollider.h"

namespace Engine {

namespace {
std::vector<BoxCollider*> boxes;
}

void BoxCollider::OnEnable() { boxes.push_back(this); }
void BoxCollider::OnDisable() { std::erase(boxes, this); }

// Measured in the turned, but not scaled, space of the box: a flattened object has no inverse scale.
std::optional<float> BoxCollider::Enters(const Ray& ray) const {
    Quaternion back = Inverse(Owner().Rotation());
    Vector3 scale = Owner().Scale(), half = Size * scale * 0.5f;
    Vector3 from = back * (ray.Origin - Owner().WorldMatrix().Point(Center)), way = back * ray.Direction;
    float enter = -std::numeric_limits<float>::infinity(), leave = -enter;
    for (float Vector3::*axis : {&Vector3::x, &Vector3::y, &Vector3::z}) {
        float reach = std::abs(half.*axis);
        if (std::abs(way.*axis) < 1e-7f) {
            if (std::abs(from.*axis) > reach) return std::nullopt;
            continue;
        }
        // Distances to the two faces across this axis; the ray is in the box where the spans of
        // all axes overlap. From -5 in direction 1, faces at -1 and 1 give the span 4 to 6.
        float a = (-reach - from.*axis) / way.*axis, b = (reach - from.*axis) / way.*axis;
        enter = std::max(enter, std::min(a, b));
        leave = std::min(leave, std::max(a, b));
    }
    // Without an overlap the ray misses. An entry at or below 0 means that it starts inside, on
    // the surface or past the box.
    if (enter > leave || enter <= 0) return std::nullopt;
    return enter;
}

RayHit CastRay(const Ray& ray, float length, uint32_t layers) {
    RayHit nearest;
    for (BoxCollider* box : boxes) {
        if (!(box->Layers & layers) || !box->IsAlive()) continue;
        auto distance = box->Enters(ray);
        if (distance && *distance <= length && (!nearest || *distance < nearest.Distance))
            nearest = {box, *distance, ray.At(*distance)};
    }
    return nearest;
}

} // namespace Engine
