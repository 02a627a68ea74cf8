#include "Engine/Audio/AudioSource.h"
#include "Engine/Base/Log.h"
#include "Engine/Scene/Assets.h"
#include "Engine/Scene/Scene.h"
#include <gtest/gtest.h>

namespace Engine {
namespace {

struct AudioTest : testing::Test {
    AudioSource& source = Object::Create("Source").Add<AudioSource>();
    std::shared_ptr<AudioClip> second = Sound("second", 60); // one beat = one second
    std::shared_ptr<AudioClip> half = Sound("half", 120);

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
    // The game's time stands still: sounds go on.
    static void Run(float seconds) {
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
    source.Pitch = 2;
    source.SetTime(0.25f);
    source.Play();
    Run(0.25f);
    EXPECT_EQ(source.Time(), 0.75f);
    Run(0.25f);
    EXPECT_EQ(source.Time(), 0.25f);
    source.SetTime(9);
    EXPECT_EQ(source.Time(), 1);
    source.SetTime(-1);
    EXPECT_EQ(source.Time(), 0);
    source.Stop();
    EXPECT_FALSE(source.IsPlaying());
}

TEST_F(AudioTest, OneShotsPlayBesidesEachOtherAndEndWithTheirObject) {
    source.PlayOneShot(half, 0.5f);
    source.PlayOneShot(second);
    Run(0.75f);
    EXPECT_TRUE(source.IsPlaying());
    Run(0.25f);
    EXPECT_FALSE(source.IsPlaying());
    source.PlayOneShot(second);
    source.Owner().SetActive(false);
    source.Owner().SetActive(true);
    EXPECT_FALSE(source.IsPlaying());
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
                 {"SFX(OneShot)/combat/hits/armored_hit.wav", "clang"},
                 {"SFX(OneShot)/combat/hits/fleshy_hit.wav", "hit"},
                 {"SFX(OneShot)/backpack/unheard_of.wav", "click"},
                 {"BGM/forest.wav", "menu_music"}};
    for (auto c : cases) {
        auto clip = Assets::Load<AudioClip>(c.address).Wait();
        ASSERT_TRUE(clip) << c.address;
        EXPECT_EQ(clip->Name, c.address);
        EXPECT_EQ(clip->Length, Assets::Load<AudioClip>(c.sound)->Length) << c.address;
    }
    EXPECT_EQ(capture.Count(Log::Level::Error), 0u) << capture.Text();
}

// A4 is 440 swings a second, and an eighth of silence stays silent.
TEST(Score, IsHeardAsWritten) {
    auto samples = Render(ParseScore("tempo 60\nvoice a sine sustain 1 release 0\na -:0.125 A4:1", "test"));
    ASSERT_EQ(samples.size(), SampleRate * 9u / 8);
    int rises = 0;
    for (size_t i = 1; i < samples.size(); ++i) rises += samples[i - 1] < 0 && samples[i] >= 0;
    EXPECT_TRUE(
        std::all_of(samples.begin(), samples.begin() + SampleRate / 8, [](int16_t sample) { return sample == 0; }));
    EXPECT_NEAR(rises, 440, 1);
}

TEST(Score, SaysWhatIsWrongAndWhere) {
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
    };
    for (auto c : cases) {
        try {
            ParseScore(c.text, "file");
            ADD_FAILURE() << c.text;
        } catch (const std::exception& error) {
            EXPECT_NE(std::string(error.what()).find(c.error), std::string::npos) << error.what();
        }
    }
}

} // namespace
} // namespace Engine
