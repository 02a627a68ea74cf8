#pragma once
// View of a weapon. Set a state, "Aim" or "Attack", and the template's animation for it plays:
//
//     W_Axe  WeaponSlotView
//         idle   WeaponIdleAnimation state=Idle weaponObject=hand
//         aim    WeaponAimAnimation state=Aim
//         attack WeaponTween state=Attack
//         weapon
//             hand …
//
// Idle, Aim and Attack are required; other states are optional.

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
    virtual void TriggerAnimationByDuration(float cooldown) = 0; // scaled to this duration
    virtual void ExitAnimation() = 0;                            // back to the idle pose

protected:
    bool isTriggeringAnimation = false;
};

class WeaponSlotView : public Component, public IEntityViewMono {
public:
    static constexpr char Idle[] = "Idle", Aim[] = "Aim", Attack[] = "Attack", Land[] = "Land", Throw[] = "Throw",
                          SkillAttack[] = "SkillAttack";

    Ref<Object> weapon;            // the part that is mirrored and scaled
    bool flipBaseOnForward = true; // mirrored by its direction, except when idle
    bool aimOnAttack = false;      // keeps aiming during the attack
    bool rotateWeaponOnAim = true;
    bool isFlipXWhenAim = false;
    REFLECT(WeaponSlotView, weapon, flipBaseOnForward, aimOnAttack, rotateWeaponOnAim, isFlipXWhenAim)

    Vector3 RestOffset; // offset of the idle weapon from its slot

    // Unknown states are ignored. `cooldown`: seconds into which an attack must fit; 0: its own duration.
    void SetState(std::string_view state, float cooldown = 0);
    bool IsTriggeringAnimation(std::string_view state) const;
    void Flip(bool isRight, bool isFlipX); // mirrors by width or by height
    void ScaleWeapon(float scale);         // relative to the template's scale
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

// On the view of an entity that carries weapons.
class WeaponSlotController : public Component, public IEntityViewMono {
public:
    void BindEntity(World& world, Entity entity) override;
    REFLECT(WeaponSlotController)
};

void RegisterWeaponAnimations();

} // namespace Game
