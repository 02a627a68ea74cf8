// End of a boss fight: restores everything that the introduction changed, even if it was interrupted. A fight ends when
// all bosses are defeated, the hero respawns elsewhere, or the dungeon is left.

#include "Game/Play/Bosses/Bosses.h"
#include "Game/Play/Bosses/Systems.h"
#include "Game/Rules/UserData/UserDataManager.h"
#include "Game/Screens/CombatScreens/CombatBossScreen.h"
#include "Game/World/CommonSystems/WorldStart.h"
#include "Game/World/GameMode/GameMode.h"
#include "Game/World/View/CameraController.h"
#include "Kit/UIModule/ScreenManager.h"

namespace Game {

namespace {

// Signals and the checks in OnUpdate all lead to CleanupBossPhase, which may be called at any
// time: the first call resets BossStateTag, and later ones return false until another fight
// begins.
class CleanupBossPhaseSystem final : public System {
public:
    static constexpr auto Order = In<WayfarSimulationGroup>;

    CleanupBossPhaseSystem(WayfarWorldController& worlds, ScreenManager& screens, const UserDataManager& user,
                           SignalBus& signals)
        : worlds(worlds), screens(screens), user(user), signals(signals) {}

    void OnCreate() override {
        subscriptions += signals.Subscribe<PlayerRespawnSingal>([this](const PlayerRespawnSingal& signal) {
            const bool isInDungeon = !GameModeManager::IsOpenWorld(world);
            // A revive continues the fight. Inside a dungeon a respawn does not end it either;
            // there the signal below does.
            if (!signal.isRevive && !isInDungeon) CleanupBossPhase();
        });
        subscriptions += signals.Subscribe<SetDisableActivePOIDungeonSignal>([this] { CleanupBossPhase(); });
    }
    void OnDestroy() override { subscriptions.Clear(); }

    void OnUpdate() override {
        // Comes before the count of bosses on purpose of order: if the hero and the last boss are
        // dead in the same update, this call ends the fight, the next one returns false, and no
        // BossDefeatedSignal is fired.
        if (world.Any<With<MainStoryPlayerTag, DeathTag>>()) CleanupBossPhase();
        const size_t dead = world.CountOf<With<BossTag, DeathTag>>();
        // One dead boss of two gives 1 and 2, so the fight goes on; the test for zero keeps an
        // arena without bosses from matching. The cleanup stands last because it has effects, and
        // its result limits the signal to one per fight.
        if (dead > 0 && dead == world.CountOf<With<BossTag>>() && CleanupBossPhase())
            signals.Fire(BossDefeatedSignal{});
    }

private:
    // False when there was no fight.
    bool CleanupBossPhase() {
        const Entity phase = world.SingleOrNone<Present<BossStateTag>>();
        if (!phase || !world.Get<BossStateTag>(phase).IsInBossState) return false;
        // Resets the whole tag but keeps the old IsSettingUp, which is needed further down.
        const bool wasSettingUp = std::exchange(world.Edit<BossStateTag>(phase), BossStateTag{}).IsSettingUp;
        if (auto* camera = SingleView<CameraController>(world))
            camera->TransitToState(StaticValue::CameraController::StatePlayer);
        ForEach<With<BossTag, PointerTargetTag>>([&](Entity boss) {
            world.Remove<PointerTargetTag>(boss);
            world.Remove<PointerTargetTypeComponent>(boss);
        });
        ForEach<With<CharacterTag>, Present<PlayerInIdleModeTag, DisableIdleModeTag>>(
            [&](Switch<DisableIdleModeTag> disabled) { disabled.Set(!user.IsEnableAfkMode()); });
        ForEach<With<BossAreaComponent>>([](const ViewLink<LockerWall>& wall) {
            // The link can be empty, for a wall without a view.
            if (wall.Value) wall.Value->UnlockWall();
        });
        // Only for a fight that ended during its introduction; after that these two steps are
        // skipped.
        if (wasSettingUp) {
            SetBossPhaseUntargetable(world, true);
            worlds.ResumeUnlessCovered();
        }
        RestorePlayerControl(world);
        screens.GetScreenInfo<CombatBossScreenPresenter>()->CloseView(); // also when a popup covers it
        return true;
    }

    WayfarWorldController& worlds;
    ScreenManager& screens;
    const UserDataManager& user;
    SignalBus& signals;
    Subscriptions subscriptions;
};

} // namespace

// The system is local to this file, so InstallBosses adds it through this function.
void RegisterBossCleanup(SystemList& systems) { systems.Add<CleanupBossPhaseSystem>(); }

} // namespace Game
