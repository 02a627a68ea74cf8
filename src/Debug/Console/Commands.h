#pragma once
// All console commands, by subject; Command.h shows how to write one.

#include "Debug/Console/Command.h"
#include "Engine/Base/Log.h"
#include "Engine/Entities/World.h"
#include "Kit/UIModule/ScreenManager.h"
#include "Kit/Utilities/InjectionUtils.h"

namespace Debug {

using Commands = std::vector<Command>;
Commands ScreenCommands(), HeroCommands(), ThingCommands(), QuestCommands(), ProfileCommands(), PassCommands(),
    ModeCommands(), DropCommands();

// Resolves a service of the current scene.
template<class T> T& Get() { return InjectionUtils::GetCurrentContainer().Resolve<T>(); }
template<class Signal> void Fire(const Signal& signal = {}) {
    InjectionUtils::GetCurrentContainer().Signals().Fire(signal);
}
template<class Screen, class... Model> void Open(Model&&... model) {
    Get<ScreenManager>().OpenScreen<Screen>(std::forward<Model>(model)...).Forget();
}

// Throws without a world, or without a hero in it.
World& PlayedWorld();
Entity PlayedHero();

} // namespace Debug
