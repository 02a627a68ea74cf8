#pragma once
// View components of enemies: elite sign, enemy type icon, damage statistics of the training dummy.

#include "Engine/UI/Image.h"
#include "Engine/UI/Text.h"
#include "Foundation/EntityCore/EntityViews.h"

namespace Game {

class EnemyVisual final : public Component, public IEntityViewMono, public IDestroyListener {
public:
    Ref<Object> eliteWarningSign; // shown when its level is above the player's
    Ref<Image> enemyTypeSprite;   // icon of EnemyTag::Type: some weapons are stronger against it
    REFLECT(EnemyVisual, eliteWarningSign, enemyTypeSprite)

    void ShowEliteWarningSign(bool isShow) {
        if (eliteWarningSign) eliteWarningSign->SetActive(isShow);
    }
    void BindEntity(World& world, Entity entity) override;

    bool IsBeaten = false; // killed: plays the burst effect when its entity is destroyed
    void DestroyGameObject() override;
};

// Damage statistics of a training dummy.
class ShowDamageStatistic final : public Component, public IEntityViewMono {
public:
    Ref<Text> totalDamageText, totalHitText, dpsText;
    Ref<Object> allStatisticPanel;
    REFLECT(ShowDamageStatistic, totalDamageText, totalHitText, dpsText, allStatisticPanel)

    void AddDamage(float damage);
    void ResetStatistic();

    void BindEntity(World& world, Entity entity) override;
    void Start() override { ResetStatistic(); }
    void Update() override;

private:
    void Write(std::string damage, std::string hits, std::string dps);

    float totalDamage = 0, totalTime = 1; // starts at 1 s, so that the first hit gives a sensible DPS
    int totalHit = 0;
    bool isShowing = false;
};

} // namespace Game
