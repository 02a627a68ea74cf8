/*
 * Sets up the reader for the table of event schedules.
 */
#include "Game/Data/Blueprints/EventTimeline.h"

namespace Game {

BLUEPRINT_READER(EventTimelineBlueprint)

} // namespace Game
