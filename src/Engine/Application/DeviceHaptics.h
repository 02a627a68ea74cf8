#pragma once

namespace Engine {

class Container;

// Binds IHaptics to the vibration (SDL haptics) of the phone or gamepad. Without such a device, or without a window,
// the binding stays as it is.
void InstallDeviceHaptics(Container& container);

} // namespace Engine
