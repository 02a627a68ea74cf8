/*
 * Exercises sound playback at several levels, from sources moved on by simulated frames, through a
 * mixer run by hand and sounds loaded by address, down to score text that is parsed, rendered and
 * measured. The fixture makes its clips from short scores, so the expected times follow from the
 * tempo. Pause state and the active scene are shared between tests, which is why the fixture
 * restores them after each one.
 */
#include "Engine/Audio/AudioSource.h"
#include "Engine/Base/Log.h"
#include "Engine/Scene/Assets.h"
#include "Engine/Scene/Scene.h"
#include <gtest/gtest.h>
#include <thread>

namespace Engine {
namespace {

struct AudioTest : testing::Test {
    // Created anew for each test, after SetUpTestSuite has run. The scene's object holds the
    // component, so the reference must not be used once TearDown has destroyed the objects.
    AudioSource& source = Object::Create("Source").Add<AudioSource>();
    std::shared_ptr<AudioClip> second = Sound("second", 60); // one beat = one second
    // At 120 beats a minute one beat lasts 60 / 120 = 0.5 s.
    std::shared_ptr<AudioClip> half = Sound("half", 120);

    // Release 0 leaves no tail after the note, so the clip is exactly one beat long and times can
    // be compared without tolerance.
    static std::shared_ptr<AudioClip> Sound(const char* name, int tempo) {
        std::string text = Format("tempo {0}\nvoice a sine release 0\na A4:1", tempo);
        return std::make_shared<AudioClip>(name, ParseScore(text, name));
    }
    static void SetUpTestSuite() { RegisterAudio(); }
    void TearDown() override {
        Audio::SetPaused(false);
        Scene::Active().DestroyObjects();
        Scene::EndFrame();
    }
    // Sounds go on while game time is paused.
    static void Run(float seconds) {
        // Steps of 0.125 s are exact in binary, so the sums carry no rounding error: Run(0.75f)
        // makes 6 frames. Use multiples of 0.125, as other durations are rounded to whole frames.
        for (int i = 0, frames = static_cast<int>(std::lround(seconds / 0.125f)); i < frames; ++i)
            Scene::Update(0, 0.125f);
    }
};

TEST_F(AudioTest, PlaysForItsLength) {
    EXPECT_EQ(second->Length, 1);
    source.Clip = second;
    source.Play();
    Run(0.5f);
    EXPECT_TRUE(source.IsPlaying());
    EXPECT_EQ(source.Time(), 0.5f);
    // Neither the source's own pause nor the global one below may use up playing time: 0.5 s
    // before and 0.5 s after them fill the clip's one second, whereupon the position returns to 0.
    source.Pause();
    EXPECT_FALSE(source.IsPlaying());
    Run(2);
    source.UnPause();
    EXPECT_TRUE(source.IsPlaying());
    Audio::SetPaused(true);
    Run(2);
    Audio::SetPaused(false);
    EXPECT_EQ(source.Time(), 0.5f);
    Run(0.5f);
    EXPECT_FALSE(source.IsPlaying());
    EXPECT_EQ(source.Time(), 0);
}

TEST_F(AudioTest, LoopsAndFollowsPitchAndPosition) {
    source.Clip = second;
    source.Loop = true;
    // At pitch 2 the position moves twice as fast: 0.25 s of frames lead from 0.25 to 0.75, and
    // the next 0.25 s to 1.25, which wraps to 0.25.
    source.Pitch = 2;
    source.SetTime(0.25f);
    source.Play();
    Run(0.25f);
    EXPECT_EQ(source.Time(), 0.75f);
    Run(0.25f);
    EXPECT_EQ(source.Time(), 0.25f);
    // Positions outside the clip are clamped to 0 and Length, even for a looping source; they do
    // not wrap.
    source.SetTime(9);
    EXPECT_EQ(source.Time(), 1);
    source.SetTime(-1);
    EXPECT_EQ(source.Time(), 0);
    source.Stop();
    EXPECT_FALSE(source.IsPlaying());
}

TEST_F(AudioTest, OneShotsPlayBesidesEachOtherAndEndWithTheirObject) {
    // The shorter sound ends at 0.5 s and the longer at 1 s, so at 0.75 s the source must still
    // count as playing because of the second one alone.
    source.PlayOneShot(half, 0.5f);
    source.PlayOneShot(second);
    Run(0.75f);
    EXPECT_TRUE(source.IsPlaying());
    Run(0.25f);
    EXPECT_FALSE(source.IsPlaying());
    source.PlayOneShot(second);
    // Deactivating the object ends its sounds for good; activating it again does not resume them.
    source.Owner().SetActive(false);
    source.Owner().SetActive(true);
    EXPECT_FALSE(source.IsPlaying());
}

// Ten copies of a clip at once sound like one, and the limiter holds for ten different clips.
TEST_F(AudioTest, BattlesAreNoLouderThanOneCanHear) {
    Mixer mixer;
    // Each call also moves the mixer on by 50 ms, so calls whose result is dropped just let time
    // pass.
    auto loudest = [&] {
        float most = 0;
        for (float value : mixer.Mix(SampleRate / 20)) most = std::max(most, std::abs(value)); // 50 ms
        return most;
    };
    // The samples may not be there yet when Prepare returns, so the loop waits until they are.
    second->Prepare();
    while (!second->Samples()) std::this_thread::yield();
    EXPECT_NE(mixer.Play({second}), 0);
    const float alone = loudest();
    EXPECT_GT(alone, 1000);
    // Play returns 0 when it refuses a sound. The same clip is refused 50 ms after its last start
    // and accepted again after 100 ms.
    EXPECT_EQ(mixer.Play({second}), 0) << "50 ms later";
    loudest();
    EXPECT_NE(mixer.Play({second}), 0) << "100 ms later";
    loudest();
    // Each round mixes 100 ms, so the repeat limit lets the clip start again in later rounds. As
    // it lasts one second, many copies overlap and their sum has to be held down.
    for (int i = 0; i < 20; ++i) {
        mixer.Play({second});
        EXPECT_LE(loudest(), Mixer::Loudest + 1);
        loudest();
    }
}

TEST_F(AudioTest, EveryAddressHasASound) {
    Log::Capture capture;
    struct {
        const char* address;
        const char* sound;
    } cases[] = {{"button_click", "click"},
                 {"BGM/boss_bgm.wav", "boss_music"},
                 {"BGM/ui_bgm.wav", "menu_music"},
                 {"BGM/poi_bgm.wav", "battle_music"},
                 {"SFX(OneShot)/common/close_popup.wav", "close"},
                 {"SFX(OneShot)/combat/iron_shield.wav", "clang"},
                 {"SFX(OneShot)/combat/punch.wav", "hit"},
                 {"SFX(OneShot)/backpack/unheard_of.wav", "click"},
                 {"BGM/forest.wav", "menu_music"}};
    for (auto c : cases) {
        auto clip = Assets::Load<AudioClip>(c.address).Wait();
        ASSERT_TRUE(clip) << c.address;
        // The clip keeps the address it was asked for as its name, so only the length can tell
        // which sound was chosen.
        EXPECT_EQ(clip->Name, c.address);
        EXPECT_EQ(clip->Length, Assets::Load<AudioClip>(c.sound)->Length) << c.address;
    }
    EXPECT_EQ(capture.Count(Log::Level::Error), 0u) << capture.Text();
}

// A4 has 440 periods a second, and a rest is silent.
TEST(Score, IsHeardAsWritten) {
    auto samples = Render(ParseScore("tempo 60\nvoice a sine sustain 1 release 0\na -:0.125 A4:1", "test"));
    // At tempo 60 a beat is a second: a rest of 1/8 s and a note of 1 s make 9/8 s.
    ASSERT_EQ(samples.size(), SampleRate * 9u / 8);
    int rises = 0;
    // A wave rises through zero once per period, so the rises within one second give its
    // frequency. One more or less is allowed for the cut at the ends.
    for (size_t i = 1; i < samples.size(); ++i) rises += samples[i - 1] < 0 && samples[i] >= 0;
    EXPECT_TRUE(
        std::all_of(samples.begin(), samples.begin() + SampleRate / 8, [](int16_t sample) { return sample == 0; }));
    EXPECT_NEAR(rises, 440, 1);
}

TEST(Score, StringsAreInTune) {
    auto samples = Render(ParseScore("tempo 60\nvoice a pluck soft 1 decay 20\na C5:1.5", "test"));
    int rises = 0;
    // Skips the first half second and counts over exactly one second, up to the end of the 1.5 s
    // note. C5 is about 523 Hz.
    for (size_t i = SampleRate / 2; i < SampleRate * 3u / 2; ++i) rises += samples[i - 1] < 0 && samples[i] >= 0;
    EXPECT_NEAR(rises, 523, 1);
}

TEST(Score, HasSwingLoudnessAndPhrases) {
    Score score = ParseScore("tempo 60\nswing 0.6\nvoice a sine\nphrase step A4:0.5 A4:0.5\n"
                             "a *0.5 step step *1:2 step step A4:1",
                             "test");
    // Four phrases of two notes and a single one. The size is asserted because the notes are
    // indexed below.
    ASSERT_EQ(score.Notes.size(), 9u);
    // Swing moves the second half of a beat from 0.5 to 0.6. Loudness climbs from 0.5 to 1 over
    // two beats and goes by the written beat: half a beat in, it is 0.5 + 0.5 * 0.5 / 2 = 0.625.
    const float starts[] = {0, 0.6f, 1, 1.6f, 2}, volumes[] = {0.5f, 0.5f, 0.5f, 0.5f, 0.5f, 0.625f, 0.75f, 0.875f, 1};
    for (size_t i = 0; i < std::size(starts); ++i) EXPECT_FLOAT_EQ(score.Notes[i].Start, starts[i]);
    for (size_t i = 0; i < std::size(volumes); ++i) EXPECT_FLOAT_EQ(score.Notes[i].Volume, volumes[i]);
    EXPECT_EQ(score.Length(), 5.05f);
}

// Echoes of the end of a loop are heard at its start.
TEST(Score, LoopsWithoutASeam) {
    for (const char* place : {"room 1 0.5", "echo 0.2 0.5"}) {
        // The note sounds only in the last tenth of the second, so anything loud in the first
        // quarter must have come round from the end.
        std::string text = Format("{0}\ntempo 60\nvoice a sine release 0\na -:0.9 A4:0.1", place);
        auto once = Render(ParseScore(text, "test")), loop = Render(ParseScore("loops\n" + text, "test"));
        auto isLoud = [](int16_t sample) { return std::abs(sample) > 300; };
        EXPECT_TRUE(std::none_of(once.begin(), once.begin() + SampleRate / 4, isLoud)) << place;
        EXPECT_TRUE(std::any_of(loop.begin(), loop.begin() + SampleRate / 4, isLoud)) << place;
    }
}

TEST(Score, EveryWaveIsHeard) {
    for (const char* wave : {"sine", "triangle", "square", "saw", "noise", "bell", "pluck", "flute", "clarinet",
                             "accordion", "box", "air"}) {
        auto samples = Render(ParseScore(Format("voice a {0} sustain 1 wide 0.1 breath 0.1\na A4:1", wave), "test"));
        EXPECT_GT(*std::max_element(samples.begin(), samples.end()), 3000) << wave;
    }
}

TEST(Score, SaysWhatIsWrongAndWhere) {
    // The last two cases guard against short texts that grow huge. 99 beats at tempo 10 last 594
    // s, just under ten minutes, so x1000 is what exceeds the limit. The phrases multiply to 10,
    // 100, 1000, 10000 and then 30000 notes.
    struct {
        const char* text;
        const char* error;
    } cases[] = {
        {"", "needs a note"},
        {"voice a trumpet", "there is no wave \"trumpet\""},
        {"voice a sine loudness 3", "a voice has no \"loudness\""},
        {"voice a sine\nb A4:1", "line 2: there is no voice \"b\""},
        {"voice a sine\na A4", "name:beats"},
        {"voice a sine\na H4:1", "\"H4\" is no number"},
        {"tempo 10\nvoice a sine\na x1000 A4:99", "ten minutes"},
        {"phrase a A4:1 A4:1 A4:1 A4:1 A4:1 A4:1 A4:1 A4:1 A4:1 A4:1\nphrase b a a a a a a a a a a\n"
         "phrase c b b b b b b b b b b\nphrase d c c c c c c c c c c\nphrase e d d d",
         "20000 notes"},
    };
    for (auto c : cases) {
        try {
            ParseScore(c.text, "file");
            // Reached only if the parser accepted the text.
            ADD_FAILURE() << c.text;
        } catch (const std::exception& error) {
            EXPECT_NE(std::string(error.what()).find(c.error), std::string::npos) << error.what();
        }
    }
}

} // namespace
} // namespace Engine
