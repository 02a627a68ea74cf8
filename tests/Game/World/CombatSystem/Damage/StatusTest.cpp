// Status effects: stun, blindness, durations from stats.

#include "DamageFixture.h"
#include "Engine/Navigation/Agents.h"
#include "Foundation/REDIzar/AbilityBlueprint.h"

namespace Game {
using StatusTest = DamageTest;

// The same wolf goes through both rounds, so the second also shows that the first left nothing
// behind that would keep him from being stunned again.
TEST_F(StatusTest, AStunnedEnemyWakesWhenTheStunEndsOrIsBrokenOff) {
    Entity wolf = AddEnemy("Wolf");
    Frames(5);
    for (bool isBrokenOff : {false, true}) {
        // Gives him somewhere to go, so that standing still is due to the stun and not to the lack
        // of a goal.
        World().Edit<AgentBody>(wolf).SetDestination({9, 0, 0});
        Entity stun = Effect(wolf, wolf, "StunComponent");
        World().Add(stun, Duration{0.5f, 0.5f});
        Frames(10);
        EXPECT_FALSE(World().IsOn<EnemyAggroComponent>(wolf));
        EXPECT_TRUE(World().Get<AgentBody>(wolf).IsStopped);
        if (isBrokenOff) World().Destroy(stun);
        // The stun lasts 30 frames. Left alone, it has run out after 10 + 40; broken off after 10,
        // it must let go within 2 more, long before its time.
        Frames(isBrokenOff ? 2 : 40);
        EXPECT_TRUE(World().IsOn<EnemyAggroComponent>(wolf));
        // Meant for the round in which the stun ran out by itself, so the next round starts
        // without it.
        World().Destroy(stun);
    }
}

// The mill's scarecrow stuns for 3 seconds, its flour for 1.
TEST_F(StatusTest, AShortStunLeavesALongOneAlone) {
    Entity wolf = AddEnemy("Wolf");
    Frames(5);
    // Builds the stun from the first effect of the ability's level 1 in the game's own tables, so
    // its length comes from the data and not from this test.
    auto stun = [&](const std::string& ability) {
        const AbilityEffect& effect =
            Get<AbilityBlueprint>().GetDataById(ability).GetLevelRecord(1).AbilityEffectPool.front();
        CommandBuffer commands(World());
        // The entity is created through the same command buffer as its components, so it enters
        // the world complete when Play is called.
        Entity entity = commands.Create(CasterComponent{wolf}, AffectedTargetComponent{wolf});
        for (const EntityData& data : EntityConverter::ConvertJsonToEntitiesData(effect.EffectData))
            for (auto& converter : data.components) converter->Convert(commands, entity);
        commands.Play();
    };
    stun("MillScarecrow");
    Frames(60);
    stun("MillChaff");
    // The long stun runs from frame 0 to 180, the short one from 60 to 120. At frame 170 the wolf
    // must still sleep; had the short one replaced the long one, he would have been awake since
    // 120.
    Frames(110);
    EXPECT_FALSE(World().IsOn<EnemyAggroComponent>(wolf));
    // At frame 190 he is awake, so the two durations weren't added up either: that would last
    // until 240.
    Frames(20);
    EXPECT_TRUE(World().IsOn<EnemyAggroComponent>(wolf));
}

TEST_F(StatusTest, StatsSayHowLongSomethingLasts) {
    struct {
        std::string_view Type, Operator;
        // The caster's stat is 2 and the target's is 4. So 10 / 2 = 5, 10 * 2 = 20, 10 + 2 = 12,
        // and 10 / 4 = 2.5, while Override takes the stat itself, 4, and ignores the 10.
        float Value, Seconds;
    } cases[] = {
        {"Caster", "Divide", 10, 5},           {"Caster", "Multiply", 10, 20},         {"Caster", "Add", 10, 12},
        {"AffectedTarget", "Override", 10, 4}, {"AffectedTarget", "Divide", 10, 2.5f},
    };
    Entity caster = Unit({{StatName::SkillDuration, 2}}), target = Unit({{StatName::SkillDuration, 4}});
    for (auto& one : cases) {
        Entity effect = Effect(caster, target, Format("DurationEffectControlBy{0}Stat+_", one.Type),
                               Format(",\"StatName\":\"SkillDuration\",\"Value\":{0},\"ModifierOperatorType\":\"{1}\"",
                                      one.Value, one.Operator));
        Frames(1);
        EXPECT_EQ(World().Get<Duration>(effect).OriginValue, one.Seconds) << one.Type << one.Operator;
    }
    // The caster has no Luck, so the stat counts as 0. The division must be left out and the 3
    // kept, or the effect would never end.
    Entity nothing = Effect(caster, target, "DurationEffectControlByCasterStat+_",
                            ",\"StatName\":\"Luck\",\"Value\":3,\"ModifierOperatorType\":\"Divide\"");
    // 0.05 * 2 gives 0.1 seconds, or 6 frames: still running after 2 frames, over after 22.
    Entity shot = Effect(caster, target, "LifeTimeChangeBaseOnStat+_",
                         ",\"StatName\":\"SkillDuration\",\"BaseLifeTime\":0.05,\"ModifierOperatorType\":\"Multiply\"");
    Frames(2);
    EXPECT_EQ(World().Get<Duration>(nothing).OriginValue, 3) << "a stat of nothing divides nothing";
    EXPECT_TRUE(World().IsOn<EndTimeComponent>(shot));
    Frames(20);
    EXPECT_FALSE(World().IsOn<EndTimeComponent>(shot)) << "and it gets no second life";
}

TEST_F(StatusTest, AnEffectGetsTheStatsItAsksFor) {
    struct {
        std::string_view Values;
        // The first case replaces the whole map, so Own is lost and reads 0. With a merge policy
        // or a filter, stats that aren't passed keep their 1. IncludeOnly without names passes
        // nothing.
        float Speed, Range, Own; // expected afterwards; both start at 1
    } cases[] = {
        {"", 5, 7, 0},
        {",\"MergePolicy\":\"KeepTargetIfExists\"", 1, 7, 1},
        {",\"FilterMode\":\"IncludeOnly\",\"StatNames\":[\"Speed\",\"\"]", 5, 0, 1},
        {",\"FilterMode\":\"Exclude\",\"StatNames\":[\"Speed\"]", 1, 7, 1},
        {",\"FilterMode\":\"IncludeOnly\"", 1, 0, 1},
    };
    Entity caster = Unit({{StatName::Speed, 5}, {StatName::Range, 7}});
    for (auto& one : cases) {
        Entity effect = Effect(caster, NoEntity, "PassStatFromCaster+_", one.Values);
        World().Add(effect, StatHashMap{{StatName::Speed, 1}, {"Own", 1}});
        // This one has no stats of its own before the transfer, so the passing must also cope with
        // a missing map.
        Entity bare = Effect(caster, NoEntity, "PassStatFromCaster+_", one.Values);
        Frames(1);
        EXPECT_EQ(Stat(effect, StatName::Speed), one.Speed) << one.Values;
        EXPECT_EQ(Stat(effect, StatName::Range), one.Range) << one.Values;
        EXPECT_EQ(Stat(effect, "Own"), one.Own) << one.Values;
        EXPECT_EQ(Stat(bare, StatName::Range), one.Range) << one.Values;
    }

    // Some of one, some of the other.
    Entity target = Unit({{StatName::Speed, 9}, {StatName::Range, 3}});
    // The text closes the first component and opens a second one, whose end is left to Effect.
    // Speed must come from the caster (5, not 9) and Range from the target (3, not 7), so neither
    // transfer may wipe out the other.
    Entity both = Effect(caster, target, "PassStatFromCaster+_", R"(,"FilterMode":"IncludeOnly","StatNames":["Speed"]},
        {"$type":"WayfarWorld.CombatSystem.AbilitySystemExtension.Components.PassStatFromAffectedTarget+_, Game.Scripts",
         "FilterMode":"IncludeOnly","StatNames":["Range"])");
    Frames(1);
    EXPECT_EQ(Stat(both, StatName::Speed), 5);
    EXPECT_EQ(Stat(both, StatName::Range), 3);
}

TEST_F(StatusTest, TheHerosChangesAreToldAndEffectsEndByName) {
    Entity hero = AddHero();
    int told = 0;
    Subscription heard = Get<SignalBus>().Subscribe<StatusEffectPresentationSignal>(
        [&](const StatusEffectPresentationSignal& news) { told += static_cast<int>(news.Value.size()); });
    World().Add(hero, Buffer<StatusEffectChangeElement>{{}, {}});
    // The buffer alone isn't reported; this switch asks for it. Two frames later the sum must
    // still be 2, so the same changes aren't told again.
    World().AddSwitched(hero, OnStatusEffectChangeTag{}, true);
    Frames(2);
    EXPECT_EQ(told, 2);

    auto burn = [&](Name name) {
        Entity effect = Effect(hero, hero, "StatusEffectComponentAuthoring",
                               Format(",\"StatusEffectName\":\"{0}\",\"IsNegativeEffect\":true", name));
        // Nine seconds are far more than this test runs, so a duration that is off has been ended
        // by the cure and not by time.
        World().Add(effect, StackedComponent{}, Duration{9, 9});
        return effect;
    };
    Entity burns = burn("Burn"), again = burn("Burn"), slow = burn("Slow");
    Entity cure = Effect(hero, hero, "RemoveAllStatusEffectByNameComponent+_", ",\"StatusEffectName\":\"Burn\"");
    Frames(2);
    // An ended effect stays in the world with its duration switched off, so the entity can still
    // be asked.
    EXPECT_FALSE(World().IsOn<Duration>(burns));
    EXPECT_FALSE(World().IsOn<Duration>(again));
    EXPECT_TRUE(World().IsOn<Duration>(slow));
    World().Destroy(cure);

    World().Add(hero, Buffer<StackCountComponent>{{slow, "Slow", 2}});
    Entity wait = Effect(hero, hero, "TriggerByStatusEffect+_", ",\"StatusEffectName\":\"Slow\",\"Amount\":2");
    World().Add(wait, CompletedTriggerHashSet{});
    // The choice is random, but Slow is the only harmful effect still running, so the result is
    // certain.
    Effect(hero, hero, "RemoveRandomStatusEffectComponentAuthoring", ",\"IsNegativeEffect\":true");
    Frames(2);
    // Two stacks reach the required amount of 2, which the trigger records once.
    EXPECT_EQ(World().Get<CompletedTriggerHashSet>(wait).Value.Count(), 1);
    EXPECT_FALSE(World().IsOn<Duration>(slow));
}

TEST_F(StatusTest, WhatEndsLeavesTheListItStoodIn) {
    Entity hero = AddHero();
    std::vector<StatusEffectChangeElement> told;
    Subscription heard =
        Get<SignalBus>().Subscribe<StatusEffectPresentationSignal>([&](const StatusEffectPresentationSignal& news) {
            // The changes are copied out, because they are examined long after the signal has been
            // handled.
            told.insert(told.end(), news.Value.begin(), news.Value.end());
        });
    Entity dust = Effect(hero, hero, "StatusEffectComponentAuthoring",
                         R"(,"StatusEffectName":"Dust","IsSingleInstance":true,"IsNegativeEffect":true)");
    World().Add(dust, Duration{0.3f, 0.3f});
    // Eight steps of a tenth of a second, 0.8 in all, go well past the 0.3 that the effect lasts.
    Frames(8, 0.1f);
    // One change for the beginning and one for the end. The stop protects the access to the
    // second.
    ASSERT_EQ(told.size(), 2u);
    EXPECT_TRUE(told[1].IsReduce);
    for (const StatusEffectChangeElement& change : told) {
        // The change that reports the end must carry the same marks as the one that reported the
        // beginning, though the effect is over by then.
        EXPECT_TRUE(change.IsNegativeEffect);
        EXPECT_TRUE(change.IsSingleInstance);
    }
}

} // namespace Game
