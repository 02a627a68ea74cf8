/*
 * Turns score text into voices and timed notes in one pass. Each voice carries its own clock, End
 * in seconds and Beat in beats, which ReadNotes() advances, so lines of one voice append and
 * different voices overlap. Lines take effect in order: tempo and swing apply to the notes below
 * them, and a voice or phrase must be defined before its use. Notes refer to voices by index,
 * which stays valid while the list grows.
 */
#include "Engine/Audio/Score.h"
#include "Engine/Base/LineReader.h"
#include "Engine/Base/Math.h"

namespace Engine {

namespace {

// Frequency of "C4", "F#3" or "Bb5"; numbers are hertz.
float ToFrequency(const LineReader& line, std::string_view word) {
    // The index in this string is the number of semitones above C, with blanks for the black keys:
    // D is 2, A is 9.
    constexpr std::string_view letters = "C D EF G A B";
    size_t tone = word.empty() ? std::string_view::npos : letters.find(word[0]);
    if (tone == std::string_view::npos) return line.ToNumber(word);
    size_t at = 1;
    int half = static_cast<int>(tone);
    if (at < word.size() && word[at] == '#') ++half, ++at;
    if (at < word.size() && word[at] == 'b') --half, ++at;
    float octave = line.ToNumber(word.substr(at));
    // A4 is 440 Hz, and A lies nine semitones above C. "Bb5" gives half = 10 and octave 5: 440 *
    // 2^(1 + 1/12), about 932 Hz.
    return 440 * std::pow(2.0f, octave - 4 + static_cast<float>(half - 9) / 12);
}

Score::Voice ReadVoice(LineReader& line) {
    // Same order as EWave, since the index found here is cast to it.
    constexpr std::string_view waves[] = {"sine",  "triangle", "square",   "saw",       "noise", "bell",
                                          "pluck", "flute",    "clarinet", "accordion", "box",   "air"};
    const std::pair<std::string_view, float Score::Voice::*> settings[] = {
        {"volume", &Score::Voice::Volume},   {"attack", &Score::Voice::Attack},   {"decay", &Score::Voice::Decay},
        {"sustain", &Score::Voice::Sustain}, {"release", &Score::Voice::Release}, {"slide", &Score::Voice::Slide},
        {"vibrato", &Score::Voice::Vibrato}, {"soft", &Score::Voice::Soft},       {"wide", &Score::Voice::Wide},
        {"breath", &Score::Voice::Breath}};
    Score::Voice voice;
    voice.Name = line.Word();
    auto wave = std::find(std::begin(waves), std::end(waves), line.Peek());
    if (wave == std::end(waves)) line.Fail("there is no wave \"{0}\"", line.Peek());
    voice.Wave = static_cast<EWave>(wave - waves);
    line.Word();
    while (!line.AtEnd()) {
        std::string_view name = line.Word();
        auto setting =
            std::find_if(std::begin(settings), std::end(settings), [&](auto& one) { return one.first == name; });
        if (setting == std::end(settings)) line.Fail("a voice has no \"{0}\"", name);
        voice.*setting->second = line.Number();
    }
    // Release lengthens the sound in Length() and in the renderer, so it must be neither negative
    // nor huge.
    voice.Release = std::clamp(voice.Release, 0.0f, 10.0f);
    return voice;
}

constexpr size_t mostNotes = 20000;

using Phrases = std::map<std::string, std::vector<std::string>, std::less<>>;

// The remaining words of a line, with phrases replaced by their notes.
std::vector<std::string> ReadWords(LineReader& line, const Phrases& phrases) {
    std::vector<std::string> words;
    // Phrases are stored expanded, so a phrase can use earlier ones but never recurse. The check
    // inside the loop stops a chain of phrases, each doubling the one before, from filling the
    // memory.
    for (std::string& word : line.Words()) {
        auto phrase = phrases.find(word);
        if (phrase == phrases.end())
            words.push_back(std::move(word));
        else
            words.insert(words.end(), phrase->second.begin(), phrase->second.end());
        if (words.size() > mostNotes) line.Fail("a line may have {0} notes", mostNotes);
    }
    return words;
}

float LoudnessNow(const Score::Voice& voice) {
    // With SwellLength 0 the goal holds at once. For "*1:8" after "*0.5", two beats later part is
    // 0.25 and the loudness 0.625.
    double part = voice.SwellLength > 0 ? (voice.Beat - voice.SwellBegin) / voice.SwellLength : 1;
    return Lerp(voice.Loudness, voice.Goal, static_cast<float>(std::min(part, 1.0)));
}

// "0.5": at once; "0.5:8": a change over 8 beats.
void ReadLoudness(Score::Voice& voice, const LineReader& line, std::string_view word) {
    size_t colon = std::min(word.find(':'), word.size());
    // Must come first: it reads the old swell, so that a new change starts from the loudness
    // reached so far.
    voice.Loudness = LoudnessNow(voice);
    voice.Goal = line.ToNumber(word.substr(0, colon));
    voice.SwellBegin = voice.Beat;
    voice.SwellLength = colon < word.size() ? line.ToNumber(word.substr(colon + 1)) : 0;
}

void ReadNotes(Score& score, size_t index, LineReader& line, const Phrases& phrases) {
    Score::Voice& voice = score.Voices[index];
    int times = 1;
    if (line.Peek().starts_with('x')) times = ToInt(std::clamp(line.ToNumber(line.Word().substr(1)), 1.0f, 1000.0f));
    // Swing: position of a beat when the first half of each beat is longer than the second.
    auto swung = [&](double beat) {
        // With swing 0.6, beat 2.5 moves to 2.6 and 2.75 to 2.8, while whole beats stay in place;
        // 0.5 changes nothing.
        double whole = std::floor(beat), part = 2 * (beat - whole);
        return whole + (part < 1 ? part * score.Swing : score.Swing + (part - 1) * (1 - score.Swing));
    };
    std::vector<std::string> words = ReadWords(line, phrases);
    for (int time = 0; time < times; ++time) {
        for (std::string_view word : words) {
            if (word[0] == '*') {
                ReadLoudness(voice, line, word.substr(1));
                continue;
            }
            size_t colon = word.find(':');
            if (colon == std::string_view::npos) line.Fail("a note is written name:beats, not \"{0}\"", word);
            double beats = line.ToNumber(word.substr(colon + 1));
            // Seconds between the two swung positions: at tempo 120 and swing 0.6, two notes of
            // half a beat from beat 0 last 0.3 s and 0.2 s.
            double length = (swung(voice.Beat + beats) - swung(voice.Beat)) * 60 / score.Tempo;
            if (length < 0 || length > 600) line.Fail("\"{0}\" is no length for a note", word.substr(colon + 1));
            // The tones of a chord share one start, as End moves on only after all of them. A rest
            // adds no note but still takes its time.
            SplitText(word.substr(0, colon), '+', [&](std::string_view tone) {
                if (tone == "-") return;
                if (score.Notes.size() == mostNotes) line.Fail("a sound may have {0} notes", mostNotes);
                score.Notes.push_back({static_cast<uint16_t>(index), static_cast<float>(voice.End),
                                       static_cast<float>(length), ToFrequency(line, tone), LoudnessNow(voice)});
            });
            voice.End += length;
            voice.Beat += beats;
        }
    }
}

} // namespace

float Score::Length() const {
    double length = 0;
    // A loop lasts as long as its longest voice, closing rests included; the release of the last
    // notes wraps around to the beginning.
    if (Loops) {
        for (const Voice& voice : Voices) length = std::max(length, voice.End);
        return static_cast<float>(length);
    }
    for (const Note& note : Notes)
        length = std::max<double>(length, note.Start + note.Length + Voices[note.Voice].Release);
    // Adds time for echo or reverb, whichever needs more: echo 0.3 s and room 1.5 s give max(0.9,
    // 0.6) = 0.9 s.
    return static_cast<float>(length +
                              std::max(EchoVolume > 0 ? EchoTime * 3 : 0, RoomVolume > 0 ? RoomTime * 0.4f : 0));
}

Score ParseScore(std::string_view text, std::string_view nameForErrors) {
    Score score;
    Phrases phrases;
    LineReader line(text, nameForErrors);
    while (line.Next()) {
        if (line.Take("words")) {
            score.Words = line.Words();
        } else if (line.Take("tempo")) {
            score.Tempo = std::clamp(line.Number(), 10.0f, 1000.0f);
        } else if (line.Take("swing")) {
            score.Swing = std::clamp(line.Number(), 0.1f, 0.9f);
        } else if (line.Take("volume")) {
            score.Volume = line.Number();
        } else if (line.Take("loops")) {
            score.Loops = true;
        } else if (line.Take("echo")) {
            // The strength stays below 1 so that each echo is weaker than the last; the renderer
            // also divides by its logarithm, which is 0 at 1.
            score.EchoTime = std::clamp(line.Number(), 0.01f, 2.0f);
            score.EchoVolume = std::clamp(line.Number(), 0.0f, 0.9f);
        } else if (line.Take("room")) {
            score.RoomTime = std::clamp(line.Number(), 0.1f, 10.0f);
            score.RoomVolume = std::clamp(line.Number(), 0.0f, 1.0f);
        } else if (line.Take("phrase")) {
            std::string name(line.Word());
            phrases[name] = ReadWords(line, phrases);
        } else if (line.Take("voice")) {
            score.Voices.push_back(ReadVoice(line));
        } else {
            std::string_view name = line.Word();
            auto voice =
                std::find_if(score.Voices.begin(), score.Voices.end(), [&](auto& one) { return one.Name == name; });
            if (voice == score.Voices.end()) line.Fail("there is no voice \"{0}\"", name);
            ReadNotes(score, static_cast<size_t>(voice - score.Voices.begin()), line, phrases);
        }
    }
    // A score made only of rests fails here, too.
    if (score.Notes.empty()) throw Error("{0}: a sound needs a note", nameForErrors);
    if (score.Length() > 600) throw Error("{0}: a sound may last ten minutes", nameForErrors);
    return score;
}

} // namespace Engine
