/*
 * Records which tutorials are finished, with separate ID lists for main and triggered ones. Both
 * marking methods go through AddOnce, which keeps the lists free of duplicates in order of
 * completion. Its result also decides whether a main tutorial is announced on the signal bus;
 * triggered ones are stored without a signal.
 */
#pragma once
// Saved list of completed tutorials. None is shown again.

#include "Engine/Inject/SignalBus.h"
#include "Kit/DataManager/BaseDataManager.h"

namespace Foundation {

struct TutorialLocalData {
    std::vector<int> CompletedTutorialQuestIds, CompletedTriggeredTutorialQuestIds; // in the order of completion
    REFLECT(TutorialLocalData, CompletedTutorialQuestIds, CompletedTriggeredTutorialQuestIds)
};

struct TutorialStepCompletedSignal { // a main tutorial has been completed
    int TutorialStepId = 0;
};

class TutorialManager : public BaseDataManager<TutorialLocalData> {
public:
    explicit TutorialManager(SignalBus& signals) : signals(signals) {}

    const std::vector<int>& GetCompletedTutorialQuestIds() const { return Data->CompletedTutorialQuestIds; }
    const std::vector<int>& GetCompletedTriggeredTutorialQuestIds() const {
        return Data->CompletedTriggeredTutorialQuestIds;
    }
    void MarkTutorialAsCompleted(int questId) {
        // The ID is in the list before the signal fires. Marking 7 twice stores and announces it
        // once, because the second AddOnce returns false.
        if (AddOnce(Data->CompletedTutorialQuestIds, questId)) signals.Fire(TutorialStepCompletedSignal{questId});
    }
    void MarkTriggeredTutorialAsCompleted(int questId) { AddOnce(Data->CompletedTriggeredTutorialQuestIds, questId); }

private:
    static bool AddOnce(std::vector<int>& ids, int id) {
        if (std::ranges::find(ids, id) != ids.end()) return false;
        ids.push_back(id);
        return true;
    }

    SignalBus& signals;
};

} // namespace Foundation
