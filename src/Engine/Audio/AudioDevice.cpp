#include "Engine/Audio/AudioDevice.h"
#include "Engine/Base/Log.h"
#include <mutex>
#include <SDL.h>
#include <SDL_mixer.h>

// The mixer library opens the device and asks for the next piece of sound on a thread of its own; the voices are mixed
// here, since pitch, position and smooth changes of volume are ours.

namespace Engine::AudioDevice {

namespace {

struct Voice {
    int Number = 0;
    AudioDevice::Sound Sound;
    double Position = 0;   // in samples
    float Heard = 0;       // the volume that it has reached
    bool Stopping = false; // fades out within a piece, so that nothing cracks
};

std::mutex guard; // of all below
std::vector<Voice> voices;
std::vector<float> mix;
bool isOpen = false, isPaused = false;
int lastNumber = 0;

// False when the voice has ended.
bool Add(Voice& voice, std::span<float> out) {
    const std::vector<int16_t>* samples = voice.Sound.Clip->Samples();
    if (!samples) return !voice.Stopping;
    bool silent = voice.Stopping || voice.Sound.Paused;
    if (silent && voice.Heard == 0) return !voice.Stopping;
    float goal = silent ? 0 : voice.Sound.Volume, step = (goal - voice.Heard) / static_cast<float>(out.size());
    double speed = std::abs(voice.Sound.Pitch), length = static_cast<double>(samples->size());
    for (float& value : out) {
        if (voice.Position >= length) {
            if (!voice.Sound.Loop) return false;
            voice.Position = std::fmod(voice.Position, length);
        }
        size_t at = static_cast<size_t>(voice.Position), next = at + 1 < samples->size() ? at + 1
                                                                : voice.Sound.Loop       ? 0
                                                                                         : at;
        float part = static_cast<float>(voice.Position - static_cast<double>(at));
        value += (static_cast<float>((*samples)[at]) * (1 - part) + static_cast<float>((*samples)[next]) * part) *
                 voice.Heard;
        voice.Heard += step;
        voice.Position += speed;
    }
    voice.Heard = goal;
    return !voice.Stopping;
}

void Fill(void*, Uint8* stream, int length) {
    std::lock_guard lock(guard);
    auto* out = reinterpret_cast<int16_t*>(stream);
    size_t frames = static_cast<size_t>(length) / (2 * sizeof(int16_t));
    mix.assign(frames, 0);
    if (!isPaused) std::erase_if(voices, [](Voice& voice) { return !Add(voice, mix); });
    for (size_t i = 0; i < frames; ++i) {
        // Loud moments are pressed together instead of being cut.
        auto value = static_cast<int16_t>(32000 * std::tanh(mix[i] / 32000));
        out[2 * i] = out[2 * i + 1] = value;
    }
}

template<class F> void With(int number, F&& change) {
    if (number == 0) return;
    std::lock_guard lock(guard);
    for (Voice& voice : voices) {
        if (voice.Number == number) return change(voice);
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
    voices.clear();
}

void SetPaused(bool paused) {
    std::lock_guard lock(guard);
    isPaused = paused;
}

int Play(const Sound& sound, float fromSecond) {
    if (!isOpen || !sound.Clip) return 0;
    sound.Clip->Prepare();
    std::lock_guard lock(guard);
    voices.push_back({++lastNumber, sound, static_cast<double>(fromSecond) * SampleRate, sound.Volume, false});
    return lastNumber;
}

void Change(int number, const Sound& sound) {
    With(number, [&](Voice& voice) {
        voice.Sound.Volume = sound.Volume;
        voice.Sound.Pitch = sound.Pitch;
        voice.Sound.Loop = sound.Loop;
        voice.Sound.Paused = sound.Paused;
    });
}

void Seek(int number, float second) {
    With(number, [&](Voice& voice) { voice.Position = static_cast<double>(second) * SampleRate; });
}

void Stop(int number) {
    With(number, [](Voice& voice) { voice.Stopping = true; });
}

} // namespace Engine::AudioDevice
