#pragma once
// Quest providers: one for each kind of quest, with its own table. At loading they update saved quests to the current
// table.
//
//     providers.StartQuest(QuestProviderType::Side, "side_oven");
//
// To add a kind, derive from QuestProviderOf<Table> and bind it beside the others in InstallQuestManager.

#include "Game/Rules/QuestModule/Manager/QuestManager.h"
#include "Game/Rules/QuestModule/Manager/SpawnedQuests.h"
#include "Game/Rules/Services/DeepLinks.h"

namespace Game {

class BaseQuestProvider : public IDataManagerLifecycle {
public:
    BaseQuestProvider(Game::QuestProviderType type, QuestManager& quests) : QuestProviderType(type), quests(quests) {}

    const Game::QuestProviderType QuestProviderType;

    virtual const BaseQuestRecord* GetQuestRecord(const std::string& questId) const = 0;      // null: unknown
    virtual const BaseQuestRecord* GetNextQuest(const std::string&) const { return nullptr; } // in the quest line
    // Adds the quest without starting it; null when it was rewarded before.
    QuestManager::Quest GiveNewQuest(const std::string& questId);
    // Adds and starts the quest. Does nothing when it is running or completed.
    void CheckToStartQuest(const std::string& questId);
    virtual void CheckToStartAllTaskOfQuest(const std::string&) {} // for kinds whose tasks run in parallel
    virtual void SetupTaskContext(const TaskLog&) {}               // runs the actions of the task's state
    virtual void OnQuestCompleted(const std::string&) {}
    void OnDataInitialized() final;

protected:
    virtual void InitInternal() {} // saved quests have been loaded
    virtual bool HasTable() const { return true; }
    void StartAllTasks(const std::string& questId); // all at once

    QuestManager& quests;

private:
    void LoadRecord();
};

template<class Blueprint> class QuestProviderOf : public BaseQuestProvider {
public:
    QuestProviderOf(Game::QuestProviderType type, QuestManager& quests, const Blueprint& table)
        : BaseQuestProvider(type, quests), table(table) {}

    const BaseQuestRecord* GetQuestRecord(const std::string& questId) const override {
        return table.TryGetValue(questId);
    }

protected:
    bool HasTable() const override { return table.Count() > 0; }
    void StartAll() {
        for (const auto& [id, record] : table) {
            if (!quests.IsQuestRewarded(id)) CheckToStartQuest(id);
        }
    }

    const Blueprint& table;
};

// All main quests run from the start, so that progress made early counts.
class MainQuestProvider final : public QuestProviderOf<MainQuestBlueprint> {
public:
    MainQuestProvider(QuestManager& quests, const MainQuestBlueprint& table)
        : QuestProviderOf(QuestProviderType::Main, quests, table) {}
    const BaseQuestRecord* GetNextQuest(const std::string& finished) const override;

private:
    void InitInternal() override { StartAll(); }
};

// Achievements: all are active from the start; every task has a reward.
class AchievementProvider final : public QuestProviderOf<AchievementBlueprint> {
public:
    AchievementProvider(QuestManager& quests, const AchievementBlueprint& table)
        : QuestProviderOf(QuestProviderType::Achievement, quests, table) {}

private:
    void InitInternal() override { StartAll(); }
};

// Rewards of player levels, claimed automatically.
class PlayerLevelAchievementProvider final : public QuestProviderOf<PlayerLevelAchievementBlueprint> {
public:
    PlayerLevelAchievementProvider(QuestManager& quests, const PlayerLevelAchievementBlueprint& table)
        : QuestProviderOf(QuestProviderType::PlayerLevelAchievement, quests, table) {}

    void OnQuestCompleted(const std::string& questId) override { quests.CheckToCompleteQuest(questId); }

private:
    void InitInternal() override;
};

// Side quests of NPCs. Unfinished ones are cleared whenever the game loads; completed ones wait to be claimed. Their
// tasks run deep-link actions and those of `Game/Play/Npcs`.
class SideQuestProvider final : public QuestProviderOf<SideQuestBlueprint> {
public:
    SideQuestProvider(QuestManager& quests, const SideQuestBlueprint& table,
                      std::vector<std::shared_ptr<IActionHandle>> questContexts);
    void SetupTaskContext(const TaskLog& task) override;

private:
    void InitInternal() override { quests.ClearAllSideQuest(); }

    std::unordered_map<std::string, std::shared_ptr<IActionHandle>> questContexts;
};

// Daily quests, drawn at random at a fixed interval. Offline time counts.
class DailyQuestProvider final : public QuestProviderOf<DailyQuestBlueprint>, public IDisposable {
public:
    DailyQuestProvider(QuestManager& quests, const DailyQuestBlueprint& table, DailyQuestManager& held,
                       const QuestConfig& config, SignalBus& signals)
        : QuestProviderOf(QuestProviderType::Daily, quests, table), held(held), config(config), signals(signals) {}
    void Dispose() override { lifetime.Cancel(); }

    void CheckFillQuestInterval(); // called once a second
    void CheckTimeToFillMoreQuest(int count);
    void ForceFillQuest(int count); // the player has paid for a refill

private:
    void InitInternal() override;
    Task<> Watch();

    DailyQuestManager& held;
    const QuestConfig& config;
    SignalBus& signals;
    CancelSource lifetime;
};

class QuestProviderServices final : public IInitializable {
public:
    QuestProviderServices(SignalBus& signals, std::vector<std::shared_ptr<BaseQuestProvider>> providers);
    void Initialize() override;

    void GiveQuestToUser(const std::string& questId, QuestProviderType type);
    void StartQuest(QuestProviderType type, const std::string& questId);
    void SetupTaskContext(const TaskLog& task, QuestProviderType type);

private:
    BaseQuestProvider* Find(QuestProviderType type) const; // null: no provider of that type

    SignalBus& signals;
    std::map<QuestProviderType, std::shared_ptr<BaseQuestProvider>> questProviders;
    Subscriptions subscriptions;
};

} // namespace Game
