#pragma once

namespace Engine {

class Container;

// Binds a stand-in for every service outside the game, under its interface and itself. A build for phones rebinds the
// interfaces to the real ones.
void InstallServices(Container& container);

} // namespace Engine
