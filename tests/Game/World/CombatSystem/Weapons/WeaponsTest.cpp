// Weapons of the hero: ring, aim, flights, special weapons.

#include "Foundation/EntityCore/EntityFactory.h"
#include "Foundation/EntityCore/ViewAssets.h"
#include "Foundation/EntityCore/ViewLink.h"
#include "Foundation/REDIzar/StatSystems/Modifiers.h"
#include "Foundation/REDIzar/TargetDetectionSystems/Targets.h"
#include "Game/Data/Blueprints/MiscParam.h"
#include "Game/Rules/UserData/InventoryManager.h"
#include "Game/Rules/UserData/UserDataManager.h"
#include "Game/World/CommonSystems/Combat.h"
#include "Game/World/CommonSystems/Components.h"
#include "Game/World/View/VisualController.h"
#include "Game/World/View/WeaponSlotView.h"
#include "Support/Worlds.h"

namespace Game {
namespace {

// Fixture with a hero who is already armed. Tests use his own sword or add bare weapons with Arm,
// and drive them by effects made from JSON.
struct WeaponsTest : WorldsTest {
    WeaponsTest() : hero(AddHero()) {
        // The holder and the sword are made by systems, so they can be looked up only after some
        // frames. The sword is fetched while it is the single weapon, before a test arms the hero
        // with more.
        Frames(6);
        holder = World().Get<WeaponHolderComponent>(hero).Value;
        sword = World().SingleOrNone<With<WeaponInfo>>();
    }
    // The place in the world, through the parents. SlotOf gives the local position, which is
    // relative to the holder as long as the weapon hangs on it. Tests need both, as a weapon in
    // flight has no parent.
    Vector3 PlaceOf(Entity who) { return ComputeWorldPosition(World(), who); }
    Vector3 SlotOf(Entity weapon) { return World().Get<LocalTransform>(weapon).Position; }
    // A weapon without abilities.
    Entity Arm(StatHashMap stats = {}) {
        // The weapon has no place on the ring yet when this returns. Tests run two frames before
        // they read its slot.
        Entity weapon = CreatePlaced(World());
        World().Add(weapon, WeaponInfo{}, std::move(stats), WeaponOwner{hero}, WeaponHolderOwner{holder}, WeaponInit{},
                    Parent{holder});
        return weapon;
    }
    // An effect of a weapon on a target, with one converter.
    Entity Effect(std::string_view word, Entity weapon, Entity target) {
        // The word is split at its first space: before it stands the type name, after it further
        // JSON members with their leading comma. "ScaleWeaponBaseOnStat+_ ,\"StatName\":\"Area\""
        // gives that type and the member StatName. Without a space the whole word is the name.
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
    // Makes the new enemy a target at once.
    World().Switch<UntargetableTag>(enemy, false);
    EXPECT_TRUE(Comes([&] { return Stat(enemy, "Health") < Stat(enemy, "MaxHealth"); }));
    EXPECT_EQ(World().Get<AimingComponent>(sword).Value, enemy);
}

TEST_F(WeaponsTest, ItRestsBehindHimAndWhoeverItAimsAtHasARim) {
    // The place of the picture, which may differ from that of the entity. The picture rests
    // further back in z, while the entity stays in its slot, from where the blows start.
    auto picture = [&] { return FindView<WeaponSlotView>(World(), sword)->weapon->Position(); };
    ASSERT_TRUE(Comes([&] { return FindView<WeaponSlotView>(World(), sword); }, 1));
    Frames(20);
    EXPECT_GT(picture().z, PlaceOf(sword).z + 0.1f);
    EXPECT_TRUE(Approximately(SlotOf(sword), World().Get<WeaponInfo>(sword).WeaponLocalPosition))
        << "it strikes from there";

    Entity enemy = AddEnemy("ShyCap", 1, {2, 0, 1});
    auto rim = [&] { return FindView<VisualController>(World(), enemy)->skeletonAnimation->OutlineWidth; };
    ASSERT_TRUE(Comes([&] { return World().Get<AimingComponent>(sword).Value == enemy; }));
    // The aim is known before the view has drawn it, so the rim gets a few frames.
    Frames(6);
    EXPECT_GT(rim(), 0);
    // Far out of reach, so the aim is lost and the rim must go out though the enemy still lives.
    World().Edit<LocalTransform>(enemy).Position = {40, 0, 0};
    EXPECT_TRUE(Comes([&] { return rim() == 0; }, 3));
}

// The flail strikes all around: its ability has no aim.
TEST_F(WeaponsTest, WhatNeverAimsRestsBehindHimToo) {
    Get<InventoryManager>().AddItemToStorage("flail", "W_Flail", 1, 1, Rarity::Common, "dungeon", false, true);
    // The id "flail" has to be the one given to the storage just before, as it tells which stored
    // item is put into the backpack.
    Get<UserDataManager>().AddItemToBackpack("flail", ItemRotation::Up, 31, "W_Flail");
    Entity flail;
    ASSERT_TRUE(Comes([&] {
        // The hero has two weapons by then, and the flail is the one that is not the sword. Its
        // view comes later than the entity, so both are waited for.
        World().ForEach<With<WeaponInfo, WeaponOwner>>([&](Entity weapon) {
            if (weapon != sword) flail = weapon;
        });
        return flail && FindView<WeaponSlotView>(World(), flail);
    }));
    auto& view = *FindView<WeaponSlotView>(World(), flail);
    auto rests = [&] { return view.weapon->Position().z > PlaceOf(flail).z + 0.5f; };
    EXPECT_TRUE(Comes(rests, 2));
}

TEST_F(WeaponsTest, TheFlamesOfWhoeverFallsGoWithHim) {
    Entity enemy = AddEnemy("ShyCap", 1, {3, 0, 1});
    // Raised a lot so that the enemy outlives the blows until its flames have been seen.
    World().Edit<StatHashMap>(enemy).Find(StatName::MaxHealth)->SetBaseValue(5000);
    World().Edit<StatHashMap>(enemy).SetStatValue(StatName::Health, 5000);
    Get<InventoryManager>().AddItemToStorage("staff", "W_Staff", 1, 1, Rarity::Common, "dungeon", false, true);
    Get<UserDataManager>().AddItemToBackpack("staff", ItemRotation::Up, 31, "W_Staff");
    // False as long as there is no figure, no flames below it, or they are switched off, so it may
    // be asked about a unit that has already gone.
    auto burns = [&](Entity who) {
        auto* figure = FindView<VisualController>(World(), who);
        const Object* flames = figure ? figure->Owner().FindBelow("State_Burn") : nullptr;
        return flames && flames->IsActive();
    };
    ASSERT_TRUE(Comes([&] { return burns(enemy); }, 8));
    EXPECT_FALSE(burns(hero));
    World().Edit<StatHashMap>(enemy).SetStatValue(StatName::Health, 0);
    // Watches the hero for the whole five seconds. Flames that were left over from the fallen
    // enemy and turned up on him even for one frame would make this fail.
    EXPECT_FALSE(Comes([&] { return burns(hero); }, 5));
    EXPECT_FALSE(World().Exists(enemy));
}

// Slots lie on a circle around (0, 0, 1) in the holder's space, and a single weapon hangs at +x.
// With four of them the first and the third are opposite each other, two radii apart.
TEST_F(WeaponsTest, TheyShareARing) {
    const MiscParam& params = Get<MiscParam>();
    const float radius = params.WeaponDistanceDefault;
    EXPECT_TRUE(Approximately(SlotOf(sword), Vector3{radius, 0, 1}));

    Entity others[] = {Arm(), Arm(), Arm()};
    Frames(2);
    const Vector3 middle{0, 0, 1};
    for (Entity weapon : {sword, others[0], others[1], others[2]}) {
        EXPECT_NEAR(Distance(SlotOf(weapon), middle), radius, 1e-4f);
        // The remembered place must follow the slot whenever the ring is divided anew, since
        // returning weapons are measured against it.
        EXPECT_EQ(World().Get<WeaponInfo>(weapon).WeaponLocalPosition, SlotOf(weapon));
    }
    EXPECT_NEAR(Distance(SlotOf(sword), SlotOf(others[1])), 2 * radius, 1e-4f);

    World().Destroy(others[0]);
    World().Destroy(others[1]);
    Frames(2);
    // Two are left, so they must be opposite again. Without a new division they would still be a
    // quarter apart.
    EXPECT_NEAR(Distance(SlotOf(sword), SlotOf(others[2])), 2 * radius, 1e-4f) << "the gap closes";
    World().Destroy(others[2]);
    World().Destroy(holder); // also destroys the sword
    Frames(2);
    EXPECT_FALSE((World().Any<Present<WeaponHolderOwner>>())) << "nothing of them stays behind";
}

TEST_F(WeaponsTest, InTownTheyAreAwayUnlessTheDummyIsNear) {
    // The weapons are hidden by scaling their holder: 1 is there, 0 is away.
    auto size = [&] { return World().Get<LocalTransform>(holder).Scale; };
    World().Switch<PlayerInTownTag>(hero, true);
    Frames(10);
    EXPECT_EQ(size(), 1) << "they stay for a moment";
    EXPECT_TRUE(Comes([&] { return size() == 0; }, 4));
    // One unit inside the range in which the dummy brings them out again.
    Entity dummy = AddEnemy(Get<MiscParam>().DummyEnemyId, 1, {Get<MiscParam>().ShowWeaponRange - 1, 0, 0});
    Frames(30);
    EXPECT_NEAR(size(), 1, 1e-4f);
    World().Destroy(dummy);
    // The hero leaves town first, so that only the manual control can be the reason why they go.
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
    // Fifty units away and level with the slot in z, so the direction to it is +x almost exactly,
    // whatever the small offset of the slot in x.
    Entity target = World().Create(LocalTransform{{50, 0, SlotOf(weapon).z}}, WorldTransform{});
    World().Add(weapon, AimingComponent{target});
    Frames(2);
    auto points = [&] { return World().Get<LocalTransform>(weapon).Forward(); };
    EXPECT_NEAR(points().x, 1, 0.01f);

    Effect("TriggerWeaponSlotAnimation+_", weapon, target);
    Frames(1);
    EXPECT_TRUE(view->IsTriggeringAnimation("Attack"));
    // The target disappears while the blow is being shown. The weapon keeps its direction until
    // the blow is over and only then turns back to +z.
    World().SetEnabled(target, false);
    Frames(2);
    EXPECT_NEAR(points().x, 1, 0.01f) << "a blow is not disturbed";
    EXPECT_TRUE(Comes([&] { return points().z > 0.99f; }, 1)) << "there is nothing to aim at";
}

TEST_F(WeaponsTest, OneFliesOutAndComesHome) {
    Entity weapon = Arm({{"AttackRange", 1}, {"MovementSpeed", 10}});
    Entity target = World().Create(LocalTransform{{8, 0, 0}}, WorldTransform{});
    Frames(2);
    // One trigger with two conditions. Both are written into the same set, so the test asks for
    // each by its id and does not merely look whether the set is empty.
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
        // What the first word reached must not count for the second.
        World().Edit<CompletedTriggerHashSet>(trigger).Value.Clear();
        Entity effect = Effect(word, weapon, target);
        Frames(2);
        // The effect is gone after two frames, and the weapon must finish its flight and its
        // return without it.
        World().Destroy(effect);
        EXPECT_TRUE(Comes([&] { return met(reached); }, 2)) << word;
        // With a range of 1 it stops one unit before the target at 8, not on it.
        EXPECT_NEAR(Distance(PlaceOf(weapon), {8, 0, 0}), 1, 0.2f) << "it strikes from its range";
        EXPECT_FALSE(met(returned));
        // The way home leads to where the slot is now. A return to the place it left from would
        // miss by 2, and the slot compared below is local, so it must be the same as before.
        World().Edit<LocalTransform>(hero).Position += Vector3{0, 0, 2}; // the hero moves meanwhile
        EXPECT_TRUE(Comes([&] { return met(returned); }, 2)) << word;
        Frames(1);
        EXPECT_EQ(SlotOf(weapon), slot);
        EXPECT_EQ(World().Get<Parent>(weapon).Value, holder);
    }
}

TEST_F(WeaponsTest, OneThatIsSentOutAsItComesHomeGoesAgain) {
    Entity weapon = Arm({{"AttackRange", 1}, {"MovementSpeed", 10}});
    Entity target = World().Create(LocalTransform{{8, 0, 0}}, WorldTransform{});
    Frames(2);
    const Vector3 home = PlaceOf(weapon);
    // The effect lives for exactly one frame, which allows the test to place the order in a chosen
    // frame.
    auto send = [&] {
        Entity effect = Effect("MoveToAffectedTargetAttackableRange+_ ,\"WaitDuration\":0.1", weapon, target);
        Frames(1);
        World().Destroy(effect);
    };
    Entity trigger =
        World().Create(CasterComponent{weapon}, CompletedTriggerHashSet{}, TriggerWhenWeaponCompleteReturn{});
    send();
    // The weapon must first be further away than the bound of the next wait. That one is a squared
    // distance: 0.1 means about 0.32 units, so with more than 0.4 behind it the wait can only end
    // on the way back.
    ASSERT_TRUE(Comes([&] { return Distance(PlaceOf(weapon), home) > 0.4f; }, 1));
    ASSERT_TRUE(Comes([&] { return DistanceSquared(PlaceOf(weapon), home) < 0.1f; }, 2));
    send();
    // Makes sure that the second order really fell into the frame of the homecoming. If it did
    // not, the last check would prove nothing.
    ASSERT_FALSE(World().Get<CompletedTriggerHashSet>(trigger).Value.IsEmpty()) << "in this very frame it came home";
    EXPECT_TRUE(Comes([&] { return Distance(PlaceOf(weapon), home) > 0.1f; }, 0.2f));
}

// The heal is the damage times the share, rounded with halves going to the even number: 1.5 and
// 2.5 both give 2, 3.5 gives 4 and 0.5 gives 0. Negative damage heals nothing and takes nothing
// away.
TEST_F(WeaponsTest, WhatTheyHurtHealsTheirOwner) {
    const float full = Stat(hero, "MaxHealth");
    struct {
        float Share, Damage, Heals;
    } cases[] = {{0.5f, 3, 2}, {0.5f, 5, 2}, {0.5f, 7, 4}, {0.25f, 2, 0}, {0.5f, -4, 0}};
    for (auto [share, damage, heals] : cases) {
        // Half of the health leaves room to heal; at full health the gain would not show.
        World().Edit<StatHashMap>(hero).SetStatValue("Health", full / 2);
        const float before = Stat(hero, "Health");
        Entity weapon = Arm({{"LifeSteal", share}});
        Entity blow = World().Create(CasterComponent{weapon}, AffectedTargetComponent{hero},
                                     DealDamageTag{.OutputDamage = damage});
        Frames(1);
        // Taken away after a single frame, so that the blow is counted once.
        World().Destroy(blow);
        EXPECT_NEAR(Stat(hero, "Health") - before, heals, 1e-3f) << damage;
    }
}

// The target is at (10, 0, 10). The weapon first goes to (8, 0, 12) beside it and then crosses ten
// units along x to (18, 0, 12) in the 0.5 seconds of PassDuration. On the way it has no parent and
// does not aim; both are restored at home.
TEST_F(WeaponsTest, ASweepCrossesTheTargetAndEndsAtHome) {
    Entity weapon = Arm();
    Entity target = World().Create(LocalTransform{{10, 0, 10}}, WorldTransform{});
    Frames(2);
    const Vector3 slot = SlotOf(weapon);
    Entity effect = Effect("MoveWeaponOverAffectedTargetStraightForward+_ ,\"PassDuration\":0.5", weapon, target);
    // Effect gives no transform, so this one gets its own.
    World().Add(effect, LocalTransform{});
    EXPECT_TRUE(Comes([&] { return Distance(PlaceOf(weapon), {8, 0, 12}) < 0.01f; }, 3)) << "to its left";
    EXPECT_TRUE(World().Has<StopAimComponentTag>(weapon));
    EXPECT_TRUE(Comes([&] { return Distance(PlaceOf(weapon), {18, 0, 12}) < 0.01f; }, 0.6f)) << "and across it";
    EXPECT_TRUE(Comes([&] { return World().Has<Parent>(weapon); }, 4));
    EXPECT_EQ(SlotOf(weapon), slot);
    EXPECT_FALSE(World().Has<StopAimComponentTag>(weapon));
}

TEST_F(WeaponsTest, WhileTheyAreAwayNobodyIsThrown) {
    Entity weapon = Arm({{"AttackRange", 1}, {"MovementSpeed", 20}});
    Entity target = World().Create(LocalTransform{{5, 0, 0}}, WorldTransform{});
    Frames(2);
    // Scale 0 means that the weapons are away. The order stays alive through the 30 frames and
    // must neither start nor be lost.
    World().Edit<LocalTransform>(holder).Scale = 0;
    Entity effect = Effect("WeaponMoveToAffectedTargetInRange+_", weapon, target);
    Frames(30);
    EXPECT_TRUE(World().Has<Parent>(weapon));
    World().Edit<LocalTransform>(holder).Scale = 1;
    EXPECT_TRUE(Comes([&] { return !World().Has<Parent>(weapon); }, 0.1f)) << "the throw has waited";
    // Put away in the middle of the flight: the weapon has to be back on its parent within a
    // second, and in its slot, not where it happened to be.
    World().Edit<LocalTransform>(holder).Scale = 0;
    EXPECT_TRUE(Comes([&] { return World().Has<Parent>(weapon); }, 1));
    EXPECT_LT(Distance(SlotOf(weapon), World().Get<WeaponInfo>(weapon).WeaponLocalPosition), 1e-3f);
    World().Destroy(effect);
}

// The modifier lies on an effect of the hero but changes his weapons: 10 + 5 = 15. One that is
// armed later gets it too, 20 + 5 = 25, and the first must not get it a second time.
TEST_F(WeaponsTest, GiftsReachThemAndGoAgain) {
    Entity weapon = Arm({{"Damage", 10}});
    Entity gift = Effect("StatModifierDataAndPropagateToWeapon+_", hero, hero);
    // An empty buffer is no gift yet, so the damage stays at 10.
    World().Add(gift, Buffer<ModifierAggregatorData>());
    Frames(2);
    EXPECT_EQ(Stat(weapon, "Damage"), 10);
    World().Edit<ModifierAggregatorData>(gift).push_back({.TargetStat = "Damage", .Add = 5});
    Frames(4);
    EXPECT_EQ(Stat(weapon, "Damage"), 15);
    Entity later = Arm({{"Damage", 20}});
    Frames(4);
    EXPECT_EQ(Stat(later, "Damage"), 25);
    EXPECT_EQ(Stat(weapon, "Damage"), 15) << "once";
    // The modifiers go with the effect, and both weapons return to the damage they were made with.
    World().Destroy(gift);
    Frames(4);
    EXPECT_EQ(Stat(weapon, "Damage"), 10);
    EXPECT_EQ(Stat(later, "Damage"), 20);
}

TEST_F(WeaponsTest, TheHeroIsDisarmedAndArmedAgain) {
    auto count = [&] { return World().CountOf<With<WeaponInfo>>(); };
    const size_t own = count();
    Entity disarm = Effect("DisarmPlayer+_", hero, hero);
    Frames(3);
    EXPECT_EQ(count(), 0u);
    World().Destroy(disarm);
    Entity restore = Effect("RestorePlayerWeapon+_", hero, hero);
    // The request is still there in each of the five frames, yet the weapons must be made once.
    Frames(5);
    EXPECT_EQ(count(), own) << "one set, however long the request is there";
    World().Destroy(restore);

    // An entity of an ability becomes a weapon as soon as its target has a holder.
    Entity unit = World().Create(LocalTransform{}, WorldTransform{}, TeamOwnerId{2}, Buffer<LinkedEntity>());
    // The unit has no holder yet, so the thing has to wait without an owner. It is taken up once
    // the holder has been asked for.
    Entity thing = Effect("AttachWeaponToAffectedTarget+_", hero, unit);
    Frames(2);
    EXPECT_FALSE(World().Has<WeaponOwner>(thing));
    World().Add(unit, AttachWeaponHolder{});
    Frames(4);
    EXPECT_EQ(World().Get<WeaponOwner>(thing).Value, unit);
    // The team comes from the unit that bears it, 2, and not from the hero who cast the effect.
    EXPECT_EQ(World().Get<TeamOwnerId>(thing).Value, 2);
    EXPECT_NE(SlotOf(thing), Vector3()) << "it hangs on the ring";
}

// The factor is the sword's Area of 2, and it shows in the picture. There are three ways back to
// 1: the time runs out, the effect is destroyed, or a manual scale is reverted by a word of its
// own.
TEST_F(WeaponsTest, OneLooksLargerForAWhile) {
    World().Edit<StatHashMap>(sword).Add("Area", 2);
    const Object& seen = *FindView<WeaponSlotView>(World(), sword)->weapon;
    Entity effect = Effect("ScaleWeaponBaseOnStat+_ ,\"StatName\":\"Area\"", hero, sword);
    // Half a second is 30 frames: still large after 10, back to normal after 40.
    World().AddSwitched(effect, EndTimeComponent{.AmountTime = 0.5f}, true);
    Frames(10);
    EXPECT_EQ(seen.LocalScale().y, 2);
    Frames(30);
    EXPECT_EQ(seen.LocalScale().y, 1);
    World().Destroy(effect);
    effect = Effect("ScaleWeaponBaseOnStat+_ ,\"StatName\":\"Area\"", hero, sword);
    World().AddSwitched(effect, EndTimeComponent{.AmountTime = 5}, true);
    Frames(2);
    EXPECT_EQ(seen.LocalScale().y, 2);
    World().Destroy(effect);
    Frames(1);
    EXPECT_EQ(seen.LocalScale().y, 1) << "the ability was broken off";
    // No end time is given, so this one stays large until the manual revert below.
    Effect("ScaleWeaponBaseOnStat+_ ,\"StatName\":\"Area\",\"IsManualScale\":true", hero, sword);
    Frames(10);
    EXPECT_EQ(seen.LocalScale().y, 2);
    Effect("ManualRevertScaleWeaponBaseOnStat", hero, sword);
    Frames(2);
    EXPECT_EQ(seen.LocalScale().y, 1);
}

TEST_F(WeaponsTest, TablesKnowAllTheirWords) {
    for (std::string_view word :
         {"AttachWeaponToAffectedTarget+_", "BlockWeaponAbilityComponent+_", "ForceMoveToAttackableRangePoint+_",
          "ManualRevertScaleWeaponBaseOnStat", "SpecialWeaponAutoAttackAbilityTag", "SpecialWeaponTimedSkillAbilityTag",
          "StatModifierDataAndPropagateToWeapon+_", "TriggerOnCounterWeaponAttacked+_", "TriggerOnWeaponCritAttack+_",
          "TriggerWeaponSlotAnimation+_", "TriggerWeaponSlotAnimationOnCasterCooldown+_",
          "TriggerWhenCasterReachAttackRange+_", "TriggerWhenWeaponCompleteReturn+_", "TriggerWhenWeaponIdle+_",
          "WeaponAimToTarget+_"}) {
        // The words come without members, so each must be known and get by with its defaults. No
        // frame is run between them.
        EXPECT_NO_THROW(Effect(word, hero, hero)) << word;
    }
}

// Special weapon: its attack has a fixed interval; the skill waits for an attack to end, and blocks the next one.
TEST_F(WeaponsTest, BlowsAndSkillsTakeTurns) {
    Entity enemy = AddEnemy("ShyCap", 1, {20, 0, 0});
    World().Switch<EnemyAggroComponent>(enemy, false);
    World().Switch<UntargetableTag>(enemy, false);
    Frames(1);
    Entity caster = World().Create(LocalTransform{}, WorldTransform{}, TeamOwnerId{1}, StatHashMap{{"AttackSpeed", 2}});
    auto ability = [&](std::string_view word) {
        Entity made = Effect(word, caster, caster);
        // What the two tags need to work as abilities. The range reaches from 0 to 5, and the
        // enemy starts outside it at 20.
        World().Add(made, AbilityId{"Test"}, Parent{caster}, CastRangeComponent{0, 5});
        World().AddSwitched(made, RequestActivate{}, false);
        return made;
    };
    Entity blow = ability("SpecialWeaponAutoAttackAbilityTag ,\"CommitTime\":0.1"),
           skill = ability("SpecialWeaponTimedSkillAbilityTag ,\"Cooldown\":2,\"CastingTime\":1");
    // Reads the request and takes it back, in place of the ability that would use it. Each request
    // is thus counted once, and the next one can be seen.
    auto asked = [&](Entity made) {
        const bool isAsked = World().IsOn<RequestActivate>(made);
        World().Switch<RequestActivate>(made, false);
        return isAsked;
    };
    auto countFor = [&](float seconds) {
        std::pair<int, int> counts;
        // Steps of 0.05 seconds, each passed to Frames as the length of the frame. Both abilities
        // are asked after every step, so no request is left lying in the counted time.
        for (; seconds > 0; seconds -= 0.05f) {
            Frames(1, 0.05f);
            counts.first += asked(blow);
            counts.second += asked(skill);
        }
        return counts;
    };
    EXPECT_EQ(countFor(1), std::pair(0, 0)) << "nobody is in range";
    World().Edit<LocalTransform>(enemy).Position = {5, 0, 0};
    // One second has gone by before and 0.9 are added, which is short of the cooldown of 2, so the
    // skill must not come yet.
    auto [blows, skills] = countFor(0.9f);
    EXPECT_EQ(blows, 2);
    EXPECT_EQ(skills, 0);
    EXPECT_TRUE(Comes([&] { return asked(skill); }, 1.5f));
    // Drops a blow that may have been asked for just before the cast, as it would otherwise be
    // counted as one during it.
    asked(blow);
    // The cast takes one second, so within 0.9 neither may ask. In the second after that the blows
    // must begin again.
    EXPECT_EQ(countFor(0.9f), std::pair(0, 0)) << "the cast holds the turn";
    EXPECT_GT(countFor(1).first, 0);
}

} // namespace Game
