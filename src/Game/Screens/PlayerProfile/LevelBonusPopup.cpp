#include "Game/Screens/PlayerProfile/LevelBonusPopup.h"

#include "Game/Rules/UserData/UserDataManager.h"
#include "Kit/Localization/TextLocalizer.h"

namespace Game {

void LevelBonusMilestoneItemPresenter::BindData(const LevelBonusMilestoneModel& model) {
    std::string lines;
    for (const PlayerProgressFeatureRecord& feature : model.Record->Features) {
        const FeatureRecord* row = features.TryGetValue(feature.FeatureValue);
        if (!row) row = features.TryGetValue(feature.FeatureType);
        const bool isNothing = feature.FeatureValue == "0"; // "0": level 1 adds no cells
        if (!row || row->TooltipDes.empty() || isNothing) continue;
        if (!lines.empty()) lines += "\n";
        // A description without a number belongs to a new feature: its name says more.
        const bool isNew = StringTables::Find(DefaultTable, row->TooltipDes).find("{0}") == std::string::npos;
        lines += "•  " + Localized(isNew ? row->FeatureName : row->TooltipDes, feature.FeatureValue);
    }
    const bool isCurrent = model.IsCurrent && !model.IsNext;
    View->level->Value = std::to_string(model.ProgressLevel);
    View->nextObject->SetActive(model.IsNext);
    View->currentObj->SetActive(isCurrent);
    View->previousObject->SetActive(!model.IsNext && !isCurrent);
    SetLocalizedText(model.IsNext ? View->nextTxt : isCurrent ? View->currentTxt : View->previousTxt, lines);
}

// Highest level on top; scrolled so that the player's level is in the middle.
Task<> LevelBonusPopupPresenter::BindData() {
    const int mine = user.PlayerLevelValue();
    std::vector<LevelBonusMilestoneModel> milestones;
    // The table has other rows, too; levels are numbered without gaps.
    for (int level = 1; const auto* row = levels.TryGetValue(Format("Level_{0}", level)); ++level)
        milestones.push_back({row, level, level == mine, level > mine && mine != 0});
    std::ranges::reverse(milestones);
    const int count = static_cast<int>(milestones.size());
    const int place = mine == 0 ? count - 1 : mine <= count ? count - mine : 0;
    View->levelBonusMilestoneAdapter->InitItemAdapter(std::move(milestones));
    View->levelBonusMilestoneAdapter->ScrollTo(place, 0.5f, 0);
    return {};
}

} // namespace Game
