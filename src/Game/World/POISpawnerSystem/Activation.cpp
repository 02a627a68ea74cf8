// Activates spawners near the camera and deactivates the others.

#include "Engine/Physics/Physics.h"
#include "Foundation/EntityCore/DeferredDestroy.h"
#include "Foundation/EntityCore/ViewLink.h"
#include "Game/Data/Blueprints/Places.h"
#include "Game/Rules/QuestModule/Manager/QuestJournal.h"
#include "Game/Rules/QuestModule/Signals.h"
#include "Game/Rules/Services/Signals.h"
#include "Game/Rules/UserData/Progress.h"
#include "Game/Rules/UserData/UserCommonManager.h"
#include "Game/World/POISpawnerSystem/POISpawnerSystem.h"
#include "Game/World/View/CameraController.h"

namespace Game {

namespace {

// Disabled triggers are examined once, and enabled when their zone is open. From then on the
// camera's trigger events enable and disable the spawner behind each of them, and completing a
// quest task removes the FTUE spawners tied to it. The second system measures from the hero
// instead of the camera, and reports the nearest place to the user data and to the quests.
// Spawners are enabled, disabled and destroyed through the EndSimulation command buffer, so the
// world still shows their old state for the rest of the update.
class ActiveEntityByColliderSystem final : public System {
public:
    static constexpr auto Order = In<InPauseAndInGameFixedUpdateWayfarStateGroup>;

    ActiveEntityByColliderSystem(SignalBus& signals, const POISpawnerBlueprint& spawners, UserCommonManager& common)
        : signals(signals), spawners(spawners), common(common) {}

    void OnCreate() override {
        // An unlocked zone enables its triggers.
        subscriptions += signals.Subscribe<UnlockZoneSignal>([this] { Examine(true); });
        subscriptions += signals.Subscribe<TaskChangeStatusSignal>([this](const TaskChangeStatusSignal& signal) {
            if (signal.TaskLog && signal.TaskLog->TaskStatus == QuestStatus::Completed)
                EndFirstHoursOf(signal.QuestLog->QuestId, *signal.TaskLog);
        });
    }

    // Examine comes first, so that new triggers get their check before the events are read.
    void OnUpdate() override {
        // Comes first, so that new triggers get their check before the events are read.
        Examine(false);
        auto* camera = SingleView<CameraController>(world);
        const bool isCarried = camera && camera->IsDeepLink; // by a deep link, which moves it back afterwards
        ForEach<With<OnStatefulTriggerTag>, Without<DeferredDestroyEntityTag>>(
            [&](Entity trigger, const SpawnerOwnerTag& owner, const Buffer<StatefulTriggerEvent>& events) {
                if (!world.Exists(owner.Spawner)) return;
                // Read once for each trigger. The commands below are deferred, so the value holds
                // for the whole list of events.
                const bool sleeps = !world.IsEnabled(owner.Spawner);
                for (const StatefulTriggerEvent& event : events) {
                    if (!world.Has<CameraTag>(event.GetOtherEntity(trigger))) continue;
                    // Any state but Exit wakes the spawner, so a camera that was already inside
                    // when the trigger was enabled counts too. The return drops the remaining
                    // events, as Wake may have asked for the destruction of the trigger.
                    if (sleeps && event.State != StatefulEventState::Exit) return Wake(trigger, owner);
                    if (!sleeps && event.State == StatefulEventState::Exit && !isCarried &&
                        !world.Has<OneTimeTriggerTag>(trigger))
                        Commands<EndSimulation>().SetEnabled(owner.Spawner, false);
                }
            });
    }

private:
    // Enables the triggers of unlocked zones.
    void Examine(bool again) {
        // The list is a member only to reuse its memory; each call starts from empty.
        ready.clear();
        ForEach<IncludeDisabled, With<DisabledTag>>([&](Entity trigger, const SpawnerOwnerTag& owner) {
            // The tag marks a trigger as examined. One in a locked zone is therefore not checked
            // every frame, but waits for UnlockZoneSignal, which passes `again`.
            if (!again && world.IsOn<SpawnPointInitedTag>(trigger)) return;
            world.AddSwitched(trigger, SpawnPointInitedTag{}, true);
            const auto* spawner = world.Find<EntitySpawnerComponent>(owner.Spawner);
            // Without an EntitySpawnerComponent there is no zone to check, and a completed FTUE
            // spawner must not come back. Both leave the trigger disabled.
            if (!spawner || IsDone(owner.SpawnerId)) return;
            const std::string zone = spawner->ZoneId.ToString();
            if (zone.empty() || common.IsZoneUnlock(zone, common.CurrentRegionId())) ready.push_back(trigger);
        });
        // Enabled after the loop, because the query above selects by DisabledTag and enabling
        // changes what it matches.
        for (Entity trigger : ready) world.SetEnabled(trigger, true);
    }

    // Three outcomes: a completed FTUE spawner is destroyed with its trigger, one with IgnoreTag
    // is left asleep, and any other is enabled.
    void Wake(Entity trigger, const SpawnerOwnerTag& owner) {
        CommandBuffer& commands = Commands<EndSimulation>();
        if (IsDone(owner.SpawnerId)) {
            RequestDeferredDestroy(commands, trigger);
            RequestDeferredDestroy(commands, owner.Spawner);
        } else if (!world.Has<IgnoreTag>(owner.Spawner)) {
            commands.SetEnabled(owner.Spawner, true);
            // With its trigger gone, nothing reports the camera's exit, so the spawner stays
            // enabled.
            if (world.Has<OneTimeTriggerTag>(trigger)) RequestDeferredDestroy(commands, trigger);
        }
    }

    // FTUE spawners (first-time user experience) exist until their quest task is completed.
    bool IsDone(Name spawnerId) const {
        // A spawner without a row, or with a row that isn't FTUE, is never done.
        auto* row = spawners.TryGetValue(spawnerId.ToString());
        return row && row->FTUE && common.IsFTUEPointDone(row->Id);
    }
    // Quest and task must both match: a row with QuestId {"A", 2} ends with task 2 of quest "A",
    // not with task 1. IsDone makes a repeated signal harmless for rows that are completed
    // already.
    void EndFirstHoursOf(const std::string& quest, const TaskLog& task) {
        for (const auto& [id, row] : spawners) {
            if (!row.FTUE || row.QuestId.first != quest || row.QuestId.second != task.TaskId || IsDone(id)) continue;
            common.CompleteFTUE(id);
            // This query doesn't include disabled triggers. Those are held back by IsDone in
            // Examine.
            ForEach([&](Entity trigger, const SpawnerOwnerTag& owner) {
                if (owner.SpawnerId != Name(id)) return;
                RequestDeferredDestroy(Commands<EndSimulation>(), trigger);
                RequestDeferredDestroy(Commands<EndSimulation>(), owner.Spawner);
            });
        }
    }

    SignalBus& signals;
    const POISpawnerBlueprint& spawners;
    UserCommonManager& common;
    Subscriptions subscriptions;
    std::vector<Entity> ready;
};

// Finds the spawner nearest to the hero, within 8 m. Quests may ask for one (`LocateArea`).
class LocateAreaSystem final : public System {
public:
    static constexpr auto Order = In<WayfarFixedUpdateGroup>;

    LocateAreaSystem(SignalBus& signals, UserCommonManager& common) : signals(signals), common(common) {}

    void OnCreate() override {
        subscription = signals.Subscribe<TaskChangeStatusSignal>([this](const TaskChangeStatusSignal& signal) {
            if (signal.TaskLog && signal.TaskLog->TaskStatus == QuestStatus::InProgress)
                isAsked |=
                    std::ranges::count(signal.TaskLog->Progress, LocateArea, &RequirementProgress::RequirementType) > 0;
        });
    }

    void OnUpdate() override {
        const Entity hero = world.SingleOrNone<With<CharacterTag>>();
        // A pending request in `isAsked` survives until there is a hero and a place is found.
        if (!hero) return;
        const Vector3 here = world.Get<LocalTransform>(hero).Position;
        constexpr float sight = 8;
        // Starts as the limit and then holds the best so far, both squared to avoid roots: 8 m
        // gives 64. With places at 7, 5 and 6 m, 49 and then 25 are accepted and 36 is rejected. A
        // place at exactly 8 m is too far.
        float nearest = sight * sight;
        Name found;
        ForEach<With<OnStatefulTriggerTag>>([&](const SpawnerOwnerTag& owner, const LocalTransform& place) {
            const float distance = LengthSquared(place.Position - here);
            // The distance is tested first, so the entities of a spawner are looked up only for a
            // closer candidate.
            if (distance >= nearest || !HasSomething(owner.Spawner)) return;
            nearest = distance;
            found = owner.SpawnerId;
        });
        // For a new task the place counts again, although the hero was there before.
        if (found.Empty() || (found == std::exchange(last, found) && !isAsked)) return;
        const std::string id = found.ToString();
        // The saved place is compared as well, since `last` is empty after a start and would
        // report the same place again. The request is used up here, whether or not the place is
        // new.
        if (!std::exchange(isAsked, false) && id == common.GetCurrentNearPOI()) return;
        // The user data is updated before the signal is fired, so that its receivers find the new
        // place there.
        common.UpdateCurrentNearPOI(id);
        common.UnlockPoint(id);
        signals.Fire(TrackingQuestSignal{LocateArea, {id}, 1});
    }

private:
    static constexpr auto LocateArea = StaticValue::RequirementQuestStaticValue::LocateArea;

    // A camp in cooldown has nothing to find, but depleted ore stays visible.
    bool HasSomething(Entity spawner) const {
        // A spawner without the component has no cooldown to respect and always counts.
        if (!world.Has<ActivedPOIComponent>(spawner) || world.IsOn<ActivedPOIComponent>(spawner)) return true;
        const auto* spawned = world.Find<PoiEntityRef>(spawner);
        return spawned &&
               std::ranges::any_of(*spawned, [&](const PoiEntityRef& one) { return world.Exists(one.Entity); });
    }

    SignalBus& signals;
    UserCommonManager& common;
    Subscription subscription;
    // Keeps the last place found, also while nothing is near. Walking away and back to the same
    // place therefore reports nothing, unless a task asks.
    Name last;
    bool isAsked = false; // a task that asks for a place has begun
};

} // namespace

void RegisterSpawnerActivation(SystemList& systems) { systems.Add<ActiveEntityByColliderSystem, LocateAreaSystem>(); }

} // namespace Game
