#pragma once
// Boss fights: the hero enters the arena's gate, the walls close, an introduction plays, and the fight lasts until all
// bosses or the hero are defeated. In a region's scene:
//
//     Garden_Gate   position=0,0,-6  BossAreaAuthoring Size=6,1  BossEntryPositionAuthoring position=0,0,5
//     Garden_Thorns position=0,0,-8  BossWallAuthoring Size=9,1 View=ThornWall
//
// An introduction that is interrupted returns control of the hero to the player. A boss in a dungeon needs no gate.

#include "Engine/Async/Task.h"
#include "Engine/Base/Math.h"
#include "Engine/Inject/Container.h"
#include "Engine/Scene/Component.h"
#include "Foundation/EntityCore/ViewEvents.h"

namespace Kit {
class GameQueueActionContext;
class ScreenManager;
} // namespace Kit

namespace Game {

class UserCommonManager;

struct BossAreaAuthoring : Component { // the gate
    Vector2 Size{4, 1};
    REFLECT(BossAreaAuthoring, Size)
};
struct BossEntryPositionAuthoring : Component { // where the hero is led, relative to the gate
    Vector3 position;
    REFLECT(BossEntryPositionAuthoring, position)
};
struct BossWallAuthoring : Component {
    Vector2 Size{4, 1}; // blocked while the wall is closed
    std::string View;
    REFLECT(BossWallAuthoring, Size, View)
};

// A wall of an arena, made of pieces (its child objects). Open and invisible until a fight begins.
class LockerWall final : public Component, public IEntityViewMono {
public:
    Vector2 Size;
    REFLECT(LockerWall, Size)

    void LockWall(); // animates the pieces, starting from the middle
    void UnlockWall();
    void BindEntity(World& world, Entity entity) override;

private:
    void Grow(float size, float seconds);

    World* world = nullptr;
    Entity wall;
};

// Changes the region's look for good once its boss is defeated: the skeleton on the same object plays another animation.
//
//     lamp  Scenery  SkeletonView Address=Lighthouse_Lamp StartAnimation=off  AfterBoss Boss=HarbourMaster Plays=on ShownFor=2
class AfterBoss final : public Component {
public:
    std::string Boss, Plays;
    float Delay = 0;    // seconds after the boss's defeat
    float ShownFor = 0; // seconds for which the camera shows the change; 0: never. Other screens wait for that long
    Vector3 Middle;     // what the camera looks at, relative to this object
    REFLECT(AfterBoss, Boss, Plays, Delay, ShownFor, Middle)

    void OnConstructed(const UserCommonManager& common, ScreenManager& screens, SignalBus& signals,
                       GameQueueActionContext& later);
    void Start() override;
    void OnDestroy() override { following = {}; }

private:
    Task<> Change();
    Task<> Show();

    const UserCommonManager* common = nullptr;
    ScreenManager* screens = nullptr;
    SignalBus* signals = nullptr;
    GameQueueActionContext* later = nullptr;
    Subscription following;
};

void InstallBosses(Container& project);

} // namespace Game
