/*
 * Works out when an event pass runs for one player, which chapters are open, and what is left to
 * claim when it ends. Windows come from `calendar`, point balances from `wallet` and quests from
 * the journal, while the progress of each started event is an entry in `States()` that most
 * functions reach through `Find`. ActivateEvent creates that entry, CheckAndUnlockChapters moves
 * it forward, and CloseEvent or CheckAndHandleNewCycle ends it. An event is closed when the
 * journal has an archive under its `LastCycleKey`, so that key must not change between closing and
 * reopening.
 */
#include "Game/Rules/EventPasses/EventPassManager.h"

#include "Foundation/ToolsCollection/Wallet.h"
#include "Game/Rules/QuestModule/Manager/QuestManager.h"
#include "Game/Rules/Services/DateTimeExtension.h"

#include <set>

namespace Game {

namespace {

// Negative spans count as 0, and parts of a second are cut off.
int64_t SecondsOf(TimeSpan time) { return std::max<int64_t>(time.Ticks, 0) / TimeSpan::PerSecond; }

// The pointers lead into the event's own quest list, in table order, so they are valid only as
// long as the table isn't reloaded. A null event gives an empty list, which spares the callers a
// check for unknown ids.
template<class F> EventPassManager::QuestRows Rows(const EventPassRecord* event, F isWanted) {
    EventPassManager::QuestRows rows;
    if (!event) return rows;
    for (const EventPassQuestRecord& quest : event->Quests) {
        if (isWanted(quest)) rows.push_back(&quest);
    }
    return rows;
}

} // namespace

// Const, yet the result is writable: it points into the saved map, so a change through it is a
// change of the player's progress.
EventPassState* EventPassManager::Find(const std::string& eventId) const {
    auto state = States().find(eventId);
    return state == States().end() ? nullptr : &state->second;
}
const EventPassState* EventPassManager::GetEventState(const std::string& eventId) const { return Find(eventId); }

// ---- Time

int64_t EventPassManager::GetEventDurationSeconds(const std::string& eventId) const {
    // Outside a window the duration is 0, which also makes the remaining time 0.
    const auto window = calendar.GetState(eventId).CurrentCycle;
    return window ? SecondsOf(window->ActiveEndUtc - window->ActiveStartUtc) : 0;
}

int64_t EventPassManager::GetPlayerElapsedSeconds(const std::string& eventId) const {
    const EventPassState* state = Find(eventId);
    return state ? SecondsOf(UtcNow() - StartOf(*state)) : 0;
}

// A start in the future means that the device's date is wrong, or was wrong at the start.
DateTime EventPassManager::StartOf(const EventPassState& state) const {
    // The substitute start counts only while the clock is still before the real one. As soon as
    // the clock has passed `CycleStartUtc`, the real start applies again.
    const bool isShifted = state.ShiftedStartUtc.Ticks && UtcNow() < state.CycleStartUtc;
    return isShifted ? state.ShiftedStartUtc : state.CycleStartUtc;
}

// The player's own time, cut off at the end of the window. With a window of 7 days and a start on
// its third day, 7 days would be left of the player's time but only 5 until the window closes, so
// the result is 5 days. SecondsOf never returns less than 0, so the bounds of the clamp stay in
// order.
int64_t EventPassManager::GetPlayerRemainingSeconds(const std::string& eventId) const {
    const auto end = calendar.GetState(eventId).CurrentActiveEndUtc;
    const int64_t own = GetEventDurationSeconds(eventId) - GetPlayerElapsedSeconds(eventId);
    return end ? std::clamp<int64_t>(own, 0, SecondsOf(*end - UtcNow())) : 0;
}

bool EventPassManager::IsEventActive(const std::string& eventId) const {
    return Find(eventId) && GetPlayerRemainingSeconds(eventId) > 0;
}

std::string EventPassManager::GetCountdownText(const std::string& eventId) const {
    const int64_t left = GetPlayerRemainingSeconds(eventId);
    return left < 1 ? "" : ToLocalizedCountdownString(TimeSpan{left * TimeSpan::PerSecond});
}

// ---- Beginning and end

void EventPassManager::ActivateEvent(const std::string& eventId) {
    // There is a key only while a window is open. An event that has already started is left alone,
    // so this can be called repeatedly without restarting it.
    const auto key = EventTimelineHelper::GetActiveCycleKey(calendar.GetState(eventId));
    if (key && GetRecord(eventId) && !Find(eventId))
        States()[eventId] = {.LastCycleKey = *key, .CycleStartUtc = UtcNow()};
}

void EventPassManager::CheckAndActivateTimeBasedEvents() {
    for (const auto& [id, event] : Blueprint) ActivateEvent(id);
}

// Only a later window counts, so that a clock that is set back takes nothing away.
bool EventPassManager::IsNewCycle(const std::string& eventId) const {
    const EventPassState* state = Find(eventId);
    const EventTimelineState now = calendar.GetState(eventId);
    std::string key;
    // The order matters: IsNewActiveCycle is true only when `CurrentCycle` is set, so the access
    // after it is valid.
    return state && EventTimelineHelper::IsNewActiveCycle(now, state->LastCycleKey, key) &&
           now.CurrentCycle->ActiveStartUtc > state->CycleStartUtc;
}

bool EventPassManager::CheckAndHandleNewCycle(const std::string& eventId, AssetList& left) {
    if (!IsNewCycle(eventId)) return false;
    // Must come before the state is replaced, because CloseEvent archives the quests under the old
    // `LastCycleKey`. If the event was closed earlier, this returns nothing and no reward is
    // handed out twice.
    AssetList unclaimed = CloseEvent(eventId);
    left.insert(left.end(), unclaimed.begin(), unclaimed.end());
    const EventTimelineState now = calendar.GetState(eventId);
    // The new run counts from the start of the window, not from now. A player who returns 2 days
    // after it opened has 2 days less.
    const EventPassState next{.LastCycleKey = *EventTimelineHelper::GetActiveCycleKey(now),
                              .CycleStartUtc = now.CurrentCycle->ActiveStartUtc};
    // The new state is already in place when OnCycleReset runs, and the override gets the old one
    // by value.
    OnCycleReset(eventId, std::exchange(States()[eventId], next));
    return true;
}

bool EventPassManager::HasNews(const std::string& eventId) {
    if (IsNewCycle(eventId)) return true;
    // CheckAndUnlockChapters stores the new number of chapters, so a change is reported once and
    // not again on the next call. A closed event that is active again needs to be reopened.
    if (IsEventActive(eventId)) return IsClosed(eventId) || CheckAndUnlockChapters(eventId);
    return HasEnded(eventId) && !IsClosed(eventId);
}

bool EventPassManager::HasEnded(const std::string& eventId) const {
    const EventPassState* state = Find(eventId);
    // While the clock is before the start, the event is neither active nor ended, so a wrong date
    // doesn't close it.
    return state && !IsEventActive(eventId) && UtcNow() >= StartOf(*state);
}

// Claims first, while the quests are still in the journal, and archives afterwards. A second call
// returns nothing until the event is reopened.
AssetList EventPassManager::CloseEvent(const std::string& eventId) {
    EventPassState* state = Find(eventId);
    if (!state || IsClosed(eventId)) return {};
    AssetList unclaimed = TakeWhatIsLeft(eventId);
    QuestManager::Quests held;
    for (const auto* row : Rows(GetRecord(eventId), [](const auto&) { return true; })) {
        QuestManager::Quest quest = quests.GetQuest(row->Id);
        // Rewarded quests go into the archive too, so that they still count as rewarded after a
        // reopening.
        if (!quest) quest = quests.GetQuestRewarded(row->Id);
        if (quest) held.push_back(quest);
    }
    quests.Archive(state->LastCycleKey, held);
    // Makes the start that is in use now the permanent one. Otherwise StartOf could switch between
    // the two starts later, when the clock changes.
    state->CycleStartUtc = StartOf(*state);
    return unclaimed;
}

void EventPassManager::ReopenEvent(const std::string& eventId) {
    if (const EventPassState* state = Find(eventId)) quests.Restore(state->LastCycleKey);
}

bool EventPassManager::IsClosed(const std::string& eventId) const {
    const EventPassState* state = Find(eventId);
    return state && quests.IsArchived(state->LastCycleKey);
}

bool EventPassManager::ResetEvent(const std::string& eventId) {
    // Restores archived quests first, so that the removal below finds them. The state goes last
    // because ReopenEvent reads its key.
    ReopenEvent(eventId);
    RemoveAllQuestsForEvent(eventId);
    return States().erase(eventId) > 0;
}

void EventPassManager::RemoveAllQuestsForEvent(const std::string& eventId) {
    for (const auto* row : Rows(GetRecord(eventId), [](const auto&) { return true; })) quests.RemoveQuest(row->Id);
}

// Completes the milestones that the player reaches with the points of completed quests, claimed or not.
void EventPassManager::CompleteReachedMilestones(const std::string& eventId) {
    const std::string currency = ResolvePointResourceId(eventId);
    // Starts with the points in the wallet and adds those of completed quests that are still in
    // the journal. With a balance of 40 and two such quests worth 30 each, the sum is 100, and a
    // milestone that requires 100 is completed.
    int points = GetAccumulatedPoints(eventId);
    for (const auto* row : Rows(GetRecord(eventId), [](const auto& quest) { return !quest.IsMilestone; })) {
        const QuestManager::Quest quest = quests.GetQuest(row->Id);
        if (!quest || quest->QuestStatus != QuestStatus::Completed) continue;
        for (const QuestRewardRecord& reward : row->QuestRewardRecords) {
            if (reward.QuestRewardId == currency) points += reward.QuestRewardValue;
        }
    }
    for (const auto* row : GetMilestones(eventId)) {
        const QuestManager::Quest quest = quests.GetQuest(row->Id);
        if (!quest || quest->QuestStatus == QuestStatus::Completed || GetRequiredPoints(*row) > points) continue;
        // Completion goes through the tasks, one by one; the status of the quest isn't set here.
        for (TaskLog& task : quest->TaskProgress) quests.UpdateTaskStatus(quest, task, QuestStatus::Completed);
    }
}

// Without the event's points, which are of no use after its end. Quests that reward nothing else stay unclaimed.
AssetList EventPassManager::TakeWhatIsLeft(const std::string& eventId) {
    // Comes first, so that milestones within reach are among the quests claimed below.
    CompleteReachedMilestones(eventId);
    const std::string points = ResolvePointResourceId(eventId);
    // A quest qualifies with a reward other than points, or with any reward on one of its tasks.
    auto isWorthClaiming = [&](const EventPassQuestRecord& quest) {
        return std::ranges::any_of(quest.QuestRewardRecords,
                                   [&](const auto& reward) { return reward.QuestRewardId != points; }) ||
               std::ranges::any_of(quest.TaskRecords, [](const auto& task) { return !task.RewardRecords.empty(); });
    };
    AssetList left;
    for (const auto* row : Rows(GetRecord(eventId), isWorthClaiming)) {
        const QuestManager::Quest quest = CanTake(eventId, *row) ? quests.GetQuest(row->Id) : nullptr;
        AssetList assets = quest ? quests.ClaimAllRewards(quest) : AssetList();
        left.insert(left.end(), assets.begin(), assets.end());
    }
    // A quest can give points along with other rewards, so the points are filtered out of the
    // result once more.
    std::erase_if(left, [&](const auto& asset) { return asset->AssetId == points; });
    return left;
}

std::vector<std::string> EventPassManager::GetStartedEventIds() const {
    std::vector<std::string> ids;
    for (const auto& [id, state] : States()) ids.push_back(id);
    return ids;
}
std::vector<std::string> EventPassManager::GetActiveEventIds() const {
    std::vector<std::string> ids = GetStartedEventIds();
    std::erase_if(ids, [this](const std::string& id) { return !IsEventActive(id); });
    return ids;
}

// ---- Chapters

// Chapters are unlocked at equal intervals over the event's duration.
bool EventPassManager::CheckAndUnlockChapters(const std::string& eventId) {
    EventPassState* state = Find(eventId);
    if (!state || !GetRecord(eventId)) return false;
    const DateTime now = UtcNow();
    // Zero ticks mean that no start has been stored yet.
    if (!state->CycleStartUtc.Ticks) state->CycleStartUtc = now;
    // The substitute start is dropped once the clock has reached the real one. If the clock is
    // before the start in use, the substitute becomes now and the elapsed time begins at 0.
    if (now >= state->CycleStartUtc) state->ShiftedStartUtc = {};
    if (now < StartOf(*state)) state->ShiftedStartUtc = now;
    const int last = GetMaxChapterIndex(eventId);
    // With 7 chapters in 7 days, `each` is 86400 seconds. After 90000 seconds, 90000 / 86400 + 1 =
    // 2 chapters are open, and the minimum keeps the number at 7 at the very end. Without a
    // duration all chapters count as open, so check IsEventActive before calling this.
    const int64_t each = last ? GetEventDurationSeconds(eventId) / last : 0;
    const int open =
        each ? static_cast<int>(std::min<int64_t>(GetPlayerElapsedSeconds(eventId) / each + 1, last)) : last;
    // A lower number is a change as well.
    return std::exchange(state->LastUnlockedChapter, open) != open;
}

int EventPassManager::GetCurrentChapter(const std::string& eventId) const {
    const EventPassState* state = Find(eventId);
    return state ? state->LastUnlockedChapter : 0;
}

std::vector<int> EventPassManager::GetAvailableChapters(const std::string& eventId) const {
    // The set sorts the chapters and removes duplicates. Chapters without quests don't appear.
    std::set<int> chapters;
    if (!Find(eventId)) return {};
    for (const auto* row : Rows(GetRecord(eventId), [open = GetCurrentChapter(eventId)](const auto& quest) {
             return !quest.IsMilestone && quest.ChapterIndex <= open;
         }))
        chapters.insert(row->ChapterIndex);
    return {chapters.begin(), chapters.end()};
}

int EventPassManager::GetMaxChapterIndex(const std::string& eventId) const {
    int last = 0;
    for (const auto* row : Rows(GetRecord(eventId), [](const auto& quest) { return !quest.IsMilestone; }))
        last = std::max(last, row->ChapterIndex);
    return last;
}

EventPassManager::QuestRows EventPassManager::GetQuestsForChapter(const std::string& eventId, int chapter) const {
    return Rows(GetRecord(eventId),
                [chapter](const auto& quest) { return !quest.IsMilestone && quest.ChapterIndex == chapter; });
}
EventPassManager::QuestRows EventPassManager::GetMilestones(const std::string& eventId) const {
    return Rows(GetRecord(eventId), [](const auto& quest) { return quest.IsMilestone; });
}

// ---- Points

std::string EventPassManager::ResolvePointResourceId(const std::string& eventId) const {
    // The first milestone that names a currency decides. Without one, it is the first reward of
    // the first ordinary quest, so the order of rows and rewards in the table matters.
    const EventPassRecord* event = GetRecord(eventId);
    for (const auto* row : Rows(event, [](const auto& quest) { return quest.IsMilestone; })) {
        if (!row->PointResourceId.empty()) return row->PointResourceId;
    }
    const QuestRows rows = Rows(event, [](const auto& quest) { return !quest.IsMilestone; });
    const bool isPaid = !rows.empty() && !rows.front()->QuestRewardRecords.empty();
    return isPaid ? rows.front()->QuestRewardRecords.front().QuestRewardId : "";
}

int EventPassManager::Balance(const std::string& currency) const {
    const Currency* points = currency.empty() ? nullptr : wallet.Get(currency);
    return points ? points->Get() : 0;
}
int EventPassManager::GetAccumulatedPoints(const std::string& eventId) const {
    return Balance(ResolvePointResourceId(eventId));
}

// Reads only the first requirement of the first task. A milestone without one requires 0 points
// and is reached at once.
int EventPassManager::GetRequiredPoints(const EventPassQuestRecord& milestone) {
    const auto& tasks = milestone.TaskRecords;
    return tasks.empty() || tasks.front().Requirements.empty() ? 0
                                                               : tasks.front().Requirements.front().RequirementValue;
}

} // namespace Game
