#pragma once
// The build of a figure: bones, coloured shapes that hang on them, and animations that move them. Written as text, a
// line for each thing, under assets/skeletons:
//
//     unit 0.01                                      metres for each unit of this file
//     rim 1.2                                        width of the dark rim around shapes
//     edge #FFC94A                                   the line round the whole figure, dark where nothing is said
//     color cloth #4C7BD9
//     like Arthur                                    his bones and movements; lines of the same name replace them
//     bone chest hip 0 12 5                          name, parent (- for none), place, angle
//     shape torso chest cloth curve -9,0 9,0 8,20 -8,20
//     shape sword hand metal- in knight,hero polygon 0,0 3,0 3,30
//     animation Attack 0.6 swing shoot               name, seconds, words that also mean it
//       hand turn 0:0 0.2:70 0.35:-60 0.6:0
//       event 0.35 hit
//
// A shape's outline is `polygon` or `curve` through points, `ellipse x y rx ry` or `box x y width height`. A colour is
// a name or a code; each - or + after it makes it darker or lighter. Then, in this order: `to` a second colour, at its
// lower end; `flat` leaves out the dark rim; `soft` has none either, and fades outwards, as light does; `glow` shines in
// the dark; `hidden` is there only while an animation shows it; `in` names the skins that show the shape, which then
// takes the place of shapes of the same name without a skin.
//
// Channels are `turn`, `move`, `size` and `show`, with keys time:value; they ease from key to key unless the word
// `linear` stands before them. A shape named `shadow` lies on the ground below the figure.

#include "Engine/Animation/FigurePart.h"

namespace Engine {

// How a bone stands in its parent.
struct BonePose {
    Vector2 Position;
    float Angle = 0;
    Vector2 Scale{1, 1};

    Placement Place() const {
        float sine = std::sin(Angle * DegToRad), cosine = std::cos(Angle * DegToRad);
        return {Vector2{cosine, sine} * Scale.x, Vector2{-sine, cosine} * Scale.y, Position};
    }
};

struct SkeletonData {
    struct Bone {
        std::string Name;
        int Parent = -1;
        BonePose SetUp;
    };
    struct Tone {
        int Color = 0;
        float Shade = 0; // steps to dark (below 0) or light
    };
    struct Shape {
        std::string Name;
        int Bone = 0;
        Tone High, Low; // from its top to its bottom
        bool Flat = false, Soft = false;
        bool Glow = false;   // shines by itself, in the dark, too
        bool Hidden = false; // until an animation shows it
        std::vector<std::string> Skins;
        std::vector<Vector2> Points;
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
    Rect Body;   // that it covers as it was built, in metres
    int Top = 0; // the bone that was built highest
    float TopHeight = 0;

    // What to draw of it, from back to front. An unknown skin is none; an empty name is the first one.
    std::span<const FigurePart> Parts(std::string_view skin) const;
    // All of it as one part, as it was built, for the shadow that it throws.
    const FigurePart& Silhouette(std::string_view skin) const;
    void MakeParts(); // after the last change
    // For what it leaves behind: three tones of its largest shape, and those of the next largest ones.
    std::vector<Color> MainColors(std::string_view skin) const;

    // By its name in any case, else by a word that its name holds: "2_damaged" finds the animation that knows "damage".
    const Animation* Find(std::string_view animation) const;
    bool Has(std::string_view animation) const { return Find(animation); }
    float Duration(std::string_view animation) const; // 0 when there is none
    bool HasSkin(std::string_view skin) const;
    std::vector<std::string> Skins() const;

private:
    struct Dress {
        std::string Skin;
        std::vector<FigurePart> Parts;
        FigurePart Silhouette;
    };
    const Dress& FindDress(std::string_view skin) const;
    std::vector<Dress> dresses; // the last one is for no skin
};

// Throws Error with file and line. `others` finds the figures that this one is like.
using FigureSource = std::function<std::shared_ptr<const SkeletonData>(std::string_view name)>;
SkeletonData ParseSkeleton(std::string_view text, std::string_view nameForErrors, const FigureSource& others = {});

} // namespace Engine
