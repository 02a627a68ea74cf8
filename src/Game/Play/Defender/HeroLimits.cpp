// Limits of the hero in Defender mode: enemies ignore him, and he stays near the defended object but not inside it.

#include "Engine/Navigation/Agents.h"
#include "Foundation/EntityCore/ViewLink.h"
#include "Game/Play/Defender/Boundary.h"
#include "Game/Play/Defender/Components.h"
#include "Game/Play/Defender/Stages.h"
#include "Game/World/CommonSystems/Components.h"
#include "Game/World/EnemyLogic/EnemyLogic.h"
#include "Game/World/GameMode/DungeonGameState.h"
#include "Game/World/GameMode/GameMode.h"
#include "Game/World/View/VisualController.h"

namespace Game {

// Keeps a position inside an ellipse around the center and returns whether it had to move.
// Dividing by the semi-axes turns the ellipse into a unit circle. With semi-axes 10 and 5, an
// offset of (20, 0) has distance 2 and shrinks to (10, 0), while (6, 4) has distance 1 and stays.
// A range of 0 or less means no limit.
bool DefenderBoundaryUtility::TryClampToBoundary(Vector2 center, Vector2& position, float range) {
    if (range <= 0) return false;
    const Vector2 axes = GetSemiAxes(range), way = position - center;
    const float distance = Length(Vector2{way.x / axes.x, way.y / axes.y});
    if (distance <= 1) return false;
    position = center + way / distance;
    return true;
}

namespace {

struct DefenderHeroStatOverrideTag {}; // on the hero while enemies ignore him

class DefenderHeroStatOverrideSystem final : public System {
public:
    // Runs before the aggro system, so that the changed tags already count in the same update.
    static constexpr auto Order = In<WayfarPresentGroup>.Before<EnemyAggoSystem>();

    explicit DefenderHeroStatOverrideSystem(const DefenderBlueprint& defenders) : defenders(defenders) {}

    void OnUpdate() override {
        const Entity hero = world.SingleOrNone<Present<CharacterTag>>();
        const bool isDefender = GameModeManager::CurrentGameMode == EGameMode::Defender;
        // The tag records what was last applied, so the work below is done only when the mode or
        // the hero changes, and not on each update.
        if (!hero || isDefender == world.Has<DefenderHeroStatOverrideTag>(hero)) return;
        const DefenderRecord* defender = DefenderStageUtility::FirstDefender(defenders);
        // Leaves the tag unset, so the switch is tried again on the next update.
        if (isDefender && !defender) return;

        // Undoes the change outside the mode. Inside it, the hero loses AggroableTag only if there
        // is a view for the defended object; he becomes untargetable either way.
        if (!isDefender)
            world.Add(hero, AggroableTag{});
        else if (!defender->DefendObjectView.empty())
            world.Remove<AggroableTag>(hero);
        world.AddSwitched(hero, UntargetableTag{}, isDefender);
        if (auto* figure = FindView<VisualController>(world, hero)) figure->SetForceHiddenHealthBar(isDefender);
        if (isDefender)
            world.Add(hero, DefenderHeroStatOverrideTag{});
        else
            world.Remove<DefenderHeroStatOverrideTag>(hero);
    }

private:
    const DefenderBlueprint& defenders;
};

class DefenderMovementBoundarySystem final : public System {
public:
    static constexpr auto Order = In<WayfarPresentGroup>;

    DefenderMovementBoundarySystem(const DungeonGameState& dungeon, SignalBus& signals)
        : dungeon(dungeon), signals(signals) {}

    void OnCreate() override {
        Require<DefenderOutOfRangeData>();
        // Removes the limit as soon as unloading begins, so it doesn't hold the hero during the
        // change of dungeon.
        leaving = signals.Subscribe<BeginUnloadDungeonSignal>([this] {
            ForEach<Present<DefenderOutOfRangeData>>(
                [&](Entity object) { world.Remove<DefenderOutOfRangeData>(object); });
        });
    }

    void OnUpdate() override {
        const Entity hero = world.SingleOrNone<Present<CharacterTag>>();
        if (!hero || !dungeon.IsOnDungeon || GameModeManager::CurrentGameMode != EGameMode::Defender) return;
        const Vector3 before = world.Get<LocalTransform>(hero).Position;
        // The limits apply on the ground plane: the second component holds z, and the height is
        // left alone.
        Vector2 place{before.x, before.z};
        bool isMoved = false;
        ForEach<With<DefendObjectTag>>(
            [&](const DefenderOutOfRangeData& limit, const LocalTransform& object, const AgentShape& shape) {
                // The |= operator evaluates its right side even when isMoved is already true, so
                // both corrections run. PushOut comes second and works on the clamped place, so
                // staying out of the object has the last word.
                isMoved |=
                    DefenderBoundaryUtility::TryClampToBoundary({limit.Center.x, limit.Center.z}, place, limit.Range);
                isMoved |= PushOut({object.Position.x, object.Position.z}, shape.Radius, place);
            });
        // The transform is opened for writing only after a real change.
        if (isMoved) world.Edit<LocalTransform>(hero).Position = {place.x, before.y, place.y};
    }

private:
    static bool PushOut(Vector2 center, float radius, Vector2& place) {
        const Vector2 way = place - center;
        const float distance = Length(way);
        if (distance >= radius) return false;
        // A hero 1 metre from the center of an object with radius 2 is moved out to 2. Exactly at
        // the center there is no direction to keep and dividing would fail, so he is pushed along
        // z.
        place = center + (distance > std::numeric_limits<float>::epsilon() ? way / distance : Vector2{0, 1}) * radius;
        return true;
    }

    const DungeonGameState& dungeon;
    SignalBus& signals;
    Subscription leaving;
};

// Keeps enemies within the hero's reach, since he can't leave his area and the stage ends only when all are defeated:
// attackers come closer than elsewhere, and those that stay outside, for instance after a leap, are moved back.
struct DefenderEnemyReach {
    double LastInside = 0; // world time at which the enemy was last near enough
};
class DefenderEnemyReachSystem final : public System {
public:
    static constexpr auto Order = In<WayfarPresentGroup>;

    void OnCreate() override { Require<DefenderOutOfRangeData>(); }

    void OnUpdate() override {
        constexpr float longestRange = 3;                    // metres; the shortest weapon reaches 2.9
        // near is smaller than far, so an enemy that was moved back counts as inside on the next
        // update and gets the full patience again.
        constexpr float far = 5.5f, near = 4, patience = 15; // metres from the defended object, seconds
        const Entity object = world.SingleOrNone<With<DefendObjectTag>>();
        if (!object) return;
        const Vector3 center = world.Get<LocalTransform>(object).Position;
        const double now = Time().Elapsed;
        ForEach<With<EnemyTag>, Without<DeathTag>>(
            [&](Entity enemy, const LocalTransform& place, const StatHashMap& stats) {
                auto* reach = world.TryEdit<DefenderEnemyReach>(enemy);
                // First sight of an enemy: its range is cut once, a shorter one stays as it is,
                // and its time starts now, so one that spawns far away also has 15 seconds to come
                // closer.
                if (!reach) {
                    if (stats.Current(StatName::Range) > longestRange)
                        world.Edit<StatHashMap>(enemy).SetStatValue(StatName::Range, longestRange);
                    world.Add(enemy, DefenderEnemyReach{now});
                    return;
                }
                const Vector3 way = place.Position - center;
                if (Length(way) < far) reach->LastInside = now;
                // An enemy last inside at second 100 is moved once second 115 has passed, along
                // its own direction from the object. It is at least far away at that point, so way
                // is never zero when normalized.
                if (now - reach->LastInside > patience)
                    world.Edit<LocalTransform>(enemy).Position = center + Normalize(way) * near;
            });
    }
};

} // namespace

// The systems sit in an unnamed namespace, so other files can add them only through this function.
void RegisterHeroLimits(SystemList& systems) {
    systems.Add<DefenderEnemyReachSystem, DefenderHeroStatOverrideSystem, DefenderMovementBoundarySystem>();
}

} // namespace Game
