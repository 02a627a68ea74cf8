#include "Engine/Audio/Score.h"
#include "Engine/Base/LineReader.h"
#include "Engine/Base/Math.h"
#include "Engine/Base/Random.h"

namespace Engine {

namespace {

// "C4", "F#3", "Bb5"; also plain hertz.
float ToFrequency(const LineReader& line, std::string_view word) {
    constexpr std::string_view letters = "C D EF G A B";
    size_t tone = word.empty() ? std::string_view::npos : letters.find(word[0]);
    if (tone == std::string_view::npos) return line.ToNumber(word);
    size_t at = 1;
    int half = static_cast<int>(tone);
    if (at < word.size() && word[at] == '#') ++half, ++at;
    if (at < word.size() && word[at] == 'b') --half, ++at;
    float octave = line.ToNumber(word.substr(at));
    return 440 * std::pow(2.0f, octave - 4 + static_cast<float>(half - 9) / 12);
}

Score::Voice ReadVoice(LineReader& line) {
    constexpr std::string_view waves[] = {"sine", "triangle", "square", "saw", "noise", "bell", "pluck"};
    const std::pair<std::string_view, float Score::Voice::*> settings[] = {
        {"volume", &Score::Voice::Volume},   {"attack", &Score::Voice::Attack},   {"decay", &Score::Voice::Decay},
        {"sustain", &Score::Voice::Sustain}, {"release", &Score::Voice::Release}, {"slide", &Score::Voice::Slide},
        {"vibrato", &Score::Voice::Vibrato}, {"soft", &Score::Voice::Soft}};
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
    voice.Release = std::clamp(voice.Release, 0.0f, 10.0f);
    return voice;
}

void ReadNotes(Score& score, size_t index, LineReader& line) {
    constexpr size_t mostNotes = 20000;
    Score::Voice& voice = score.Voices[index];
    int times = 1;
    if (line.Peek().starts_with('x')) times = ToInt(std::clamp(line.ToNumber(line.Word().substr(1)), 1.0f, 1000.0f));
    std::vector<std::string> words = line.Words();
    for (int time = 0; time < times; ++time) {
        for (std::string_view word : words) {
            size_t colon = word.find(':');
            if (colon == std::string_view::npos) line.Fail("a note is written name:beats, not \"{0}\"", word);
            float length = line.ToNumber(word.substr(colon + 1)) * 60 / score.Tempo;
            if (length < 0 || length > 600) line.Fail("\"{0}\" is no length for a note", word.substr(colon + 1));
            SplitText(word.substr(0, colon), '+', [&](std::string_view tone) {
                if (tone == "-") return;
                if (score.Notes.size() == mostNotes) line.Fail("a sound may have {0} notes", mostNotes);
                score.Notes.push_back(
                    {static_cast<uint16_t>(index), static_cast<float>(voice.End), length, ToFrequency(line, tone)});
            });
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
    LineReader line(text, nameForErrors);
    while (line.Next()) {
        if (line.Take("words")) {
            score.Words = line.Words();
        } else if (line.Take("tempo")) {
            score.Tempo = std::clamp(line.Number(), 10.0f, 1000.0f);
        } else if (line.Take("loops")) {
            score.Loops = true;
        } else if (line.Take("echo")) {
            score.EchoTime = std::clamp(line.Number(), 0.01f, 2.0f);
            score.EchoVolume = std::clamp(line.Number(), 0.0f, 0.9f);
        } else if (line.Take("voice")) {
            score.Voices.push_back(ReadVoice(line));
        } else {
            std::string_view name = line.Word();
            auto voice =
                std::find_if(score.Voices.begin(), score.Voices.end(), [&](auto& one) { return one.Name == name; });
            if (voice == score.Voices.end()) line.Fail("there is no voice \"{0}\"", name);
            ReadNotes(score, static_cast<size_t>(voice - score.Voices.begin()), line);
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
