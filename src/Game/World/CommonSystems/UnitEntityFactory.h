#pragma once
// Base factory of heroes and enemies: creates a unit from its table row, with view, stats, navigation, collider and
// abilities. It is placed at the origin; the caller moves it.

#include "Foundation/EntityCore/EntityFactory.h"
#include "Foundation/EntityCore/ViewAssets.h"
#include "Foundation/REDIzar/CasterSystems/Components.h"
#include "Foundation/REDIzar/StatSystems/Stats.h"
#include "Game/Data/Blueprints/Units.h"
#include "Game/World/CommonSystems/AgentNavigationUtils.h"

namespace Game {

template<class Record> struct UnitData {
    const Record& Unit;
    int Level = 1;
    bool IsTemplate = false; // for an object pool
};

class UnitFactoryBase : public IEntityFactory {
protected:
    using Walker = AgentNavigationUtils::Walker;
    struct Build {
        Name EntityName, View;
        const StatDictionary& Stats;
        std::span<const Blueprints::AbilityRecord> Abilities;
        Walker Walks; // a unit without speed never moves
        bool IsTemplate = false;
    };
    static Entity CreateUnit(World& world, const Build& unit);
    static void AddBody(World& world, Entity entity, Vector3 size, uint32_t belongsTo, uint32_t collidesWith);

    // Only the first level's row has the base stats; higher levels multiply them.
    template<class Record>
    static Entity CreateUnit(World& world, const UnitData<Record>& data, const StatDictionary& stats, Walker walks) {
        auto* row = data.Unit.GetLevelRecordOrNull(1);
        if (!row) throw Error("{0} has no level 1", data.Unit.Id);
        walks.Radius = data.Unit.AgentRadius;
        walks.AutoRepath = data.Unit.IsAgentAutoRepath();
        walks.IgnoreUnitCollision = data.Unit.IgnoreUnitCollision;
        walks.AgentTypeId = AgentTypeId(data.Unit.AgentType);
        return CreateUnit(world, {Format("{0} - Lv{1}", data.Unit.Id, data.Level), data.Unit.ModelAssetPath, stats,
                                  row->Abilities, walks, data.IsTemplate});
    }
};

} // namespace Game
