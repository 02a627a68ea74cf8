#pragma once
// Opens the console (F1, or a tap with three fingers), handles its keys, and keeps an immortal hero alive.

#include "Engine/Inject/Hooks.h"
#include "Engine/Inject/SignalBus.h"
#include "Engine/Scene/Ref.h"
#include "Game/Rules/EventTimeline/EventTimeline.h"

#include <atomic>

union SDL_Event;

namespace Debug {

class ConsoleView;

struct CheatItemSignal {}; // a command has changed the player's items

// Clock of timed events, which commands can set forward.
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
    void PlayerImmortal(bool enabled); // until another scene is loaded
    void RefreshAllEventPasses();

    bool IsLoading = false; // another scene is loading; the current one still exists for a moment

private:
    void SyncPlayerImmortalState() const;
    static int HearKey(void* self, SDL_Event* event);

    bool playerImmortalEnabled = false;
    std::atomic<int> key = 0; // the last key for the console, handled in the next frame
    Ref<ConsoleView> view;
    Subscriptions following;
};

} // namespace Debug
