#pragma once
// Components of the town's building slots.

#include "Engine/Base/Math.h"
#include "Engine/Base/Name.h"
#include "Engine/Entities/Entity.h"

namespace Game {

struct BuildingSlotComponent {
    Name Id, TownId;
    int Index = 0; // within the town
};
// Camera settings while the slot's popup is open.
struct VirtualCameraSetup {
    Name State;
    float ZoomValue = 0; // metres: half the visible height
    Vector3 Offset;      // from the slot to the screen's centre
};
struct PlotPlace { // on the zone's section: known even if the zone is not loaded
    using Kind = BufferElement;
    Name TownId;
    int Index = 0;
    Vector3 Position;
};
// Child entities of a slot: its building, and the sign above it. Both are created again when the slot changes.
struct VisualComponent {
    Entity Value;
};
struct InteractiveComponent {
    Entity Value;
};
struct InteractionButtonSlotComponent { // on the sign: its slot
    Name Id;                            // the town
    int Index = 0;
};

} // namespace Game
