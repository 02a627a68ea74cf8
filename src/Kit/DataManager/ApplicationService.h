#pragma once
// Autosave: every 30 s if something has changed, and when the player leaves the game. Also signals pause and return.

#include "Engine/Base/Clock.h"
#include "Engine/Inject/SignalBus.h"
#include "Kit/DataManager/HandleLocalDataServices.h"

namespace Kit {

// True: saving fails (full disk). False: it works again.
struct SaveTroubleSignal {
    bool IsFailing = false;
};

class ApplicationService : public IInitializable, public ITickable {
public:
    static constexpr double SecondsBetweenSaves = 30; // only changed records are written

    ApplicationService(IHandleLocalDataServices& data, SignalBus& bus) : data(data), bus(bus) {}

    void Initialize() override; // subscribes to pause and resume
    void Tick() override;
    void SetPaused(bool paused);
    bool IsSaving() const { return data.IsSavingCurrentProfile(); }

private:
    Task<> Save();
    void Tell(const std::exception* failure); // reports a failure once; null: the save succeeded

    IHandleLocalDataServices& data;
    SignalBus& bus;
    std::optional<DateTime> leftAt;
    Subscription following;
    double savedAt = 0;
    bool isFailing = false;
};

} // namespace Kit
