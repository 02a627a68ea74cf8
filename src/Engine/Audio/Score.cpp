#include "Engine/Audio/Score.h"
#include "Engine/Base/Error.h"
#include "Engine/Base/Math.h"
#include "Engine/Base/Random.h"
#include <charconv>

namespace Engine {

namespace {

struct Reader {
    std::string_view File;
    int Number = 0;

    [[noreturn]] void Fail(std::string_view what, std::string_view word) const {
        throw Error("{0}, line {1}: {2} \"{3}\"", File, Number, what, word);
    }
    float ToNumber(std::string_view word) const {
        float value = 0;
        auto [end, failure] = std::from_chars(word.data(), word.data() + word.size(), value);
        if (failure != std::errc() || end != word.data() + word.size() || !std::isfinite(value))
            Fail("no number:", word);
        return value;
    }
    // "C4", "F#3", "Bb5"; also plain hertz.
    float ToFrequency(std::string_view word) const {
        constexpr std::string_view letters = "C D EF G A B";
        if (word.empty()) Fail("a note is missing before", word);
        size_t tone = letters.find(word[0]);
        if (tone == std::string_view::npos || word[0] == ' ') return ToNumber(word);
        size_t at = 1;
        int half = static_cast<int>(tone);
        if (at < word.size() && word[at] == '#') ++half, ++at;
        if (at < word.size() && word[at] == 'b') --half, ++at;
        float octave = ToNumber(word.substr(at));
        return 440 * std::pow(2.0f, octave - 4 + static_cast<float>(half - 9) / 12);
    }
};

std::vector<std::string_view> Split(std::string_view text, std::string_view between) {
    std::vector<std::string_view> words;
    while (true) {
        size_t begin = text.find_first_not_of(between);
        if (begin == std::string_view::npos) return words;
        size_t end = std::min(text.find_first_of(between, begin), text.size());
        words.push_back(text.substr(begin, end - begin));
        text.remove_prefix(end);
    }
}

Score::Voice ReadVoice(std::span<const std::string_view> words, const Reader& reader) {
    constexpr std::string_view waves[] = {"sine", "triangle", "square", "saw", "noise", "bell", "pluck"};
    if (words.size() < 3 || words.size() % 2 == 0)
        reader.Fail("a voice has a name, a wave and pairs of settings, not", words[0]);
    Score::Voice voice;
    voice.Name = words[1];
    auto wave = std::find(std::begin(waves), std::end(waves), words[2]);
    if (wave == std::end(waves)) reader.Fail("there is no wave", words[2]);
    voice.Wave = static_cast<EWave>(wave - waves);
    const std::pair<std::string_view, float Score::Voice::*> settings[] = {
        {"volume", &Score::Voice::Volume},   {"attack", &Score::Voice::Attack},   {"decay", &Score::Voice::Decay},
        {"sustain", &Score::Voice::Sustain}, {"release", &Score::Voice::Release}, {"slide", &Score::Voice::Slide},
        {"vibrato", &Score::Voice::Vibrato}, {"soft", &Score::Voice::Soft}};
    for (size_t i = 3; i < words.size(); i += 2) {
        auto setting =
            std::find_if(std::begin(settings), std::end(settings), [&](auto& one) { return one.first == words[i]; });
        if (setting == std::end(settings)) reader.Fail("a voice has no", words[i]);
        voice.*setting->second = reader.ToNumber(words[i + 1]);
    }
    return voice;
}

void ReadNotes(Score& score, size_t index, std::span<const std::string_view> words, const Reader& reader) {
    constexpr size_t mostNotes = 20000;
    Score::Voice& voice = score.Voices[index];
    int times = 1;
    if (!words.empty() && words[0][0] == 'x') {
        times = static_cast<int>(std::clamp(reader.ToNumber(words[0].substr(1)), 1.0f, 1000.0f));
        words = words.subspan(1);
    }
    for (int time = 0; time < times; ++time) {
        for (std::string_view word : words) {
            size_t colon = word.find(':');
            if (colon == std::string_view::npos) reader.Fail("a note is written name:beats, not", word);
            float length = reader.ToNumber(word.substr(colon + 1)) * 60 / score.Tempo;
            if (length < 0 || length > 600) reader.Fail("no length for a note:", word);
            for (std::string_view tone : Split(word.substr(0, colon), "+")) {
                if (tone == "-") continue;
                if (score.Notes.size() == mostNotes) reader.Fail("too many notes at", word);
                score.Notes.push_back(
                    {static_cast<uint16_t>(index), static_cast<float>(voice.End), length, reader.ToFrequency(tone)});
            }
            voice.End += length;
        }
    }
}

// How loud a note is at a moment; `length` is how long the key is held.
float Envelope(const Score::Voice& voice, float time, float length) {
    auto held = [&](float at) {
        if (at < voice.Attack) return at / voice.Attack;
        float fall = voice.Decay > 0 ? std::exp(-4 * (at - voice.Attack) / voice.Decay) : 0;
        return voice.Sustain + (1 - voice.Sustain) * fall;
    };
    if (time < length) return held(time);
    float left = voice.Release > 0 ? 1 - (time - length) / voice.Release : 0;
    return left > 0 ? held(length) * left : 0;
}

float Wave(EWave wave, float phase) {
    switch (wave) {
    case EWave::Triangle: return 4 * std::abs(phase - 0.5f) - 1;
    case EWave::Square: return phase < 0.5f ? 0.6f : -0.6f;
    case EWave::Saw: return 1.2f * phase - 0.6f;
    case EWave::Bell: return std::sin(2 * Pi * phase + 1.4f * std::sin(7 * Pi * phase));
    default: return std::sin(2 * Pi * phase);
    }
}

// A string that is plucked: a burst of noise runs round in a loop as long as the tone, and loses its edge on the way.
void RenderPluck(const Score::Voice& voice, const Score::Note& note, std::span<float> out, Random& random) {
    // The loop holds whole samples and averaging adds half of one: it is read a little faster or slower to hit the
    // tone.
    float period = std::clamp(SampleRate / std::max(note.Frequency, 20.0f), 4.0f, 4000.0f);
    std::vector<float> loop(static_cast<size_t>(period));
    float step = (static_cast<float>(loop.size()) + 0.5f) / period, last = 0, value = 0, ahead = 1;
    for (float& sample : loop) {
        last = Lerp(random.NextFloat(-1, 1), last, 0.35f + voice.Soft * 0.6f);
        sample = last;
    }
    size_t at = 0;
    for (size_t i = 0; i < out.size(); ++i) {
        for (ahead += step; ahead >= 1; --ahead) {
            size_t next = at + 1 == loop.size() ? 0 : at + 1;
            last = value;
            value = loop[at];
            loop[at] = (value + loop[next]) * 0.498f;
            at = next;
        }
        out[i] += Lerp(last, value, ahead) * 1.4f * voice.Volume *
                  Envelope(voice, static_cast<float>(i) / SampleRate, note.Length);
    }
}

void RenderNote(const Score::Voice& voice, const Score::Note& note, std::span<float> out, Random& random) {
    float phase = 0, smooth = 0, keep = voice.Soft * 0.97f;
    for (size_t i = 0; i < out.size(); ++i) {
        float time = static_cast<float>(i) / SampleRate;
        float halfTones = voice.Slide * std::min(time / std::max(note.Length, 0.001f), 1.0f) +
                          voice.Vibrato * std::sin(time * 2 * Pi * 5.5f) * std::min(time * 4, 1.0f);
        float frequency = halfTones == 0 ? note.Frequency : note.Frequency * std::exp2(halfTones / 12);
        phase += frequency / SampleRate;
        float value;
        if (voice.Wave == EWave::Noise) {
            // A new value as often as the tone asks for: low noise rumbles, high noise hisses.
            if (phase >= 1) smooth = random.NextFloat(-1, 1);
            value = smooth;
            phase -= std::floor(phase);
        } else {
            phase -= std::floor(phase);
            value = smooth = Lerp(Wave(voice.Wave, phase), smooth, keep);
        }
        out[i] += value * voice.Volume * Envelope(voice, time, note.Length);
    }
}

} // namespace

float Score::Length() const {
    double length = 0;
    if (Loops) {
        for (const Voice& voice : Voices) length = std::max(length, voice.End);
        return static_cast<float>(length);
    }
    for (const Note& note : Notes)
        length = std::max<double>(length, note.Start + note.Length + Voices[note.Voice].Release);
    return static_cast<float>(length + (EchoVolume > 0 ? EchoTime * 3 : 0));
}

Score ParseScore(std::string_view text, std::string_view nameForErrors) {
    Score score;
    Reader reader{nameForErrors};
    while (!text.empty()) {
        size_t end = std::min(text.find('\n'), text.size());
        std::string_view line = text.substr(0, end);
        text.remove_prefix(std::min(end + 1, text.size()));
        ++reader.Number;
        // A comment stands on its own line, or behind a blank: F#4 is a note.
        for (size_t i = 0; i < line.size(); ++i) {
            if (line[i] == '#' && (i == 0 || line[i - 1] == ' ')) line = line.substr(0, i);
        }
        std::vector<std::string_view> words = Split(line, " \t\r");
        if (words.empty()) continue;
        auto number = [&](size_t index) {
            if (index >= words.size()) reader.Fail("something is missing after", words.back());
            return reader.ToNumber(words[index]);
        };
        if (words[0] == "words") {
            score.Words.assign(words.begin() + 1, words.end());
        } else if (words[0] == "tempo") {
            score.Tempo = std::clamp(number(1), 10.0f, 1000.0f);
        } else if (words[0] == "loops") {
            score.Loops = true;
        } else if (words[0] == "echo") {
            score.EchoTime = std::clamp(number(1), 0.01f, 2.0f);
            score.EchoVolume = std::clamp(number(2), 0.0f, 0.9f);
        } else if (words[0] == "voice") {
            score.Voices.push_back(ReadVoice(words, reader));
        } else {
            auto voice =
                std::find_if(score.Voices.begin(), score.Voices.end(), [&](auto& one) { return one.Name == words[0]; });
            if (voice == score.Voices.end()) reader.Fail("there is no voice", words[0]);
            ReadNotes(score, static_cast<size_t>(voice - score.Voices.begin()), std::span(words).subspan(1), reader);
        }
    }
    if (score.Notes.empty()) throw Error("{0}: a sound needs a note", nameForErrors);
    if (score.Length() > 600) throw Error("{0}: a sound may last ten minutes", nameForErrors);
    return score;
}

std::vector<int16_t> Render(const Score& score) {
    size_t length = std::max<size_t>(static_cast<size_t>(score.Length() * SampleRate), 1);
    std::vector<float> mix(length), tone;
    Random random(7); // the same noise each time
    for (const Score::Note& note : score.Notes) {
        const Score::Voice& voice = score.Voices[note.Voice];
        tone.assign(static_cast<size_t>((note.Length + voice.Release) * SampleRate), 0);
        (voice.Wave == EWave::Pluck ? RenderPluck : RenderNote)(voice, note, tone, random);
        size_t start = static_cast<size_t>(note.Start * SampleRate);
        for (size_t i = 0; i < tone.size(); ++i) {
            size_t at = start + i;
            if (at >= length && !score.Loops) break;
            mix[at % length] += tone[i];
        }
    }
    if (score.EchoVolume > 0) {
        size_t delay = static_cast<size_t>(score.EchoTime * SampleRate);
        // Twice round, so that a loop's start hears the echo of its end.
        for (size_t i = delay; i < (score.Loops ? length + delay : length); ++i) {
            if (i < length || delay < length) mix[i % length] += mix[(i - delay) % length] * score.EchoVolume;
        }
    }
    std::vector<int16_t> samples(length);
    for (size_t i = 0; i < length; ++i) samples[i] = static_cast<int16_t>(std::tanh(mix[i]) * 32000);
    return samples;
}

} // namespace Engine
