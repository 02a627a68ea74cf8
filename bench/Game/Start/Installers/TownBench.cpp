// The popup of a building under construction updates its price as time passes. Updating everything in it, more than any
// frame does, takes less than 0.1 ms.

#include "Engine/UI/Canvas.h"
#include "Game/Rules/TownModel/TownManager.h"
#include "Game/Screens/TownScreens/BuildPopups.h"
#include "Kit/UIModule/ScreenManager.h"
#include "Ratio.h"
#include "Session.h"

#include <chrono>

namespace Game {
namespace {

// Opens the popup for a building that is still being built and keeps its presenter, so that the
// benchmark can bind the same popup again and again.
struct Site {
    std::shared_ptr<InBuildPresenter> Popup;

    Site() {
        Container& services = *Session::Get().Scene;
        auto& screens = services.Resolve<ScreenManager>();
        Object& canvas = Object::Create("Canvas").Add<Canvas>().Owner();
        screens.CurrentRootScreen = canvas;
        screens.CurrentHiddenRoot = Object::Create("closed", &canvas);
        auto& towns = services.Resolve<TownManager>();
        towns.AddTown("1", true);
        // The plot must have its building before the popup opens for it, so the result is taken
        // here. The popup itself is opened without waiting and gets a frame to appear.
        towns.StartBuildBuilding("1", 0, "Town_Center", 3, true, true).Result();
        screens.OpenScreen<InBuildPresenter>(BuildingPlotModel{"1", 0}).Forget();
        Session::Get().Program.Frame(0.02f);
        Popup = screens.GetScreen<InBuildPresenter>();
    }
};

// Spins instead of sleeping, so that the thread stays busy and stops close to the given time.
void Busy(std::chrono::microseconds time) {
    for (const auto end = std::chrono::steady_clock::now() + time; std::chrono::steady_clock::now() < end;) {}
}

} // namespace

// Ten bindings against 1,000 µs make 100 µs, or 0.1 ms, for each.
RATIO("Bind the popup of a house that grows, against 0.1 ms", 1, [] {
    auto site = std::make_shared<Site>();
    return Ratio{[site] {
                     for (int i = 0; i < 10; ++i) site->Popup->OpenViewAsync().Forget();
                 },
                 [] { Busy(std::chrono::microseconds(1000)); }};
});

} // namespace Game
