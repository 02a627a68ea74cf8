/*
 * Declares the view, the model and the presenter of the boss screen. The model names the bosses,
 * and the presenter keeps a copy of their stats so that one changed value is enough to compute the
 * sum anew.
 */
#pragma once
// The screen of a boss fight: nothing but the life of all bosses together, and the stick.

#include "Engine/Entities/World.h"
#include "Engine/UI/Joystick.h"
#include "Foundation/REDIzar/ViewSystems/HealthBar.h"
#include "Game/Screens/Combat/Signals.h"
#include "Game/World/WorldController/WayfarWorldController.h"
#include "Kit/UIModule/ScreenPresenter.h"

namespace Game {

class GameSoundServices;

class CombatBossScreenView final : public BaseView {
public:
    Ref<UIHpBarView> bossHpBarView;
    Ref<Joystick> floatingJoystick;
    REFLECT_DERIVED(CombatBossScreenView, BaseView, bossHpBarView, floatingJoystick)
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
    struct StatData {
        float Health = 0, MaxHealth = 0, Shield = 0;
    };
    void Listen(World& world, Entity boss);
    void OnStatChanged(Entity boss, const StatDataElement& stat);
    StatData Total() const;

    WayfarWorldController& worlds;
    GameSoundServices& sounds;
    // Last known values of the bosses in the current binding; Total adds them up.
    std::vector<std::pair<Entity, StatData>> bossStatData;
    // Grows over the whole life of the presenter and is not cleared with `bossStatData`, or
    // binding the same boss again would subscribe to him twice.
    std::vector<Entity> heard; // whose changes come here
};

void InstallCombatScreens(Container& project);

} // namespace Game
