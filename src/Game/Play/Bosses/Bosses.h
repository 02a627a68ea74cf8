#pragma once
// A fight against bosses: the hero walks through the gate of an arena, it closes behind him, the camera shows who waits
// there, and the fight begins. It ends when all bosses have fallen, or the hero has and wakes elsewhere.
//
//     Garden_Gate   position=0,0,-6  BossAreaAuthoring Size=6,1  BossEntryPositionAuthoring position=0,0,5
//     Garden_Thorns position=0,0,-8  BossWallAuthoring Size=9,1 View=ThornWall
//
// Whatever breaks the introduction off gives the player his hero back. A boss in a dungeon needs no gate.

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
struct BossEntryPositionAuthoring : Component {
    Vector3 position;
    REFLECT(BossEntryPositionAuthoring, position)
};
struct BossWallAuthoring : Component {
    Vector2 Size{4, 1}; // where nobody walks while it is closed
    std::string View;
    REFLECT(BossWallAuthoring, Size, View)
};

// A wall of pieces, its children. It is open and out of sight until a fight begins.
class LockerWall final : public Component, public IEntityViewMono {
public:
    Vector2 Size;
    REFLECT(LockerWall, Size)

    void LockWall(); // the pieces grow out of the ground, from the middle to the sides
    void UnlockWall();
    void BindEntity(World& world, Entity entity) override;

private:
    void Grow(float size, float seconds);

    World* world = nullptr;
    Entity wall;
};

// What a region looks like once its boss has fallen: the figure beside it plays something else from then on.
//
//     lamp  Scenery  SkeletonView Address=Lighthouse_Lamp StartAnimation=off  AfterBoss Boss=HarbourMaster Plays=on ShownFor=2
class AfterBoss final : public Component {
public:
    std::string Boss, Plays;
    float Delay = 0;    // seconds after his fall
    float ShownFor = 0; // seconds in which the player sees nothing else, as soon as nothing lies over it. What would
                        // open meanwhile comes later
    Vector3 Middle;     // of what he sees, from the figure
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
