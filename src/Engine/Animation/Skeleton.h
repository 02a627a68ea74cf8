#pragma once
// The build of a figure: bones, coloured shapes that hang on them, and animations that move them. Written as text, a
// line for each thing, under assets/skeletons:
//
//     unit 0.01                                      metres for each unit of this file
//     rim 1.2                                        width of the dark rim around shapes
//     edge #FFC94A                                   the line round the whole figure, dark where nothing is said
//     color cloth #4C7BD9
//     bone chest hip 0 12 5                          name, parent (- for none), place, angle
//     shape torso chest cloth curve -9,0 9,0 8,20 -8,20
//     shape sword hand metal- in knight,hero polygon 0,0 3,0 3,30
//     animation Attack 0.6 swing shoot               name, seconds, words that also mean it
//       hand turn 0:0 0.2:70 0.35:-60 0.6:0
//       event 0.35 hit
//
// A shape's outline is `polygon` or `curve` through points, `ellipse x y rx ry` or `box x y width height`. A colour is
// a name or a code; each - or + after it makes it darker or lighter. `flat` leaves out the dark rim, `glow` shines in
// the dark, `hidden` is there only while an animation shows it; in this order. `in` names the skins that show the
// shape; it then takes the place of shapes of the same name without a skin. Channels are `turn`, `move`, `size` and
// `show`, with keys time:value; they ease from key to key unless the word `linear` stands before them.

#include "Engine/Base/Math.h"

namespace Engine {

// How a bone stands in its parent.
struct BonePose {
    Vector2 Position;
    float Angle = 0;
    Vector2 Scale{1, 1};
};

struct SkeletonData {
    struct Bone {
        std::string Name;
        int Parent = -1;
        BonePose SetUp;
    };
    struct Shape {
        std::string Name;
        int Bone = 0;
        int Color = 0;
        float Shade = 0; // steps to dark (below 0) or light
        bool Flat = false;
        bool Glow = false;   // shines by itself, in the dark, too
        bool Hidden = false; // until an animation shows it
        std::vector<std::string> Skins;
        std::vector<Vector2> Points;
        std::vector<Vector2> Rim;  // the same points, a little further out; none for a flat shape
        std::vector<Vector2> Edge; // and further still: drawn behind everything, it borders the whole figure
        std::vector<uint16_t> Triangles;
    };
    enum EChannel : uint8_t { Turn, Move, Size, Show };
    struct Channel {
        EChannel Kind = Turn;
        bool Linear = false;
        int Bone = -1;
        std::string Shape; // for Show
        std::vector<float> Times;
        std::vector<Vector2> Values;
        Vector2 At(float time) const;
    };
    struct Event {
        float Time = 0;
        std::string Name;
    };
    struct Animation {
        std::string Name;
        float Duration = 0;
        std::vector<std::string> Words;
        std::vector<Channel> Channels;
        std::vector<Event> Events; // in order of time
    };
    struct NamedColor {
        std::string Name;
        Engine::Color Value;
    };

    std::string Name; // the address it was asked for by
    float Unit = 0.01f;
    float RimWidth = 1.2f; // in units
    std::optional<Color> EdgeColor;
    std::string FirstSkin; // the one it wears until told otherwise
    std::vector<NamedColor> Colors;
    std::vector<Bone> Bones;   // parents before children
    std::vector<Shape> Shapes; // from back to front
    std::vector<Animation> Animations;

    // By its name in any case, else by a word that its name holds: "2_damaged" finds the animation that knows "damage".
    const Animation* Find(std::string_view animation) const;
    bool Has(std::string_view animation) const { return Find(animation); }
    float Duration(std::string_view animation) const; // 0 when there is none
    bool HasSkin(std::string_view skin) const;
    std::vector<std::string> Skins() const;
};

// Throws Error with file and line.
SkeletonData ParseSkeleton(std::string_view text, std::string_view nameForErrors);

// Cuts the area within an outline into triangles, three places in `points` for each.
std::vector<uint16_t> Triangulate(std::span<const Vector2> points);

} // namespace Engine
