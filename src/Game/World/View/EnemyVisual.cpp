/*
 * Prepares an enemy's view when it is bound, ends it when its entity goes, and keeps the running
 * totals of a training dummy. A beaten enemy is recycled by the callback given to the burst
 * effect, others at once. The first AddDamage starts the clock that Update advances, and
 * ResetStatistic takes totals and clock back to the start.
 */
#include "Game/World/View/EnemyVisual.h"

#include "Engine/Scene/Scene.h"
#include "Foundation/EntityCore/ViewLink.h"
#include "Foundation/REDIzar/ViewSystems/FightEffects.h"
#include "Game/World/CommonSystems/Components.h"
#include "Game/World/View/VisualController.h"
#include "Kit/Localization/StringTables.h"
#include "Kit/SoundManager/AudioManager.h"
#include "Kit/Utilities/ObjectPoolManager.h"

namespace Game {

void EnemyVisual::BindEntity(World& world, Entity entity) {
    LinkView(world, entity, *this);
    // The view may have served another enemy before, so the sign and the beaten flag are cleared.
    ShowEliteWarningSign(false);
    IsBeaten = false;
    const EnemyTag* enemy = world.Find<EnemyTag>(entity);
    if (enemy && enemyTypeSprite) enemyTypeSprite->Sprite = Format("type_{0}", enemy->Type);
}

void EnemyVisual::DestroyGameObject() {
    auto* body = Owner().Get<VisualController>();
    // The exchange clears the flag as it reads it, so one kill gives one burst. Without a skeleton
    // there is nothing to burst.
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
    auto tell = [](std::string_view what, std::string value) {
        const TextArgument arguments[] = {TextArgument(std::move(value))};
        return StringTables::Find(DefaultTable, what, arguments);
    };
    // Texts change on hits, not with time. A hit of 50 and one of 100 two seconds later show 150 /
    // 3 = 50.0 per second, as the clock starts at 1.
    Write(tell("dummy_damage", Format("{0:f0}", totalDamage)), tell("dummy_hits", std::to_string(totalHit)),
          tell("dummy_per_second", Format("{0:f1}", totalDamage / totalTime)));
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
