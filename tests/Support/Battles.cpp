/*
 * Builds an ECS world with the installed game systems and fills it with units, without any view.
 * The constructor installs the systems once, and Begin() makes each new world from that same list,
 * so systems added by a test take effect with the next Begin(). Abilities are only requested when
 * a unit is created; the systems grant them while frames run.
 */
#include "Support/Battles.h"

#include "Engine/Physics/Physics.h"
#include "Foundation/EntityCore/EntityCore.h"
#include "Foundation/EntityCore/GlobalRandom.h"
#include "Foundation/REDIzar/Abilities.h"

using namespace Foundation;

// `systems` is a reference, so the list has to be bound before it can be resolved; the comma
// expression does both inside the initialiser.
BattlesTest::BattlesTest() : systems((services.Bind<SystemList>(), services.Resolve<SystemList>())) {
    services.Bind<AbilityBlueprint>().FromInstance(abilities);
    InstallEntityCore(services);
    InstallAbilityKit(services);
    Begin();
}

void BattlesTest::Begin() {
    GlobalRandom::Seed(7);
    // The old world is destroyed before the new one is built, so two worlds never share the
    // systems.
    world.reset();
    world = std::make_unique<World>("Test", systems, &services);
    CreateGameState(*world, "InBattle");
}

void BattlesTest::ReadAbilities(std::string_view csv) {
    // The reader returns its errors as a list, and an empty one means that the table was read.
    EXPECT_EQ(abilities.DeserializeFromCsv(std::string(csv)), std::vector<std::string>());
}

Entity BattlesTest::AddUnit(int team, Vector3 place, std::initializer_list<Name> known,
                            std::initializer_list<std::pair<Name, float>> stats) {
    StatHashMap all{{"Health", 100}, {"MaxHealth", 100}};
    for (auto [name, value] : stats) all.Add(name, value);
    Entity unit = world->Create(LocalTransform{place}, WorldTransform{}, TeamOwnerId{team}, std::move(all),
                                PhysicsCollider::Sphere({}, 0.5f), PhysicsBody{});
    auto& requests = world->Ensure<RequestAddOrUpgradeAbility>(unit);
    for (Name ability : known) requests.emplace_back(ability, 1);
    return unit;
}

float BattlesTest::Stat(Entity unit, Name name) const {
    // A destroyed unit has no stats left to read, so it counts as 0.
    return world->Exists(unit) ? world->Get<StatHashMap>(unit).Current(name) : 0;
}
