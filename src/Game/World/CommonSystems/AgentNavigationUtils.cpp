/*
 * Registers a word with which ability data can give an entity a navigation body that stands still;
 * the body is added through the command buffer, on the default Units layer.
 */
#include "Game/World/CommonSystems/AgentNavigationUtils.h"

#include "Game/World/CommonSystems/Combat.h"

namespace Game {

namespace {
struct BaseAgentBodyData final : IAbilityActionComponentConverter {
    float Radius = 0.5f;
    void Convert(CommandBuffer& commands, Entity entity) const override {
        AgentNavigationUtils::SetupAgentBody(commands, entity, Radius);
    }
    REFLECT(BaseAgentBodyData, Radius)
};
} // namespace

void RegisterAgentBody() { CombatWords().Add<BaseAgentBodyData>("BaseAgentBodyData"); }

} // namespace Game
