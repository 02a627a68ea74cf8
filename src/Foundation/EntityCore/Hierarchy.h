#pragma once
// Entities that belong together: the children move, live and die with the root.

#include "Engine/Entities/Transform.h"

namespace Foundation {

// Makes a linked group that begins with the entity itself, if it has none by then.
inline void EnsureGroup(CommandBuffer& commands, Entity entity) {
    commands.Run([entity](World& world) {
        if (world.Exists(entity) && !world.Has<LinkedEntity>(entity))
            world.Ensure<LinkedEntity>(entity).push_back({entity});
    });
}

// The root gets a linked group of itself and the children, and a list of the children, in their order.
template<class Children> void AddChildren(CommandBuffer& commands, Entity root, const Children& children) {
    auto& group = commands.SetBuffer<LinkedEntity>(root);
    group.push_back({root});
    auto& list = commands.SetBuffer<Child>(root);
    for (Entity child : children) {
        commands.Add(child, Parent{root});
        group.push_back({child});
        list.push_back({child});
    }
}

} // namespace Foundation
