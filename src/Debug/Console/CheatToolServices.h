#pragma once
// What the console does in every frame: it comes and goes with the key F1 or a tap of three fingers, and keeps a hero
// alive who was made immortal.

#include "Engine/Inject/Hooks.h"
#include "Engine/Inject/SignalBus.h"
#include "Engine/Scene/Ref.h"
#include "Game/Rules/EventTimeline/EventTimeline.h"

#include <atomic>

union SDL_Event;

namespace Debug {

class ConsoleView;

struct CheatItemSignal {}; // a command has changed the player's things

// The clock of timed events, which commands set forward.
struct MovedGameTime final : IGameTimeProvider {
    TimeSpan Ahead;
    DateTime UtcNow() const override { return Clock::UtcNow() + Ahead; }
};

class CheatToolServices final : public ITickable, public IDisposable {
public:
    explicit CheatToolServices(SignalBus& signals);
    void Tick() override;
    void Dispose() override;

    void Toggle();
    void PlayerImmortal(bool enabled); // until the game loads another scene
    void RefreshAllEventPasses();

private:
    void SyncPlayerImmortalState() const;
    static int HearKey(void* self, SDL_Event* event);

    bool playerImmortalEnabled = false;
    std::atomic<int> key = 0; // the last one that the console understands, until the next frame
    Ref<ConsoleView> view;
    Subscription leaving;
};

} // namespace Debug
