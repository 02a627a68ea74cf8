#pragma once
// How far the player has come in the challenges beside the open world.

#include "Game/Data/Blueprints/Modes.h"
#include "Kit/DataManager/BaseDataManager.h"

namespace Game {

// ---- The levels of modes that go on where the last run ended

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

// ---- The stages of what is defended

struct DefenderUserData {
    OrderedMap<std::string, int> currentStageByDefender; // to be played next
    REFLECT(DefenderUserData, currentStageByDefender)
};
class DefenderUserDataService final : public BaseDataManager<DefenderUserData> {
public:
    int GetSavedStage(const std::string& defenderId) const;
    // The stage that the next run plays: the one that the player has chosen, or the saved one.
    int GetCurrentStage(const std::string& defenderId) const {
        return stageOverride > 0 ? stageOverride : GetSavedStage(defenderId);
    }
    // The same, and the choice is used up. Only for the run itself.
    int TakeCurrentStage(const std::string& defenderId);
    void SetStageOverride(int stage) { stageOverride = stage; }

    void AdvanceStage(const std::string& defenderId, int maxStage); // below 1: there is no last one
    void ResetStage(const std::string& defenderId);

private:
    int stageOverride = 0; // 0: none
};

} // namespace Game
