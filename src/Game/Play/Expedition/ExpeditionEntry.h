#pragma once
// An expedition goes where a map leads. What the player promises makes its enemies stronger, and pays for it in gold and
// experience. From the moment he sets out it is a run like any other.

#include "Engine/Entities/System.h"
#include "Game/Data/Blueprints/Modes.h"

namespace Game {

struct ConfirmExpeditionSignal { // the player has given his map away
    std::string TicketBlueprintId;
    int TicketLevel = 1, ModifierTier = 1;
    std::vector<std::string> SelectedModifierIds; // what he has promised
    float GoldBonus = 0, XpBonus = 0;             // 0.15 is 15 % more
};

// Where a map of some level leads. A level that the table does not have is like the first one.
struct ExpeditionRoute {
    const ExpeditionContentRecord* Content = nullptr;
    const ExpeditionContentLevelRecord* Level = nullptr;
    explicit operator bool() const { return Level; }

    static ExpeditionRoute Of(const ExpeditionMapTicketRecord* map, int level,
                              const ExpeditionContentBlueprint& contents);
};

// None for a promise that is not made in that tier.
inline const ExpeditionModifierTierRecord* FindTier(const ExpeditionModifierRecord* modifier, int tier) {
    if (!modifier) return nullptr;
    auto row = modifier->ModifierTier.find(std::to_string(tier));
    return row == modifier->ModifierTier.end() ? nullptr : &row->second;
}

struct LockExpeditionComponent {}; // on the fence that closes the way to the trials

void RegisterExpeditionEntry(SystemList& systems);
void RegisterEnemyModifiers(SystemList& systems);
void RegisterExpeditionLock(SystemList& systems);

} // namespace Game
