/*
 * Gives the player's data manager everything it works with. The constructor hands each argument to
 * the member of the same name and calls nothing on them itself.
 */
#include "Game/UserData/UserDataManager.h"

namespace Game {

// In each pair such as signals(signals) the outer name is the member, the inner one the parameter.
// Only toasts is a pointer, so it alone can be null.
UserDataManager::UserDataManager(
    SignalBus& signals, const PlayerLevelAchievementBlueprint& playerLevels, const CharacterBlueprint& characters,
    const CharacterLevelModifierBlueprint& characterLevels, const ItemModifierBlueprint& itemModifiers,
    const ItemLevelToAttributeBlueprint& itemLevels, const StatBlueprint& stats, const MiscParam& params,
    TransactionManager& transactions, const RequirementService& requirements, InventoryManager& inventory,
    SynergyManager& synergies, ItemService& itemService, IAccount& account, ToastMessageService* toasts)
    : signals(signals), playerLevels(playerLevels), characters(characters), characterLevels(characterLevels),
      itemModifiers(itemModifiers), itemLevels(itemLevels), stats(stats), params(params), transactions(transactions),
      requirements(requirements), inventory(inventory), synergies(synergies), itemService(itemService),
      account(account), toasts(toasts) {}

} // namespace Game
