#pragma once
// Opens things to the player when he has come so far: more cells of the backpack, higher levels of his things, places
// and ways to play. Each row of "PlayerLevelProgress" is given once.

#include "Engine/Inject/SignalBus.h"
#include "Game/Data/Blueprints/Progression.h"

namespace Game {

class IProgressFeatureHandler;
class QuestManager;
class UserCommonManager;
class UnlockManager;
class UserDataManager;

class PlayerProgressionManager {
public:
    PlayerProgressionManager(const PlayerLevelProgressionBlueprint& table, UserDataManager& user,
                             UnlockManager& unlocks, UserCommonManager& common, const QuestManager& quests,
                             std::vector<std::shared_ptr<IProgressFeatureHandler>> handlers, SignalBus& signals);

    void Evaluate(); // all rows, in their order
    bool IsProgressCompleted(const std::string& progressId) const;

private:
    void TryApplyProgress(const PlayerLevelProgressRecord& row);
    bool IsSatisfied(const ProgressRequirement& requirement) const;
    bool Apply(const PlayerProgressFeatureRecord& feature); // false for a kind that is not known

    const PlayerLevelProgressionBlueprint& table;
    UserDataManager& user;
    UnlockManager& unlocks;
    UserCommonManager& common;
    const QuestManager& quests;
    std::unordered_map<std::string, std::shared_ptr<IProgressFeatureHandler>> handlers; // by kind
    std::unordered_set<std::string> broken;                                             // rows that could not be read
    bool isEvaluating = false, isAskedAgain = false;
    Subscriptions subscriptions;
};

} // namespace Game
