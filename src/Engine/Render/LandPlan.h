#pragma once
// A piece of country as a text of a few dozen lines: strokes for what lies on the ground, rules for what grows on it.
//
//     size 80 80                                       metres; (0, 0) is the middle
//     ground #86BE68 #79B45F #98CC74                   its tones, mixed in large soft patches
//     sun #FFF4DA #D9E4FF 0.8,0.35                     light, shade, how the shadow of one metre lies
//     air #FFF3B0 26 0.07 0.3,0.1                      what floats: colour, how many on a screen, size, way a second
//     wind 2.5                                         clouds pass and things sway that much faster
//     color leaf #7A76B0                               what drawings call @leaf has this colour in the lines below
//     use meadow                                       all lines of meadow.land
//
//     path road #E6CF9B  0,-40:1.1 1,-8 0,8:4 0,20     a stroke: x,z and, where it changes, its half width
//     water brook #62B4DC  -40,-5:1.6 0,-4 40,-6
//     ledge step #B08A5E 0.9  -9,4 -2,5 3,4            the ground falls by so much to the south of it
//     area wood  -6,14:3 -5,4:2                        nothing to see; a place for rules
//     wall edge  -38,-38:3 -38,38                      an area where nobody walks
//
//     sow oak,birch every 2.2 size 0.9..1.3 in wood    at most one in each cell of that size, where the rule allows it
//     sow tuft every 0.7 patchy 0.5 off road 0.1 off brook 0.2     patchy: only where a soft noise is high
//     sow reeds every 0.5 at brook -0.2..0.3           that far from its bank; inside is below 0
//     row fence along road every 1.2 side 0.4          one each so many metres of a stroke; side: so far from its edge
//     put lamp 3,-2 1.2                                one thing, its place and size; nothing grows on it or hides it
//     put house 0,9 kept                               only its place is kept free: a scene puts it there
//     lamp 3,-2 4 #FFC86A 2                            light: place, reach, colour, height
//     steps wood boards                                who walks there is heard on wood; without a name: on open ground
//     music wood_music                                 its tune
//     hear birds 0.7                                   a sound that goes on and on, and how loud it is
//     hear brook 1 waters 7                            one that is heard near these strokes, so many metres far
//
// More words of sow, row and put: `flip`, `tint #CCCCCC`, `lies`, `sway 0.02`, and `up 3` for metres above the ground.
// "paths" and "waters" are all strokes of that kind; a name also stands for all that begin with it and _.
//
// Where a thing stands, how large it is and which picture it has follow from the cell and the text of its rule alone:
// every run is the same, nothing is saved, and a new line moves no tree.

#include "Engine/Base/Math.h"
#include "Engine/Base/Name.h"

namespace Engine {

struct LandStroke {
    enum EKind : uint8_t { Path, Water, Ledge, Area, Wall };
    struct Sample {
        Vector2 At;
        float Half;
        Vector2 Side;      // to the right of the way
        float Left, Right; // half widths with the wobble of a hand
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
    std::vector<Knot> Way; // the same in few straight pieces
    Rect Bounds;

    bool IsCalled(std::string_view name) const;
    float Distance(Vector2 point) const; // below 0 inside
};

struct LandThing {
    Vector2 At, Size; // metres; the middle of what lies, the foot of what stands
    float Sway = 0, Phase = 0;
    float Up = 0;                // metres above the ground
    float Joined = 0;            // metres to the next piece of a wall that runs away from us
    Engine::Name Picture, Album; // Album: whose texture the picture is in
    Color Tint;
    bool Flip = false, Lies = false, OnWater = false, Sown = false;
    Vector2 Along{1, 0}; // which way the picture's right side points, if it lies
};

struct LandLamp {
    Vector2 At;
    float Reach = 4, High = 0.5f;
    Engine::Color Color;
};

// How far any place is from the nearest of some strokes, for many questions. Beyond `Far` metres the answer is rough.
class LandField {
public:
    static constexpr float Cell = 4, Far = 8;
    LandField(Rect area, std::vector<const LandStroke*> strokes);

    float Distance(Vector2 point) const;
    float InMiddle(int x, int z) const { // of a cell
        return cells[static_cast<size_t>(std::min(z, down - 1) * across + std::min(x, across - 1))].Middle;
    }

private:
    struct Piece {
        Vector2 At, Way;
        float Half, Widens, Share; // Share: 1 by the squared length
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
    std::vector<Footing> Footings; // strokes that do not sound like their kind
    Name OpenFooting = "grass";    // beside all strokes
    struct Voice {
        Name Sound;
        float Volume = 1;
        std::string Stroke; // none: it is heard everywhere
        float Reach = 1;    // metres
    };
    std::vector<Voice> Voices;
    Name Music;
    std::vector<std::string> Files; // all that it was read from

    // `address`: "Wood" is lands/Wood.land. Throws Error with file and line; Assets::Load<LandPlan> shares it.
    static LandPlan Read(std::string_view address);
    static LandPlan Parse(std::string_view text, std::string_view file);

    Rect Area() const { return {-Size.x / 2, -Size.y / 2, Size.x, Size.y}; }
    // Metres from the point to the nearest stroke of that name, below 0 inside; endless when there is none.
    float Distance(std::string_view name, Vector2 point) const;

    Name FootingAt(Vector2 point) const; // what a step sounds like there: "grass", "path", "water" …

    // Those that stand or lie in this area, in steps of the grid: a few outside of it come, too.
    template<class F> void ForEachThing(const Rect& area, F&& f) const {
        auto [low, high] = CellsOf(area);
        for (int z = high.y; z >= low.y; --z) {
            size_t row = static_cast<size_t>(z * Across());
            for (uint32_t i = firstThings[row + static_cast<size_t>(low.x)],
                          end = firstThings[row + static_cast<size_t>(high.x) + 1];
                 i < end; ++i)
                f(Things[i]);
        }
    }
    std::vector<LandThing> Things; // by cells of LandField, row by row from the south
    Vector2 Largest;               // of all things

    // What one can walk on: all of it but water, walls, ledges and the feet of what is tall and hard. A path is always
    // free: it crosses water on a bridge. One outline runs round all of its edges, over seams that it walks both ways;
    // floor is what it surrounds an odd number of times.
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
    void SortThings(std::vector<LandThing>& room); // which gets the memory that they had

    std::vector<uint32_t> firstThings;  // of each cell, and one more
    mutable std::vector<Vector2> floor; // once somebody has asked for it
};

// 0 to 1, the same for the same numbers.
float HashAt(int x, int y, int salt);
float Noise(Vector2 at); // soft, one hill or dale a unit

} // namespace Engine
