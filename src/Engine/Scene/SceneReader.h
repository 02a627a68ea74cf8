#pragma once
// An entity scene on its way. It is read in parts while the game goes on, and then comes as a whole: nobody ever sees half
// of it.
//
//     EntitySceneReader reader(id);
//     while (reader.Step()) co_await NextFrame();
//     Entity scene = reader.Bring(world);

#include "Engine/Scene/EntityScene.h"

#include <deque>

namespace Engine {

class EntitySceneReader {
public:
    explicit EntitySceneReader(SceneId id); // a missing scene is logged
    bool Step();                            // once a frame; false when nothing is left to read
    Entity Bring(World& world, bool withAllSections = true);

private:
    static constexpr int FramesBeside = 12; // what was begun has them until somebody waits for it

    struct Begun {
        int Due;
        std::function<void()> Finish;
    };
    SceneId id;
    std::string name;
    std::shared_ptr<EntitySceneObjects> objects;
    std::vector<std::function<std::function<void()>()>> left; // the last one is next
    std::deque<Begun> begun;
    int frame = 0;
};

namespace Detail {
void AddPreparation(const ComponentClass& type, std::function<std::function<void()>(const Component&)> begin);
}

// For what takes long to read: f(const T&) begins it beside the game, and gives a function that ends it. Without a reader
// that has time for it, the converters read it themselves.
template<class T, class F> void AddPreparation(F begin) {
    Detail::AddPreparation(DefineComponent<T>(),
                           [begin](const Component& component) { return begin(static_cast<const T&>(component)); });
}

} // namespace Engine
