#pragma once
// News of quests. Whoever does a deed that a quest can ask for tells it here, and need not know of any quest:
//
//     signals.Fire(TrackingQuestSignal{"kill_enemy", {enemyId}, 1});

#include "Engine/Inject/SignalBus.h"

namespace Game {

struct BaseQuestRecord;
struct QuestLog;
struct TaskLog;

struct TrackingQuestSignal {
    std::string RequirementType;
    std::vector<std::string> RequirementIds; // all names under which the deed counts
    int RequirementValue = 0;
};
struct QuestChangeStatusSignal {
    std::shared_ptr<Game::QuestLog> QuestLog;
};
struct TaskChangeStatusSignal {
    std::shared_ptr<Game::QuestLog> QuestLog;
    Game::TaskLog* TaskLog = nullptr; // of that quest
};
struct RefreshQuestViewSignal {}; // whatever shows quests builds itself anew
struct AddOrRemoveQuestSignal {}; // there are other daily quests, or quests of a pass, than before
// Somebody asks the player for a favour.
struct ShowQuestInfoPopupSignal {
    const Game::BaseQuestRecord* BaseQuestRecord = nullptr;
    std::string NpcId, Portrait;
};

inline void DeclareQuestSignals(SignalBus& bus) {
    bus.Declare<TrackingQuestSignal, QuestChangeStatusSignal, TaskChangeStatusSignal, RefreshQuestViewSignal,
                AddOrRemoveQuestSignal, ShowQuestInfoPopupSignal>();
}

} // namespace Game
