// Moves melee enemies that stand hidden behind the hero, or inside another enemy, to a free spot.
//
// Enemies in attack range check their position about once a second while they are not casting. The new spot is the
// nearest free one at the same distance from the hero; without one the enemy stays.

#include "Engine/Navigation/AgentIndex.h"
#include "Foundation/REDIzar/StatSystems/Stats.h"
#include "Game/World/CommonSystems/AgentNavigationUtils.h"
#include "Game/World/CommonSystems/Components.h"
#include "Game/World/EnemyLogic/EnemyLogic.h"

namespace Game {

namespace {

struct CrowdSystem final : System {
    static constexpr auto Order = In<WayfarPresentGroup>.After<EnemyAggoSystem>();

    void OnUpdate() override {
        const Entity hero = world.SingleOrNone<With<CharacterTag, AggroableTag, WorldTransform>>();
        if (!hero) return;
        const Vector3 middle = world.Get<WorldTransform>(hero).Position();
        int looks = 2; // at most two searches per frame
        ForEach<With<EnemyAggroComponent, AggroStateTag>, Without<DeathTag>>(
            [&](Entity who, const LocalTransform& own, const AgentShape& shape, const StatHashMap& stats,
                const CasterStopActivateAbilityTag& casting, const AgentBody& body) {
                const float distance = FlatLength(own.Position - middle);
                if (distance >= Near && !world.Has<StepsAside>(who)) return;
                const float reach = distance < Near ? stats.Current(StatName::Range) : 0;
                auto* step = world.TryEdit<StepsAside>(who);
                if (distance > reach || casting.RemainCastingTime > 0 || shape.Radius >= Large) {
                    if (step) step->IsWalking = false;
                    return;
                }
                if (!step) {
                    world.Add(who, StepsAside{});
                    step = &world.Edit<StepsAside>(who);
                }
                step->Rest -= Time().Delta;
                step->IsWalking &= !body.IsStopped && FlatLength(step->To - middle) <= reach;
                if (step->Rest > 0 || looks-- <= 0) return;
                step->Rest = Pause;
                step->To =
                    FindPlace(who, own.Position, middle, std::min(std::max(distance, Skin + shape.Radius), reach));
                step->IsWalking =
                    FlatLength(step->To - own.Position) > 0.2f && stats.Current(StatName::MovementSpeed) > 0;
                if (step->IsWalking) world.Edit<AgentBody>(who).SetDestination(step->To);
            });
    }

private:
    // Metres. Elites and bosses (`Large`) are never hidden by the hero.
    static constexpr float Near = 3, Skin = 0.7f, Hidden = 0.9f, Large = 0.7f;
    static constexpr float Pause = 0.9f; // seconds between two checks

    static float FlatLength(Vector3 way) { return Length(Vector2{way.x, way.z}); }

    // Returns the nearest free spot on a circle around the hero, searched alternately to both sides.
    Vector3 FindPlace(Entity who, Vector3 from, Vector3 middle, float distance) {
        constexpr int steps = 18;
        const float start = std::atan2(from.z - middle.z, from.x - middle.x);
        for (int i = 0; i < steps; ++i) {
            const float turn = static_cast<float>((i + 1) / 2 * (i % 2 ? 1 : -1)) * (2 * Pi / steps);
            const Vector3 way{std::cos(start + turn), 0, std::sin(start + turn)};
            const bool isHidden = way.z > 0 && std::abs(way.x * distance) < Hidden;
            if (!isHidden && IsFree(who, middle + way * distance)) return middle + way * distance;
        }
        return from;
    }

    bool IsFree(Entity who, Vector3 place) {
        constexpr float apart = 0.75f;
        bool isFree = true;
        world.GetSingle<AgentIndex>().Visit(place, 2, AgentNavigationUtils::Units, [&](const AgentIndex::Entry& other) {
            const auto* step = world.Find<StepsAside>(other.Who);
            const Vector3 there = step && step->IsWalking ? step->To : other.Position;
            isFree &= other.Who == who || FlatLength(there - place) >= apart;
        });
        return isFree;
    }
};

} // namespace

void RegisterCrowd(SystemList& systems) { systems.Add<CrowdSystem>(); }

} // namespace Game
