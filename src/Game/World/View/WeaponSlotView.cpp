/*
 * Maps state names to the animation components found below the view and switches between them.
 * Binding an entity fills the slots and enters Idle; `SetState` then exits the old state and
 * enters the new one. Each frame, `Update` slides the weapon towards its rest offset and mirrors
 * it by the view's direction. Sizes and positions are computed from the values recorded in
 * `Awake`, so repeated changes don't add up.
 */
#include "Game/World/View/WeaponSlotView.h"

#include "Engine/Scene/Scene.h"
#include "Foundation/EntityCore/ViewLink.h"

namespace Game {

void WeaponSlotController::BindEntity(World& world, Entity entity) { LinkView(world, entity, *this); }

void WeaponSlotView::Awake() {
    initialScale = weapon->LocalScale();
    initialPosition = weapon->LocalPosition();
}

void WeaponSlotView::OnDisable() {
    RestOffset = offset = {};
    if (!weapon) return;
    weapon->SetLocalScale(initialScale);
    weapon->SetLocalPosition(initialPosition);
}

void WeaponSlotView::BindEntity(World& world, Entity bound) {
    LinkView(world, bound, *this);
    entity = bound;
    slots = {};
    // With no current state, the `SetState(Idle)` at the end really enters Idle; a view bound
    // before might otherwise count as idle already.
    current.reset();
    for (auto* animation : Owner().GetAllInChildren<BaseWeaponAnimation>(true)) {
        Slot& slot = slots[static_cast<size_t>(animation->state)];
        if (slot.Exists) throw Error("{0} has two animations for {1}", Owner().Name, EnumText(animation->state));
        slot = {animation, true};
    }
    for (WeaponState state : {WeaponState::Idle, WeaponState::Aim, WeaponState::Attack}) {
        if (!slots[static_cast<size_t>(state)].Exists)
            throw Error("{0} has no animation for {1}", Owner().Name, EnumText(state));
    }
    currentScaleX = weapon->LocalScale().x;
    currentScaleY = weapon->LocalScale().y;
    SetState(Idle);
}

// ---- States

WeaponSlotView::Slot* WeaponSlotView::Find(std::string_view state) {
    auto place = EnumValue(TypeOf<WeaponState>(), state);
    return place && *place < std::ssize(slots) && slots[*place].Exists ? &slots[*place] : nullptr;
}

void WeaponSlotView::SetState(std::string_view name, float cooldown) {
    const Slot* slot = Find(name);
    if (!slot) return;
    // The slot's index is the state's value: the third slot is 2, Attack.
    const auto state = static_cast<WeaponState>(slot - slots.data());
    // An idle weapon stays idle; attacking and aiming start again.
    if (current == state && !IsStriking() && state != WeaponState::Aim) return;
    Exit();
    current = state;
    Enter(state, cooldown);
}

void WeaponSlotView::Enter(WeaponState state, float cooldown) {
    if (state == WeaponState::Idle) Flip(true, false);
    BaseWeaponAnimation* animation = slots[static_cast<size_t>(state)].Animation;
    // A slot can outlive its animation, since `Exists` stays true when the reference becomes null.
    if (!animation) return;
    const bool isFitted = cooldown > 0 && state != WeaponState::Idle && state != WeaponState::Aim;
    isFitted ? animation->TriggerAnimationByDuration(cooldown) : animation->TriggerAnimation();
}

// Attacks, landings and throws end by themselves.
void WeaponSlotView::Exit() {
    // An empty `current` differs from both states, so this also returns before the first state is
    // set.
    if (current != WeaponState::Idle && current != WeaponState::Aim) return;
    if (BaseWeaponAnimation* animation = slots[static_cast<size_t>(*current)].Animation) animation->ExitAnimation();
}

bool WeaponSlotView::IsTriggeringAnimation(std::string_view state) const {
    const Slot* slot = const_cast<WeaponSlotView*>(this)->Find(state);
    return slot && slot->Animation && slot->Animation->IsTriggeringAnimation();
}

// ---- Mirroring and size

void WeaponSlotView::Flip(bool isRight, bool isFlipX) {
    // A reference, so the change of sign below is remembered for the next call.
    float& scale = isFlipX ? currentScaleX : currentScaleY;
    if (!weapon || (isRight ? scale >= 0 : scale <= 0)) return;
    scale = -scale;
    weapon->SetLocalScale(isFlipX ? Vector3{scale, initialScale.y, initialScale.z}
                                  : Vector3{initialScale.x, scale, initialScale.z});
}

// Moves the idle weapon to its RestOffset, at 16 m/s.
void WeaponSlotView::MoveToRest() {
    // Outside Idle the target is zero, so the weapon slides back to its slot.
    const Vector3 way = (current == WeaponState::Idle ? RestOffset : Vector3()) - offset;
    if (way == Vector3()) return;
    const float step = Scene::Delta() * 16;
    // At 0.02 seconds a frame the step is 0.32; a remaining way of 0.2 is covered at once, without
    // overshooting.
    offset = Length(way) <= step ? offset + way : offset + Normalize(way) * step;
    // The inverse rotation keeps the offset fixed in the parent's axes however the slot is turned.
    weapon->SetLocalPosition(initialPosition + Inverse(Owner().LocalRotation()) * offset);
}

void WeaponSlotView::Update() {
    MoveToRest();
    if (!flipBaseOnForward || !current || current == WeaponState::Idle || (IsStriking() && !aimOnAttack)) return;
    const bool isRight = Owner().Euler().y < 180.01f; // tolerance for rounding
    Flip(isRight, false);
    // Without `isFlipXWhenAim` this repeats the call above and changes nothing.
    Flip(isRight, isFlipXWhenAim);
}

void WeaponSlotView::ScaleWeapon(float scale) {
    // Written as a negation so that NaN is rejected along with zero and negative values.
    if (!(scale > 0) || !weapon) return;
    weapon->SetLocalScale({initialScale.x * scale * (currentScaleX < 0 ? -1 : 1),
                           initialScale.y * scale * (currentScaleY < 0 ? -1 : 1), initialScale.z * scale});
}

void WeaponSlotView::RevertScaleWeapon() {
    if (!weapon) return;
    weapon->SetLocalScale(initialScale);
    currentScaleX = initialScale.x;
    currentScaleY = initialScale.y;
}

} // namespace Game
