#pragma once
// Quest tables. A quest has tasks, a task has requirements, and both have rewards. `QuestManager` handles every kind of
// quest through BaseQuestRecord and BaseTaskRecord.

#include "Foundation/ToolsCollection/Transactions.h"
#include "Game/Data/Blueprints/Basics.h"

namespace Game {

enum class QuestStatus { InProgress = 1, Completed = 2, Rewarded = 4, Failed = 8, NotStarted = 16 };
REFLECT_ENUM(QuestStatus, InProgress, Completed, Rewarded, Failed, NotStarted)

enum class TrackingType { Total, InQuest }; // counted since the first start, or since the quest began
REFLECT_ENUM(TrackingType, Total, InQuest)

struct QuestRewardRecord {
    std::string QuestRewardId, QuestRewardType;
    int QuestRewardValue = 0;
    REFLECT(QuestRewardRecord, QuestRewardId, QuestRewardType, QuestRewardValue)
};
struct RewardRecord {
    std::string TaskRewardId, TaskRewardType;
    int TaskRewardValue = 0;
    REFLECT(RewardRecord, TaskRewardId, TaskRewardType, TaskRewardValue)
};

struct QuestRequirement : RequirementsRecord {
    Game::TrackingType TrackingType = Game::TrackingType::Total;
    bool RequirementOption = false; // optional
    REFLECT_DERIVED(QuestRequirement, RequirementsRecord, TrackingType, RequirementOption)

    virtual ~QuestRequirement() = default;
};
// A requirement whose progress counts only while a condition holds.
struct QuestRequirementWithCondition : QuestRequirement {
    std::string RequirementConditionId, RequirementConditionData;
    REFLECT_DERIVED(QuestRequirementWithCondition, QuestRequirement, RequirementConditionId, RequirementConditionData)
};

// ---- Tasks

struct BaseTaskRecord {
    std::string TaskId;
    bool TaskOption = false;       // optional
    int CoutRequirementOption = 0; // number of optional requirements that must be met
    std::string TaskIcon, GoToTaskDeepLink, Description, TaskName;
    std::vector<RewardRecord> RewardRecords;
    REFLECT(BaseTaskRecord, TaskId, TaskOption, CoutRequirementOption, TaskIcon, GoToTaskDeepLink, Description,
            TaskName, RewardRecords)

    virtual ~BaseTaskRecord() = default;
    virtual std::vector<const QuestRequirement*> RequirementRecords() const = 0;
};
struct TaskRecord : BaseTaskRecord {
    std::vector<QuestRequirement> Requirements;
    REFLECT_DERIVED(TaskRecord, BaseTaskRecord, Requirements)
    std::vector<const QuestRequirement*> RequirementRecords() const override;
};
struct MainQuestTaskRecord : BaseTaskRecord {
    std::vector<QuestRequirementWithCondition> Requirements;
    REFLECT_DERIVED(MainQuestTaskRecord, BaseTaskRecord, Requirements)
    std::vector<const QuestRequirement*> RequirementRecords() const override;
};

// What the world shows while the task is in a state: an NPC, enemies, items to deliver.
struct QuestContextRecord {
    std::string QuestContextType, QuestContextData;
    REFLECT(QuestContextRecord, QuestContextType, QuestContextData)
};
struct TaskSate {
    QuestStatus TaskState = QuestStatus::InProgress;
    std::vector<QuestContextRecord> QuestContext;
    REFLECT(TaskSate, TaskState, QuestContext)
};
struct SideQuestTaskRecord : TaskRecord {
    OrderedMap<QuestStatus, TaskSate> TaskSates;
    REFLECT_DERIVED(SideQuestTaskRecord, TaskRecord, TaskSates)
};

// ---- Quests

struct BaseQuestRecord {
    std::string Id;
    int QuestIndex = 0; // position in its quest line
    std::string QuestType, QuestIcon;
    int CountTaskOption = 0; // number of optional tasks that must be completed
    std::vector<QuestRewardRecord> QuestRewardRecords;
    REFLECT(BaseQuestRecord, Id, QuestIndex, QuestType, QuestIcon, CountTaskOption, QuestRewardRecords)

    virtual ~BaseQuestRecord() = default;
    virtual std::vector<const BaseTaskRecord*> Tasks() const = 0;
};

template<class Task> struct QuestWithTasks : BaseQuestRecord {
    std::vector<Task> TaskRecords;
    REFLECT_DERIVED(QuestWithTasks, BaseQuestRecord, TaskRecords)

    std::vector<const BaseTaskRecord*> Tasks() const override {
        std::vector<const BaseTaskRecord*> tasks;
        for (const Task& task : TaskRecords) tasks.push_back(&task);
        return tasks;
    }
};

struct MainQuestRecord : QuestWithTasks<MainQuestTaskRecord> {
    REFLECT_DERIVED(MainQuestRecord, QuestWithTasks<MainQuestTaskRecord>)
};
struct AchievementRecord : QuestWithTasks<TaskRecord> {
    REFLECT_DERIVED(AchievementRecord, QuestWithTasks<TaskRecord>)
};
struct DailyQuestRecord : QuestWithTasks<TaskRecord> {
    REFLECT_DERIVED(DailyQuestRecord, QuestWithTasks<TaskRecord>)
};
// One player level: the first requirement of the first task is the experience for the next level.
struct PlayerLevelAchievementRecord : QuestWithTasks<TaskRecord> {
    int LevelPlayer = 0;
    REFLECT_DERIVED(PlayerLevelAchievementRecord, QuestWithTasks<TaskRecord>, LevelPlayer)
};
struct BattlePassQuestRecord : QuestWithTasks<TaskRecord> {
    std::string Title;
    REFLECT_DERIVED(BattlePassQuestRecord, QuestWithTasks<TaskRecord>, Title)
};
struct SideQuestRecord : QuestWithTasks<SideQuestTaskRecord> {
    std::string QuestDescription, GotoQuestDeepLink;
    REFLECT_DERIVED(SideQuestRecord, QuestWithTasks<SideQuestTaskRecord>, QuestDescription, GotoQuestDeepLink)
};

BLUEPRINT(MainQuestBlueprint, "MainQuest", std::string, MainQuestRecord)
BLUEPRINT(SideQuestBlueprint, "SideQuest", std::string, SideQuestRecord)
BLUEPRINT(AchievementBlueprint, "Achievement", std::string, AchievementRecord)
BLUEPRINT(PlayerLevelAchievementBlueprint, "PlayerLevelAchievement", std::string, PlayerLevelAchievementRecord)
BLUEPRINT(DailyQuestBlueprint, "DailyQuest", std::string, DailyQuestRecord)
BLUEPRINT(BattlePassQuestBlueprint, "BattlePassQuest", std::string, BattlePassQuestRecord)

// When new quests are added; times in seconds.
class QuestConfig : public GenericBlueprintReaderByCol<QuestConfig> {
public:
    BLUEPRINT_TABLE(QuestConfig, "QuestConfig")

    int MaximumDailyQuestCount = 0, FirstTimeDailyQuest = 0;
    double TimeToSpawnDailyQuest = 0;
    std::string RefillExchangePackageId;
    double TimeToSpawnBattlePass = 0;
    REFLECT(QuestConfig, MaximumDailyQuestCount, FirstTimeDailyQuest, TimeToSpawnDailyQuest, RefillExchangePackageId,
            TimeToSpawnBattlePass)
};

} // namespace Game
