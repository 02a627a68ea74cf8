#pragma once
// Components that name an entity's view: the address of an object, or an entity prefab.

#include "Engine/Base/Name.h"
#include "Engine/Entities/World.h"

namespace Foundation {

struct AddressablePathComponent {
    Name Value;
};
struct EntityPrefabReferenceId {
    Name Value;
};
// The view doesn't follow the entity.
struct IgnoreSysnTransformComponent {
    bool IsAddForAffectTarget = false;
};

// The view follows the entity's position, but not its rotation: figures only face left or right.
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
