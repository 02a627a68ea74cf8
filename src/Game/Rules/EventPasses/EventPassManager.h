#pragma once
// Base class of the event passes (`ElitePassManager`, `NewbieEventManager`): quests in chapters, and milestone rewards
// for points.
//
//     for (const EventPassQuestRecord* quest : passes.GetQuestsForChapter(eventId, 2)) …
//     View->txtCountdown->Value = passes.GetCountdownText(eventId);
//
// An event starts individually for each player and lasts as long as a window of its timeline, at most until that window
// closes. For an unknown event or one that has not started, functions return nothing, 0 or false.
//
// The quests of an ended event are kept in the journal's archive: if it has ended only because the device's date was
// wrong, it continues with them.

#include "Foundation/ToolsCollection/Transactions.h"
#include "Game/Data/Blueprints/Passes.h"
#include "Game/Rules/EventPasses/Signals.h"
#include "Game/Rules/EventTimeline/EventTimeline.h"
#include "Game/Rules/UserData/Progress.h"
#include "Kit/DataManager/BaseDataManager.h"

namespace Foundation {
class WalletManager;
}

namespace Game {

class QuestManager;

class EventPassManager {
public:
    using Table = GenericBlueprintReaderByRow<std::string, EventPassRecord>;
    using QuestRows = std::vector<const EventPassQuestRecord*>;

    EventPassManager(const Table& table, const IEventTimelineService& calendar, WalletManager& wallet,
                     QuestManager& quests)
        : Blueprint(table), calendar(calendar), wallet(wallet), quests(quests) {}
    virtual ~EventPassManager() = default;

    const Table& Blueprint;

    // ---- Time
    DateTime UtcNow() const { return calendar.UtcNow().ToUtc(); }
    virtual int64_t GetEventDurationSeconds(const std::string& eventId) const;
    int64_t GetPlayerElapsedSeconds(const std::string& eventId) const;
    virtual int64_t GetPlayerRemainingSeconds(const std::string& eventId) const; // full duration before the start
    virtual bool IsEventActive(const std::string& eventId) const;
    bool IsEventExpired(const std::string& eventId) const { return !IsEventActive(eventId); }
    bool IsEventDisplayable(const std::string& eventId) const { return calendar.IsDisplayable(eventId); }
    std::string GetCountdownText(const std::string& eventId) const; // empty: the event is over

    // ---- Start and end
    virtual void ActivateEvent(const std::string& eventId);
    void CheckAndActivateTimeBasedEvents();
    // When another window of the timeline has begun: closes the event and adds its unclaimed rewards to `left`.
    bool CheckAndHandleNewCycle(const std::string& eventId, AssetList& left);
    bool HasNews(const std::string& eventId);        // RefreshQuests would change its quests
    virtual bool BeginWhatIsPaid() { return false; } // true when an event has started
    bool ResetEvent(const std::string& eventId);
    bool HasEnded(const std::string& eventId) const;
    // Returns the unclaimed rewards, and archives the quests.
    AssetList CloseEvent(const std::string& eventId);
    void ReopenEvent(const std::string& eventId); // if it was closed
    bool IsClosed(const std::string& eventId) const;
    std::vector<std::string> GetActiveEventIds() const;
    std::vector<std::string> GetStartedEventIds() const; // including those that are over

    // ---- Chapters
    virtual bool CheckAndUnlockChapters(const std::string& eventId); // true if that changed their number
    int GetCurrentChapter(const std::string& eventId) const;         // the last one that is unlocked
    std::vector<int> GetAvailableChapters(const std::string& eventId) const;
    int GetMaxChapterIndex(const std::string& eventId) const;
    QuestRows GetQuestsForChapter(const std::string& eventId, int chapter) const;
    QuestRows GetMilestones(const std::string& eventId) const;

    // ---- Points
    std::string ResolvePointResourceId(const std::string& eventId) const; // empty: the event has no such currency
    int GetAccumulatedPoints(const std::string& eventId) const;
    static int GetRequiredPoints(const EventPassQuestRecord& milestone);
    virtual bool CanTake(const std::string&, const EventPassQuestRecord&) const { return true; } // once completed

    const EventPassRecord* GetRecord(const std::string& eventId) const { return Blueprint.TryGetValue(eventId); }
    const EventPassState* GetEventState(const std::string& eventId) const;

protected:
    virtual OrderedMap<std::string, EventPassState>& States() const = 0;
    virtual bool IsNewCycle(const std::string& eventId) const;
    virtual void OnCycleReset(const std::string& eventId, EventPassState ended) = 0;
    EventPassState* Find(const std::string& eventId) const;
    int Balance(const std::string& currency) const;
    void RemoveAllQuestsForEvent(const std::string& eventId);
    void CompleteReachedMilestones(const std::string& eventId);
    AssetList TakeWhatIsLeft(const std::string& eventId); // marks it as claimed
    DateTime StartOf(const EventPassState& state) const;

    const IEventTimelineService& calendar;
    WalletManager& wallet;
    QuestManager& quests;
};

// Adds the saved record.
template<class T> class BaseEventPassManager : public BaseDataManager<T>, public EventPassManager {
public:
    using EventPassManager::EventPassManager;

protected:
    OrderedMap<std::string, EventPassState>& States() const override { return this->Data->EventStates; }
};

void InstallEventPasses(Container& project);

} // namespace Game
