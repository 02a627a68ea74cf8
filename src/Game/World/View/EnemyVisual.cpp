#include "Game/World/View/EnemyVisual.h"

#include "Engine/Scene/Scene.h"
#include "Foundation/EntityCore/ViewLink.h"
#include "Foundation/REDIzar/ViewSystems/FightEffects.h"
#include "Game/World/CommonSystems/Components.h"
#include "Game/World/View/VisualController.h"
#include "Kit/SoundManager/AudioManager.h"
#include "Kit/Utilities/ObjectPoolManager.h"

namespace Game {

void EnemyVisual::BindEntity(World& world, Entity entity) {
    LinkView(world, entity, *this);
    ShowEliteWarningSign(false);
    IsBeaten = false;
    const EnemyTag* enemy = world.Find<EnemyTag>(entity);
    if (enemy && enemyTypeSprite) enemyTypeSprite->Sprite = Format("type_{0}", enemy->Type);
}

void EnemyVisual::DestroyGameObject() {
    auto* body = Owner().Get<VisualController>();
    if (!std::exchange(IsBeaten, false) || !body || !body->skeletonAnimation) return Recycle(*this);
    if (AudioManager* audio = AudioManager::Instance()) audio->PlaySound("enemy_pop");
    PopFigure(*body->skeletonAnimation, [this] { Recycle(*this); });
}

void ShowDamageStatistic::BindEntity(World& world, Entity entity) { LinkView(world, entity, *this); }

void ShowDamageStatistic::AddDamage(float damage) {
    isShowing = true;
    ++totalHit;
    totalDamage += damage;
    if (allStatisticPanel) allStatisticPanel->SetActive(true);
    Write(Format("total damage:{0:f0}", totalDamage), Format("total hit:{0}", totalHit),
          Format("DPS:{0:f1}", totalDamage / totalTime));
}

void ShowDamageStatistic::ResetStatistic() {
    totalDamage = 0;
    totalTime = 1;
    totalHit = 0;
    isShowing = false;
    if (allStatisticPanel) allStatisticPanel->SetActive(false);
    Write("0", "0", "0");
}

void ShowDamageStatistic::Update() {
    if (isShowing) totalTime += Scene::Delta();
}

void ShowDamageStatistic::Write(std::string damage, std::string hits, std::string dps) {
    auto write = [](const Ref<Text>& text, std::string& value) {
        if (text) text->Value = std::move(value);
    };
    write(totalDamageText, damage);
    write(totalHitText, hits);
    write(dpsText, dps);
}

} // namespace Game
