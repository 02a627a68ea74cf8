#pragma once
// Parser and data of `.land` files: strokes for what lies on the ground, rules for procedural vegetation.
//
//     size 80 80                                       metres; (0, 0) is the middle
//     ground #86BE68 #79B45F #98CC74                   ground colours, mixed in large soft patches
//     sun #FFF4DA #D9E4FF 0.8,0.35                     light, shade, shadow offset per metre of height
//     air #FFF3B0 26 0.07 0.3,0.1                      floating particles: colour, number on a screen, size, speed
//     wind 2.5                                         speed of clouds and of swaying things
//     color leaf #7A76B0                               replaces the colour @leaf of drawings in the lines below
//     use meadow                                       includes meadow.land
//
//     path road #E6CF9B  0,-40:1.1 1,-8 0,8:4 0,20     a stroke: x,z and, where it changes, its half width
//     water brook #62B4DC  -40,-5:1.6 0,-4 40,-6
//     ledge step #B08A5E 0.9  -9,4 -2,5 3,4            the ground is that much lower to the south of it
//     area wood  -6,14:3 -5,4:2                        invisible; for rules to refer to
//     wall edge  -38,-38:3 -38,38                      an invisible area that blocks the way
//
//     sow oak,birch every 2.2 size 0.9..1.3 in wood    at most one per cell of 2.2 m, where the rule allows it
//     sow tuft every 0.7 patchy 0.5 off road 0.1 off brook 0.2     patchy: only where a soft noise is high
//     sow reeds every 0.5 at brook -0.2..0.3           that far from its bank; inside is below 0
//     row fence along road every 1.2 side 0.4          one every 1.2 m of a stroke; side: metres from its edge
//     put lamp 3,-2 1.2                                one thing: place, size; nothing grows on it or hides it
//     put house 0,9 kept                               reserves the place for something that a scene puts there
//     lamp 3,-2 4 #FFC86A 2                            light: place, reach, colour, height
//     steps wood boards                                footsteps on this stroke; without a name: on open ground
//     music wood_music                                 background music
//     hear birds 0.7                                   an ambient loop and its volume
//     hear brook 1 waters 7                            the same near these strokes: up to 7 m
//
// More options of sow, row and put: `flip`, `tint #CCCCCC`, `lies`, `sway 0.02`, and `up 3` for metres above the
// ground.
// "paths" and "waters" are all strokes of that kind; `brook` also names `brook_2`.
//
// Placement is deterministic: position, size and picture of a thing depend only on its cell and the text of its rule.
// So nothing is saved, and a new line in the file moves no tree.

#include "Engine/Base/Math.h"
#include "Engine/Base/Name.h"

namespace Engine {

struct LandStroke {
    enum EKind : uint8_t { Path, Water, Ledge, Area, Wall };
    struct Sample {
        Vector2 At;
        float Half;
        Vector2 Side;      // unit vector to the right of the stroke's direction
        float Left, Right; // half widths, irregular as if drawn by hand
    };
    struct Knot {
        Vector2 At;
        float Half;
    };
    EKind Kind = Path;
    std::string Name;
    Engine::Color Color;
    float Height = 0; // of a ledge
    std::vector<Sample> Samples;
    std::vector<Knot> Way; // the same curve, simplified
    Rect Bounds;

    bool IsCalled(std::string_view name) const;
    float Distance(Vector2 point) const; // metres to its edge, below 0 inside
};

struct LandThing {
    Vector2 At, Size; // metres; At is the middle of a flat thing, the foot of a standing one
    float Sway = 0, Phase = 0;
    float Up = 0;     // metres above the ground
    float Joined = 0; // metres to the next piece of a wall that runs away from the camera
    Engine::Name Picture;
    Color Tint;
    bool Flip = false, Lies = false, OnWater = false, Sown = false;
    Vector2 Along{1, 0}; // direction of the picture's right side, for flat things
};

struct LandLamp {
    Vector2 At;
    float Reach = 4, High = 0.5f;
    Engine::Color Color;
};

// Distance field of some strokes, for many queries. Beyond `Far` metres the distance is approximate.
class LandField {
public:
    static constexpr float Cell = 4, Far = 8;
    LandField(Rect area, std::vector<const LandStroke*> strokes);

    float Distance(Vector2 point) const;
    float InMiddle(int x, int z) const { // x, z: a cell
        return cells[static_cast<size_t>(std::min(z, down - 1) * across + std::min(x, across - 1))].Middle;
    }

private:
    struct Piece {
        Vector2 At, Way;
        float Half, Widens, Share; // Share: 1 by the squared length of `Way`
        float Distance(Vector2 point) const;
    };
    struct Cells {
        float Middle;
        uint32_t First, End;
    };
    Rect area;
    int across, down;
    std::vector<Cells> cells;
    std::vector<Piece> pieces;
};

struct LandPlan {
    Vector2 Size{80, 80};
    std::vector<Color> Ground{{0.5f, 0.7f, 0.4f, 1}};
    std::vector<LandStroke> Strokes;
    std::vector<LandLamp> Lamps;
    Color Sun{1, 1, 1, 1}, Shade{1, 1, 1, 1};
    Vector2 Shadow{0.8f, 0.35f};
    float Wind = 1;
    struct AirKind {
        Engine::Color Color;
        int Count;
        float Size;
        Vector2 Way;
    };
    std::vector<AirKind> Air;
    struct Footing {
        std::string Stroke;
        Name Sound;
    };
    std::vector<Footing> Footings; // of strokes that don't sound like their kind
    Name OpenFooting = "grass";    // away from all strokes
    struct Voice {
        Name Sound;
        float Volume = 1;
        std::string Stroke; // empty: it is heard everywhere
        float Reach = 1;    // metres
    };
    std::vector<Voice> Voices;
    Name Music;
    std::vector<std::string> Files; // this plan's file and all that it includes

    // `address` "Wood" reads lands/Wood.land. Throws Error with file and line. Assets::Load<LandPlan> caches plans.
    static LandPlan Read(std::string_view address);
    static LandPlan Parse(std::string_view text, std::string_view file);

    Rect Area() const { return {-Size.x / 2, -Size.y / 2, Size.x, Size.y}; }
    // Metres from the point to the nearest stroke of that name, below 0 inside; INFINITY when there is none.
    float Distance(std::string_view name, Vector2 point) const;

    Name FootingAt(Vector2 point) const; // sound of a footstep there: "grass", "path", "water" …

    // Calls f(thing) for all in this area, by whole grid cells: a few outside of it are included.
    template<class F> void ForEachThing(const Rect& area, F&& f) const {
        if (Things.empty()) return; // also of a plan that couldn't be read
        auto [low, high] = CellsOf(area);
        for (int z = high.y; z >= low.y; --z) {
            size_t row = static_cast<size_t>(z * Across());
            for (uint32_t i = firstThings[row + static_cast<size_t>(low.x)],
                          end = firstThings[row + static_cast<size_t>(high.x) + 1];
                 i < end; ++i)
                f(Things[i]);
        }
    }
    std::vector<LandThing> Things; // sorted by cells of LandField, row by row from the south
    Vector2 Largest;               // size of the widest and of the highest thing

    // The walkable area: everything except water, walls, ledges and the feet of tall, solid things. Paths are always
    // walkable and cross water on bridges. It is one closed polygon with the even-odd fill rule; seams that are walked
    // both ways connect its parts.
    const std::vector<Vector2>& Floor() const {
        if (floor.empty()) floor = FindFloor();
        return floor;
    }

private:
    friend class LandReader;
    struct Place {
        int x, y;
    };
    int Across() const;
    std::pair<Place, Place> CellsOf(const Rect& area) const;
    std::vector<Vector2> FindFloor() const;
    void SortThings(std::vector<LandThing>& room); // `room`: a vector whose memory is reused

    std::vector<uint32_t> firstThings;  // index of each cell's first thing, and the end
    mutable std::vector<Vector2> floor; // generated when it is first needed
};

// Hash of the numbers, from 0 to 1.
float HashAt(int x, int y, int salt);
float Noise(Vector2 at); // smooth value noise from 0 to 1, with one cell per unit

} // namespace Engine
