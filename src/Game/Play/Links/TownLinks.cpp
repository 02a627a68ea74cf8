// Deep link to a building, or to a free building slot.

#include "Game/Play/Links/CameraTrip.h"
#include "Game/Play/Links/Handlers.h"
#include "Game/Play/Links/OtherRegions.h"
#include "Game/Play/Town/BuildingHandlers.h"
#include "Game/Play/Town/Components.h"
#include "Game/Screens/TownScreens/TownScreens.h"
#include "Game/World/WorldController/WayfarWorldController.h"
#include "Kit/UIModule/ScreenManager.h"

namespace Game {

namespace {

struct MoveToBuildingData {
    std::string BuildingId;
    bool ShouldOpenPopup = false; // opens the building's popup; the camera stays while it is open
    REFLECT(MoveToBuildingData, BuildingId, ShouldOpenPopup)
};

// Flies the camera to a plot with the building or, failing that, to a free slot that may take it.
// If nothing fits and the current region has no town, it points to a region that has one; with a
// town here, the link ends without a message.
class MoveToBuildingHandle final : public WorldLink<MoveToBuildingData> {
public:
    MoveToBuildingHandle(CameraTrip& trips, TownManager& towns, const TownBlueprint& rows, OtherRegions& regions,
                         ScreenManager& screens)
        : WorldLink(trips), towns(towns), rows(rows), regions(regions), screens(screens) {}
    std::string_view Type() const override { return "moveToBuilding"; }

    Task<> ProcessInternal(MoveToBuildingData data) override {
        // The order is the preference: a finished building wins over one under construction, and
        // that over a free slot. With the building under construction on plot 1 and a free slot on
        // plot 0, the camera goes to plot 1.
        for (SlotState state : {SlotState::Built, SlotState::Building, SlotState::OpenSlot}) {
            const auto plot = Find(data.BuildingId, state);
            if (!plot) continue;
            const float seen = data.ShouldOpenPopup ? 0 : 2;
            const bool isThere = co_await trips.MoveCameraToPos(plot->Position, 1, seen, !data.ShouldOpenPopup);
            if (isThere && data.ShouldOpenPopup) {
                World& world = *CameraTrip::CurrentWorld();
                // The plot gives the town and the index but no entity, so the slot's entity is
                // looked up by these two.
                world.ForEach([&](Entity who, const BuildingSlotComponent& slot) {
                    if (slot.TownId == plot->TownId && slot.Index == plot->Index) LookAtPlot(world, who);
                });
                // The popup is opened first; its class is then spared when the other screens
                // close.
                CloseOthers(OpenBuildingPopup(screens, towns, {plot->TownId.ToString(), plot->Index}));
            }
            co_return;
        }
        World* world = CameraTrip::CurrentWorld();
        if (world && TownIn(*world).empty()) ShowTown();
    }

private:
    // Id of the region's town; empty for a region without a town.
    static std::string TownIn(World& world) {
        std::string town;
        world.ForEach([&](const Buffer<PlotPlace>& plots) { town = plots.front().TownId.ToString(); });
        return town;
    }
    void ShowTown() const {
        // Set as a side effect of the search. Find stops at the first region with a town, so
        // afterwards this holds the id of that region's town.
        std::string town;
        const std::string region = regions.Find([&](World& sections) { return !(town = TownIn(sections)).empty(); });
        if (!region.empty()) regions.ShowRegion(region, rows.GetDataById(town).Name);
    }
    // Closes all other screens: closing the popup then leads to the world, not to the list with the link.
    void CloseOthers(const ScreenClass& popup) const {
        // Goes over a copy, as closing a view may change the list of active screens.
        for (const auto& screen : std::vector(screens.ActiveScreens())) {
            if (!dynamic_cast<IMainPlayScreen*>(screen.get()) && &screen->Class() != &popup) screen->CloseView();
        }
    }
    std::optional<PlotPlace> Find(const std::string& building, SlotState state) const {
        std::optional<PlotPlace> found;
        World* world = CameraTrip::CurrentWorld();
        if (!world) return found;
        world->ForEach([&](const Buffer<PlotPlace>& plots) {
            for (const PlotPlace& plot : plots) {
                const std::string town = plot.TownId.ToString();
                const BuildingSlot* slot = towns.GetBuildingSlotFromTown(town, plot.Index);
                // The walk goes on after a match, so `found` makes the remaining plots pass by and
                // the first match stays. A plot for which the town manager has no slot is skipped.
                if (found || !slot || slot->SlotState != state) continue;
                // For an open slot the question is whether this building may stand there; in the
                // other states it is which building the slot has.
                if (state == SlotState::OpenSlot ? !rows.IsThisBuildingSlotRestricted(town, building, plot.Index)
                                                 : slot->BuildingInfo.BuildingBlueprintId == building)
                    found = plot;
            }
        });
        return found;
    }

    TownManager& towns;
    const TownBlueprint& rows;
    OtherRegions& regions;
    ScreenManager& screens;
};

} // namespace

void InstallTownLinks(Container& project) { project.BindInterfacesAndSelf<MoveToBuildingHandle, IActionHandle>(); }

} // namespace Game
