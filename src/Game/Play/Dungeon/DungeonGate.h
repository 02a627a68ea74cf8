#pragma once
// Sign above a dungeon gate: shows its cooldown; a tap lists the possible loot. Spawners create the gate from its row in
// the table "Dungeon".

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
    bool InteractCondition() const override {
        return false;
    } // the hero cannot interact with it, only the player can tap it
    void OnEnterFocus() override;
    void OnStayFocus() override;
    void OnInteract() override;

private:
    bool BindEntityInternal(World& world, Entity entity) override { return world.Has<DungeonGateConfig>(entity); }

    ScreenManager* screens = nullptr;
    PoolSampler* pools = nullptr;
    int64_t shown = -1; // seconds of cooldown; -1: nothing yet
};

void InstallDungeon(Container& project);
void InstallDungeonScene(Container& scene);

} // namespace Game
