#pragma once
// Loads and unloads scenes. A scene is a file `assets/…/1.MainScene.scene`, written like a template but with any number
// of root objects.
//
//     co_await SceneManager::Load("1.MainScene");                       // unloads all others but the permanent one
//     co_await SceneManager::Load("Arena", LoadMode::Additive);
//     co_await SceneManager::ReleaseUnusedAssets();
//
// Loading happens at the beginning of the next frame, since the caller may belong to the scene that is unloaded. Steps:
// the old objects are destroyed, the new ones created, OnBuilt creates their services, all objects awake.

#include "Engine/Async/Event.h"
#include "Engine/Async/Task.h"
#include "Engine/Scene/Scene.h"

namespace Engine {

enum class LoadMode { Single, Additive };

class SceneManager {
public:
    static Task<Scene*> Load(std::string name, LoadMode mode = LoadMode::Single);
    static Task<> Unload(std::string name); // does nothing if it isn't loaded
    static Scene* Find(std::string_view name);
    static Task<> ReleaseUnusedAssets();
    static void UnloadAll(); // at the end of the program; includes the permanent scene

    static inline Event<Scene&> OnBuilt;    // objects exist but aren't awake
    static inline Event<Scene&> OnUnloaded; // objects are destroyed

private:
    static Scene& Build(const std::string& name, LoadMode mode);
    static void Fill(Scene& scene);
    static void Leave(Scene& scene);
};

} // namespace Engine
