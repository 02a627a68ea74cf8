#pragma once
// The loudspeaker. Without one, or headless, nothing here does anything: what plays, and how long, is known without it.

#include "Engine/Audio/AudioClip.h"

namespace Engine::AudioDevice {

struct Sound {
    std::shared_ptr<const AudioClip> Clip;
    float Volume = 1, Pitch = 1;
    bool Loop = false, Paused = false;
};

bool Open(); // false, with a line in the log, when there is no device
void Close();
void SetPaused(bool paused); // all sounds stand still

int Play(const Sound& sound, float fromSecond); // a number to change it by; 0 without a device
void Change(int number, const Sound& sound);    // all but the clip
void Seek(int number, float second);
void Stop(int number); // a sound that ends by itself needs none

} // namespace Engine::AudioDevice
