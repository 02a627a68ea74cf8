#pragma once
// Moves the player from one part of the game to another. A scene is a file `assets/…/1.MainScene.scene`, written like a
// template, but with as many objects at the left edge as it needs.
//
//     co_await SceneManager::Load("1.MainScene");                       // everything else goes, but permanent objects
//     co_await SceneManager::Load("Arena", LoadMode::Additive);
//     co_await SceneManager::ReleaseUnusedAssets();
//
// A load takes place at the beginning of the next frame, since whoever asks may belong to the scene that goes. Then, in
// this order: the old objects are destroyed, the new ones are made, OnBuilt builds their services, all objects awake.

#include "Engine/Async/Event.h"
#include "Engine/Async/Task.h"
#include "Engine/Scene/Scene.h"

namespace Engine {

enum class LoadMode { Single, Additive };

class SceneManager {
public:
    static Task<Scene*> Load(std::string name, LoadMode mode = LoadMode::Single);
    static Task<> Unload(std::string name); // nothing when it is not loaded
    static Scene* Find(std::string_view name);
    static Task<> ReleaseUnusedAssets();
    static void UnloadAll(); // at the end of the run, permanent objects too

    static inline Event<Scene&> OnBuilt;    // its objects exist and sleep
    static inline Event<Scene&> OnLoaded;   // they are awake
    static inline Event<Scene&> OnUnloaded; // its objects have gone
    // What stands in a scene without a readable file, so that no window stays empty.
    static void SetStandIn(std::function<void(Scene&)> fill);

private:
    static Scene& Build(const std::string& name, LoadMode mode);
    static bool Fill(Scene& scene);
    static void Leave(Scene& scene);
};

} // namespace Engine
