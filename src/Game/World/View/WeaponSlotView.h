#pragma once
// How one of the hero's weapons looks. Whoever drives it names a state, "Aim" or "Attack", and the animation that the
// weapon's template has for it shows it:
//
//     W_Axe  WeaponSlotView
//         idle   WeaponIdleAnimation state=Idle weaponObject=hand
//         aim    WeaponAimAnimation state=Aim
//         attack WeaponTween state=Attack
//         weapon
//             hand …
//
// Every weapon can rest, aim and attack; the other states are there for those that have an animation for them.

#include "Engine/Scene/Object.h"
#include "Foundation/EntityCore/ViewEvents.h"

namespace Game {

enum class WeaponState { Idle, Aim, Attack, Land, Throw, SkillAttack };
REFLECT_ENUM(WeaponState, Idle, Aim, Attack, Land, Throw, SkillAttack)

class BaseWeaponAnimation : public Component {
public:
    WeaponState state = WeaponState::Idle;
    REFLECT(BaseWeaponAnimation, state)

    bool IsTriggeringAnimation() const { return isTriggeringAnimation; }
    virtual void TriggerAnimation() = 0;
    virtual void TriggerAnimationByDuration(float cooldown) = 0; // fitted into so many seconds
    virtual void ExitAnimation() = 0;                            // back to how it rests

protected:
    bool isTriggeringAnimation = false;
};

class WeaponSlotView : public Component, public IEntityViewMono {
public:
    static constexpr char Idle[] = "Idle", Aim[] = "Aim", Attack[] = "Attack", Land[] = "Land", Throw[] = "Throw",
                          SkillAttack[] = "SkillAttack";

    Ref<Object> weapon;            // what is mirrored and scaled
    bool flipBaseOnForward = true; // while it does not rest, it is mirrored by the way it points
    bool aimOnAttack = false;      // goes on aiming while it strikes
    bool rotateWeaponOnAim = true;
    bool isFlipXWhenAim = false;
    REFLECT(WeaponSlotView, weapon, flipBaseOnForward, aimOnAttack, rotateWeaponOnAim, isFlipXWhenAim)

    Vector3 RestOffset; // of its picture from where it hangs, while it rests

    // A state that it does not have changes nothing. `cooldown`: seconds into which a blow has to fit; 0 for its own.
    void SetState(std::string_view state, float cooldown = 0);
    bool IsTriggeringAnimation(std::string_view state) const;
    void Flip(bool isRight, bool isFlipX); // to a side, by its width or else by its height
    void ScaleWeapon(float scale);         // of the size it was drawn in
    void RevertScaleWeapon();
    Entity LinkedEntity() const { return entity; }

    void BindEntity(World& world, Entity entity) override;
    void Awake() override;
    void OnDisable() override;
    void Update() override;

private:
    struct Slot {
        Ref<BaseWeaponAnimation> Animation;
        bool Exists = false;
    };
    Slot* Find(std::string_view state);
    void Enter(WeaponState state, float cooldown);
    void Exit();
    void MoveToRest();
    bool IsStriking() const { return current == WeaponState::Attack || current == WeaponState::SkillAttack; }

    std::array<Slot, 6> slots;
    std::optional<WeaponState> current;
    float currentScaleX = 1, currentScaleY = 1; // negative: mirrored
    Vector3 initialScale{1, 1, 1}, initialPosition, offset;
    Entity entity;
};

// Marks the view of a holder on which weapons hang.
class WeaponSlotController : public Component, public IEntityViewMono {
public:
    void BindEntity(World& world, Entity entity) override;
    REFLECT(WeaponSlotController)
};

void RegisterWeaponAnimations();

} // namespace Game
