// The weapons around the hero: where they hang, at what they point, how they strike and come home.

#include "Foundation/EntityCore/EntityFactory.h"
#include "Foundation/EntityCore/ViewAssets.h"
#include "Foundation/EntityCore/ViewLink.h"
#include "Foundation/REDIzar/StatSystems/Modifiers.h"
#include "Game/Blueprints/MiscParam.h"
#include "Game/UserData/UserDataManager.h"
#include "Game/WayfarWorld/CommonSystems/Combat.h"
#include "Game/WayfarWorld/CommonSystems/Components.h"
#include "Game/WayfarWorld/View/WeaponSlotView.h"
#include "Support/Worlds.h"

namespace Game {
namespace {

struct WeaponsTest : WorldsTest {
    WeaponsTest() : hero(AddHero()) {
        Frames(6);
        holder = World().Get<WeaponHolderComponent>(hero).Value;
        sword = World().SingleOrNone<With<WeaponInfo>>();
    }
    Vector3 PlaceOf(Entity who) { return ComputeWorldPosition(World(), who); }
    Vector3 SlotOf(Entity weapon) { return World().Get<LocalTransform>(weapon).Position; }
    // A weapon that hangs by the hero and does nothing by itself.
    Entity Arm(StatHashMap stats = {}) {
        Entity weapon = CreatePlaced(World());
        World().Add(weapon, WeaponInfo{}, std::move(stats), WeaponOwner{hero}, WeaponHolderOwner{holder}, WeaponInit{},
                    Parent{holder});
        return weapon;
    }
    // An effect of a weapon on somebody, with one word of the tables.
    Entity Effect(std::string_view word, Entity weapon, Entity target) {
        const std::string cell = Format(
            "[{{\"$type\":\"WayfarWorld.CombatSystem.AbilitySystemExtension.Components.{0}, Game.Scripts\"{1}}}]",
            word.substr(0, word.find(' ')), word.find(' ') == word.npos ? "" : word.substr(word.find(' ') + 1));
        Entity effect =
            World().Create(CasterComponent{weapon}, SourceComponent{weapon}, AffectedTargetComponent{target});
        CommandBuffer commands(World());
        for (auto& converter : EntityConverter::ConvertJsonToComponentsData(cell)) converter->Convert(commands, effect);
        commands.Play();
        return effect;
    }

    Entity hero, holder, sword;
};

} // namespace

TEST_F(WeaponsTest, TheSwordOfANewHeroStrikesWhoComesNear) {
    ASSERT_TRUE(World().Exists(sword));
    Entity enemy = AddEnemy("ShyCap", 1, {2, 0, 1});
    World().Switch<UntargetableTag>(enemy, false);
    EXPECT_TRUE(Comes([&] { return Stat(enemy, "Health") < Stat(enemy, "MaxHealth"); }));
    EXPECT_EQ(World().Get<AimingComponent>(sword).Value, enemy);
}

TEST_F(WeaponsTest, TheyShareARing) {
    const MiscParam& params = Get<MiscParam>();
    const float radius = params.WeaponDistanceDefault;
    EXPECT_TRUE(Approximately(SlotOf(sword), Vector3{0, 0, radius + 1}));

    Entity others[] = {Arm(), Arm(), Arm()};
    Frames(2);
    const Vector3 middle{0, 0, 1};
    for (Entity weapon : {sword, others[0], others[1], others[2]}) {
        EXPECT_NEAR(Distance(SlotOf(weapon), middle), radius, 1e-4f);
        EXPECT_EQ(World().Get<WeaponInfo>(weapon).WeaponLocalPosition, SlotOf(weapon));
    }
    EXPECT_NEAR(Distance(SlotOf(sword), SlotOf(others[1])), 2 * radius, 1e-4f);

    World().Destroy(others[0]);
    World().Destroy(others[1]);
    Frames(2);
    EXPECT_NEAR(Distance(SlotOf(sword), SlotOf(others[2])), 2 * radius, 1e-4f) << "the gap closes";
    World().Destroy(others[2]);
    World().Destroy(holder); // which takes the sword along
    Frames(2);
    EXPECT_FALSE((World().Any<Present<WeaponHolderOwner>>())) << "nothing of them stays behind";
}

TEST_F(WeaponsTest, InTownTheyAreAwayUnlessTheDummyIsNear) {
    auto size = [&] { return World().Get<LocalTransform>(holder).Scale; };
    World().Switch<PlayerInTownTag>(hero, true);
    Frames(10);
    EXPECT_EQ(size(), 1) << "they stay for a moment";
    EXPECT_TRUE(Comes([&] { return size() == 0; }, 4));
    Entity dummy = AddEnemy(Get<MiscParam>().DummyEnemyId, 1, {Get<MiscParam>().ShowWeaponRange - 1, 0, 0});
    Frames(30);
    EXPECT_NEAR(size(), 1, 1e-4f);
    World().Destroy(dummy);
    World().Switch<PlayerInTownTag>(hero, false);
    World().AddSwitched(hero, ManualControlMovementTag{}, true);
    Frames(30);
    EXPECT_EQ(size(), 0) << "a scene takes the hero over";
}

TEST_F(WeaponsTest, TheyPointAtTheirAimAndStrikeWhenAsked) {
    Entity weapon = Arm();
    World().Add(weapon, WeaponAimToTarget{}, AddressablePathComponent{"Weapon/W_Axe_axe"});
    Frames(2);
    auto* view = FindView<WeaponSlotView>(World(), weapon);
    ASSERT_TRUE(view);
    Entity target = World().Create(LocalTransform{{50, 0, SlotOf(weapon).z}}, WorldTransform{});
    World().Add(weapon, AimingComponent{target});
    Frames(2);
    auto points = [&] { return World().Get<LocalTransform>(weapon).Forward(); };
    EXPECT_NEAR(points().x, 1, 0.01f);

    Effect("TriggerWeaponSlotAnimation+_", weapon, target);
    Frames(1);
    EXPECT_TRUE(view->IsTriggeringAnimation("Attack"));
    World().SetEnabled(target, false);
    Frames(2);
    EXPECT_NEAR(points().x, 1, 0.01f) << "a blow is not disturbed";
    EXPECT_TRUE(Comes([&] { return points().z > 0.99f; }, 1)) << "there is nothing to aim at";
}

TEST_F(WeaponsTest, OneFliesOutAndComesHome) {
    Entity weapon = Arm({{"AttackRange", 1}, {"MovementSpeed", 10}});
    Entity target = World().Create(LocalTransform{{8, 0, 0}}, WorldTransform{});
    Frames(2);
    Entity trigger = World().Create(CasterComponent{weapon}, CompletedTriggerHashSet{},
                                    TriggerWhenCasterReachAttackRange{}, TriggerWhenWeaponCompleteReturn{});
    auto met = [&](ComponentId condition) {
        return World().Get<CompletedTriggerHashSet>(trigger).Value.Contains(condition);
    };
    const ComponentId reached = ComponentIdOf<TriggerWhenCasterReachAttackRange>(),
                      returned = ComponentIdOf<TriggerWhenWeaponCompleteReturn>();
    for (std::string_view word :
         {"MoveToAffectedTargetAttackableRange+_ ,\"WaitDuration\":0.1", "WeaponMoveToAffectedTargetInRange+_"}) {
        const Vector3 slot = SlotOf(weapon);
        World().Edit<CompletedTriggerHashSet>(trigger).Value.Clear();
        Entity effect = Effect(word, weapon, target);
        Frames(2);
        World().Destroy(effect);
        EXPECT_TRUE(Comes([&] { return met(reached); }, 2)) << word;
        EXPECT_NEAR(Distance(PlaceOf(weapon), {8, 0, 0}), 1, 0.2f) << "it strikes from its range";
        EXPECT_FALSE(met(returned));
        World().Edit<LocalTransform>(hero).Position += Vector3{0, 0, 2}; // who goes on meanwhile
        EXPECT_TRUE(Comes([&] { return met(returned); }, 2)) << word;
        Frames(1);
        EXPECT_EQ(SlotOf(weapon), slot);
        EXPECT_EQ(World().Get<Parent>(weapon).Value, holder);
    }
}

TEST_F(WeaponsTest, WhatTheyHurtHealsTheirOwner) {
    const float full = Stat(hero, "MaxHealth");
    struct {
        float Share, Damage, Heals;
    } cases[] = {{0.5f, 3, 2}, {0.5f, 5, 2}, {0.5f, 7, 4}, {0.25f, 2, 0}, {0.5f, -4, 0}};
    for (auto [share, damage, heals] : cases) {
        World().Edit<StatHashMap>(hero).SetStatValue("Health", full / 2);
        const float before = Stat(hero, "Health");
        Entity weapon = Arm({{"LifeSteal", share}});
        Entity blow = World().Create(CasterComponent{weapon}, AffectedTargetComponent{hero},
                                     DealDamageTag{.OutputDamage = damage});
        Frames(1);
        World().Destroy(blow);
        EXPECT_NEAR(Stat(hero, "Health") - before, heals, 1e-3f) << damage;
    }
}

} // namespace Game
