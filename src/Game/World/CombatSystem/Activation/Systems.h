#pragma once
// Internal header of this module: registration functions and shared helpers.

#include "Foundation/EntityCore/GlobalRandom.h"
#include "Foundation/REDIzar/TargetDetectionSystems/Targets.h"
#include "Game/World/CombatSystem/Activation/Activation.h"
#include "Game/World/CommonSystems/Combat.h"
#include "Game/World/CommonSystems/Components.h"
#include "Game/World/WorldController/Groups.h"

namespace Game {

template<class Condition> bool IsMet(const CompletedTriggerHashSet& met) {
    return met.Value.Contains(ComponentIdOf<Condition>());
}
// Random numbers from the world clock, so that a repeated battle gives the same results.
inline RandomStream RandomOfFrame(const FrameTime& time) {
    RandomStream random(static_cast<uint32_t>(static_cast<uint64_t>(time.Elapsed * 100000)));
    random.Draw();
    return random;
}

// Clean-up component of an effect: the target that it changed. It outlives the effect until the change is undone.
template<class Effect> struct TargetOf {
    using Kind = Cleanup;
    Entity Value;
};

// Converter of a find-target step with a tag.
template<class Tag> struct FinderWord : BaseFindTargetAuthoring {
    void Convert(CommandBuffer& commands, Entity entity) const override {
        BaseFindTargetAuthoring::Convert(commands, entity);
        commands.Add(entity, Tag{});
    }
    REFLECT_DERIVED(FinderWord, BaseFindTargetAuthoring)
};

void RegisterAimControl(SystemList& systems);
void RegisterBlowTriggers(SystemList& systems);
void RegisterFinders(SystemList& systems);
void RegisterGrants(SystemList& systems);
void RegisterKillTriggers(SystemList& systems);
void RegisterQueue(SystemList& systems);
void RegisterStacks(SystemList& systems);
void RegisterStateTriggers(SystemList& systems);
void RegisterSwitches(SystemList& systems);
void RegisterTargetFilters(SystemList& systems);
void RegisterTimeTriggers(SystemList& systems);
void RegisterWeightedEffects(SystemList& systems);

} // namespace Game
