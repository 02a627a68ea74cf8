#include "Game/Screens/InventoryScreens/AbilityPages.h"

#include "Game/Rules/Services/AssetService.h"
#include "Kit/Localization/TextLocalizer.h"

namespace Game {

void AbilityPageItemPresenter::BindData(const AbilityPageItemModel& model) {
    const AbilityRecord& ability = abilities.GetDataById(model.AbilityId);
    View->abilityIcon->Sprite = assets.GetIcon(model.AbilityId, "Ability");
    Localize(View->abilityName, DefaultTable, ability.Name);
    auto text = [](const std::string& entry) {
        return LocalizationHelper::GetLocalizedStringWithFallback(DefaultTable, entry, entry);
    };
    const std::string& gives = ability.GetLevelRecord(model.Level).LevelDescription;
    SetLocalizedText(View->abilityDescription, model.Wish.empty() ? text(gives) : text(model.Wish) + " " + text(gives));
    Localize(View->specialTag, DefaultTable,
             ability.Type == AbilityType::Active ? "txt_ability_type_active" : "txt_ability_type_passive");
}

} // namespace Game
