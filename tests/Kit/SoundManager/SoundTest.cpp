// Which music plays how loud, and how many sounds, without an audio device.

#include "Kit/SoundManager/AudioManager.h"

#include "Engine/Async/Loop.h"
#include "Engine/Base/Log.h"
#include "Engine/Scene/Assets.h"
#include "Engine/Scene/SceneManager.h"
#include "Kit/DataManager/DataManagerInstaller.h"
#include "Kit/DataManager/MasterDataManager.h"
#include "Kit/Utilities/ApplicationVersionService.h"

#include <gtest/gtest.h>

namespace Kit {

namespace {

// Plays music and sounds through the real managers and reads the result back from the audio
// sources in the scene. The constructor installs the services, starts the container and then
// resolves the two managers that the tests drive. Time passes only in Wait, which steps the loop,
// the tweens and the scene together. Music stays at volume 0 until Load has brought in the
// settings.
struct SoundTest : testing::Test {
    SoundTest() {
        RegisterAudio();
        InstallApplicationServices(project);
        InstallDataManager(project);
        // Replaces the binding after the data manager is installed and before the container
        // starts, so that services created from then on get this config.
        project.Rebind<LocalSaveConfig>().FromInstance(config);
        InstallSound(project);
        project.Start();
        audio = &project.Resolve<AudioManager>();
        master = &project.Resolve<MasterDataManager>();
    }
    // Scenes and tweens are static, so sources and fades left over would reach the next test.
    ~SoundTest() override {
        SceneManager::UnloadAll();
        Tweens::KillAll();
    }
    void Load() {
        Finish(master->Initialize());
        Finish(master->InitializeAllRegisteredDataManagers());
    }
    void Finish(Task<> task) {
        // Gives up after 100 steps of 0.01 seconds, one second of loop time, so a task that never
        // ends cannot keep the loop going.
        for (int i = 0; i < 100 && !task.IsDone(); ++i) Wait(0.01f);
        task.Result();
    }
    void Wait(float seconds) {
        // Goes in frames of at most 0.05 seconds: 0.3 takes six. The limit of 0.001 drops the
        // rounding rest of the subtractions, which would otherwise add a tiny frame.
        for (; seconds > 0.001f; seconds -= 0.05f) {
            float frame = std::min(seconds, 0.05f);
            loop.Update(frame);
            Tweens::Update(0, frame); // the game's time stands still
            Scene::Update(0, frame);
            Scene::EndFrame();
        }
    }
    // "boss 0.5, town 0.5": what plays, in the order of the sources.
    static std::string Heard() {
        std::string text;
        for (AudioSource* source : Scene::FindComponents<AudioSource>()) {
            // Sources that have finished stay in the scene and are left out. Two decimals hide
            // float noise in the volumes.
            if (source->IsPlaying())
                text += Format("{0}{1} {2:0.##}", text.empty() ? "" : ", ", source->Clip->Name, source->Volume);
        }
        return text;
    }
    static size_t Sources() { return Scene::FindComponents<AudioSource>().size(); }

    LocalSaveConfig config{""};
    Loop loop;
    Container project;
    AudioManager* audio;
    MasterDataManager* master;
};

} // namespace

TEST_F(SoundTest, TheMostImportantMusicPlays) {
    audio->SetBaseBGM("town_music");
    EXPECT_EQ(Heard(), "town_music 0"); // until the settings are there
    Load();
    Wait(1);
    EXPECT_EQ(Heard(), "town_music 1");
    // Priority 30, a fade of one second and volume 0.8: after half a second the boss is at 0.4 and
    // the town has dropped to 0.5.
    audio->PushContextBGM("boss_music", 30, 1, 0.8f);
    // An equal priority does not push out the music that came first.
    audio->PushContextBGM("story_music", 30);
    audio->PushContextBGM("rest_music", 10);
    Wait(0.5f);
    EXPECT_EQ(Heard(), "boss_music 0.4, town_music 0.5");
    Wait(1);
    EXPECT_EQ(Heard(), "boss_music 0.8");
    // Out of the running at 0, the boss leaves story at 30 against rest at 10.
    audio->AdjustContextPriority("boss_music", 0);
    Wait(2);
    EXPECT_EQ(Heard(), "story_music 1");
    audio->AdjustContextPriority("rest_music", 31);
    Wait(2);
    EXPECT_EQ(Heard(), "rest_music 1");
    // With every context at 0, the base music returns.
    audio->AdjustContextPriority("rest_music", 0);
    audio->AdjustContextPriority("story_music", 0);
    Wait(2);
    EXPECT_EQ(Heard(), "town_music 1");
}

TEST_F(SoundTest, SettingsAreHeardAtOnceAndOutliveAReload) {
    Load();
    audio->SetBaseBGM("town_music");
    Wait(1);
    audio->SetMusicValue(0.5f);
    Wait(0.3f);
    EXPECT_EQ(Heard(), "town_music 0.5");
    // Counted before the reloads, since a reload must go on with the same sources and not add new
    // ones.
    size_t sources = Sources();
    for (int i = 0; i < 3; ++i) Finish(master->ReloadAllDataManager());
    Wait(0.3f);
    EXPECT_EQ(Heard(), "town_music 0.5");
    EXPECT_EQ(Sources(), sources);
    // Muting leaves the music playing at volume 0 and keeps its own setting, so 0.5 comes back
    // afterwards.
    audio->Data->MasterVolume = false;
    Wait(0.3f);
    EXPECT_EQ(Heard(), "town_music 0");
    EXPECT_EQ(audio->SoundVolume(), 0);
    audio->Data->MasterVolume = true;
    Wait(0.3f);
    EXPECT_EQ(Heard(), "town_music 0.5");
}

TEST_F(SoundTest, FewOfTheSameAndLoopsByName) {
    Load();
    for (int i = 0; i < 20; ++i) audio->PlaySound("hit");
    EXPECT_EQ(Sources(), size_t(SoundEffectManager::MaxConcurrentSameClip));
    Wait(5);
    EXPECT_EQ(Heard(), "");
    audio->PlaySound("rain", true, 0.5f);
    Log::Capture log;
    // A loop is known by its clip name, so the second request is refused and the first keeps its
    // volume of 0.5.
    audio->PlaySound("rain", true);
    EXPECT_TRUE(log.Contains("Loop sound already playing: rain"));
    // Far longer than the five seconds after which the hits were over, so only a loop is still
    // heard.
    Wait(60);
    audio->PlaySound("hit");
    EXPECT_EQ(Heard(), "rain 0.5, hit 1");
    // Stops loops only; the single hit plays to its end. Finished sources were used again, so
    // their number is still at the limit.
    audio->StopAllSound();
    EXPECT_EQ(Heard(), "hit 1");
    EXPECT_EQ(Sources(), size_t(SoundEffectManager::MaxConcurrentSameClip));
}

} // namespace Kit
