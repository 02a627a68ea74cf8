#pragma once
// A piece of country as a text of a few dozen lines: strokes for what lies on the ground, rules for what grows on it.
//
//     size 80 80                                       metres; (0, 0) is the middle
//     ground #86BE68 #79B45F #98CC74                    its tones, mixed in large soft patches
//     path road #E6CF9B  0,-40:1.1 1,-8 0,8:4 0,20      a stroke: x,z and, where it changes, its half width
//     water brook #62B4DC  -40,-5:1.6 0,-4 40,-6
//     ledge step #B08A5E 0.9  -9,4 -2,5 3,4            the ground falls by so much to the south of it
//     area wood  -6,14:3 -5,4:2                         nothing to see; a place for rules
//     sow oak,birch every 2.2 size 0.9..1.3 in wood     one in each cell of that size, where the rule allows it
//     sow tuft every 0.7 patchy 0.5 off road 0.1 off brook 0.2
//     sow reeds every 0.5 at brook -0.2..0.3            that far from its bank; inside is below 0
//     put lamp 3,-2 1.2                                 one thing, its place and size; flip, tint #CCCCCC, lies, sway
//     0.02, up 3 row fence along road every 1.2 side 0.4           one each so many metres of a stroke; side: so far
//     from its edge lamp 3,-2 4 #FFC86A                               light: place, reach, colour wind 2.5 clouds pass
//     and things sway that much faster dim 0,30:8 20,28:9                                fog over what is not open yet
//     air #FFF3B0 26 0.07 0.3,0.1                       what floats: colour, how many on a screen, size, way a second
//     sun #FFF4DA #D9E4FF  0.8,0.35                     light, shade, how a shadow of one metre lies

#include "Engine/Base/Math.h"
#include "Engine/Base/Name.h"

namespace Engine {

struct LandStroke {
    enum EKind : uint8_t { Path, Water, Area, Dim, Ledge };
    struct Sample {
        Vector2 At;
        float Half;
        Vector2 Side;      // to the right of the way
        float Left, Right; // with the wobble of a hand
    };
    EKind Kind = Path;
    std::string Name;
    Engine::Color Color;
    float Height = 0; // of a ledge
    std::vector<Sample> Samples;
    Rect Bounds;
    float Distance(Vector2 point) const; // below 0 inside
};

struct LandThing {
    Vector2 At;
    float Size = 1, Sway = 0, Phase = 0, Up = 0; // Up: metres above the ground
    Engine::Name Picture;
    Engine::Color Tint;
    bool Flip = false, Lies = false, Sown = false;
    Vector2 Along{1, 0}; // which way the picture's right side points, if it lies
};

struct LandLamp {
    Vector2 At;
    float Reach = 4, High = 0.5f;
    Engine::Color Color;
};

struct LandPlan {
    Vector2 Size{80, 80};
    std::vector<Color> Ground;
    std::vector<LandStroke> Strokes;
    std::vector<LandThing> Things; // from far to near
    std::vector<LandLamp> Lamps;
    Color Sun{1, 1, 1, 1}, Shade{1, 1, 1, 1};
    float Wind = 1; // how fast clouds pass and things sway
    Vector2 Shadow{0.8f, 0.35f};
    struct AirKind {
        Engine::Color Color;
        int Count;
        float Size;
        Vector2 Way;
    };
    std::vector<AirKind> Air;

    static LandPlan Parse(std::string_view text, std::string_view file);
};

float Noise(Vector2 at); // 0 to 1, soft, one hill or dale a unit
float HashAt(int x, int y, int salt);

} // namespace Engine
