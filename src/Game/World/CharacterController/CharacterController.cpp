/*
 * Writes the joystick's state into MoveInputComponent every frame and counts how long the stick
 * has been left alone; the movement systems start auto-play by that time. PlayerInputStateSignal
 * blocks the input. The block is kept in isBlocked, so a joystick that is set later takes it over.
 */
#include "Game/World/CharacterController/CharacterController.h"

#include "Game/World/CommonSystems/Components.h"

namespace Game {

void GetInputSystem::OnCreate() {
    blocking = signals.Subscribe<PlayerInputStateSignal>(
        [this](const PlayerInputStateSignal& signal) { ChangeInputState(signal.Enable); });
}

void GetInputSystem::ChangeInputState(bool isEnabled) {
    isBlocked = !isEnabled;
    if (joystick) joystick->SetBlocked(isBlocked);
}

void GetInputSystem::SetJoystick(Joystick& stick) {
    joystick = stick;
    joystick->SetBlocked(isBlocked);
}

void GetInputSystem::OnUpdate() {
    ForEach([&](MoveInputComponent& input) {
        if (!joystick || isBlocked) {
            // Resets UnusedTime too, so the wait for auto-play starts over after a block.
            input = {};
        } else if (joystick->IsTouched()) {
            input = {joystick->Value(), true, 0};
        } else {
            input = {{}, false, input.UnusedTime + Time().Delta};
        }
    });
}

void RegisterMovement(SystemList& systems);
void RegisterAwareness(SystemList& systems);

void InstallCharacterController(Container& project) {
    project.DeclareSignal<PlayerInputStateSignal>();
    auto& systems = project.Resolve<SystemList>();
    systems.Add<GetInputSystem>();
    RegisterMovement(systems);
    RegisterAwareness(systems);
}

} // namespace Game
