/*
 * Links entities and scene objects in both directions. For an entity with an address, a system
 * spawns a pooled object, and the binder on that object stores links on the entity; later systems
 * use them to copy transforms, set animator triggers and end the view. An EntityBehaviour works
 * the other way round: the object creates the entity and follows it, leads it or both, depending
 * on its flags. Objects are reused, so their scripts keep state across entities, and the links
 * marked as cleanup tell the systems here which object a destroyed entity had.
 */
#include "Foundation/EntityCore/EntityViews.h"

#include "Engine/Animation/SkeletonView.h"
#include "Engine/Async/Loop.h"
#include "Engine/Base/Log.h"
#include "Engine/Entities/System.h"
#include "Engine/Entities/Worlds.h"
#include "Engine/Navigation/Agents.h"
#include "Kit/Utilities/ObjectPoolManager.h"

namespace Foundation {

void InitGameObjectHybridLink::Init(World& world, Entity entity) {
    LinkedEntity = entity;
    // The search runs on the first call only. Scripts added to the object after that are not
    // bound, and the stored references are tested before each use.
    if (!std::exchange(searched, true)) {
        for (IEntityViewMono* view : Owner().GetAllInChildren<IEntityViewMono>()) views.emplace_back(view);
        for (IViewMonoListener* listener : Owner().GetAllInChildren<IViewMonoListener>())
            listeners.emplace_back(listener);
        animator = Owner().Get<Animator>();
    }
    for (auto& view : views) {
        if (view) view->BindEntity(world, entity);
    }
    // A second pass, so that a view can rely on BindEntity having been called on its siblings,
    // whatever their order.
    for (auto& view : views) {
        if (view) view->OnCompletedBindEntity();
    }
    if (!listeners.empty()) {
        ListenerCollector& collector = EventViewExtension::TryGetListenerCollector(world, entity);
        for (auto& listener : listeners) {
            if (listener) listener->RegisterEvent(collector);
        }
    }
    // Comes after the binding because this link takes the entity out of the query in
    // GenerateGameObjectHybridSystem. If a script throws before this line, that system tags the
    // entity with MissingViewTag instead.
    world.Add(entity, GameObjectHybridLink{&Owner()});
    if (animator) world.Add(entity, AnimatorHybridLink{animator});
}

void UnlinkViews(World& world, Entity entity) {
    const Buffer<LinkedViewType>* links = world.Find<LinkedViewType>(entity);
    if (!links) return;
    // Iterates over a copy, since removing components from the entity may invalidate the buffer
    // that is being read.
    for (LinkedViewType type : Buffer<LinkedViewType>(*links)) world.Remove(entity, type.Link);
    world.Remove<LinkedViewType>(entity);
}

// With an animator this only starts the animation and sets the flag; Update ends the object later.
// Without one there is nothing to wait for, so the object is recycled at once.
void DestroyWithAnimationListener::DestroyGameObject() {
    Animator* animator = Owner().Get<Animator>();
    if (!animator) return Kit::Recycle(Owner());
    animator->SetTrigger("Dead");
    dying = true;
}

void DestroyWithAnimationListener::Update() {
    if (!dying) return;
    const Animator& animator = *Owner().Get<Animator>();
    // A normalized time of 1 is the end of one pass: at 0.8 in "Dead" the object waits for another
    // frame, at 1.0 it goes on.
    if (animator.IsIn("Dead") && animator.NormalizedTime() < 1) return;
    // Cleared before recycling, so that the next user of the object doesn't start out dying. If
    // the object stays in the scene, this also ends the polling.
    dying = false;
    if (IsDestroy) Kit::Recycle(Owner());
}

// ---- Objects that create their entity

void EntityBehaviour::Awake() {
    if (World* world = DefaultWorld()) {
        CreateAndBindEntity(*world);
    } else {
        // Without a default world the entity is created as soon as one appears. The token ends the
        // wait when the object becomes inactive; OnEnable then creates the entity when the object
        // is used again.
        RunTask([this, token = Owner().WhileActive()]() -> Task<> {
            co_await Until([] { return DefaultWorld() != nullptr; }, token);
            // Checked again after the wait, because OnEnable may have created the entity in the
            // meantime and a second one would replace it in LinkedEntity.
            if (!ValidateWorld()) CreateAndBindEntity(*DefaultWorld());
        }).Forget();
    }
    AwakeInternal();
}

// Handles both a plain reactivation and reuse from the pool. An entity that still exists is
// enabled again and the hook is called; after a cleanup LinkedEntity is NoEntity, so a new entity
// is made.
void EntityBehaviour::OnEnable() {
    isCleanedUp = false;
    if (World* world = ValidateWorld()) {
        world->SetEnabled(LinkedEntity, true);
        OnEnableInternal();
    } else if (DefaultWorld()) {
        CreateAndBindEntity(*DefaultWorld());
    }
}

// After CleanupEntityBehaviour the flag is set, so a disable caused by recycling touches no entity
// and doesn't call the hook.
void EntityBehaviour::OnDisable() {
    World* world = isCleanedUp ? nullptr : ValidateWorld();
    if (!world) return;
    world->SetEnabled(LinkedEntity, false);
    OnDisableInternal();
}

void EntityBehaviour::OnDestroy() {
    if (isCleanedUp) return;
    DestroyLinkedEntity();
    OnDestroyInternal();
}

// BindEntity is called when LinkedEntity and the sync links are set but before the transforms are
// added, so an override can't read the entity's place from its components yet. An owner named
// "Camera" gives an entity named "CameraEntity".
void EntityBehaviour::CreateAndBindEntity(World& world) {
    LinkedEntity = world.Create(EntityName{Owner().Name + "Entity"});
    if (SyncEntityTransform) world.Add(LinkedEntity, TransformHybridLink{&Owner()});
    if (TakesEntityAlong) world.Add(LinkedEntity, ObjectPlaceLink{&Owner()});
    BindEntity(world, LinkedEntity);
    world.Add(LinkedEntity, LocalTransform{Owner().Position(), Owner().Rotation()});
    // Must be there before the cleanup link: CleanupEntityBehaviourViewSystem takes an entity with
    // the link but without WorldTransform for a destroyed one.
    world.Add(LinkedEntity, WorldTransform{});
    world.Add(LinkedEntity, EntityBehaviourCleanupLink{this});
}

World* EntityBehaviour::ValidateWorld() const {
    World* world = DefaultWorld();
    return world && world->Exists(LinkedEntity) ? world : nullptr;
}

void EntityBehaviour::DestroyLinkedEntity() {
    if (World* world = ValidateWorld()) world->Destroy(LinkedEntity);
}

void EntityBehaviour::CleanupEntityBehaviour() {
    // The flag is set before anything else, so repeated calls do nothing and the OnDisable and
    // OnDestroy that follow skip their work.
    if (std::exchange(isCleanedUp, true)) return;
    DestroyLinkedEntity();
    LinkedEntity = NoEntity; // before recycling: the pool may reuse the object at once, or in another world
    Kit::Recycle(Owner());
}

namespace {

// Spawns the view object of every entity with an address.
struct GenerateGameObjectHybridSystem final : System {
    void OnUpdate() override {
        // Each entity is tried once: success leaves a GameObjectHybridLink, failure a
        // MissingViewTag, and both take it out of this query.
        ForEach<Without<GameObjectHybridLink, MissingViewTag>>([&](Entity who, const AddressablePathComponent& path,
                                                                   const WorldTransform& place) {
            // Caught per entity, so that one broken view doesn't keep the others from being made.
            // Success returns early; an empty address and an exception both go on to the tag
            // below.
            try {
                if (!path.Value.Empty()) return Generate(who, path.Value, place.Value);
                Log::Error("GenerateGameObjectHybridSystem: AddressablePathComponent is null or empty - entity: {0}",
                           who.Index);
            } catch (const std::exception& error) {
                Log::Error("The view \"{0}\" of entity {1} can't be made: {2}", path.Value, who.Index, error.what());
            }
            world.Add(who, MissingViewTag{});
        });
        // Removing the address clears the failure, so an address added later is tried afresh.
        // Replacing the address in place doesn't.
        ForEach<With<MissingViewTag>, Without<AddressablePathComponent>>(
            [&](Entity who) { world.Remove<MissingViewTag>(who); });
    }

    void Generate(Entity who, Name address, const Matrix4& place) {
        Object& object = Kit::ObjectPoolManager::Instance().Spawn(address.View(), nullptr, place.T, place.Rotation());
        // Fallback for an empty template: a placeholder figure for the address.
        if (object.Components().empty() && object.Children().empty())
            object.Add<SkeletonView>().Address = address.View();
        auto* link = object.Get<InitGameObjectHybridLink>();
        if (!link) {
            link = &object.Add<InitGameObjectHybridLink>();
            // Spawn gets only position and rotation, so an object without a binder takes its first
            // scale here. Afterwards SyncGameObjectTransformSystem copies the scale, unless the
            // entity is excluded from it.
            object.SetLocalScale(place.Scale());
        }
        link->Init(world, who);
    }
};

} // namespace

// Copies the transform of objects to their entities (`EntityBehaviour::TakesEntityAlong`), such as the camera.
struct SyncEntityPlaceSystem final : System {
    static constexpr auto Order =
        In<SimulationGroup>.First().After<BeginSimulation>().Before<MoveAgentsSystem, FixedStepGroup>();

    void OnUpdate() override {
        // Copies position and rotation only; the entity keeps its own scale. If the object also
        // follows the entity, a move made during simulation reaches the object at the end of that
        // group, before this system reads it again in the next frame.
        ForEach<With<LocalTransform>>([&](Entity who, const ObjectPlaceLink& link) {
            const Object* object = link.Value;
            if (!object) return;
            const Vector3 position = object->Position();
            const Quaternion rotation = object->Rotation();
            const LocalTransform& place = world.Get<LocalTransform>(who);
            if (place.Position == position && place.Rotation == rotation) return; // no write: change filters stay quiet
            LocalTransform& moved = world.Edit<LocalTransform>(who);
            moved.Position = position;
            moved.Rotation = rotation;
        });
    }
};

// Copies the transform of entities to their view objects.
struct SyncGameObjectTransformSystem final : System {
    static constexpr auto Order = In<SimulationGroup>.Last().After<EndSimulation>();

    void OnUpdate() override {
        ForEach<Without<IgnoreSysnTransformComponent, KeepsUprightTag>>(
            [](const GameObjectHybridLink& link, const WorldTransform& place) { Place(link.Value, place.Value); });
        // Passes a default rotation instead of the entity's, so these views move and scale with
        // the entity but don't turn with it.
        ForEach<With<KeepsUprightTag>, Without<IgnoreSysnTransformComponent>>(
            [](const GameObjectHybridLink& link, const WorldTransform& place) { Place(link.Value, place.Value, {}); });
        ForEach<Without<IgnoreSysnTransformComponent>>(
            [](const TransformHybridLink& link, const WorldTransform& place) { Place(link.Value, place.Value); });
    }

    static void Place(Object* object, const Matrix4& place) { Place(object, place, place.Rotation()); }
    // Writes world values as local ones, which fits objects whose parents add no transform of
    // their own.
    static void Place(Object* object, const Matrix4& place, Quaternion turn) {
        if (!object) return;
        const Vector3 scale = place.Scale();
        if (object->LocalPosition() == place.T && object->LocalRotation() == turn && object->LocalScale() == scale)
            return; // keeps the world matrices of everything below it
        object->SetLocalPosition(place.T);
        object->SetLocalRotation(turn);
        object->SetLocalScale(scale);
    }
};

// Recycles the view object when its entity was destroyed or has lost its address.
struct DestroyGameObjectHybridSystem final : System {
    static constexpr auto Order = In<PresentationGroup>.Last().After<DispatchEventToListenerSystem>();

    void OnUpdate() override {
        // Covers both cases with one query: destroying an entity removes its address but leaves
        // the cleanup link, just as if only the address had been taken away.
        ForEach<Without<AddressablePathComponent>>([&](Entity who, const GameObjectHybridLink& link) {
            // Copied first, because the link is removed from the entity before the object is used.
            Ref<Object> object = link.Value;
            world.Remove<GameObjectHybridLink>(who);
            world.Remove<AnimatorHybridLink>(who);
            UnlinkViews(world, who);
            if (!object) return;
            auto* listener = object->Get<IDestroyListener>();
            listener ? listener->DestroyGameObject() : Kit::Recycle(*object);
        });
    }
    // Recycles all views when the world ends.
    void OnDestroy() override {
        // Includes disabled entities, whose views would otherwise stay behind. Destroy listeners
        // are not asked, so no death animation delays the end of the world.
        ForEach<IncludeDisabled, Present<GameObjectHybridLink>>([](const GameObjectHybridLink& link) {
            if (link.Value) Kit::Recycle(*link.Value);
        });
    }
};

namespace {
// Recycles the object of an `EntityBehaviour` whose entity was destroyed.
struct CleanupEntityBehaviourViewSystem final : System {
    static constexpr auto Order = In<SimulationGroup>.Last();

    void OnUpdate() override {
        ForEach<Without<WorldTransform>>([&](Entity who, const EntityBehaviourCleanupLink& link) {
            Ref<EntityBehaviour> behaviour = link.Value;
            // Immediately: the pool may give the object to the next entity within this frame.
            world.Remove<EntityBehaviourCleanupLink>(who);
            // The object may already serve another entity. If it was linked to entity 7 and now
            // holds 12, the leftover link of 7 is dropped and the object is left alone.
            if (behaviour && behaviour->LinkedEntity == who) behaviour->CleanupEntityBehaviour();
        });
    }
    // Objects that outlive the world get a new entity in the next one.
    void OnDestroy() override {
        ForEach<IncludeDisabled>([](Entity who, const EntityBehaviourCleanupLink& link) {
            if (link.Value && link.Value->LinkedEntity == who) link.Value->LinkedEntity = NoEntity;
        });
    }
};

} // namespace

struct TriggerAnimationSystem final : System {
    static constexpr auto Order = In<PresentationGroup>.Last().Before<DispatchEventToListenerSystem>();

    void OnUpdate() override {
        ForEach<Changed<AnimationTriggerComponent>>(
            [](const AnimationTriggerComponent& trigger, const AnimatorHybridLink& animator) {
                // The trigger's name is the enumerator's text, so AttackA sets "AttackA"; the
                // animator has to use the same names.
                if (animator.Value) animator.Value->SetTrigger(EnumText(trigger.Value));
            });
    }
};

void RegisterEntityViews(SystemList& systems) {
    RegisterComponents<InitGameObjectHybridLink, DestroyWithAnimationListener, EntityBehaviour>();
    systems.Add<GenerateGameObjectHybridSystem, SyncEntityPlaceSystem, SyncGameObjectTransformSystem,
                DestroyGameObjectHybridSystem, CleanupEntityBehaviourViewSystem, TriggerAnimationSystem>();
}

} // namespace Foundation
