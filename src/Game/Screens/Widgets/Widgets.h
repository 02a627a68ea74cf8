#pragma once

namespace Game {

// Lets text files name the small parts of this folder. Whoever installs screens that have some calls it.
void RegisterWidgets();

} // namespace Game
