#pragma once
// Creates the entity of a weapon: a child of its owner's holder, with its own stats and abilities.

#include "Game/Data/Blueprints/Units.h"
#include "Game/Rules/UserData/UserDataManager.h"

namespace Game {

class WeaponFactory final : public IWeaponFactory {
public:
    explicit WeaponFactory(const CounterTableBlueprint& counters) : counters(counters) {}
    Entity CreateEntity(World& world, const std::shared_ptr<Item>& item, Entity owner) override;

private:
    const CounterTableBlueprint& counters;
};

} // namespace Game
