#pragma once
// Tells the game that the player leaves it or comes back, and saves before he goes: a phone may end a program that
// sleeps without asking.

#include "Engine/Base/Clock.h"
#include "Engine/Inject/SignalBus.h"
#include "Kit/DataManager/HandleLocalDataServices.h"

namespace Kit {

class ApplicationService {
public:
    ApplicationService(IHandleLocalDataServices& data, SignalBus& bus) : data(data), bus(bus) {}

    // The application calls it whenever the window goes to the background or comes back.
    void SetPaused(bool paused);
    bool IsSaving() const { return data.IsSavingCurrentProfile(); }

private:
    IHandleLocalDataServices& data;
    SignalBus& bus;
    std::optional<DateTime> leftAt;
};

} // namespace Kit
