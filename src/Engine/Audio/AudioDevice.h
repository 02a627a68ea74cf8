#pragma once
// Audio output. Without a device, or headless, these functions do nothing: AudioSource keeps the play positions itself.

#include "Engine/Audio/Mixer.h"

namespace Engine::AudioDevice {

bool Open(); // false, with a line in the log, when there is no device
void Close();
void SetPaused(bool paused); // pauses all sounds

void Prepare(const AudioClip& clip);            // renders the samples ahead of the first Play
int Play(const Sound& sound, float fromSecond); // returns a voice number for the functions below; 0: not heard
void Change(int number, const Sound& sound);    // all but the clip
void Seek(int number, float second);
void Stop(int number); // not needed for a sound that ends by itself

} // namespace Engine::AudioDevice
