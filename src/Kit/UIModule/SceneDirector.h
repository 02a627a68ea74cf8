#pragma once
// The one way from scene to scene. Everybody hears when a change begins and when it is over; the screens of the old
// scene are forgotten, and what was loaded for it is given back. Nothing takes touches meanwhile.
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

    // The scene that was entered last: from the beginning of its loading on, so that its first screens belong to it.
    static inline std::string CurrentSceneName;

    // Asking again for the scene that is on its way changes nothing.
    Task<> LoadSingleSceneAsync(std::string sceneName);
    // All of them together; one is the active scene.
    Task<> LoadMultipleSceneAsync(std::string activeScene, std::vector<std::string> sceneNames);
    Task<> UnloadSceneAsync(std::string sceneName);

protected:
    SignalBus& signalBus;
    GameAssets& gameAssets;

private:
    Task<> Load(std::string activeScene, std::vector<std::string> sceneNames);

    Task<> loading;
    int newest = 0; // number of the load that began last
};

} // namespace Kit
