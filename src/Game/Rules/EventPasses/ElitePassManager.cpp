/*
 * Manages a purchasable pass per event: its sale, its end, and the levels derived from its points.
 * Points are a wallet currency, and levels are computed from the balance on demand rather than
 * stored. When a pass ends, its state and points move to `EndedPasses`, one per event; if the
 * calendar shows that pass's window again, they move back. Purchase, activation and cycle reset
 * all have to keep the purchase list, the states and the ended passes in step.
 */
#include "Game/Rules/EventPasses/ElitePassManager.h"

#include "Foundation/ToolsCollection/Wallet.h"
#include "Game/Data/Constants/Assets.h"
#include "Game/Rules/QuestModule/Manager/QuestManager.h"

namespace Game {

SAVED_RECORD(ElitePassData)

// ---- Purchase

std::string ElitePassManager::GetActivePurchasedEventId() const {
    for (const std::string& id : Data->PurchasedEvents) {
        if (IsEventActive(id)) return id;
    }
    return "";
}

bool ElitePassManager::IsOnSale(const std::string& eventId) const {
    return !IsPurchased(eventId) && GetPlayerRemainingSeconds(eventId) > LastSaleSeconds;
}

void ElitePassManager::Purchase(const std::string& eventId) {
    if (IsPurchased(eventId) || !GetRecord(eventId)) return;
    // Must come before the activation, which ignores events that aren't purchased.
    Data->PurchasedEvents.insert(eventId);
    ActivateEvent(eventId); // unlocks the first level's chapter
}

bool ElitePassManager::BeginWhatIsPaid() {
    // Activation reports nothing itself, so a grown number of states shows that a paid pass has
    // begun.
    const size_t before = States().size();
    CheckAndActivateTimeBasedEvents();
    return States().size() > before;
}

bool ElitePassManager::ResetPass(const std::string& eventId, bool repurchaseAfterReset) {
    if (!GetRecord(eventId)) return false;
    ClearProgressResources(eventId);
    const bool wasStarted = ResetEvent(eventId), wasBought = Data->PurchasedEvents.erase(eventId) > 0;
    // Otherwise the repurchase below could continue the ended pass of this window instead of
    // starting afresh.
    Data->EndedPasses.erase(eventId);
    if (repurchaseAfterReset) Purchase(eventId);
    return wasStarted || wasBought || repurchaseAfterReset;
}

void ElitePassManager::ActivateEvent(const std::string& eventId) {
    // An ended pass of the current window takes precedence over a new start, and needs no entry in
    // the purchase list because Continue restores it.
    if (!Find(eventId) && HasEndedPassOfThisWindow(eventId)) {
        Continue(eventId, Data->EndedPasses[eventId]);
        Data->EndedPasses.erase(eventId);
    } else if (IsPurchased(eventId)) {
        EventPassManager::ActivateEvent(eventId);
    }
}

// ---- End. The last pass of each event is kept: it continues if it has ended only because the device's date was wrong.

bool ElitePassManager::HasEndedPassOfThisWindow(const std::string& eventId) const {
    const auto ended = Data->EndedPasses.find(eventId);
    return ended != Data->EndedPasses.end() &&
           EventTimelineHelper::GetActiveCycleKey(calendar.GetState(eventId)) == ended->second.LastCycleKey;
}

bool ElitePassManager::IsNewCycle(const std::string& eventId) const {
    // A running state also counts as outdated when the calendar has returned to the window of the
    // kept pass, which leads to the exchange in OnCycleReset.
    return EventPassManager::IsNewCycle(eventId) || (Find(eventId) && HasEndedPassOfThisWindow(eventId));
}

void ElitePassManager::OnCycleReset(const std::string& eventId, EventPassState ended) {
    // The balance has to be read before it is cleared, or the kept pass would have no points to
    // give back.
    ended.Points = GetCurrentExp(eventId);
    ClearProgressResources(eventId);
    // Determined before the exchange below, which overwrites the ended pass that this check reads.
    const bool isContinued = HasEndedPassOfThisWindow(eventId);
    const EventPassState before = std::exchange(Data->EndedPasses[eventId], std::move(ended));
    if (isContinued) return Continue(eventId, before);
    // Only one ended pass is kept per event, so the quests of the one just replaced can't be
    // needed again.
    quests.DropArchive(before.LastCycleKey);
    Data->PurchasedEvents.erase(eventId);
    States().erase(eventId);
}

void ElitePassManager::Continue(const std::string& eventId, EventPassState pass) {
    Data->PurchasedEvents.insert(eventId);
    // The points move to the wallet and the stored value becomes zero, so they aren't held in two
    // places.
    if (Currency* points = wallet.Get(GetExpResourceId(eventId))) points->GiveBack(std::exchange(pass.Points, 0));
    States()[eventId] = std::move(pass);
}

// ---- Chapters

bool ElitePassManager::CheckAndUnlockChapters(const std::string& eventId) {
    EventPassState* state = Find(eventId);
    const int level = GetCurrentLevel(eventId);
    // Stores the level while comparing it, so a change is reported once: going from level 2 to 3
    // gives true, and the next call gives false.
    return state && GetRecord(eventId) && std::exchange(state->LastUnlockedChapter, level) != level;
}

bool ElitePassManager::CanTake(const std::string& eventId, const EventPassQuestRecord& quest) const {
    return !quest.IsPremium || IsPurchased(eventId);
}

// ---- Points and levels

std::string ElitePassManager::GetExpResourceId(const std::string& eventId) const {
    std::string points = ResolvePointResourceId(eventId);
    // Events without a point currency of their own share the general one.
    return points.empty() ? StaticValue::CurrencyType::ElitePassExp : points;
}

void ElitePassManager::AddExp(const std::string& eventId, int amount) {
    if (amount > 0 && IsPassActive(eventId)) wallet.Add(GetExpResourceId(eventId), amount);
}
bool ElitePassManager::AddExpToActivePass(int amount) {
    // The result tells whether a purchased, active pass was found, not whether points were added;
    // an amount of zero still gives true.
    const std::string id = GetActivePurchasedEventId();
    AddExp(id, amount);
    return !id.empty();
}

void ElitePassManager::ClearProgressResources(const std::string& eventId) {
    if (const int exp = GetCurrentExp(eventId); exp > 0) wallet.Pay(GetExpResourceId(eventId), exp);
}

int ElitePassManager::GetExpPerLevel(const std::string& eventId) const {
    const EventPassRecord* event = GetRecord(eventId);
    // Values below 1 fall back to the default, which keeps the divisions below away from zero.
    return event && event->ExpPerLevel >= 1 ? event->ExpPerLevel : DefaultExpPerLevel;
}
int ElitePassManager::GetTotalExpForLevel(const std::string& eventId, int level) const {
    // Level 1 costs nothing: at 100 per level, level 3 begins at 200.
    return GetExpPerLevel(eventId) * std::max(level - 1, 0);
}
int ElitePassManager::GetCurrentLevel(const std::string& eventId) const {
    if (!IsPurchased(eventId)) return 0;
    // At 100 per level, 250 points give 250 / 100 + 1 = level 3, limited to the last chapter.
    // Level 0 means that the pass isn't purchased.
    return std::min(GetCurrentExp(eventId) / GetExpPerLevel(eventId) + 1, GetMaxChapterIndex(eventId));
}
int ElitePassManager::GetExpToNextLevel(const std::string& eventId) const {
    const int level = GetCurrentLevel(eventId);
    if (level >= GetMaxChapterIndex(eventId)) return 0;
    // In the same example level 4 begins at 300, so 50 are missing.
    return std::max(GetTotalExpForLevel(eventId, level + 1) - GetCurrentExp(eventId), 0);
}
int ElitePassManager::GetExpProgressInCurrentLevel(const std::string& eventId) const {
    // Gives 50 for 250 points, and keeps wrapping around at the highest level, where
    // GetExpToNextLevel stays at 0.
    return GetCurrentExp(eventId) % GetExpPerLevel(eventId);
}

} // namespace Game
