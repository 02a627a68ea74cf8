#pragma once
// Tells the game that the player leaves it or comes back, and saves: while he plays, since any program may end without
// warning, and before he goes, since a phone may end a program that sleeps without asking.

#include "Engine/Base/Clock.h"
#include "Engine/Inject/SignalBus.h"
#include "Kit/DataManager/HandleLocalDataServices.h"

namespace Kit {

// Nothing can be saved any more (true), or it works again.
struct SaveTroubleSignal {
    bool IsFailing = false;
};

class ApplicationService : public IInitializable, public ITickable {
public:
    static constexpr double SecondsBetweenSaves = 30; // of what has changed; the rest is not written again

    ApplicationService(IHandleLocalDataServices& data, SignalBus& bus) : data(data), bus(bus) {}

    void Initialize() override; // from now on it follows the application
    void Tick() override;
    void SetPaused(bool paused);
    bool IsSaving() const { return data.IsSavingCurrentProfile(); }

private:
    Task<> Save();
    void Tell(const char* reason); // null: it is saved

    IHandleLocalDataServices& data;
    SignalBus& bus;
    std::optional<DateTime> leftAt;
    Subscription following;
    double savedAt = 0;
    bool isFailing = false;
};

} // namespace Kit
