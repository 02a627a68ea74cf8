#pragma once
// Saved progress of each tower: the next floor. `TowerGameState` holds the floor that is being played.

#include "Engine/Base/Ordered.h"
#include "Kit/DataManager/BaseDataManager.h"

namespace Game {

using TowerFloors = OrderedMap<std::string, int>; // by tower; missing: the first floor

struct TowerUserData {
    TowerFloors currentFloorByTower;                          // next floor
    OrderedMap<std::string, std::string> lastCycleKeyByTower; // by tower: the cycle of the last reset
    REFLECT(TowerUserData, currentFloorByTower, lastCycleKeyByTower)
};

inline int FloorIn(const TowerFloors& floors, const std::string& towerId) {
    auto floor = floors.find(towerId);
    return floor == floors.end() ? 1 : floor->second;
}

// Elite floors: every fifth.
inline bool IsEliteFloor(int floor) { return floor >= 1 && floor % 5 == 0; }

// A floor above the highest one means that the tower is completed. An empty id always stays on the first floor.
class TowerUserDataService final : public BaseDataManager<TowerUserData> {
public:
    int GetCurrentFloor(const std::string& towerId) const { return FloorIn(Data->currentFloorByTower, towerId); }
    int GetNextFloor(const std::string& towerId) const { return GetCurrentFloor(towerId) + 1; }
    void SetCurrentFloor(const std::string& towerId, int floor) {
        if (!towerId.empty()) Data->currentFloorByTower[towerId] = floor;
    }
    void AdvanceFloor(const std::string& towerId) { SetCurrentFloor(towerId, GetNextFloor(towerId)); }
    void ResetCurrentFloor(const std::string& towerId) { SetCurrentFloor(towerId, 1); }

    // Resets the tower if `cycleKey` is another cycle (such as a season) than at the last reset. Returns whether it
    // did.
    bool TryResetForNewCycle(const std::string& towerId, const std::string& cycleKey) {
        if (towerId.empty() || cycleKey.empty()) return false;
        std::string& last = Data->lastCycleKeyByTower[towerId];
        if (last == cycleKey) return false;
        last = cycleKey;
        ResetCurrentFloor(towerId);
        return true;
    }
};

} // namespace Game
