#pragma once
// Skeletal animation: parser and data of `.figure` files in assets/skeletons: bones, coloured shapes attached to them,
// and animations.
//
//     unit 0.01                                      metres per unit of this file
//     rim 1.2                                        width of the dark outline of shapes
//     edge #FFC94A                                   colour of the line around the figure; dark by default
//     color cloth #4C7BD9
//     like Arthur                                    inherits bones and animations; equal names replace them
//     bone chest hip 0 12 5                          name, parent (- for none), place, angle
//     shape torso chest cloth curve -9,0 9,0 8,20 -8,20
//     shape sword hand metal- in knight,hero polygon 0,0 3,0 3,30
//     animation Attack 0.6 swing shoot               name, seconds, synonyms
//       hand turn 0:0 0.2:70 0.35:-60 0.6:0
//       event 0.35 hit
//
// A shape's outline is `polygon` or `curve` through points, `ellipse x y rx ry` or `box x y width height`. A colour is
// a name or a code; each - or + after it makes it darker or lighter. Options, in this order: `to` a second colour, at
// the lower end; `flat` without the dark outline; `soft` without outline and fading outwards; `glow` shines in the
// dark; `hidden` until an animation shows it; `in` the skins that have the shape: there it replaces shapes of the same
// name without a skin.
//
// Channels are `turn`, `move`, `size` and `show`, with keys time:value. They are eased unless the word `linear` stands
// before the keys. A shape named `shadow` lies on the ground below the figure.

#include "Engine/Animation/FigurePart.h"

namespace Engine {

// Transform of a bone relative to its parent.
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
        float Shade = 0; // steps darker (below 0) or lighter
    };
    struct Shape {
        std::string Name;
        int Bone = 0;
        Tone High, Low; // gradient from top to bottom
        bool Flat = false, Soft = false;
        bool Glow = false;   // not darkened by the light of the scene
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
        std::vector<Event> Events; // sorted by time
    };
    struct NamedColor {
        std::string Name;
        Engine::Color Value;
    };

    std::string Name; // the address it was loaded by
    float Unit = 0.01f;
    float RimWidth = 1.2f; // in units
    std::optional<Color> EdgeColor;
    std::string FirstSkin; // the default skin
    std::vector<NamedColor> Colors;
    std::vector<Bone> Bones;   // parents before children
    std::vector<Shape> Shapes; // from back to front
    std::vector<Animation> Animations;
    Rect Body;   // bounds in the rest pose, in metres
    int Top = 0; // the highest bone of the rest pose
    float TopHeight = 0;
    float Extent = 0; // radius around the foot that no animation leaves, in metres

    // The parts to draw, from back to front. An empty name is the default skin; an unknown one shows only shapes
    // without a skin.
    std::span<const FigurePart> Parts(std::string_view skin) const;
    // The whole figure in its rest pose as one part, for its shadow.
    const FigurePart& Silhouette(std::string_view skin) const;
    void MakeParts(); // call it after the last change
    // Three shades of the colour with the largest area, then the next largest ones; for debris and splashes.
    std::vector<Color> MainColors(std::string_view skin) const;

    // Finds an animation by name, ignoring case, else by a synonym contained in the name: "2_damaged" finds the one
    // with the synonym "damage".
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
    std::vector<Dress> dresses; // the last one is for unknown skins
};

// Throws Error with file and line. `others` loads the figures for `like`.
using FigureSource = std::function<std::shared_ptr<const SkeletonData>(std::string_view name)>;
SkeletonData ParseSkeleton(std::string_view text, std::string_view nameForErrors, const FigureSource& others = {});

} // namespace Engine
