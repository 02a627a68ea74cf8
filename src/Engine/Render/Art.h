#pragma once
// Vector art by address: picture files, drawings (`.shape`, Drawing.h), and generated placeholders.
// An address without a file of its own gets a drawing chosen by its words (assets/art/Kinds.txt), with letters and
// colours that follow from the rest of the address. An address of a figure gives its portrait; `Avatar/Arthur|round` is
// cut to a circle.

#include "Engine/Base/Name.h"
#include "Engine/Render/Painter.h"

namespace Engine {

namespace Art {

Vector2 SizeOf(Name address);   // in the picture's own units
Vector4 BorderOf(Name address); // left, top, right, bottom: these edges keep their size when the picture is stretched
// Rasterises a picture. Never fails: a broken file is logged once and replaced by a placeholder.
Pixels Paint(Name address, int width, int height);
std::function<Pixels()> PainterOf(Name address, int width, int height); // the same as a task for another thread
Name GlowOf(Name address); // the address of the picture's glowing shapes alone; empty when nothing glows
// The address of the same drawing in other colours. A drawing marks a replaceable colour with `color @leaf #6FB04F`.
// Returns the address itself when the drawing has no such colour.
struct PlaceColor {
    std::string Name;
    Engine::Color Value;
};
Name InColors(Name address, std::span<const PlaceColor> colors);
void Forget(); // clears the cache, since files may have changed

} // namespace Art
} // namespace Engine
