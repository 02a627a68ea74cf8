#pragma once

namespace Engine {

class Container;

// Lets IHaptics move the phone, or the gamepad, that the game is played on. Where nothing can vibrate, and without a
// window, everything stays as it is.
void InstallDeviceHaptics(Container& container);

} // namespace Engine
