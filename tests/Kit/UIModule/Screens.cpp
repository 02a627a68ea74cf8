/*
 * Builds a scratch asset folder of scenes and view templates, points the asset system at it, and
 * brings up the container, the screen manager and the scene director on top, with a first scene
 * loaded. Teardown closes screens and scenes before the tweens and removes the folder last. Frame
 * steps the systems by hand, so a test decides how much time passes.
 */
#include "Kit/UIModule/Screens.h"

#include "Engine/Animation/Animation.h"
#include "Engine/Data/Files.h"
#include "Engine/Scene/Camera.h"
#include "Engine/UI/Dressed.h"
#include "Engine/UI/Register.h"

#include <filesystem>

namespace Kit {

namespace {
const char* scene = "Canvas  Canvas  RootUICanvas  BaseSceneInstaller\n"
                    "    rootUIShow  inset=0\n"
                    "    rootUIClosed  inset=0 active=false\n"
                    "    rootUIOverlay  inset=0\n";

// Comes and goes in a tenth of a second.
const char* animated = "{0}  inset=0  {0}  TweenTransition\n"
                       "    panel size=600,600  Image\n"
                       "        btnClose size=200,100  Button\n"
                       "        btnBuy size=200,100 at=0,200  Button\n"
                       "        txtTitle  Text Touchable=false\n"
                       "        + TweenAnimation Id=Intro Kind=Scale To=0 IsFrom=true Duration=0.1\n"
                       "        + TweenAnimation Id=Outro Kind=Fade To=0 Duration=0.1\n";
} // namespace

ScreensTest::ScreensTest() {
    std::filesystem::remove_all(folder);
    for (const char* name : {"First", "Second"}) WriteFileWhole(folder + "/" + name + ".scene", scene);
    // The name fills both {0}, the root object's name and the view class on it, so one file begins
    // "BagPopupView  inset=0  BagPopupView".
    for (const char* name : {"AnimatedShopView", "BagPopupView"})
        WriteFileWhole(folder + "/" + name + ".template", Format(animated, name));
    // This one is read from the folder that was set before the test, so its text is copied over
    // before SetFolder switches away.
    WriteFileWhole(folder + "/UIPopupNotice.template", ReadFile(before + "/kit/UIPopupNotice.template"));
    Assets::SetFolder(folder);
    Interface::SetScreen({1080, 1920});
    RegisterInterface();
    RegisterComponents<TweenAnimation, Animator, TimelinePlayer, Dressed, Camera>();
    InstallScreenFlow(project);
    project.Start();
    screens = &project.Resolve<ScreenManager>();
    director = &project.Resolve<SceneDirector>();
    // Finish calls Frame until the load is done, so what a frame touches has to be set up by now.
    Finish(director->LoadSingleSceneAsync("First"));
}

ScreensTest::~ScreensTest() {
    screens->CleanUpAllScreen();
    SceneManager::UnloadAll();
    Tweens::KillAll();
    Assets::SetFolder(before);
    std::filesystem::remove_all(folder);
}

void ScreensTest::Frame(float seconds) {
    // Tasks and tweens run before the layout, so what they change is laid out and drawn in the
    // same frame.
    EventSystem::Current().Update();
    loop.Update(seconds);
    Tweens::Update(seconds, seconds);
    Scene::Update(seconds);
    Scene::LateUpdate();
    Interface::Layout();
    Interface::Draw();
    loop.EndFrame();
    Scene::EndFrame();
}

} // namespace Kit
