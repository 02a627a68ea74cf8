#pragma once
// Tells the game that the player leaves it or comes back, and saves before he goes: a phone may end a program that
// sleeps without asking.

#include "Engine/Base/Clock.h"
#include "Engine/Inject/SignalBus.h"
#include "Kit/DataManager/HandleLocalDataServices.h"

namespace Kit {

class ApplicationService : public IInitializable {
public:
    ApplicationService(IHandleLocalDataServices& data, SignalBus& bus) : data(data), bus(bus) {}

    void Initialize() override; // from now on it follows the application
    void SetPaused(bool paused);
    bool IsSaving() const { return data.IsSavingCurrentProfile(); }

private:
    IHandleLocalDataServices& data;
    SignalBus& bus;
    std::optional<DateTime> leftAt;
    Subscription following;
};

} // namespace Kit
