/*
 * Turns the joystick into movement input and reports changes of the hero's health. Other code
 * blocks the input through a signal; the block is remembered here, so it also holds for a joystick
 * that arrives later.
 */
#include "Game/WayfarWorld/CharacterController/CharacterController.h"

#include "Foundation/REDIzar/StatSystems/Stats.h"
#include "Game/WayfarWorld/CharacterController/Signals.h"
#include "Game/WayfarWorld/CommonSystems/Components.h"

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
        // Blocked input is reset completely, including its idle time, so that time does not grow
        // during a block.
        if (!joystick || isBlocked) {
            input = {};
        } else if (joystick->IsTouched()) {
            input = {joystick->Value(), true, 0};
        } else {
            // Idle time adds up frame by frame: 0.5 and a frame of 0.25 give 0.75. A touch sets it
            // back to 0.
            input = {{}, false, input.UnusedTime + Time().Delta};
        }
    });
}

namespace {

class TellHealthSystem final : public System {
public:
    static constexpr auto Order = In<WayfarPresentGroup>;

    explicit TellHealthSystem(SignalBus& signals) : signals(signals) {}
    void OnUpdate() override {
        ForEach<With<CharacterTag>, Changed<StatHashMap>>([this](const StatHashMap& stats) {
            const float now = stats.Current(StatName::Health);
            // Any changed stat leads here, so the last told value filters out the rest. It starts
            // at 0, so a first health of 0 is not announced.
            if (std::exchange(told, now) != now) signals.Fire(CharacterHealthChangedSignal{now});
        });
    }

private:
    SignalBus& signals;
    float told = 0;
};

} // namespace

void RegisterMovement(SystemList& systems);
void RegisterAwareness(SystemList& systems);

void InstallCharacterController(Container& project) {
    project.DeclareSignal<CharacterHealthChangedSignal, PlayerInputStateSignal>();
    auto& systems = project.Resolve<SystemList>();
    systems.Add<GetInputSystem, TellHealthSystem>();
    RegisterMovement(systems);
    RegisterAwareness(systems);
}

} // namespace Game
