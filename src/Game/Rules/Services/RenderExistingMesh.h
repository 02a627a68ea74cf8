#pragma once
// Shows a figure a second time, in other looks: its bright form as a ghost before what hides it, its outline as a frame.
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
    Ref<SkeletonView> referenceRenderer; // without one, that of the nearest object above
    REFLECT_DERIVED(RenderExistingMesh, WorldGraphic, referenceRenderer)

    void OnEnable() override;
    void Paint(WorldPainter& painter) override;

private:
    std::map<EPartLook, EPartLook> replacementMaterialDict;
};

} // namespace Game
