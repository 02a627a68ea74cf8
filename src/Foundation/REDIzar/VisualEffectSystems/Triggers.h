#pragma once
// What abilities show of themselves besides their projectiles.

#include "Engine/Scene/Object.h"

namespace Foundation {

// On the view of a projectile that flies in a curve: a marker where it will come down.
class TargetViewOfProjectile : public Component {
public:
    Ref<Object> targetView;
    void UpdateTargetPosition(Vector3 position) {
        if (targetView) targetView->SetPosition(position);
    }
    REFLECT(TargetViewOfProjectile, targetView)
};

} // namespace Foundation
