#pragma once
// Installs the POI systems and the factory of POIs. The table "MapEventPoi" has a row for each POI; POIBlueprint.json
// defines what the hero has to do there, by the POI's type:
//
//     "hunt": { "ID": 2, "InitialActions": [], "Tasks": [{ "TaskEntity": [{
//         "$type": "TaskOverrideInfoAuthoring",
//         "TaskRequirement": { "$type": "AutoActiveOnStartTag" },
//         "OnActiveActions": [{ "$type": "CreateSpawner", "SpawnerId": "Wave_Hunt", "TargetTag": "hunt" }],
//         "TaskGoal": { "$type": "KillRequireEnemyTag", "SpecificContextTagIfNotCheckTotal": "hunt",
//                       "KillEnemyRequirements": [{ "EnemyName": "Wolf", "KillCount": 3 }] } }] }] }
//
// A row may override single values of a step (`TaskInfos`). The POI's view needs a ring that the hero stands in: a
// GroundLoader.

#include "Foundation/EntityCore/EntityFactory.h"
#include "Foundation/EntityCore/StateMachine.h"
#include "Foundation/EntityCore/ViewLink.h"
#include "Foundation/REDIzar/VisualEffectSystems/Bodies.h"
#include "Foundation/TaskModule/Steps.h"
#include "Game/World/POIModule/Components.h"
#include "Game/World/WorldController/Groups.h"

namespace Game {

// Script of one type of POI.
struct PoiRecord {
    int ID = 0;
    std::string Name, Description;                               // for authors, not used by the game
    TaskWords<ITaskInitializeComponentConverter> InitialActions; // on the POI itself
    std::vector<TaskEntityData> Tasks;
    REFLECT(PoiRecord, ID, Name, Description, InitialActions, Tasks)
};
class POIBlueprint {
public:
    POIBlueprint(); // reads the file
    OrderedMap<std::string, PoiRecord> PoiRecords;
    REFLECT(POIBlueprint, PoiRecords)
};

// Creates prefabs of POIs.
class MapEventPoiFactory final : public BaseEntityPrefabFactory<PoiBlueprintRecord> {
public:
    explicit MapEventPoiFactory(POIBlueprint& scripts) : scripts(scripts) {}
    using BaseEntityPrefabFactory::CreateEntity;
    // Returns no entity and logs a warning when the POI cannot be created.
    Entity CreateEntity(World& world, const PoiBlueprintRecord& data, const std::string& areaId);

protected:
    void InitComponents(World& world, Entity place, const PoiBlueprintRecord& data) override;

private:
    void InitializePOITasks(World& world, Entity place, const PoiBlueprintRecord& data);
    POIBlueprint& scripts;
};

// Trigger collider of a POI's ring: a capsule, twice as wide as deep.
PhysicsCollider PoiTrigger(float range, uint32_t collidesWith = PhysicLayerMask::Everything);

// Systems that others name in `Before` or `After`.
class CheckActivePoiSystem;
class PoiTriggerPhaseSystem;
class PoiCompletedPhaseSystem;
class PoiFailedPhaseSystem;

void InstallPOIModule(Container& project);
void InstallPOIModuleScene(Container& scene);

} // namespace Game
