/*
 * Loads scenes from files and unloads them. Load and Unload wait for the next frame and then work
 * in one go through Build and Leave. Loaded owns the scenes made here; the permanent and the
 * unnamed first scene aren't in it, so Leave only empties those two.
 */
#include "Engine/Scene/SceneManager.h"

#include "Engine/Async/Loop.h"
#include "Engine/Base/Log.h"
#include "Engine/Scene/Assets.h"
#include "Engine/Scene/SleepingTree.h"

namespace Engine {

namespace {
std::vector<std::unique_ptr<Scene>>& Loaded() {
    static auto& scenes = *new std::vector<std::unique_ptr<Scene>>;
    return scenes;
}
} // namespace

Scene* SceneManager::Find(std::string_view name) {
    for (auto& scene : Loaded()) {
        if (scene->Name == name) return scene.get();
    }
    return nullptr;
}

Task<Scene*> SceneManager::Load(std::string name, LoadMode mode) {
    co_await NextFrame();
    co_return &Build(name, mode);
}

Scene& SceneManager::Build(const std::string& name, LoadMode mode) {
    if (mode == LoadMode::Single) {
        // A copy, because Leave deletes scenes and so changes the list behind All.
        for (Scene* scene : std::vector(Scene::All().begin(), Scene::All().end())) {
            if (scene != &Scene::Permanent()) Leave(*scene);
        }
    }
    Scene& scene = *Loaded().emplace_back(std::make_unique<Scene>(name));
    // Must be read before MakeActive below replaces it.
    Scene& before = Scene::Active();
    scene.Sleep();
    scene.MakeActive(); // so that objects created by installers belong to it
    Fill(scene);
    OnBuilt(scene);
    if (mode == LoadMode::Additive) before.MakeActive();
    // Comes last, so Awake finds the services from OnBuilt. In additive mode the earlier scene is
    // active again by then and gets the objects that Awake creates without a parent.
    scene.Wake();
    return scene;
}

void SceneManager::Fill(Scene& scene) {
    std::string file = Assets::FindFile(scene.Name, {"scene"});
    // The scene stays loaded but empty, and Build goes on.
    if (file.empty()) return Log::Error("There is no scene \"{0}\"", scene.Name);
    ReadSceneFile(*scene.root, file);
}

void SceneManager::Leave(Scene& scene) {
    scene.DestroyObjects();
    // Handlers still get a valid scene; the next line deletes it if it is in Loaded.
    OnUnloaded(scene);
    std::erase_if(Loaded(), [&](auto& loaded) { return loaded.get() == &scene; });
}

Task<> SceneManager::Unload(std::string name) {
    co_await NextFrame();
    // Looked up after the wait, since the scene may have been unloaded meanwhile.
    if (Scene* scene = Find(name)) Leave(*scene);
}

Task<> SceneManager::ReleaseUnusedAssets() {
    co_await LastPoint(); // by then the objects destroyed in this frame are freed
    Assets::ReleaseUnused();
}

void SceneManager::UnloadAll() {
    // In reverse, so that the permanent scene is emptied after the others.
    for (Scene* scene : std::vector(Scene::All().rbegin(), Scene::All().rend())) Leave(*scene);
    Scene::EndFrame();
}

} // namespace Engine
