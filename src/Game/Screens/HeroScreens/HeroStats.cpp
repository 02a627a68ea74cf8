/*
 * Turns stats and passive skills into list rows. The hero being played shows live values with
 * bonuses set apart, while any other hero gets base values computed from the tables for his level.
 * Both ways share one formatter and one filter, so a stat looks the same wherever it comes from.
 */
#include "Game/Screens/HeroScreens/HeroStats.h"

#include "Game/Rules/Services/FormatStatService.h"
#include "Game/Rules/UserData/UserDataManager.h"
#include "Kit/Localization/TextLocalizer.h"

namespace Game {

// The stat decides whether the value is written as a percentage. Health alone is rounded first,
// halves going to the even number: 208.5 becomes 208 and 209.5 becomes 210.
std::string HeroStatText(Name stat, float value) {
    const bool isShare = FormatStatService::CharacterStatIsPercentage(stat);
    return FormatStatService::NormalizationString(stat == StatName::MaxHealth ? RoundHalfEven(value) : value, isShare,
                                                  isShare);
}

// ---- Stats

void HeroStatItemPresenter::BindData(const HeroStatItemModel& model) {
    const StatRecord& stat = stats.GetDataById(model.statId);
    View->icon->Sprite = stat.Icon;
    Localize(View->statName, DefaultTable, stat.ShortName);
    View->statValue->Value = model.statValue;
}

Task<> HeroStatPresenter::BindData(const HeroStatModel& model) {
    std::vector<HeroStatItemModel> rows;
    // Stats that the table does not know or marks as hidden are dropped here, for both sources of
    // values.
    const auto add = [&](Name name, std::string text) {
        const StatRecord* stat = stats.TryGetValue(name.ToString());
        if (stat && !stat->IsHidden) rows.push_back({stat->Id, std::move(text), stat->Priority});
    };
    const Character* hero = user.GetCharacter(model.HeroId);
    const bool isPlayed = hero && hero == user.GetSelectedCharacter();
    // Even the selected hero may have no live stats at the moment; he then falls through to the
    // tables like the others.
    if (const auto now = isPlayed ? user.GetSelectedHeroStats() : std::nullopt) {
        for (const auto& [name, stat] : now->Value) {
            // With a base of 200 and a current value of 230 the row reads 200 and a green +30. A
            // bonus of zero or below is left out, so the row then shows the base value alone.
            const float bonus = stat.CurrentValue() - stat.BaseValue;
            add(name, HeroStatText(name, stat.BaseValue) +
                          (bonus > 0 ? Format(" <color=#8FE0A0>+{0}</color>", HeroStatText(name, bonus)) : ""));
        }
    } else { // not in the world: base stats by level, from the tables
        // A hero not owned is shown as he would be at level 1.
        const StatDictionary growth =
            user.GetCharacterLevelModifierRecord(model.HeroId, hero ? hero->CurrentLevel : 1).GetStatDictionary();
        for (const auto& [name, value] :
             user.GetCharacterRecord(model.HeroId).GetLevelRecordOrNull(1)->GetStatDictionary()) {
            // The tables give level 1 values and a factor per level: 200 with a factor of 1.5
            // gives 300. A stat without a factor does not grow and keeps its first value.
            const auto factor = growth.find(name);
            add(name, HeroStatText(name, factor == growth.end() ? value : value * factor->second));
        }
    }
    // Highest priority comes first. The sort is stable, so stats of equal priority keep the order
    // in which they were added.
    std::ranges::stable_sort(rows, std::greater(), &HeroStatItemModel::priority);
    View->heroStatAdapter->InitItemAdapter(std::move(rows));
    return {};
}

// ---- Passive skills

void PassiveSkillDetailPresenter::BindData(const PassiveSkillDetailModel& model) {
    const AbilityRecord& ability = abilities.GetDataById(model.Gift.PassiveAbilityName);
    // Several passive skills are levels of one ability, each with a description of its own.
    const std::string& brings = ability.GetLevelRecord(model.Gift.PassiveAbilityLevel).LevelDescription;
    View->levelText->Value = std::to_string(model.Gift.PassiveAcquireLevel);
    View->nameText->Value = Localized(ability.Name);
    // The text of the level is appended after a space, or left out together with the space if
    // there is none.
    View->description->Value = Localized(ability.Description) + (brings.empty() ? "" : " " + Localized(brings));
    View->skillIcon->Sprite = ability.Icon;
    // Grey, and the two pairs of backgrounds below, all follow the same flag, so exactly one
    // background of each pair is active.
    View->imageChangeGrayScale->SetGrayScale(!model.IsSkillUnlocked);
    for (Object* mark : {View->activatedSkillBg.Get(), View->activatedNameBg.Get()})
        mark->SetActive(model.IsSkillUnlocked);
    for (Object* mark : {View->deactivatedSkillBg.Get(), View->deactivatedNameBg.Get()})
        mark->SetActive(!model.IsSkillUnlocked);
}

void HeroPassiveSkillPresenter::BindData(const HeroPassiveSkillModel& model) {
    const Character* hero = user.GetCharacter(model.HeroId);
    std::vector<PassiveSkillDetailModel> rows;
    // A skill counts as unlocked from its own level on, so one for level 5 is active at level 5.
    // Without an owned hero all of them stay locked.
    for (const PassiveBonus& gift : user.GetCharacterRecord(model.HeroId).PassiveBonuses)
        rows.push_back({gift, hero && hero->CurrentLevel >= gift.PassiveAcquireLevel});
    View->passiveSkillDetailAdapter->InitItemAdapter(std::move(rows));
}

} // namespace Game
