#pragma once
// Player input: joystick, and auto-play while it is not touched.
//
// Register the screen's joystick; block the input while the hero must stand still:
//
//     world.FindSystem<GetInputSystem>()->SetJoystick(*View->Joystick);
//     signals.Fire(PlayerInputStateSignal{false});

#include "Engine/Inject/Container.h"
#include "Engine/UI/Joystick.h"
#include "Game/World/WorldController/Groups.h"

namespace Game {

struct PlayerInputStateSignal {
    bool Enable = true;
};

// Copies the joystick's direction into the world.
class GetInputSystem final : public System {
public:
    static constexpr auto Order = In<WayfarInputGroup>;

    explicit GetInputSystem(SignalBus& signals) : signals(signals) {}
    void OnCreate() override;
    void OnUpdate() override;

    void ChangeInputState(bool isEnabled);
    bool IsBlocked() const { return isBlocked; }
    void SetJoystick(Joystick& stick);

private:
    SignalBus& signals;
    Subscription blocking;
    Ref<Joystick> joystick;
    bool isBlocked = false;
};

void InstallCharacterController(Container& project);

} // namespace Game
