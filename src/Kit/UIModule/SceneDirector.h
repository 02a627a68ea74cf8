#pragma once
// Changes scenes: signals begin and end, clears the old scene's screens, releases its assets. Input is locked
// meanwhile.
//
//     co_await director.LoadSingleSceneAsync("1.MainScene");
//
// The game's own director derives from it.

#include "Engine/Inject/SignalBus.h"
#include "Engine/Scene/SceneManager.h"
#include "Kit/AssetLibrary/GameAssets.h"
#include "Kit/UIModule/ScreenSignals.h"

namespace Kit {

class SceneDirector {
public:
    SceneDirector(SignalBus& signalBus, GameAssets& gameAssets) : signalBus(signalBus), gameAssets(gameAssets) {}
    virtual ~SceneDirector() = default;

    // The scene that was entered last. Set when loading begins, so that the scene's first screens belong to it.
    static inline std::string CurrentSceneName;

    // Does nothing while the same scene is already loading.
    Task<> LoadSingleSceneAsync(std::string sceneName);
    // Loads several scenes at once; `activeScene` is one of them.
    Task<> LoadMultipleSceneAsync(std::string activeScene, std::vector<std::string> sceneNames);
    Task<> UnloadSceneAsync(std::string sceneName);

protected:
    SignalBus& signalBus;
    GameAssets& gameAssets;

private:
    Task<> Load(std::string activeScene, std::vector<std::string> sceneNames);

    Task<> loading;
    int newest = 0; // number of the latest load
};

} // namespace Kit
