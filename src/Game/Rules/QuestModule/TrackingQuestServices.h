#pragma once
// Counts what the player does for the quests that ask for it. Whoever does a deed fires a TrackingQuestSignal; it is in
// the running totals at once, and reaches the quests a little later, so that a crowd that falls at one blow costs no
// frame.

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

    // A task of which something is met: when it is done, the next one of the quest begins.
    void HandleCompleteTaskFlow(const QuestManager::Quest& quest, TaskLog& task);

private:
    void OnTrackingQuest(const TrackingQuestSignal& deed);
    void UpdateTaskProgress(const TrackingQuestSignal& deed);
    void CatchUp(const QuestManager::Quest& quest, TaskLog& task); // with what was done before the task began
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
