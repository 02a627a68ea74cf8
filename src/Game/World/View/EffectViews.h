#pragma once
// Small views of what abilities put into the world.

#include "Engine/Animation/Ease.h"
#include "Engine/Render/DangerSign.h"
#include "Foundation/EntityCore/ViewEvents.h"

namespace Game {

// The red shape on the ground that fills up until the blow lands.
class IndicatorView final : public Component, public IEntityViewMono {
public:
    Ref<DangerSign> sign;
    REFLECT(IndicatorView, sign)

    // A circle is `x` wide, of which `angle` degrees are in danger; anything else is `x` wide and `y` long.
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

    static inline const IndicatorView* heard = nullptr; // of many warnings one rises, all land
    Subscription struck;
};

// A projectile that is not seen any more once it has landed.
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
