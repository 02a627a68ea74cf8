/*
 * Gives the console its commands for expeditions, the tower and the defender mode. The handlers
 * keep no state of their own: they look up services with Get, then change data there or fire a
 * signal for other code to act on. Bad input ends in a logged warning or a thrown Error before
 * anything is changed. ModeCommands at the end ties the command names to the handlers, so a new
 * command needs a row there.
 */
#include "Debug/Console/Commands.h"
#include "Foundation/REDIzar/AbilityBlueprint.h"
#include "Game/Data/Blueprints/MiscParam.h"
#include "Game/Play/Defender/AbilityEffects.h"
#include "Game/Play/Defender/AbilityRoll.h"
#include "Game/Play/Defender/Signals.h"
#include "Game/Rules/UserData/InventoryManager.h"
#include "Game/Rules/UserData/ModeProgress.h"
#include "Game/Rules/UserData/TowerProgress.h"
#include "Game/Rules/UserData/UnlockManager.h"
#include "Game/World/GameMode/Signals.h"
#include "Game/World/GameMode/TowerGameState.h"
#include "Kit/Utilities/Extensions.h"

namespace Debug {

namespace {

// ---- Expeditions

void UnlockExpeditions() {
    auto& unlocks = Get<UnlockManager>();
    const auto& params = Get<MiscParam>();
    // Looks at the expedition feature alone: when that one is unlocked, neither of the two unlocks
    // below is tried.
    if (unlocks.IsFeatureUnlocked(params.ExpeditionFeatureId)) return Log::Info("[Cheat] Expedition already unlocked.");
    unlocks.TryAddNewUnlockFeature(params.ExpeditionFeatureId);
    unlocks.TryAddNewUnlockFeature(params.GameModeFeatureId); // also removes the fence around the game modes
    Log::Info("[Cheat] Expedition unlocked.");
}

// Adds one ticket for each level entry of each map, so two maps with 3 and 5 levels give 8
// tickets.
void AddAllTickets() {
    int added = 0;
    for (const auto& [mapId, map] : Get<ExpeditionMapTicketBlueprint>()) {
        const ExpeditionContentRecord* content = Get<ExpeditionContentBlueprint>().TryGetValue(map.ContentId);
        // A map whose ContentId has no content row has no levels to make tickets from, so it is
        // passed over.
        if (!content) continue;
        for (const auto& [key, level] : content->ContentLevel) {
            auto ticket = std::make_shared<Ticket>();
            // The fresh guid keeps tickets of the same map apart, so a second run adds a second
            // full set.
            ticket->Id = mapId + Kit::NewGuid();
            ticket->BlueprintId = mapId;
            // Points at the row inside the blueprint table and does not own it, so that row must
            // outlive the ticket.
            ticket->StaticData = &map;
            ticket->CurrentLevel = level.Level;
            ticket->Rarity = level.StartTicketRarity;
            Get<InventoryManager>().AddExpeditionTicket(ticket);
            Log::Info("[Cheat] Added ticket: {0} Lv{1} ({2})", mapId, level.Level, EnumText(ticket->Rarity));
            ++added;
        }
    }
    Log::Info("<color=green>[Cheat] Added {0} expedition tickets total.</color>", added);
}

// ---- The tower and the mill

void SetTowerFloor(int floor, const std::string& towerId) {
    if (floor < 1) return Log::Warning("[CheatTool] Floor must be >= 1.");
    auto& saved = Get<TowerUserDataService>();
    // Read before the write, because the log line shows the old floor next to the new one.
    const int before = saved.GetCurrentFloor(towerId);
    saved.SetCurrentFloor(towerId, floor);
    // The floor is kept both in the saved data and in the running tower state; writing just one
    // would let them disagree.
    Get<TowerGameState>().SetCurrentFloor(towerId, floor);
    Log::Info("[CheatTool] Tower '{0}' floor changed: {1} → {2} (runtime: {3}).", towerId, before,
              saved.GetCurrentFloor(towerId), Get<TowerGameState>().GetCurrentFloor(towerId));
}

void SetDefenderStage(int stage, const std::string& defenderId) {
    if (stage < 1) return Log::Warning("[CheatTool] Stage must be >= 1.");
    auto& saved = Get<DefenderUserDataService>();
    const int before = saved.GetCurrentStage(defenderId);
    saved.ResetStage(defenderId);
    // Reaches the stage by steps from the reset: for stage 4 the loop runs with i = 1, 2, 3 and
    // advances three times from stage 1. For stage 1 the reset alone is enough.
    for (int i = 1; i < stage; ++i) saved.AdvanceStage(defenderId, 0);
    Log::Info("[CheatTool] Defender '{0}' stage changed: {1} → {2}.", defenderId, before,
              saved.GetCurrentStage(defenderId));
}

// Builds the same kind of choice that a pick carries and sends it as a picked signal. An unknown
// id throws with the list of known ids.
void GrantIdea(const std::string& abilityId, int rarityIndex, bool clearFirst) {
    const auto& ideas = Get<AbilityDefenderBlueprint>();
    const AbilityDefenderRecord* idea = ideas.TryGetValue(abilityId);
    if (!idea) {
        std::string known;
        for (const auto& [id, row] : ideas) known += (known.empty() ? "" : ", ") + id;
        throw Error("[CheatTool] Ability '{0}' not found. Available: {1}", abilityId, known);
    }
    auto rarity = static_cast<Rarity>(rarityIndex);
    // An index with no level record for this ability falls back to the ability's first rarity, so
    // the granted rarity can differ from the one asked for; the log shows the one used.
    if (!idea->TryGetLevelRecord(rarity)) rarity = idea->GetFirstRarity();
    // Looked up again because the rarity may just have changed. Null here means that even the
    // first rarity has no record.
    const DefenderAbilityLevelRecord* level = idea->TryGetLevelRecord(rarity);
    if (!level) throw Error("[CheatTool] No valid rarity for '{0}'.", abilityId);

    DefenderAbilityChoice choice{.Rarity = rarity, .Record = idea, .Level = level->Level};
    // The texts and the icon come from a second table. Without a row there the ability is still
    // granted, just without them.
    if (const AbilityRecord* ability = Get<AbilityBlueprint>().TryGetValue(abilityId)) {
        choice.Name = ability->Name;
        choice.Description = ability->Description;
        choice.Icon = IconOfLevel(ability->Icon, level->Level);
        // Levels count from 1: with 5 level records, level 5 gets its description, while 0 or 6
        // leaves it unset.
        if (level->Level >= 1 && level->Level <= static_cast<int>(ability->LevelRecords.size()))
            choice.LevelDescription = ability->GetLevelRecord(level->Level).LevelDescription;
    }
    auto& effects = Get<DefenderAbilityEffectService>();
    // Must come before the signal, or the newly granted ability would be cleared along with the
    // old ones.
    if (clearFirst) effects.ClearAllAbilities();
    Fire(DefenderAbilityPickedSignal{choice});
    Log::Info("[CheatTool] {0}Granted '{1}' (Rarity={2}, Level={3}). Acquired: {4}", clearFirst ? "Cleared + " : "",
              abilityId, EnumText(rarity), choice.Level, effects.AcquiredAbilities().size());
}

void ListIdeas() {
    const auto& acquired = Get<DefenderAbilityEffectService>().AcquiredAbilities();
    Log::Info("[CheatTool] === Defender Abilities ===");
    for (const auto& [id, idea] : Get<AbilityDefenderBlueprint>()) {
        const auto own = acquired.find(id);
        std::string mark;
        // Two picks, the later one Rare, give " [ACQUIRED x2, last=Rare]". Reading the last pick
        // relies on an acquired entry holding at least one.
        if (own != acquired.end())
            mark = Format(" [ACQUIRED x{0}, last={1}]", own->second.Picks.size(),
                          EnumText(own->second.Picks.back().Rarity));
        Log::Info("  {0} | Target={1} | Type={2}{3}", id, EnumText(idea.Target), EnumText(idea.Type), mark);
    }
}

} // namespace

// A row holds the command name, its parameters and the handler. The parameter words stand in the
// order of the handler's arguments, so changing a signature means changing its row too.
Commands ModeCommands() {
    return {
        {"UnlockExpedition", "", UnlockExpeditions},
        {"OpenExpeditionPopup", "",
         [] {
             Fire(OpenGameModeSignal{.GameMode = EGameMode::Expedition});
             Log::Info("[Cheat] OpenExpeditionPopup fired.");
         }},
        {"AddAllExpeditionTickets", "", AddAllTickets},
        {"RemoveAllExpeditionTickets", "",
         [] {
             Log::Info("<color=yellow>[Cheat] Removed {0} expedition tickets.</color>",
                       Get<InventoryManager>().RemoveAllExpeditionTickets());
         }},
        {"ResetTowerFloor", "towerId:Tower=*",
         [](const std::string& towerId) {
             Get<TowerUserDataService>().ResetCurrentFloor(towerId);
             Log::Info("[CheatTool] Tower '{0}' floor reset to 1. Current: {1}", towerId,
                       Get<TowerUserDataService>().GetCurrentFloor(towerId));
         }},
        {"SetTowerFloor", "floor towerId:Tower=*", SetTowerFloor},
        {"ResetDefenderStage", "defenderId:Defender=*",
         [](const std::string& defenderId) {
             Get<DefenderUserDataService>().ResetStage(defenderId);
             Log::Info("[CheatTool] Defender '{0}' stage reset to 1. Current: {1}", defenderId,
                       Get<DefenderUserDataService>().GetCurrentStage(defenderId));
         }},
        {"SetDefenderStage", "stage:0..1000 defenderId:Defender=*", SetDefenderStage},
        {"GrantDefenderAbility", "abilityId rarityIndex=0 clearFirst=false", GrantIdea},
        {"ClearDefenderAbilities", "",
         [] {
             Get<DefenderAbilityEffectService>().ClearAllAbilities();
             Log::Info("[CheatTool] All defender abilities cleared.");
         }},
        {"ListDefenderAbilities", "", ListIdeas},
    };
}

} // namespace Debug
