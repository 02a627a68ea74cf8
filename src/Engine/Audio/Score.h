#pragma once
// Text format for sounds (.sound files). Each effect and each piece of music is a short score, synthesised when it is
// first played:
//
//     words click button tap              addresses that contain one of these words play this sound
//     tempo 120                           beats a minute
//     swing 0.6                           share of a beat that its first half takes
//     volume 0.8                          master volume of the sound
//     echo 0.3 0.25                       seconds, strength
//     room 1.5 0.2                        reverb: seconds, strength
//     voice harp pluck volume 0.4 decay 0.8
//     harp C4:1 E4:1 G4:0.5 -:0.5 C4+E4+G4:2
//     harp x4 C4:1 G4:1                   repeats the notes four times
//     harp *0.5 C4:1 G4:1 *1:8 C4:1       half volume from here on; then a crescendo to full volume over 8 beats
//     phrase Am A3:1 E4:1 C4:1 E4:1       a named sequence of notes
//     harp Am Am E4:4
//
// A voice has a waveform (sine, triangle, square, saw, noise, bell, pluck, flute, clarinet, accordion, box: a music
// box, air: noise around a tone, as in wind and brushes), a volume and an ADSR envelope: attack, decay and release in
// seconds, sustain as a volume. Further values: slide (semitones over each note), vibrato (semitones), soft (low-pass
// filter, 0 to 1), wide (distance of a second oscillator in semitones) and breath (share of noise). Lines of one voice
// follow each other; different voices sound together.

namespace Engine {

enum class EWave : uint8_t { Sine, Triangle, Square, Saw, Noise, Bell, Pluck, Flute, Clarinet, Accordion, Box, Air };

struct Score {
    struct Voice {
        std::string Name;
        EWave Wave = EWave::Sine;
        float Volume = 0.5f, Attack = 0.005f, Decay = 0.2f, Sustain = 0, Release = 0.05f;
        float Slide = 0, Vibrato = 0, Soft = 0, Wide = 0, Breath = 0;
        double End = 0, Beat = 0;               // where its next line begins, in seconds and in beats
        float Loudness = 1, Goal = 1;           // volume of the notes to come,
        double SwellBegin = 0, SwellLength = 0; // changing from Loudness to Goal over these beats
    };
    struct Note {
        uint16_t Voice = 0;
        float Start = 0, Length = 0; // seconds
        float Frequency = 0, Volume = 1;
    };

    std::vector<std::string> Words;
    float Tempo = 120, Swing = 0.5f, Volume = 1, EchoTime = 0, EchoVolume = 0, RoomTime = 0, RoomVolume = 0;
    bool Loops = false; // seamless loop: echoes of the end sound at the beginning
    std::vector<Voice> Voices;
    std::vector<Note> Notes;

    float Length() const; // seconds; known without rendering
};

inline constexpr int SampleRate = 44100;

// Throws an Error with file and line.
Score ParseScore(std::string_view text, std::string_view nameForErrors);
std::vector<int16_t> Render(const Score& score); // mono, SampleRate samples a second

} // namespace Engine
