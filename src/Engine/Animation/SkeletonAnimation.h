#pragma once
// Animation tracks of a figure: queueing, blending and events. It also runs when nobody looks; SkeletonPose computes
// the picture.

#include "Engine/Animation/Skeleton.h"
#include "Engine/Async/Event.h"

namespace Engine {

// One animation on a track, from Set or Queue until another one replaces it. Safe to keep.
class TrackEntry {
public:
    std::string Name;
    std::shared_ptr<const SkeletonData::Animation> Animation; // null: the rest pose
    int Track = 0;
    bool Loop = false;
    float TimeScale = 1;
    float MixDuration = 0; // seconds of blending from the previous pose
    float MixTime = 0;
    float TrackTime = 0; // seconds played, including all loops
    float Delay = 0;     // for a queued entry: track time of the previous one at which this one starts
    bool Begun = false;

    // Stretches the part before the first event to that many seconds, so that an attack's warning lasts as long as its
    // ability says.
    void WarnFor(float seconds);

    // Fired at the end, and at the end of each loop.
    Event<TrackEntry&> Completed;
    // Fired exactly once, when the entry is over: it reached its end without looping, was replaced, or was cleared,
    // even while it was still queued.
    Event<TrackEntry&> Ended;
    bool HasEnded = false;

    float Duration() const { return Animation ? Animation->Duration : 0; }
    float AnimationTime() const;
    bool IsComplete() const { return !Loop && TrackTime >= Duration(); }
    float TimeAfter(float delta) const; // the track time after `delta` seconds

private:
    float warningEnd = 0, warningSpeed = 1;
};

class SkeletonAnimation {
public:
    // Ends all tracks and fires Rebuilt.
    void SetData(std::shared_ptr<const SkeletonData> data);
    const std::shared_ptr<const SkeletonData>& Data() const { return data; }

    // An animation that the figure lacks is logged and completes in the next frame, so that code waiting for it
    // continues.
    std::shared_ptr<TrackEntry> Set(int track, std::string_view animation, bool loop);
    // Appends to the track. `delay` is the time from the start of the previous animation; 0 or less counts from its
    // end, or from the end of its current loop.
    std::shared_ptr<TrackEntry> Queue(int track, std::string_view animation, bool loop, float delay = 0);
    // Blends to the rest pose and clears the track.
    std::shared_ptr<TrackEntry> SetEmpty(int track, float mixDuration);
    std::shared_ptr<TrackEntry> QueueEmpty(int track, float mixDuration, float delay = 0);
    void Clear(int track);
    void ClearAll();
    // The next animation starts without blending from the previous pose.
    void ResetPose() { ++poseNumber; }

    std::shared_ptr<TrackEntry> Current(int track) const; // or null
    int TrackCount() const { return static_cast<int>(tracks.size()); }
    uint32_t PoseNumber() const { return poseNumber; }

    void Update(float delta);

    float TimeScale = 1;
    Event<TrackEntry&> Completed;                    // for any entry, after the entry's own event
    Event<TrackEntry&, const std::string&> Happened; // events defined in the animations
    Event<> Rebuilt;

private:
    struct TrackState {
        std::shared_ptr<TrackEntry> Current;
        std::vector<std::shared_ptr<TrackEntry>> Queue;
    };
    std::shared_ptr<TrackEntry> MakeEntry(int track, std::string_view animation, bool loop) const;
    TrackState& Track(int track);
    void Advance(size_t track, float delta);
    bool Play(const std::shared_ptr<TrackEntry>& entry, float until);
    // Clears the track, then sets an entry or null.
    void Replace(int track, std::shared_ptr<TrackEntry> entry);
    static void End(const std::shared_ptr<TrackEntry>& entry);
    static void End(const TrackState& track);

    std::shared_ptr<const SkeletonData> data;
    std::vector<TrackState> tracks;
    uint32_t poseNumber = 1;
};

} // namespace Engine
