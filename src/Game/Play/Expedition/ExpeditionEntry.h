#pragma once
// Expeditions: dungeon runs that are entered with a map ticket. The modifiers that the player accepts make the enemies
// stronger, and give bonuses on gold and experience.

#include "Engine/Entities/System.h"
#include "Game/Data/Blueprints/Modes.h"

namespace Game {

struct ConfirmExpeditionSignal { // the ticket is used up
    std::string TicketBlueprintId;
    int TicketLevel = 1, ModifierTier = 1;
    std::vector<std::string> SelectedModifierIds; // accepted modifiers
    float GoldBonus = 0, XpBonus = 0;             // 0.15 is 15 % more
};

// Dungeon and rewards of a map ticket at its level. Levels missing in the table are treated as level 1.
struct ExpeditionRoute {
    const ExpeditionContentRecord* Content = nullptr;
    const ExpeditionContentLevelRecord* Level = nullptr;
    explicit operator bool() const { return Level; }

    static ExpeditionRoute Of(const ExpeditionMapTicketRecord* map, int level,
                              const ExpeditionContentBlueprint& contents);
};

// Null when the modifier does not exist in this tier.
inline const ExpeditionModifierTierRecord* FindTier(const ExpeditionModifierRecord* modifier, int tier) {
    if (!modifier) return nullptr;
    auto row = modifier->ModifierTier.find(std::to_string(tier));
    return row == modifier->ModifierTier.end() ? nullptr : &row->second;
}

struct LockExpeditionComponent {}; // on the fence in front of the expedition's entrance

void RegisterExpeditionEntry(SystemList& systems);
void RegisterEnemyModifiers(SystemList& systems);
void RegisterExpeditionLock(SystemList& systems);

} // namespace Game
