#pragma once
// Saved progress of the game modes: persistent mode levels, and the stage of each Defender.

#include "Game/Data/Blueprints/Modes.h"
#include "Kit/DataManager/BaseDataManager.h"

namespace Game {

// ---- Mode levels that persist between runs

struct ModeLevelUserData {
    OrderedMap<std::string, int> LevelByMode;
    OrderedMap<std::string, float> ExpByMode;
    REFLECT(ModeLevelUserData, LevelByMode, ExpByMode)
};
class ModeLevelUserDataService final : public BaseDataManager<ModeLevelUserData> {
public:
    struct Progress {
        int Level = 1;
        float Exp = 0;
    };
    Progress Get(const std::string& modeId) const;
    void Set(const std::string& modeId, int level, float exp);
    void Reset(const std::string& modeId);
};

// ---- Defender stages

struct DefenderUserData {
    OrderedMap<std::string, int> currentStageByDefender; // next stage
    REFLECT(DefenderUserData, currentStageByDefender)
};
class DefenderUserDataService final : public BaseDataManager<DefenderUserData> {
public:
    int GetSavedStage(const std::string& defenderId) const;
    // Stage of the next run: the selected one, or the saved one.
    int GetCurrentStage(const std::string& defenderId) const {
        return stageOverride > 0 ? stageOverride : GetSavedStage(defenderId);
    }
    // The same, and clears the selection. Only for starting the run.
    int TakeCurrentStage(const std::string& defenderId);
    void SetStageOverride(int stage) { stageOverride = stage; }

    void AdvanceStage(const std::string& defenderId, int maxStage); // maxStage below 1: unlimited
    void ResetStage(const std::string& defenderId);

private:
    int stageOverride = 0; // selected stage; 0: none
};

} // namespace Game
