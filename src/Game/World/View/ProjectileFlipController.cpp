/*
 * Turns the projectile's children half a turn about x on enabling and again on disabling, which
 * cancels the first.
 */
#include "Game/World/View/ProjectileFlipController.h"

namespace Game {

void ProjectileFlipController::OnEnable() {
    if (!projectileTransform) projectileTransform = Owner();
    isTurned = projectileTransform->LocalEuler().y <= 180;
    if (isTurned) TurnOver();
}

void ProjectileFlipController::OnDisable() {
    // Clearing the flag here prevents a second turn without a new enabling.
    if (std::exchange(isTurned, false)) TurnOver();
}

void ProjectileFlipController::TurnOver() const {
    for (Object* part : projectileTransform->Children())
        part->SetLocalRotation(part->LocalRotation() * Quaternion::Euler({180, 0, 0}));
}

} // namespace Game
