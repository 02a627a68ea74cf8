/*
 * Holds plain pointers to worlds, which are updated in the order they joined; the default one is
 * set separately.
 */
#include "Engine/Entities/Worlds.h"

#include "Engine/Entities/World.h"

namespace Engine {

namespace {
std::vector<World*> running;
World* defaultWorld = nullptr;
} // namespace

Subscription RunInFrame(World& world) {
    running.push_back(&world);
    return Subscription([&world] { std::erase(running, &world); });
}

void UpdateWorlds(float delta) {
    // An update may add or remove worlds.
    for (size_t i = 0; i < running.size(); ++i) running[i]->Update(delta);
}

World* DefaultWorld() { return defaultWorld; }
void SetDefaultWorld(World* world) { defaultWorld = world; }

} // namespace Engine
