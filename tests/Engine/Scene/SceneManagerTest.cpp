// Changing scenes: which objects are destroyed, which stay, and in which order.

#include "Engine/Scene/SceneManager.h"
#include "Engine/Async/Loop.h"
#include "Engine/Base/Log.h"
#include "Engine/Data/Files.h"
#include "Engine/Scene/Template.h"

#include <filesystem>
#include <gtest/gtest.h>

using namespace Engine;

namespace {

// Collects what witnesses and the OnBuilt listener did, in order. It is a global and outlives a
// test, so the fixture clears it before each one.
std::string steps;

struct Witness : Component {
    Ref<Object> other;
    // The lookup of "Second" shows how much of the scene exists when First wakes. First stands
    // before Second in the file, so waking during the building would write "wakes alone".
    void Awake() override { steps += Owner().Name + (Scene::Find("Second") ? " wakes with all, " : " wakes alone, "); }
    void OnDestroy() override { steps += Owner().Name + " goes, "; }
    REFLECT(Witness, other)
};

// Moves to another scene in Awake.
struct Stayer : Component {
    int updates = 0;
    void Awake() override { Owner().KeepThroughLoads(); }
    void Update() override { ++updates; }
    REFLECT(Stayer)
};

struct SceneManagerTest : testing::Test {
    Loop loop;
    std::string folder = testing::TempDir() + "assets-of-scene-manager";
    std::string before = Assets::Folder();
    Subscriptions subscriptions;

    SceneManagerTest() {
        RegisterComponents<Witness, Stayer>();
        std::filesystem::remove_all(folder);
        // The reference other=Second points forward to a later line, so it can only be filled once
        // the whole file has been built.
        WriteFileWhole(folder + "/scenes/1.Main.scene", "First Witness other=Second\nSecond\n    inner\n");
        WriteFileWhole(folder + "/scenes/Broken.scene", "First Wittness\n");
        Assets::SetFolder(folder);
        steps.clear();
    }
    ~SceneManagerTest() {
        SceneManager::UnloadAll();
        Assets::SetFolder(before);
        std::filesystem::remove_all(folder);
    }
    // One simulated frame of 0.1 seconds. A load started before it has finished when it returns,
    // which is why the tests call it once after each Load.
    void Frame() {
        loop.Update(0.1f);
        Scene::Update(0.1f);
        loop.LastPoint();
        Scene::EndFrame();
    }
};

TEST_F(SceneManagerTest, ASingleLoadTakesTheOldBeforeTheNewIsBuilt) {
    Object::Create("Old").Add<Witness>();
    Object::Create("Music").KeepThroughLoads();
    subscriptions += SceneManager::OnBuilt.Subscribe([](Scene& scene) { steps += "services of " + scene.Name + ", "; });
    // Drops whatever Old's witness wrote when it was added, so that the comparison below covers
    // the load alone.
    steps.clear();
    auto load = SceneManager::Load("1.Main");
    EXPECT_EQ(steps, ""); // nothing yet, since the caller may belong to the old scene
    Frame();
    ASSERT_TRUE(load.IsDone());
    EXPECT_EQ(steps, "Old goes, services of 1.Main, First wakes with all, ");
    EXPECT_EQ(&Scene::Active(), load.Result());
    EXPECT_EQ(Scene::Find("First")->Get<Witness>()->other, Scene::Find("Second"));
    EXPECT_NE(Scene::Find("Music"), nullptr);

    Object::Create("Guest"); // belongs to the active scene
    // Loading the same name again replaces the earlier copy, and Guest goes with it because it was
    // made in that copy.
    SceneManager::Load("1.Main").Forget();
    Frame();
    EXPECT_EQ(Scene::Find("Guest"), nullptr);
    EXPECT_EQ(Scene::All().size(), 3u); // the permanent one, the first one, and this
}

TEST_F(SceneManagerTest, WhoLeavesAsHeWakesIsAlive) {
    WriteFileWhole(folder + "/scenes/Radio.scene", "Radio Stayer\nNext Witness\n");
    SceneManager::Load("Radio").Forget();
    Frame();
    SceneManager::Load("1.Main").Forget();
    Frame();
    Frame();
    ASSERT_NE(Scene::Find("Radio"), nullptr);
    // Three frames run in all. Whether Radio is updated in the very frame that builds it is left
    // open, hence at least 2 and not an exact number.
    EXPECT_GE(Scene::Find("Radio")->Get<Stayer>()->updates, 2);
    // A kept object doesn't go with its scene, so the test removes it itself.
    Scene::Find("Radio")->DestroyNow();
}

TEST_F(SceneManagerTest, AnAdditiveLoadLeavesTheOthers) {
    SceneManager::Load("1.Main").Forget();
    Frame();
    Log::Capture log;
    // Three different failures, each worth one log line: an unknown name, a path with ".." and a
    // file that names an unregistered component.
    SceneManager::Load("Nowhere", LoadMode::Additive).Forget();
    SceneManager::Load("../Broken", LoadMode::Additive).Forget();
    SceneManager::Load("Broken", LoadMode::Additive).Forget();
    Frame();
    EXPECT_TRUE(log.Contains("There is no scene \"Nowhere\""));
    EXPECT_TRUE(log.Contains("There is no scene \"../Broken\""));
    EXPECT_TRUE(log.Contains("scenes/Broken.scene:1: there is no component \"Wittness\""));
    EXPECT_EQ(log.Lines.size(), 3u);
    EXPECT_EQ(Scene::Active().Name, "1.Main");
    // Unloading a scene that was never loaded must still end properly and leave the objects of
    // 1.Main alone.
    SceneManager::Unload("Nowhere").Forget();
    Frame();
    EXPECT_EQ(SceneManager::Find("Nowhere"), nullptr);
    EXPECT_NE(Scene::Find("Second"), nullptr);
}

} // namespace
