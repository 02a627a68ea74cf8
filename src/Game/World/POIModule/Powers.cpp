// POI steps that grant abilities, switch auto-play, or enable POIs.

#include "Foundation/EntityCore/EntityViews.h"
#include "Foundation/REDIzar/CasterSystems/Components.h"
#include "Foundation/TaskModule/StepSystem.h"
#include "Game/World/POIModule/POIModule.h"

namespace Game {

namespace {

struct ApplyAbilityToTarget {
    struct ApplyAbilityData {
        Name AbilityId;
        int AbilityLevel = 0;
        REFLECT(ApplyAbilityData, AbilityId, AbilityLevel)
    };
    Name AbilityId;
    int AbilityLevel = 0;
    Name TargetTag;
    int TeamId = 0;
    static constexpr std::string_view Type = "ApplyAbilityToTarget";
    // Replaces the ability and its level only. The target tag and the team remain those of the
    // step.
    void Override(std::string_view ability) {
        const auto data = DeserializeData<ApplyAbilityData>(ability);
        AbilityId = data.AbilityId;
        AbilityLevel = data.AbilityLevel;
    }
    REFLECT(ApplyAbilityToTarget, AbilityId, AbilityLevel, TargetTag, TeamId)
};
struct ChangeAutoFarm {
    bool IsAutoFarm = false;
    REFLECT(ChangeAutoFarm, IsAutoFarm)
};
struct SetAblePoi {
    Name PoiId; // tag of the POIs
    bool Active = false, SetCooldown = false;
    REFLECT(SetAblePoi, PoiId, Active, SetCooldown)
};

struct ChangeGameByStepsSystem final : StepSystem {
    void OnUpdate() override {
        WhenActivated<ApplyAbilityToTarget>([&](Entity, const ApplyAbilityToTarget& step) {
            ForActive(step.TargetTag, [&](Entity target) {
                // Requests are appended to a buffer, so several steps can address the same target
                // without replacing each other's ability. The ability itself is not granted here,
                // but the team is set in the same pass.
                world.Ensure<RequestAddOrUpgradeAbility>(target).push_back({step.AbilityId, step.AbilityLevel});
                world.Add(target, TeamOwnerId{step.TeamId});
            });
        });
        // Handled on activation and on completion alike, so the same step can be used at either
        // end of a task. SetAblePoi below works the same way.
        WhenActivated<ChangeAutoFarm>([&](Entity, const ChangeAutoFarm& step) { Let(step.IsAutoFarm); });
        WhenCompleted<ChangeAutoFarm>([&](Entity, const ChangeAutoFarm& step) { Let(step.IsAutoFarm); });
        WhenActivated<SetAblePoi>([&](Entity, const SetAblePoi& step) { Set(step); });
        WhenCompleted<SetAblePoi>([&](Entity, const SetAblePoi& step) { Set(step); });
    }

private:
    // The tag has the opposite sense of the step: IsAutoFarm = true switches DisableIdleModeTag
    // off. The tag is switched and not added, so a character that does not carry it is left alone.
    void Let(bool fightByHimself) {
        ForEach<With<CharacterTag>, Present<DisableIdleModeTag>>(
            [&](Switch<DisableIdleModeTag> disabled) { disabled.Set(!fightByHimself); });
    }

    // Acts on two entities: the tagged POI and the spawner that owns it. A POI without an owner is
    // merely enabled or disabled, and the steps after that are skipped.
    void Set(const SetAblePoi& step) {
        ForTagged(step.PoiId, [&](Entity target) {
            world.SetEnabled(target, step.Active);
            const auto* owner = world.Find<PoiOwnerComponent>(target);
            if (!owner) return;
            const Entity spawner = owner->Owner;
            // The cooldown is touched only if the step asks for it and the spawner has one. This
            // does not depend on Active, so disabling a POI can start its cooldown too.
            if (auto* cooldown = world.TryEdit<CoolDownComponent>(spawner); cooldown && step.SetCooldown) {
                cooldown->CanCd = true;
                world.AddSwitched(spawner, SyncTimeTag{}, true);
            }
            world.SetEnabled(spawner, step.Active);
            // The rest is for disabling only. The spawner is marked to be ignored, and the linked
            // object is hidden explicitly, since it is separate from the entity.
            if (step.Active) return;
            world.Add(spawner, IgnoreTag{});
            if (const auto* view = world.Find<GameObjectHybridLink>(target); view && view->Value)
                view->Value->SetActive(false);
        });
    }
};

} // namespace

void RegisterPowersOfPlaces(SystemList& systems) {
    using Active = ITaskActiveActionComponentConverter;
    using Complete = ITaskCompleteActionComponentConverter;
    AddTaskWord<ApplyAbilityToTarget, Active, Complete>("ApplyAbilityToTarget");
    AddTaskWord<ChangeAutoFarm, Active, Complete>("ChangeAutoFarm");
    AddTaskWord<SetAblePoi, Active, Complete>("SetAblePoi");
    systems.Add<ChangeGameByStepsSystem>();
}

} // namespace Game
