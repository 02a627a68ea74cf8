#pragma once

namespace Game {

// Registers the components of this folder. Call it from the installer of each module that uses them.
void RegisterWidgets();

} // namespace Game
