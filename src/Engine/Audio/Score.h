#pragma once
// Sounds as text. Every effect and every piece of music is a short score that is played into samples when it is first
// heard:
//
//     words click button tap              addresses that hold one of these words play this sound
//     tempo 120                           beats a minute
//     swing 0.6                           the part of a beat that its first half takes
//     volume 0.8                          of all voices together
//     echo 0.3 0.25                       seconds, strength
//     room 1.5 0.2                        the same for the sound of a room
//     voice harp pluck volume 0.4 decay 0.8
//     harp C4:1 E4:1 G4:0.5 -:0.5 C4+E4+G4:2
//     harp x4 C4:1 G4:1                   the same four times
//     harp *0.5 C4:1 G4:1 *1:8 C4:1       half as loud from here on; growing to full within eight beats
//     phrase Am A3:1 E4:1 C4:1 E4:1       notes with a name
//     harp Am Am E4:4
//
// A voice is a wave (sine, triangle, square, saw, noise, bell, pluck, flute, clarinet, accordion, box: a music box,
// air: noise around a tone, as in wind and brushes) with volume, attack, decay, sustain and release (in seconds, but
// for the sustained part of the volume), slide (half tones over each note), vibrato (half tones), soft (takes away the
// sharp part of the sound, from 0 to 1), wide (half tones to a second one that plays along) and breath. Its lines
// follow each other; voices sound together.

namespace Engine {

enum class EWave : uint8_t { Sine, Triangle, Square, Saw, Noise, Bell, Pluck, Flute, Clarinet, Accordion, Box, Air };

struct Score {
    struct Voice {
        std::string Name;
        EWave Wave = EWave::Sine;
        float Volume = 0.5f, Attack = 0.005f, Decay = 0.2f, Sustain = 0, Release = 0.05f;
        float Slide = 0, Vibrato = 0, Soft = 0, Wide = 0, Breath = 0;
        double End = 0, Beat = 0;               // where its next line begins, in seconds and in beats
        float Loudness = 1, Goal = 1;           // of the notes to come,
        double SwellBegin = 0, SwellLength = 0; // which changes within these beats
    };
    struct Note {
        uint16_t Voice = 0;
        float Start = 0, Length = 0; // seconds
        float Frequency = 0, Volume = 1;
    };

    std::vector<std::string> Words;
    float Tempo = 120, Swing = 0.5f, Volume = 1, EchoTime = 0, EchoVolume = 0, RoomTime = 0, RoomVolume = 0;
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
