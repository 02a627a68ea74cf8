#pragma once
// Parent-child relations of entities: children move and are destroyed with their root.

#include "Engine/Entities/Transform.h"

namespace Foundation {

// Adds the buffer `LinkedEntity` (entities destroyed together), beginning with the entity itself, unless it exists.
inline void EnsureGroup(CommandBuffer& commands, Entity entity) {
    commands.Run([entity](World& world) {
        if (world.Exists(entity) && !world.Has<LinkedEntity>(entity))
            world.Ensure<LinkedEntity>(entity).push_back({entity});
    });
}

// Gives the root its `LinkedEntity` group (itself and the children) and its `Child` buffer, in the order of `children`.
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
