/*
 * Declares the view and the presenter of the running tower fight, built on the general dungeon
 * screen. The presenter reads the tower and floor from the shared game state and writes nothing
 * back. Boss phases come in through signals, not through calls from outside.
 */
#pragma once
// Screen during a tower fight: floor and boss health. The exit button appears after the boss's introduction.

#include "Foundation/REDIzar/ViewSystems/HealthBar.h"
#include "Game/Play/Dungeon/DungeonScreen.h"
#include "Game/Screens/CombatScreens/BossHealth.h"
#include "Game/World/GameMode/TowerGameState.h"

namespace Game {

class GameSoundServices;

class TowerModeScreenView final : public DungeonScreenView {
public:
    Ref<UIHpBarView> BossHpBarView;
    Ref<Text> txtFloor;
    Ref<Image> RibbonImage, enemyTypeSprite;
    Name NormalRibbonSprite, EliteRibbonSprite;
    REFLECT_DERIVED(TowerModeScreenView, DungeonScreenView, BossHpBarView, txtFloor, RibbonImage, enemyTypeSprite,
                    NormalRibbonSprite, EliteRibbonSprite)
};

class TowerModeScreenPresenter final : public DungeonScreenPresenter<TowerModeScreenView> {
public:
    TowerModeScreenPresenter(const DungeonScreenServices& services, const TowerGameState& playing,
                             GameSoundServices& sounds)
        : DungeonScreenPresenter(services), playing(playing), sounds(sounds) {}
    void OnViewReady() override;
    Task<> BindData() override;
    void Dispose() override;

private:
    bool IsAfkEnabled() const override { return false; }
    void OnBossPhaseStarted(const std::vector<Entity>& guests);
    // Does nothing while the health bar is hidden, so it may be called without a phase.
    void EndBossPhase();

    // The entry screen stores the current tower and floor here before it starts the challenge.
    const TowerGameState& playing;
    GameSoundServices& sounds;
    // Follows the bosses from OnBossPhaseStarted until EndBossPhase.
    BossHealth bosses;
};

} // namespace Game
