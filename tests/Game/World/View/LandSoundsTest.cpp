// Music and ambient sounds by land, and a brook by distance.

#include "Engine/Audio/AudioSource.h"
#include "Engine/Entities/Transform.h"
#include "Engine/Render/Land.h"
#include "Engine/Scene/Assets.h"
#include "Engine/Scene/Scene.h"
#include "Game/Rules/Sound/GameSoundServices.h"
#include "Game/World/GameMode/GameMode.h"
#include "Support/Worlds.h"

namespace Game {
namespace {

// Puts lands into the scene, moves the hero between them and checks which clips can be heard. GoTo
// runs 240 frames after each move, so that the sounds have time to change before IsHeard searches
// the audio sources of the scene.
struct LandSoundsTest : WorldsTest {
    Entity hero = AddHero({0, 0, 0});

    ~LandSoundsTest() override {
        // The tests create their lands in the scene and don't remove them, so it is done here,
        // before the next test looks for lands.
        for (Land* land : Scene::FindComponents<Land>()) land->Owner().DestroyNow();
    }
    void GoTo(Vector3 place) {
        World().Edit<LocalTransform>(hero).Position = place;
        Frames(240);
    }
    static bool IsHeard(std::string_view sound) {
        for (AudioSource* source : Scene::FindComponents<AudioSource>()) {
            // A source that still plays at a volume of 0.1 or less counts as silent, so a faded
            // clip isn't heard.
            if (source->Clip == Assets::Load<AudioClip>(sound).Result() && source->IsPlaying() && source->Volume > 0.1f)
                return true;
        }
        return false;
    }
};

} // namespace

TEST_F(LandSoundsTest, OneHearsWhereOneIs) {
    Object::Create("Buttercup").Add<Land>();
    Object::Create("Wood").SetPosition({0, 0, 80});
    Scene::Find("Wood")->Add<Land>();
    GoTo({0, 0, 0}); // on the bridge
    EXPECT_TRUE(IsHeard("brook"));
    EXPECT_TRUE(IsHeard("birds"));
    EXPECT_TRUE(IsHeard("meadow_music"));
    // The lands lie 80 apart, with the middle at 40. One unit past it the meadow's music still
    // plays; at 50 the wood's has replaced it.
    GoTo({0, 0, 41});
    EXPECT_FALSE(IsHeard("brook"));
    EXPECT_TRUE(IsHeard("meadow_music")) << "the edge belongs to both";
    GoTo({0, 0, 50});
    EXPECT_TRUE(IsHeard("wood_music"));
    EXPECT_FALSE(IsHeard("meadow_music"));
}

TEST_F(LandSoundsTest, EachModeHasItsOwnTune) {
    Object::Create("TowerRoom").Add<Land>();
    World().EditSingle<GameModeStateData>().Current = EGameMode::Tower;
    // Dungeon music is requested as well, and the tower's tune must be heard all the same.
    Get<GameSoundServices>().PushBackGroundMusic(StaticValue::SoundString::DungeonBGM, BGMPriority::DungeonBgm);
    GoTo({0, 0, 0});
    EXPECT_TRUE(IsHeard("tower_music"));
}

} // namespace Game
