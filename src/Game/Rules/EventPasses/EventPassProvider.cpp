/*
 * Keeps the quest journal in step with the event passes. Watch polls the manager once a second and
 * calls RefreshQuests when something has changed; RefreshQuests then closes, reopens or extends
 * each started event, starts the missing quests and pays out what was left unclaimed. It works
 * from the manager's current state and skips quests that exist, so it can be called at any time
 * and repeatedly. The unlock handler uses the same path to show a newly started event at once.
 */
#include "Game/Rules/EventPasses/EventPassProvider.h"

#include "Engine/Async/Loop.h"
#include "Foundation/ToolsCollection/TransactionManager.h"
#include "Game/Rules/Notification/Signals.h"
#include "Game/Rules/Services/IProgressFeatureHandler.h"
#include "Game/Rules/Services/IRewardService.h"

namespace Game {

void BaseEventPassProvider::InitInternal() {
    lifetime = CancelSource();
    Watch().Forget();
}

Task<> BaseEventPassProvider::Watch() {
    const CancelToken token = lifetime.Token();
    co_await NextFrame(token); // first all saved records are initialized
    RefreshQuests();
    while (true) {
        co_await DelayReal(1, token);
        // Comes before the loop, so that an event started here is already among the ids.
        bool isNew = passes.BeginWhatIsPaid();
        // `|=` doesn't stop at the first hit: HasNews is called for every event, and one refresh
        // then serves them all.
        for (const std::string& id : passes.GetStartedEventIds()) isNew |= passes.HasNews(id);
        if (isNew) RefreshQuests();
    }
}

void BaseEventPassProvider::RefreshQuests() {
    auto countClosed = [this] {
        return std::ranges::count_if(passes.GetStartedEventIds(), [this](auto& id) { return passes.IsClosed(id); });
    };
    const auto closedBefore = countClosed();
    AssetList left;
    // The ids are a copy, so the loop may change the manager's states. An event that has just
    // moved to a new window gets no quests in this pass.
    for (const std::string& id : passes.GetStartedEventIds()) {
        if (passes.CheckAndHandleNewCycle(id, left)) continue;
        if (passes.HasEnded(id)) {
            // Returns nothing for an event that is already closed, so repeated refreshes don't pay
            // twice.
            AssetList assets = passes.CloseEvent(id);
            left.insert(left.end(), assets.begin(), assets.end());
        }
        // Also skips events that are neither ended nor active because the clock is before their
        // start.
        if (!passes.IsEventActive(id)) continue;
        // Archived quests must be back before GiveAndStartQuest looks for them, or they would be
        // started afresh. The chapters are unlocked before GetAvailableChapters reads their
        // number.
        passes.ReopenEvent(id);
        passes.CheckAndUnlockChapters(id);
        for (const auto* milestone : passes.GetMilestones(id)) GiveAndStartQuest(milestone->Id);
        for (int chapter : passes.GetAvailableChapters(id)) {
            for (const auto* quest : passes.GetQuestsForChapter(id, chapter)) GiveAndStartQuest(quest->Id);
        }
    }
    // One payout for all events together. It isn't awaited, so the signals don't wait until the
    // popup is done.
    if (!left.empty()) GrantWhatIsLeft(std::move(left)).Forget();
    signals.Fire<AddOrRemoveQuestSignal>();
    signals.Fire<RefreshNoticeSignal>();
    if (countClosed() != closedBefore) signals.Fire<RefreshNewbieEventButtonSignal>();
}

void BaseEventPassProvider::GiveAndStartQuest(const std::string& questId) {
    // Quests in progress and quests already rewarded are left alone, which is what makes
    // RefreshQuests repeatable.
    if (quests.IsQuestRewarded(questId) || quests.GetQuest(questId)) return;
    CheckToStartQuest(questId);
    CheckToStartAllTaskOfQuest(questId);
}

// Takes the list by value because the coroutine outlives the call. The payout comes before the
// popup, so the player has the rewards whether or not the popup appears, and both use the same
// flattened list.
Task<> BaseEventPassProvider::GrantWhatIsLeft(AssetList assets) {
    assets = transactions.FlattenPayoutAssets(assets);
    co_await transactions.ReceivePayouts(TransactionResult(EventLocation("Event"), assets));
    if (rewards) co_await rewards->ShowClaimedRewardPopup(assets, nullptr, true, "1.MainScene/MainScreenView");
}

// Searches all events of the table and returns null for an unknown id. The pointer leads into the
// table.
const BaseQuestRecord* BaseEventPassProvider::GetQuestRecord(const std::string& questId) const {
    for (const auto& [id, event] : passes.Blueprint) {
        auto quest = std::ranges::find(event.Quests, questId, &EventPassQuestRecord::Id);
        if (quest != event.Quests.end()) return &*quest;
    }
    return nullptr;
}

namespace {

class NewbieEventUnlock final : public IProgressFeatureHandler {
public:
    NewbieEventUnlock(NewbieEventManager& events, NewbieEventProvider& provider, SignalBus& signals)
        : events(events), provider(provider), signals(signals) {}
    std::string_view FeatureType() const override { return "UnlockNewbieEvent"; }
    // Refreshing right away gives the quests without waiting for the next poll. For an event that
    // has already started, ActivateEvent changes nothing.
    void Apply(const std::string& eventId) override {
        events.ActivateEvent(eventId);
        provider.RefreshQuests();
        signals.Fire<RefreshNewbieEventButtonSignal>();
    }

private:
    NewbieEventManager& events;
    NewbieEventProvider& provider;
    SignalBus& signals;
};

} // namespace

void InstallEventPasses(Container& project) {
    project.DeclareSignal<RefreshElitePassSignal, RefreshNewbieEventButtonSignal>();
    project.Bind<ElitePassManager>().NonLazy();
    project.Bind<NewbieEventManager>().NonLazy();
    project.BindInterfacesAndSelf<ElitePassProvider, BaseQuestProvider>().NonLazy();
    project.BindInterfacesAndSelf<NewbieEventProvider, BaseQuestProvider>().NonLazy();
    project.BindInterfacesAndSelf<NewbieEventUnlock, IProgressFeatureHandler>();
}

} // namespace Game
