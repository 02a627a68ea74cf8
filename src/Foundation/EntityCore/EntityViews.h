#pragma once
// Links between entities and scene objects (their views).
//
// An entity with an `AddressablePathComponent` gets a pooled object that follows it and is recycled with it. An object
// with an `EntityBehaviour` creates its own entity, which is destroyed with the object.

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
// On the entity of an `EntityBehaviour`: the object that follows the entity.
struct TransformHybridLink {
    Ref<Object> Value;
};
// On the entity of an `EntityBehaviour`: the object that the entity follows.
struct ObjectPlaceLink {
    Ref<Object> Value;
};
struct AnimatorHybridLink {
    Ref<Animator> Value;
};
// The view could not be created. Systems neither wait for it nor try again.
struct MissingViewTag {};

enum class AnimationTrigger { AttackA, AttackB, Damaged, Victory, Dead, Idle };
REFLECT_ENUM(AnimationTrigger, AttackA, AttackB, Damaged, Victory, Dead, Idle)
// Each write fires the trigger; of several writes in one frame, the last counts.
struct AnimationTriggerComponent {
    AnimationTrigger Value = AnimationTrigger::Idle;
    void ChangeState(AnimationTrigger next) { Value = next; }
};

// On a view object: links it to its entity.
class InitGameObjectHybridLink : public Component {
public:
    Entity LinkedEntity;
    void Init(World& world, Entity entity); // binds all view scripts of the object

private:
    // Cached, because a pooled object serves many entities.
    std::vector<Ref<IEntityViewMono>> views;
    std::vector<Ref<IViewMonoListener>> listeners;
    Ref<Animator> animator;
    bool searched = false;
};

// Component that handles the end of its object when the entity was destroyed.
// Without one the object returns to the pool.
struct IDestroyListener {
    virtual ~IDestroyListener() = default;
    virtual void DestroyGameObject() = 0;
};

// Plays the animation "Dead" before the object is destroyed.
class DestroyWithAnimationListener : public Component, public IDestroyListener {
public:
    bool IsDestroy = true; // false: the object stays in the scene
    REFLECT(DestroyWithAnimationListener, IsDestroy)

    void DestroyGameObject() override;
    void Update() override;
    void OnDisable() override { dying = false; }

private:
    bool dying = false;
};

// An object with an entity of its own, such as a camera, a map point or a dropped item.
class EntityBehaviour : public Component {
public:
    // SyncEntityTransform: the object follows the entity (drops). TakesEntityAlong: the entity follows the object
    // (cameras). With both, whichever was moved leads.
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
    World* ValidateWorld() const; // the world in which the linked entity exists, or null

protected:
    virtual void AwakeInternal() {}
    virtual void OnEnableInternal() {} // not called while this component creates a new entity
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

// ---- Systems that others name in `Before` or `After`
struct SyncEntityPlaceSystem;         // entities follow their objects, before agents move and physics looks
struct SyncGameObjectTransformSystem; // objects follow their entities, last in simulation
struct TriggerAnimationSystem;        // last in presentation, then …
struct DestroyGameObjectHybridSystem; // … after DispatchEventToListenerSystem

void RegisterEntityViews(SystemList& systems);

} // namespace Foundation
