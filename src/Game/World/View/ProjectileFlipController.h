#pragma once
// What flies lies flat, and would show its belly on one half of the compass. This turns its parts over there.

#include "Engine/Scene/Object.h"

namespace Game {

class ProjectileFlipController final : public Component {
public:
    Ref<Object> projectileTransform; // whose way counts; the object itself unless another is named
    REFLECT(ProjectileFlipController, projectileTransform)

    void OnEnable() override;
    void OnDisable() override; // as they were, for the next shot

private:
    void TurnOver() const;

    bool isTurned = false;
};

} // namespace Game
