#pragma once
// The hero under the player's thumb, and on his own when the thumb rests.
//
// A screen of play hands over its stick, and whoever needs the hero to stand still blocks it:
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

// Carries the stick's place into the world.
class GetInputSystem final : public System {
public:
    static constexpr auto Order = In<WayfarInputGroup>;

    explicit GetInputSystem(SignalBus& signals) : signals(signals) {}
    void OnCreate() override;
    void OnUpdate() override;

    void ChangeInputState(bool isEnabled);
    void SetJoystick(Joystick& stick);

private:
    SignalBus& signals;
    Subscription blocking;
    Ref<Joystick> joystick;
    bool isBlocked = false;
};

void InstallCharacterController(Container& project);

} // namespace Game
