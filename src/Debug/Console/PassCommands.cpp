/*
 * Gives the console its commands for the battle pass, the timed events, the newbie event and the
 * elite pass. Handlers change a manager or the wallet first and then refresh quests and fire
 * signals, so that views are told about the finished change. The date and skip commands share one
 * time shift, kept in MovedGameTime. Elite pass experience is a wallet resource, so setting a
 * level means adding or paying that resource until the total fits.
 */
#include "Debug/Console/CheatToolServices.h"
#include "Debug/Console/Commands.h"
#include "Foundation/ToolsCollection/Wallet.h"
#include "Game/Data/Constants/Assets.h"
#include "Game/Rules/BattlePass/BattlePassProvider.h"
#include "Game/Rules/EventPasses/EventPassProvider.h"
#include "Game/Rules/Notification/Signals.h"
#include "Game/Rules/QuestModule/Signals.h"
#include "Game/Rules/Shop/ShopManager.h"
#include "Game/Screens/BattlePassScreens/BattlePassMileStoneScreen.h"
#include "Game/Screens/EventPassScreens/ElitePassPopup.h"
#include "Game/Screens/EventPassScreens/NewbieEventPopup.h"
#include "Game/Screens/ShopScreens/ShopScreen.h"

namespace Debug {

namespace {

// ---- Battle pass season, and the clock of timed events

void AddSeasonPoints(int exp) {
    Currency* points = Get<WalletManager>().Get(StaticValue::CurrencyType::BpPoint);
    // Season points are an ordinary wallet currency; null means the wallet has no entry for them
    // to add to.
    if (!points) throw Error("The player has no season points");
    points->Add(exp);
}

void TellTimeline() {
    const auto& calendar = Get<IEventTimelineService>();
    const auto events = calendar.GetActiveEvents();
    Log::Info("[CheatTool] EventTimeline — now={0:yyyy-MM-dd HH:mm} UTC, active={1}.", calendar.UtcNow(),
              events.size());
    // An event without an end time is still listed, with nothing after "until".
    for (const EventTimelineState& event : events)
        Log::Info("[CheatTool]   ACTIVE: {0} until {1} UTC", event.EventId,
                  event.CurrentActiveEndUtc ? Format("{0:yyyy-MM-dd HH:mm}", *event.CurrentActiveEndUtc) : "");
}

// Replaces the shift instead of adding to it. The skip commands therefore add the present shift
// themselves: with 2 days set, skipping 3 more passes in 5. An empty span takes the shift away.
// The timeline is printed afterwards to show the effect.
void MoveTimeline(TimeSpan ahead) {
    Get<MovedGameTime>().Ahead = ahead;
    TellTimeline();
}

void SetTimelineDate(int year, int month, int day) {
    // The shift is the distance from now to midnight UTC of the chosen day: at 18:00 on the 10th,
    // choosing the 12th gives 1 day and 6 hours. A past date gives a negative shift.
    MoveTimeline(DateTime(year, month, day, 0, 0, 0, DateKind::Utc) - Clock::UtcNow());
}

// ---- Newbie event

void BeginNewbieEvent(const std::string& eventId) {
    // Activation goes first, so that the quest refresh and the button signal work with an event
    // that has begun.
    Get<NewbieEventManager>().ActivateEvent(eventId);
    Get<NewbieEventProvider>().RefreshQuests();
    Fire<RefreshNewbieEventButtonSignal>();
}

void UnlockNewbieDay(const std::string& eventId, int day) {
    // Refers to the manager's own data, so the assignment below changes it directly. An event has
    // an entry here only once it has begun.
    auto& states = Get<NewbieEventManager>().Data->EventStates;
    const auto state = states.find(eventId);
    if (state == states.end()) throw Error("The event \"{0}\" has not begun", eventId);
    // Sets the day outright, so it can also go back: day 2 after day 5 leaves 2.
    state->second.LastUnlockedChapter = day;
}

void ResetNewbieEvent(const std::string& eventId) {
    auto& events = Get<NewbieEventManager>();
    if (events.ResetEvent(eventId)) {
        // The points lie in the wallet under their own resource id, so what is still there after
        // the reset is paid away: 120 points lead to a payment of 120. With none left, no payment
        // is made.
        if (const int points = events.GetAccumulatedPoints(eventId); points > 0)
            Get<WalletManager>().Pay(events.ResolvePointResourceId(eventId), points);
        Log::Info("[CheatTool] Reset '{0}'. Use UnlockNewbieEvent to re-activate.", eventId);
    }
    // Sent even when ResetEvent returned false and nothing was taken.
    Fire<RefreshNewbieEventButtonSignal>();
}

// ---- Elite pass

void RefreshElitePass() {
    // Quests are refreshed before the signal, so that a view answering it reads the new ones.
    Get<ElitePassProvider>().RefreshQuests();
    Fire<RefreshElitePassSignal>();
}

// Returns null after logging the missing row; callers then stop without a message of their own.
// The row is not the caller's to delete.
const EventPassRecord* FindElitePass(const std::string& eventId) {
    const EventPassRecord* row = Get<ElitePassManager>().GetRecord(eventId);
    if (!row)
        Log::Error("[CheatTool] No ElitePass blueprint row for '{0}'. Check Resources/BlueprintData/ElitePass.csv.",
                   eventId);
    return row;
}

void BuyElitePass(const std::string& eventId) {
    auto& passes = Get<ElitePassManager>();
    passes.Purchase(eventId);
    RefreshElitePass();
    // The values are read back from the manager, so the line shows what the purchase really led
    // to.
    Log::Info("[CheatTool] Elite Pass '{0}' purchased: {1}, active: {2}, level: {3}", eventId,
              passes.IsPurchased(eventId), passes.IsPassActive(eventId), passes.GetCurrentLevel(eventId));
}

void AddEliteExp(int amount, const std::string& eventId) {
    auto& passes = Get<ElitePassManager>();
    const std::string currency = passes.GetExpResourceId(eventId);
    Get<WalletManager>().Add(currency, amount);
    // Reports the same currency and amount as earned, so that quests counting earnings can follow
    // the wallet.
    Fire(TrackingQuestSignal{StaticValue::RequirementQuestStaticValue::EarnCurrency, {currency}, amount});
    RefreshElitePass();
    Log::Info("[CheatTool] +{0} EXP to '{1}'. Wallet: {2}. Milestones reached are now claimable in the popup.", amount,
              currency, passes.GetCurrentExp(eventId));
}

void TellClaimable(const std::string& eventId) {
    const auto& passes = Get<ElitePassManager>();
    std::string claimable;
    for (const EventPassQuestRecord* milestone : passes.GetMilestones(eventId)) {
        const auto quest = Get<QuestManager>().GetQuest(milestone->Id);
        // A milestone counts as claimable only while its quest exists and is Completed; one
        // without a quest is left out.
        if (quest && quest->QuestStatus == QuestStatus::Completed)
            claimable += (claimable.empty() ? "" : ", ") + milestone->Id;
    }
    Log::Info("[CheatTool] level {0}, EXP {1}, claimable milestones: {2}", passes.GetCurrentLevel(eventId),
              passes.GetCurrentExp(eventId), claimable.empty() ? "(none)" : claimable);
}

void SetEliteLevel(int level, const std::string& eventId) {
    auto& passes = Get<ElitePassManager>();
    // Both totals are taken once, before any change, so at most one of the next two branches runs.
    // With a target of 300, 120 leads to adding 180 and 450 to paying 150; at exactly 300 the
    // wallet stays as it is.
    const int target = passes.GetTotalExpForLevel(eventId, level), now = passes.GetCurrentExp(eventId);
    // Going up uses AddEliteExp, which also reports the gain to quests; going down is a plain
    // payment with no such signal.
    if (now < target) AddEliteExp(target - now, eventId);
    if (now > target) Get<WalletManager>().Pay(passes.GetExpResourceId(eventId), now - target);
    // Needs the final experience, so it follows both branches, and it precedes the refresh so that
    // new chapters are included.
    passes.CheckAndUnlockChapters(eventId);
    RefreshElitePass();
    Log::Info("[CheatTool] Elite Pass level → {0} (EXP {1})", passes.GetCurrentLevel(eventId), target);
    TellClaimable(eventId);
}

void ResetElitePass(const std::string& eventId, bool unlockAfterReset) {
    const EventPassRecord* row = FindElitePass(eventId);
    if (!row) return;
    auto& passes = Get<ElitePassManager>();
    int cleared = 0;
    for (const EventPassQuestRecord& quest : row->Quests) {
        // Rows without an id name no quest to remove and are not counted.
        if (quest.Id.empty()) continue;
        Get<QuestManager>().RemoveQuest(quest.Id);
        // Counts the removals asked for, whether or not the player had the quest.
        ++cleared;
    }
    passes.ResetPass(eventId, unlockAfterReset);
    // Runs after the quests are removed and the pass is reset, so that the refresh starts from the
    // cleared state.
    RefreshElitePass();
    Fire<RefreshQuestViewSignal>();
    Fire<RefreshNoticeSignal>();
    Log::Info("[CheatTool] Elite Pass '{0}' reset. Cleared {1} quest/reward logs. Purchased: {2}, active: {3}, "
              "level: {4}.",
              eventId, cleared, passes.IsPurchased(eventId), passes.IsPassActive(eventId),
              passes.GetCurrentLevel(eventId));
}

void DumpElitePass(const std::string& eventId) {
    const EventPassRecord* row = FindElitePass(eventId);
    if (!row) return;
    const auto& passes = Get<ElitePassManager>();
    // An empty package id is settled here without asking the shop.
    const bool isSold = !row->PackageId.empty() && Get<ShopManager>().QueryExchangePackage(row->PackageId);
    const EventTimelineState timeline = Get<IEventTimelineService>().GetState(eventId);
    std::string chapters;
    for (int chapter : passes.GetAvailableChapters(eventId))
        chapters += (chapters.empty() ? "" : ",") + std::to_string(chapter);
    const auto milestones = passes.GetMilestones(eventId).size();
    std::string text = Format("[CheatTool] ElitePass '{0}'\n", eventId);
    text += Format("  package     : {0} (found in shop: {1}{2})\n", row->PackageId, isSold,
                   isSold ? "" : " → purchase button hides itself");
    // If the returned state carries no event id, "active" is left blank, which sets it apart from
    // a real false.
    text +=
        Format("  timeline    : active={0}, displayable={1}\n",
               timeline.EventId.empty() ? "" : Format("{0}", timeline.IsActive), passes.IsEventDisplayable(eventId));
    text += Format("  purchased   : {0}, passActive={1}\n", passes.IsPurchased(eventId), passes.IsPassActive(eventId));
    text += Format("  level       : {0} / maxChapter {1}\n", passes.GetCurrentLevel(eventId),
                   passes.GetMaxChapterIndex(eventId));
    text += Format("  exp         : {0} (progress {1}/{2})\n", passes.GetCurrentExp(eventId),
                   passes.GetExpProgressInCurrentLevel(eventId), passes.GetExpPerLevel(eventId));
    // Milestones are taken to be part of the row's quests: 40 rows with 10 milestones print as 10
    // and 30.
    text += Format("  levels/rows : {0} milestones, {1} quests\n", milestones, row->Quests.size() - milestones);
    text += Format("  unlocked    : chapters [{0}]\n", chapters);
    text += Format("  countdown   : {0}", passes.GetCountdownText(eventId));
    // The text goes in as an argument, not as the format, so braces inside it are not read as
    // placeholders.
    Log::Info("{0}", text);
}

} // namespace

// The two skip commands allow the same span, as 3650 days are 87600 hours.
Commands PassCommands() {
    return {
        {"AddBpMileStoneExp", "exp", AddSeasonPoints},
        {"ShowBattlePassMileStone", "", [] { Open<BattlePassMileStoneScreenPresenter>(); }},
        {"SpawnBattlePass", "num", [](int num) { Get<BattlePassProvider>().CheckTimeToFillMoreQuest(num); }},
        {"ShowUniqueBannerInfo", "", TellTimeline},
        {"SetUniqueBannerDate", "year:2000..2100 month:1..12 day:1..31", SetTimelineDate},
        {"ResetUniqueBannerSchedule", "",
         [] {
             // Opens the shop before asking for a refresh, so the screen is there to receive it.
             // The time shift is not touched.
             Open<ShopScreenPresenter>();
             Fire<RefreshShopSignal>();
         }},
        {"EventTimelineSkipDays", "days:-3650..3650",
         [](int days) { MoveTimeline(Get<MovedGameTime>().Ahead + TimeSpan::Days(days)); }},
        {"EventTimelineSkipHours", "hours:-87600..87600",
         [](int hours) { MoveTimeline(Get<MovedGameTime>().Ahead + TimeSpan::Hours(hours)); }},
        {"EventTimelineResetTime", "", [] { MoveTimeline({}); }},

        {"UnlockNewbieEvent", "eventId:NewbieEvent", BeginNewbieEvent},
        {"OpenNewbieEventMainView", "eventId:NewbieEvent",
         [](const std::string& eventId) { Open<NewbieEventPresenter>(NewbieEventModel{eventId}); }},
        {"UnlockNewbieEventDay", "eventId:NewbieEvent dayNum", UnlockNewbieDay},
        {"ResetNewbieEvent", "eventId:NewbieEvent", ResetNewbieEvent},

        {"OpenElitePass", "eventId:ElitePass=*",
         [](const std::string& eventId) { Open<ElitePassPresenter>(ElitePassModel{eventId}); }},
        {"UnlockElitePass", "eventId:ElitePass=*", BuyElitePass},
        {"AddElitePassExp", "amount eventId:ElitePass=*", AddEliteExp},
        {"ListElitePassClaimable", "eventId:ElitePass=*", TellClaimable},
        {"SetElitePassLevel", "level:1..1000 eventId:ElitePass=*", SetEliteLevel},
        {"ResetElitePass", "eventId:ElitePass=* unlockAfterReset=true", ResetElitePass},
        {"DumpElitePass", "eventId:ElitePass=*", DumpElitePass},
    };
}

} // namespace Debug
