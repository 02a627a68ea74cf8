/*
 * Fills the ability pages of an item. `ItemAbilitiesPresenter` gathers the abilities of the
 * weapon, the item itself and its inventory rules, in that order, and hands them to the list as
 * models; `AbilityPageItemPresenter` then turns a model into icon, name, description and type.
 */
#include "Game/Screens/InventoryScreens/AbilityPages.h"

#include "Game/Data/Blueprints/Backpack.h"
#include "Game/Data/Constants/LocalizeKeys.h"
#include "Game/Rules/Services/AssetService.h"
#include "Game/Rules/UserData/Collectibles.h"
#include "Kit/Localization/TextLocalizer.h"

namespace Game {

void AbilityPageItemPresenter::BindData(const AbilityPageItemModel& model) {
    const AbilityRecord& ability = abilities.GetDataById(model.AbilityId);
    View->abilityIcon->Sprite = assets.GetIcon(model.AbilityId, "Ability");
    Localize(View->abilityName, DefaultTable, ability.Name);
    // The entry is its own fallback, so a missing translation shows the key instead of nothing.
    auto text = [](const std::string& entry) {
        return LocalizationHelper::GetLocalizedStringWithFallback(DefaultTable, entry, entry);
    };
    const std::string& gives = ability.GetLevelRecord(model.Level).LevelDescription;
    SetLocalizedText(View->abilityDescription, model.Wish.empty() ? text(gives) : text(model.Wish) + " " + text(gives));
    Localize(View->specialTag, DefaultTable,
             ability.Type == AbilityType::Active ? Texts::AbilityTypeActive : Texts::AbilityTypePassive);
}

void ItemAbilitiesPresenter::BindData(const std::shared_ptr<Item>& item) {
    std::vector<AbilityPageItemModel> pages;
    if (item->StaticData->ItemType == Blueprints::ItemType::Weapon) {
        for (const WeaponAbilityRecord& ability : assets.GetWeaponAbilityRecords(item->BlueprintId))
            pages.push_back({ability.WeaponAbilityName, ability.WeaponAbilityLevel});
    }
    // This has to happen before the other abilities are added, or an item without weapon pages
    // would lose one of its own. Erasing from an empty vector is undefined, hence the check.
    if (!pages.empty()) pages.erase(pages.begin()); // the first page describes the attack itself
    for (const AbilityIdToLevel& own : item->GetAllAbilities()) pages.push_back({own.AbilityId, own.Level});
    // These ids name rules, not abilities. One rule can yield several pages, which all carry its
    // description as their wish.
    for (const std::string& id : item->StaticData->InventoryAbilities) {
        const InventoryRuleRecord& rule = rules.GetDataById(id);
        for (const auto& [name, effect] : rule.Effects) {
            for (const auto& [ability, level] : effect.AbilityIds) pages.push_back({ability, level, rule.Description});
        }
    }
    View->InitItemAdapter(std::move(pages));
}

} // namespace Game
