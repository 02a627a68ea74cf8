#pragma once
// Sounds as text. Every effect and every piece of music is a short score that is played into samples when it is first
// heard:
//
//     words click button tap              addresses that hold one of these words play this sound
//     tempo 120                           beats a minute
//     echo 0.3 0.25                       seconds, strength
//     voice harp pluck volume 0.4 decay 0.8
//     harp C4:1 E4:1 G4:0.5 -:0.5 C4+E4+G4:2
//     harp x4 C4:1 G4:1                   the same four times
//
// A voice is a wave (sine, triangle, square, saw, noise, bell, pluck) with volume, attack, decay, sustain and release
// (in seconds, but for the sustained part of the volume), slide (half tones over each note), vibrato (half tones) and
// soft (takes away the sharp part of the sound, from 0 to 1). Its lines follow each other; voices sound together.

namespace Engine {

enum class EWave : uint8_t { Sine, Triangle, Square, Saw, Noise, Bell, Pluck };

struct Score {
    struct Voice {
        std::string Name;
        EWave Wave = EWave::Sine;
        float Volume = 0.5f, Attack = 0.005f, Decay = 0.2f, Sustain = 0, Release = 0.05f;
        float Slide = 0, Vibrato = 0, Soft = 0;
        double End = 0; // where its next line begins
    };
    struct Note {
        uint16_t Voice = 0;
        float Start = 0, Length = 0; // seconds
        float Frequency = 0;
    };

    std::vector<std::string> Words;
    float Tempo = 120, EchoTime = 0, EchoVolume = 0;
    bool Loops = false; // the end runs into the beginning: what still sounds there is heard at the start
    std::vector<Voice> Voices;
    std::vector<Note> Notes;

    float Length() const; // seconds, known without playing it
};

inline constexpr int SampleRate = 44100;

// Throws Error with file and line.
Score ParseScore(std::string_view text, std::string_view nameForErrors);
std::vector<int16_t> Render(const Score& score); // one channel, SampleRate samples a second

} // namespace Engine
