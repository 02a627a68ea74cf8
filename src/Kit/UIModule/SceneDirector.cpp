/*
 * Runs a scene change from the begin signal to the end signal, with input locked until the old
 * assets are released. The begin signal lets ScreenManager drop its screens before any loading
 * starts.
 */
#include "Kit/UIModule/SceneDirector.h"

#include "Engine/UI/EventSystem.h"

namespace Kit {

Task<> SceneDirector::LoadSingleSceneAsync(std::string sceneName) {
    std::vector<std::string> names{sceneName};
    return LoadMultipleSceneAsync(std::move(sceneName), std::move(names));
}

Task<> SceneDirector::LoadMultipleSceneAsync(std::string activeScene, std::vector<std::string> sceneNames) {
    // Only the active scene's name is compared: a second request for it joins the running load,
    // while a request after the end loads it anew.
    if (loading.IsDone() || CurrentSceneName != activeScene)
        loading = Load(std::move(activeScene), std::move(sceneNames));
    return loading;
}

Task<> SceneDirector::Load(std::string activeScene, std::vector<std::string> sceneNames) {
    const int mine = ++newest;
    Subscription untouched = EventSystem::Current().Lock(); // the old scene's screens have lost their manager
    // Fired before CurrentSceneName changes, so receivers still see the old name.
    signalBus.Fire<StartLoadingNewSceneSignal>();
    const std::string previous = std::exchange(CurrentSceneName, activeScene);
    std::vector<Task<>> loads;
    // The first scene replaces what is loaded; the others are added to it.
    for (size_t i = 0; i < sceneNames.size(); ++i)
        loads.push_back(SceneManager::Load(sceneNames[i], i == 0 ? LoadMode::Single : LoadMode::Additive));
    co_await WhenAll(std::move(loads));
    if (Scene* active = SceneManager::Find(activeScene)) active->MakeActive();
    gameAssets.UnloadUnusedAssets(previous);
    co_await SceneManager::ReleaseUnusedAssets();
    untouched.End();
    if (mine == newest) signalBus.Fire<FinishLoadingNewSceneSignal>(); // otherwise a newer load signals its own end
}

Task<> SceneDirector::UnloadSceneAsync(std::string sceneName) {
    co_await SceneManager::Unload(sceneName);
    gameAssets.UnloadUnusedAssets(sceneName);
}

} // namespace Kit
