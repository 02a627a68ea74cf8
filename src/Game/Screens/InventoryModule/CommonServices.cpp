/*
 * Keeps the input lock in a coroutine's local variable, so it lasts as long as the delay.
 */
#include "Game/Screens/InventoryModule/CommonServices.h"

#include "Engine/Async/Loop.h"
#include "Engine/UI/EventSystem.h"

namespace Game {

Task<> CommonServices::ToggleEventSystem(float seconds) {
    Subscription lock = EventSystem::Current().Lock();
    co_await DelayReal(seconds);
}

} // namespace Game
