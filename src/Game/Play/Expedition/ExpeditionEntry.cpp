/*
 * Looks up the dungeon and level row for a map ticket and, once an expedition is confirmed,
 * creates the request to enter that dungeon. The system does its work in the signal handler: it
 * resolves the route, records the request in the end-of-simulation command buffer and attaches one
 * stat change for each accepted modifier found in the given tier.
 */
#include "Game/Play/Expedition/ExpeditionEntry.h"

#include "Engine/Inject/SignalBus.h"
#include "Game/World/GameMode/Components.h"
#include "Game/World/WorldController/Groups.h"

namespace Game {

// Level keys are text: level 7 is looked up as "7", then as "1" if that row is missing. A null
// map, an unknown content id or a table without row "1" gives an empty route. The pointers lead
// into the blueprint's own records, so they must not outlive it.
ExpeditionRoute ExpeditionRoute::Of(const ExpeditionMapTicketRecord* map, int level,
                                    const ExpeditionContentBlueprint& contents) {
    const ExpeditionContentRecord* content = map ? contents.TryGetValue(map->ContentId) : nullptr;
    if (!content) return {};
    auto row = content->ContentLevel.find(std::to_string(level));
    if (row == content->ContentLevel.end()) row = content->ContentLevel.find("1");
    if (row == content->ContentLevel.end()) return {};
    return {content, &row->second};
}

namespace {

// Turns the confirmed expedition into an `EnterDungeonRequest`.
class ExpeditionEntrySystem final : public System {
public:
    static constexpr auto Order = In<WayfarPresentGroup>;

    ExpeditionEntrySystem(SignalBus& signals, const ExpeditionMapTicketBlueprint& maps,
                          const ExpeditionContentBlueprint& contents, const ExpeditionModifierBlueprint& modifiers)
        : signals(signals), maps(maps), contents(contents), modifiers(modifiers) {}
    void OnCreate() override {
        confirmed = signals.Subscribe<ConfirmExpeditionSignal>(
            [this](const ConfirmExpeditionSignal& expedition) { OnConfirmExpedition(expedition); });
    }

private:
    void OnConfirmExpedition(const ConfirmExpeditionSignal& expedition) {
        const auto route =
            ExpeditionRoute::Of(maps.TryGetValue(expedition.TicketBlueprintId), expedition.TicketLevel, contents);
        if (!route) return;
        CommandBuffer& commands = world.CommandsAt<EndSimulation>();
        const Entity request = commands.Create(EnterDungeonRequest{
            .DungeonId = route.Content->ContentId,
            .SceneId = route.Content->DungeonSceneId,
            .RewardPoolId = route.Level->RewardPoolId,
            .DungeonBlueprintMapping = route.Level->DungeonRoomBlueprintId,
            .CanRandom = route.Level->IsRandomGate,
            .GoldBonusPercent = expedition.GoldBonus,
            .XpBonusPercent = expedition.XpBonus,
            .ExpDeductionPercent = route.Level->ExpDeductionPercent,
            .FromEGameMode = EGameMode::Expedition,
        });
        // The buffer is set even when nothing was accepted, and through the same command buffer as
        // the request, so both arrive together.
        auto& changes = commands.SetBuffer<EnterModeEnemyModifier>(request);
        for (const std::string& id : expedition.SelectedModifierIds) {
            // An unknown id gives null, which FindTier passes on as null, so that modifier is left
            // out and the rest still apply.
            const ExpeditionModifierRecord* modifier = modifiers.TryGetValue(id);
            if (const auto* tier = FindTier(modifier, expedition.ModifierTier))
                changes.push_back({modifier->StatName, modifier->IsMultiply, tier->Value});
        }
    }

    SignalBus& signals;
    const ExpeditionMapTicketBlueprint& maps;
    const ExpeditionContentBlueprint& contents;
    const ExpeditionModifierBlueprint& modifiers;
    Subscription confirmed;
};

} // namespace

void RegisterExpeditionEntry(SystemList& systems) { systems.Add<ExpeditionEntrySystem>(); }

} // namespace Game
