#pragma once
// Creates the entity of the selected hero from the saved profile.

#include "Game/World/CommonSystems/UnitEntityFactory.h"

namespace Game {

class MiscParam;
class UnlockManager;
class UserDataManager;

// Enables auto-play (AFK mode) for the hero; it starts when the joystick has not been used for a while.
void LetFightByHimself(World& world, Entity hero, const MiscParam& params);

class HeroFactory final : public UnitFactoryBase {
public:
    HeroFactory(const CharacterLevelModifierBlueprint& levels, UserDataManager& user, const UnlockManager& unlocks,
                const MiscParam& params)
        : levels(levels), user(user), unlocks(unlocks), params(params) {}

    // Creates the selected hero of the profile. Bonuses of his items are added within the next frames.
    Entity CreateEntity(World& world, const UnitData<CharacterRecord>& data);

private:
    void ApplyLevel(World& world, Entity hero, const UnitData<CharacterRecord>& data);

    const CharacterLevelModifierBlueprint& levels;
    UserDataManager& user;
    const UnlockManager& unlocks;
    const MiscParam& params;
};

} // namespace Game
