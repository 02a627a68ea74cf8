/*
 * Shows a badge with progress and tooltip for each synergy the player has begun, and icons that
 * explain game terms. SynergyBarPresenter::BindData matches the blueprint's synergies with the
 * levels from the manager, fills the badges in the blueprint's order and has ToolTipOf write the
 * tooltips. It also keeps the sum of the levels from the last call, to play a sound when that
 * changes.
 */
#include "Game/Screens/InventoryScreens/SynergyBar.h"

#include "Game/Data/Constants/LocalizeKeys.h"
#include "Game/Rules/Services/ExtensionServices.h"
#include "Game/Rules/UserData/SynergyManager.h"
#include "Kit/SoundManager/AudioManager.h"

namespace Game {

namespace {

// "2/3/5" with the current level in green. A single value is always green.
template<class T> std::string LevelList(const std::vector<T>& values, int level) {
    // Levels count from 1: for the values 2, 3, 5 at level 2 the 3 is lit. Level 0 lights nothing,
    // unless there is just one value.
    std::string list;
    for (int i = 0; i < static_cast<int>(values.size()); ++i) {
        if (i > 0) list += "/";
        const bool isLit = i + 1 == level || values.size() == 1;
        list += Format(isLit ? "<color=#00A806>{0}</color>" : "{0}", RoundHalfEven(values[i], 2));
    }
    return list;
}

} // namespace

IItemToolTipModel SynergyBarPresenter::ToolTipOf(const SynergyRecord& synergy, int level) const {
    auto text = [](std::string_view key, const auto&... arguments) {
        return LocalizationHelper::GetLocalizedStringWithFallback(DefaultTable, key, "", arguments...);
    };
    // Stays 0 below the first level. Otherwise a multiplier of 3 and a ModifierValue of 0.05 give
    // 15.
    float current = 0;
    if (level > 0) {
        // Level 1 is at index 0; `at` throws if the level is beyond the list.
        const SynergyLevel& reached = synergy.SynergyLevels.at(level - 1);
        current = static_cast<float>(payouts.GetPayoutMultiplier(reached.SynergyCalculate)) *
                  reached.BonusSynergy.ModifierValue * 100;
    }
    return {.AllowShowToolTip = true,
            .TitleKey = synergy.Name,
            .DesKey = Texts::FormatSynergy,
            .DesArgs = {Format("{0} ({1}):", text(synergy.Name), LevelList(synergy.GetRequirementValueLevels(), level)),
                        text(synergy.Description, "+" + LevelList(synergy.GetBonusValueLevels(), level)),
                        text(Texts::SynergyCurrentAmount, RoundHalfEven(current, 2))},
            .Icon = synergy.Icon};
}

void SynergyBarPresenter::BindData() {
    // Badges are made once and matched to synergies by position, so the blueprint must keep its
    // count and order.
    if (badges.empty()) {
        for (size_t i = 0; i < synergies.Count(); ++i)
            badges.emplace_back(Instantiate<SynergyItemView>("SynergyItemView", &View->Owner()));
    }
    const auto& current = manager.GetAllCurrentSynergy();
    size_t index = 0;
    int levels = 0;
    for (const auto& [id, record] : synergies) {
        auto known = current.find(id);
        const SynergyLevel level = known == current.end() ? manager.GetCurrentTrait(id) : known->second;
        levels += level.Level;
        // Progress is measured against the level after the reached one, or the highest if there is
        // no further one: 2 of 3 needed reads "2/3".
        const SynergyLevel& next = record.GetNextOrMaxLevel(level.Level);
        const int amount = requirements.GenerateRequirementInfo(next.Requirement)->CurrentValue;
        // The index also advances for hidden synergies, so that each synergy keeps its own badge.
        SynergyItemView& badge = *badges[index++];
        badge.Owner().SetActive(amount >= 1);
        if (amount < 1) continue;
        const bool isActive = level.Level > 0;
        badge.synergyText->Value = Format("{0}/{1}", amount, next.Requirement.RequirementValue);
        badge.synergyText->Color = isActive ? Color{0.96f, 0.95f, 0.91f, 1} : Color{0.55f, 0.6f, 0.7f, 1};
        badge.synergyIcon->Sprite = record.Icon;
        badge.synergyIcon->GrayScale = !isActive;
        badge.uiEffect->Owner().SetActive(isActive);
        if (isActive)
            badge.uiEffect->Color =
                ExtensionServices::ConvertStringToColor(rarities.GetDataById(level.LevelRarity).HexColorCode);
        badge.SetUpModel(ToolTipOf(record, level.Level));
    }
    // `before` is -1 on the first call, which stays silent. Later a sum going from 3 to 4 plays
    // "set_on", from 4 to 3 "set_off", and an unchanged sum plays nothing.
    const int before = std::exchange(reached, levels);
    AudioManager* audio = before >= 0 && levels != before ? AudioManager::Instance() : nullptr;
    if (audio) audio->PlaySound(levels > before ? "set_on" : "set_off");
}

void CounterIconPresenter::BindData(const CounterIconModel& model) {
    // The term comes from the model, or from the key stored in the view for an icon with a fixed
    // meaning.
    const CommonToolTipRecord& term = terms.GetDataById(View->getFromModel ? model.type : View->tooltipKey);
    // A fixed term can have its own sprite in the template.
    if (View->getFromModel || View->icon->Sprite.Empty()) View->icon->Sprite = term.IconPath;
    View->SetUpModel(
        {.AllowShowToolTip = true, .TitleKey = term.Title, .DesKey = term.Description, .Icon = View->icon->Sprite});
}

void RegisterSynergyBar() {
    RegisterComponents<SynergyItemView, SynergyBarView, CounterIconView, CounterIconAdapter>();
}

} // namespace Game
