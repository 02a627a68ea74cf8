#pragma once
// Saved quest log: quests, their tasks, and the progress of each requirement.

#include "Game/Data/Blueprints/Quests.h"

namespace Game {

// One provider for each kind of quest (QuestProviders.h).
enum class QuestProviderType {
    Main,
    Side,
    Achievement,
    PlayerLevelAchievement,
    Daily,
    BattlePass,
    NewbieEvent,
    ElitePass
};
REFLECT_ENUM(QuestProviderType, Main, Side, Achievement, PlayerLevelAchievement, Daily, BattlePass, NewbieEvent,
             ElitePass)

// The table rows behind quests, tasks and requirements are not saved: the provider attaches them after loading.

struct RequirementProgress {
    std::string RequirementType, RequirementId;
    int CurrentValue = 0;
    REFLECT(RequirementProgress, RequirementType, RequirementId, CurrentValue)

    const QuestRequirement* RequirementRecord = nullptr;

    static RequirementProgress CreateRequirementProgress(const QuestRequirement& requirement, int currentValue);
    int RequirementValue() const { return RequirementRecord ? RequirementRecord->RequirementValue : 0; }
    bool IsOptional() const { return RequirementRecord && RequirementRecord->RequirementOption; }
    bool IsCompleted() const { return RequirementRecord && CurrentValue >= RequirementValue(); }
};

struct TaskLog {
    std::string TaskId;
    std::vector<RequirementProgress> Progress;
    QuestStatus TaskStatus = QuestStatus::NotStarted;
    REFLECT(TaskLog, TaskId, Progress, TaskStatus)

    const BaseTaskRecord* TaskRecord = nullptr;

    static TaskLog CreateNewTaskLog(const BaseTaskRecord& task);
    bool IsCompleted() const { return TaskStatus == QuestStatus::Completed || TaskStatus == QuestStatus::Rewarded; }

    // Displayed progress: that of the first requirement.
    struct Share {
        int Current = 0, Target = 1;
        std::string Text() const { return Format("{0}/{1}", Current, Target); }
        float Fill() const { return static_cast<float>(Current) / static_cast<float>(Target); }
    };
    Share ShownShare() const;
};

struct QuestLog {
    std::string QuestId;
    Game::QuestProviderType QuestProviderType = Game::QuestProviderType::Main;
    Game::QuestStatus QuestStatus = Game::QuestStatus::NotStarted;
    std::string QuestType; // category within the quests of its provider
    std::vector<TaskLog> TaskProgress;
    REFLECT(QuestLog, QuestId, QuestProviderType, QuestStatus, QuestType, TaskProgress)

    const Game::BaseQuestRecord* BaseQuestRecord = nullptr;
};

// A quest is in one of the maps.
struct QuestJournal {
    using QuestLogs = OrderedMap<std::string, std::shared_ptr<QuestLog>>;

    QuestLogs Quests, QuestRewarded;
    OrderedMap<std::string, QuestLogs> Archived; // of passes and seasons that have ended, by their window
    REFLECT(QuestJournal, Quests, QuestRewarded, Archived)

    bool IsQuestRewarded(const std::string& questId) const { return QuestRewarded.contains(questId); }
    bool IsQuestDone(const std::string& questId) const; // completed; its reward may be unclaimed
};

std::string EventLocation(std::string questType); // location tag of the rewards: "event_main"

} // namespace Game
