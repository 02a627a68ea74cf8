// Visuals of the town's building slots.

#include "Engine/Animation/SkeletonView.h"
#include "Foundation/EntityCore/EntityViews.h"
#include "Foundation/REDIzar/LogicEffectSystems/Components.h"
#include "Game/Play/Town/Components.h"
#include "Game/Play/Town/Systems.h"
#include "Game/Rules/TownModel/Signals.h"
#include "Game/Rules/TownModel/TownManager.h"
#include "Game/World/CommonSystems/Components.h"

namespace Game {

SetBuildingSlotFromBlueprintSystem::SetBuildingSlotFromBlueprintSystem(TownManager& towns, const TownBlueprint& rows,
                                                                       const BuildingBlueprint& buildings,
                                                                       SignalBus& signals)
    : towns(towns), rows(rows), buildings(buildings), signals(signals) {}

void SetBuildingSlotFromBlueprintSystem::OnCreate() {
    subscriptions += signals.Subscribe<UpdateBuildingSlotEntitySignal>([this](const auto& plot) {
        // A slot without an entity is skipped here. Nothing is lost, since OnUpdate builds it from
        // the saved state once its entity appears.
        if (Entity entity = Find(plot.TownId, plot.Index)) Rebuild(entity);
    });
    subscriptions += signals.Subscribe<BuildingVFXSignal>([this](const BuildingVFXSignal& effect) {
        Entity plot = Find(effect.TownId, effect.Index);
        if (!plot) return;
        // "Finish" shows Building_Done, and any other action shows Building_Destroy. The effect is
        // a child of the plot but is not kept in VisualComponent or InteractiveComponent, so
        // Rebuild does not remove it.
        const Entity shown = AddChild(plot, "Building_" + std::string(effect.Action == "Finish" ? "Done" : "Destroy"));
        world.Add(shown, SetScaleComponent{2});
        world.Add(shown, VFXTag{});
        // VFXTag without an active Duration is the sign for CleanupVFXComponentSystem to destroy
        // the entity, so the two are added together.
        world.AddSwitched(shown, Duration{1, 1}, true);
    });
    subscriptions += signals.Subscribe<AnimateBuildingSignal>([this](const AnimateBuildingSignal& news) {
        // The signal names a type of building, not a plot, so each plot with a house of that type
        // is brought up to date.
        ForEach([&](Entity who, const BuildingSlotComponent& plot, const VisualComponent& house) {
            if (towns.GetResourceBuildingType(plot.TownId.ToString(), plot.Index) == news.Type)
                Animate(who, house.Value);
        });
    });
}

void SetBuildingSlotFromBlueprintSystem::OnUpdate() {
    // The slots are collected first because the loop below adds components and creates entities,
    // which should not happen while ForEach walks over them.
    std::vector<Entity> fresh;
    ForEach<Without<BuildingSlotInitedTag>>(
        [&](Entity entity, const BuildingSlotComponent&) { fresh.push_back(entity); });
    for (Entity plot : fresh) {
        // Marks the slot as handled, so it passes here once; later changes reach it through the
        // signals.
        world.Add(plot, BuildingSlotInitedTag{});
        const BuildingSlotComponent of = world.Get<BuildingSlotComponent>(plot);
        const std::string town = of.TownId.ToString();
        towns.AddTown(town, false);
        const BuildingSlot* saved = towns.GetBuildingSlotFromTown(town, of.Index);
        // Construction that ended while the game was closed: finishing it fires the signal that rebuilds the slot.
        if (saved && saved->SlotState == SlotState::Building && saved->buildFinishTime < Clock::UtcNow().Ticks)
            towns.FinishBuildBuilding(town, of.Index);
        else
            Rebuild(plot);
    }
    // The house's game object can arrive after its entity, when Animate has nothing to act on yet,
    // so the animation is set when the link changes. Signs and effects are children of the plot
    // too; comparing with VisualComponent leaves them out.
    ForEach<With<GameObjectHybridLink>, Changed<GameObjectHybridLink>>([&](Entity house, const Parent& plot) {
        const auto* shown = world.Find<VisualComponent>(plot.Value);
        if (shown && shown->Value == house) Animate(plot.Value, house);
    });
}

// Returns an empty Entity if no slot matches, which callers must check. Town and index together
// should be unique, as the last match wins.
Entity SetBuildingSlotFromBlueprintSystem::Find(std::string_view town, int index) {
    Entity found;
    ForEach([&](Entity entity, const BuildingSlotComponent& plot) {
        if (plot.TownId.View() == town && plot.Index == index) found = entity;
    });
    return found;
}

Entity SetBuildingSlotFromBlueprintSystem::AddChild(Entity plot, std::string_view view) {
    // The world matrix is computed at once, so the child does not start at the world's origin.
    const Entity child = world.Create(AddressablePathComponent{Name(view)}, LocalTransform{}, Parent{plot},
                                      WorldTransform{ComputeWorldMatrix(world, plot)});
    auto& group = world.Ensure<LinkedEntity>(plot);
    // The group lists the plot itself first and then its children, so the first child added also
    // adds the plot.
    if (group.empty()) group.push_back({plot});
    group.push_back({child});
    return child;
}

// False for a slot on which no building is allowed.
bool SetBuildingSlotFromBlueprintSystem::IsForHouses(const BuildingSlotComponent& plot) const {
    return std::ranges::any_of(buildings, [&](const auto& house) {
        return !rows.IsThisBuildingSlotRestricted(plot.TownId.View(), house.first, plot.Index);
    });
}

void SetBuildingSlotFromBlueprintSystem::Rebuild(Entity plot) {
    // A copy, so it stays valid while components are added and removed below.
    const BuildingSlotComponent of = world.Get<BuildingSlotComponent>(plot);
    const BuildingSlot* saved = towns.GetBuildingSlotFromTown(of.TownId.ToString(), of.Index);
    // Returns before anything is removed: a slot that is unsaved or destroyed keeps the children
    // it has.
    if (!saved || saved->SlotState == SlotState::Destroyed) return;

    auto remove = [&]<class T>(std::type_identity<T>) {
        const T* old = world.Find<T>(plot);
        if (!old) return;
        // The child is copied out before the component is removed, since old points into that
        // component. It also leaves the group before it is destroyed, so the group does not keep a
        // dead entity.
        const Entity child = old->Value;
        std::erase_if(world.Ensure<LinkedEntity>(plot), [&](LinkedEntity one) { return one.Value == child; });
        world.Remove<T>(plot);
        if (world.Exists(child)) world.Destroy(child);
    };
    remove(std::type_identity<VisualComponent>());
    remove(std::type_identity<InteractiveComponent>());

    // A damaged save may name an unknown building or level: show the nearest level, or the foundation.
    const BuildingInfo& house = saved->BuildingInfo;
    const BuildingRecord* row = buildings.TryGetValue(house.BuildingBlueprintId);
    // If the highest level is 3, a saved 7 becomes 3 and a saved -1 becomes 0. An unknown building
    // also gives 0, so a level above 0 implies that row is not null, which the next line relies
    // on.
    const int level = row ? std::clamp(house.Level, 0, row->GetMaxLevel()) : 0;
    const std::string view = level > 0 ? row->GetLevelRecord(level).BuildingVisualId : "SlotFoundation";
    std::string sign = "BuildInteractiveButton";
    if (saved->SlotState == SlotState::Building) sign = "InBuildInteractiveButton";
    // A built slot whose building is unknown has no sign of its own and keeps the general build
    // sign.
    if (saved->SlotState == SlotState::Built && row) sign = row->BuildingInteractId;

    world.Add(plot, VisualComponent{AddChild(plot, view)});
    // An open slot on which nothing may be built shows its foundation but gets no sign, as there
    // would be nothing to offer.
    if (saved->SlotState == SlotState::OpenSlot && !IsForHouses(of)) return;
    const Entity button = AddChild(plot, sign);
    world.Add(button, InteractionButtonSlotComponent{of.TownId, of.Index});
    world.Add(plot, InteractiveComponent{button});
}

// Buildings without production always play "Work".
void SetBuildingSlotFromBlueprintSystem::Animate(Entity plot, Entity house) {
    const BuildingSlotComponent of = world.Get<BuildingSlotComponent>(plot);
    const BuildingType* type = towns.GetBuildingType(towns.GetResourceBuildingType(of.TownId.ToString(), of.Index));
    const auto* view = world.Find<GameObjectHybridLink>(house);
    // The figure is missing while the view is not linked yet, or if it has no skeleton. Both cases
    // end quietly here.
    SkeletonView* figure = type && view && view->Value ? view->Value->Get<SkeletonView>() : nullptr;
    if (!figure) return;
    const char* animation = type->IsWorking() ? "Work" : "Rest";
    const auto current = figure->Animation().Current(0);
    // Set only on a change, so a repeated signal does not start the running loop again from its
    // first frame.
    if (!current || current->Name != animation) figure->Animation().Set(0, animation, true);
}

void CleanupVFXComponentSystem::OnUpdate() {
    // Destruction goes through a command buffer, so no entity disappears while ForEach is still
    // walking.
    ForEach<With<VFXTag>, Without<Duration>>([&](Entity effect) { Commands<BeginInitialization>().Destroy(effect); });
}

} // namespace Game
