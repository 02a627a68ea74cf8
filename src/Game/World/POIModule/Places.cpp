// Creates POI prefabs from rows of "MapEventPoi", and the factory for spawners.

#include "Engine/Base/Log.h"
#include "Engine/Data/JsonObjects.h"
#include "Engine/Scene/Assets.h"
#include "Foundation/EntityCore/EntityViews.h"
#include "Foundation/TaskModule/QuestLinks.h"
#include "Game/World/POIModule/POIModule.h"
#include "Game/World/POISpawnerSystem/POISpawnerSystem.h"

namespace Game {

// Without the file the records stay empty and the game goes on, but InitializePOITasks then throws
// for each POI, and CreateEntity returns no entity.
POIBlueprint::POIBlueprint() {
    const std::string file = Assets::FindFile("tables/POIBlueprint", {"json"});
    if (file.empty()) {
        Log::Error("There is no POIBlueprint.json: nothing happens at any place");
    } else {
        FromJson(Json::Parse(Assets::ReadText(file), file), *this, {.Name = file});
    }
}

namespace {

// The row's overrides for one step, or for the initial actions (-1).
TaskOverrides ChangesOf(const PoiBlueprintRecord& data, int step) {
    TaskOverrides changes;
    // Only the first entry for the step is used, and a step without an entry keeps the values of
    // its script.
    auto row = std::ranges::find(data.TaskInfos, step, &Blueprints::TaskInfo::TaskId);
    if (row == data.TaskInfos.end()) return changes;
    for (auto& [name, property] : row->OverrideProperties) changes.emplace(name, property.PropertyValue);
    return changes;
}

} // namespace

Entity MapEventPoiFactory::CreateEntity(World& world, const PoiBlueprintRecord& data, const std::string& areaId) {
    const Entity place = CreatePlaced(world);
    // InitComponents throws, for instance, when the POI's type has no script. The half-built
    // entity is destroyed, so one bad row costs one POI and doesn't stop the caller.
    try {
        InitComponents(world, place, data);
    } catch (const std::exception& error) {
        Log::Warning("The place \"{0}\" cannot be made: {1}", data.Id, error.what());
        world.Destroy(place);
        return {};
    }
    // The component is added by InitComponents, so the area can't be set earlier. The template tag
    // comes last, on a prefab that is complete.
    world.Edit<PoiCommonComponent>(place).AreaId = areaId;
    world.Add(place, TemplateTag{});
    return place;
}

void MapEventPoiFactory::InitComponents(World& world, Entity place, const PoiBlueprintRecord& data) {
    // The type is also the tag. With the type "hunt", steps reach this POI by the TargetTag
    // "hunt", and a failure forgets the kills counted under "hunt".
    world.Add(place, EntityName{Format("POI_{0}", data.Id)}, TagComponent{data.Type},
              PoiCommonComponent{.Id = data.Id,
                                 .ActiveRange = data.ActiveRange,
                                 .TriggerRange = data.TriggerRange,
                                 .CancelTime = data.CancelTime,
                                 .TriggerType = data.TriggerType,
                                 .TriggerTime = data.TriggerTime,
                                 .Type = data.Type,
                                 .DestroyWhenDone = data.DestroyOnComplete});
    // Present but off: the POI isn't in its trigger phase until a system switches this on.
    world.AddSwitched(place, TriggerPhase{}, false);
    world.Add(place, PoiTrigger(data.TriggerRange, PhysicLayerMask::Player));
    world.AddSwitched(place, OnStatefulTriggerTag{}, false);
    world.Add(place, Buffer<StatefulTriggerEvent>(), Buffer<PoiSpawnerEntityRef>());
    if (!data.ModelAssetPath.empty()) {
        AddViewAssetPathComponent(world, place, data.ModelAssetPath, true);
        world.Add(place, AnimationTriggerComponent{AnimationTrigger::Idle});
    }
    // The buffer is added only for a row with rewards. An empty one would keep RewardsOf in
    // PoiCompletedPhaseSystem from falling back to the spawner's rewards.
    if (!data.TaskRewardInfos.empty()) {
        auto& rewards = world.Ensure<QuestRewardBuffer>(place);
        for (const TaskRewardInfo& reward : data.TaskRewardInfos)
            rewards.push_back({reward.TaskRewardId, reward.TaskRewardType, static_cast<float>(reward.TaskRewardValue)});
    }
    // Comes last, so that the actions and steps of the script find a POI that has its other
    // components.
    InitializePOITasks(world, place, data);
}

// The script is found by type and shared by the POIs of that type; what differs between them comes
// from the overrides in their rows.
void MapEventPoiFactory::InitializePOITasks(World& world, Entity place, const PoiBlueprintRecord& data) {
    auto script = scripts.PoiRecords.find(data.Type);
    if (script == scripts.PoiRecords.end()) throw Error("nobody says what happens at \"{0}\"", data.Type);
    const PoiRecord& record = script->second;

    // The index picks both the script's step and the row's overrides, so TaskId 0 in a row changes
    // the first step, "Task_0".
    auto initStep = [&](int index, Entity step) {
        world.Add(step, EntityName{Format("Task_{0}", index)});
        record.Tasks[index].Convert(world, step, ChangesOf(data, index));
    };
    TaskExtension::InitTaskContainerData(world, place, static_cast<int>(record.Tasks.size()), initStep, 0, 0, {}, true);
    QuestHelper::InitQuestData(world, place, data.Id, record.ID);
    world.Remove<DisabledTag>(place); // its steps stay disabled
    // Run after the steps and the quest data are set up. The initial actions share one set of
    // overrides, so a name in it is offered to each of them.
    const TaskOverrides changes = ChangesOf(data, -1);
    for (auto& action : record.InitialActions) action->Convert(world, place, changes);
}

namespace {

// Lets spawners create POIs: an element's id is taken as the id of a row in the table, and the
// work is left to MapEventPoiFactory.
class MapEventPoiPOIEntityFactory final : public IPOIElementEntityFactory {
public:
    MapEventPoiPOIEntityFactory(const MapEventPoiBlueprint& places, MapEventPoiFactory& factory)
        : places(places), factory(factory) {}
    // Has to be asked before CreateEntity, which looks up the row without a check of its own.
    bool CanHandle(const std::string& id) const override { return places.ContainsKey(id); }
    int Priority() const override { return 400; }
    Entity CreateEntity(World& world, const ElementInfoBuffer& element, const CommonSpawnerData&,
                        Name zoneId) override {
        // The zone becomes the POI's AreaId, which the outcome systems later send in
        // PoiEncounterSignal.
        return factory.CreateEntity(world, places.GetDataById(element.Id.ToString()), zoneId.ToString());
    }

private:
    const MapEventPoiBlueprint& places;
    MapEventPoiFactory& factory;
};

} // namespace

void InstallPOIModuleScene(Container& scene) {
    scene.Bind<POIBlueprint>();
    scene.Bind<MapEventPoiFactory>();
    // Bound by its interface as well, so that it can be found as one of the factories for spawner
    // elements.
    scene.BindInterfacesAndSelf<MapEventPoiPOIEntityFactory, IPOIElementEntityFactory>();
}

} // namespace Game
