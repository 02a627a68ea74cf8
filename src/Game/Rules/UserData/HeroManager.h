#pragma once
// Unlocks and upgrades heroes, and computes the costs. `UserDataManager` holds the owned heroes.
//
//     if (heroes.CanUpgradeCharacterToLevel("Arthur", 5)) co_await heroes.UpgradeCharacter("Arthur");

#include "Engine/Async/Task.h"
#include "Engine/Inject/SignalBus.h"
#include "Foundation/ToolsCollection/Requirements.h"
#include "Game/Data/Blueprints/Units.h"
#include "Game/Data/Constants/Payouts.h"

namespace Foundation {
class TransactionManager;
}

namespace Game {

class UserDataManager;

class HeroManager : public IRequirementValidator {
public:
    HeroManager(SignalBus& signals, const CharacterLevelModifierBlueprint& characterLevels, UserDataManager& user,
                TransactionManager& transactions, const RequirementService& requirements)
        : signals(signals), characterLevels(characterLevels), user(user), transactions(transactions),
          requirements(requirements) {}

    Task<> UnlockCharacter(std::string characterId); // if the player can pay
    // By one level, if the player can pay. For several levels in a row, count the power once, after the last.
    Task<> UpgradeCharacter(std::string characterId, bool isCountingPower = true);

    std::vector<RequirementsRecord> GetRequirements(const std::string& characterId, int level) const;
    // Sum for all levels up to the target. None if there is no such level.
    std::optional<std::vector<RequirementsRecord>> GetTotalRequirements(const std::string& characterId,
                                                                        int targetLevel) const;
    bool CanUpgradeCharacterToLevel(const std::string& characterId, int targetLevel) const;
    bool IsReachedMaxLevel(const std::string& characterId) const;

    // Requirement "character_level"
    std::string_view Type() const override { return StaticValue::RequirementType::CharacterLevel; }
    int CurrentValue(const RequirementsRecord& record) const override;
    std::string Describe(const RequirementsRecord& record) const override;

private:
    Task<> PayOnRequirement(std::vector<RequirementsRecord> records, std::string location);
    void CreateLevelUpVfx();

    SignalBus& signals;
    const CharacterLevelModifierBlueprint& characterLevels;
    UserDataManager& user;
    TransactionManager& transactions;
    const RequirementService& requirements;
};

} // namespace Game
