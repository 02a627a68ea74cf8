#pragma once
// Skeletal figures are drawn as cached sprites, one per part. A part is a group of shapes that always move together.

#include "Engine/Base/Placement.h"

namespace Engine {

// The sprites of a part, from back to front: a coloured outline on demand, the dark line around the whole figure, the
// part itself, and its bright form while the figure flashes.
enum class EPartLook : uint8_t { Outline, Line, Body, Flash };

struct FigurePart {
    struct Piece {
        std::vector<Vector2> Points; // relative to the bone, in the figure's units, counter-clockwise
        Color High, Low;             // gradient from top to bottom
        bool Flat = false;           // without the dark outline
        bool Soft = false;           // fades outwards
        bool IsSolid() const { return High.a >= 1 && Low.a >= 1 && !Soft; }
    };
    // A polygon with a vertical gradient.
    struct Fill {
        std::vector<Vector2> Points;
        Color High, Low;
    };

    int Bone = 0;
    std::vector<Piece> Pieces; // from back to front
    std::string Name;          // animations show and hide the part by this name; mostly empty
    bool Hidden = false;       // until an animation shows it
    bool Glow = false;         // not darkened by the light of the scene
    bool IsShadow = false;     // lies on the ground below the figure
    float RimWidth = 0;
    std::optional<Color> EdgeColor;
    Rect Area;           // bounds, including the line
    float Radius = 0;    // around the bone's origin, including the line
    uint64_t Number = 0; // a hash: equal for parts that look the same

    // The polygons to draw, from back to front; empty when the part has no such look.
    std::vector<Fill> Paint(EPartLook look) const;
    bool Has(EPartLook look) const;
    void Finish(); // computes Area and Number; call it after the last change
};

// A part in its current pose, ready to be drawn.
struct PosedPart {
    const FigurePart* Part = nullptr; // owned by the figure's data
    EPartLook Look = EPartLook::Body;
    Placement Place;     // from the part's units to metres: y is up, the figure's feet are at (0, 0)
    float Unit = 1;      // metres per unit of the part, at rest
    Engine::Color Color; // multiplied with the sprite
};

} // namespace Engine
