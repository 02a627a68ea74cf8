#pragma once
// Draws a skeleton a second time with replaced materials, as a silhouette or an outline.
//
//     ghost  RenderExistingMesh referenceRenderer=hero SortingLayer=Effects Color=#58A0FF60
//         + MaterialReplacement originalMaterial=Body replacementMaterial=Flash

#include "Engine/Animation/SkeletonView.h"
#include "Engine/Render/WorldGraphic.h"

namespace Engine {
REFLECT_ENUM(EPartLook, Outline, Line, Body, Flash)
}

namespace Game {

class MaterialReplacement final : public Component {
public:
    EPartLook originalMaterial = EPartLook::Body, replacementMaterial = EPartLook::Flash;
    REFLECT(MaterialReplacement, originalMaterial, replacementMaterial)
};

class RenderExistingMesh final : public WorldGraphic {
public:
    Ref<SkeletonView> referenceRenderer; // defaults to that of the nearest parent
    REFLECT_DERIVED(RenderExistingMesh, WorldGraphic, referenceRenderer)

    void OnEnable() override;
    void Paint(WorldPainter& painter) override;

private:
    std::map<EPartLook, EPartLook> replacementMaterialDict;
};

} // namespace Game
