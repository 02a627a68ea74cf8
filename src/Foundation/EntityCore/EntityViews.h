#pragma once
// What the player sees of an entity is an object of the scene: a figure, a drop, a portal. The two know each other.
//
// Entity first: one with an `AddressablePathComponent` gets its object from the pool, which moves with it and goes back
// when the entity goes. Object first: an `EntityBehaviour` makes an entity for its object and lives and dies with it.

#include "Engine/Animation/Animator.h"
#include "Engine/Entities/Transform.h"
#include "Engine/Scene/Object.h"
#include "Foundation/EntityCore/ViewAssets.h"
#include "Foundation/EntityCore/ViewEvents.h"
#include "Foundation/EntityCore/ViewLink.h"

namespace Foundation {

struct GameObjectHybridLink {
    using Kind = Cleanup;
    Ref<Object> Value;
};
// On an entity whose object was there first, if it moves with it.
struct TransformHybridLink {
    Ref<Object> Value;
};
// On an entity that moves with its object.
struct ObjectPlaceLink {
    Ref<Object> Value;
};
struct AnimatorHybridLink {
    Ref<Animator> Value;
};
// Its object could not be made; nobody waits for it or tries again.
struct MissingViewTag {};

enum class AnimationTrigger { AttackA, AttackB, Damaged, Victory, Dead, Idle };
REFLECT_ENUM(AnimationTrigger, AttackA, AttackB, Damaged, Victory, Dead, Idle)
// Every write fires the trigger; of several in one frame, the last.
struct AnimationTriggerComponent {
    AnimationTrigger Value = AnimationTrigger::Idle;
    void ChangeState(AnimationTrigger next) { Value = next; }
};

// On the object of an entity: whose it is.
class InitGameObjectHybridLink : public Component {
public:
    Entity LinkedEntity;
    void Init(World& world, Entity entity); // binds all view scripts of the object

private:
    // Found once; a pooled object serves many entities.
    std::vector<Ref<IEntityViewMono>> views;
    std::vector<Ref<IViewMonoListener>> listeners;
    Ref<Animator> animator;
    bool searched = false;
};

// A component that decides itself what becomes of the object when its entity has gone. Without one the pool takes it.
struct IDestroyListener {
    virtual ~IDestroyListener() = default;
    virtual void DestroyGameObject() = 0;
};

// Plays the animation "Dead" to its end first.
class DestroyWithAnimationListener : public Component, public IDestroyListener {
public:
    bool IsDestroy = true; // else the object stays as it lies
    REFLECT(DestroyWithAnimationListener, IsDestroy)

    void DestroyGameObject() override;
    void Update() override;
    void OnDisable() override { dying = false; }

private:
    bool dying = false;
};

// An object with an entity of its own: a camera, a point on the map, something that can be picked up.
class EntityBehaviour : public Component {
public:
    // Who follows whom: a drop goes where its entity goes, a camera takes its entity along. With both marks each can be
    // moved, and the other comes after.
    bool SyncEntityTransform = false, TakesEntityAlong = false;
    Entity LinkedEntity;
    REFLECT(EntityBehaviour, SyncEntityTransform, TakesEntityAlong)

    void Awake() final;
    void OnEnable() final;
    void OnDisable() final;
    void OnDestroy() final;

    // Destroys the entity and gives the object back to its pool; the next user gets a new entity.
    void CleanupEntityBehaviour();
    void DestroyLinkedEntity();
    World* ValidateWorld() const; // the world in which its entity lives; none when there is no entity

protected:
    virtual void AwakeInternal() {}
    virtual void OnEnableInternal() {} // not when this gives it a new entity
    virtual void OnDisableInternal() {}
    virtual void OnDestroyInternal() {}
    virtual void BindEntity(World&, Entity) {}

private:
    void CreateAndBindEntity(World& world);
    bool isCleanedUp = false;
};
struct EntityBehaviourCleanupLink {
    using Kind = Cleanup;
    Ref<EntityBehaviour> Value;
};

// Steps of the frame, for whoever has to come before or after them.
struct SyncEntityPlaceSystem;         // entities follow their objects, before agents move and physics looks
struct SyncGameObjectTransformSystem; // objects follow their entities, last in simulation
struct TriggerAnimationSystem;        // last in presentation, then …
struct DestroyGameObjectHybridSystem; // … after DispatchEventToListenerSystem

void RegisterEntityViews(SystemList& systems);

} // namespace Foundation
