#pragma once
// A pass that is bought for the calendar's present window. Its points make levels; each level opens a chapter of quests
// and a gift, and beside it a better one. With the window it is over, and may be bought again.

#include "Game/Rules/EventPasses/EventPassManager.h"

namespace Game {

class ElitePassManager final : public BaseEventPassManager<ElitePassData> {
public:
    static constexpr int DefaultExpPerLevel = 1000;

    ElitePassManager(const ElitePassBlueprint& table, const IEventTimelineService& calendar, WalletManager& wallet,
                     QuestManager& quests)
        : BaseEventPassManager(table, calendar, wallet, quests) {}
    void OnDataInitialized() override { CheckAndActivateTimeBasedEvents(); }
    bool BeginWhatIsPaid() override; // between two windows, for the next one

    bool IsPurchased(const std::string& eventId) const { return Data->PurchasedEvents.contains(eventId); }
    bool IsPassActive(const std::string& eventId) const { return IsPurchased(eventId) && IsEventActive(eventId); }
    std::string GetActivePurchasedEventId() const; // the first one; empty when there is none
    void Purchase(const std::string& eventId);
    bool ResetPass(const std::string& eventId, bool repurchaseAfterReset); // for tests of the game
    void ActivateEvent(const std::string& eventId) override;
    bool CheckAndHandleNewCycle(const std::string& eventId, AssetList& left) override;
    bool CheckAndUnlockChapters(const std::string& eventId) override;
    bool CanTake(const std::string& eventId, const EventPassQuestRecord& quest) const override;

    // ---- Points and levels
    std::string GetExpResourceId(const std::string& eventId) const;
    int GetCurrentExp(const std::string& eventId) const { return Balance(GetExpResourceId(eventId)); }
    void AddExp(const std::string& eventId, int amount);
    bool AddExpToActivePass(int amount);
    int GetExpPerLevel(const std::string& eventId) const;
    int GetTotalExpForLevel(const std::string& eventId, int level) const;
    int GetCurrentLevel(const std::string& eventId) const; // from 1 on; 0 without the pass
    int GetExpToNextLevel(const std::string& eventId) const;
    int GetExpProgressInCurrentLevel(const std::string& eventId) const;

private:
    void OnCycleReset(const std::string& eventId) override { ClearProgressResources(eventId); }
    void ClearProgressResources(const std::string& eventId);
};

} // namespace Game
