/*
 * Plays the animations of a figure on numbered tracks, each with a current entry and a queue. Set
 * and SetEmpty replace what a track holds, Queue and QueueEmpty append to it. Update passes time
 * to Advance, which lets Play move the current entry and then hands over to the next one when its
 * moment has come. Play fires events and completions in order of time. Listeners may change tracks
 * during these calls, so new state is put in place before an ending is told, and the code checks
 * afterwards whether it still holds.
 */
#include "Engine/Animation/SkeletonAnimation.h"
#include "Engine/Base/Log.h"

namespace Engine {

float TrackEntry::AnimationTime() const {
    float duration = Duration();
    if (duration <= 0) return 0;
    // With a duration of 1, a track time of 2.5 is 0.5 in a loop and stays at 1 otherwise.
    return Loop ? std::fmod(TrackTime, duration) : std::min(TrackTime, duration);
}

// Stretches or shortens the stretch before the first event so that it lasts `seconds`. A first
// event at 0.35 and 0.7 seconds give a speed of 0.5.
void TrackEntry::WarnFor(float seconds) {
    if (!Animation || Animation->Events.empty()) return;
    warningEnd = Animation->Events.front().Time;
    warningSpeed = warningEnd / std::max(seconds, 0.001f);
}

float TrackEntry::TimeAfter(float delta) const {
    delta *= TimeScale;
    // Waiting entries and those past the first event run at normal speed. This also keeps the
    // division below away from a speed of 0, which WarnFor sets for an event at time 0.
    if (TrackTime < 0 || TrackTime >= warningEnd) return TrackTime + delta;
    // The time still needed to reach the first event. With its time at 0.35 and a speed of 0.5,
    // 0.7 is left from the start: a delta of 0.1 leads to 0.05, and one of 0.8 to 0.35 + 0.1 =
    // 0.45.
    float left = (warningEnd - TrackTime) / warningSpeed;
    return delta < left ? TrackTime + delta * warningSpeed : warningEnd + delta - left;
}

void SkeletonAnimation::SetData(std::shared_ptr<const SkeletonData> newData) {
    // The old entries are set aside and ended last, so their listeners already see the new figure
    // and can start its animations.
    auto before = std::exchange(tracks, std::vector<TrackState>(tracks.size()));
    ResetPose();
    data = std::move(newData);
    Rebuilt.Fire();
    for (const TrackState& track : before) End(track);
}

SkeletonAnimation::TrackState& SkeletonAnimation::Track(int track) {
    size_t index = static_cast<size_t>(std::max(track, 0));
    if (index >= tracks.size()) tracks.resize(index + 1);
    // The reference holds only until the list of tracks grows again.
    return tracks[index];
}

std::shared_ptr<TrackEntry> SkeletonAnimation::MakeEntry(int track, std::string_view animation, bool loop) const {
    auto entry = std::make_shared<TrackEntry>();
    entry->Name = animation;
    entry->Track = std::max(track, 0);
    if (data) entry->Animation = {data, data->Find(animation)};
    // A missing animation doesn't loop, so that it can complete and end once.
    entry->Loop = loop && entry->Animation;
    if (!entry->Animation) {
        Log::Warning("The figure \"{0}\" has no animation \"{1}\"", data ? std::string_view(data->Name) : "",
                     animation);
    }
    return entry;
}

void SkeletonAnimation::End(const std::shared_ptr<TrackEntry>& entry) {
    // The mark is set before listeners are called. An entry can come here several times, on
    // completing and on being replaced, yet fires Ended once.
    if (entry && !std::exchange(entry->HasEnded, true)) entry->Ended.Fire(*entry);
}

void SkeletonAnimation::End(const TrackState& track) {
    End(track.Current);
    // Waiting entries end too, even though they never began.
    for (const auto& waiting : track.Queue) End(waiting);
}

void SkeletonAnimation::Replace(int track, std::shared_ptr<TrackEntry> entry) {
    // A listener of Ended may set the next animation at once.
    End(std::exchange(Track(track), TrackState{std::move(entry), {}}));
}

std::shared_ptr<TrackEntry> SkeletonAnimation::Set(int track, std::string_view animation, bool loop) {
    auto entry = MakeEntry(track, animation, loop);
    Replace(track, entry);
    return entry;
}

std::shared_ptr<TrackEntry> SkeletonAnimation::Queue(int track, std::string_view animation, bool loop, float delay) {
    auto entry = MakeEntry(track, animation, loop);
    entry->Delay = delay;
    TrackState& state = Track(track);
    if (state.Current) {
        state.Queue.push_back(entry);
    } else {
        state.Current = entry;
        // Nothing to wait for, so the entry is current at once and counts up to its start: a delay
        // of 0.5 begins at -0.5.
        entry->TrackTime = -std::max(delay, 0.0f);
    }
    return entry;
}

std::shared_ptr<TrackEntry> SkeletonAnimation::SetEmpty(int track, float mixDuration) {
    auto entry = std::make_shared<TrackEntry>();
    entry->Track = std::max(track, 0);
    entry->MixDuration = mixDuration;
    Replace(track, entry);
    return entry;
}

std::shared_ptr<TrackEntry> SkeletonAnimation::QueueEmpty(int track, float mixDuration, float delay) {
    TrackState& state = Track(track);
    if (!state.Current) return SetEmpty(track, mixDuration);
    auto entry = std::make_shared<TrackEntry>();
    entry->Track = std::max(track, 0);
    entry->MixDuration = mixDuration;
    entry->Delay = delay;
    state.Queue.push_back(entry);
    return entry;
}

void SkeletonAnimation::Clear(int track) {
    if (track >= 0 && track < TrackCount()) Replace(track, nullptr);
}

void SkeletonAnimation::ClearAll() {
    for (const TrackState& track : std::exchange(tracks, std::vector<TrackState>(tracks.size()))) End(track);
}

std::shared_ptr<TrackEntry> SkeletonAnimation::Current(int track) const {
    return track >= 0 && track < TrackCount() ? tracks[static_cast<size_t>(track)].Current : nullptr;
}

void SkeletonAnimation::Update(float delta) {
    // Listeners may add tracks.
    for (size_t i = 0; i < tracks.size(); ++i) {
        // This scale is for the whole figure; TimeAfter applies that of the entry on top.
        if (tracks[i].Current) Advance(i, delta * TimeScale);
    }
}

void SkeletonAnimation::Advance(size_t track, float delta) {
    // A long frame can pass through several short animations.
    for (int guard = 0; guard < 1000; ++guard) {
        // A copy, which keeps the entry alive when a listener replaces it.
        std::shared_ptr<TrackEntry> entry = tracks[track].Current;
        entry->MixTime += delta;
        float until = entry->TimeAfter(delta);
        std::shared_ptr<TrackEntry> next = tracks[track].Queue.empty() ? nullptr : tracks[track].Queue.front();
        float end = std::numeric_limits<float>::infinity();
        if (next) {
            // A positive delay counts from the start of the current entry; zero or less counts
            // from the end of its running loop. For a loop of 1 second at 2.3, a delay of 0 gives
            // 3 and -0.2 gives 2.8.
            end = next->Delay;
            if (end <= 0) {
                float duration = entry->Animation ? entry->Duration() : entry->MixDuration;
                float loops = entry->Loop && duration > 0 ? std::max(1.0f, std::ceil(entry->TrackTime / duration)) : 1;
                end = std::max(duration * loops + end, 0.0f);
            }
        }
        // Stops at the handover, but never goes back when that moment has already passed.
        if (!Play(entry, std::min(until, std::max(end, entry->TrackTime)))) return;
        if (until < end) {
            // An empty entry removes itself when the blending is over.
            if (!entry->Animation && entry->Name.empty() && entry->MixTime >= entry->MixDuration)
                Replace(static_cast<int>(track), nullptr);
            return;
        }
        // An entry queued by a listener in the last moment starts in the next frame.
        if (!next || tracks[track].Queue.empty() || tracks[track].Queue.front() != next) return;
        tracks[track].Queue.erase(tracks[track].Queue.begin());
        // In place before the old entry ends, so a listener of Ended can replace it; the check
        // below notices that.
        tracks[track].Current = next;
        End(entry);
        if (tracks[track].Current != next) return;
        // The rest of the frame goes to the next entry, with the old scale taken out: 0.2 left
        // over at a scale of 2 is 0.1.
        delta = entry->TimeScale > 0 ? (until - end) / entry->TimeScale : 0;
    }
}

// Advances an entry to a track time and fires all events on the way. Returns false when a listener has replaced it.
bool SkeletonAnimation::Play(const std::shared_ptr<TrackEntry>& entry, float until) {
    size_t track = static_cast<size_t>(entry->Track);
    auto current = [&] { return track < tracks.size() && tracks[track].Current == entry; };
    float from = entry->TrackTime, duration = entry->Duration();
    // A listener may change the time.
    auto tell = [&](float time, auto&& what) {
        entry->TrackTime = time;
        what();
        return current() && entry->TrackTime == time;
    };
    // Begun stays unset here, so an event at 0 still fires on the first step that moves.
    if (until < 0 || (until == from && duration > 0)) { // still queued, or frozen
        entry->TrackTime = until;
        return true;
    }
    bool fresh = !std::exchange(entry->Begun, true);
    auto complete = [&] {
        entry->Completed.Fire(*entry);
        Completed.Fire(*entry);
        // An entry without a loop ends here, though it stays current and holds its last pose until
        // something follows.
        if (!entry->Loop) End(entry);
    };
    if (duration <= 0) {
        // A missing animation completes at once; an empty one never does.
        if (fresh && !entry->Name.empty()) return tell(until, complete);
        entry->TrackTime = until;
        return true;
    }
    if (!entry->Loop && from >= duration) {
        entry->TrackTime = until;
        return true;
    }
    // Start of the loop that contains `from`: 2 for 2.3 with a duration of 1.
    float begin = entry->Loop ? std::floor(std::max(from, 0.0f) / duration) * duration : 0;
    while (true) {
        for (const SkeletonData::Event& event : entry->Animation->Events) {
            float at = begin + event.Time;
            // Events at `from` itself were fired by the last step, so they count only on the very
            // first one; those at `until` are included.
            if ((at <= from && !(fresh && at == from)) || at > until) continue;
            if (!tell(at, [&] { Happened.Fire(*entry, event.Name); })) return false;
        }
        float end = begin + duration;
        if (until < end) break;
        if (end > from && !tell(end, complete)) return false;
        if (!entry->Loop) break;
        // A step from 0.9 to 2.1 with a duration of 1 thus completes at 1 and at 2, with the
        // events of each round before its completion.
        begin = end;
    }
    entry->TrackTime = until;
    return true;
}

} // namespace Engine
