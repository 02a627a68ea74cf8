#pragma once
// The loudspeaker. Without one, or headless, nothing here does anything: what plays, and how long, is known without it.

#include "Engine/Audio/Mixer.h"

namespace Engine::AudioDevice {

bool Open(); // false, with a line in the log, when there is no device
void Close();
void SetPaused(bool paused); // all sounds stand still

void Prepare(const AudioClip& clip);            // so that it begins at once when it is played
int Play(const Sound& sound, float fromSecond); // a number to change it by; 0 when it is not heard
void Change(int number, const Sound& sound);    // all but the clip
void Seek(int number, float second);
void Stop(int number); // a sound that ends by itself needs none

} // namespace Engine::AudioDevice
