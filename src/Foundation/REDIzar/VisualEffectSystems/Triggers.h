#pragma once
// Landing marker of projectiles that fly in a curve.

#include "Engine/Scene/Object.h"

namespace Foundation {

// Component on the projectile's view: template of the marker at its landing position.
class TargetViewOfProjectile : public Component {
public:
    Ref<Object> targetView;
    void UpdateTargetPosition(Vector3 position) {
        if (targetView) targetView->SetPosition(position);
    }
    REFLECT(TargetViewOfProjectile, targetView)
};

} // namespace Foundation
