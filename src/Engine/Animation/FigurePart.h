#pragma once
// Figures are drawn from pictures. What hangs on one bone and is always seen together is a part: it is painted once, at
// the size at which it is seen, and from then on only moved.

#include "Engine/Base/Placement.h"

namespace Engine {

// The pictures that a part has. From back to front: the outline that somebody asked for, the line round the whole
// figure, the part itself, and its bright form for a moment in which the figure flashes.
enum class EPartLook : uint8_t { Outline, Line, Body, Flash };

struct FigurePart {
    struct Piece {
        std::vector<Vector2> Points; // around the bone, in the figure's units, counter-clockwise
        Color High, Low;             // from its top to its bottom
        bool Flat = false;           // without a dark rim
        bool Soft = false;           // fades outwards
        bool IsSolid() const { return High.a >= 1 && Low.a >= 1 && !Soft; }
    };
    // An area in one colour, or in one that changes from top to bottom.
    struct Fill {
        std::vector<Vector2> Points;
        Color High, Low;
    };

    int Bone = 0;
    std::vector<Piece> Pieces; // from back to front
    std::string Name;          // the word by which animations show and hide it; most have none
    bool Hidden = false;       // until an animation shows it
    bool Glow = false;         // shines by itself
    bool IsShadow = false;     // lies on the ground below the figure
    float RimWidth = 0;
    std::optional<Color> EdgeColor;
    Rect Area;           // that it covers, its line included
    uint64_t Number = 0; // the same for parts that look the same

    // What to paint, from back to front; nothing when it lacks that look.
    std::vector<Fill> Paint(EPartLook look) const;
    bool Has(EPartLook look) const;
    void Finish(); // after the last change: its area and its number
};

// A picture of a figure at this moment, ready to be drawn.
struct PosedPart {
    const FigurePart* Part = nullptr; // the figure's data keeps it
    EPartLook Look = EPartLook::Body;
    Placement Place;     // from the part's units to metres: y is up, the figure's feet are at (0, 0)
    float Unit = 1;      // metres for each of its units while the figure stands still
    Engine::Color Color; // times that of the picture
};

} // namespace Engine
