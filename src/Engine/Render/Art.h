#pragma once
// Every picture of the game by its address: a file, painted shapes, or, where there is neither yet, a drawn one that
// its address chooses. Words of the address say what it shows, the rest of it the colours; assets/art/Kinds.txt knows
// the words. Of a figure one sees the portrait; `Avatar/Arthur|round` fits into a ring.

#include "Engine/Base/Name.h"
#include "Engine/Render/Painter.h"

namespace Engine {

namespace Art {

Vector2 SizeOf(Name address);   // in the picture's own units
Vector4 BorderOf(Name address); // left, top, right, bottom: what keeps its size when the picture is stretched
// Never fails: a broken file is told once and gives a stand-in.
Pixels Paint(Name address, int width, int height);
std::function<Pixels()> PainterOf(Name address, int width, int height); // for another thread
Name GlowOf(Name address); // a picture of all in it that shines by itself; none when nothing does
// The same drawing in colours of a place: a drawing says `color @leaf #6FB04F` where others may give it another leaf. The
// address itself if it leaves nothing open.
struct PlaceColor {
    std::string Name;
    Engine::Color Value;
};
Name InColors(Name address, std::span<const PlaceColor> colors);
void Forget(); // files may have changed

} // namespace Art
} // namespace Engine
