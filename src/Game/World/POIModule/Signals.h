#pragma once
// What the rest of the game hears of places where something happens.

#include "Game/World/POIModule/Components.h"

namespace Game {

// One has been played to its end, good or bad.
struct PoiEncounterSignal {
    std::string EncounterId, AreaId;
    PoiCommonComponent::State Result = PoiCommonComponent::State::Unknown;
};

} // namespace Game
