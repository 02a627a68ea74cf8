#pragma once
// Who gives the player his quests: one provider for each kind, with a table of its own. What was saved is fitted to the
// table of today first.

#include "Game/QuestModule/Manager/QuestManager.h"

namespace Game {

class BaseQuestProvider : public IDataManagerLifecycle {
public:
    BaseQuestProvider(QuestProviderType type, QuestManager& quests) : type(type), quests(quests) {}

    virtual const BaseQuestRecord* GetQuestRecord(const std::string& questId) const = 0; // null when there is none
    void CheckToStartQuest(const std::string& questId); // gives it, too; one that runs or is done is left alone
    void OnDataInitialized() final;

protected:
    virtual void InitInternal() {} // the saved quests are there

    const QuestProviderType type;
    QuestManager& quests;

private:
    void LoadRecord();
};

// The main line runs whole from the first day on, so that whatever he does on his way counts.
class MainQuestProvider final : public BaseQuestProvider {
public:
    MainQuestProvider(QuestManager& quests, const MainQuestBlueprint& table)
        : BaseQuestProvider(QuestProviderType::Main, quests), table(table) {}

    const BaseQuestRecord* GetQuestRecord(const std::string& questId) const override {
        return table.TryGetValue(questId);
    }

private:
    void InitInternal() override;

    const MainQuestBlueprint& table;
};

} // namespace Game
