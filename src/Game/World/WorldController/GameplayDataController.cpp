/*
 * Builds the mode data afresh from the user's selected character, keeping and returning it.
 */
#include "Game/World/WorldController/GameplayDataController.h"

#include "Game/Rules/UserData/UserDataManager.h"

namespace Game {

std::shared_ptr<IGameplayData> GameplayDataController::InitialiseGameplayData() {
    return current = std::make_shared<WayfarModeData>(user.GetSelectedCharacter());
}

} // namespace Game
