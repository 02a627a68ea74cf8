/*
 * Plays vibrations on the first SDL haptic device that opens and supports rumble. Presets and
 * emphasis are turned into a strength and a duration, and both go through PlayConstant to a single
 * rumble call. InstallDeviceHaptics rebinds IHaptics only when such a device is found.
 */
#include "Engine/Application/DeviceHaptics.h"

#include "Engine/Inject/Container.h"
#include "Engine/Services/Device.h"

#include <SDL2/SDL.h>

namespace Engine {

namespace {

class DeviceHaptics final : public IHaptics {
public:
    explicit DeviceHaptics(SDL_Haptic* device) : device(device) {}
    ~DeviceHaptics() override { SDL_HapticClose(device); }

    void PlayPreset(int preset) override {
        static constexpr struct {
            float Strength, Seconds;
        } presets[] = {{0.3f, 0.02f}, {0.5f, 0.05f}, {0.6f, 0.08f}, {0.8f, 0.12f}, {0.3f, 0.02f},
                       {0.6f, 0.03f}, {1, 0.04f},    {0.9f, 0.02f}, {0.4f, 0.04f}};
        if (preset < 0 || preset >= static_cast<int>(std::size(presets))) return;
        PlayConstant(presets[preset].Strength, 1, presets[preset].Seconds);
    }
    void PlayEmphasis(float amplitude, float frequency) override { PlayConstant(amplitude, frequency, 0.03f); }
    // The frequency is ignored, since SDL's simple rumble takes only strength and length. Strength
    // is limited to 0..1 and length to 0..5 s: 0.5 s becomes 500 ms, 7 s becomes 5000 ms.
    void PlayConstant(float amplitude, float, float seconds) override {
        SDL_HapticRumblePlay(device, std::clamp(amplitude, 0.f, 1.f),
                             static_cast<uint32_t>(std::clamp(seconds, 0.f, 5.f) * 1000));
    }

private:
    SDL_Haptic* device;
};

SDL_Haptic* OpenDevice() {
    if (!SDL_WasInit(SDL_INIT_VIDEO) || SDL_InitSubSystem(SDL_INIT_HAPTIC) != 0) return nullptr;
    for (int i = 0; i < SDL_NumHaptics(); ++i) {
        SDL_Haptic* device = SDL_HapticOpen(i);
        if (device && SDL_HapticRumbleInit(device) == 0) return device;
        if (device) SDL_HapticClose(device);
    }
    return nullptr;
}

} // namespace

void InstallDeviceHaptics(Container& container) {
    // The DeviceHaptics owns the opened device and closes it when destroyed.
    if (SDL_Haptic* device = OpenDevice())
        container.Rebind<IHaptics>().FromInstance(std::make_shared<DeviceHaptics>(device));
}

} // namespace Engine
