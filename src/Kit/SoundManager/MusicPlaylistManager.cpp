/*
 * Crossfades between two sources so that the music with the highest priority is heard. Requests
 * stay sorted in contexts, highest first, and the base plays while that list is empty. A change to
 * what should play ends in PlayTop, which compares Top with the active source and swaps the two
 * sources when the clip differs. Fade governs a source's volume: starting one ends the fade before
 * it.
 */
#include "Kit/SoundManager/MusicPlaylistManager.h"

#include "Engine/Scene/Assets.h"

namespace Kit {

MusicPlaylistManager::~MusicPlaylistManager() {
    for (AudioSource* source : {active.Get(), inactive.Get()}) {
        if (source) source->Owner().Destroy();
    }
}

// Two sources for the whole run; they survive scene changes.
void MusicPlaylistManager::CreateSources() {
    for (Ref<AudioSource>* source : {&active, &inactive}) {
        if (*source) continue;
        Object& object = Object::Create("Music");
        object.KeepThroughLoads();
        *source = object.Add<AudioSource>();
        (*source)->Loop = true;
        (*source)->Volume = 0;
    }
}

// ---- What plays

MusicPlaylistManager::Entries::iterator MusicPlaylistManager::Find(std::string_view id) {
    return std::find_if(contexts.begin(), contexts.end(), [&](const BgmContextEntry& entry) { return entry.Id == id; });
}

// Moves one changed entry to its place, and needs the others sorted. Equal priorities aren't
// swapped, so a new entry, which starts at the end, waits behind an older one of the same
// priority.
void MusicPlaylistManager::Resort(Entries::iterator entry) {
    for (; entry != contexts.begin() && entry->Priority > std::prev(entry)->Priority; --entry)
        std::swap(*entry, *std::prev(entry));
    for (; std::next(entry) != contexts.end() && entry->Priority < std::next(entry)->Priority; ++entry)
        std::swap(*entry, *std::next(entry));
}

const MusicPlaylistManager::BgmContextEntry* MusicPlaylistManager::Top() const {
    return !contexts.empty() ? &contexts.front() : base ? &*base : nullptr;
}

void MusicPlaylistManager::SetBaseBGM(std::string_view name) {
    auto clip = Assets::Load<AudioClip>(name).Result();
    if (!clip) return;
    base = {std::string(name), clip};
    // While contexts exist the base is only stored; it is heard when the last of them is removed.
    if (contexts.empty()) PlayTop();
}

void MusicPlaylistManager::PushContextBGM(std::string_view name, int priority, float fadeSeconds, float volumeScale) {
    auto clip = Assets::Load<AudioClip>(name).Result();
    if (!clip) return;
    // A name has one entry at most: pushing it again updates that entry.
    auto entry = Find(name);
    if (entry == contexts.end()) entry = contexts.insert(entry, {std::string(name), nullptr, priority});
    entry->Clip = clip;
    entry->Priority = priority;
    entry->Volume = volumeScale;
    entry->FadeSeconds = fadeSeconds;
    Resort(entry);
    PlayTop(fadeSeconds);
}

void MusicPlaylistManager::RemoveContextBGM(std::string_view id, float fadeSeconds) {
    auto entry = Find(id);
    if (entry == contexts.end()) return;
    contexts.erase(entry);
    PlayTop(fadeSeconds);
}

void MusicPlaylistManager::RemoveAllContextBGM(float fadeSeconds) {
    if (contexts.empty()) return;
    contexts.clear();
    PlayTop(fadeSeconds);
}

void MusicPlaylistManager::AdjustContextPriority(std::string_view id, int newPriority) {
    auto entry = Find(id);
    if (entry == contexts.end()) return;
    // Zero or less removes the entry, with its own fade time.
    if (newPriority <= 0) return RemoveContextBGM(id, entry->FadeSeconds);
    entry->Priority = newPriority;
    Resort(entry);
    PlayTop();
}

void MusicPlaylistManager::PlayTop(float fadeSeconds) {
    CreateSources();
    const BgmContextEntry* top = Top();
    if (!top) return FadeOut(*active, 0.5f);
    if (fadeSeconds < 0) fadeSeconds = top->FadeSeconds;
    // Example: A plays and B is pushed: the sources swap, A fades out and B starts at 0. If B is
    // removed halfway, they swap back, and A, still playing, rises from its current volume without
    // a restart.
    if (active->Clip != top->Clip || !active->IsPlaying()) {
        std::swap(active, inactive);
        FadeOut(*inactive, fadeSeconds);
    }
    if (active->Clip != top->Clip || !active->IsPlaying()) { // otherwise it is still fading out, and fades in again
        // This source may still be fading out an older track, which a third one within the same
        // fade cuts off.
        active->Stop();
        active->Clip = top->Clip;
        active->Volume = 0;
        active->Play();
    }
    Fade(*active, top->Volume * globalVolume, fadeSeconds);
}

// ---- How it sounds

// Starts at the current volume, so that interrupting a fade causes no jump.
Tween MusicPlaylistManager::Fade(AudioSource& source, float to, float seconds) {
    // An earlier fade-out left running would pull the volume down and finally stop the source.
    Tweens::Kill(&source);
    return Tween::Float(source.Volume, to, seconds, [&source](float volume) { source.Volume = volume; })
        .SetEase(Ease::Linear)
        .SetUnscaled()
        .SetTarget(&source)
        .SetOwner(Ref<AudioSource>(source));
}

void MusicPlaylistManager::FadeOut(AudioSource& source, float seconds) {
    Fade(source, 0, seconds).OnComplete([&source] { source.Stop(); });
}

void MusicPlaylistManager::UpdateVolume(float volume) {
    globalVolume = volume;
    // Only the active source is adjusted; the other one is on its way to silence.
    if (const BgmContextEntry* top = Top(); top && IsPlaying()) Fade(*active, top->Volume * globalVolume, 0.2f);
}

// Contexts and base are kept, so the next PlayTop starts the music again.
void MusicPlaylistManager::Stop() {
    for (AudioSource* source : {active.Get(), inactive.Get()}) {
        if (!source) continue;
        Tweens::Kill(source);
        source->Stop();
        source->Volume = 0;
    }
}

void MusicPlaylistManager::Pause() {
    for (AudioSource* source : {active.Get(), inactive.Get()}) {
        if (source) source->Pause();
    }
}

void MusicPlaylistManager::Resume() {
    for (AudioSource* source : {active.Get(), inactive.Get()}) {
        if (source) source->UnPause();
    }
}

void MusicPlaylistManager::SetTime(float seconds) {
    if (active) active->SetTime(seconds);
}

// Set on both sources, so that the next swap doesn't lose it; they are created first, so that it
// also holds before any music.
void MusicPlaylistManager::SetPitch(float pitch) {
    CreateSources();
    active->Pitch = inactive->Pitch = pitch;
}

void MusicPlaylistManager::SetLoop(bool loop) {
    CreateSources();
    active->Loop = inactive->Loop = loop;
}

} // namespace Kit
