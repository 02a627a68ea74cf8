#pragma once
// Signals of POIs.

#include "Game/World/POIModule/Components.h"

namespace Game {

// A POI was completed or failed.
struct PoiEncounterSignal {
    std::string EncounterId, AreaId;
    PoiCommonComponent::State Result = PoiCommonComponent::State::Unknown;
};

} // namespace Game
