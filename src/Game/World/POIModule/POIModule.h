#pragma once
// The doors of places where something happens, and what makes them. The table "MapEventPoi" says where and for what;
// POIBlueprint.json says what the hero has to do there, by the place's type:
//
//     "hunt": { "ID": 2, "InitialActions": [], "Tasks": [{ "TaskEntity": [{
//         "$type": "TaskOverrideInfoAuthoring",
//         "TaskRequirement": { "$type": "AutoActiveOnStartTag" },
//         "OnActiveActions": [{ "$type": "CreateSpawner", "SpawnerId": "Wave_Hunt", "TargetTag": "hunt" }],
//         "TaskGoal": { "$type": "KillRequireEnemyTag", "SpecificContextTagIfNotCheckTotal": "hunt",
//                       "KillEnemyRequirements": [{ "EnemyName": "Wolf", "KillCount": 3 }] } }] }] }
//
// The table's rows may change single values of a step. A place needs a view with a ring to stand in: a GroundLoader.

#include "Foundation/EntityCore/EntityFactory.h"
#include "Foundation/EntityCore/StateMachine.h"
#include "Foundation/EntityCore/ViewLink.h"
#include "Foundation/REDIzar/VisualEffectSystems/Bodies.h"
#include "Foundation/TaskModule/Steps.h"
#include "Game/World/POIModule/Components.h"
#include "Game/World/WorldController/Groups.h"

namespace Game {

// What happens at places of one type.
struct PoiRecord {
    int ID = 0;
    std::string Name, Description;                               // for those who write them
    TaskWords<ITaskInitializeComponentConverter> InitialActions; // on the place itself
    std::vector<TaskEntityData> Tasks;
    REFLECT(PoiRecord, ID, Name, Description, InitialActions, Tasks)
};
class POIBlueprint {
public:
    POIBlueprint(); // reads the file
    OrderedMap<std::string, PoiRecord> PoiRecords;
    REFLECT(POIBlueprint, PoiRecords)
};

// Makes templates of places.
class MapEventPoiFactory final : public BaseEntityPrefabFactory<PoiBlueprintRecord> {
public:
    explicit MapEventPoiFactory(POIBlueprint& scripts) : scripts(scripts) {}
    using BaseEntityPrefabFactory::CreateEntity;
    // None, and a line in the log, when it cannot be made.
    Entity CreateEntity(World& world, const PoiBlueprintRecord& data, const std::string& areaId);

protected:
    void InitComponents(World& world, Entity place, const PoiBlueprintRecord& data) override;

private:
    void InitializePOITasks(World& world, Entity place, const PoiBlueprintRecord& data);
    POIBlueprint& scripts;
};

// The body of a place's ring: twice as long as it is deep.
PhysicsCollider PoiTrigger(float range, uint32_t collidesWith = PhysicLayerMask::Everything);

// Steps that others stand before or behind.
class CheckActivePoiSystem;
class PoiTriggerPhaseSystem;
class PoiCompletedPhaseSystem;
class PoiFailedPhaseSystem;

void InstallPOIModule(Container& project);
void InstallPOIModuleScene(Container& scene);

} // namespace Game
