#pragma once
// Makes an object of the scene findable by rays: cells of the backpack, buildings under a finger. The physics of
// entities know nothing of it.

#include "Engine/Scene/Camera.h"

namespace Engine {

class BoxCollider final : public Component {
public:
    Vector3 Center, Size{1, 1, 1}; // in the object's own space; a box may be flat
    uint32_t Layers = 1;           // one bit for each kind of thing
    REFLECT(BoxCollider, Center, Size, Layers)

    // Where the ray enters the box. A ray that begins inside never does.
    std::optional<float> Enters(const Ray& ray) const;

    void OnEnable() override;
    void OnDisable() override;
};

struct RayHit {
    BoxCollider* Collider = nullptr;
    float Distance = 0;
    Vector3 Point;
    explicit operator bool() const { return Collider != nullptr; }
};
// The nearest active box.
RayHit CastRay(const Ray& ray, float length = 1000, uint32_t layers = ~0u);

} // namespace Engine
