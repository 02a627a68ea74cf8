#pragma once
// The parts of this module, for its door, and what they share.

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
// The same moment of the same battle draws the same numbers.
inline RandomStream RandomOfFrame(const FrameTime& time) {
    RandomStream random(static_cast<uint32_t>(static_cast<uint64_t>(time.Elapsed * 100000)));
    random.Draw();
    return random;
}

// On an effect: whom it has changed for as long as it lasts. It stays when the effect was destroyed before its time, as
// those of a stunned caster are, until the change has been taken back.
template<class Effect> struct TargetOf {
    using Kind = Cleanup;
    Entity Value;
};

// A find-target step that is known by a tag.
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
