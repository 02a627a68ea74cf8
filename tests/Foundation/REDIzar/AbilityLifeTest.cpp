// Life cycle of abilities, frame by frame: grant, activation, timeline, effects, clean-up.

#include "Engine/Base/Log.h"
#include "Foundation/EntityCore/Hierarchy.h"
#include "Foundation/REDIzar/LogicEffectSystems/Components.h"
#include "Foundation/REDIzar/TimelineSystems/Components.h"
#include "Support/Battles.h"

using namespace Foundation;

namespace {

// Row relies on this order of columns: it fills the first eleven, up to EffectData, and leaves out
// the nine after it.
constexpr std::string_view Header =
    "Id,Type,LevelIndex,Cooldown,Cost,AbilityActivateCondition,AbilityTimeline,EffectId,EffectProbability,"
    "AffectedTarget,EffectData,Name,Description,Icon,"
    "MaxCastRange,MinCastRange,IsIgnoreCleanAndBlock,IsEffectProbabilityBaseOnCasterStat,StatName,LevelDescription\n";

// A converter as JSON. The class name is enough for "$type", because it is unique.
std::string Cell(std::string json) {
    // An apostrophe becomes two quotes, the CSV form of one quote inside a quoted cell, so the
    // tests can write JSON without escapes. The search goes on behind the inserted pair.
    for (size_t at = 0; (at = json.find('\'', at)) != std::string::npos; at += 2) json.replace(at, 1, "\"\"");
    return "\"" + json + "\"";
}
std::string Row(std::string id, std::string level, std::string cooldown, std::string cost, std::string conditions,
                std::string timeline) {
    // Whatever the ability, its effect is Mark, with probability 1 and the caster as target. The
    // EndBattleComponent in it is what Marks() counts, so a test sees the effect as an entity.
    return id + ",Active," + level + "," + cooldown + "," + Cell(cost) + "," + Cell(conditions) + "," + Cell(timeline) +
           ",Mark,1,Caster," + Cell("[{'components':[{'$type':'EndBattleComponent+_'}]}]") + "\n";
}
const std::string CreateMark = "{'$type':'CreateAbilityEffectElement+_','AbilityEffectIds':['Mark']}";

struct AbilityLife : BattlesTest {
    Entity caster;

    // Must run first in a test, because it sets the caster that the helpers below use. The 10 Mana
    // are the budget from which the cost tests calculate.
    void Begin(std::string rows) {
        ReadAbilities(std::string(Header) + rows);
        caster = world->Create(LocalTransform{}, WorldTransform{}, StatHashMap{{"Mana", 10}}, TeamOwnerId{1});
    }
    // Requests gather in a buffer on the caster until the systems run, so several calls before one
    // Frames() are judged together.
    void Grant(Name ability, int level = 1, Name source = {}) {
        world->Ensure<RequestAddOrUpgradeAbility>(caster).emplace_back(ability, level, source);
    }
    void Frames(int count) { BattlesTest::Frames(count, 0.2f); }
    Entity Held(size_t place = 0) { return world->Get<AbilityContainerElement>(caster).at(place).AbilityInstance; }
    // Completed and waiting triggers together, so 0 means that neither kind is left over.
    size_t Triggers() {
        return world->CountOf<With<CompletedAllTriggerConditionTag, ActivatedStateEntityOwner>>() + Waiting();
    }
    size_t Waiting() { return world->CountOf<With<InTriggerConditionResolveProcessTag, ActivatedStateEntityOwner>>(); }
    size_t Marks() { return world->CountOf<With<EndBattleComponent>>(); }
    size_t Activations() { return world->CountOf<With<AbilityOwner>>(); }
};

// Frames of 0.2 s: the first grant builds the prefab, the next one copies it to the caster.
TEST_F(AbilityLife, ATriggerCompletesChainsAndGoes) {
    // The first step makes Mark after 0.5 s. The second starts when step 0 completes and then
    // waits for a hit, which this test does not cause, so it stays open until the cancel.
    Begin(Row("Bolt", "1", "2", "Mana:4", "",
              "[{'components':[{'$type':'TriggerAfterSecond+_','Second':0.5}," + CreateMark +
                  "]},"
                  "{'components':[{'$type':'TriggerByAnotherTrigger+_','TriggerIndex':0},{'$type':'TriggerOnHit+_','"
                  "FromAbilityEffectId':'Mark'}]}]"));
    Grant("Bolt");
    Frames(1);
    EXPECT_FALSE(world->Has<AbilityContainerElement>(caster) && !world->Get<AbilityContainerElement>(caster).empty());
    Frames(2);
    Entity ability = Held();
    EXPECT_EQ(world->Get<CasterComponent>(ability).Value, caster);

    world->Switch<RequestActivate>(ability, true);
    Frames(1); // granted and activated in one frame: 0.3 s left
    // The cost is paid in the frame of the activation: 10 - 4 = 6.
    EXPECT_EQ(world->Get<StatHashMap>(caster).Current("Mana"), 6);
    EXPECT_TRUE(world->IsOn<Duration>(ability));
    EXPECT_EQ(Activations(), 1u);
    EXPECT_EQ(Waiting(), 1u);
    Frames(2); // the delay has run out
    EXPECT_EQ(Marks(), 0u);
    Frames(1); // the trigger completes and makes its effect
    EXPECT_EQ(Marks(), 1u);
    EXPECT_EQ(Triggers(), 1u);
    Frames(1); // it is destroyed when the next trigger starts
    EXPECT_EQ(Marks(), 0u);
    EXPECT_EQ(Waiting(), 1u);
    EXPECT_EQ(Triggers(), 1u);

    // The trigger waits for a hit until the ability is cancelled.
    world->Switch<RequestCancel>(ability, true);
    Frames(2);
    EXPECT_EQ(Triggers() + Activations(), 0u);
    // The one member left is the ability itself; the cancelled activation has been taken out of
    // its group. Seven frames since the request are at most 1.4 s of the 2 s cooldown, so Duration
    // must still be on.
    EXPECT_EQ(world->Get<LinkedEntity>(ability).size(), 1u);
    EXPECT_TRUE(world->IsOn<Duration>(ability)) << "the cooldown goes on";
}

// Two systems that add linked entities to a caster in the same frame both succeed.
TEST_F(AbilityLife, TheCastersGroupHoldsMoreThanAbilities) {
    Begin(Row("Bolt", "1", "0", "", "", ""));
    Entity look = world->Create(LocalTransform{});
    CommandBuffer& commands = world->CommandsAt<BeginInitialization>();
    EnsureGroup(commands, caster);
    // This is recorded now and played in a coming frame, while the grant adds the ability to the
    // same group. If either side replaced the group instead of appending to it, look or the
    // ability would be missing below.
    commands.Append(caster, LinkedEntity{look});
    Grant("Bolt");
    Frames(3);
    EXPECT_EQ(world->Get<LinkedEntity>(caster), (Buffer<LinkedEntity>{{caster}, {look}, {Held()}}));
}

// The caster dies between two triggers.
TEST_F(AbilityLife, NothingOfItOutlivesTheCaster) {
    // The delay of 0.1 s is shorter than one frame, so the first trigger ends quickly and the
    // second one is left waiting for a hit that does not come.
    Begin(Row("Bolt", "1", "0", "", "",
              "[{'components':[{'$type':'TriggerAfterSecond+_','Second':0.1}]},"
              "{'components':[{'$type':'TriggerByAnotherTrigger+_','TriggerIndex':0},{'$type':'TriggerOnHit+_','"
              "FromAbilityEffectId':'Mark'}]}]"));
    Grant("Bolt");
    Frames(3);
    world->Switch<RequestActivate>(Held(), true);
    Frames(2);
    world->Destroy(caster);
    Frames(3);
    EXPECT_EQ(Triggers() + Activations(), 0u);
}

TEST_F(AbilityLife, OneRepeatsItselfAfterEachCooldown) {
    Begin(Row("Pulse", "1", "1", "", "[{'$type':'AutoActiveAfterCooldownTag'},{'$type':'RecycleTriggerEntityTag+_'}]",
              "[{'components':[" + CreateMark + "]}]"));
    Grant("Pulse");
    int marks = 0;
    for (int i = 0; i < 40; ++i) {
        Frames(1);
        // Marks are summed frame by frame, so a mark that stayed for two frames would count twice
        // and break the upper limit. 40 frames are 8 s; less a few frames for the grant, and with
        // a cooldown of five frames, that leaves room for five to seven marks.
        marks += static_cast<int>(Marks());
    }
    EXPECT_GE(marks, 5);
    EXPECT_LE(marks, 7);
    EXPECT_LE(Activations(), 1u);
    EXPECT_LE(world->Get<LinkedEntity>(Held()).size(), 2u) << "ended activations are forgotten";
}

TEST_F(AbilityLife, ActivatedWhilePausedItStillTakesEffect) {
    Begin(Row("Blink", "1", "0", "", "", "[{'components':[" + CreateMark + "]}]"));
    Grant("Blink");
    Frames(3);
    RequestGameState(*world, "Pause");
    Frames(1);
    world->Switch<RequestActivate>(Held(), true);
    Frames(3);
    // The activation gets as far as its trigger during the pause, but the effect is held back
    // until the battle goes on.
    EXPECT_EQ(Triggers(), 1u);
    EXPECT_EQ(Marks(), 0u);
    RequestGameState(*world, "InBattle");
    Frames(1);
    size_t most = 0;
    // A mark can be gone again after one frame, so the highest count of three frames is taken
    // instead of the last one.
    for (int i = 0; i < 3; ++i) {
        Frames(1);
        most = std::max(most, Marks());
    }
    EXPECT_EQ(most, 1u);
    EXPECT_EQ(Triggers() + Activations(), 0u);
}

TEST_F(AbilityLife, CostsAreCheckedTogetherAndPaidInFull) {
    Begin(Row("Fire", "1", "0", "Mana:8", "", "") + Row("Ice", "1", "0", "Mana:8", "", ""));
    Grant("Fire");
    Grant("Ice");
    Frames(4);
    world->Switch<RequestActivate>(Held(0), true);
    world->Switch<RequestActivate>(Held(1), true);
    Frames(1);
    EXPECT_EQ(world->Get<StatHashMap>(caster).Current("Mana"), -6); // both saw 10
    // The caster now has -6 Mana and Fire costs 8, so the request must still be on after five
    // frames, neither carried out nor dropped.
    world->Switch<RequestActivate>(Held(0), true);
    Frames(5);
    EXPECT_TRUE(world->IsOn<RequestActivate>(Held(0))) << "it waits until it can be paid";
}

TEST_F(AbilityLife, SourcesUpgradeAndWithdraw) {
    // The two rows with an empty Id continue Aura and add its levels 2 and 3.
    Begin(Row("Aura", "1", "0", "", "", "") + ",,2,,,,,,,,\n,,3,,,,,,,,\n");
    auto levels = [&] {
        std::string text;
        for (const AbilityContainerElement& held : world->Get<AbilityContainerElement>(caster))
            text += Format("{0}{1} ", held.SourceId, held.Level);
        return text;
    };
    Grant("Aura", 2, "A");
    Grant("Aura", 2, "B");
    Frames(4);
    EXPECT_EQ(levels(), "A2 B2 ");
    Grant("Aura", 1, "A"); // not needed
    Frames(4);
    EXPECT_EQ(levels(), "A2 B2 ");
    Grant("Aura", 3, "A"); // level 2 is removed for all sources
    Frames(4);
    EXPECT_EQ(levels(), "A3 ");
    // Level -1 matches whatever level the source holds. B lost its entry when level 3 came in, so
    // this withdrawal changes nothing.
    world->Ensure<RequestRemoveAbility>(caster).push_back({"Aura", -1, "B"});
    Frames(2);
    EXPECT_EQ(levels(), "A3 ");
    world->Ensure<RequestRemoveAbility>(caster).push_back({"Aura", 3, "A"}); // a weaker item replaces the old one
    // The removal has to count before the grant is judged. With A3 still held, level 1 would be
    // dropped as not needed, as it was beside A2 above.
    Grant("Aura", 1, "A");
    Frames(4);
    EXPECT_EQ(levels(), "A1 ");
    world->Ensure<RequestRemoveAbility>(caster).push_back({"Aura", -1, "A"});
    Frames(2);
    EXPECT_EQ(levels(), "");
    // The highest level stands in the middle, so taking the first or the last request would give a
    // wrong result.
    for (int level : {1, 3, 2}) Grant("Aura", level, "A"); // only the highest level of a frame counts
    Frames(4);
    EXPECT_EQ(levels(), "A3 ");
    world->Ensure<RequestRemoveAbility>(caster).push_back({"Aura", -1, "A"});
    Frames(2);
    Log::Capture log;
    // Level 9 is the highest request but has no row, so it must not push aside the valid level 2.
    for (int level : {2, 9}) Grant("Aura", level, "A"); // there is no level 9
    Frames(4);
    EXPECT_EQ(levels(), "A2 ");
    world->Ensure<RequestRemoveAbility>(caster).push_back({"Aura", -1, "A"});
    Frames(2);
    EXPECT_EQ(world->CountOf<With<AbilityId>>(), 0u);
}

// A copy of a unit's template gets the ability even if its prefab is still being built.
TEST_F(AbilityLife, CopiesOfAWaitingTemplateAreArmed) {
    Begin(Row("Bite", "1", "0", "", "", ""));
    Entity prefab =
        world->Create(LocalTransform{}, TemplateTag{}, Buffer<RequestAddOrUpgradeAbility>{{"Bite", 1, {}, true}});
    Frames(1);
    // One frame after the request the ability's prefab is still being built, so this copy takes
    // over the open request. The later copy is made when the template has already been served and
    // must get an ability of its own.
    Entity early = world->Instantiate(prefab);
    Frames(3);
    Entity late = world->Instantiate(prefab);
    for (Entity wolf : {early, late}) {
        ASSERT_EQ(world->Get<AbilityContainerElement>(wolf).size(), 1u);
        Entity ability = world->Get<AbilityContainerElement>(wolf)[0].AbilityInstance;
        // The caster has to be the copy, not the template from which the ability came.
        EXPECT_EQ(world->Get<CasterComponent>(ability).Value, wolf);
        EXPECT_FALSE(world->Has<TemplateTag>(ability)) << "it fights";
    }
}

// An effect requests the ability each frame; at the first request its prefab must be built.
TEST_F(AbilityLife, WhatIsOnItsWayIsNotGrantedTwice) {
    Begin(Row("Aura", "1", "0", "", "", ""));
    for (int i = 0; i < 5; ++i) {
        // A grant takes more than one frame, so the second request arrives while the first is
        // still under way and no entry in the container shows it yet.
        Grant("Aura");
        Frames(1);
    }
    EXPECT_EQ(world->Get<AbilityContainerElement>(caster).size(), 1u);
}

TEST_F(AbilityLife, TheStartComesOnce) {
    Begin(Row("Cheer", "1", "0", "", "[{'$type':'AutoActiveOnStartTag+_'},{'$type':'RecycleTriggerEntityTag+_'}]",
              "[{'components':[" + CreateMark + "]}]"));
    Grant("Cheer");
    auto marks = [&] {
        size_t seen = 0;
        for (int i = 0; i < 10; ++i) Frames(1), seen += Marks();
        return seen;
    };
    EXPECT_EQ(marks(), 1u);
    // Switching the caster off and on again must not pass for a new start, so the next ten frames
    // bring no mark.
    world->SetEnabled(caster, false);
    Frames(1);
    world->SetEnabled(caster, true);
    EXPECT_EQ(marks(), 0u);
}

// An invalid cell disables one ability, and is logged once with its position.
TEST_F(AbilityLife, MistakesOfTheTableStayAlone) {
    // One mistake per row: Torn breaks off in the middle of its JSON, Odd names an unknown type,
    // Hollow has null elements, Slip misspells a member, and Blind has a filter without its tag
    // names. Good is the control that must still work.
    Begin(Row("Good", "1", "0", "", "", "") + Row("Torn", "1", "0", "", "", "[{'components':[{") +
          Row("Odd", "1", "0", "", "[{'$type':'Nobody+_, REDIzar'}]", "") +
          Row("Hollow", "1", "0", "", "[null]", "[{'components':[null]}]") +
          Row("Slip", "1", "0", "", "", "[{'components':[{'$type':'TriggerAfterSecond+_','Secnod':1}]}]") +
          Row("Blind", "1", "0", "", "",
              "[{'components':[{'$type':'FindAllTargetAuthoring','Options':[{'$type':'FilterIncludeTagName+Option'}]"
              "}]}]"));
    Log::Capture log;
    for (Name id : {"Torn", "Odd", "Hollow", "Slip", "Blind", "Missing", "Good"}) Grant(id);
    Grant("Good", 7, "A");
    Frames(10);
    // The five broken rows, Missing without a row and level 7 of Good make seven. Ten frames have
    // passed, so an error repeated in each frame would raise the count.
    EXPECT_EQ(log.Count(Log::Level::Error), 7u) << log.Text();
    EXPECT_TRUE(log.Contains("Torn, level 1, AbilityTimeline"));
    EXPECT_TRUE(log.Contains("Nobody"));
    EXPECT_TRUE(log.Contains("Slip, level 1, AbilityTimeline: [0].components[0]: there is no member \"Secnod\""));
    EXPECT_TRUE(log.Contains("no TagNames"));
    EXPECT_EQ(world->Get<AbilityContainerElement>(caster).size(), 1u);
}

} // namespace
