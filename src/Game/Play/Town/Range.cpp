// Entering and leaving the town, and the installer of this module.

#include "Engine/Async/Loop.h"
#include "Engine/Scene/EntityScene.h"
#include "Foundation/REDIzar/AbilityMainFlow/Components.h"
#include "Foundation/REDIzar/CasterSystems/Components.h"
#include "Game/Data/Blueprints/MiscParam.h"
#include "Game/Data/Blueprints/Places.h"
#include "Game/Data/Constants/LocalizeKeys.h"
#include "Game/Play/Town/BuildingHandlers.h"
#include "Game/Play/Town/Components.h"
#include "Game/Play/Town/MinerVisual.h"
#include "Game/Play/Town/Systems.h"
#include "Game/Play/Town/TownPlaces.h"
#include "Game/Play/Town/TownProgress.h"
#include "Game/Rules/Services/Signals.h"
#include "Game/Rules/Toasts/ToastMessageService.h"
#include "Game/Rules/TownModel/TownManager.h"
#include "Game/Rules/UserData/UserCommonManager.h"
#include "Game/World/CommonSystems/Combat.h"
#include "Game/World/CommonSystems/Components.h"
#include "Game/World/CommonSystems/HeroTrigger.h"
#include "Game/World/GameMode/GameMode.h"
#include "Game/World/WorldMap/Components.h"

namespace Game {

void ShowToastWhenInTownRangeSystem::OnUpdate() {
    // The first update fixes the moment from which Enter counts its three seconds without a toast.
    if (!began) began = Time().Elapsed;
    // In a game mode the hero needs his weapons. The world takes the requested mode over a frame later.
    if (GameModeManager::CurrentGameMode != EGameMode::Normal || !GameModeManager::IsOpenWorld(world)) {
        // Leave switches the tag off, so this happens once per visit. When normal mode returns, a
        // hero still inside enters again, because any trigger event other than Exit counts as
        // being in town.
        ForEach<With<CharacterTag, PlayerInTownTag>>([&](Entity hero) { Leave(hero); });
        return;
    }
    // Events are only gathered in the loop and judged after it. If the hero leaves one range and
    // is in another in the same frame, entered wins and he does not leave.
    std::optional<TownComponent> entered;
    Entity hero;
    bool isLeaving = false;
    ForEach<With<OnStatefulTriggerTag>>(
        [&](Entity who, const TownComponent& town, const Buffer<StatefulTriggerEvent>& events) {
            for (const StatefulTriggerEvent& event : events) {
                const Entity other = event.GetOtherEntity(who);
                if (!world.Has<CharacterTag>(other)) continue;
                hero = other;
                if (event.State == StatefulEventState::Exit)
                    isLeaving = true;
                else
                    entered = town;
            }
        });
    // The tag tells whether he is already in town, so the events of a long stay do not repeat the
    // entry. The hero is set whenever entered or isLeaving is.
    if (entered && !world.IsOn<PlayerInTownTag>(hero)) Enter(hero, *entered);
    if (!entered && isLeaving && world.IsOn<PlayerInTownTag>(hero)) Leave(hero);
}

void ShowToastWhenInTownRangeSystem::Enter(Entity hero, const TownComponent& town) {
    world.Switch<PlayerInTownTag>(hero, true);
    // Entering town ends idle mode, and the signal is fired only if that mode was on.
    if (world.IsOn<PlayerInIdleModeTag>(hero)) {
        world.Switch<PlayerInIdleModeTag>(hero, false);
        signals.Fire(TransitToIdleModeSignal{false});
    }
    if (const auto* abilities = world.Find<AbilityContainerElement>(hero)) {
        for (const AbilityContainerElement& ability : *abilities) {
            // The ability is only requested here, by switching RequestActivate on for the instance
            // whose id matches the one in the parameters.
            if (ability.AbilityId.View() == misc.RegenFullHealthAbility)
                world.Switch<RequestActivate>(ability.AbilityInstance, true);
        }
    }
    towns.currentTownId = town.Id.ToString();

    // The region as text is used three times: to match the zone, to build the id of the town's
    // point, and as the fallback name in the toast.
    const std::string region = Format("{0}", town.Region);
    const std::string home = TownPointId(region);
    ForEach([&](const ZoneBlobComponent& zone, const Buffer<InteractivePointBlob>& points) {
        if (zone.RegionId.View() != region) return;
        for (const InteractivePointBlob& point : points) {
            if (point.PointId.View() != home) continue;
            common.TryUnlockPoint(home);
            // The spawn point is shifted by BesideLamp, so the hero returns next to the point and
            // not on top of it.
            common.SetLastSpawnPoint(point.Position + BesideLamp);
        }
    });
    // A new cancel source for this visit. Announce waits on its token, and Leave replaces the
    // source again, so a wait is not carried over from one visit to the next.
    visit = {};
    Announce(hero, town).Forget();
    // If the first update was at second 10, entering at 12 shows no toast and entering at 13 does.
    // The toast comes last, so this return skips nothing else.
    if (Time().Elapsed < *began + 3) return; // the loading screen would cover the toast
    toasts.ShowText(Texts::ToastMesInRegionTown, LocalizationHelper::GetLocalizedStringWithFallback(
                                                     DefaultTable, regions.GetDataById(region).RegionName, region));
}

// Fires EnterTownSignal only if the hero stays for SwitchModeAwaitTime seconds.
Task<> ShowToastWhenInTownRangeSystem::Announce(Entity hero, TownComponent town) {
    // The town is a parameter by value because it is still used after the wait, when a reference
    // to the component might no longer be valid.
    co_await Delay(misc.SwitchModeAwaitTime, visit.Token());
    // The hero may have been destroyed or have left during the wait, so both are checked again.
    if (world.Exists(hero) && world.IsOn<PlayerInTownTag>(hero))
        signals.Fire(EnterTownSignal{true, town.Region, town.Id.ToString()});
}

void ShowToastWhenInTownRangeSystem::Leave(Entity hero) {
    visit = {};
    world.Switch<PlayerInTownTag>(hero, false);
    // Fired even if the hero left before Announce sent its signal, so listeners can get a leave
    // without an enter. The town manager's currentTownId is not cleared and still names the last
    // town.
    signals.Fire(EnterTownSignal{false});
}

namespace {
// In ability tables: an effect that is destroyed after `duration` seconds.
struct VFXTagConverter : IAbilityActionComponentConverter {
    float duration = 0;
    void Convert(CommandBuffer& commands, Entity entity) const override {
        // Both components go on together, because VFXTag alone would mark the effect as finished.
        commands.Add(entity, VFXTag{}, Duration{duration, duration});
    }
    REFLECT(VFXTagConverter, duration)
};
} // namespace

void InstallTown(Container& project) {
    InstallBuildingHandlers(project);
    project.Resolve<SystemList>()
        .Add<CleanupVFXComponentSystem, SetBuildingSlotFromBlueprintSystem, ShowMinedOreSystem,
             ShowToastWhenInTownRangeSystem>();
    RegisterComponents<MinerVisualController, TownProgressVisual, TownProgressVisualController>();
    CombatWords().Add<VFXTagConverter>("VFXTag+_");
    AddConverter<TownAuthoring>([](const TownAuthoring& town, Conversion& to) {
        // The town's id is the name of its scene object, and Enter hands that id to TownManager,
        // so renaming the object changes the id.
        to.Add(TownComponent{Name(to.Source.Name), town.Region, to.Source.Position()});
        AddHeroTrigger(to.Into, to.Self, PhysicsCollider::Sphere({}, town.Radius));
    });
    AddSectionConverter<BuildingSlotAuthoring>([](const BuildingSlotAuthoring& plot, World& world, Entity section) {
        world.Ensure<PlotPlace>(section).push_back({plot.townId, plot.index, plot.Owner().Position()});
    });
    AddConverter<BuildingSlotAuthoring>([](const BuildingSlotAuthoring& plot, Conversion& to) {
        // The slot's Id is its object's name, but the systems look slots up by townId and index,
        // so that pair must not repeat.
        to.Add(BuildingSlotComponent{Name(to.Source.Name), plot.townId, plot.index},
               VirtualCameraSetup{plot.state, plot.zoomValue, plot.offSet});
    });
}

} // namespace Game
