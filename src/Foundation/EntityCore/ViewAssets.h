#pragma once
// What an entity looks like, by name: an object that is loaded by address, or an entity template of its own.

#include "Engine/Base/Name.h"
#include "Engine/Entities/World.h"

namespace Foundation {

struct AddressablePathComponent {
    Name Value;
};
struct EntityPrefabReferenceId {
    Name Value;
};
// The view stays where it is, whatever the entity does.
struct IgnoreSysnTransformComponent {
    bool IsAddForAffectTarget = false;
};

// The view goes where the entity goes, but does not turn with it: figures look to the left or to the right.
struct KeepsUprightTag {};

// `Target` is the World or a CommandBuffer.
template<class Target>
void AddViewAssetPathComponent(Target& target, Entity entity, Name asset, bool isUsingAddressable) {
    if (isUsingAddressable) {
        target.Add(entity, AddressablePathComponent{asset});
    } else {
        target.Add(entity, EntityPrefabReferenceId{asset});
    }
}

} // namespace Foundation
