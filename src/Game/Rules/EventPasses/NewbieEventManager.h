#pragma once
// Newbie event: an event pass that starts once per player, when the player level unlocks it. A new chapter opens each
// day.

#include "Game/Rules/EventPasses/EventPassManager.h"

namespace Game {

class NewbieEventManager final : public BaseEventPassManager<NewbieEventData> {
public:
    NewbieEventManager(const NewbieEventBlueprint& table, const IEventTimelineService& calendar, WalletManager& wallet,
                       QuestManager& quests, const EventTimelineBlueprint& lengths)
        : BaseEventPassManager(table, calendar, wallet, quests), lengths(lengths) {}

    int64_t GetEventDurationSeconds(const std::string& eventId) const override;
    int64_t GetPlayerRemainingSeconds(const std::string& eventId) const override;
    void ActivateEvent(const std::string& eventId) override;

private:
    bool IsNewCycle(const std::string&) const override { return false; }
    void OnCycleReset(const std::string&, EventPassState) override {}

    const EventTimelineBlueprint& lengths;
};

} // namespace Game
