#pragma once
// Views of ability effects: warning areas on the ground, projectiles.

#include "Engine/Animation/Ease.h"
#include "Engine/Render/DangerSign.h"
#include "Foundation/EntityCore/ViewEvents.h"

namespace Game {

// Warning area: the red shape on the ground that fills up until the attack lands.
class IndicatorView final : public Component, public IEntityViewMono {
public:
    Ref<DangerSign> sign;
    REFLECT(IndicatorView, sign)

    // Circles: diameter `x`, sector of `angle` degrees. Other shapes: width `x`, length `y`.
    void SetSize(float x, float y, bool isCircle, float angle);
    void StartIndicator(float time);

    void BindEntity(World& world, Entity entity) override;
    void Awake() override;
    void OnDisable() override {
        SetSize(0, 0, false, 360);
        EndSound();
    }

private:
    void EndSound() {
        if (heard == this) heard = nullptr;
    }

    static inline const IndicatorView* heard = nullptr; // only one warning plays the rising sound at a time
    Subscription struck;
};

// Projectile whose visual is hidden when it has landed.
class HideBulletOnLand final : public Component, public IEntityViewMono {
public:
    Ref<Object> bulletVisual;
    REFLECT(HideBulletOnLand, bulletVisual)

    void HideBullet() {
        if (bulletVisual) bulletVisual->SetActive(false);
    }
    void BindEntity(World& world, Entity entity) override;
    void OnEnable() override {
        if (bulletVisual) bulletVisual->SetActive(true);
    }
};

} // namespace Game
