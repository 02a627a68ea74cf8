#pragma once
// Draws skeletal figures: rasterises their parts once, then draws these sprites.

#include "Engine/Animation/FigurePart.h"
#include "Engine/Render/Painter.h"

namespace Engine {

class Batch;
class TextureCache;

// Rasterises parts, shape by shape. `place` converts metres to pixels.
void PaintFigure(Painter& painter, std::span<const PosedPart> parts, const Placement& place);

// One part, drawn as a cached sprite. `Place` converts the part's units to pixels. `Scale` is the number of pixels per
// unit at rest: it chooses the sprite's size, so that squash and stretch need no new one.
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
