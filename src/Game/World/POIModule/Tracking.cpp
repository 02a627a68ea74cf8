// Direction arrow at the hero's feet, and pressure plates.

#include "Engine/Navigation/Navigation.h"
#include "Foundation/REDIzar/Groups.h"
#include "Game/World/GameMode/GameMode.h"
#include "Game/World/POIModule/POIModule.h"
#include "Game/World/POIModule/PoiViews.h"

namespace Game {

namespace {

struct IndicatorUpdateSystem final : System {
    static constexpr auto Order = In<AbilityCleanupSystemGroup>;

    void OnCreate() override {
        Require<TrackingIndicatorTargetTag>();
        Require<CharacterTag, ViewLink<IndicatorObjectView>>();
    }

    void OnUpdate() override {
        const Entity hero = world.SingleOrNone<With<CharacterTag>>();
        IndicatorObjectView* arrow = FindView<IndicatorObjectView>(world, hero);
        if (!arrow) return;
        Entity target;
        // The last target counts, but an active POI with a countdown goes before any other target.
        bool isUrgent = false;
        ForEach([&](Entity who, const TrackingIndicatorTargetTag& way) {
            if (isUrgent && way.CancelTime < 0) return;
            target = who;
            isUrgent = way.CancelTime >= 0;
        });
        if (!target || !GameModeManager::IsOpenWorld(world)) return arrow->SetActiveIndicator(false);
        auto& way = world.Edit<TrackingIndicatorTargetTag>(target);
        std::string seconds = way.CancelTime < 0 ? "" : std::to_string(std::lrint(way.CancelTime));
        const Vector3 here = ComputeWorldMatrix(world, hero).T, there = ComputeWorldMatrix(world, target).T;
        arrow->OnTracking(here + WayTo(target, here, there), here, std::move(seconds), way.DistanceDisable);
        if (way.CancelTime >= 0) way.CancelTime -= Time().Delta;
    }

    void OnStopRunning() override {
        ForEach<With<CharacterTag>>([](const ViewLink<IndicatorObjectView>& arrow) {
            if (arrow.Value) arrow.Value->SetActiveIndicator(false);
        });
    }

private:
    // As long as the way to the target, in the direction of the next corner of the walkable path. The arrow turns to a new
    // corner gradually.
    Vector3 WayTo(Entity target, Vector3 here, Vector3 there) {
        constexpr float near = 1, speed = 6; // metres; share of the remaining angle per second
        const bool isNew = std::exchange(lastTarget, target) != target;
        if (isNew || Time().Frame % 15 == 0) corner = Navigation(world).NextCorner(here, there);
        const Vector3 way = corner - here;
        // The direction to a near corner changes with each step, and turns around behind it.
        if (isNew || Length(way) > near) wanted = std::atan2(way.x, way.z);
        const float turn = std::remainder(wanted - heading, 2 * Pi);
        heading += isNew ? turn : turn * std::min(1.f, speed * Time().Delta);
        return Vector3{std::sin(heading), 0, std::cos(heading)} * Distance(there, here);
    }

    Entity lastTarget;
    Vector3 corner;
    float wanted = 0, heading = 0; // radians, clockwise from the far side
};

struct CheckActiveCirclePoiSystem final : System {
    static constexpr auto Order = In<WayfarFixedUpdateGroup>;

    void OnUpdate() override {
        ForEach<With<OnStatefulTriggerTag, TriggerCircleTag>>([&](Entity who, PlateComponent& plate,
                                                                  const Buffer<StatefulTriggerEvent>& events,
                                                                  const ViewLink<PlateVisualController>& stone) {
            if (plate.IsTrigger) return;
            for (const StatefulTriggerEvent& event : events) {
                if (!world.Has<CharacterTag>(event.GetOtherEntity(who))) continue;
                if (event.State == StatefulEventState::Exit) plate.TriggerTimer = 0;
                if (event.State == StatefulEventState::Stay) plate.TriggerTimer += Time().Delta;
                if (plate.TriggerTimer >= plate.TimeToTrigger) {
                    plate.TriggerTimer = plate.TimeToTrigger;
                    plate.IsTrigger = true;
                }
                if (stone.Value) stone.Value->OnPlateTrigger(plate.TriggerTimer / plate.TimeToTrigger);
            }
        });
    }
};

} // namespace

void RegisterPoiTracking(SystemList& systems) { systems.Add<IndicatorUpdateSystem, CheckActiveCirclePoiSystem>(); }

} // namespace Game
