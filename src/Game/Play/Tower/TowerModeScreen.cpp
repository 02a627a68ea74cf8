/*
 * Shows the floor, the exit button and the boss's health during a tower fight, and switches the
 * music with it. Signals drive it: the start of a boss phase fills the health bar and pushes the
 * boss music, while completion, a respawn or closing the screen leads to EndBossPhase. The
 * visibility of the bar doubles as the mark that a phase is running.
 */
#include "Game/Play/Tower/TowerModeScreen.h"

#include "Game/Data/Constants/LocalizeKeys.h"
#include "Game/Rules/Sound/GameSoundServices.h"
#include "Game/Screens/CombatScreens/Signals.h"
#include "Game/World/CommonSystems/WorldStart.h"
#include "Game/World/GameMode/Signals.h"
#include "Kit/Localization/TextLocalizer.h"

namespace Game {

// Subscribed for the screen's whole life, since the fight continues while a popup covers it.
void TowerModeScreenPresenter::OnViewReady() {
    DungeonScreenPresenter::OnViewReady();
    subscriptions += Signals().Subscribe<BossPhaseStartedSignal>(
        [this](const BossPhaseStartedSignal& phase) { OnBossPhaseStarted(phase.BossEntities); });
    subscriptions +=
        Signals().Subscribe<BossPhaseReadySignal>([this] { View->btnOutDungeon->Owner().SetActive(true); });
    subscriptions += Signals().Subscribe<OnCompleteDungeonSignal>([this] { EndBossPhase(); });
    subscriptions += Signals().Subscribe<PlayerRespawnSingal>([this](const PlayerRespawnSingal& respawn) {
        // A revive continues the same fight, so bar and music stay.
        if (!respawn.isRevive) EndBossPhase();
    });
}

Task<> TowerModeScreenPresenter::BindData() {
    const int floor = playing.GetCurrentFloor(playing.CurrentTowerId);
    View->RibbonImage->Sprite = IsEliteFloor(floor) ? View->EliteRibbonSprite : View->NormalRibbonSprite;
    Localize(View->txtFloor, DefaultTable, Texts::TowerFloorFormat, floor);
    // On a return from a covering screen the fight is still going on, so the bar and the exit
    // button keep their state.
    if (!IsReturning()) {
        View->btnOutDungeon->Owner().SetActive(false); // until the end of the boss's introduction
        EndBossPhase();
    }
    return DungeonScreenPresenter::BindData();
}

void TowerModeScreenPresenter::Dispose() {
    if (ScreenStatus() != ScreenStatus::Hide) EndBossPhase();
    DungeonScreenPresenter::Dispose();
}

void TowerModeScreenPresenter::OnBossPhaseStarted(const std::vector<Entity>& guests) {
    if (!IsOpened()) return; // a boss fight of another mode
    World& world = *services.Worlds.WorldInstance();
    View->enemyTypeSprite->Sprite = BossHealth::TypeSprite(world, guests);
    // Follow gives the totals of this moment for Init below; the callback brings later values.
    const auto all = bosses.Follow(world, guests, [this](const BossHealth::StatData& now) {
        View->BossHpBarView->UpdateHealBar(now.Health, now.MaxHealth, now.Shield);
    });
    View->BossHpBarView->Owner().SetActive(true);
    View->BossHpBarView->Init(all.Health, all.MaxHealth, all.Shield);
    OnBossHpBarReady();
    sounds.PushBackGroundMusic(StaticValue::SoundString::BossBGM, BGMPriority::BossBgm);
}

void TowerModeScreenPresenter::EndBossPhase() {
    // Makes repeated calls harmless: completion, respawn and Dispose may follow one another, but
    // the music is lowered once for a phase.
    if (!View->BossHpBarView->Owner().IsSetActive()) return;
    bosses.Forget();
    View->BossHpBarView->Owner().SetActive(false);
    sounds.ChangeBgmPriority(StaticValue::SoundString::BossBGM, 0);
}

} // namespace Game
