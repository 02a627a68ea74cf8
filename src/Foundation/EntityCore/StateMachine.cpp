/*
 * Applies requested state changes to entities once a frame. OnUpdate first clears the change marks
 * that are on, then turns each valid request into buffered switches: the request goes off, the
 * mark and the new state's tag go on, the old tag goes off. StateInfo is updated immediately,
 * while the tags follow with the EndInitialization buffer.
 */
#include "Foundation/EntityCore/StateMachine.h"

#include "Engine/Entities/System.h"

namespace Foundation {

namespace {
struct EntitiesStateMachineSystem final : System {
    static constexpr auto Order = In<InitializationGroup>.After<BeginInitialization>();

    void OnUpdate() override {
        ForEach<IncludeDisabled, With<OnStateChanged>>([](Switch<OnStateChanged> changed) { changed.Off(); });

        // Recorded for the end of initialisation: systems of InitializationGroup still see the old state.
        auto& commands = Commands<EndInitialization>();
        ForEach<IncludeDisabled, With<RequestChangeState>>(
            [&](Entity who, StateInfo& info, const RequestChangeState& request) {
                ComponentId next = request.NextStateTypeIndex;
                // A type that isn't enableable could not be switched on as a tag, so its request
                // is left pending too.
                if (next == info.CurrentStateTypeIndex || !ComponentType::Of(next).IsEnableable) return;
                info.PreviousStateTypeIndex = std::exchange(info.CurrentStateTypeIndex, next);
                commands.Switch<RequestChangeState>(who, false);
                commands.Switch<OnStateChanged>(who, true);
                commands.Switch(who, next, true);
                // The first change has no old tag: going from 0 to state 7 leaves 0 and 7 in the
                // info and switches on 7 alone.
                if (info.PreviousStateTypeIndex) commands.Switch(who, info.PreviousStateTypeIndex, false);
            });
    }
};
} // namespace

void RegisterStateMachine(SystemList& systems) { systems.Add<EntitiesStateMachineSystem>(); }

} // namespace Foundation
