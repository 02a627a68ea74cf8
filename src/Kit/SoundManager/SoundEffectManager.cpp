/*
 * Plays sounds through a pool that grows on demand: a source that has stopped playing is reused,
 * and a new one is made only when all are busy. One-shots are started and forgotten. Loops are
 * also entered under their name, through which StopLoop and StopAll find them.
 */
#include "Kit/SoundManager/SoundEffectManager.h"

#include "Engine/Base/Log.h"
#include "Engine/Scene/Assets.h"

namespace Kit {

SoundEffectManager::~SoundEffectManager() {
    for (AudioSource* source : sources) {
        if (source) source->Owner().Destroy();
    }
}

AudioSource& SoundEffectManager::FreeSource() {
    // Empty refs go first, since the loop below dereferences each entry.
    std::erase_if(sources, [](auto& source) { return !source; });
    for (auto& source : sources) {
        if (!source->IsPlaying()) return *source;
    }
    Object& object = Object::Create("Sound");
    object.KeepThroughLoads();
    return *sources.emplace_back(object.Add<AudioSource>());
}

void SoundEffectManager::PlayOneShot(std::shared_ptr<AudioClip> clip, float volumeScale, float pitch) {
    auto isSame = [&](AudioSource* source) {
        return source && source->Clip == clip && !source->Loop && source->IsPlaying();
    };
    // With four copies playing, a fifth request is dropped, not queued. Loops of the same clip do
    // not count.
    if (!clip || std::count_if(sources.begin(), sources.end(), isSame) >= MaxConcurrentSameClip) return;
    AudioSource& source = FreeSource();
    // A reused source still has the settings of its last sound, so each one is set again.
    source.Clip = std::move(clip);
    source.Loop = false;
    source.Volume = volumeScale;
    source.Pitch = pitch;
    source.Play();
}

void SoundEffectManager::PlayLoop(std::string_view soundName, float volumeScale) {
    auto& loop = loops[std::string(soundName)];
    if (loop) return Log::Warning("Loop sound already playing: {0}", soundName);
    AudioSource& source = FreeSource();
    source.Clip = Assets::Load<AudioClip>(soundName).Result();
    source.Loop = true;
    source.Volume = volumeScale;
    source.Pitch = 1;
    source.Play();
    // Without a clip the entry stays empty, so a later call tries again instead of warning.
    if (source.Clip) loop = source;
}

void SoundEffectManager::StopLoop(std::string_view soundName) {
    auto found = loops.find(soundName);
    if (found == loops.end()) return;
    if (found->second) found->second->Stop();
    loops.erase(found);
}

void SoundEffectManager::StopAll() {
    while (!loops.empty()) StopLoop(std::string(loops.begin()->first));
}

} // namespace Kit
