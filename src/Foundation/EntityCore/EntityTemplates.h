#pragma once
// Entities whose look is made of entities too. The template of that look lies in a scene file of its own, is loaded when
// the first one asks for it, and each asker gets a copy as a child that lives and dies with it.
//
//     # in the scene of a region: which templates it brings along
//     looks  EntityPrefabRegistration names=["FireRing","IceRing"]
//
//     AddViewAssetPathComponent(world, ring, "FireRing", false);          // … and who wants one

#include "Engine/Scene/EntityScene.h"
#include "Foundation/EntityCore/ViewAssets.h"

namespace Foundation {

// One registered template. Of two with the same name the first counts.
struct EntityPrefabReferenceElement {
    using Kind = BufferElement;
    Name PrefabName;
    SceneId Prefab;
};
// The answer to an EntityPrefabReferenceId.
struct PrefabLoadResult {
    Entity PrefabRoot;
};
struct VisualEntityLink {
    Entity Value;
};

// On objects of entity scenes.
struct EntityPrefabRegistration : Component {
    std::vector<std::string> Names; // of scenes
    REFLECT(EntityPrefabRegistration, Names)
};
struct ViewAssetPath : Component {
    std::string AddressablePath;
    REFLECT(ViewAssetPath, AddressablePath)
};

void RegisterEntityTemplates(SystemList& systems);

} // namespace Foundation
