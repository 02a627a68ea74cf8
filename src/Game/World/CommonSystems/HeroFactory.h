#pragma once
// Makes the player's hero, with all that his level, his things and his habits have made of him.

#include "Game/World/CommonSystems/UnitEntityFactory.h"

namespace Game {

class MiscParam;
class UnlockManager;
class UserDataManager;

// From now on he can, when the thumb rests.
void LetFightByHimself(World& world, Entity hero, const MiscParam& params);

class HeroFactory final : public UnitFactoryBase {
public:
    HeroFactory(const CharacterLevelModifierBlueprint& levels, UserDataManager& user, const UnlockManager& unlocks,
                const MiscParam& params)
        : levels(levels), user(user), unlocks(unlocks), params(params) {}

    // The selected one of the profile. His bonuses follow within the next frames.
    Entity CreateEntity(World& world, const UnitData<CharacterRecord>& data);

private:
    void ApplyLevel(World& world, Entity hero, const UnitData<CharacterRecord>& data);

    const CharacterLevelModifierBlueprint& levels;
    UserDataManager& user;
    const UnlockManager& unlocks;
    const MiscParam& params;
};

} // namespace Game
