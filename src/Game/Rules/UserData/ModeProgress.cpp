/*
 * Reads and writes saved mode levels and Defender stages, looked up by id in the maps of the saved
 * records. Reads use find and fall back to level 1, 0 exp or stage 1, so asking about an unknown
 * id adds no entry.
 */
#include "Game/Rules/UserData/ModeProgress.h"

namespace Game {

SAVED_RECORD(ModeLevelUserData)
SAVED_RECORD(DefenderUserData)

ModeLevelUserDataService::Progress ModeLevelUserDataService::Get(const std::string& modeId) const {
    Progress progress;
    if (auto level = Data->LevelByMode.find(modeId); level != Data->LevelByMode.end()) progress.Level = level->second;
    if (auto exp = Data->ExpByMode.find(modeId); exp != Data->ExpByMode.end()) progress.Exp = exp->second;
    return progress;
}

void ModeLevelUserDataService::Set(const std::string& modeId, int level, float exp) {
    Data->LevelByMode[modeId] = level;
    Data->ExpByMode[modeId] = exp;
}

void ModeLevelUserDataService::Reset(const std::string& modeId) {
    Data->LevelByMode.erase(modeId);
    Data->ExpByMode.erase(modeId);
}

int DefenderUserDataService::GetSavedStage(const std::string& defenderId) const {
    auto stage = Data->currentStageByDefender.find(defenderId);
    return stage == Data->currentStageByDefender.end() ? 1 : stage->second;
}

int DefenderUserDataService::TakeCurrentStage(const std::string& defenderId) {
    // Read before the reset below: GetCurrentStage looks at stageOverride, so the other order
    // would lose the selection.
    const int stage = GetCurrentStage(defenderId);
    stageOverride = 0;
    return stage;
}

void DefenderUserDataService::AdvanceStage(const std::string& defenderId, int maxStage) {
    const int next = GetSavedStage(defenderId) + 1;
    // With maxStage 3, a saved stage 2 becomes 3; at 3, next is 4 and nothing is written.
    if (!defenderId.empty() && (maxStage < 1 || next <= maxStage)) Data->currentStageByDefender[defenderId] = next;
}

void DefenderUserDataService::ResetStage(const std::string& defenderId) {
    if (!defenderId.empty()) Data->currentStageByDefender[defenderId] = 1;
}

} // namespace Game
