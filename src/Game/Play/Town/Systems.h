#pragma once
// Systems of the town: visuals of building slots, entering and leaving the town.

#include "Engine/Async/Cancel.h"
#include "Engine/Async/Task.h"
#include "Engine/Entities/System.h"
#include "Engine/Inject/SignalBus.h"
#include "Game/World/WorldController/Groups.h"

namespace Game {

struct BuildingSlotComponent;
struct TownComponent;
class BuildingBlueprint;
class MiscParam;
class RegionBlueprint;
class ToastMessageService;
class TownBlueprint;
class TownManager;
class UserCommonManager;

struct BuildingSlotInitedTag {};
struct VFXTag {}; // destroyed when its Duration has expired

// Creates the building and the sign of each slot from the saved town, and finishes construction that ended offline.
class SetBuildingSlotFromBlueprintSystem final : public System {
public:
    static constexpr auto Order = In<WayfarSimulationGroup>;

    SetBuildingSlotFromBlueprintSystem(TownManager& towns, const TownBlueprint& rows,
                                       const BuildingBlueprint& buildings, SignalBus& signals);
    void OnCreate() override;
    void OnUpdate() override;
    void OnDestroy() override { subscriptions.Clear(); }

private:
    Entity Find(std::string_view town, int index);
    Entity AddChild(Entity plot, std::string_view view);
    bool IsForHouses(const BuildingSlotComponent& plot) const;
    void Rebuild(Entity plot);
    void Animate(Entity plot, Entity house);

    TownManager& towns;
    const TownBlueprint& rows;
    const BuildingBlueprint& buildings;
    SignalBus& signals;
    Subscriptions subscriptions;
};

struct CleanupVFXComponentSystem final : System {
    static constexpr auto Order = In<WayfarPresentGroup>;
    void OnUpdate() override;
};

// Detects that the hero enters or leaves the town.
class ShowToastWhenInTownRangeSystem final : public System {
public:
    static constexpr auto Order = In<WayfarFixedUpdateGroup>;

    ShowToastWhenInTownRangeSystem(SignalBus& signals, TownManager& towns, UserCommonManager& common,
                                   const MiscParam& misc, const RegionBlueprint& regions, ToastMessageService& toasts)
        : signals(signals), towns(towns), common(common), misc(misc), regions(regions), toasts(toasts) {}
    void OnUpdate() override;

private:
    void Enter(Entity hero, const TownComponent& town);
    void Leave(Entity hero);
    Task<> Announce(Entity hero, TownComponent town);

    SignalBus& signals;
    TownManager& towns;
    UserCommonManager& common;
    const MiscParam& misc;
    const RegionBlueprint& regions;
    ToastMessageService& toasts;
    CancelSource visit;
    std::optional<double> began; // world time of the first update
};

} // namespace Game
