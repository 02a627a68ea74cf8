#pragma once
// Trigger collider that detects the hero. Read its events with the functions below:
//
//     AddHeroTrigger(world, lamp, PhysicsCollider::Sphere({}, 2.5f));
//
//     ForEach<With<LampTag, OnStatefulTriggerTag>>([&](Entity lamp, const Buffer<StatefulTriggerEvent>& events) {
//         if (HeroEnters(world, lamp, events)) Light(lamp);
//     });

#include "Engine/Entities/World.h"
#include "Engine/Physics/Physics.h"
#include "Foundation/REDIzar/VisualEffectSystems/Bodies.h"
#include "Game/World/CommonSystems/Components.h"

namespace Game {

inline void AddHeroTrigger(World& world, Entity entity, const PhysicsCollider& shape) {
    world.Add(entity, shape.With(CollisionResponse::RaiseTriggerEvents, PhysicLayerMask::POI, PhysicLayerMask::Player));
    world.Add(entity, Buffer<StatefulTriggerEvent>());
    world.AddSwitched(entity, OnStatefulTriggerTag{}, false);
}

// True in the frame in which the hero enters the trigger.
inline bool HeroEnters(const World& world, Entity trigger, const Buffer<StatefulTriggerEvent>& events) {
    return std::ranges::any_of(events, [&](const StatefulTriggerEvent& event) {
        return event.State == StatefulEventState::Enter && world.Has<CharacterTag>(event.GetOtherEntity(trigger));
    });
}
// True while the hero is inside. Prefer it to waiting for Exit,
// which is missed when he is destroyed or the game is paused.
inline bool HeroStandsIn(const World& world, Entity trigger, const Buffer<StatefulTriggerEvent>& events) {
    return std::ranges::any_of(events, [&](const StatefulTriggerEvent& event) {
        return event.State != StatefulEventState::Exit && world.Has<CharacterTag>(event.GetOtherEntity(trigger));
    });
}

} // namespace Game
