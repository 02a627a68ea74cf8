/*
 * Starts the world in steps spread over frames: read the scene, request the region's first
 * section, create player and hero, then wait for ground and views. `reading`, `player` and
 * `finished` record which step is next, and each update returns early until its step is done.
 * After the final signal, updates do nothing and the system only answers respawn requests.
 */
#include "Game/World/CommonSystems/WorldStart.h"

#include "Engine/Async/Loop.h"
#include "Engine/Base/Log.h"
#include "Engine/Scene/SceneReader.h"
#include "Foundation/EntityCore/EntityFactory.h"
#include "Foundation/EntityCore/EntityViews.h"
#include "Game/Rules/QuestModule/Signals.h"
#include "Game/Rules/Services/Signals.h"
#include "Game/Rules/UserData/UserCommonManager.h"
#include "Game/Rules/UserData/UserDataManager.h"
#include "Game/World/CommonSystems/Components.h"
#include "Game/World/CommonSystems/HeroFactory.h"
#include "Game/World/WorldController/Groups.h"

namespace Game {

namespace {

// Loads the region's scene and creates the hero, and replaces the hero on request. Preparing the region takes several
// frames; the loading screen stays animated meanwhile.
class InitializeWorldEntitiesSystem final : public System {
public:
    static constexpr auto Order = In<WayfarLoadingGroup>;

    InitializeWorldEntitiesSystem(SignalBus& signals, HeroFactory& heroes, UserCommonManager& common,
                                  UserDataManager& user)
        : signals(signals), heroes(heroes), common(common), user(user) {}

    void OnCreate() override {
        // Once the flag is stored, no later world needs to listen for the quest.
        if (common.IsOwnerItemOnstart()) return;
        subscriptions += signals.Subscribe<TrackingQuestSignal>([this](const TrackingQuestSignal& signal) {
            if (signal.RequirementType == StaticValue::RequirementQuestStaticValue::OwnerItem)
                common.OwnerItemOnStart();
        });
    }

    void OnStartRunning() override {
        // If the system stops and runs again after the start, the scene is not read a second time.
        if (!finished) reading.emplace(SceneId::Of(common.GetCurrentRegionHolderSceneName()));
    }

    void OnUpdate() override {
        if (finished) return;
        if (reading) {
            // One step per frame, as long as the reader reports more work.
            if (reading->Step()) return;
            if (reading->Bring(world, false))
                region = LoadRegion(world, SceneId::Of(common.GetCurrentRegionHolderSceneName()));
            reading.reset();
        }
        if (!player) {
            player = world.Create(EntityName{"PlayerEntity"}, LocalTransform{}, WorldTransform{}, MoveInputComponent{},
                                  PlayerTag{});
            // The player must exist first, because CreateHero makes the hero its child.
            Place(CreateHero(user.GetSelectedCharacterId()), common.GetLastTeleportPosition());
            common.SaveDefaultPosition(true);
            return;
        }
        // Without a region there are no sections to wait for, and the start goes on.
        if (region && !HasGround()) return;
        // A view marked as missing counts as done; otherwise one absent asset would hold up the
        // start forever.
        if (world.Any<With<AddressablePathComponent>, Without<GameObjectHybridLink, MissingViewTag>>()) return;
        finished = true;
        // Subscribed only now, so a respawn request cannot create a second hero during loading.
        subscriptions += signals.Subscribe<PlayerRespawnSingal>(
            [this](const PlayerRespawnSingal& signal) { Place(CreateHero(signal.heroId), signal.position); });
        signals.Fire<FinishInitializeWorldSignal>();
    }

private:
    // Any two loaded sections are enough: a region with five needs two, one with a single section
    // needs that one.
    bool HasGround() const {
        const auto& sections = world.Get<SectionElement>(region);
        return std::ranges::count_if(sections, [&](const SectionElement& one) {
                   return world.Has<SectionLoaded>(one.Section);
               }) >= std::min<int>(2, static_cast<int>(sections.size()));
    }
    Entity CreateHero(const std::string& heroId) {
        // Selection comes before creation because HeroFactory stores the entity in the selected
        // character.
        user.SelectCharacter(heroId);
        const Character* character = user.GetSelectedCharacter();
        if (!character) throw Error("Nobody owns the hero {0}", heroId);
        Entity hero = heroes.CreateEntity(world, {*character->StaticData, character->CurrentLevel});
        world.Add(hero, Parent{player});
        // Fired before the caller places the hero, so listeners must not rely on his position yet.
        signals.Fire<InitPlayerSignal>();
        return hero;
    }
    void Place(Entity hero, Vector3 position) { world.Edit<LocalTransform>(hero) = {position}; }

    SignalBus& signals;
    HeroFactory& heroes;
    UserCommonManager& common;
    UserDataManager& user;
    Subscriptions subscriptions;
    std::optional<EntitySceneReader> reading;
    Entity region, player;
    bool finished = false;
};

} // namespace

Entity LoadRegion(World& world, SceneId scene) {
    const Entity region = LoadEntityScene(world, scene, false);
    // Requests section 0 alone. The section's entity is copied out of the buffer before the world
    // is changed.
    if (region) world.Add(Entity(world.Get<SectionElement>(region)[0].Section), RequestSection{});
    return region;
}

void RegisterWorldStart(SystemList& systems) { systems.Add<InitializeWorldEntitiesSystem>(); }

} // namespace Game
