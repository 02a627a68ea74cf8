/*
 * Runs the application without a window on a temporary profile and builds by hand the canvas that
 * screens are put into. The constructor installs the common modules but does not start them, so a
 * test can add its own first. Start() then starts the container and loads the data by running
 * frames. The destructor clears the state that the process shares and compares the number of
 * logged errors.
 */
#include "Support/Screens.h"

#include "Engine/Base/Clock.h"
#include "Engine/Scene/SceneManager.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Canvas.h"
#include "Engine/UI/Interface.h"
#include "Kit/DataManager/DataManagerInstaller.h"
#include "Kit/DataManager/MasterDataManager.h"
#include "Kit/Localization/LocalizationService.h"
#include "Kit/UIModule/SceneInstaller.h"
#include "Kit/UIModule/ScreenFlow.h"
#include "Kit/Utilities/ApplicationVersionService.h"

#include <filesystem>
#include <unistd.h>

using namespace Kit;

namespace {

// In /dev/shm, where flushing costs nothing.
std::string EmptyFolder() {
    std::string folder = std::filesystem::exists("/dev/shm") ? "/dev/shm/" : testing::TempDir();
    // The process number keeps tests that run side by side apart. A folder left by an earlier
    // process with the same number is emptied.
    folder += "player-" + std::to_string(::getpid());
    std::filesystem::remove_all(folder);
    return folder;
}

Options WithoutWindow(const std::string& folder) {
    Options options;
    options.Headless = true;
    options.Data = folder;
    return options;
}

// The state before any scene file is loaded.
void MakePlaceForScreens(Container& project) {
    Object& canvas = Object::Create("Canvas");
    canvas.Add<Canvas>();
    auto& roots = canvas.Add<RootUICanvas>();
    for (auto [root, name] :
         {std::pair(&roots.rootUIShow, "rootUIShow"), std::pair(&roots.rootUIClosed, "rootUIClosed"),
          std::pair(&roots.rootUIOverlay, "rootUIOverlay")}) {
        *root = Object::Create(name, &canvas);
        (*root)->Require<RectTransform>().Stretch();
    }
    // Screens moved below this root disappear with it, because it is inactive.
    roots.rootUIClosed->SetActive(false);
    // Comes last, since the roots have to be filled in before the installer sees them.
    canvas.Add<BaseSceneInstaller>().InstallBindings(project);
}

} // namespace

// The folder is emptied before the application opens it, which relies on the order of the members.
ScreensTest::ScreensTest()
    : folder(EmptyFolder()), application(WithoutWindow(folder)), project(application.Services()) {
    Interface::SetScreen({1080, 1920});
    project.Bind<LocalSaveConfig>().FromInstance(std::make_shared<LocalSaveConfig>(LocalSaveConfig{.Folder = ""}));
    InstallServices(project);
    InstallDataManager(project);
    InstallLocalization(project);
    InstallApplicationServices(project);
    InstallScreenFlow(project);
    SceneDirector::CurrentSceneName = "Test";
    MakePlaceForScreens(project);
    screens = &project.Resolve<ScreenManager>();
    director = &project.Resolve<SceneDirector>();
}

ScreensTest::~ScreensTest() {
    // Screens are closed while the container and its services still exist; the members are
    // destroyed after this body.
    screens->CleanUpAllScreen();
    SceneDirector::CurrentSceneName.clear();
    Clock::Reset();
    std::filesystem::remove_all(folder);
    // The starting number is taken after the application is built but before the constructor body,
    // so errors from the installers count, too.
    EXPECT_EQ(Log::ErrorCount(), errors) << "the log tells of errors that the test does not expect";
}

// Open() calls this each time, so a second call has to be harmless. Each Finish() runs at most 500
// frames of 0.02 s, which is 10 seconds of game time, and the second step begins after the first
// has ended.
void ScreensTest::Start() {
    project.Start();
    auto& data = project.Resolve<MasterDataManager>();
    Finish(data.Initialize());
    Finish(data.InitializeAllRegisteredDataManagers());
}
