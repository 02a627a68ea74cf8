// Arranges weapons on a ring around their owner, and hides them while they are not needed.

#include "Engine/Animation/Tween.h"
#include "Foundation/EntityCore/ViewLink.h"
#include "Game/Data/Blueprints/MiscParam.h"
#include "Game/World/CombatSystem/Weapons/Systems.h"
#include "Game/World/View/VisualController.h"

namespace Game {

// Distributes a holder's weapons evenly on a ring whenever one is added or removed.
class UpdateWeaponPositionAroundAffectedTargetSystem final : public System {
public:
    static constexpr auto Order = In<WayfarSimulationGroup>;

    // Keeps a reference, so the parameters must outlive the system.
    explicit UpdateWeaponPositionAroundAffectedTargetSystem(const MiscParam& params) : params(params) {}

    void OnUpdate() override {
        // New weapons of one holder are arranged together.
        ForEach<With<WeaponInit>>([&](const WeaponHolderOwner& hangs) { UpdateWeaponHolder(hangs.Value); });
        // A weapon without a world transform is gone, and only its link to the holder remains. The
        // others close the gap, then the link is removed so that this happens once.
        ForEach<Without<WorldTransform>>([&](Entity remains, const WeaponHolderOwner& hung) {
            UpdateWeaponHolder(hung.Value);
            world.Remove<WeaponHolderOwner>(remains);
        });
    }

private:
    // Collects the holder's weapons and recomputes every place from scratch, so the result depends
    // only on their number and order.
    void UpdateWeaponHolder(Entity holder) {
        ring.clear();
        ForEach<With<LocalTransform>>([&](Entity weapon, const WeaponHolderOwner& hangs) {
            if (hangs.Value == holder) ring.push_back(weapon);
        });
        // Also protects the division by the count below.
        if (ring.empty()) return;
        const float count = static_cast<float>(ring.size());
        // The ring grows only with the weapons beyond WeaponExtendStart, and by at most
        // WeaponExtendCap steps. With 4 and 6 for these, 3 weapons give 0, 7 give 3, and 12 give
        // 6.
        const float growth = std::min(std::max(count - params.WeaponExtendStart, 0.f), params.WeaponExtendCap);
        const float radius = params.WeaponDistanceDefault + params.WeaponDistanceGrowth * growth;
        float angle = params.WeaponStartAngle;
        for (Entity weapon : ring) {
            const float turn = angle * DegToRad;
            // The ring is flat, and its centre lies 1 unit along the holder's z axis. Four weapons
            // with radius 2 and start angle 0 get (2, 0, 1), (0, 0, 3), (-2, 0, 1) and (0, 0, -1).
            const Vector3 place{radius * std::cos(turn), 0, radius * std::sin(turn) + 1};
            angle += 360 / count;
            // A flying weapon returns to its new position.
            if (world.Has<Parent>(weapon) && !world.Has<WeaponMovingBackToLocal>(weapon))
                world.Edit<LocalTransform>(weapon) = {place};
            // Set for flying weapons too: the flight systems read it as the place to return to.
            if (auto* info = world.TryEdit<WeaponInfo>(weapon)) info->WeaponLocalPosition = place;
            // Otherwise OnUpdate would arrange the same ring again in the next frame.
            world.Remove<WeaponInit>(weapon);
        }
    }

    const MiscParam& params;
    std::vector<Entity> ring;
};

namespace {

// Weapons are hidden in towns, except beside the training dummy.
class ShowWeaponSystem final : public System {
public:
    static constexpr auto Order = In<WayfarSimulationGroup>.After<UpdateWeaponPositionAroundAffectedTargetSystem>();

    // The countdown starts full, so weapons stay visible for a moment even if the hero begins in a
    // town.
    explicit ShowWeaponSystem(const MiscParam& params)
        : params(params), dummyEnemyIdKey(params.DummyEnemyId), countDown(params.DelayHideWeapon) {}

    void OnUpdate() override {
        ForEach<With<CharacterTag>>([&](Entity hero, const WeaponHolderComponent& holder, const WorldTransform& place,
                                        const ViewLink<VisualController>& visual) {
            if (!visual.Value) return;
            if (holder.Value != current) { // a new hero, whose weapons are visible
                scaleTween.Kill(true);
                current = holder.Value;
                isWeaponActive = true;
            }
            // Hides at once, in a town or not, without waiting for the countdown.
            if (world.IsOn<ManualControlMovementTag>(hero)) return SetWeaponActive(*visual.Value, false);
            if (world.IsOn<PlayerInTownTag>(hero) && !IsDummyNearby(place.Position())) {
                // Weapons keep their present state until the delay is over. Further calls after
                // that do nothing, since the state no longer changes.
                countDown > 0 ? void(countDown -= Time().Delta) : SetWeaponActive(*visual.Value, false);
                return;
            }
            // Refilled in each frame in which weapons are needed, so each new stay in a town
            // begins with the full delay.
            countDown = params.DelayHideWeapon;
            SetWeaponActive(*visual.Value, true);
        });
    }
    // The tween's callback uses this system, so it must not outlive it.
    void OnDestroy() override { scaleTween.Kill(); }

private:
    // Returns true if the nearest enemy is the training dummy and close enough.
    bool IsDummyNearby(Vector3 hero) {
        Entity nearest;
        // Stays infinite if there is no enemy, so the range check below fails.
        float best = INFINITY;
        ForEach<With<EnemyAggroComponent>>([&](Entity enemy, const WorldTransform& place) {
            const float distance = DistanceSquared(place.Position(), hero);
            if (distance < best) nearest = enemy, best = distance;
        });
        const EnemyTag* enemy = world.Find<EnemyTag>(nearest);
        return best < params.ShowWeaponRange * params.ShowWeaponRange && enemy && enemy->Id == dummyEnemyIdKey;
    }

    // Called in nearly every frame, but acts only on a change. It scales the holder, so its
    // attached weapons shrink or grow together; a detached weapon isn't affected.
    void SetWeaponActive(VisualController& hero, bool isActive) {
        if (isActive == isWeaponActive) return;
        isWeaponActive = isActive;
        hero.ShowHealthBar(isActive);
        if (!world.Has<Child>(current)) return;
        scaleTween.Kill();
        // Begins at the present scale, so a change in the middle of a tween doesn't make the
        // weapons jump.
        const float from = world.Get<LocalTransform>(current).Scale;
        // The holder is captured by value because `current` may change meanwhile, and it is looked
        // up each time because it may be gone. The Back eases overshoot, and the maximum keeps the
        // scale from becoming negative.
        scaleTween = Tween::Float(from, isActive ? 1.f : 0.f, 0.3f, [this, holder = current](float scale) {
                         if (auto* place = world.TryEdit<LocalTransform>(holder)) place->Scale = std::max(scale, 0.f);
                     }).SetEase(isActive ? Ease::OutBack : Ease::InBack);
    }

    const MiscParam& params;
    const Name dummyEnemyIdKey;
    float countDown = 0; // seconds until they are hidden
    Tween scaleTween;
    Entity current; // holder of the hero
    bool isWeaponActive = true;
};

} // namespace

void RegisterWeaponRing(SystemList& systems) {
    systems.Add<UpdateWeaponPositionAroundAffectedTargetSystem, ShowWeaponSystem>();
}

} // namespace Game
