#pragma once
// What a figure is doing: animations on tracks, one after the other, mixed into each other. It keeps time and tells
// what happens, whether anybody looks or not; SkeletonPose makes the picture of it.

#include "Engine/Animation/Skeleton.h"
#include "Engine/Async/Event.h"

namespace Engine {

// One animation on a track, from when it was asked for until another takes its place. Who plays it may keep it.
class TrackEntry {
public:
    std::string Name;
    std::shared_ptr<const SkeletonData::Animation> Animation; // none: the figure stands as it was built
    int Track = 0;
    bool Loop = false;
    float TimeScale = 1;
    float MixDuration = 0; // seconds until the pose before has faded
    float MixTime = 0;
    float TrackTime = 0; // seconds played, all loops together
    float Delay = 0;     // while it is queued: the track time of the one before at which it takes over
    bool Begun = false;

    // A warning lasts as long as the ability says: what comes before the first event takes so many seconds, however
    // long it was drawn.
    void WarnFor(float seconds);

    // At the end, or at the end of each loop.
    Event<TrackEntry&> Completed;
    // Once, after which nobody need wait any longer: it has completed and does not loop, or another animation took its
    // place, or its track was cleared. Also when its turn never came.
    Event<TrackEntry&> Ended;
    bool HasEnded = false;

    float Duration() const { return Animation ? Animation->Duration : 0; }
    float AnimationTime() const;
    bool IsComplete() const { return !Loop && TrackTime >= Duration(); }
    float TimeAfter(float delta) const; // the track time that it will have

private:
    float warningEnd = 0, warningSpeed = 1;
};

class SkeletonAnimation {
public:
    // Ends all tracks; Rebuilt tells of it.
    void SetData(std::shared_ptr<const SkeletonData> data);
    const std::shared_ptr<const SkeletonData>& Data() const { return data; }

    // An animation that the figure lacks is logged, and completes with the next frame: whoever waits for it goes on.
    std::shared_ptr<TrackEntry> Set(int track, std::string_view animation, bool loop);
    // After those before it. `delay` counts from the start of the one before; at 0 or less from its end, or the end of
    // the loop it is in.
    std::shared_ptr<TrackEntry> Queue(int track, std::string_view animation, bool loop, float delay = 0);
    // Fades to the figure as it was built, and clears the track.
    std::shared_ptr<TrackEntry> SetEmpty(int track, float mixDuration);
    std::shared_ptr<TrackEntry> QueueEmpty(int track, float mixDuration, float delay = 0);
    void Clear(int track);
    void ClearAll();
    // The next animation does not mix with what was shown before.
    void ResetPose() { ++poseNumber; }

    std::shared_ptr<TrackEntry> Current(int track) const; // or null
    int TrackCount() const { return static_cast<int>(tracks.size()); }
    uint32_t PoseNumber() const { return poseNumber; }

    void Update(float delta);

    float TimeScale = 1;
    Event<TrackEntry&> Completed;                    // of any entry, after its own
    Event<TrackEntry&, const std::string&> Happened; // the events that stand in the animations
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
    // Puts an entry, or nothing, in the place of all that is on the track.
    void Replace(int track, std::shared_ptr<TrackEntry> entry);
    static void End(const std::shared_ptr<TrackEntry>& entry);
    static void End(const TrackState& track);

    std::shared_ptr<const SkeletonData> data;
    std::vector<TrackState> tracks;
    uint32_t poseNumber = 1;
};

} // namespace Engine
