// Ability queue, weighted effects, granted abilities, and stacks of status effects.

#include "ActivationFixture.h"
#include "Engine/Scene/Object.h"
#include "Foundation/REDIzar/CasterSystems/Components.h"
#include "Foundation/REDIzar/LogicEffectSystems/Effects.h"
#include "Foundation/REDIzar/VisualEffectSystems/Bodies.h"
#include "Game/World/CombatSystem/Pets/Components.h"
#include "Game/World/CommonSystems/Hits.h"
#include "Game/World/View/MovementViews.h"

namespace Game {
namespace {

// Tests of how abilities and effects take their turn: which queued ability starts, which weighted
// effect is drawn, how granted abilities reach their target, and how equal status effects stack,
// renew and end. The helpers build abilities and buffs from text and read the outcome back from
// components after some frames. Most tests set their own frame length, because the expected counts
// follow from weights and durations. Where chance decides, many draws are compared with a wide
// tolerance. The last tests look at effects that change an enemy's state, a body's velocity, a
// range circle and the area of a hit.
struct TurnsTest : ActivationTest {
    // An ability in the queue of its caster.
    Entity Queued(Entity caster, Name id, std::string_view word, float range = 9) {
        Entity ability = World().Create(AbilityId{id}, CasterComponent{caster}, CastRangeComponent{0, range},
                                        CompletedTriggerHashSet{});
        // The request is added switched off, so the ability waits until the queue picks it.
        World().AddSwitched(ability, RequestActivate{}, false);
        Write(ability, "[" + Word(word) + "]");
        World().Ensure<AbilityContainerElement>(caster).push_back({id, {}, 1, ability});
        return ability;
    }
    // Asking uses up the answer: the completed triggers are cleared, so a second call gives false
    // until the ability is started again.
    bool Starts(Entity ability) {
        const bool starts = IsMet(ability);
        World().Edit<CompletedTriggerHashSet>(ability).Value.Clear();
        return starts;
    }
    Entity Buff(Entity target, bool isSingle, int maxStack) {
        Entity effect =
            Effect(target, target,
                   Format("StatusEffectComponentAuthoring \"StatusEffectName\":\"Burn\",\"IsSingleInstance\":{0},"
                          "\"MaxStack\":{1}",
                          isSingle ? "true" : "false", maxStack));
        World().Add(effect, Duration{1, 1});
        // One short frame lets the new buff be counted and takes only 0.01 s from its duration of
        // 1 s.
        Frames(1, 0.01f);
        return effect;
    }
    int Stacks(Entity target) {
        const auto* stacks = World().Find<StackCountComponent>(target);
        // Only the first entry is read, which is enough while a test uses a single status effect.
        return stacks && !stacks->empty() ? stacks->front().StackCount : 0;
    }
};

// The weights 1, 3 and 0 mean that B is drawn three times out of four and C not at all.
constexpr std::string_view Groups = "\"AbilityEffects\":[{\"AbilityEffectId\":[\"A\"],\"Weight\":1},"
                                    "{\"AbilityEffectId\":[\"B\"],\"Weight\":3},"
                                    "{\"AbilityEffectId\":[\"C\"],\"Weight\":0}]";

} // namespace

// The enemy stands at 5, within the default range of 9 but outside the 4 of the near ability. The
// ally at 2 is inside both, so the near ability, with its weight of 50, would win nearly every
// draw if allies counted. The asked one has no weight and has to wait for a request.
TEST_F(TurnsTest, AbilitiesTakeTurnsByWeight) {
    Entity caster = Unit({{"AttackSpeed", 2}}, {}, 1), enemy = Unit({}, {5, 0, 0});
    Unit({}, {2, 0, 0}, 1); // an ally is no target
    World().Add(caster, CasterStopActivateAbilityTag{});
    Entity light = Queued(caster, "Light", "AutoActiveQueuedAbilityTag \"Weight\":1"),
           heavy = Queued(caster, "Heavy", "AutoActiveQueuedAbilityTag \"Weight\":3"),
           asked = Queued(caster, "Asked", "AutoActiveQueuedAbilityTag \"CastingTime\":0.95"),
           near = Queued(caster, "Near", "AutoActiveQueuedAbilityTag \"Weight\":50", 4);
    Frames(1, 0.1f);
    auto count = [&](int frames) {
        std::array<int, 4> counts{};
        // Starts from before the count are thrown away.
        for (Entity ability : {light, heavy, asked, near}) Starts(ability);
        while (frames-- > 0) {
            Frames(1, 0.1f);
            counts[0] += Starts(light), counts[1] += Starts(heavy), counts[2] += Starts(asked);
            counts[3] += Starts(near);
        }
        return counts;
    };
    const auto often = count(400);
    EXPECT_EQ(often[0] + often[1], 400) << "one in each frame";
    // Weights 1 and 3 give the light one a quarter of 400, with a standard deviation of about 9,
    // so a miss by 40 is no bad luck.
    EXPECT_NEAR(often[0], 100, 40);
    EXPECT_EQ(often[2], 0);
    EXPECT_EQ(often[3], 0) << "no enemy is in its reach";

    Entity summon = World().Create(CasterComponent{caster});
    // The request comes from a summoned entity but goes to the queue of its caster, and its target
    // becomes the one the caster aims at.
    Entity request = Effect(summon, enemy, "RequestQueuedAbility+_ \"AbilityId\":\"Asked\"");
    Frames(1, 0.1f);
    World().Destroy(request);
    // If the ability starts in the first of the ten frames, the other nine last 0.9 s. That is
    // less than its CastingTime of 0.95 s, so neither the light nor the heavy one gets a turn.
    EXPECT_EQ(count(10), (std::array{0, 0, 1, 0})) << "and nothing else while it is being cast";
    EXPECT_EQ(World().Get<AimingComponent>(caster).Value, enemy);

    World().Add(caster, ForceCancelQueuedAbility{});
    EXPECT_EQ(count(10), (std::array{0, 0, 0, 0}));
    // Each hindrance is removed before the next is added, so that each has to stop the queue by
    // itself.
    World().Remove<ForceCancelQueuedAbility>(caster);
    World().Add(caster, SummonedEntityMovingToAffectedTargetSide{});
    EXPECT_EQ(count(10), (std::array{0, 0, 0, 0})) << "it was sent somewhere";
    World().Remove<SummonedEntityMovingToAffectedTargetSide>(caster);
    World().AddSwitched(enemy, UntargetableTag{}, true);
    EXPECT_EQ(count(10), (std::array{0, 0, 0, 0}));
}

// After a block the weapon must run exactly one ability again: 0 would mean that it stays idle, 2
// that it was started twice. The block lasts from 4 to 10 frames, so that it ends at different
// moments.
TEST_F(TurnsTest, AWeaponThatWasHeldUpGoesOnOnce) {
    AddHero();
    Frames(10);
    Entity sword = World().SingleOrNone<With<WeaponInfo>>();
    auto running = [&] {
        int count = 0;
        World().ForEach<With<AbilityOwner>>([&](const CasterComponent& caster) { count += caster.Value == sword; });
        return count;
    };
    ASSERT_EQ(running(), 1);
    for (int frames = 1; frames < 8; ++frames) {
        Entity root = World().Create(CasterComponent{sword}, AffectedTargetComponent{sword},
                                     CancelAndBlockAbilityComponent{}, Duration{1, 1});
        Frames(frames + 3);
        EXPECT_EQ(running(), 0);
        // The block ends by switching its Duration off, and the entity stays for one more frame so
        // that the end can be noticed before it is destroyed.
        World().Switch<Duration>(root, false);
        Frames(1);
        World().Destroy(root);
        Frames(10);
        EXPECT_EQ(running(), 1) << frames;
    }
}

TEST_F(TurnsTest, AnAbilityComesAsOftenAsItsCasterAttacks) {
    Entity caster = Unit({{"AttackSpeed", 2}}, {}, 1);
    Unit({}, {5, 0, 0});
    World().Add(caster, CasterStopActivateAbilityTag{});
    Entity ability = Queued(caster, "Bite", "AutoActiveQueuedAbilityBaseOnCasterCoolDownTag+_");
    int bites = 0;
    for (int i = 0; i < 600; ++i) {
        Frames(1, 0.01f);
        bites += Starts(ability);
    }
    // The 600 frames last 6 s. The cooldown of 0.5 s alone would allow 12 bites; with about 0.1 s
    // of casting there are 10.
    EXPECT_NEAR(bites, 10, 1) << "half a second and the casting time";
}

TEST_F(TurnsTest, EffectsAreDrawnByWeight) {
    Entity caster = Unit();
    int seconds = 0;
    for (int i = 0; i < 200; ++i) {
        Entity trigger = Trigger(caster, "CreateAbilityEffectElementByWeight+_ " + std::string(Groups));
        Frames(1);
        const auto& drawn = World().Get<CreateAbilityEffectElement>(trigger);
        ASSERT_EQ(drawn.size(), 1u);
        EXPECT_NE(drawn[0].EffectId, Name("C"));
        seconds += drawn[0].EffectId == Name("B");
        World().Destroy(trigger);
    }
    // B has three quarters of the weight, so 150 of 200 are expected, with a standard deviation of
    // about 6.
    EXPECT_NEAR(seconds, 150, 25);
}

// Five are asked for but only two have weight, so the sequence ends after A and B.
TEST_F(TurnsTest, GroupsOfEffectsFollowOneAnother) {
    Entity caster = Unit();
    auto pool = std::make_shared<AbilityEffectPool>();
    for (Name id : {"A", "B", "C"}) {
        Entity part = World().Create(TemplateTag{});
        pool->Effects[id] = World().Create(TemplateTag{}, Buffer<AffectedTargetTypeElement>{{TargetType::Opponent}},
                                           Buffer<Child>{{part}});
    }
    Entity found = Unit({}, {1, 0, 0}, 1);
    Entity state = World().Create(AbilityEffectPoolComponent{pool}, Buffer<LinkedEntity>());
    Entity trigger = Trigger(
        caster,
        "CreateAbilityEffectElementsByWeightSequence+_ \"SelectCount\":5,\"Interval\":0.25," + std::string(Groups), 0);
    World().Add(trigger, ActivatedStateEntityOwner{state}, Buffer<ExcludeAffectedTargetElement>(),
                Buffer<TargetableElement>{{found}});
    std::unordered_map<Name, int> came;
    for (int frame = 0; frame < 10; ++frame) {
        Frames(1, 0.1f);
        World().ForEach([&](const AbilityEffectId& effect, const AffectedTargetComponent& target) {
            // An effect may live for several frames; emplace keeps the frame in which it was first
            // seen.
            if (target.Value == found) came.emplace(effect.Value, frame);
        });
    }
    ASSERT_EQ(came.size(), 2u) << "each once, and none without weight";
    // An interval of 0.25 s is passed in the third frame of 0.1 s. Either of the two may come
    // first, hence the absolute value.
    EXPECT_EQ(std::abs(came["A"] - came["B"]), 3);
    EXPECT_FALSE(World().Exists(trigger)) << "it has nothing left to do";
}

TEST_F(TurnsTest, TheTargetIsGivenAnAbilityThatActsAtOnce) {
    Entity hero = AddHero();
    for (std::string_view word :
         {"AddAndActivateAbilities", "AddAndActivateRandomAbilities \"RandomAbilityCount\":1,"}) {
        World().Edit<StatHashMap>(hero).SetStatValue("Health", 0.5f * Stat(hero, "MaxHealth"));
        const float before = Stat(hero, "Health");
        // A space has to part the word from its values. The second word already has one and ends
        // with a comma, because the list follows another value.
        const std::string_view space = word.ends_with(',') ? "" : " ";
        Entity effect = Effect(hero, hero,
                               std::string(word) + std::string(space) +
                                   "\"AbilityInfos\":[{\"AbilityId\":\"PickupHeartAbility\",\"Level\":1}]");
        EXPECT_TRUE(Comes([&] { return Stat(hero, "Health") > before; }, 2)) << word;
        World().Destroy(effect);
        Frames(3);
    }
}

// The abilities are granted to the hero, but the stats are read from his sword. Gifts stay, and
// some share a stat, so the value before is read anew each time. The 25 s that follow would show a
// bonus that runs out or is applied again.
TEST_F(TurnsTest, GiftsOfTheHeroReachHisWeapons) {
    Entity hero = AddHero();
    Frames(10);
    Entity sword = World().SingleOrNone<With<WeaponInfo>>();
    const std::pair<std::string_view, Name> gifts[] = {{"Lookout", StatName::CriticalStrikeChance},
                                                       {"QuickHands", StatName::AttackSpeed},
                                                       {"Lamplit", StatName::Damage},
                                                       {"PowderTrail", StatName::CriticalStrikeDamage},
                                                       {"RavenEye", StatName::CriticalStrikeChance},
                                                       {"FestivalSpirit", StatName::AttackSpeed}};
    for (auto [ability, stat] : gifts) {
        const float before = Stat(sword, stat);
        World().Ensure<RequestAddOrUpgradeAbility>(hero).emplace_back(Name(ability), 1);
        Frames(20);
        const float gifted = Stat(sword, stat);
        EXPECT_GT(gifted, before) << ability;
        Frames(250, 0.1f);
        EXPECT_NEAR(Stat(sword, stat), gifted, 1e-4f) << ability << " neither ends nor adds up";
    }
}

TEST_F(TurnsTest, ACriticalBlowMayHurtTheNeighbours) {
    Entity hero = AddHero();
    Frames(10);
    World().Edit<StatHashMap>(World().SingleOrNone<With<WeaponInfo>>()).SetStatValue(StatName::CriticalStrikeChance, 1);
    Entity struck = AddEnemy("TrainingDummy", 1, {1.5f, 0, 0}), neighbour = AddEnemy("TrainingDummy", 1, {3, 0, 0});
    for (Entity dummy : {struck, neighbour}) World().Switch<UntargetableTag>(dummy, false);
    // Looks for the effect on the neighbour only; one on the struck dummy does not count.
    auto isSinged = [&] {
        bool found = false;
        World().ForEach<With<DealDamageTag>>([&](const AbilityEffectId& effect, const AffectedTargetComponent& target) {
            found = found || (effect.Value == Name("singe") && target.Value == neighbour);
        });
        return found;
    };
    // This has to come before the ability is granted, to show that critical blows alone do not
    // reach the neighbour.
    EXPECT_FALSE(Comes(isSinged, 3));
    World().Ensure<RequestAddOrUpgradeAbility>(hero).emplace_back("ShortFuse", 1);
    EXPECT_TRUE(Comes(isSinged, 5));
}

// Without a single instance each buff is a stack of its own, up to MaxStack, and the third is
// removed. With one, a new buff raises the count, renews the first and disappears.
TEST_F(TurnsTest, TheSameBuffAgain) {
    Entity unit = Unit();
    std::vector<Entity> burns;
    for (int i = 0; i < 3; ++i) burns.push_back(Buff(unit, false, 2));
    EXPECT_EQ(Stacks(unit), 2);
    Frames(2, 0.01f);
    EXPECT_FALSE(World().Exists(burns[2])) << "there were enough";
    World().Destroy(burns[0]);
    Frames(1, 0.01f);
    EXPECT_EQ(Stacks(unit), 1) << "however it ended";
    Frames(12, 0.1f);
    EXPECT_EQ(Stacks(unit), 0);

    Entity first = Buff(unit, true, 2);
    Frames(6, 0.1f);
    Entity second = Buff(unit, true, 2);
    EXPECT_EQ(Stacks(unit), 2);
    // The first buff is now about 1.3 s old with a duration of 1 s, so it can only be on because
    // the second renewed it.
    Frames(7, 0.1f);
    EXPECT_FALSE(World().Exists(second));
    EXPECT_TRUE(World().IsOn<Duration>(first)) << "it began anew";
    // The count is already 2, so nothing is renewed. About 0.3 s are left, which the next 0.5 s
    // use up; a renewal would have lasted.
    Buff(unit, true, 2);
    Frames(5, 0.1f);
    EXPECT_EQ(Stacks(unit), 0) << "one too many does not prolong it";
}

TEST_F(TurnsTest, EffectsSwitchAMindAndAFigure) {
    Entity enemy = AddEnemy("Slime", 1, {50, 0, 0});
    Entity effect = Effect(enemy, enemy, "TemporaryDisableAggro+_");
    World().Add(effect, Duration{0.5f, 0.5f});
    // After 0.2 s the effect of 0.5 s still holds; after 0.6 s more it has run out.
    Frames(2, 0.1f);
    EXPECT_FALSE(World().IsOn<EnemyAggroComponent>(enemy));
    Frames(6, 0.1f);
    EXPECT_TRUE(World().IsOn<EnemyAggroComponent>(enemy));
    World().Destroy(effect);
    effect = Effect(enemy, enemy, "TemporaryDisableAggro+_");
    World().Add(effect, Duration{60, 60});
    Frames(2);
    World().Destroy(effect); // as when its caster was stunned or killed
    Frames(2);
    EXPECT_TRUE(World().IsOn<EnemyAggroComponent>(enemy));

    // An effect destroyed before any frame has passed must not get in the way of the next one.
    World().Destroy(Effect(enemy, enemy, "AddInActiveTag"));
    Entity still = Effect(enemy, enemy, "AddInActiveTag");
    Frames(1);
    World().Destroy(still);
    Frames(1);
    EXPECT_TRUE(World().Has<InActiveAgent>(enemy)) << "until another effect ends it";
    Effect(enemy, enemy, "RemoveInActiveTag");
    Frames(1);
    EXPECT_FALSE(World().Has<InActiveAgent>(enemy));

    Entity watcher = Unit(), seen = Unit({}, {3, 0, 4});
    Entity look = Effect(watcher, seen, "CasterLookUpAffectedTarget+_");
    World().Add(look, Duration{1, 1});
    Frames(1);
    // The velocity is the whole way to the target, not a direction of length 1, which would be
    // (0.6, 0, 0.8).
    EXPECT_EQ(World().Get<AgentBody>(watcher).Velocity, (Vector3{3, 0, 4}));
}

TEST_F(TurnsTest, ACircleShowsHowFarAnAbilityReaches) {
    Entity unit = Unit();
    Object& circle = Object::Create("Range");
    circle.Add(*ComponentClass::Find("CastRangeListener"));
    circle.Get<IViewMonoListener>()->RegisterEvent(EventViewExtension::TryGetListenerCollector(World(), unit));
    Entity show = Effect(unit, unit, "SetGeneratorRangeByAbilityCastRange+_");
    World().Add(show, Duration{1, 1}, ActivatedStateEntityOwner{World().Create(CastRangeComponent{0, 6})});
    Frames(1);
    // The scale is the diameter, twice the cast range of 6, which is found through the state
    // entity.
    EXPECT_EQ(circle.LocalScale(), (Vector3{12, 12, 12}));
    Effect(unit, unit, "DisableGeneratorRange");
    Frames(1);
    EXPECT_EQ(circle.LocalScale(), Vector3());
}

// A sector of 90 degrees reaches 45 to each side of the z axis, so 44 is in and 46 is out. At a
// distance of 3, a radius of 0.1 covers almost 2 degrees each way, so the body at 46 overlaps the
// edge: its centre decides.
TEST_F(TurnsTest, ASectorHitsOnlyWhatLiesInIt) {
    auto body = [&](float degrees) {
        const float angle = degrees * DegToRad;
        return World().Create(LocalTransform{{3 * std::sin(angle), 0, 3 * std::cos(angle)}}, WorldTransform{},
                              PhysicsBody{}, PhysicsCollider::Sphere({}, 0.1f).With(CollisionResponse::Collide, 4, 64));
    };
    Entity inside = body(44), outside = body(46), behind = body(180);
    auto hits = [&](float degrees) {
        Entity effect = World().Create(
            LocalTransform{}, WorldTransform{}, PhysicsBody{}, OnStatefulTriggerTag{}, Buffer<StatefulTriggerEvent>{},
            EntityColliderData{.ShapeType = PhysicsCollider::Shape::Sphere, .XZAngle = degrees * DegToRad},
            PhysicsCollider::Sphere({}, 5).With(CollisionResponse::RaiseTriggerEvents, 64, 4));
        Frames(2);
        std::vector<Entity> hit;
        for (auto& event : World().Get<StatefulTriggerEvent>(effect)) hit.push_back(event.GetOtherEntity(effect));
        World().Destroy(effect);
        // The order of the events is not what is tested. The expected lists name the bodies in the
        // order of their creation, and sorting is to give the same.
        std::ranges::sort(hit);
        return hit;
    };
    EXPECT_EQ(hits(90), std::vector<Entity>{inside});
    EXPECT_EQ(hits(360), (std::vector<Entity>{inside, outside, behind}));
}

} // namespace Game
