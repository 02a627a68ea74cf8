/*
 * Hands out battle pass quests by elapsed time, catching up on several intervals at once after an
 * absence. The spawn time is stored before quests are added, and an empty list of quest ids marks
 * a new season.
 */
#include "Game/Rules/BattlePass/BattlePassProvider.h"

namespace Game {

void BattlePassProvider::CheckFillQuestInterval(DateTime utcNow) {
    const double period = config.TimeToSpawnBattlePass;
    const double elapsed = (utcNow - NormalizeUtc(held.GetLastSpawnTime())).TotalSeconds();
    const bool isNewSeason = held.GetListQuestIds().empty();
    // A negative time goes on, so that a spawn time in the future is replaced.
    if (!isNewSeason && elapsed >= 0 && (period <= 0 || elapsed < period)) return;
    held.Data->SaveSpawnTime = utcNow;
    held.SetFirstOpen(true);
    held.SaveIsSavedTime(true);
    if (!isNewSeason && elapsed < 0) return; // the device's clock was ahead and has been corrected
    // Two and a half periods give two quests; the cap keeps the conversion to int in range.
    const double due = isNewSeason ? 1 : std::min(elapsed / period, static_cast<double>(table.Count()));
    if (held.CanFillNewQuest()) CheckTimeToFillMoreQuest(static_cast<int>(due));
}

void BattlePassProvider::CheckTimeToFillMoreQuest(int count) {
    const std::vector<std::string> given = held.GetListQuestIds();
    for (const auto& [id, record] : table) {
        if (count <= 0) break;
        if (std::ranges::find(given, id) != given.end()) continue;
        CheckToStartQuest(id);
        CheckToStartAllTaskOfQuest(id);
        held.AddQuest(id);
        --count;
    }
    signals.Fire<AddOrRemoveQuestSignal>();
}

} // namespace Game
