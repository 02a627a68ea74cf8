#pragma once
// What happens to an object and to those below it over time, written in a line for each: how a popup comes in, what a
// cut scene shows. Timelines and animators are made of it.
//
//     fade  panel 0:0 0.2:1
//     scale panel 0:0.8 0.2:1.05 0.3:1      of the scale that it has at rest
//     move  icon 0:0,40 0.3:0,0             away from where it is at rest
//     turn  icon 0:0 0.3:360                degrees about z, or x,y,z
//     show  star 0:0 0.3:1
//     play  hero 0.5:Attack 1:Idle+         animations of a figure; with a + they loop
//
// The second word is a path from the object that is moved, or . for itself. Keys are time:value and ease into each
// other.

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
        std::vector<std::string> Names; // for Play
    };
    std::vector<Channel> Channels;
    float Length = 0; // the last key

    // False when the line is about something else; then it is left as it was.
    bool Read(LineReader& line);
};

// Moves one object, and remembers how it and those below stood at rest.
class MotionPlayer {
public:
    // Shows a moment. What `play` names between `before` and `time` begins; -1 = from the start on. A weight below 1
    // goes only a part of the way from what is seen now.
    void Show(Object& root, const Motion& motion, float time, float before, float weight = 1);

private:
    struct Rest {
        Ref<Object> Target;
        Vector3 Position, Scale, Euler;
    };
    const Rest& RestOf(Object& object);
    std::vector<Rest> rests;
};

// How visible an object is: the "Alpha" of one of its components, else the opacity of a "Color" or "Tint"; null when
// there is neither.
float* OpacityOf(Object& object);

} // namespace Engine
