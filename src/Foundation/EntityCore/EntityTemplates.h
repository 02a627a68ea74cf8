#pragma once
// Entity prefabs as views: the prefab is a scene file, loaded on first use,
// and each entity that names it gets a copy as a child.
//
//     # in a region's scene: the prefabs that can be used there
//     looks  EntityPrefabRegistration names=["FireRing","IceRing"]
//
//     AddViewAssetPathComponent(world, ring, "FireRing", false);          // ring: the entity that gets the copy

#include "Engine/Scene/EntityScene.h"
#include "Foundation/EntityCore/ViewAssets.h"

namespace Foundation {

// A registered prefab. The first one of a name counts.
struct EntityPrefabReferenceElement {
    using Kind = BufferElement;
    Name PrefabName;
    SceneId Prefab;
};
// The loaded prefab for an entity's EntityPrefabReferenceId.
struct PrefabLoadResult {
    Entity PrefabRoot;
};
struct VisualEntityLink {
    Entity Value;
};

// ---- Components of objects in entity scenes
struct EntityPrefabRegistration : Component {
    std::vector<std::string> Names; // names of scene files
    REFLECT(EntityPrefabRegistration, Names)
};
struct ViewAssetPath : Component {
    std::string AddressablePath;
    REFLECT(ViewAssetPath, AddressablePath)
};

void RegisterEntityTemplates(SystemList& systems);

} // namespace Foundation
