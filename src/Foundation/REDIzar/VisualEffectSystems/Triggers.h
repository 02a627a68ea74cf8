#pragma once
// What abilities make figures do and players hear.

#include "Engine/Scene/Object.h"

namespace Foundation {

// Plays the sounds of abilities; whoever has a device sets it. Without it they are silent.
inline std::function<void(std::string_view address, bool isLoop)> PlayAbilitySound;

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
