#pragma once
// Counts quest progress: totals at once, quests in batches every 0.1 s, so that many kills in one frame cost little.

#include "Game/Rules/QuestModule/QuestProviders.h"
#include "Game/Rules/UserData/Types.h"

#include <deque>

namespace Game {

class TrackingQuestServices final : public BaseDataManager<TrackingQuestData>, public ILateTickable {
public:
    TrackingQuestServices(SignalBus& signals, QuestManager& quests, QuestProviderServices& providers)
        : signals(signals), quests(quests), providers(providers) {}

    void OnDataInitialized() override;
    void LateTick() override;
    void Dispose() override { waiting.clear(); }

    // Checks whether the task is completed, and starts the next one of the quest.
    void HandleCompleteTaskFlow(const QuestManager::Quest& quest, TaskLog& task);

private:
    void OnTrackingQuest(const TrackingQuestSignal& deed);
    void UpdateTaskProgress(const TrackingQuestSignal& deed);
    void CatchUp(const QuestManager::Quest& quest, TaskLog& task); // counts what was done before the task began
    int TotalOf(const RequirementProgress& requirement);
    QuestManager::Quests RunningQuests();

    SignalBus& signals;
    QuestManager& quests;
    QuestProviderServices& providers;
    std::deque<TrackingQuestSignal> waiting;
    double nextFlushTime = 0;
    bool shouldUpdateQuestView = false;
};

} // namespace Game
