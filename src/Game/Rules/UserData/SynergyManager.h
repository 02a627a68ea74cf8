#pragma once
// Sets: items of one trait in the backpack lift a synergy level by level, and each level pays bonuses.
//
// How often a level pays follows from a count that the table names; a new kind of count is a new service:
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
    virtual int PayoutMultiplier(const SynergyCalculate& calculate) const = 0; // how many times the level pays
    virtual std::vector<BonusStatRecord> GetPayout(const SynergyCalculate& calculate,
                                                   const SynergyAsset& asset) const = 0;
};

class SynergyPayoutManager : public IInitializable {
public:
    explicit SynergyPayoutManager(Container& container) : container(container) {}
    void Initialize() override; // takes all services that are bound by then

    const ISynergyPayoutService* TryGetSynergyPayoutService(std::string_view type) const; // null when nobody counts so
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

    void InitSynergy();    // all at level 0
    void RefreshSynergy(); // as the backpack is now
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
