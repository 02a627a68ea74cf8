#include "Engine/Audio/AudioDevice.h"
#include "Engine/Base/Log.h"
#include <mutex>
#include <SDL.h>
#include <SDL_mixer.h>

// SDL_mixer opens the device and asks for samples on its own thread. The mixing itself is done by `Mixer`, which
// handles pitch, play position and smooth volume changes.

namespace Engine::AudioDevice {

namespace {

std::mutex guard; // protects `mixer`, which the audio thread uses, too
Mixer mixer;
bool isOpen = false;

void Fill(void*, Uint8* stream, int length) {
    std::lock_guard lock(guard);
    auto* out = reinterpret_cast<int16_t*>(stream);
    for (float value : mixer.Mix(static_cast<size_t>(length) / (2 * sizeof(int16_t)))) {
        *out++ = static_cast<int16_t>(value);
        *out++ = static_cast<int16_t>(value);
    }
}

} // namespace

bool Open() {
    if (isOpen) return true;
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) != 0 ||
        Mix_OpenAudioDevice(SampleRate, AUDIO_S16SYS, 2, 1024, nullptr, 0) != 0) {
        Log::Info("There is no sound device: {0}", SDL_GetError());
        return false;
    }
    isOpen = true;
    Mix_HookMusic(Fill, nullptr);
    return true;
}

void Close() {
    if (!std::exchange(isOpen, false)) return;
    Mix_HookMusic(nullptr, nullptr);
    Mix_CloseAudio();
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
    mixer = {};
}

void SetPaused(bool paused) {
    std::lock_guard lock(guard);
    mixer.SetPaused(paused);
}

void Prepare(const AudioClip& clip) {
    if (isOpen) clip.Prepare();
}

int Play(const Sound& sound, float fromSecond) {
    if (!isOpen || !sound.Clip) return 0;
    std::lock_guard lock(guard);
    return mixer.Play(sound, fromSecond);
}

void Change(int number, const Sound& sound) {
    std::lock_guard lock(guard);
    mixer.Change(number, sound);
}

void Seek(int number, float second) {
    std::lock_guard lock(guard);
    mixer.Seek(number, second);
}

void Stop(int number) {
    std::lock_guard lock(guard);
    mixer.Stop(number);
}

} // namespace Engine::AudioDevice
