#pragma once
// The entrance of a dungeon in the open world. Spawners put it there by its row of the table "Dungeon"; a sign over it
// says when it can be used, and a tap tells what may be found inside.

#include "Game/World/GameMode/Components.h"
#include "Game/World/InteractivePoint/InteractiveButton.h"

namespace Kit {
class ScreenManager;
}

namespace Game {

class PoolSampler;

class DungeonKey final : public InteractHandler {
public:
    REFLECT(DungeonKey)

    void OnConstructed(ScreenManager& screens, PoolSampler& pools);
    bool InteractCondition() const override { return false; } // it only tells
    void OnEnterFocus() override;
    void OnStayFocus() override;
    void OnInteract() override;

private:
    bool BindEntityInternal(World& world, Entity entity) override { return world.Has<DungeonGateConfig>(entity); }

    ScreenManager* screens = nullptr;
    PoolSampler* pools = nullptr;
    int64_t shown = -1; // seconds
};

void InstallDungeon(Container& project);
void InstallDungeonScene(Container& scene);

} // namespace Game
