#pragma once
// What the entities of a town know.

#include "Engine/Base/Math.h"
#include "Engine/Base/Name.h"
#include "Engine/Entities/Entity.h"

namespace Game {

struct BuildingSlotComponent { // a plot
    Name Id, TownId;
    int Index = 0; // among the town's plots
};
// How the camera shows the plot while the player decides what is done there.
struct VirtualCameraSetup {
    Name State;
    float ZoomValue = 0; // metres: half the height that is seen
    Vector3 Offset;      // from the plot to the middle of the picture
};
struct PlotPlace { // on the section of its zone, also while that sleeps
    using Kind = BufferElement;
    Name TownId;
    int Index = 0;
    Vector3 Position;
};
// Its house, and the sign over it; each is an entity of its own, made anew when the plot changes.
struct VisualComponent {
    Entity Value;
};
struct InteractiveComponent {
    Entity Value;
};
struct InteractionButtonSlotComponent { // on the sign: whose it is
    Name Id;                            // the town
    int Index = 0;
};

} // namespace Game
