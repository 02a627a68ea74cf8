#pragma once
// Paints figures: into pictures once, and from these pictures onto the screen as often as somebody moves.

#include "Engine/Animation/FigurePart.h"
#include "Engine/Render/Painter.h"

namespace Engine {

class Batch;
class TextureCache;

// Into pixels, shape by shape; `place` takes metres to pixels.
void PaintFigure(Painter& painter, std::span<const PosedPart> parts, const Placement& place);

// Onto the screen, as one picture. `place` takes the part's units to pixels; `scale` is how many of them a unit has
// while the figure stands still, so that nothing is painted anew when it bends.
struct PartOnScreen {
    const FigurePart& Part;
    EPartLook Look;
    Placement Place;
    float Scale;
    Engine::Color Color;
    bool Gray = false;
};
void AddFigurePart(TextureCache& textures, Batch& batch, const PartOnScreen& part, const Rect& clip);

} // namespace Engine
