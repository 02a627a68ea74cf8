/*
 * Connects the summed boss health to the bar, the type icon and the music. BossHealth does the
 * listening and calls OnHealthChanged with new sums; this presenter only displays them, from
 * BindData until Dispose.
 */
#include "Game/Screens/CombatScreens/CombatBossScreen.h"

#include "Game/Rules/Sound/GameSoundServices.h"
#include "Game/World/CharacterController/CharacterController.h"

namespace Game {

Task<> CombatBossScreenPresenter::BindData(const CombatBossScreenModel& model) {
    World& world = *worlds.WorldInstance();
    world.FindSystem<GetInputSystem>()->SetJoystick(*View->floatingJoystick);
    const BossHealth::StatData total =
        bosses.Follow(world, model.BossEntities, [this](const BossHealth::StatData& all) { OnHealthChanged(all); });
    View->bossHpBarView->Init(total.Health, total.MaxHealth, total.Shield);
    // The icon comes from the first boss alone, even if the others are of another type.
    View->enemyTypeSprite->Sprite = BossHealth::TypeSprite(world, model.BossEntities);
    Signals().Fire(BossHpBarReadySignal{});
    const bool isHarbourMaster = std::ranges::any_of(model.BossEntities, [&](Entity boss) {
        const auto* enemy = world.Find<EnemyTag>(boss);
        return enemy && enemy->Id == Name("HarbourMaster");
    });
    // Kept in a member because Dispose has to name the same track that was pushed here.
    music = isHarbourMaster ? "harbour_boss_music" : StaticValue::SoundString::BossBGM;
    sounds.PushBackGroundMusic(music, BGMPriority::BossBgm);
    return {};
}

void CombatBossScreenPresenter::Dispose() {
    // Ends the callbacks, which use the view without checking it, and shows the bosses' small bars
    // again.
    bosses.Forget();
    sounds.ChangeBgmPriority(music, 0);
    sounds.SetMusicPitch(1);
}

void CombatBossScreenPresenter::OnHealthChanged(const BossHealth::StatData& all) {
    View->bossHpBarView->UpdateHealBar(all.Health, all.MaxHealth, all.Shield);
    // The music rises by a semitone at two thirds and at one third of the bosses' health.
    const float share = all.Health / std::max(all.MaxHealth, 1.f);
    // The limits lie just below the thirds: 2000 of 3000 is 0.667 and keeps pitch 1, 1000 of 3000
    // is 0.333 and gives 1.06, and 900 of 3000 is 0.3 and gives 1.12.
    sounds.SetMusicPitch(share > 0.66f ? 1 : share > 0.33f ? 1.06f : 1.12f);
}

void InstallCombatScreens(Container& project) {
    RegisterComponents<CombatBossScreenView>();
    RegisterScreens<CombatBossScreenPresenter>();
    project.DeclareSignal<BossPhaseStartedSignal, BossPhaseReadySignal, BossHpBarReadySignal, BossDefeatedSignal>();
}

} // namespace Game
