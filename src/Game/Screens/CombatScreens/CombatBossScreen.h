/*
 * Declares the view, model and presenter of a boss screen with a type icon beside the shared bar.
 * The presenter holds no stats of its own, as they live in its BossHealth member.
 */
#pragma once
// Screen of a boss fight: health bar of all bosses, and the joystick.

#include "Engine/UI/Joystick.h"
#include "Foundation/REDIzar/ViewSystems/HealthBar.h"
#include "Game/Screens/CombatScreens/BossHealth.h"
#include "Game/Screens/CombatScreens/Signals.h"
#include "Game/World/WorldController/WayfarWorldController.h"
#include "Kit/UIModule/ScreenPresenter.h"

namespace Game {

class GameSoundServices;

class CombatBossScreenView final : public BaseView {
public:
    Ref<UIHpBarView> bossHpBarView;
    Ref<Image> enemyTypeSprite;
    Ref<Joystick> floatingJoystick;
    REFLECT_DERIVED(CombatBossScreenView, BaseView, bossHpBarView, enemyTypeSprite, floatingJoystick)
};

struct CombatBossScreenModel {
    std::vector<Entity> BossEntities;
};

class CombatBossScreenPresenter final : public BaseScreenPresenter<CombatBossScreenView, CombatBossScreenModel>,
                                        public IInGameScreen {
public:
    CombatBossScreenPresenter(WayfarWorldController& worlds, GameSoundServices& sounds)
        : worlds(worlds), sounds(sounds) {}
    Task<> BindData(const CombatBossScreenModel& model) override;
    void Dispose() override;

private:
    // Receives sums over all bosses, not the values of the boss that changed.
    void OnHealthChanged(const BossHealth::StatData& all);

    WayfarWorldController& worlds;
    GameSoundServices& sounds;
    // As a member it is destroyed with the presenter, which ends the callbacks that capture
    // `this`.
    BossHealth bosses;
    // Track chosen by the last BindData, for Dispose.
    std::string music;
};

void InstallCombatScreens(Container& project);

} // namespace Game
