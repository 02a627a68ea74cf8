#pragma once
// The chapters of a season: one when it begins and another every few days, in the order of the table "BattlePassQuest".
// The BattlePassCycleService asks for them, as long as the season runs.

#include "Game/Rules/QuestModule/QuestProviders.h"

namespace Game {

class BattlePassProvider final : public QuestProviderOf<BattlePassQuestBlueprint> {
public:
    BattlePassProvider(QuestManager& quests, const BattlePassQuestBlueprint& table, BattlePassManager& held,
                       const QuestConfig& config, SignalBus& signals)
        : QuestProviderOf(QuestProviderType::BattlePass, quests, table), held(held), config(config), signals(signals) {}

    void CheckToStartAllTaskOfQuest(const std::string& questId) override { StartAllTasks(questId); }
    void CheckFillQuestInterval(DateTime utcNow); // while the season runs
    void CheckTimeToFillMoreQuest(int count);

private:
    BattlePassManager& held;
    const QuestConfig& config;
    SignalBus& signals;
};

} // namespace Game
