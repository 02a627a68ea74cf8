#pragma once

namespace Engine {

class Container;

// Binds an offline fake for each external service, as its interface and its own class. Builds for phones rebind the
// interfaces to the real services.
void InstallServices(Container& container);

} // namespace Engine
