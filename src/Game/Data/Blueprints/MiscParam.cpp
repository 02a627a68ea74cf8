#include "Game/Data/Blueprints/MiscParam.h"

namespace Game {

BLUEPRINT_READER(MiscParam)

} // namespace Game
