// Tutorial steps that change entities and objects: enabled or disabled, boss stats, parents and positions.

#include "Engine/Async/Loop.h"
#include "Engine/UI/RectTransform.h"
#include "Foundation/EntityCore/ViewLink.h"
#include "Foundation/TaskModule/StepSystem.h"
#include "Foundation/TutorialSystem/TutorialObjectCollection.h"
#include "Game/Play/Story/Markers.h"
#include "Game/Play/Story/StandUp.h"
#include "Game/Play/Story/StorySteps.h"
#include "Game/World/CommonSystems/Components.h"
#include "Game/World/View/VisualController.h"

namespace Game {

namespace {

// Enables or disables the entity that an object represents (ITrackingTag).
struct SetEntityStatusTag {
    // Path of an object, not of an entity; the system gets the entity from the object's tracking
    // tag.
    std::string GameObjectEntityLinked;
    bool Status = false;
    REFLECT(SetEntityStatusTag, GameObjectEntityLinked, Status)
};

struct SetEntityStatusSystem final : StepSystem {
    void OnUpdate() override {
        WhenActivated<SetEntityStatusTag>([&](Entity, const SetEntityStatusTag& step) {
            const Object* object = TutorialObjectCollection::GetObjectInstanceByPath(step.GameObjectEntityLinked);
            const auto* link = object ? object->Get<ITrackingTag>() : nullptr;
            // The change is queued in a command buffer instead of being made here, in the middle
            // of the query. A missing object or tag leaves everything as it was.
            if (link) Commands<EndSimulation>().SetEnabled(link->GetEntity(), step.Status);
        });
    }
};

// ---- Hero stands up

struct PlayerStandUpTag {
    float TimeAnim = 3; // seconds after standing up, until the hero's own figure is back
    // Set at run time once the animation has been started. It isn't reflected, so step data can't
    // set it.
    bool IsSetup = false;
    REFLECT(PlayerStandUpTag, TimeAnim)
};

// Replaces the hero's figure by a copy, so that the hero's own animations don't interrupt it.
class StandIn {
public:
    // The copy is made from the hero's figure before that figure is hidden, so the copy isn't
    // created from an inactive object.
    explicit StandIn(VisualController& hero) : own(hero.skeletonAnimation->Owner()), copy(own->Copy(&hero.Owner())) {
        own->SetActive(false);
    }
    // Runs however the coroutine in StandUp ends, also when it is cancelled, so the hero doesn't
    // stay hidden. Either object may be gone by then, hence the checks.
    ~StandIn() {
        if (copy) copy->Destroy();
        if (own) own->SetActive(true);
    }
    StandIn(const StandIn&) = delete;
    SpineAnimationMixer& Mixer() const { return copy->Require<SpineAnimationMixer>(); }

private:
    // The order matters: members are initialized as declared here, and the copy is made from own.
    Ref<Object> own, copy;
};

// Checks in each update, not just at activation, because the hero's view may appear later than the
// step. The step keeps waiting until a hero with a skeleton is found.
class PlayerStandUpSystem final : public StepSystem {
public:
    void OnUpdate() override {
        ForEach<With<TaskIndex, ActivatedState>, Without<CompletedState>>([&](PlayerStandUpTag& step) {
            if (step.IsSetup) return;
            auto* hero = FindView<VisualController>(world, world.SingleOrNone<With<CharacterTag>>());
            if (!hero || !hero->skeletonAnimation) return;
            // StandUp lasts for many updates; without this mark each of them would start another
            // copy of the hero.
            step.IsSetup = true;
            StandUp(*hero, step.TimeAnim).Forget();
        });
    }
    // Ends the waits in StandUp, which would otherwise go on after the system is gone.
    void OnDestroy() override { lifetime.Cancel(); }

private:
    Task<> StandUp(VisualController& hero, float seconds) {
        const CancelToken token = lifetime.Token();
        // Lives in the coroutine across both waits, so the hero's own figure returns only when
        // they are over: with TimeAnim 3, three seconds after the animation has ended. The hero
        // reference isn't used after this line, as the view may vanish during a wait.
        const StandIn figure(hero);
        co_await WithCancel(figure.Mixer().PlayStandUpAsync(), token);
        co_await Delay(seconds, token);
    }

    CancelSource lifetime;
};

// ---- Boss stats

struct ModifyMaxBossStatsTag {
    float Health = -1, Damage = -1; // negative: unchanged
    REFLECT(ModifyMaxBossStatsTag, Health, Damage)
};

// Also applies to bosses that spawn while the step is active. The change is permanent.
struct ModifyMaxBossStatsSystem final : StepSystem {
    void OnUpdate() override {
        ForEach<With<TaskIndex, ActivatedState>, Without<CompletedState>>([&](const ModifyMaxBossStatsTag& step) {
            // The step's own component, added to the boss below, marks it as done. A boss that
            // spawns later lacks the mark and is changed in the next update, while a marked boss
            // is also skipped by later steps of this kind.
            ForEach<With<BossTag>, Without<ModifyMaxBossStatsTag>>([&](Entity boss, StatHashMap& stats) {
                if (auto* most = stats.Find(StatName::MaxHealth)) most->SetOverrideValue(step.Health); // health follows
                if (auto* damage = stats.Find(StatName::Damage)) damage->SetOverrideValue(step.Damage);
                world.Add(boss, ModifyMaxBossStatsTag(step));
            });
        });
    }
};

// ---- Parents and positions

// When the step is completed, Source becomes a child of Target.
struct SetParentTag {
    std::string Source, Target;
    bool SetAnchor = false;
    Vector2 AnchoredPosition;
    REFLECT(SetParentTag, Source, Target, SetAnchor, AnchoredPosition)
};

struct SetParentSystem final : StepSystem {
    void OnUpdate() override {
        WhenCompleted<SetParentTag>([](Entity, const SetParentTag& step) {
            Object* source = TutorialObjectCollection::GetObjectInstanceByPath(step.Source);
            Object* target = TutorialObjectCollection::GetObjectInstanceByPath(step.Target);
            if (!source || !target) return;
            // The parent comes first, because an anchored position is relative to it.
            source->SetParent(target);
            auto* rect = step.SetAnchor ? source->Get<RectTransform>() : nullptr;
            // Without SetAnchor, or on an object that has no RectTransform, only the parent
            // changes.
            if (!rect) return;
            rect->AnchoredPosition = step.AnchoredPosition;
            rect->Sync();
            const Vector3 place = source->Position();
            // Takes just the height from the target: if the anchor leads to (4, 1, 7) and the
            // target is at height 2, the object ends at (4, 2, 7).
            source->SetPosition({place.x, target->Position().y, place.z});
        });
    }
};

// Keeps one object at the position of another one while the step is active.
struct SetPositionToGameObject {
    std::string SourceGameObjectPath, TargetGameObjectPath;
    REFLECT(SetPositionToGameObject, SourceGameObjectPath, TargetGameObjectPath)
};

struct SetPositionToGameObjectSystem final : StepSystem {
    void OnUpdate() override {
        ForEach<With<TaskIndex, ActivatedState>, Without<CompletedState>>(
            [&](Entity task, const SetPositionToGameObject& step) {
                const bool isFirst = world.IsOn<OnStateChanged>(task); // what is missing is logged once
                Object* source = TutorialObjectCollection::GetObjectInstanceByPath(step.SourceGameObjectPath, isFirst);
                Object* target = TutorialObjectCollection::GetObjectInstanceByPath(step.TargetGameObjectPath, isFirst);
                // Both paths are looked up in each update, so the source follows a moving target,
                // and an object that appears late is still picked up.
                if (source && target) source->SetPosition(target->Position());
            });
    }
};

} // namespace

void RegisterWorldSteps(SystemList& systems) {
    using Active = ITaskActiveActionComponentConverter;
    using Complete = ITaskCompleteActionComponentConverter;
    // StandIn requires this component on the copied figure.
    RegisterComponents<SpineAnimationMixer>();
    AddTaskWord<ModifyMaxBossStatsTag, Active>("ModifyMaxBossStatsTag");
    AddTaskWord<PlayerStandUpTag, Active>("PlayerStandUpTag");
    AddTaskWord<SetEntityStatusTag, Active>("SetEntityStatusTag");
    AddTaskWord<SetParentTag, Active, Complete>("SetParentTag");
    AddTaskWord<SetPositionToGameObject, Active, Complete>("SetPositionToGameObject");
    systems.Add<SetEntityStatusSystem, PlayerStandUpSystem, ModifyMaxBossStatsSystem, SetParentSystem,
                SetPositionToGameObjectSystem>();
}

} // namespace Game
