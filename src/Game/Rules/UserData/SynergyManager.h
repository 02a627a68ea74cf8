#pragma once
// Synergies (set bonuses): the number of items with one trait in the backpack sets a synergy's level, and each level
// grants bonuses.
//
// Each kind of count that the table names is an ISynergyPayoutService. To add one:
//
//     class EmptySlotAmountSynergyPayoutService : public ISynergyPayoutService { … };
//     container.BindInterfacesAndSelf<EmptySlotAmountSynergyPayoutService, ISynergyPayoutService>();

#include "Engine/Inject/Container.h"
#include "Foundation/ToolsCollection/Requirements.h"
#include "Game/Rules/UserData/UserProfile.h"
#include "Kit/DataManager/BaseDataManager.h"

namespace Game {

namespace SynergyPayout {
inline constexpr char ItemTypeAmount[] = "ItemTypeAmount", StatAmount[] = "StatAmount",
                      SynergyAmount[] = "SynergyAmount", EmptySlotAmount[] = "EmptySlotAmount";
}

class ISynergyPayoutService {
public:
    virtual ~ISynergyPayoutService() = default;
    virtual std::string_view SynergyPayoutType() const = 0;
    virtual int PayoutMultiplier(const SynergyCalculate& calculate) const = 0; // times the bonus is granted
    virtual std::vector<BonusStatRecord> GetPayout(const SynergyCalculate& calculate,
                                                   const SynergyAsset& asset) const = 0;
};

class SynergyPayoutManager : public IInitializable {
public:
    explicit SynergyPayoutManager(Container& container) : container(container) {}
    void Initialize() override; // collects all services bound so far

    const ISynergyPayoutService* TryGetSynergyPayoutService(std::string_view type) const; // null: unknown type
    std::vector<BonusStatRecord> GetSynergyBonusStat(const SynergyCalculate& calculate,
                                                     const SynergyAsset& asset) const;
    int GetPayoutMultiplier(const SynergyCalculate& calculate) const;

private:
    Container& container;
    std::vector<std::shared_ptr<ISynergyPayoutService>> services;
};

class SynergyManager : public BaseDataManager<UserSynergy> {
public:
    SynergyManager(const SynergyBlueprint& synergies, const RequirementService& requirements,
                   const SynergyPayoutManager& payouts)
        : synergies(synergies), requirements(requirements), payouts(payouts) {}
    void OnDataInitialized() override;

    void InitSynergy();    // sets all to level 0
    void RefreshSynergy(); // recalculates the levels from the backpack
    SynergyLevel GetCurrentTrait(const std::string& synergyId) const;
    int GetCurrentActiveSynergyCount() const;
    OrderedMap<std::string, SynergyLevel>& GetAllCurrentSynergy() { return Data->CurrentSynergyLevels; }

    const std::vector<BonusStatRecord>& GetAllSynergyBonuses() const { return Data->CurrentBonusStats; }
    void RemoveAllTraitBonusPayout() { Data->CurrentBonusStats.clear(); }
    void AddTraitBonusPayout(const SynergyLevel& level);

private:
    const SynergyBlueprint& synergies;
    const RequirementService& requirements;
    const SynergyPayoutManager& payouts;
};

} // namespace Game
