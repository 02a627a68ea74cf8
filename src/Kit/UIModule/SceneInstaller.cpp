/*
 * Gives each scene with an installer its own child container and points ScreenManager at the
 * scene's root objects. Build runs all installers before it starts the container; Leave disposes
 * the container but holds on to it until the next scene with one leaves.
 */
#include "Kit/UIModule/SceneInstaller.h"

#include "Engine/Scene/SceneManager.h"
#include "Kit/UIModule/SceneDirector.h"
#include "Kit/UIModule/ScreenManager.h"

namespace Kit {

void BaseSceneInstaller::InstallBindings(Container& container) {
    RootUICanvas* canvas = rootUICanvas ? rootUICanvas.Get() : Owner().GetInChildren<RootUICanvas>(true);
    // Without a canvas the screen roots stay as they were.
    if (!canvas) return;
    auto& screens = container.Resolve<ScreenManager>();
    screens.RootUICanvas = canvas;
    screens.CurrentRootScreen = canvas->RootUIShowTransform();
    screens.CurrentHiddenRoot = canvas->RootUIClosedTransform();
    screens.CurrentOverlayRoot = canvas->RootUIOverlayTransform();
}

SceneContexts::SceneContexts(Container& project) : project(project), projectIsCurrent(project) {}

void SceneContexts::Dispose() {
    // First, so that no scene event reaches Build or Leave while the contexts go.
    subscriptions.Clear();
    contexts.clear();
    lastServices.reset();
}

void SceneContexts::Initialize() {
    subscriptions += SceneManager::OnBuilt.Subscribe([this](Scene& scene) { Build(scene); });
    subscriptions += SceneManager::OnUnloaded.Subscribe([this](Scene& scene) { Leave(scene); });
}

void SceneContexts::Build(Scene& scene) {
    std::vector<BaseSceneInstaller*> installers;
    for (Object* object : scene.Roots()) {
        for (auto* installer : object->GetAllInChildren<BaseSceneInstaller>(true)) installers.push_back(installer);
    }
    if (installers.empty()) return;
    if (SceneDirector::CurrentSceneName.empty()) SceneDirector::CurrentSceneName = scene.Name; // the program's first
    auto services = project.CreateChild();
    // Taken before the pointer moves into the context; the container itself stays where it is.
    Container& container = *services;
    contexts.push_back(std::unique_ptr<Context>(new Context{&scene, std::move(services), CurrentContainer(container)}));
    for (auto* installer : installers) installer->InstallBindings(container);
    container.Start();
}

void SceneContexts::Leave(Scene& scene) {
    auto context = std::find_if(contexts.begin(), contexts.end(), [&](auto& one) { return one->Place == &scene; });
    if (context == contexts.end()) return;
    auto& screens = project.Resolve<ScreenManager>();
    // With a canvas still set, the screens are left alone.
    if (!screens.RootUICanvas) screens.CleanUpAllScreen(); // the scene changed without the SceneDirector
    (*context)->Services->Dispose();
    // Leaving scene A keeps A's container; leaving B afterwards destroys A's and keeps B's.
    lastServices = std::move((*context)->Services);
    contexts.erase(context);
}

} // namespace Kit
