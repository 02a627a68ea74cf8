#pragma once
// Cut-scene timeline: the opening story, the entrance of a boss. Its tracks name clips and markers; the game jumps
// between clips and is told when the timeline ends.
//
//     length 6
//     track MarkerTrack
//     clip 0 2 first                        start, length, name
//     clip 2 4 second
//     marker 2.5 thunder
//     fade panel2 2:0 2.4:1                 any track of Motion.h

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
        std::vector<Clip> Clips; // sorted by time
    };
    struct Marker {
        float Time = 0;
        std::string Name;
    };
    float Length = 0;
    std::vector<Track> Tracks;
    std::vector<Marker> Markers; // sorted by time
    Engine::Motion Motion;

    const Track* FindTrack(std::string_view name) const; // null when there is none
    static Timeline Parse(std::string_view text, std::string_view nameForErrors);
};

// Plays a timeline on its object and the objects below it.
class TimelinePlayer : public Component {
public:
    std::string Address;
    bool PlaysOnEnable = false, Loops = false, Unscaled = false;
    REFLECT(TimelinePlayer, Address, PlaysOnEnable, Loops, Unscaled)

    std::shared_ptr<const Timeline> Data(); // null without an address
    void SetData(std::shared_ptr<const Timeline> data);

    void Play(); // continues; starts again when it is at the end
    void Stop(); // back to the start; fires Stopped if it was playing
    void Pause() { playing = false; }
    bool IsPlaying() const { return playing; }
    float Time() const { return time; }
    void SetTime(float seconds); // shown with the next frame, or by Evaluate
    void Evaluate();             // shows the current time at once

    Event<> Stopped; // fired at the end, by Stop, and when the object is disabled
    Event<const Timeline::Marker&> Passed;

    void OnEnable() override;
    void OnDisable() override;
    void Update() override;

private:
    std::shared_ptr<const Timeline> data;
    MotionPlayer motion;
    float time = 0, shown = -1;
    bool playing = false, active = false; // active: played and not stopped; it may be paused
};

} // namespace Engine
