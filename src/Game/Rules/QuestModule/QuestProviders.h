#pragma once
// Who gives the player his quests: one provider for each kind, with a table of its own. What was saved is fitted to the
// table of today first.
//
//     providers.StartQuest(QuestProviderType::Side, "side_oven");
//
// A new kind derives from QuestProviderOf its table, and is bound beside the others.

#include "Game/Rules/QuestModule/Manager/QuestManager.h"
#include "Game/Rules/QuestModule/Manager/SpawnedQuests.h"
#include "Game/Rules/Services/DeepLinks.h"

namespace Game {

class BaseQuestProvider : public IDataManagerLifecycle {
public:
    BaseQuestProvider(Game::QuestProviderType type, QuestManager& quests) : QuestProviderType(type), quests(quests) {}

    const Game::QuestProviderType QuestProviderType;

    virtual const BaseQuestRecord* GetQuestRecord(const std::string& questId) const = 0;      // null when there is none
    virtual const BaseQuestRecord* GetNextQuest(const std::string&) const { return nullptr; } // of the line
    // The player has it, and it waits; null when it was rewarded before.
    QuestManager::Quest GiveNewQuest(const std::string& questId);
    // Gives it, too. One that runs or is done is left alone.
    void CheckToStartQuest(const std::string& questId);
    virtual void CheckToStartAllTaskOfQuest(const std::string&) {} // for kinds whose tasks run side by side
    virtual void SetupTaskContext(const TaskLog&) {}               // what the world does when a task enters its state
    virtual void OnQuestCompleted(const std::string&) {}
    void OnDataInitialized() final;

protected:
    virtual void InitInternal() {} // the saved quests are there
    virtual bool HasTable() const { return true; }
    void StartAllTasks(const std::string& questId); // side by side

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

// The main line runs whole from the first day on, so that whatever he does on his way counts.
class MainQuestProvider final : public QuestProviderOf<MainQuestBlueprint> {
public:
    MainQuestProvider(QuestManager& quests, const MainQuestBlueprint& table)
        : QuestProviderOf(QuestProviderType::Main, quests, table) {}
    const BaseQuestRecord* GetNextQuest(const std::string& finished) const override;

private:
    void InitInternal() override { StartAll(); }
};

// Great deeds count from the first day on; each has steps, and every step pays.
class AchievementProvider final : public QuestProviderOf<AchievementBlueprint> {
public:
    AchievementProvider(QuestManager& quests, const AchievementBlueprint& table)
        : QuestProviderOf(QuestProviderType::Achievement, quests, table) {}

private:
    void InitInternal() override { StartAll(); }
};

// What each level pays comes with it.
class PlayerLevelAchievementProvider final : public QuestProviderOf<PlayerLevelAchievementBlueprint> {
public:
    PlayerLevelAchievementProvider(QuestManager& quests, const PlayerLevelAchievementBlueprint& table)
        : QuestProviderOf(QuestProviderType::PlayerLevelAchievement, quests, table) {}

    void OnQuestCompleted(const std::string& questId) override { quests.CheckToCompleteQuest(questId); }

private:
    void InitInternal() override;
};

// Favours for people on the way. They are forgotten when the game ends. What happens around them is said in their rows,
// in the words of links and of `Game/Play/Npcs`.
class SideQuestProvider final : public QuestProviderOf<SideQuestBlueprint> {
public:
    SideQuestProvider(QuestManager& quests, const SideQuestBlueprint& table,
                      std::vector<std::shared_ptr<IActionHandle>> questContexts);
    void SetupTaskContext(const TaskLog& task) override;

private:
    void InitInternal() override { quests.ClearAllSideQuest(); }

    std::unordered_map<std::string, std::shared_ptr<IActionHandle>> questContexts;
};

// Errands, drawn at random. New ones come as time goes by, also while nobody plays.
class DailyQuestProvider final : public QuestProviderOf<DailyQuestBlueprint>, public IDisposable {
public:
    DailyQuestProvider(QuestManager& quests, const DailyQuestBlueprint& table, DailyQuestManager& held,
                       const QuestConfig& config, SignalBus& signals)
        : QuestProviderOf(QuestProviderType::Daily, quests, table), held(held), config(config), signals(signals) {}
    void Dispose() override { lifetime.Cancel(); }

    void CheckFillQuestInterval(); // once a second
    void CheckTimeToFillMoreQuest(int count);
    void ForceFillQuest(int count); // paid for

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
    BaseQuestProvider* Find(QuestProviderType type) const; // null when nobody gives such quests

    SignalBus& signals;
    std::map<QuestProviderType, std::shared_ptr<BaseQuestProvider>> questProviders;
    Subscriptions subscriptions;
};

} // namespace Game
