#pragma once
// A pass for some time: quests in chapters that open one after the other, and a line of gifts for the points that they
// bring. Two things are made of it: the ElitePassManager's pass, which is bought, and the NewbieEventManager's first week.
//
//     for (const EventPassQuestRecord* quest : passes.GetQuestsForChapter(eventId, 2)) …
//     View->txtCountdown->Value = passes.GetCountdownText(eventId);
//
// Each player begins when he likes, and has the time of a whole window of the calendar from then on, as long as the
// window itself is open. Where an event is unknown, or has not begun for him, the answers are nothing, 0 and false.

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
    virtual int64_t GetPlayerRemainingSeconds(const std::string& eventId) const; // also before he has begun
    virtual bool IsEventActive(const std::string& eventId) const;
    bool IsEventExpired(const std::string& eventId) const { return !IsEventActive(eventId); }
    bool IsEventDisplayable(const std::string& eventId) const { return calendar.IsDisplayable(eventId); }
    std::string GetCountdownText(const std::string& eventId) const; // empty when it is over

    // ---- Beginning and end
    virtual void ActivateEvent(const std::string& eventId);
    void CheckAndActivateTimeBasedEvents();
    // Another window of the calendar has begun: the old one's quests go, and `left` gets what was earned and not taken.
    virtual bool CheckAndHandleNewCycle(const std::string& eventId, AssetList& left);
    bool HasNews(const std::string& eventId);        // its quests are no longer those that he should have
    virtual bool BeginWhatIsPaid() { return false; } // says whether something has begun
    bool ResetEvent(const std::string& eventId);
    bool HasEnded(const std::string& eventId) const;
    // What the player has earned in it and not taken. Whatever he does from now on does not count for it.
    AssetList CloseEvent(const std::string& eventId);
    std::vector<std::string> GetActiveEventIds() const;
    std::vector<std::string> GetStartedEventIds() const; // those that are over, too

    // ---- Chapters
    virtual bool CheckAndUnlockChapters(const std::string& eventId); // true when there are others than before
    int GetCurrentChapter(const std::string& eventId) const;         // the last one that is open
    std::vector<int> GetAvailableChapters(const std::string& eventId) const;
    int GetMaxChapterIndex(const std::string& eventId) const;
    QuestRows GetQuestsForChapter(const std::string& eventId, int chapter) const;
    QuestRows GetMilestones(const std::string& eventId) const;

    // ---- Points
    std::string ResolvePointResourceId(const std::string& eventId) const; // empty when there is no such currency
    int GetAccumulatedPoints(const std::string& eventId) const;
    static int GetRequiredPoints(const EventPassQuestRecord& milestone);
    virtual bool CanTake(const std::string&, const EventPassQuestRecord&) const { return true; } // when it is done

    const EventPassRecord* GetRecord(const std::string& eventId) const { return Blueprint.TryGetValue(eventId); }
    const EventPassState* GetEventState(const std::string& eventId) const;

protected:
    virtual OrderedMap<std::string, EventPassState>& States() const = 0;
    virtual bool IsNewCycle(const std::string& eventId) const;
    virtual void OnCycleReset(const std::string&) {}
    EventPassState* Find(const std::string& eventId) const;
    int Balance(const std::string& currency) const;
    void RemoveAllQuestsForEvent(const std::string& eventId);
    AssetList TakeWhatIsLeft(const std::string& eventId); // it counts as taken from now on
    QuestRows RunningQuests(const std::string& eventId) const;

    const IEventTimelineService& calendar;
    WalletManager& wallet;
    QuestManager& quests;
};

// One with its saved record.
template<class T> class BaseEventPassManager : public BaseDataManager<T>, public EventPassManager {
public:
    using EventPassManager::EventPassManager;

protected:
    OrderedMap<std::string, EventPassState>& States() const override { return this->Data->EventStates; }
};

void InstallEventPasses(Container& project);

} // namespace Game
