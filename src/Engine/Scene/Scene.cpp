/*
 * Keeps the list of existing scenes and the active one, and passes the steps of a frame on to
 * SceneFrame. A scene enters the list in its constructor and leaves it in its destructor, after
 * its objects are destroyed. Two scenes are created on demand and never deleted: the permanent
 * one, and an unnamed one that is active while no other is.
 */
#include "Engine/Scene/Scene.h"

#include "Engine/Scene/SceneFrame.h"

namespace Engine {

namespace {
std::vector<Scene*>& Scenes() {
    static auto& scenes = *new std::vector<Scene*>;
    return scenes;
}
Scene* active = nullptr;
} // namespace

Scene::Scene(std::string_view name) : Name(name), root(new Object(name)) {
    root->rootOf = this;
    root->active = true;
    Scenes().push_back(this);
}

Scene::~Scene() {
    DestroyObjects();
    std::erase(Scenes(), this);
    if (active == this) active = nullptr;
    delete root;
}

void Scene::DestroyObjects() {
    // Destroying objects may create new ones.
    for (bool any = true; std::exchange(any, false);) {
        // Goes over a copy, since hooks may change the list. If destroying A creates B, the next
        // pass destroys B; a pass that meets only gone objects is the last.
        for (Object* object : std::vector(root->children)) {
            any |= !object->gone;
            object->DestroyNow();
        }
    }
}

// Clears only the root's own flag and tells no child, so it belongs before the scene is filled.
void Scene::Sleep() { root->active = false; }

void Scene::Wake() {
    root->MarkActive(true);
    root->WakeAll();
    root->EnableAll();
}

Scene& Scene::Permanent() {
    static Scene& scene = *new Scene("Permanent");
    return scene;
}

Scene& Scene::Active() {
    // Created before `first`, so that it also comes before it in the list.
    Permanent();
    static Scene& first = *new Scene(""); // active until the first scene is loaded
    return active ? *active : first;
}

void Scene::MakeActive() { active = this; }

// The span points into the list itself: copy it before a loop that creates or deletes scenes.
std::span<Scene* const> Scene::All() {
    Active();
    return Scenes();
}

Object* Scene::Find(std::string_view nameOrPath) {
    std::string_view first = nameOrPath.substr(0, nameOrPath.find('/'));
    // "a/b/c" gives "a" and "b/c". For a plain "a" the min keeps the start within the string, and
    // the rest is empty.
    std::string_view rest = nameOrPath.substr(std::min(first.size() + 1, nameOrPath.size()));
    auto find = [&](auto& self, std::span<Object* const> objects) -> Object* {
        for (Object* object : objects) {
            if (!object->IsActive() || !object->IsAlive()) continue;
            if (object->Name == first) {
                Object* found = object->Find(rest);
                if (found && found->IsActive()) return found;
            }
            if (!rest.empty()) continue; // paths start at the root
            if (Object* found = self(self, object->Children())) return found;
        }
        return nullptr;
    };
    for (Scene* scene : All()) {
        if (Object* found = find(find, scene->Roots())) return found;
    }
    return nullptr;
}

void Scene::Update(float delta, float unscaledDelta) {
    SceneFrame& frame = SceneFrame::Current();
    frame.Delta = delta;
    frame.UnscaledDelta = unscaledDelta;
    frame.RunStarts();
    frame.RunUpdates();
}

void Scene::LateUpdate() {
    // Runs again for components that were enabled during Update, so that they start before the
    // LateUpdate pass.
    SceneFrame::Current().RunStarts();
    SceneFrame::Current().RunLateUpdates();
}

void Scene::EndFrame() { SceneFrame::Current().End(); }
float Scene::Delta() { return SceneFrame::Current().Delta; }
float Scene::UnscaledDelta() { return SceneFrame::Current().UnscaledDelta; }

} // namespace Engine
