// Weapons point at what their abilities aim at, and look the way their owner does when there is nothing to aim at.

#include "Foundation/EntityCore/ViewLink.h"
#include "Game/World/CombatSystem/Weapons/Systems.h"
#include "Game/World/View/VisualController.h"
#include "Game/World/View/WeaponSlotView.h"

namespace Game {

namespace {

struct WeaponAimToTargetSystem final : System {
    static constexpr auto Order = In<AbilityVisualEffectGroup>;

    void OnUpdate() override {
        ForEach<With<WeaponAimToTarget>, Without<StopAimComponentTag>>(
            [&](const AimingComponent& aim, const WorldTransform& place, const ViewLink<WeaponSlotView>& view,
                const WeaponOwner& owner, LocalTransform& own) {
                WeaponSlotView* slot = view.Value;
                if (!slot) return;
                const bool isStriking = slot->IsTriggeringAnimation(WeaponSlotView::Attack) ||
                                        slot->IsTriggeringAnimation(WeaponSlotView::SkillAttack);
                if (isStriking && !slot->aimOnAttack) return;
                if (world.IsEnabled(aim.Value) && world.Has<LocalTransform>(aim.Value)) {
                    slot->Flip(true, true);
                    slot->SetState(WeaponSlotView::Aim);
                    if (!slot->rotateWeaponOnAim) return;
                    const Vector3 way = ComputeWorldPosition(world, aim.Value) - place.Position();
                    const float distance = LengthSquared(way);
                    if (std::isfinite(distance) && distance > 1e-6f) own.Rotation = Quaternion::LookRotation(way);
                } else if (const VisualController* bearer = FindView<VisualController>(world, owner.Value)) {
                    slot->Flip(bearer->IsLookRight(), true);
                    slot->SetState(WeaponSlotView::Idle);
                    own.Rotation = {};
                }
            });
    }
};

} // namespace

void RegisterWeaponAim(SystemList& systems) {
    systems.Add<WeaponAimToTargetSystem>();
    CombatWords().Add<MarkWord<WeaponAimToTarget>>("WeaponAimToTarget+_");
}

} // namespace Game
