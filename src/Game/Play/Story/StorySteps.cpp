/*
 * Ties two side effects of tutorial steps to a lifetime: the world's pause to a C++ object, a
 * pooled object to the step's entity.
 */
#include "Game/Play/Story/StorySteps.h"

#include "Foundation/TutorialSystem/StepHolds.h"
#include "Game/World/WorldController/WayfarWorldController.h"
#include "Kit/UIModule/ScreenManager.h"
#include "Kit/Utilities/ObjectPoolManager.h"

namespace Game {

WorldPause::WorldPause(WayfarWorldController& worlds, ScreenManager& screens) : worlds(worlds), screens(screens) {
    worlds.PauseGame();
}

WorldPause::~WorldPause() {
    const auto front = screens.CurrentActiveScreen.Get();
    // With no screen or a menu in front, the cast gives null and the world stays paused.
    if (dynamic_cast<IInGameScreen*>(front.get())) worlds.ResumeGame();
}

Object& ShowForStep(World& world, Entity step, std::string_view address) {
    const Ref<Object> shown = ObjectPoolManager::Instance().Spawn(address);
    HoldForStep(world, step, Subscription([shown] {
                    if (shown) Recycle(*shown);
                }));
    return *shown;
}

} // namespace Game
