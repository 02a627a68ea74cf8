// Target finders, target filters, and aiming.

#include "ActivationFixture.h"
#include "Foundation/REDIzar/StatSystems/Modifiers.h"
#include "Game/World/POIModule/Components.h"

namespace Game {
namespace {

struct TargetsTest : ActivationTest {
    std::vector<Entity> Found(Entity step) {
        std::vector<Entity> found;
        for (TargetableElement target : World().Get<TargetableElement>(step)) found.push_back(target.Value);
        std::ranges::sort(found);
        return found;
    }
    std::vector<Entity> Found(Entity caster, std::string_view word) {
        Entity step = Trigger(caster, word);
        Frames(1);
        std::vector<Entity> found = Found(step);
        EXPECT_EQ(IsMet(step), !found.empty()) << word;
        World().Destroy(step);
        return found;
    }
    static std::string With(std::string_view option) { return ",\"Options\":[" + Word(option) + "]"; }
};
using Entities = std::vector<Entity>;

} // namespace

TEST_F(TargetsTest, ThoseInRange) {
    Entity caster = Unit({{"AttackRange", 5}, {"Range", 4.9f}});
    Entity above = Unit({}, {4, 3, 0}), far = Unit({}, {30, 0, 0}), hidden = Unit({}, {1, 0, 0});
    World().AddSwitched(hidden, UntargetableTag{}, true);
    EXPECT_EQ(Found(caster, "FindAllAgentInsideCasterAttackRange+_"), (Entities{caster, above}));
    EXPECT_EQ(Found(caster, "FindAllAgentInsideCasterRange+_"), Entities{caster});
    EXPECT_EQ(Found(caster, "FindAllAgentInsideFixedRange+_ \"Range\":30"), (Entities{caster, above, far}));
    EXPECT_EQ(Found(caster, "FindAllAgentInsideFixedRange+_ \"Range\":4"), Entities{caster});
    World().Switch<UntargetableTag>(hidden, false);
    EXPECT_EQ(Found(caster, "FindAllAgentInsideCasterRange+_"), (Entities{caster, hidden}));
    EXPECT_EQ(Found(far, "FindAllAgentInsideCasterRange+_"), Entities{}) << "it has no such stat";

    Entity step = Trigger(caster, "FindAllAgentInsideCastRange+_");
    World().Add(step, ActivatedStateEntityOwner{World().Create(CastRangeComponent{2, 5})});
    Frames(1);
    EXPECT_EQ(Found(step), (Entities{caster, above, hidden})) << "nobody is too near";
}

TEST_F(TargetsTest, TheHeroWhereverHeIs) {
    Entity hero = AddHero({200, 0, 0}), caster = Unit({{"Range", 5}});
    EXPECT_EQ(Found(caster, "FindCharacterTag+_"), Entities{hero});
    EXPECT_EQ(Found(caster, "FindAllAgentInsideCasterRange+_ \"WaitForOtherTriggers\":true" +
                                With("FilterCharacterTag+Option")),
              Entities{hero});
    EXPECT_EQ(Found(caster, "FindAllEnemyTag+_"), Entities{});
    Entity column = World().Create(ColumnTag{});
    EXPECT_EQ(
        Found(caster, "FindAllEnemyTag+_ \"WaitForOtherTriggers\":true" + With("FilterColumnTagComponent+Option")),
        Entities{column});
}

TEST_F(TargetsTest, SomeOfThem) {
    Entity caster = Unit({{"Might", 100}});
    Entity weak = Unit({{"Might", 1}}, {1, 0, 0}), strong = Unit({{"Might", 9}}, {2, 0, 0}),
           middle = Unit({{"Might", 5}}, {3, 0, 0}), plain = Unit({}, {0, 0, 1});
    const Entities others{weak, strong, middle, plain};
    struct {
        std::string_view Option;
        size_t Amount;
        Entities Exactly;
    } cases[] = {
        {"FilterRandomTarget+Option", 1, {}},
        {"FilterRandomTarget+Option \"Amount\":3", 3, {}},
        {"FilterRandomTarget+Option \"Amount\":9", 4, others},
        {"FilterRandomTarget+Option \"Amount\":4,\"Strict\":true", 0, {}},
        {"FilterRandomTarget+Option \"Amount\":3,\"Strict\":true", 3, {}},
        {"FilterRandomTarget+Option \"Amount\":-1", 0, {}},
        {"FilterRandomPercentTarget+Option \"Percent\":0.6", 3, {}},
        {"FilterRandomPercentTarget+Option \"Percent\":0,\"MinAmount\":2", 2, {}},
        {"FilterRandomPercentTarget+Option \"Percent\":0,\"MinAmount\":0", 0, {}},
        {"FilterTargetBaseOnStat+Option \"SourceStat\":\"Might\",\"Amount\":1,\"IsHighest\":true", 1, {strong}},
        {"FilterTargetBaseOnStat+Option \"SourceStat\":\"Might\",\"Amount\":2", 2, {weak, middle}},
        {"FilterTargetBaseOnStat+Option \"SourceStat\":\"Might\",\"Amount\":3,\"Strict\":true", 0, {}},
        {"FilterTargetBaseOnStat+Option \"SourceStat\":\"Might\",\"Amount\":9", 3, {weak, strong, middle}},
    };
    for (auto& [option, amount, exactly] : cases) {
        const Entities found = Found(caster, "FindAllAgentInsideFixedRange+_ \"Range\":9" + With(option));
        EXPECT_EQ(found.size(), amount) << option;
        if (!exactly.empty()) { EXPECT_EQ(found, exactly) << option; }
        EXPECT_EQ(std::ranges::count(found, caster), 0) << option;
        EXPECT_EQ(std::ranges::adjacent_find(found), found.end()) << option;
    }
    std::set<Entity> drawn;
    for (int i = 0; i < 40; ++i) {
        for (Entity one :
             Found(caster, "FindAllAgentInsideFixedRange+_ \"Range\":9" + With("FilterRandomTarget+Option")))
            drawn.insert(one);
    }
    EXPECT_EQ(drawn.size(), others.size()) << "everybody's turn comes";

    // Shuffled from the end, then cut, so the order depends on the random numbers.
    Entity step = Trigger(caster, "FindAllAgentInsideFixedRange+_ \"Range\":9" +
                                      With("FilterRandomPercentTarget+Option \"Percent\":1"));
    Entity same =
        Trigger(caster, "FindAllAgentInsideFixedRange+_ \"Range\":9" + With("FilterRandomTarget+Option \"Amount\":2"));
    Frames(1);
    const auto &all = World().Get<TargetableElement>(step), &two = World().Get<TargetableElement>(same);
    ASSERT_EQ(two.size(), 2);
    EXPECT_EQ(two[0].Value, all[0].Value);
    EXPECT_EQ(two[1].Value, all[1].Value);
}

TEST_F(TargetsTest, NobodyAimsAtTheMarked) {
    Entity caster = Unit(), marked = Unit({}, {1, 0, 0});
    Entity effect = Effect(caster, marked, "MarkUnaimableTagAuthoring");
    Frames(2);
    auto find = [&](bool isAiming) {
        Entity step = Trigger(caster, "FindAllAgentInsideFixedRange+_ \"Range\":9");
        if (isAiming) World().Add(step, AttachAimingComponent{});
        Frames(1);
        return Found(step);
    };
    EXPECT_EQ(find(false), (Entities{caster, marked}));
    EXPECT_EQ(find(true), Entities{caster});
    World().Destroy(effect);
    Frames(2);
    EXPECT_EQ(find(true), (Entities{caster, marked}));
}

TEST_F(TargetsTest, ThoseWhomABlowHasHurtAndWhoDealtIt) {
    Entity caster = Unit(), victim = Unit(), missed = Unit();
    Entity attacked = Trigger(caster, "FindAttackedComponent+_"), attacker = Trigger(victim, "FindAttackerComponent+_");
    Frames(2);
    EXPECT_TRUE(Found(attacked).empty());
    Entity blows[] = {
        World().Create(DealDamageTag{.OutputDamage = 3}, CasterComponent{caster}, AffectedTargetComponent{victim}),
        World().Create(DealDamageTag{}, CasterComponent{caster}, AffectedTargetComponent{missed})};
    Frames(1);
    for (Entity blow : blows) World().Destroy(blow); // as the clean-up does before the next search
    Frames(1);
    EXPECT_EQ(Found(attacked), Entities{victim});
    EXPECT_EQ(Found(attacker), Entities{caster});
}

TEST_F(TargetsTest, TheAimIsHandedOnOrTakenAway) {
    Entity target = Unit({}, {5, 0, 2}),
           part = World().Create(LocalTransform{{0, 1, 0}}, WorldTransform{}, Parent{target});
    Entity weapon = World().Create(AimingComponent{part, {1, 1, 1}});
    auto make = [&](std::string_view word) {
        Entity made = Effect(weapon, NoEntity, word, "Systems");
        Frames(1);
        return made;
    };
    EXPECT_EQ(World().Get<ChaseTargetEntity>(make("AttachAimedChaseEntity")).Value, part);
    EXPECT_EQ(World().Get<TargetPosition>(make("AttachAimedTargetPosition")).Value, (Vector3{5, 1, 2}));
    Entity other = Effect(weapon, target, "AddInActiveTag");
    Frames(1);
    EXPECT_FALSE(World().Has<TargetPosition>(other) || World().Has<StopAimComponentTag>(target)) << "nobody asked";
    World().Destroy(part);
    EXPECT_FALSE(World().Has<ChaseTargetEntity>(make("AttachAimedChaseEntity")));
    EXPECT_EQ(World().Get<TargetPosition>(make("AttachAimedTargetPosition")).Value, (Vector3{1, 1, 1}))
        << "where it was last seen";

    Entity stop = Effect(weapon, weapon, "StopAimOnAffectedTargetComponent");
    World().Add(stop, Duration{0.5f, 0.5f});
    Frames(2, 0.1f);
    EXPECT_TRUE(World().Has<StopAimComponentTag>(weapon));
    Frames(6, 0.1f);
    EXPECT_FALSE(World().Has<StopAimComponentTag>(weapon));
    stop = Effect(weapon, weapon, "StopAimOnAffectedTargetComponent");
    World().Add(stop, Duration{60, 60});
    Frames(2);
    EXPECT_TRUE(World().Has<StopAimComponentTag>(weapon));
    World().Destroy(stop);
    Frames(2);
    EXPECT_FALSE(World().Has<StopAimComponentTag>(weapon)) << "however the effect ended";
}

} // namespace Game
