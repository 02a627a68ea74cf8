// Events of the game play their sounds, and no sound is forgotten.

#include "Engine/Async/Sources.h"
#include "Engine/Audio/AudioSource.h"
#include "Engine/Data/Files.h"
#include "Engine/Scene/Assets.h"
#include "Engine/Scene/Scene.h"
#include "Game/Play/Defender/Signals.h"
#include "Game/Rules/TownModel/Signals.h"
#include "Game/World/GameMode/GameMode.h"
#include "Game/World/GameMode/Signals.h"
#include "Support/Worlds.h"

namespace Game {
namespace {

// Checks sounds from two sides. One test fires signals in a running world and looks among the
// scene's audio sources for the clip that each should start. The other needs no world: it gathers
// the words of all sources and data files into a set and looks up the name of each sound file
// there, so that a sound without any use is reported.
struct EventSoundsTest : SeenWorldsTest {
    static bool IsHeard(std::string_view sound) {
        return std::ranges::any_of(Scene::FindComponents<AudioSource>(), [&](AudioSource* source) {
            // A source may have no clip, so that is checked before its name is read.
            return source->IsPlaying() && source->Clip && source->Clip->Name == sound;
        });
    }
};

} // namespace

TEST_F(EventSoundsTest, SignalsPlayTheirSounds) {
    auto& signals = Get<SignalBus>();
    const struct {
        const char* sound;
        std::function<void()> fire;
    } cases[] = {
        {"house_done",
         [&] {
             signals.Fire(BuildingVFXSignal{"Finish", "1", 0});
         }},
        {"wave_next",
         [&] {
             signals.Fire(DefenderWaveChangedSignal{1, 2, 3});
         }},
        {"mill_break", [&] { signals.Fire(DefendObjectDeathSignal{true}); }},
        {"choice_offer", [&] { signals.Fire(DefenderAbilityChoicesSignal{}); }},
        {"portal_through", [&] { signals.Fire(DungeonEnterRoomSignal{}); }},
    };
    for (const auto& c : cases) {
        // The sound must be silent beforehand, or one that was already playing would pass the
        // check after the signal. No frame runs in between, so the sound has to start while the
        // signal is being fired.
        EXPECT_FALSE(IsHeard(c.sound)) << c.sound;
        c.fire();
        EXPECT_TRUE(IsHeard(c.sound)) << c.sound;
    }
}

// A sound belongs to the game if a source, table, template, scene or map contains its name or one of its words.
TEST(Sounds, AreAllUsed) {
    std::string text;
    // Only "src" is read, so the names listed in this test don't count as a use.
    for (const auto& [path, source] : Engine::ReadSources({"src"})) text += source;
    for (const char* ending : {"csv", "json", "template", "scene", "land", "timeline", "figure"}) {
        for (const std::string& file : Assets::FilesEnding(ending)) {
            // A name that occurs only in this table doesn't count as a use.
            if (!file.ends_with("Default Table.csv")) text += Assets::ReadText(file);
        }
    }
    std::set<std::string, std::less<>> words;
    for (size_t i = 0; i < text.size(); ++i) {
        // Text is cut at each character that is not part of a word, so "a.b" gives "a" and "b". No
        // empty word gets into the set.
        if (!Engine::IsWord(text[i])) continue;
        const size_t begin = i;
        while (i < text.size() && Engine::IsWord(text[i])) ++i;
        words.emplace(text, begin, i - begin);
    }
    for (const std::string& file : Assets::FilesEnding("sound")) {
        const std::string name = std::filesystem::path(file).stem(), score = Assets::ReadText(file);
        // A name built at run time is found by its beginning: "step_grass" is looked up as "step_"
        // too. Without an underscore, npos + 1 wraps to 0 and the beginning is empty, which
        // matches nothing in the set.
        bool isUsed = words.contains(name) || words.contains(name.substr(0, name.find('_') + 1)); // "step_{0}"
        const size_t begin = score.starts_with("words ") ? 6 : score.find("\nwords ") + 7;
        if (begin > 6) {
            std::istringstream others(score.substr(begin, score.find('\n', begin) - begin));
            for (std::string word; others >> word;) isUsed |= words.contains(word);
        }
        EXPECT_TRUE(isUsed) << name << " is never played";
    }
}

} // namespace Game
