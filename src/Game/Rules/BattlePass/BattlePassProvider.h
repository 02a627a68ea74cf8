#pragma once
// Quest provider of the battle pass: one quest at the start of a season, then one every `TimeToSpawnBattlePass`
// seconds, in table order. Driven by the BattlePassCycleService.

#include "Game/Rules/QuestModule/QuestProviders.h"

namespace Game {

class BattlePassProvider final : public QuestProviderOf<BattlePassQuestBlueprint> {
public:
    BattlePassProvider(QuestManager& quests, const BattlePassQuestBlueprint& table, BattlePassManager& held,
                       const QuestConfig& config, SignalBus& signals)
        : QuestProviderOf(QuestProviderType::BattlePass, quests, table), held(held), config(config), signals(signals) {}

    void CheckToStartAllTaskOfQuest(const std::string& questId) override { StartAllTasks(questId); }
    void CheckFillQuestInterval(DateTime utcNow); // call only while a season is active
    void CheckTimeToFillMoreQuest(int count);

private:
    BattlePassManager& held;
    const QuestConfig& config;
    SignalBus& signals;
};

} // namespace Game
