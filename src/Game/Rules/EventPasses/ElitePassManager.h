#pragma once
// Elite pass: an event pass that must be purchased, valid for one window of its timeline. Each level unlocks a chapter
// of quests.

#include "Game/Rules/EventPasses/EventPassManager.h"

namespace Game {

class ElitePassManager final : public BaseEventPassManager<ElitePassData> {
public:
    static constexpr int DefaultExpPerLevel = 1000;
    static constexpr int64_t LastSaleSeconds = 3 * 24 * 3600; // before the end of a window the pass isn't sold

    ElitePassManager(const ElitePassBlueprint& table, const IEventTimelineService& calendar, WalletManager& wallet,
                     QuestManager& quests)
        : BaseEventPassManager(table, calendar, wallet, quests) {}
    void OnDataInitialized() override { CheckAndActivateTimeBasedEvents(); }
    bool BeginWhatIsPaid() override; // a pass that was bought between two windows starts with the next one

    bool IsPurchased(const std::string& eventId) const { return Data->PurchasedEvents.contains(eventId); }
    bool IsPassActive(const std::string& eventId) const { return IsPurchased(eventId) && IsEventActive(eventId); }
    bool IsOnSale(const std::string& eventId) const;
    std::string GetActivePurchasedEventId() const; // the first one; empty when there is none
    void Purchase(const std::string& eventId);
    bool ResetPass(const std::string& eventId, bool repurchaseAfterReset); // for developers
    void ActivateEvent(const std::string& eventId) override;
    bool CheckAndUnlockChapters(const std::string& eventId) override;
    bool CanTake(const std::string& eventId, const EventPassQuestRecord& quest) const override;

    // ---- Points and levels
    std::string GetExpResourceId(const std::string& eventId) const;
    int GetCurrentExp(const std::string& eventId) const { return Balance(GetExpResourceId(eventId)); }
    void AddExp(const std::string& eventId, int amount);
    bool AddExpToActivePass(int amount);
    int GetExpPerLevel(const std::string& eventId) const;
    int GetTotalExpForLevel(const std::string& eventId, int level) const;
    int GetCurrentLevel(const std::string& eventId) const; // starts at 1; 0 without the pass
    int GetExpToNextLevel(const std::string& eventId) const;
    int GetExpProgressInCurrentLevel(const std::string& eventId) const;

private:
    bool IsNewCycle(const std::string& eventId) const override;
    void OnCycleReset(const std::string& eventId, EventPassState ended) override;
    bool HasEndedPassOfThisWindow(const std::string& eventId) const;
    void Continue(const std::string& eventId, EventPassState pass);
    void ClearProgressResources(const std::string& eventId);
};

} // namespace Game
