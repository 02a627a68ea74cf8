// Effects on figures: animations, hit flash, death, hidden health bars; and warning areas.

#include "Foundation/EntityCore/ViewLink.h"
#include "Game/Data/Blueprints/MiscParam.h"
#include "Game/World/CombatSystem/Damage/Systems.h"
#include "Game/World/View/CameraController.h"
#include "Game/World/View/EffectViews.h"
#include "Game/World/View/EnemyVisual.h"
#include "Game/World/View/SlowMotion.h"
#include "Game/World/View/VisualController.h"

namespace Game {

namespace {

// The fields go to VisualController::SetState as they are.
struct TriggerSpineAnimation {
    Name AnimationName;
    float timeScale = 0, delay = 0;
    bool ResetOnTrigger = false;
    REFLECT(TriggerSpineAnimation, AnimationName, timeScale, delay, ResetOnTrigger)
};
// Animation sequence: a start, a loop, and an optional end that finishes with the effect.
struct TriggerTimelineSpineAnimation {
    Name IntroState, MiddleState;
    // Selects the call in TriggerTimelineSpineAnimationSystem. OutroState is read only if this is
    // true.
    bool IsOutro = true;
    Name OutroState;
    float TotalTime = 0;
    REFLECT(TriggerTimelineSpineAnimation, IntroState, MiddleState, IsOutro, OutroState, TotalTime)
};
// Marks an effect that hides the health bar of its target.
struct HideHealthBarComponent {};
struct IndicatorSize {
    float X = 0, Y = 0;
    Ease EaseType = Ease::OutQuad;
    bool IsCircle = false;
    // Used only if IsCircle is true. Other shapes are set up with 360.
    float Angle = 0; // degrees
    REFLECT(IndicatorSize, X, Y, EaseType, IsCircle, Angle)
};

// Reacts to Changed, so the animation is started once for each write. Setting it in every frame
// could start it over and over.
struct TriggerSpineAnimationSystem final : System {
    static constexpr auto Order = In<AbilityVisualEffectGroup>;

    void OnUpdate() override {
        ForEach<Changed<TriggerSpineAnimation>>(
            [&](const AffectedTargetComponent& target, const TriggerSpineAnimation& wish) {
                if (auto* figure = FindView<VisualController>(world, target.Value))
                    figure->SetState(wish.AnimationName.View(), wish.timeScale, wish.delay, wish.ResetOnTrigger);
            });
    }
};

struct TriggerTimelineSpineAnimationSystem final : System {
    void OnUpdate() override {
        ForEach([&](const AffectedTargetComponent& target, const TriggerTimelineSpineAnimation& wish) {
            auto* figure = FindView<VisualController>(world, target.Value);
            // The dead are left out, so a sequence can't replace the animation of their death.
            if (!figure || world.IsOn<DeathTag>(target.Value)) return;
            const std::string_view intro = wish.IntroState.View(), middle = wish.MiddleState.View();
            // The two calls order their arguments differently: with an outro, the loop comes
            // third, after the outro.
            wish.IsOutro ? figure->SetTimeLineState(intro, wish.OutroState.View(), middle, wish.TotalTime)
                         : figure->SetSequenceState(intro, middle, wish.TotalTime);
        });
    }
};

// Hit reaction: the figure moves back and returns (the entity doesn't move). Enemies also flash.
class TriggerColorChangeWhenEnemyReceiveDamageSystem final : public System {
public:
    static constexpr auto Order = In<AbilityVisualEffectGroup>; // runs after the damage has been computed

    explicit TriggerColorChangeWhenEnemyReceiveDamageSystem(const MiscParam& params) : params(params) {}

    void OnUpdate() override {
        ForEach<Without<EndTimeComponent>>(
            [&](Entity effect, const AffectedTargetComponent& target, const DealDamageTag& blow) {
                const bool isEnemy = world.Has<EnemyTag>(target.Value);
                auto* figure = FindView<VisualController>(world, target.Value);
                // Only enemies and the hero react. Other targets are ignored even if they have a
                // figure.
                if (!figure || !(isEnemy || world.Has<CharacterTag>(target.Value))) return;
                const auto* details = world.Find<BackPackDealDamageTag>(effect);
                const Vector3 away = AwayFrom(effect, target.Value);
                // The first match wins: the hero has one reaction for all hits, and a critical hit
                // looks critical even if the weapon is weak against this enemy.
                Blow taken = !isEnemy                                                         ? Blow::OnHero(away)
                             : blow.IsCritical                                                ? Blow::Critical(away)
                             : details && details->CounterHitResult == CounterHitResult::Weak ? Blow::Weak(away)
                                                                                              : Blow::Plain(away);
                Color color = params.EnemyHitColor();
                // Moves the whiteness from the blow to the flash: alpha 0.8 and White 0.5 give
                // 0.4. It is set to 0 in the blow, so that Strike below doesn't whiten the figure
                // a second time.
                color.a *= std::exchange(taken.White, 0.f);
                // The flash doesn't depend on the amount, so it also appears when a hit does no
                // damage. The movement below requires damage above 0.
                if (isEnemy)
                    figure->ReceiveDamageEffect(color, params.EnemyHitFlashDuration, params.EnemyHitFlashCount);
                if (blow.OutputDamage > 0) figure->skeletonAnimation->Strike(taken);
            });
    }

private:
    Vector3 AwayFrom(Entity effect, Entity target) const {
        const CasterComponent* caster = world.Find<CasterComponent>(effect);
        // The caster of a hit can be a weapon. The direction is then taken from its owner,
        // otherwise from the caster itself.
        const WeaponOwner* owner = caster ? world.Find<WeaponOwner>(caster->Value) : nullptr;
        const auto* from = caster ? world.Find<WorldTransform>(owner ? owner->Value : caster->Value) : nullptr;
        const auto* to = world.Find<WorldTransform>(target);
        const Vector3 way = from && to ? to->Position() - from->Position() : Vector3();
        // Height is ignored, so figures are pushed along the ground only. From (1, 0, 1) to (4, 2,
        // 5) the way is (3, 2, 4), and the result (0.6, 0, 0.8).
        return Normalize(Vector3{way.x, 0, way.z});
    }

    const MiscParam& params;
};

// Death effect: enemies burst when their entity is destroyed.
// Large ones (with an outline) also shake the camera, and bosses cause slow motion.
struct ShowBeatenEnemiesSystem final : System {
    static constexpr auto Order = In<WayfarPresentGroup>;

    void OnUpdate() override {
        ForEach<With<DeathTag>>([&](Entity enemy, const ViewLink<EnemyVisual>& view) {
            // The query finds a dead enemy in each update until its entity is gone. Exchanging
            // IsBeaten lets the effects happen once per view.
            if (!view.Value || std::exchange(view.Value->IsBeaten, true)) return;
            const bool isBoss = world.Has<BossTag>(enemy);
            const auto* figure = view.Value->Owner().Get<VisualController>();
            // Bosses count as large even without an outline. The figure and its animation may both
            // be missing, so they are checked before EdgeColor is read.
            const bool isLarge =
                isBoss || (figure && figure->skeletonAnimation && figure->skeletonAnimation->Data().EdgeColor);
            // The camera is looked up for large enemies only, so a null pointer means no shake,
            // whether the enemy is small or there is no camera.
            auto* camera = isLarge ? SingleView<CameraController>(world) : nullptr;
            if (camera) camera->ShakePlayerCamera(0.05f, 14, 0.14f);
            // Forget lets the slow motion go on by itself, and the loop doesn't wait for it.
            if (isBoss) SlowMoment(0.3f, 0.4f).Forget();
        });
    }
};

// Repeated in each update while the effect exists, so a bar that is shown again in the meantime is
// hidden once more.
struct HideHeathBarSystem final : System {
    void OnUpdate() override {
        ForEach<With<HideHealthBarComponent>>([&](const AffectedTargetComponent& target) {
            if (auto* figure = FindView<VisualController>(world, target.Value)) figure->ShowHealthBar(false);
        });
    }
};

struct IndicatorSetupSystem final : System {
    void OnUpdate() override {
        // The view is part of the filter because it may be linked later than the size is written.
        // Either change sets up the indicator.
        ForEach<Changed<IndicatorSize, ViewLink<IndicatorView>>>(
            [](const IndicatorSize& size, const ViewLink<IndicatorView>& view, const Duration& duration) {
                if (!view.Value) return;
                // A circle with Angle 90 becomes a sector of 90 degrees.
                view.Value->SetSize(size.X, size.Y, size.IsCircle, size.IsCircle ? size.Angle : 360);
                view.Value->StartIndicator(duration.OriginValue);
            });
    }
};

// Belongs to the pause group and calls Rest for each sign again in every update there.
struct RestIndicatorsSystem final : System {
    static constexpr auto Order = In<InPauseWayfarStateGroup>;

    void OnUpdate() override {
        ForEach([](const ViewLink<IndicatorView>& view) {
            if (view.Value && view.Value->sign) view.Value->sign->Rest();
        });
    }
};

// Red outline on enemies whose warning area is shown, until their attack has landed.
class ShowStrikersSystem final : public System {
public:
    // Each update has three steps: count down all strikers, set those with a visible warning back
    // to the full time, then remove those that ran out.
    static constexpr auto Order = In<WayfarPresentGroup>;

    void OnUpdate() override {
        // Must come before the loop below. Counting down after it would take time from strikers
        // whose warning is still shown.
        for (Striker& one : strikers) one.Left -= Time().Delta;
        ForEach([&](const ViewLink<IndicatorView>& warning, const CasterComponent& caster) {
            // Only a sign that is a warning marks its caster. An indicator without a sign is
            // skipped.
            if (!warning.Value || !warning.Value->sign || !warning.Value->sign->IsWarning()) return;
            auto* figure =
                world.Has<EnemyTag>(caster.Value) ? FindView<VisualController>(world, caster.Value) : nullptr;
            if (!figure) return;
            // Each figure is listed once, even with several warning areas, so the outline is
            // switched on once and later off once.
            auto known = std::ranges::find(strikers, figure, [](const Striker& one) { return one.Figure.Get(); });
            if (known != strikers.end()) {
                // Counting starts anew while the warning is visible. After it ends, updates of 0.1
                // s leave 0.05 and then -0.05, so the outline disappears in the second.
                known->Left = AfterBlow;
            } else {
                figure->ShowRim(VisualController::Rim::Strikes, 0.07f, {1, 0.29f, 0.23f, 1});
                strikers.push_back({figure, AfterBlow});
            }
        });
        // The condition also does the work: it switches the outline off just before the entry is
        // erased.
        std::erase_if(strikers, [](Striker& one) {
            if (one.Left > 0) return false;
            // The figure may have been destroyed since it was listed. Its entry is then simply
            // dropped.
            if (one.Figure) one.Figure->ShowRim(VisualController::Rim::Strikes, 0);
            return true;
        });
    }

private:
    static constexpr float AfterBlow = 0.15f; // seconds
    struct Striker {
        // Kept over several updates, during which the figure can disappear, so it is held as a Ref
        // and tested before use.
        Ref<VisualController> Figure;
        float Left = 0;
    };
    std::vector<Striker> strikers;
};

} // namespace

void RegisterFigures(SystemList& systems) {
    systems.Add<HideHeathBarSystem, IndicatorSetupSystem, RestIndicatorsSystem, ShowBeatenEnemiesSystem,
                ShowStrikersSystem, TriggerColorChangeWhenEnemyReceiveDamageSystem, TriggerSpineAnimationSystem,
                TriggerTimelineSpineAnimationSystem>();
    CombatWords()
        .Add<MarkWord<HideHealthBarComponent>>("HideHealthBarComponent")
        .Add<ActionWord<IndicatorSize>>("IndicatorSize+_")
        .Add<ActionWord<TriggerSpineAnimation>>("TriggerSpineAnimation+_")
        .Add<ActionWord<TriggerTimelineSpineAnimation>>("TriggerTimelineSpineAnimation+_");
}

} // namespace Game
