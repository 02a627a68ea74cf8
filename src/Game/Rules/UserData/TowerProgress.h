#pragma once
// How far the player has climbed in each tower. It is saved; which floor he fights on at this moment, TowerGameState
// tells.

#include "Engine/Base/Ordered.h"
#include "Kit/DataManager/BaseDataManager.h"

namespace Game {

using TowerFloors = OrderedMap<std::string, int>; // by tower; the first floor where nothing is noted

struct TowerUserData {
    TowerFloors currentFloorByTower;                          // the one to be played next
    OrderedMap<std::string, std::string> lastCycleKeyByTower; // of the cycle for which it began anew
    REFLECT(TowerUserData, currentFloorByTower, lastCycleKeyByTower)
};

inline int FloorIn(const TowerFloors& floors, const std::string& towerId) {
    auto floor = floors.find(towerId);
    return floor == floors.end() ? 1 : floor->second;
}

// On every fifth floor somebody special waits.
inline bool IsEliteFloor(int floor) { return floor >= 1 && floor % 5 == 0; }

// A floor above the highest one means that all are done. An empty id is no tower: it stays on its first floor.
class TowerUserDataService final : public BaseDataManager<TowerUserData> {
public:
    int GetCurrentFloor(const std::string& towerId) const { return FloorIn(Data->currentFloorByTower, towerId); }
    int GetNextFloor(const std::string& towerId) const { return GetCurrentFloor(towerId) + 1; }
    void SetCurrentFloor(const std::string& towerId, int floor) {
        if (!towerId.empty()) Data->currentFloorByTower[towerId] = floor;
    }
    void AdvanceFloor(const std::string& towerId) { SetCurrentFloor(towerId, GetNextFloor(towerId)); }
    void ResetCurrentFloor(const std::string& towerId) { SetCurrentFloor(towerId, 1); }

    // A tower may begin anew in each cycle, for instance a season. True when this one is new, and did so.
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
