#pragma once
// Makes an entity notice when the hero comes, stays and goes; it finds that in its buffer of trigger events.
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

// He comes in this frame.
inline bool HeroEnters(const World& world, Entity trigger, const Buffer<StatefulTriggerEvent>& events) {
    return std::ranges::any_of(events, [&](const StatefulTriggerEvent& event) {
        return event.State == StatefulEventState::Enter && world.Has<CharacterTag>(event.GetOtherEntity(trigger));
    });
}
// He has come, and is still there. Whoever was carried away or exists no longer never says that he leaves.
inline bool HeroStandsIn(const World& world, Entity trigger, const Buffer<StatefulTriggerEvent>& events) {
    return std::ranges::any_of(events, [&](const StatefulTriggerEvent& event) {
        return event.State != StatefulEventState::Exit && world.Has<CharacterTag>(event.GetOtherEntity(trigger));
    });
}

} // namespace Game
