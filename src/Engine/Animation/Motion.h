#pragma once
// Keyframe tracks (fade, scale, move, turn, show, play), one a line. Timelines and animators consist of them.
//
//     fade  panel 0:0 0.2:1
//     scale panel 0:0.8 0.2:1.05 0.3:1      relative to its scale at rest
//     move  icon 0:0,40 0.3:0,0             relative to its place at rest
//     turn  icon 0:0 0.3:360                degrees about z, or x,y,z
//     show  star 0:0 0.3:1
//     play  hero 0.5:Attack 1:Idle+         animations of a figure; with a + they loop
//
// The second word is a path from the animated object, or . for the object itself. Keys are time:value, with easing
// between them.

#include "Engine/Scene/Object.h"

namespace Engine {

class LineReader;

struct Motion {
    enum EKind : uint8_t { Fade, Scale, Move, Turn, Show, Play };
    struct Channel {
        EKind Kind = Fade;
        std::string Path;
        std::vector<float> Times;
        std::vector<Vector3> Values;
        std::vector<std::string> Names; // animations, for Play
    };
    std::vector<Channel> Channels;
    float Length = 0; // time of the last key

    // Reads one line. Returns false, without consuming it, when it isn't a motion track.
    bool Read(LineReader& line);
};

// Applies tracks to an object, and remembers the rest pose of the objects below it.
class MotionPlayer {
public:
    // Shows the state at `time`. Animations of `play` with keys between `before` and `time` start; before = -1 includes
    // those at 0. `weight` below 1 blends with the current state.
    void Show(Object& root, const Motion& motion, float time, float before, float weight = 1);

private:
    struct Rest {
        Ref<Object> Target;
        Vector3 Position, Scale, Euler;
    };
    const Rest& RestOf(Object& object);
    std::vector<Rest> rests;
};

// The opacity of an object: the member "Alpha" of one of its components, else the alpha of a member "Color" or "Tint";
// null when there is none.
float* OpacityOf(Object& object);

} // namespace Engine
