/*
 * Tracks the position of one main clip and its one-shot effects by the clock, and mirrors changes
 * to device voices. Playback state lives here, so a sound without a voice (device number 0) still
 * ends on time. Update() must run each frame: it moves the positions, drops finished clips and
 * passes the current volume and pitch on.
 */
#include "Engine/Audio/AudioSource.h"
#include "Engine/Audio/SoundBook.h"
#include "Engine/Scene/Assets.h"
#include "Engine/Scene/Scene.h"

namespace Engine {

namespace {
bool allPaused = false;
}

Sound AudioSource::Describe(const Playing& playing, bool loop) const {
    return {playing.Clip, Volume * playing.Volume, Pitch, loop, paused};
}

void AudioSource::Play() {
    if (!Clip && !Address.empty()) Clip = Assets::Load<AudioClip>(Address).Wait();
    if (!Clip || !IsActiveAndEnabled()) return;
    // A paused main clip resumes where it was; if `Clip` was changed meanwhile, Play() starts the
    // new one instead.
    if (paused && main.Clip == Clip) return UnPause();
    // Only a restart goes back to 0: with nothing playing, main.Position may hold a start set by
    // SetTime().
    if (main.Clip) {
        AudioDevice::Stop(main.Device);
        main.Position = 0;
    }
    paused = false;
    main.Clip = Clip;
    main.Position = std::min(main.Position, Clip->Length);
    main.Device = AudioDevice::Play(Describe(main, Loop), main.Position);
}

void AudioSource::PlayOneShot(std::shared_ptr<AudioClip> clip, float volume) {
    if (!clip || !IsActiveAndEnabled()) return;
    constexpr float level = 0.7f; // effects are quieter than music, since many of them play at once
    Playing& shot = shots.emplace_back(Playing{std::move(clip), 0, volume * level, 0});
    shot.Device = AudioDevice::Play(Describe(shot, false), 0);
}

void AudioSource::Stop() {
    AudioDevice::Stop(main.Device);
    for (const Playing& shot : shots) AudioDevice::Stop(shot.Device);
    main = {};
    shots.clear();
    paused = false;
}

void AudioSource::Pause() {
    if (!main.Clip && shots.empty()) return;
    paused = true;
    AudioDevice::Change(main.Device, Describe(main, Loop));
    for (const Playing& shot : shots) AudioDevice::Change(shot.Device, Describe(shot, false));
}

// The device hears of this in the next Update(), where Advance() sends the cleared flag.
void AudioSource::UnPause() { paused = false; }

bool AudioSource::IsPlaying() const { return !paused && (main.Clip || !shots.empty()); }

void AudioSource::SetTime(float seconds) {
    const auto& clip = main.Clip ? main.Clip : Clip;
    main.Position = std::clamp(seconds, 0.0f, clip ? clip->Length : 0.0f);
    AudioDevice::Seek(main.Device, main.Position);
}

void AudioSource::OnEnable() {
    if (PlaysOnEnable) Play();
}

bool AudioSource::Advance(Playing& playing, bool loop, float delta) {
    AudioDevice::Change(playing.Device, Describe(playing, loop));
    playing.Position += delta * std::abs(Pitch);
    if (playing.Position < playing.Clip->Length) return true;
    // A clip without length ends even when looping, since fmod by 0 gives NaN. Otherwise the
    // overshoot is kept: 10.25 s into a 10 s clip continues at 0.25 s.
    if (!loop || playing.Clip->Length <= 0) return false;
    playing.Position = std::fmod(playing.Position, playing.Clip->Length);
    return true;
}

void AudioSource::Update() {
    if (paused || allPaused || (!main.Clip && shots.empty())) return;
    float delta = Scene::UnscaledDelta();
    if (main.Clip && !Advance(main, Loop, delta)) main = {};
    std::erase_if(shots, [&](Playing& shot) { return !Advance(shot, false, delta); });
}

void Audio::SetPaused(bool paused) {
    allPaused = paused;
    AudioDevice::SetPaused(paused);
}

bool Audio::IsPaused() { return allPaused; }

void RegisterAudio() {
    RegisterComponents<AudioSource>();
    // The book is built here, once, and lives as long as the loader that captured it.
    Assets::SetLoader<AudioClip>(
        [book = std::make_shared<SoundBook>()](const std::string& address) { return book->Make(address); });
}

} // namespace Engine
