#pragma once
// Loads an entity scene over several frames, then adds it in one step: it is never visible half loaded.
//
//     EntitySceneReader reader(id);
//     while (reader.Step()) co_await NextFrame();
//     Entity scene = reader.Bring(world);

#include "Engine/Scene/EntityScene.h"

#include <deque>

namespace Engine {

class EntitySceneReader {
public:
    explicit EntitySceneReader(SceneId id); // logs a missing scene
    bool Step();                            // call once a frame; false when everything is read
    Entity Bring(World& world, bool withAllSections = true);

private:
    static constexpr int FramesBeside = 12; // frames that background work gets before Step waits for it

    struct Begun {
        int Due;
        std::function<void()> Finish;
    };
    SceneId id;
    std::string name;
    std::shared_ptr<EntitySceneObjects> objects;
    std::vector<std::function<std::function<void()>()>> left; // in reverse order
    std::deque<Begun> begun;
    int frame = 0;
};

// False for a world without systems, which is only asked what a scene contains.
bool LoadsSections(const World& world);

namespace Detail {
void AddPreparation(const ComponentClass& type, std::function<std::function<void()>(const Component&)> begin);
}

// For components that take long to read: f(const T&) starts reading in the background and returns a function that
// finishes it. Scenes loaded without an EntitySceneReader leave the work to the converters.
template<class T, class F> void AddPreparation(F begin) {
    Detail::AddPreparation(DefineComponent<T>(),
                           [begin](const Component& component) { return begin(static_cast<const T&>(component)); });
}

} // namespace Engine
