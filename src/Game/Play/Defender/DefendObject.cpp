/*
 * Builds the object that enemies attack, from the run context and the hero's stats, and deals with
 * its death. Spawn creates the entity, gives it stats and a ring of linked proxies, and then
 * announces it. A system looks for a dead object at each update and hands it to OnDefeated, which
 * pauses the world and starts a task: slow motion first, then the revive popup. The answer either
 * replaces the fallen entity through Spawn or asks to leave the dungeon. `fallen` ties these steps
 * together. A second system only changes how the object is drawn.
 */
#include "Game/Play/Defender/DefendObject.h"

#include "Engine/Animation/SkeletonView.h"
#include "Engine/Async/Loop.h"
#include "Engine/Base/Log.h"
#include "Engine/Physics/Physics.h"
#include "Foundation/EntityCore/EntityViews.h"
#include "Foundation/EntityCore/ViewAssets.h"
#include "Foundation/REDIzar/CasterSystems/Components.h"
#include "Foundation/REDIzar/VisualEffectSystems/Bodies.h"
#include "Game/Play/Defender/Components.h"
#include "Game/Play/Defender/DefenderPopups.h"
#include "Game/Play/Defender/DefenderStatName.h"
#include "Game/Play/Defender/Signals.h"
#include "Game/World/CommonSystems/AgentNavigationUtils.h"
#include "Game/World/CommonSystems/Components.h"
#include "Game/World/CommonSystems/Hits.h"
#include "Game/World/GameMode/DungeonGameState.h"
#include "Game/World/View/SlowMotion.h"
#include "Game/World/WorldController/Groups.h"
#include "Game/World/WorldController/WayfarWorldController.h"
#include "Kit/UIModule/ScreenManager.h"

namespace Game {

// ---- Creation

void DefendObject::Spawn(World& world, bool isRevive) {
    const Entity holder = world.SingleOrNone<Present<DefenderRunContext>>();
    // A second call while an object exists does nothing, so a revive has to destroy the old object
    // before it calls this.
    if (!holder || world.Any<Present<DefendObjectTag>>()) return;
    const DefenderRunContext& run = world.Get<DefenderRunContext>(holder);
    const DefenderRecord& record = *run.Defender;
    if (record.DefendObjectView.empty()) return;

    // A radius of zero or less in the table counts as not set and becomes DefaultRadius. The value
    // serves the collider, the navigation body and the ring of proxies.
    const float radius = record.DefendObjectRadius > 0 ? record.DefendObjectRadius : DefaultRadius;
    const Entity object =
        world.Create(EntityName{"DefendObject"}, LocalTransform{run.Position}, WorldTransform{}, DefendObjectTag{},
                     DungeonRuntimeSpawnerTag{}, TagComponent{"Character"}, TeamOwnerId{1}, IgnoreKnockBackTag{},
                     AddressablePathComponent{record.DefendObjectView}, PhysicsBody{},
                     PhysicsCollider::Sphere({}, radius)
                         .With(CollisionResponse::Collide, PhysicLayerMask::Player, PhysicLayerMask::AbilityEffect),
                     Buffer<RequestAddOrUpgradeAbility>{{"CommonDeathAbility", 1}});
    world.AddSwitched(object, ShowFloatingDamageRequest{}, false);
    AgentNavigationUtils::SetupAgentBody(world, object, radius);
    // Without a positive range no ellipse is added to the object. Its centre may lie beside the
    // object: the y of the offset in the table is an offset along the world's z.
    if (run.DefendRange > 0) {
        const Vector2 offset = record.DefendRangeOffset;
        world.Add(object, DefenderOutOfRangeData{run.Position + Vector3{offset.x, 0, offset.y}, run.DefendRange});
    }
    // The grace ability makes the new object untargetable for a moment. The proxies get their tag
    // directly in AddProxies.
    if (isRevive) world.Edit<RequestAddOrUpgradeAbility>(object).emplace_back("ReviveGraceAbility", 1);
    const float health = InitStatsFromHero(world, object, run);
    AddProxies(world, object, run.Position, radius, isRevive);
    // Fired last, so that listeners find the object with its stats and proxies in place. It starts
    // with full health, hence the same value twice.
    signals.Fire(DefendObjectSpawnedSignal{object, health, health});
}

// Starts from the hero's stats and then sets the health. The hero's maximum health takes
// precedence over the table's value, which in turn takes precedence over FallbackHealth. Without a
// hero the object still gets health and the default Defender stats.
float DefendObject::InitStatsFromHero(World& world, Entity object, const DefenderRunContext& run) const {
    StatHashMap stats;
    if (const Entity hero = world.OnlyOne<Present<CharacterTag, StatHashMap>>())
        stats = world.Get<StatHashMap>(hero);
    else
        Log::Warning("[Defender] Hero entity not found at DefendObject spawn — using fallback health.");
    float health = run.Defender->DefendObjectHealth > 0 ? run.Defender->DefendObjectHealth : FallbackHealth;
    if (stats.Find(StatName::MaxHealth)) health = stats.Current(StatName::MaxHealth);
    // A bonus of 50 turns 2000 health into 3000. A negative bonus counts as 0, so a stage cannot
    // lower the health.
    if (const DefenderStageRecord* stage = run.Stage()) health *= 1 + std::max(stage->HealthBonusPercent, 0.f) / 100;
    stats.Add(StatName::MaxHealth, health);
    stats.Add(StatName::Health, health);
    // Defaults only fill gaps: a Defender stat that the hero already has keeps the hero's value.
    for (const auto& [name, value] : DefenderStatName::GetAllStats(ideas)) {
        if (!stats.Find(name)) stats.Add(name, value);
    }
    world.Add(object, std::move(stats));
    return health;
}

// The proxies are linked to the object, and destroyed with it.
void DefendObject::AddProxies(World& world, Entity object, Vector3 center, float radius, bool isRevive) {
    Buffer<LinkedEntity> group{{object}};
    // One proxy for each ProxySpacing of the circumference, within the limits. Radius 1 gives 6.28
    // / 1.2, rounded up to 6; radius 2 would give 11 and is cut to 8; radius 0.5 would give 3 and
    // is raised to 4.
    const int count = std::clamp(static_cast<int>(std::ceil(2 * Pi * radius / ProxySpacing)), ProxyMin, ProxyMax);
    for (int i = 0; i < count; ++i) {
        const float angle = static_cast<float>(i) * 2 * Pi / static_cast<float>(count);
        const Vector3 place = center + Vector3{std::cos(angle), 0, std::sin(angle)} * radius;
        const Entity proxy = world.Create(EntityName{"DefendObjectProxy"}, LocalTransform{place}, WorldTransform{},
                                          DefendObjectProxyTag{}, DungeonRuntimeSpawnerTag{}, TargetOwnerProxy{object},
                                          TagComponent{"Character"}, TeamOwnerId{1}, AggroableTag{});
        AgentNavigationUtils::SetupAgentBody(world, proxy, ProxyRadius);
        // DefendObjectSystem switches this off again once the object's own protection has ended.
        if (isRevive) world.Add(proxy, UntargetableTag{});
        group.push_back({proxy});
    }
    world.Add(object, std::move(group));
}

// ---- Destruction

void DefendObject::OnDefeated(Entity defeated) {
    World& world = *worlds.WorldInstance();
    world.Switch<DeathTag>(defeated, false); // keeps it until the player has answered
    if (dungeon.IsKilledBoss()) return;      // the stage is already won
    // The world resumes when the player closes another screen meanwhile: further hits must not ask again.
    if (std::exchange(fallen, defeated) == defeated) return;
    // True locks the exit button of the mode screen until a signal with false follows. Each path
    // that ends the question therefore has to send false and resume the world.
    signals.Fire(DefendObjectDeathSignal{true});
    worlds.PauseGame();
    AskToRevive().Forget();
}

// Runs detached from OnDefeated. Dispose cancels the token, so that the wait doesn't outlast the
// scene.
Task<> DefendObject::AskToRevive() {
    const CancelToken token = lifetime.Token();
    {
        // Lives only in this block, so the slow motion is over before the popup opens or the task
        // returns early.
        const SlowMotion slowly(DeathSlowMotionScale);
        co_await DelayReal(DeathSlowMotionDuration, token);
    }
    if (dungeon.IsKilledBoss()) { // the last enemy was defeated in the same second
        // No popup will open on this path, so the task itself undoes the signal and the pause of
        // OnDefeated.
        signals.Fire(DefendObjectDeathSignal{false});
        worlds.ResumeGame();
        co_return;
    }
    RevivePopupModel model;
    model.ReviveAction = [this](bool isRevived) { OnAnswer(isRevived); };
    co_await screens.OpenScreen<DefenderRevivePopupPresenter>(std::move(model));
}

void DefendObject::OnAnswer(bool isRevived) {
    if (!worlds.IsWorldAlive()) return; // the scene was unloaded while the popup closed
    signals.Fire(DefendObjectDeathSignal{false});
    // Needed for both answers: the new object has to live in a running world, and a request to
    // leave is only processed while the game runs.
    worlds.ResumeGame();
    World& world = *worlds.WorldInstance();
    if (isRevived) {
        // Has to come before Spawn, which returns at once while an entity with DefendObjectTag
        // exists. The linked proxies go with the old object, and Spawn makes new ones.
        world.Destroy(fallen);
        Spawn(world, true);
    } else {
        dungeon.RequestOutDungeon(false);
    }
}

namespace {

// Reports the object's death to the service and ends the protection of revived proxies.
class DefendObjectSystem final : public System {
public:
    static constexpr auto Order = In<WayfarSimulationGroup>;

    explicit DefendObjectSystem(DefendObject& defended) : defended(defended) {}
    void OnCreate() override { Require<DefendObjectTag>(); }

    void OnUpdate() override {
        // The loop only notes the entity. OnDefeated runs after it, because it switches the
        // DeathTag by which the loop selects.
        Entity dead;
        ForEach<With<DefendObjectTag, DeathTag>>([&](Entity object) { dead = object; });
        if (dead) defended.OnDefeated(dead);
        // A revived object is untargetable for a moment, and its proxies for as long.
        ForEach<With<DefendObjectProxyTag, UntargetableTag>>(
            [&](const TargetOwnerProxy& proxy, Switch<UntargetableTag> spared) {
                // The object must have the tag, switched off. While it doesn't have the tag yet,
                // because the grace ability hasn't acted, the proxies stay protected.
                if (world.Has<UntargetableTag>(proxy.Owner) && !world.IsOn<UntargetableTag>(proxy.Owner)) spared.Off();
            });
    }

private:
    DefendObject& defended;
};

// Fades the object while the hero is behind it, as maps do with their trees.
class FadeDefendObjectSystem final : public System {
public:
    static constexpr auto Order = In<WayfarPresentGroup>;

    void OnUpdate() override {
        const Entity hero = world.SingleOrNone<With<CharacterTag>>();
        if (!hero) return;
        ForEach<With<DefendObjectTag>>([&](const WorldTransform& object, const GameObjectHybridLink& view) {
            const Vector3 way = world.Get<WorldTransform>(hero).Position() - object.Position();
            // Three soft limits are multiplied, so the hero has to be within all of them. At 2
            // behind and 0 to the side each is 1, and the alpha below falls to 0.4. At 6 behind,
            // or 3 to the side, one factor is 0 and the object stays opaque.
            const float hidden =
                Smooth(-0.2f, 0.3f, way.z) * Smooth(5.5f, 4.5f, way.z) * Smooth(2.6f, 2, std::abs(way.x));
            if (auto* figure = view.Value ? view.Value->GetInChildren<SkeletonView>() : nullptr)
                figure->Tint.a = 1 - 0.6f * hidden;
        });
    }
};

} // namespace

void RegisterDefendObject(SystemList& systems) { systems.Add<DefendObjectSystem, FadeDefendObjectSystem>(); }

} // namespace Game
