#pragma once
// What an enemy's view says about it beside its figure.

#include "Engine/UI/Image.h"
#include "Engine/UI/Text.h"
#include "Foundation/EntityCore/EntityViews.h"

namespace Game {

class EnemyVisual final : public Component, public IEntityViewMono, public IDestroyListener {
public:
    Ref<Object> eliteWarningSign; // it is above the player's level
    Ref<Image> enemyTypeSprite;   // its kind, which some weapons are made against
    REFLECT(EnemyVisual, eliteWarningSign, enemyTypeSprite)

    void ShowEliteWarningSign(bool isShow) {
        if (eliteWarningSign) eliteWarningSign->SetActive(isShow);
    }
    void BindEntity(World& world, Entity entity) override;

    bool IsBeaten = false; // it bursts when its entity goes
    void DestroyGameObject() override;
};

// Counts what a training dummy takes.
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

    float totalDamage = 0, totalTime = 1; // the first hit counts as one second's
    int totalHit = 0;
    bool isShowing = false;
};

} // namespace Game
