/*
 * Starts the whole game without a window, up to a running world. The application's container holds
 * the game's services and loaded data; a child container holds the main scene, whose controller
 * creates the world. Units are made by the game's own factories, so they carry what they have in
 * play. Leaving goes the other way round: first the world, then the scene, then the folder. A
 * second fixture adds cameras and a canvas for tests that need views.
 */
#include "Support/Worlds.h"

#include "Engine/Audio/AudioSource.h"
#include "Engine/Entities/Transform.h"
#include "Engine/Scene/Assets.h"
#include "Engine/Scene/Scene.h"
#include "Engine/UI/Canvas.h"
#include "Foundation/EntityCore/GlobalRandom.h"
#include "Game/Rules/UserData/UserDataManager.h"
#include "Game/Start/Installers/GameProjectInstaller.h"
#include "Game/Start/Installers/SceneInstallers.h"
#include "Game/World/CommonSystems/EnemyPrefabFactory.h"
#include "Game/World/CommonSystems/HeroFactory.h"
#include "Game/World/View/CameraController.h"
#include "Game/World/WorldController/WayfarWorldController.h"
#include "Kit/DataManager/MasterDataManager.h"
#include "Kit/UIModule/RootUICanvas.h"
#include "Kit/UIModule/ScreenManager.h"

#include <filesystem>
#include <unistd.h>

using namespace Game;

namespace {

// Empties the folder before the application can read an old save from it.
Options WithoutWindow(const std::string& folder) {
    std::filesystem::remove_all(folder);
    Options options;
    options.Headless = true;
    options.Data = folder;
    return options;
}

} // namespace

WorldsTest::WorldsTest()
    : folder(testing::TempDir() + "world-" + std::to_string(::getpid())), application(WithoutWindow(folder)) {
    Container& project = application.Services();
    InstallGame(project);
    // InstallGame() has bound its own save settings, so they are replaced, and this has to happen
    // before the container starts.
    project.Rebind<LocalSaveConfig>().FromInstance(std::make_shared<LocalSaveConfig>(LocalSaveConfig{.Folder = ""}));
    project.Start();
    auto& data = project.Resolve<MasterDataManager>();
    // The result is not awaited; two frames are given to each step, and the player's data is
    // loaded after the tables.
    data.Initialize().Forget();
    Frames(2);
    data.InitializeAllRegisteredDataManagers().Forget();
    Frames(2);

    scene = project.CreateChild();
    current.emplace(*scene);
    InstallMainScene(*scene);
    scene->Start();
    // Seeded before the controller creates the world, so that random choices made on the way are
    // repeatable, too.
    GlobalRandom::Seed(7);
    auto& controller = Get<WayfarWorldController>();
    controller.Initialize(GameStates::InGame);
    world = controller.WorldInstance();
}

WorldsTest::~WorldsTest() {
    // The controller lives in the scene's container, so it is cleaned up before that is disposed.
    // After UnloadScene() the scene has been disposed already, and these calls come on top of
    // that.
    Get<WayfarWorldController>().Cleanup();
    scene->Dispose();
    // Released before the scene it was made from.
    current.reset();
    scene.reset();
    std::filesystem::remove_all(folder);
    EXPECT_EQ(Log::ErrorCount(), errors) << "the log tells of errors that the test does not expect";
}

// True if a playing source holds this very clip. It relies on a second load of the same path
// giving the same clip, and on the load being finished at once.
bool WorldsTest::IsHeard(std::string_view music) {
    return std::ranges::any_of(Scene::FindComponents<AudioSource>(), [&](AudioSource* source) {
        return source->IsPlaying() && source->Clip == Assets::Load<AudioClip>(music).Result();
    });
}

void WorldsTest::UnloadScene() {
    Get<ScreenManager>().CleanUpAllScreen();
    scene->Dispose();
    // The pointer would outlive its scene. AddHero(), AddEnemy() and Stat() need a world and
    // cannot be used after this.
    world = nullptr;
}

// Uses the character that the player has selected, at its current level. The factory is given no
// place, so it is set afterwards, and four frames let the systems take up the hero.
Entity WorldsTest::AddHero(Vector3 place) {
    const Character& hero = *Get<UserDataManager>().GetSelectedCharacter();
    Entity entity = Get<HeroFactory>().CreateEntity(*world, {*hero.StaticData, hero.CurrentLevel});
    world->Edit<LocalTransform>(entity).Position = place;
    Frames(4);
    return entity;
}

// Runs no frames, unlike AddHero(), so a test can place several enemies before any of them acts.
// The place goes into the spawn data and into the transform.
Entity WorldsTest::AddEnemy(const std::string& id, int level, Vector3 place) {
    const EnemyRecord& record = Get<EnemyBlueprint>().GetDataById(id);
    Entity entity = Get<EnemyPrefabFactory>().CreateEntity(*world, {record, level}, {"Test", place, id, 2});
    world->Edit<LocalTransform>(entity).Position = place;
    return entity;
}

float WorldsTest::Stat(Entity unit, Name name) const {
    return world->Exists(unit) ? world->Get<StatHashMap>(unit).Current(name) : 0;
}

SeenWorldsTest::SeenWorldsTest() {
    Object& root = Object::Create("cameras");
    Object& eye = Object::Create("eye", &root); // not in the view's tree, since the camera follows views
    // Inactive while it is put together, so that the controller does not wake before its cameras
    // and target groups are set. SetActive(true) below comes after the last of them.
    eye.SetActive(false);
    eye.Add<Camera>();
    eye.Add<CameraBrain>();
    auto& camera = eye.Add<CameraController>();
    for (auto* view : {&camera.playerTrackingCamera, &camera.tutorialCamera, &camera.townCamera,
                       &camera.combatBossCamera, &camera.showcaseBossCamera, &camera.idleCamera})
        *view = Object::Create("view", &root).Add<VirtualCamera>();
    camera.bossTargetGroup = Object::Create("bosses", &root).Add<TargetGroup>();
    camera.playerTargetGroup = Object::Create("players", &root).Add<TargetGroup>();
    eye.SetActive(true);
    cameras = eye;
    canvas = Object::Create("Canvas");
    canvas->Add<Canvas>();
    auto& screens = Get<ScreenManager>();
    // The screen manager is pointed at this canvas by hand, since no scene file supplies one.
    screens.RootUICanvas = canvas->Add<RootUICanvas>();
    screens.CurrentRootScreen = screens.CurrentOverlayRoot = canvas;
}

// Runs before the destructor of WorldsTest, so the screen manager can still be resolved. Screens
// are closed first, because they hang on the canvas destroyed below.
SeenWorldsTest::~SeenWorldsTest() {
    Get<ScreenManager>().CleanUpAllScreen();
    // `cameras` is the eye; its parent also holds the views and target groups, so destroying the
    // parent removes them all.
    if (cameras) cameras->Parent()->DestroyNow();
    if (canvas) canvas->DestroyNow();
}
