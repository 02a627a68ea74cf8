/*
 * Redraws the posed parts of another skeleton at this object's place. OnEnable finds the skeleton
 * and collects the material replacements; Paint reads the current parts on each call, so the copy
 * follows the animation without a pose of its own.
 */
#include "Game/Screens/Widgets/RenderExistingMesh.h"

#include "Engine/Render/WorldPainter.h"

namespace Game {

void RenderExistingMesh::OnEnable() {
    WorldGraphic::OnEnable();
    if (!referenceRenderer && Owner().Parent()) referenceRenderer = Owner().Parent()->GetInParents<SkeletonView>();
    // Rebuilt on each enable. If two components name the same original, the later one wins.
    replacementMaterialDict.clear();
    for (Component* component : Owner().Components()) {
        if (auto* one = dynamic_cast<MaterialReplacement*>(component))
            replacementMaterialDict[one->originalMaterial] = one->replacementMaterial;
    }
}

void RenderExistingMesh::Paint(WorldPainter& painter) {
    const auto place = painter.PlaceOf(Owner(), false);
    if (!place || !referenceRenderer || Color.a <= 0) return;
    const auto& data = referenceRenderer->Animation().Data();
    DrawItem item;
    item.Kind = DrawItem::Figure;
    item.Clip = painter.Screen();
    for (const PosedPart& part : referenceRenderer->Parts()) {
        const auto replacement = replacementMaterialDict.find(part.Look);
        item.Look = replacement == replacementMaterialDict.end() ? part.Look : replacement->second;
        // Tests the look after replacement, as a part may lack the new one.
        if (part.Part->IsShadow || !part.Part->Has(item.Look)) continue;
        item.Part = {data, part.Part};
        item.Place = *place * part.Place;
        // The root of the determinant is the mean scale: axes (2, 0) and (0, 2) give 4, so 2.
        item.Scale = std::sqrt(std::abs(place->X.x * place->Y.y - place->X.y * place->Y.x)) * part.Unit;
        item.Color = part.Color * Color;
        painter.Add(item);
    }
}

} // namespace Game
