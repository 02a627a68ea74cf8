/*
 * Brings times to UTC and keeps the battle pass's saved state: the countdown to the next spawn,
 * the expanded rows and the reset for a new season.
 */
#include "Game/Rules/QuestModule/Manager/SpawnedQuests.h"

#include "Game/Rules/Services/DateTimeExtension.h"

namespace Game {

SAVED_RECORD(DailyQuestData)
SAVED_RECORD(BattlePassData)

DateTime NormalizeUtc(DateTime time) {
    // Local times are converted; others keep their ticks and are only labelled as UTC.
    return time.Kind == DateKind::Local ? time.ToUtc() : DateTime(time.Ticks, DateKind::Utc);
}

std::string BattlePassManager::GetTimeSpawnToSpawnNewQuest() const {
    // With 100 seconds configured and 30 passed since the last spawn, 70 are left.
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
    // Written directly, because the SaveSpawnTime method ignores earlier times.
    Data->SaveSpawnTime = NormalizeUtc(now);
    Data->IsFirstTimeOpenGame = Data->IsSavedTime = true;
}

} // namespace Game
