// Streaming of zones and regions, and the signal that the hero has entered another zone.

#include "Engine/Scene/Camera.h"
#include "Engine/Scene/SceneReader.h"
#include "Game/Play/Map/ZoneLocks.h"
#include "Game/Rules/Services/Signals.h"
#include "Game/Rules/UserData/UserCommonManager.h"
#include "Game/World/CommonSystems/Components.h"
#include "Game/World/CommonSystems/WorldStart.h"
#include "Game/World/GameMode/GameMode.h"
#include "Game/World/WorldController/Groups.h"
#include "Game/World/WorldMap/Components.h"

namespace Game {

namespace {

float DistanceTo(const ZoneBlobComponent& zone, Vector3 place) {
    const float x = std::max({zone.Min.x - place.x, place.x - zone.Max.x, 0.f});
    const float z = std::max({zone.Min.z - place.z, place.z - zone.Max.z, 0.f});
    return std::hypot(x, z);
}

// Loads the zones near the hero and near the camera's target, and unloads distant ones; also while the game is paused.
class StreamingZoneProximitySystem final : public System {
public:
    static constexpr auto Order = In<PresentationGroup>;

    void OnUpdate() override {
        eyes.clear();
        float near = 20;
        if (const Camera* camera = Camera::Main()) {
            const Vector3 place = camera->Owner().Position();
            const Vector3 ahead = camera->Owner().Rotation() * Vector3::Forward();
            eyes.push_back(ahead.y < -0.1f ? place - ahead * (place.y / ahead.y) : place);
            near += camera->OrthographicSize * 1.5f;
        }
        ForEach<With<CharacterTag>>([&](const LocalTransform& hero) { eyes.push_back(hero.Position); });
        ForEach([&](Entity section, const ZoneBlobComponent& zone) {
            float away = std::numeric_limits<float>::max();
            for (Vector3 eye : eyes) away = std::min(away, DistanceTo(zone, eye));
            const bool isWanted = world.Has<RequestSection>(section);
            if (!isWanted && away <= near) Commands<BeginInitialization>().Add(section, RequestSection{});
            // Hysteresis: a zone is unloaded only 15 m beyond its loading distance.
            if (isWanted && away > near + 15) Commands<BeginInitialization>().Remove<RequestSection>(section);
        });
    }

private:
    std::vector<Vector3> eyes;
};

// Exchanges the region: unloads the others at once and reads the new one over several frames, while the screen wipe is
// closed and the game is paused.
class CheckToEnableSubSceneArea final : public System {
public:
    static constexpr auto Order = In<PresentationGroup>;

    CheckToEnableSubSceneArea(SignalBus& signals, const UserCommonManager& common, const RegionBlueprint& regions)
        : signals(signals), common(common), regions(regions) {}

    void OnCreate() override {
        subscription = signals.Subscribe<CleanupRegionSceneHolderSignal>([this] { Exchange(); });
    }
    void OnUpdate() override {
        if (!coming || coming->Step()) return;
        if (coming->Bring(world, false)) LoadRegion(world, here);
        coming.reset();
    }

private:
    void Exchange() {
        here = SceneId::Of(common.GetCurrentRegionHolderSceneName());
        for (const auto& [id, region] : regions) {
            if (const SceneId other = SceneId::Of(region.RegionSceneName); other != here)
                UnloadEntityScene(world, other);
        }
        coming.reset();
        if (!FindEntityScene(world, here)) coming.emplace(here);
    }

    SignalBus& signals;
    const UserCommonManager& common;
    const RegionBlueprint& regions;
    SceneId here;
    std::optional<EntitySceneReader> coming;
    Subscription subscription;
};

// Fires EnterAreaSignal whenever the hero enters another zone; also while a teleport pauses the game, because reports
// contain how he has entered the zone, and that is reset before the game resumes.
class CheckEnterZoneSystem final : public System {
public:
    static constexpr auto Order = In<PresentationGroup>;

    explicit CheckEnterZoneSystem(SignalBus& signals) : signals(signals) {}

    void OnUpdate() override {
        const Entity hero = world.SingleOrNone<With<CharacterTag>>();
        if (!hero) return;
        if (!GameModeManager::IsOpenWorld(world)) {
            last = {};
            return;
        }
        const Vector3 place = world.Get<LocalTransform>(hero).Position;
        std::pair<Name, Name> found; // region and zone: regions use the same zone ids
        ForEach([&](const ZoneBlobComponent& zone) {
            if (found.second.Empty() && DistanceTo(zone, place) == 0) found = {zone.RegionId, zone.ZoneId};
        });
        if (found.second.Empty() || std::exchange(last, found) == found) return;
        signals.Fire(EnterAreaSignal{found.second.ToString()});
    }

private:
    SignalBus& signals;
    std::pair<Name, Name> last;
};

} // namespace

void RegisterZoneStreaming(SystemList& systems) {
    systems.Add<CheckEnterZoneSystem, CheckToEnableSubSceneArea, StreamingZoneProximitySystem>();
}

} // namespace Game
