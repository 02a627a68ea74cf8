#pragma once
// Unlocks features when their requirements are met (table "PlayerLevelProgress"). Each row is applied once.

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

    void Evaluate(); // all rows, in table order
    bool IsProgressCompleted(const std::string& progressId) const;

private:
    void TryApplyProgress(const PlayerLevelProgressRecord& row);
    bool IsSatisfied(const ProgressRequirement& requirement) const;
    bool Apply(const PlayerProgressFeatureRecord& feature); // false for an unknown type

    const PlayerLevelProgressionBlueprint& table;
    UserDataManager& user;
    UnlockManager& unlocks;
    UserCommonManager& common;
    const QuestManager& quests;
    std::unordered_map<std::string, std::shared_ptr<IProgressFeatureHandler>> handlers; // by feature type
    std::unordered_set<std::string> broken;                                             // rows with errors
    bool isEvaluating = false, isAskedAgain = false;
    Subscriptions subscriptions;
};

} // namespace Game
