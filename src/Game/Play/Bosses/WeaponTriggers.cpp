// Abilities of bosses tell the views of their weapons what to show. Some ask once, some again in every frame.

#include "Engine/Base/Log.h"
#include "Foundation/EntityCore/EntityViews.h"
#include "Foundation/REDIzar/ViewSystems/DecorationSlots.h"
#include "Game/Play/Bosses/Systems.h"
#include "Game/Play/Bosses/WeaponViews.h"

namespace Game {

namespace {

// On the weapon itself.
struct SetBloomQueenWhipType {
    Game::WhipVariantType WhipVariantType = Game::WhipVariantType::TopRight;
    REFLECT(SetBloomQueenWhipType, WhipVariantType)
};
struct SetWukongStickWhipType {
    WukongStickVariantType VariantType = WukongStickVariantType::TopRight;
    REFLECT(SetWukongStickWhipType, VariantType)
};
// On effects whose target is the weapon.
struct TriggerWukongStickAnimation {
    Name AnimationName;
    float TimeScale = 1;
    bool Loop = false, ResetPose = true;
    bool UseConfiguredHitAnimation = false; // that of the side which was set
    REFLECT(TriggerWukongStickAnimation, AnimationName, TimeScale, Loop, ResetPose, UseConfiguredHitAnimation)
};
struct TriggerShurikenExplosion {};
struct TriggerStopSpinGolemRock {};
// The target is the trap until it snaps shut; then the caster is.
struct TriggerBountyHunterTrapAnimation {
    bool Activated = false;
    REFLECT(TriggerBountyHunterTrapAnimation, Activated)
};

// A view that lacks what it is asked for is the fault of its template: the others go on.
template<class F> void TryShow(F&& show) {
    try {
        show();
    } catch (const std::exception& error) { Log::Error("{0}", error.what()); }
}

struct BossWeaponSystem final : System {
    static constexpr auto Order = In<AbilityVisualEffectGroup>;

    void OnUpdate() override {
        ForEach([&](Entity weapon, const SetBloomQueenWhipType& request, const ViewLink<BloomQueenWhip>& whip) {
            if (!whip.Value) return;
            TryShow([&] { whip.Value->SetType(request.WhipVariantType); });
            world.Remove<SetBloomQueenWhipType>(weapon);
        });
        ForEach([&](Entity weapon, const SetWukongStickWhipType& request, const ViewLink<WukongStickWhip>& stick) {
            if (!stick.Value) return;
            stick.Value->SetType(request.VariantType);
            world.Remove<SetWukongStickWhipType>(weapon);
        });
        ForEach([&](Entity effect, const TriggerWukongStickAnimation& play, const AffectedTargetComponent& target) {
            if (auto* stick = FindView<WukongStickWhip>(world, target.Value)) {
                if (play.UseConfiguredHitAnimation) {
                    TryShow([&] { stick->PlayHitAnimation(play.TimeScale); });
                } else {
                    stick->PlayAnimation(play.AnimationName.ToString(), play.TimeScale, play.Loop, play.ResetPose);
                }
            }
            world.Remove<TriggerWukongStickAnimation>(effect);
        });
        ForEach([&](const TriggerBountyHunterTrapAnimation& play, const CasterComponent& caster,
                    const AffectedTargetComponent& target) {
            auto* trap = FindView<BountyHunterTrapAnimation>(world, play.Activated ? caster.Value : target.Value);
            if (trap) play.Activated ? trap->PlayActivated(FootOf(target.Value)) : trap->PlayLanding();
        });
        ForEach<With<TriggerStopSpinGolemRock>>([&](const AffectedTargetComponent& target) {
            if (auto* rock = FindView<GolemRockVisualController>(world, target.Value)) rock->StopSpinning();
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

// Also while the game is paused: what has hit goes off.
struct TriggerShurikenExplosionSystem final : System {
    static constexpr auto Order = In<PresentationGroup>;

    void OnUpdate() override {
        ForEach<With<TriggerShurikenExplosion>>([&](const AffectedTargetComponent& target) {
            if (auto* shuriken = FindView<ShurikenAnimation>(world, target.Value)) shuriken->ChangeToExplosion();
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
        .Add<MarkWord<TriggerShurikenExplosion>>("TriggerShurikenExplosion")
        .Add<MarkWord<TriggerStopSpinGolemRock>>("TriggerStopSpinGolemRock");
}

} // namespace Game
