#pragma once
// A scene that plays by itself: the opening story, a boss's entrance. Its tracks say when what is on; whoever directs
// the game jumps from clip to clip and hears when it is over.
//
//     length 6
//     track MarkerTrack
//     clip 0 2 first                        start, length, name
//     clip 2 4 second
//     marker 2.5 thunder
//     fade panel2 2:0 2.4:1                 all that Motion.h knows

#include "Engine/Animation/Motion.h"
#include "Engine/Async/Event.h"

namespace Engine {

struct Timeline {
    struct Clip {
        float Start = 0, Length = 0;
        std::string Name;
    };
    struct Track {
        std::string Name;
        std::vector<Clip> Clips; // in order of time
    };
    struct Marker {
        float Time = 0;
        std::string Name;
    };
    float Length = 0;
    std::vector<Track> Tracks;
    std::vector<Marker> Markers; // in order of time
    Engine::Motion Motion;

    const Track* FindTrack(std::string_view name) const; // null when there is none
    static Timeline Parse(std::string_view text, std::string_view nameForErrors);
};

// Plays a timeline with the objects below its own.
class TimelinePlayer : public Component {
public:
    std::string Address;
    bool PlaysOnEnable = false, Loops = false, Unscaled = false;
    REFLECT(TimelinePlayer, Address, PlaysOnEnable, Loops, Unscaled)

    std::shared_ptr<const Timeline> Data(); // null without an address
    void SetData(std::shared_ptr<const Timeline> data);

    void Play(); // from where it stands, or from the start when it stands at the end
    void Stop(); // back to the start; tells Stopped if it was playing
    void Pause() { playing = false; }
    bool IsPlaying() const { return playing; }
    float Time() const { return time; }
    void SetTime(float seconds); // shows with the next frame, or with Evaluate
    void Evaluate();             // shows this moment at once

    Event<> Stopped; // at its end, or by Stop, or because its object was switched off
    Event<const Timeline::Marker&> Passed;

    void OnEnable() override;
    void OnDisable() override;
    void Update() override;

private:
    std::shared_ptr<const Timeline> data;
    MotionPlayer motion;
    float time = 0, shown = -1;
    bool playing = false, active = false; // active: played and not yet stopped, though perhaps paused
};

} // namespace Engine
