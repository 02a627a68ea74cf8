/*
 * Connects the Defender mode to the rest of the game, in two steps with different lifetimes.
 * InstallDefender registers views, screens, popups, signals and systems with the project's
 * container. InstallDefenderScene binds the services that belong to one scene, among them the
 * small toast service defined here.
 */
#include "Game/Play/Defender/Defender.h"

#include "Game/Data/Constants/LocalizeKeys.h"
#include "Game/Play/Defender/AbilityEffects.h"
#include "Game/Play/Defender/AbilityRoll.h"
#include "Game/Play/Defender/DefenderModeScreen.h"
#include "Game/Play/Defender/DefenderPopups.h"
#include "Game/Play/Defender/DefenderScreen.h"
#include "Game/Play/Defender/DefendObject.h"
#include "Game/Play/Defender/DefendObjectViews.h"
#include "Game/Rules/Toasts/ToastMessageService.h"
#include "Game/World/GameMode/ModeLevel.h"

namespace Game {

namespace {

// Tells the player about a new mode level. The mode is checked at each signal, not at the
// subscription, so level-ups in other modes show nothing here.
class DefenderLevelToastService final : public IInitializable {
public:
    DefenderLevelToastService(SignalBus& signals, ToastMessageService& toasts) : signals(signals), toasts(toasts) {}
    void Initialize() override {
        levelUp = signals.Subscribe<ModeLevelUpSignal>([this](const ModeLevelUpSignal& level) {
            if (GameModeManager::CurrentGameMode == EGameMode::Defender)
                toasts.ShowText(Texts::DefenderToastLevelUp, level.NewLevel);
        });
    }

private:
    SignalBus& signals;
    ToastMessageService& toasts;
    Subscription levelUp;
};

} // namespace

// Declared here instead of in headers. A changed signature has to be changed here as well, or the
// program no longer links.
void RegisterDefendObject(SystemList& systems);
void RegisterHeroLimits(SystemList& systems);
void RegisterStageDirector(SystemList& systems);
void RegisterStageSetup(SystemList& systems);
void RegisterStatValues(SystemList& systems);

void InstallDefender(Container& project) {
    RegisterComponents<DefendObjectHpBarWidthExecutor, DefendObjectSpineExecutor, DefenderAbilityChoiceItemView,
                       DefenderModeScreenView, DefenderScreenView, DefenderSkillCooldownItemView>();
    RegisterScreens<DefenderModeScreenPresenter>();
    RegisterGameModeScreen<DefenderScreenPresenter>();
    RegisterDefenderPopups();
    // Declared in the project's container, while services bound per scene, such as DefendObject,
    // fire them.
    project.DeclareSignal<DefendObjectDeathSignal, DefendObjectSpawnedSignal, DefenderAbilityChoicesSignal,
                          DefenderAbilityPickedSignal, DefenderBossWaveSignal, DefenderStageClearedSignal,
                          DefenderWaveChangedSignal>();
    // The project's shared list, taken by reference: the systems have to join that list, not a
    // copy.
    auto& systems = project.Resolve<SystemList>();
    RegisterDefendObject(systems);
    RegisterHeroLimits(systems);
    RegisterStageDirector(systems);
    RegisterStageSetup(systems);
    RegisterStatValues(systems);
}

void InstallDefenderScene(Container& scene) {
    // Bound per scene because it holds state of one scene: the fallen entity and the source that
    // cancels its revive task.
    scene.Bind<DefendObject>();
    scene.Bind<DefenderAbilityEffectService>();
    scene.Bind<DefenderAbilityRollService>();
    scene.Bind<DefenderLevelToastService>();
}

} // namespace Game
