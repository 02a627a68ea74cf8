#pragma once
// A scene: the root of an object tree that is loaded and unloaded as a whole, such as the main menu or the loading
// screen. There is always an active scene, which gets new objects, and a permanent one that is never unloaded, for
// music, sessions and the event system. SceneManager.h loads scenes from files.

#include "Engine/Scene/Object.h"

namespace Engine {

class Scene {
public:
    explicit Scene(std::string_view name);
    ~Scene(); // destroys its objects at once
    Scene(const Scene&) = delete;

    std::string Name;
    std::span<Object* const> Roots() const { return root->Children(); }
    void DestroyObjects(); // OnDisable and OnDestroy run within the call

    static Scene& Active();
    void MakeActive();
    static Scene& Permanent();
    static std::span<Scene* const> All(); // the permanent one first

    // By name anywhere, or by a path "a/b/c" from the root of a scene; active objects only.
    static Object* Find(std::string_view nameOrPath);
    template<class T> static T* FindComponent(bool withInactive = false) {
        for (Scene* scene : All()) {
            for (Object* object : scene->Roots()) {
                if (T* found = object->GetInChildren<T>(withInactive)) return found;
            }
        }
        return nullptr;
    }
    template<class T> static std::vector<T*> FindComponents(bool withInactive = false) {
        std::vector<T*> all;
        for (Scene* scene : All()) {
            for (Object* object : scene->Roots()) {
                for (T* found : object->GetAllInChildren<T>(withInactive)) all.push_back(found);
            }
        }
        return all;
    }

    // Called by the application once a frame, in this order. EndFrame frees the objects destroyed in the frame.
    static void Update(float delta) { Update(delta, delta); }
    static void Update(float delta, float unscaledDelta);
    static void LateUpdate();
    static void EndFrame();
    static float Delta(); // seconds of the current frame
    static float UnscaledDelta();

private:
    friend class Object;
    friend class SceneManager;
    void Sleep();
    void Wake(); // awakes all objects once the scene is complete

    Object* root;
};

} // namespace Engine
