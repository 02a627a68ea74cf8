// Weapons point at the aim of their abilities; without one they face the same way as their owner.

#include "Foundation/EntityCore/ViewLink.h"
#include "Game/World/CombatSystem/Weapons/Systems.h"
#include "Game/World/View/VisualController.h"
#include "Game/World/View/WeaponSlotView.h"

namespace Game {

namespace {

// Displayed position of a resting weapon: above the owner, so that it doesn't hide his face.
// Attacks start from its position on the ring.
Vector3 BehindOwner(Vector3 inRing) {
    // The ring's centre is at z = 1. A weapon's place on the full circle is squeezed into an arc
    // from 10 to 170 degrees around the same centre. A weapon at (0, 0, 2) is a quarter turn
    // along, so it comes to 10 + 160 * 0.25 = 50 degrees, at about x = 0.84, z = 2.
    constexpr float radius = 1.3f, first = 10, last = 170; // degrees
    const float turn = std::atan2(inRing.z - 1, inRing.x) / (2 * std::numbers::pi_v<float>);
    // atan2 gives negative turns for the lower half; a whole turn is added, so -0.25 becomes 0.75
    // and ends at 130 degrees. The small tolerance keeps a weapon at the start of the ring, whose
    // turn is just below 0 by rounding, from jumping to the other end of the arc.
    const float angle = (first + (last - first) * (turn < -1e-4f ? turn + 1 : std::max(turn, 0.f))) * DegToRad;
    return {radius * std::cos(angle), 0, 1 + radius * std::sin(angle)};
}

struct WeaponAimToTargetSystem final : System {
    static constexpr auto Order = In<AbilityVisualEffectGroup>;

    void OnUpdate() override {
        ForEach<With<WeaponAimToTarget>, Without<StopAimComponentTag>>(
            [&](const AimingComponent& aim, const WorldTransform& place, const ViewLink<WeaponSlotView>& view,
                const WeaponOwner& owner, const WeaponInfo& info, LocalTransform& own) {
                WeaponSlotView* slot = view.Value;
                if (!slot || IsBusy(*slot)) return;
                // An aim that is disabled or has no transform counts as no aim.
                if (world.IsEnabled(aim.Value) && world.Has<LocalTransform>(aim.Value)) {
                    slot->Flip(true, true);
                    slot->SetState(WeaponSlotView::Aim);
                    // Such a weapon still shows the aiming state and flip, but keeps its rotation.
                    if (!slot->rotateWeaponOnAim) return;
                    const Vector3 way = ComputeWorldPosition(world, aim.Value) - place.Position();
                    const float distance = LengthSquared(way);
                    // The value is a squared length, so 1e-6 stands for a distance of 0.001. A
                    // direction of no length, or one that isn't finite, can't give a rotation; the
                    // weapon then keeps its last one.
                    if (std::isfinite(distance) && distance > 1e-6f) own.Rotation = Quaternion::LookRotation(way);
                } else {
                    Rest(*slot, owner, info, own);
                }
            });
        // Abilities that act all around or summon never aim.
        ForEach<With<WeaponAimToTarget>, Without<StopAimComponentTag, AimingComponent>>(
            [&](const ViewLink<WeaponSlotView>& view, const WeaponOwner& owner, const WeaponInfo& info,
                LocalTransform& own) {
                if (view.Value && !IsBusy(*view.Value)) Rest(*view.Value, owner, info, own);
            });
    }

private:
    // A striking weapon is left untouched so that its animation isn't disturbed, unless its view
    // allows aiming during the attack.
    static bool IsBusy(const WeaponSlotView& slot) {
        const bool isStriking = slot.IsTriggeringAnimation(WeaponSlotView::Attack) ||
                                slot.IsTriggeringAnimation(WeaponSlotView::SkillAttack);
        return isStriking && !slot.aimOnAttack;
    }

    void Rest(WeaponSlotView& slot, const WeaponOwner& owner, const WeaponInfo& info, LocalTransform& own) const {
        const VisualController* bearer = FindView<VisualController>(world, owner.Value);
        // Without the owner's view the side he looks to is unknown, and the weapon stays as it
        // was.
        if (!bearer) return;
        slot.Flip(bearer->IsLookRight(), true);
        slot.SetState(WeaponSlotView::Idle);
        // Only the view is shifted, by the difference between the two places. The position in
        // `own` isn't changed.
        slot.RestOffset = BehindOwner(info.WeaponLocalPosition) - info.WeaponLocalPosition;
        own.Rotation = {};
    }
};

// Outline on the hero's target: the enemy that most of his weapons aim at.
struct ShowAimedEnemySystem final : System {
    // Counts the aiming weapons per enemy anew in each update and moves the outline when the
    // winner changes. `shown` and `figure` last from frame to frame: the enemy chosen, and the
    // view that has the outline now.
    static constexpr auto Order = In<WayfarPresentGroup>;

    void OnUpdate() override {
        aims.clear();
        ForEach([&](const AimingComponent& aim, const WeaponOwner& owner) {
            if (world.Has<CharacterTag>(owner.Value) && world.IsEnabled(aim.Value)) Count(aim.Value);
        });
        const Aim* most = nullptr;
        for (const Aim& aim : aims) { // at equal numbers the last one stays
            if (!most || aim.Weapons > most->Weapons || (aim.Weapons == most->Weapons && aim.At == shown)) most = &aim;
        }
        // If the enemy with the most weapons is dying, nobody is outlined; the second one doesn't
        // take its place.
        const Entity next = most && !world.IsOn<DeathTag>(most->At) ? most->At : NoEntity;
        // The old outline must go before `figure` is set anew, as this is the only reference to
        // the view that shows it.
        if (next != std::exchange(shown, next) && figure) {
            figure->ShowRim(VisualController::Rim::Aimed, 0);
            figure = nullptr;
        }
        // An enemy whose view doesn't exist yet leaves `figure` empty, so the search is repeated
        // in the next frame.
        if (!next || figure) return;
        figure = FindView<VisualController>(world, next);
        if (figure) figure->ShowRim(VisualController::Rim::Aimed, 0.04f, {1, 0.97f, 0.85f, 0.9f});
    }

private:
    struct Aim {
        Entity At;
        int Weapons = 0;
    };
    void Count(Entity target) {
        // Aims that resolve to the same entity are added up, so three weapons on it count as 3 and
        // not as three rivals with 1 each.
        const Entity body = TargetOwnerProxy::Resolve(world, target);
        auto known = std::ranges::find(aims, body, &Aim::At);
        known == aims.end() ? aims.push_back({body, 1}) : void(++known->Weapons);
    }

    std::vector<Aim> aims; // of this frame
    Entity shown;
    Ref<VisualController> figure;
};

} // namespace

void RegisterWeaponAim(SystemList& systems) {
    systems.Add<ShowAimedEnemySystem, WeaponAimToTargetSystem>();
    CombatWords().Add<MarkWord<WeaponAimToTarget>>("WeaponAimToTarget+_");
}

} // namespace Game
