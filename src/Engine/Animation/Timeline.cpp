/*
 * Reads timelines from text and plays them on an object, moving it and reporting markers. Two
 * values carry the playback: time is the position, and shown is the point up to which markers have
 * been handled. An update covers the times after shown up to and including the new position, so a
 * shown of -1 lets markers at 0 fire.
 */
#include "Engine/Animation/Timeline.h"
#include "Engine/Base/LineReader.h"
#include "Engine/Scene/Assets.h"
#include "Engine/Scene/Scene.h"

namespace Engine {

namespace {

template<class T> void InsertByTime(std::vector<T>& list, T item, float T::*time) {
    // Finds the place behind items of equal time, so these keep the order of the text.
    auto place =
        std::upper_bound(list.begin(), list.end(), item.*time, [&](float at, const T& one) { return at < one.*time; });
    list.insert(place, std::move(item));
}

} // namespace

Timeline Timeline::Parse(std::string_view text, std::string_view nameForErrors) {
    Timeline timeline;
    LineReader line(text, nameForErrors);
    while (line.Next()) {
        if (line.Take("length")) {
            // A lower limit: with a length of 3, a clip that starts at 2 and lasts 2 still extends
            // the timeline to 4.
            timeline.Length = std::max(line.Number(), timeline.Length);
        } else if (line.Take("track")) {
            timeline.Tracks.push_back({std::string(line.Word()), {}});
        } else if (line.Take("clip")) {
            if (timeline.Tracks.empty()) line.Fail("a clip stands below its track");
            // Braces evaluate from left to right, so the first number is the start and the second
            // the length.
            Clip clip{line.Number(), line.Number(), line.AtEnd() ? "" : std::string(line.Word())};
            timeline.Length = std::max(timeline.Length, clip.Start + clip.Length);
            InsertByTime(timeline.Tracks.back().Clips, std::move(clip), &Clip::Start);
        } else if (line.Take("marker")) {
            float time = line.Number();
            InsertByTime(timeline.Markers, Marker{time, std::string(line.Word())}, &Marker::Time);
            timeline.Length = std::max(timeline.Length, time);
        } else if (!timeline.Motion.Read(line)) {
            line.Fail("\"{0}\" is not known here", line.Peek());
        }
    }
    timeline.Length = std::max(timeline.Length, timeline.Motion.Length);
    return timeline;
}

const Timeline::Track* Timeline::FindTrack(std::string_view name) const {
    for (const Track& track : Tracks) {
        if (track.Name == name) return &track;
    }
    return nullptr;
}

std::shared_ptr<const Timeline> TimelinePlayer::Data() {
    if (!data && !Address.empty()) data = Assets::Load<Timeline>(Address).Wait();
    return data;
}

void TimelinePlayer::SetData(std::shared_ptr<const Timeline> newData) {
    // Comes first, so that listeners of Stopped still find the old data.
    Stop();
    data = std::move(newData);
}

void TimelinePlayer::Play() {
    if (!Data()) return;
    // Starts over from the end; anywhere else it continues.
    if (time >= data->Length) SetTime(0);
    playing = active = true;
}

void TimelinePlayer::Stop() {
    SetTime(0);
    playing = false;
    // The flag is cleared before the event, so a listener that calls Stop doesn't fire it again.
    if (std::exchange(active, false)) Stopped.Fire();
}

void TimelinePlayer::SetTime(float seconds) {
    time = std::max(data ? std::min(seconds, data->Length) : seconds, 0.0f);
    shown = time > 0 ? time : -1; // markers that are skipped don't fire; those at 0 do
}

void TimelinePlayer::Evaluate() {
    if (Data()) motion.Show(Owner(), data->Motion, time, shown);
}

void TimelinePlayer::OnEnable() {
    if (!PlaysOnEnable) return;
    Play();
    if (data) motion.Show(Owner(), data->Motion, 0, 0); // the object is drawn before its first Update
}

void TimelinePlayer::OnDisable() { Stop(); }

void TimelinePlayer::Update() {
    if (!playing) return;
    std::shared_ptr<const Timeline> playingData = data; // a listener may replace it
    float length = playingData->Length, from = shown;
    time += Unscaled ? Scene::UnscaledDelta() : Scene::Delta();
    bool ends = time >= length;
    float to = std::min(time, length);
    // Moves the object before the markers fire, so that listeners find it at the new time.
    motion.Show(Owner(), playingData->Motion, to, from);
    shown = to;
    for (const Timeline::Marker& marker : playingData->Markers) {
        // From 0.9 to 1.1, a marker at 1.1 fires and one at 0.9 doesn't, as the previous update
        // had it.
        if (marker.Time > from && marker.Time <= to) Passed.Fire(marker);
        if (!playing || shown != to) return; // a listener stopped it or changed the time
    }
    if (!ends) return;
    if (Loops && length > 0) {
        // With a length of 2, a time of 2.3 becomes 0.3, and the next update fires the markers
        // from 0 on. A length of 0 can't be wrapped and ends instead.
        time = std::fmod(time, length);
        shown = -1;
        return;
    }
    time = length;
    // Cleared before Stopped fires, so that a listener may call Play again, which starts at 0.
    playing = false;
    if (std::exchange(active, false)) Stopped.Fire();
}

} // namespace Engine
