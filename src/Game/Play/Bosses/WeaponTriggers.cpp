// Systems that pass requests of boss abilities to the views of their weapons (WeaponViews.h). Whip and stick consume a
// request; the others repeat it in each frame for as long as its effect exists.

#include "Engine/Base/Log.h"
#include "Foundation/EntityCore/EntityViews.h"
#include "Foundation/REDIzar/ViewSystems/DecorationSlots.h"
#include "Game/Play/Bosses/Systems.h"
#include "Game/Play/Bosses/WeaponViews.h"

namespace Game {

namespace {

// Requests on the weapon itself. Without a type, it strikes to where its caster faces.
struct SetBloomQueenWhipType {
    std::optional<Game::WhipVariantType> WhipVariantType;
    REFLECT(SetBloomQueenWhipType, WhipVariantType)
};
struct SetWukongStickWhipType {
    std::optional<WukongStickVariantType> VariantType;
    REFLECT(SetWukongStickWhipType, VariantType)
};

// Requests on effects. With `FromAbilityEffectId` they address all weapons that this effect has spawned in the same
// activation of the ability, without it the effect's target.
struct TriggerWukongStickAnimation {
    Name AnimationName;
    float TimeScale = 1;
    bool Loop = false, ResetPose = true;
    bool UseConfiguredHitAnimation = false; // the one of the stick's current variant
    Name FromAbilityEffectId;
    REFLECT(TriggerWukongStickAnimation, AnimationName, TimeScale, Loop, ResetPose, UseConfiguredHitAnimation,
            FromAbilityEffectId)
};
struct TriggerShurikenExplosion {
    Name FromAbilityEffectId;
    REFLECT(TriggerShurikenExplosion, FromAbilityEffectId)
};
struct TriggerStopSpinGolemRock {
    Name FromAbilityEffectId;
    REFLECT(TriggerStopSpinGolemRock, FromAbilityEffectId)
};
struct TriggerBountyHunterTrapAnimation {
    bool Activated = false; // the trap snaps shut on the target, and is the caster unless an effect is named
    Name FromAbilityEffectId;
    REFLECT(TriggerBountyHunterTrapAnimation, Activated, FromAbilityEffectId)
};

// A view that lacks what it is asked for is the fault of its template: the others go on.
template<class F> void TryShow(F&& show) {
    try {
        show();
    } catch (const std::exception& error) { Log::Error("{0}", error.what()); }
}

// Calls `show` for each weapon view that a request addresses. A weapon that is already destroyed is no error.
template<class View, class F>
void ForEachWeapon(World& world, Entity effect, Name fromEffect, Entity otherwise, F&& show) {
    if (fromEffect.Empty()) {
        if (auto* view = FindView<View>(world, otherwise)) show(*view);
        return;
    }
    const auto* activation = world.Find<ActivatedStateEntityOwner>(effect);
    if (!activation) return;
    world.ForEach(
        [&](const ViewLink<View>& view, const AbilityEffectId& spawner, const ActivatedStateEntityOwner& owner) {
            if (view.Value && spawner.Value == fromEffect && owner.Value == activation->Value) show(*view.Value);
        });
}

// The variant for the direction that the weapon's caster faces. The upper and lower ones begin 30 degrees off the
// horizontal.
WhipVariantType FacedVariant(World& world, Entity weapon) {
    const auto* caster = world.Find<CasterComponent>(weapon);
    const auto* place = caster ? world.Find<LocalTransform>(caster->Value) : nullptr;
    const Vector3 way = place ? place->Forward() : Vector3::Right();
    const bool isLeft = way.x < 0;
    const float slope = way.z / std::max(std::abs(way.x), 1e-4f), steep = std::tan(30 * DegToRad);
    if (slope > steep) return isLeft ? WhipVariantType::TopLeft : WhipVariantType::TopRight;
    if (slope < -steep) return isLeft ? WhipVariantType::BottomLeft : WhipVariantType::BottomRight;
    return isLeft ? WhipVariantType::Left : WhipVariantType::Right;
}

struct BossWeaponSystem final : System {
    static constexpr auto Order = In<AbilityVisualEffectGroup>;

    void OnUpdate() override {
        ForEach([&](Entity weapon, const SetBloomQueenWhipType& request, const ViewLink<BloomQueenWhip>& whip) {
            if (!whip.Value) return;
            TryShow([&] {
                whip.Value->SetType(request.WhipVariantType ? *request.WhipVariantType : FacedVariant(world, weapon));
            });
            world.Remove<SetBloomQueenWhipType>(weapon);
        });
        ForEach([&](Entity weapon, const SetWukongStickWhipType& request, const ViewLink<WukongStickWhip>& stick) {
            if (!stick.Value) return;
            stick.Value->SetType(request.VariantType ? *request.VariantType : FacedVariant(world, weapon));
            world.Remove<SetWukongStickWhipType>(weapon);
        });
        ForEach([&](Entity effect, const TriggerWukongStickAnimation& play, const AffectedTargetComponent& target) {
            ForEachWeapon<WukongStickWhip>(
                world, effect, play.FromAbilityEffectId, target.Value, [&](WukongStickWhip& stick) {
                    if (play.UseConfiguredHitAnimation)
                        TryShow([&] { stick.PlayHitAnimation(play.TimeScale); });
                    else
                        stick.PlayAnimation(play.AnimationName.ToString(), play.TimeScale, play.Loop, play.ResetPose);
                });
            world.Remove<TriggerWukongStickAnimation>(effect);
        });
        ForEach([&](Entity effect, const TriggerBountyHunterTrapAnimation& play, const CasterComponent& caster,
                    const AffectedTargetComponent& target) {
            ForEachWeapon<BountyHunterTrapAnimation>(
                world, effect, play.FromAbilityEffectId, play.Activated ? caster.Value : target.Value,
                [&](BountyHunterTrapAnimation& trap) {
                    play.Activated ? trap.PlayActivated(FootOf(target.Value)) : trap.PlayLanding();
                });
        });
        ForEach([&](Entity effect, const TriggerStopSpinGolemRock& stop, const AffectedTargetComponent& target) {
            ForEachWeapon<GolemRockVisualController>(world, effect, stop.FromAbilityEffectId, target.Value,
                                                     [](GolemRockVisualController& rock) { rock.StopSpinning(); });
        });
    }

private:
    Object* FootOf(Entity unit) const {
        const auto* slots = world.Find<DecorationSlotHybridLink>(unit);
        auto* foot = slots && slots->Value ? slots->Value->GetSlotView(DecorationSlot::Foot.View()) : nullptr;
        if (foot) return &foot->Owner();
        const auto* view = world.Find<GameObjectHybridLink>(unit);
        return view ? view->Value.Get() : nullptr;
    }
};

// Runs while the game is paused, too: a shuriken that has hit explodes.
struct TriggerShurikenExplosionSystem final : System {
    static constexpr auto Order = In<PresentationGroup>;

    void OnUpdate() override {
        ForEach([&](Entity effect, const TriggerShurikenExplosion& explode, const AffectedTargetComponent& target) {
            ForEachWeapon<ShurikenAnimation>(world, effect, explode.FromAbilityEffectId, target.Value,
                                             [](ShurikenAnimation& shuriken) { shuriken.ChangeToExplosion(); });
        });
    }
};

} // namespace

void RegisterWeaponViews(SystemList& systems) {
    RegisterComponents<BloomQueenThorn, BloomQueenWhip, BountyHunterTrapAnimation, GolemRockVisualController,
                       MeteorEmulator, ShurikenAnimation, WukongStickWhip>();
    systems.Add<BossWeaponSystem, TriggerShurikenExplosionSystem>();
    CombatWords()
        .Add<ActionWord<SetBloomQueenWhipType>>("SetBloomQueenWhipType+_")
        .Add<ActionWord<SetWukongStickWhipType>>("SetWukongStickWhipType+_")
        .Add<ActionWord<TriggerBountyHunterTrapAnimation>>("TriggerBountyHunterTrapAnimation")
        .Add<ActionWord<TriggerWukongStickAnimation>>("TriggerWukongStickAnimation+_")
        .Add<ActionWord<TriggerShurikenExplosion>>("TriggerShurikenExplosion")
        .Add<ActionWord<TriggerStopSpinGolemRock>>("TriggerStopSpinGolemRock");
}

} // namespace Game
