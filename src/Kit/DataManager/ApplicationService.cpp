#include "Kit/DataManager/ApplicationService.h"

#include "Engine/Application/Application.h"
#include "Engine/Base/Log.h"
#include "Kit/Utilities/ApplicationVersionService.h"

namespace Kit {

void ApplicationService::Initialize() {
    following = Application::OnBackground.Subscribe([this](bool paused) { SetPaused(paused); });
}

void ApplicationService::SetPaused(bool paused) {
    if (paused) {
        leftAt = Clock::Now();
        try {
            if (data.IsInitialized()) data.SaveNow();
        } catch (const std::exception& error) { Log::Error("The game isn't saved: {0}", error.what()); }
    } else if (leftAt) {
        bus.Fire(UpdateTimeAfterFocusSignal{(Clock::Now() - *leftAt).TotalSeconds()});
        leftAt.reset();
    }
    bus.Fire(ApplicationPauseSignal{paused});
}

} // namespace Kit
