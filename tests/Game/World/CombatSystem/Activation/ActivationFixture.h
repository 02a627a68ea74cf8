#pragma once
// Fixture: casters and triggers in the game's world, described as in the table "Ability".

#include "Engine/Entities/Transform.h"
#include "Engine/Navigation/Agents.h"
#include "Foundation/REDIzar/AbilityMainFlow/AbilityTemplates.h"
#include "Foundation/REDIzar/TargetDetectionSystems/Targets.h"
#include "Game/World/CommonSystems/Combat.h"
#include "Game/World/CommonSystems/Components.h"
#include "Support/Worlds.h"

namespace Game {

struct ActivationTest : WorldsTest {
    // Converts "Word+_" or `Word+_ "Value":1,"Other":true` to a JSON object.
    static std::string Word(std::string_view word, std::string_view space = "Components") {
        const size_t end = std::min(word.find(' '), word.size());
        const std::string values = end < word.size() ? "," + std::string(word.substr(end + 1)) : "";
        return Format("{{\"$type\":\"WayfarWorld.CombatSystem.AbilitySystemExtension.{0}.{1}, Game.Scripts\"{2}}}",
                      space, word.substr(0, end), values);
    }
    void Write(Entity entity, std::string_view cell) {
        CommandBuffer commands(World());
        for (auto& converter : EntityConverter::ConvertJsonToComponentsData(cell)) converter->Convert(commands, entity);
        commands.Play();
    }
    Entity Unit(StatHashMap stats = {}, Vector3 place = {}, int team = 2) {
        return World().Create(std::move(stats), LocalTransform{place}, WorldTransform{Matrix4::Trs(place, {}, 1)},
                              TeamOwnerId{team}, Agent{}, AgentBody{});
    }
    // A running trigger that waits for that many conditions.
    Entity Trigger(Entity caster, std::string_view word, int conditions = 1) {
        Entity trigger = World().Create(CasterComponent{caster}, Buffer<TargetableElement>());
        Write(trigger, "[" + Word(word) + "]");
        CommandBuffer commands(World());
        SetupTriggerCondition(commands, trigger, conditions);
        commands.Play();
        return trigger;
    }
    Entity Effect(Entity caster, Entity target, std::string_view word, std::string_view space = "Components") {
        Entity effect = World().Create(CasterComponent{caster}, AffectedTargetComponent{target});
        Write(effect, "[" + Word(word, space) + "]");
        return effect;
    }
    bool IsMet(Entity trigger) { return !World().Get<CompletedTriggerHashSet>(trigger).Value.IsEmpty(); }
    void Rearm(Entity trigger) {
        World().Edit<CompletedTriggerHashSet>(trigger).Value.Clear();
        World().Switch<CompletedAllTriggerConditionTag>(trigger, false);
        World().Switch<InTriggerConditionResolveProcessTag>(trigger, true);
    }
    // Returns the number of frames (0.1 s) until the condition is met; 0: not within two seconds.
    int FramesUntilMet(Entity trigger) {
        for (int frame = 1; frame <= 20; ++frame) {
            Frames(1, 0.1f);
            if (IsMet(trigger)) return frame;
        }
        return 0;
    }
};

} // namespace Game
