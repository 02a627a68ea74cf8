#pragma once
// The tower floor that is being played, or was played last. Not saved; saved progress: TowerUserDataService.

#include "Game/Rules/UserData/TowerProgress.h"

namespace Game {

class TowerGameState {
public:
    std::string CurrentTowerId; // empty before the first fight

    int GetCurrentFloor(const std::string& towerId) const { return FloorIn(floors, towerId); }
    void SetCurrentFloor(const std::string& towerId, int floor) {
        if (!towerId.empty()) floors[towerId] = floor;
    }

private:
    TowerFloors floors;
};

} // namespace Game
