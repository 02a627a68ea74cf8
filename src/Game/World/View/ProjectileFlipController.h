#pragma once
// Turns a flat projectile over when its yaw is between 0 and 180°, so that it is never seen from below.

#include "Engine/Scene/Object.h"

namespace Game {

class ProjectileFlipController final : public Component {
public:
    Ref<Object> projectileTransform; // the object whose yaw counts; default: its own
    REFLECT(ProjectileFlipController, projectileTransform)

    void OnEnable() override;
    void OnDisable() override; // undone for the next use from the pool

private:
    void TurnOver() const;

    bool isTurned = false;
};

} // namespace Game
