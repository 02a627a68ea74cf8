/*
 * Fills one page about an ability. Name and icon depend on the ability alone, while the
 * description is taken from the record of the model's level.
 */
#include "Game/InventoryModule/UIs/AbilityPages.h"

#include "Game/Services/AssetService.h"
#include "Kit/Localization/TextLocalizer.h"

namespace Game {

void AbilityPageItemPresenter::BindData(const AbilityPageItemModel& model) {
    const AbilityRecord& ability = abilities.GetDataById(model.AbilityId);
    View->abilityIcon->Sprite = assets.GetIcon(model.AbilityId, "Ability");
    Localize(View->abilityName, DefaultTable, ability.Name);
    Localize(View->abilityDescription, DefaultTable, ability.GetLevelRecord(model.Level).LevelDescription);
    // Every type other than Active is labelled as passive.
    Localize(View->specialTag, DefaultTable,
             ability.Type == AbilityType::Active ? "txt_ability_type_active" : "txt_ability_type_passive");
}

} // namespace Game
