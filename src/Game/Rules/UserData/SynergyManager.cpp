/*
 * Works out the level each synergy has reached and collects the bonus stats those levels pay.
 * RefreshSynergy rebuilds both in Data, passing each active level to SynergyPayoutManager, which
 * picks the service by CalculateType. Initialize fills the list of services searched there, so it
 * has to run before bonuses are computed.
 */
#include "Game/Rules/UserData/SynergyManager.h"

namespace Game {

SAVED_RECORD(UserSynergy)

void SynergyPayoutManager::Initialize() { services = container.ResolveAll<ISynergyPayoutService>(); }

const ISynergyPayoutService* SynergyPayoutManager::TryGetSynergyPayoutService(std::string_view type) const {
    auto found = std::ranges::find(services, type, [](auto& service) { return service->SynergyPayoutType(); });
    // The first service with a matching type wins. The returned pointer doesn't own it; the
    // services list does.
    return found == services.end() ? nullptr : found->get();
}

std::vector<BonusStatRecord> SynergyPayoutManager::GetSynergyBonusStat(const SynergyCalculate& calculate,
                                                                       const SynergyAsset& asset) const {
    const ISynergyPayoutService* service = TryGetSynergyPayoutService(calculate.CalculateType);
    // An unknown type pays no bonuses instead of failing.
    return service ? service->GetPayout(calculate, asset) : std::vector<BonusStatRecord>();
}

int SynergyPayoutManager::GetPayoutMultiplier(const SynergyCalculate& calculate) const {
    const ISynergyPayoutService* service = TryGetSynergyPayoutService(calculate.CalculateType);
    return service ? service->PayoutMultiplier(calculate) : 0;
}

namespace {
const SynergyLevel Inactive{0, Rarity::Common};
}

void SynergyManager::OnDataInitialized() {
    // Clearing first drops ids that synergies no longer contains.
    Data->CurrentSynergyLevels.clear();
    for (auto& [id, synergy] : synergies) Data->CurrentSynergyLevels[id] = Inactive;
}

void SynergyManager::InitSynergy() {
    Data->CurrentBonusStats.clear();
    OnDataInitialized();
}

// The highest level reached without a gap from the first.
SynergyLevel SynergyManager::GetCurrentTrait(const std::string& synergyId) const {
    SynergyLevel reached = Inactive;
    for (const SynergyLevel& level : synergies.GetDataById(synergyId).SynergyLevels) {
        // If levels 1 and 3 are met but 2 is not, the result is level 1.
        if (!requirements.ValidateRequirement(level.Requirement)) break;
        reached = level;
    }
    return reached;
}

// Sets all levels first, since some bonuses depend on the number of active synergies.
void SynergyManager::RefreshSynergy() {
    // Bonuses are only appended further down, so without this each refresh would add them again.
    Data->CurrentBonusStats.clear();
    for (auto& [id, synergy] : synergies) Data->CurrentSynergyLevels[id] = GetCurrentTrait(id);
    for (auto& [id, level] : Data->CurrentSynergyLevels) {
        if (level.Level > 0) AddTraitBonusPayout(level);
    }
}

int SynergyManager::GetCurrentActiveSynergyCount() const {
    // Counts the stored levels, so during a refresh the number is right only once the first loop
    // there has finished.
    return static_cast<int>(
        std::ranges::count_if(Data->CurrentSynergyLevels, [](auto& entry) { return entry.second.Level > 0; }));
}

void SynergyManager::AddTraitBonusPayout(const SynergyLevel& level) {
    // The returned vector is a temporary that lives until the loop ends, so its elements can be
    // moved out.
    for (BonusStatRecord& bonus : payouts.GetSynergyBonusStat(level.SynergyCalculate, level.BonusSynergy))
        Data->CurrentBonusStats.push_back(std::move(bonus));
}

} // namespace Game
