#include "Game/Rules/QuestModule/Manager/SpawnedQuests.h"

namespace Game {

SAVED_RECORD(DailyQuestData)
SAVED_RECORD(BattlePassData)

DateTime NormalizeUtc(DateTime time) {
    return time.Kind == DateKind::Local ? time.ToUtc() : DateTime(time.Ticks, DateKind::Utc);
}

std::string SeasonTimeText(TimeSpan left) {
    left.Ticks = std::max<int64_t>(left.Ticks, 0);
    const int days = left.Day();
    if (days < 1) return Format("{0:hh\\:mm\\:ss}", left);
    if (days < 30) return Format("{0}d {1}h {2}m", days, left.Hour(), left.Minute());
    return Format("{0}M {1}d {2}h", days / 30, days % 30, left.Hour());
}

std::string BattlePassManager::GetTimeSpawnToSpawnNewQuest() const {
    return SeasonTimeText(TimeSpan::Seconds(config.TimeToSpawnBattlePass) -
                          (Clock::UtcNow() - NormalizeUtc(GetLastSpawnTime())));
}

void BattlePassManager::CheckAddOrRemoveExpandedQuest(const std::string& questId, bool isExpanded) {
    auto& ids = Data->ListExpandedQuestId;
    auto found = std::ranges::find(ids, questId);
    if (isExpanded && found == ids.end()) ids.push_back(questId);
    if (!isExpanded && found != ids.end()) ids.erase(found);
}

void BattlePassManager::ResetForNewCycle(DateTime now) {
    Data->ListQuestId.clear();
    Data->ListExpandedQuestId.clear();
    Data->SaveSpawnTime = NormalizeUtc(now);
    Data->IsFirstTimeOpenGame = Data->IsSavedTime = true;
}

} // namespace Game
