#pragma once
// Turns a row of the tables "Character" or "Enemy" into somebody who lives: with a view, stats, a way to walk, a body to
// be hit and the abilities that the row names. It stands at the origin; whoever made it puts it where it belongs.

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
    bool IsTemplate = false; // to be copied by a pool
};

class UnitFactoryBase : public IEntityFactory {
protected:
    using Walker = AgentNavigationUtils::Walker;
    struct Build {
        Name EntityName, View;
        const StatDictionary& Stats;
        std::span<const Blueprints::AbilityRecord> Abilities;
        Walker Walks; // one without a speed of its own stands for ever
        bool IsTemplate = false;
    };
    static Entity CreateUnit(World& world, const Build& unit);
    static void AddBody(World& world, Entity entity, Vector3 size, uint32_t belongsTo, uint32_t collidesWith);

    // The first level's row says what a unit is; higher levels only multiply its stats.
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
