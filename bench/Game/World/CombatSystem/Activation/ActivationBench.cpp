// The game's own ability triggers and target searches (by weight, by distance, by chance), compared with the kit's
// plain ones.

#include "Engine/Entities/Workers.h"
#include "Engine/Navigation/Agents.h"
#include "Engine/Physics/Physics.h"
#include "Foundation/EntityCore/GameState.h"
#include "Foundation/EntityCore/GlobalRandom.h"
#include "Foundation/REDIzar/Abilities.h"
#include "Foundation/REDIzar/AbilityBlueprint.h"
#include "Foundation/REDIzar/CasterSystems/Components.h"
#include "Foundation/REDIzar/StatSystems/Stats.h"
#include "Game/World/CombatSystem/Activation/Activation.h"
#include "Game/World/CommonSystems/Components.h"
#include "Game/World/WorldController/Groups.h"
#include "Game/World/WorldController/WorldController.h"
#include "Ratio.h"

using namespace Game;

namespace {

// An ability that hits one opponent within 8 m every second.
std::string Table(std::string_view begins, std::string_view finds) {
    // Makes a quoted CSV cell, in which each quote of the text is doubled: a"b becomes "a""b". The
    // search goes on 2 characters further, past the new quote and the old one; after a step of 1
    // it would find the old one again and never end.
    auto cell = [](std::string text) {
        for (size_t at = 0; (at = text.find('"', at)) != std::string::npos; at += 2) text.insert(at, 1, '"');
        return "\"" + text + "\"";
    };
    constexpr std::string_view team =
        R"({"$type":"REDIzar.Systems.TargetDetectionSystems.Components.FilterTeam, REDIzar",)"
        R"("Value":"Opponent"})";
    // The text in finds has two parts with a | between them: the inside of the object that finds
    // targets, whose braces are added here, and the complete filters that follow the one for the
    // team. Doubled braces come out as single ones.
    const std::string timeline =
        Format(R"([{{"components":[{{{0},"Options":[{1},{2}]}},)"
               R"({{"$type":"REDIzar.Systems.TimelineSystems.Components.CreateAbilityEffectElement+_, REDIzar",)"
               R"("AbilityEffectIds":["hit"],"CancelOnTargetableEmpty":true}}]}}])",
               finds.substr(0, finds.find('|')), team, finds.substr(finds.find('|') + 1));
    // The values must keep the order of the header, empty ones included: in
    // Strike,,,Active,,1,1,,8 the ones are level and cooldown, and 8 is the largest range. The
    // EffectId must be the one that the timeline names, here hit.
    return "Id,Name,Description,Type,Icon,LevelIndex,Cooldown,Cost,MaxCastRange,MinCastRange,IsIgnoreCleanAndBlock,"
           "AbilityActivateCondition,AbilityTimeline,LevelDescription,EffectId,EffectProbability,AffectedTarget,"
           "EffectData,IsEffectProbabilityBaseOnCasterStat,StatName\n"
           "Strike,,,Active,,1,1,,8,,," +
           cell("[" + std::string(begins) + "]") + "," + cell(timeline) + ",,hit,1,Opponent," +
           cell(R"([{"components":[{"$type":"REDIzar.Systems.StatSystems.Components.InstantEffect+_, REDIzar"}]}])") +
           ",,\n";
}

// A world with 500 casters of two teams that strike each other. The flag chooses between the
// game's trigger and finders and the kit's; stats, places and effect are the same, so the ratio
// shows what the choice costs.
struct Fight {
    AbilityBlueprint abilities;
    Container services;
    std::unique_ptr<World> world;

    Fight(bool byTheGame) {
        services.Bind<AbilityBlueprint>().FromInstance(abilities);
        // The list lives in the container because the Install functions below are handed only the
        // container. It must be complete before the world is created from it.
        services.Bind<SystemList>();
        auto& systems = services.Resolve<SystemList>();
        RegisterTransforms(systems);
        RegisterPhysics(systems);
        RegisterNavigation(systems);
        RegisterGameState(systems);
        RegisterAbilityKit(systems);
        InstallWorldController(services);
        if (byTheGame) InstallActivation(services);
        const auto mistakes = abilities.DeserializeFromCsv(
            byTheGame
                ? Table(R"({"$type":"WayfarWorld.CombatSystem.AbilitySystemExtension.Components.)"
                        R"(AutoActiveQueuedAbilityTag, Game.Scripts","Weight":1,"CastingTime":0.2,"Cooldown":1})",
                        R"("$type":"WayfarWorld.CombatSystem.AbilitySystemExtension.Components.)"
                        R"(FindAllAgentInsideCastRange+_, Game.Scripts"|{"$type":"WayfarWorld.CombatSystem.)"
                        R"(AbilitySystemExtension.Components.FilterRandomTarget+Option, Game.Scripts","Amount":1})")
                : Table(
                      R"({"$type":"REDIzar.Systems.AbilityMainFlow.Components.AutoActiveAfterCooldownTag, REDIzar",)"
                      R"("isCleanup":false})",
                      R"("$type":"REDIzar.Systems.TargetDetectionSystems.Components.FindAllTargetAuthoring, REDIzar"|)"
                      R"({"$type":"REDIzar.Systems.TargetDetectionSystems.Components.FilterInsideCastRange+Option, )"
                      R"(REDIzar"},{"$type":"REDIzar.Systems.TargetDetectionSystems.Components.FilterNearest+Option, )"
                      R"(REDIzar","Amount":1})"));
        // Stops at the first mistake in the table, as casters without a working ability would be
        // measured otherwise.
        for (const std::string& mistake : mistakes) throw Error("{0}", mistake);
        // One thread and a fixed seed make the runs comparable. Both settings are shared, so they
        // stay in force after this constructor.
        Workers::Shared().SetThreads(1);
        GlobalRandom::Seed(7);
        world = std::make_unique<World>(std::string(WayfarWorldName), systems, &services);
        CreateGameState(*world, "InBattle");
        // Two columns of 250 units, 4 m apart, with 1.5 m between rows: unit 0 of team 1 stands at
        // x = 0 and unit 1 of team 2 at x = 4. Within 8 m, a unit in the middle reaches 9
        // opponents, up to four rows away: 4 m across and 6 m along make 7.2 m, while a fifth row
        // would be 8.5 m away.
        for (int i = 0; i < 500; ++i) {
            const Entity unit =
                world->Create(LocalTransform{{static_cast<float>(i % 2) * 4, 0, static_cast<float>(i / 2) * 1.5f}},
                              WorldTransform{}, TeamOwnerId{1 + i % 2}, StatHashMap{{"Health", 1e6f}}, Agent{},
                              AgentBody{}, AgentShape{}, CasterStopActivateAbilityTag{});
            // The units get the ability in groups of ten over 50 frames. With a cooldown of 1 s,
            // or 60 frames, they don't all become ready in the same frame.
            world->Ensure<RequestAddOrUpgradeAbility>(unit).emplace_back("Strike", 1);
            if (i % 10 == 0) Frames(1); // spread over several frames
        }
        // Two seconds, twice the cooldown, pass before anything is measured.
        Frames(120);
    }
    void Frames(int count) {
        while (count-- > 0) world->Update(1 / 60.f);
    }
};

// Each side runs 60 frames, one full cooldown, so that a run includes the turns of all groups.
RATIO("500 casters by the game's triggers and finders against the kit's plain ones", 1.5, [] {
    auto game = std::make_shared<Fight>(true), kit = std::make_shared<Fight>(false);
    return Ratio{[=] { game->Frames(60); }, [=] { kit->Frames(60); }};
});

} // namespace
