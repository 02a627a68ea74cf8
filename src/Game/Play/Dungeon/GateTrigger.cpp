// Dungeon gate: the hero enters after standing in its ring for `TriggerTime`, unless enemies are near. Its cooldown is
// saved.

#include "Engine/Animation/SkeletonView.h"
#include "Engine/Base/Clock.h"
#include "Foundation/EntityCore/EntityViews.h"
#include "Game/Data/Constants/LocalizeKeys.h"
#include "Game/Play/Dungeon/Run.h"
#include "Game/Rules/Toasts/ToastMessageService.h"
#include "Game/Rules/UserData/UserCommonManager.h"
#include "Game/World/CommonSystems/Components.h"
#include "Game/World/CommonSystems/HeroTrigger.h"
#include "Game/World/GameMode/Components.h"
#include "Game/World/GameMode/GameMode.h"
#include "Game/World/InteractivePoint/CircleProgressBar3D.h"
#include "Game/World/POISpawnerSystem/Components.h"
#include "Kit/SoundManager/AudioManager.h"
#include "Kit/UIModule/Effects/FormatNumberHelper.h"

namespace Game {

namespace {

// While the hero stands in a gate's ring, the trigger system adds up time in
// `DungeonGateProgress`, and a full timer creates an `EnterDungeonRequest` and saves the start of
// the cooldown. For a gate without `DungeonSyncTag`, the sync system copies a saved start that is
// still running into `CoolDownComponent` and switches `ActivedPOIComponent` off. That switch
// decides whether the ring may fill, while the cooldown component feeds the displayed time. The
// view keeps no rules of its own: it gets the share of the ring on each trigger update and the
// cooldown whenever its component changes.
class DungeonGateZone final : public Component, public IEntityViewMono {
public:
    Ref<SkeletonView> dungeonGateAnimation;
    Ref<CircleProgressBar3D> loader, imgCoolDown;
    REFLECT(DungeonGateZone, dungeonGateAnimation, loader, imgCoolDown)

    void BindEntity(World& world, Entity gate) override {
        // No cooldown start equals -1, so the first check after binding redraws the gate, whatever
        // the view showed before.
        shownRest = -1;
        SetLoaderValue(0);
        LinkView(world, gate, *this);
    }
    void SetLoaderValue(float share) {
        loader->SetActive(share > 0);
        loader->SetValuePercent(share);
        Hum(share > 0);
    }
    // Ends a loop that is still playing when the view is disabled in the middle of a fill.
    void OnDisable() override { Hum(false); }
    void CheckToShowCoolDown(const CoolDownComponent& rest);

private:
    // A loop while the ring fills.
    void Hum(bool isFilling) {
        auto* audio = AudioManager::Instance();
        // The share arrives on every trigger update, so only a change of state may reach the audio
        // manager; otherwise the loop would be started again each time. The new state is stored
        // even when there is no audio manager.
        if (std::exchange(isHumming, isFilling) == isFilling || !audio) return;
        isFilling ? audio->PlaySound("gate_fill", true) : audio->StopSound("gate_fill");
    }

    bool isHumming = false;
    int64_t shownRest = -1; // start of the displayed cooldown; 0: ready, -1: nothing yet
};

void DungeonGateZone::CheckToShowCoolDown(const CoolDownComponent& rest) {
    // The start time identifies a cooldown. With a start of 500 the first call draws it and later
    // calls return at once; when `CanCd` turns false the value becomes 0, which differs from 500,
    // and the gate is shown as ready.
    const int64_t since = rest.CanCd ? rest.StarTime : 0;
    if (std::exchange(shownRest, since) == since) return;
    if (since == 0) {
        imgCoolDown->EndCooldown();
        dungeonGateAnimation->Animation().Set(0, "gate_on", true);
        return;
    }
    // The cap keeps the starting share from falling below 0 if more time is left than the cooldown
    // lasts. With a cooldown of 60 s and 45 s left, the circle starts at 1 - 45/60 = 0.25 and runs
    // for 45 s.
    const float left = std::min(rest.SecondsLeft(Clock::UtcNow().Ticks), rest.CoolDownTime);
    imgCoolDown->StartProgress(1 - left / rest.CoolDownTime, left);
    dungeonGateAnimation->Animation().ClearAll();
}

class GateTriggerSystem final : public System {
public:
    static constexpr auto Order = In<WayfarFixedUpdateGroup>;

    GateTriggerSystem(ToastMessageService& toasts, UserCommonManager& common) : toasts(toasts), common(common) {}

    void OnUpdate() override {
        ForEach<With<OnStatefulTriggerTag>>([&](Entity gate, const Buffer<StatefulTriggerEvent>& events,
                                                const DungeonGateConfig& config, DungeonGateProgress& progress,
                                                ReadyCheckEnterDungeon& visit, const ViewLink<DungeonGateZone>& view) {
            // The order inside the loop matters. Enter and Stay work on the visit first, then the
            // mode may block it, and Exit comes last. If the mode check came after the reset, a
            // hero leaving the ring outside the open world would stay blocked on his next visit.
            for (const StatefulTriggerEvent& event : events) {
                const Entity hero = event.GetOtherEntity(gate);
                if (!world.Has<CharacterTag>(hero)) continue;
                if (event.State == StatefulEventState::Enter) HandleEnter(gate, hero, visit);
                if (event.State == StatefulEventState::Stay) HandleStay(gate, hero, config, progress, visit);
                // A hero who is brought back into the ring at the end of a run enters only after stepping out.
                if (!GameModeManager::IsOpenWorld(world)) visit.IsEnterDungeon = true;
                if (event.State == StatefulEventState::Exit) {
                    AccessZone(hero, progress, false);
                    visit = {}; // reset for the next visit
                    progress.IntervalTimer = 0;
                }
            }
            // The lower bound avoids a division by zero for a gate without trigger time. 1.5 s of
            // 2 s gives a share of 0.75.
            if (view.Value) view.Value->SetLoaderValue(progress.IntervalTimer / std::max(config.TriggerTime, 0.01f));
        });
        // A gate that was unloaded with its region cannot reset the tag itself.
        ForEach<With<CharacterTag, InitAccessingZoneTag>>([&](Switch<InitAccessingZoneTag> accessing) {
            // The tag sits on the hero, but each gate remembers whether it has set it. It is taken
            // off here only if none of the gates found still claims it.
            bool isHeld = false;
            ForEach([&](const DungeonGateProgress& progress) { isHeld |= progress.HasAddedTriggerTag; });
            if (!isHeld) accessing.Off();
        });
    }

private:
    // Called on entering, and again from `HandleStay` while the visit is unchecked. During a
    // cooldown it returns before `IsChecked` is set, so the check is made up for once the gate is
    // active. The time left is rounded up: 0.2 s is passed on as 1.
    void HandleEnter(Entity gate, Entity hero, ReadyCheckEnterDungeon& visit) {
        if (!world.IsOn<ActivedPOIComponent>(gate)) {
            const auto* rest = world.Find<CoolDownComponent>(gate);
            const float left = rest ? rest->SecondsLeft(Clock::UtcNow().Ticks) : 0;
            return toasts.ShowText(Texts::ToastMesInCooldown,
                                   FormatNumberHelper::ConvertSecondToTime(std::ceil(left), true));
        }
        const bool isWatched = AreEnemiesAround(hero);
        if (isWatched) toasts.ShowText(Texts::ToastMesEnemiesAround);
        // With enemies near, the message has just been shown, so `HandleStay` must not repeat it
        // during this visit.
        visit.IsShowToast = visit.IsInterrupted = isWatched;
        visit.IsChecked = true;
    }

    void HandleStay(Entity gate, Entity hero, const DungeonGateConfig& config, DungeonGateProgress& progress,
                    ReadyCheckEnterDungeon& visit) {
        // Holds from the entry until the Exit event resets the visit, so a hero who remains in the
        // ring creates no second request.
        if (visit.IsEnterDungeon) return;
        if (!visit.IsChecked) { // he has waited here for the end of the cooldown
            if (world.IsOn<ActivedPOIComponent>(gate)) HandleEnter(gate, hero, visit);
            return;
        }
        const bool isWatched = AreEnemiesAround(hero);
        // The exchange also yields the previous state, so the first update after the enemies have
        // gone still resets the timer and the next one starts counting. The message needs lost
        // progress and appears at most once per visit; further interruptions reset the ring
        // silently.
        if (std::exchange(visit.IsInterrupted, isWatched) || isWatched) {
            if (progress.IntervalTimer > 0 && !std::exchange(visit.IsShowToast, true))
                toasts.ShowText(Texts::ToastMesEnemiesAround);
            progress.IntervalTimer = 0;
            return;
        }
        // The visit stays checked here, so filling starts again from 0 without a new message as
        // soon as both conditions are over.
        if (!world.IsOn<ActivedPOIComponent>(gate) || world.IsOn<InitInteractingTag>(hero)) {
            progress.IntervalTimer = 0;
            return;
        }
        progress.IntervalTimer += Time().Delta;
        // With a trigger time of 2 s the tag goes on at 1.5 s, before the entry itself. The Exit
        // event takes it off.
        if (progress.IntervalTimer >= 0.75f * config.TriggerTime) AccessZone(hero, progress, true);
        if (progress.IntervalTimer < config.TriggerTime) return;
        // Cleared before the caller passes the share to the view, so the ring empties and the loop
        // stops in the same update.
        progress.IntervalTimer = 0;
        visit.IsEnterDungeon = true;
        Enter(gate, config);
    }

    void Enter(Entity gate, const DungeonGateConfig& config) {
        EnterDungeonRequest request{.DungeonId = config.Id,
                                    .LayoutId = config.LayoutId,
                                    .GateEntity = gate,
                                    .SceneId = config.DungeonSceneId,
                                    .RewardPoolId = config.RewardPoolId,
                                    .DungeonBlueprintMapping = config.DungeonBlueprintMapping,
                                    .CanRandom = config.CanRandom,
                                    .FromEGameMode = EGameMode::Dungeon};
        // A gate without an owner, or whose owner is no spawner, leaves `FromSpawnerId` at its
        // default.
        const auto* owner = world.Find<PoiOwnerComponent>(gate);
        const auto* spawner = owner ? world.Find<EntitySpawnerComponent>(owner->Owner) : nullptr;
        if (spawner) request.FromSpawnerId = spawner->CommonSpawnerData.Id;
        Commands<EndSimulation>().Create(request);
        // The key must be the same id that `SyncDungeonTimeSystem` looks up, or a new gate would
        // not find its cooldown.
        common.UpdateSpawnerTime(config.Id.ToString(),
                                 Clock::UtcNow().Ticks); // now, in case the program ends during the run
    }

    void AccessZone(Entity hero, DungeonGateProgress& progress, bool isOn) {
        // Acts only on a change of this gate's own flag. Leaving a ring that never set the tag
        // therefore cannot remove one that another gate has set.
        if (std::exchange(progress.HasAddedTriggerTag, isOn) != isOn) world.Switch<InitAccessingZoneTag>(hero, isOn);
    }
    bool AreEnemiesAround(Entity hero) const {
        return world.IsOn<EnemyNearCharacterTag>(hero) || world.IsOn<EnemyTargetingCharacterTag>(hero);
    }

    ToastMessageService& toasts;
    UserCommonManager& common;
};

// Restores the saved cooldown of a newly created gate.
class SyncDungeonTimeSystem final : public System {
public:
    static constexpr auto Order = In<SimulationGroup>;

    explicit SyncDungeonTimeSystem(const UserCommonManager& common) : common(common) {}

    void OnUpdate() override {
        ForEach<Without<DungeonSyncTag>, Present<ActivedPOIComponent>>(
            [&](Entity gate, const DungeonGateConfig& config, CoolDownComponent& rest, Switch<ActivedPOIComponent> on) {
                // Tagged before the early return, so a gate with no saved time, or with one that
                // has run out, is not looked up again.
                world.Add(gate, DungeonSyncTag{});
                const auto start = common.TryGetSpawnerTime(config.Id.ToString());
                // Both sides are in ticks. With a start at second 100 and a cooldown of 60 s, the
                // gate is still closed at second 130 and counts as ready from second 160 on.
                if (!start || *start + TimeSpan::Seconds(rest.CoolDownTime).Ticks <= Clock::UtcNow().Ticks) return;
                rest.CanCd = true;
                rest.StarTime = *start;
                on.Off();
            });
    }

private:
    const UserCommonManager& common;
};

// Passes cooldown changes on to the view, whether they come from a restored start or from the end
// of a run. Gates without a view are skipped.
struct AnimationDungeonGate final : System {
    static constexpr auto Order = In<WayfarPresentGroup>;

    void OnUpdate() override {
        ForEach<With<DungeonGateConfig>, Changed<CoolDownComponent>>(
            [](const CoolDownComponent& rest, const ViewLink<DungeonGateZone>& view) {
                if (view.Value) view.Value->CheckToShowCoolDown(rest);
            });
    }
};

} // namespace

void RegisterGateTrigger(SystemList& systems) {
    RegisterComponents<DungeonGateZone>();
    systems.Add<AnimationDungeonGate, GateTriggerSystem, SyncDungeonTimeSystem>();
}

} // namespace Game
