#pragma once
// What a new hero and each of his levels cost, and how he takes them. Who is owned and what he is worth, the
// UserDataManager knows.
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

    Task<> UnlockCharacter(std::string characterId);  // if he can pay for it
    Task<> UpgradeCharacter(std::string characterId); // by one level, likewise

    std::vector<RequirementsRecord> GetRequirements(const std::string& characterId, int level) const;
    // Of all levels up to the target; none when there is no such level.
    std::optional<std::vector<RequirementsRecord>> GetTotalRequirements(const std::string& characterId,
                                                                        int targetLevel) const;
    bool CanUpgradeCharacterToLevel(const std::string& characterId, int targetLevel) const;
    bool IsReachedMaxLevel(const std::string& characterId) const;

    // Others can require the level of a hero.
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
