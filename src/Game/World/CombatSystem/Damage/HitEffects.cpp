// VFX and sounds of a hit, by weapon type and enemy type.

#include "Engine/Base/Log.h"
#include "Engine/Entities/Transform.h"
#include "Engine/Render/Particles.h"
#include "Engine/Scene/Template.h"
#include "Foundation/EntityCore/ViewAssets.h"
#include "Foundation/EntityCore/ViewLink.h"
#include "Foundation/REDIzar/ViewSystems/FightEffects.h"
#include "Game/Data/Blueprints/Units.h"
#include "Game/World/CombatSystem/Damage/Systems.h"
#include "Game/World/View/EffectViews.h"
#include "Game/World/View/VisualController.h"
#include "Kit/SoundManager/AudioManager.h"

namespace Game {

namespace {

// Shows and sounds the outcome of hits. The words registered at the end put small request
// components on ability effects, and one system answers each kind. The system for hit views first
// gathers the hits of the frame, sorted by target, and then finds for each request a hit on the
// same target, from which it derives the view, the place and the direction; it therefore has to
// run after the damage systems. The other systems work on their own: they emit particles from
// emitters they keep, play sounds by enemy type, or hide a bullet.
struct VFXOnHit {
    bool IsShowCritical = false, IsShowMiss = false;
    REFLECT(VFXOnHit, IsShowCritical, IsShowMiss)
};
struct EmitParticleSystemComponent {
    Name Value; // address of a template
    struct _ : IAbilityActionComponentConverter {
        Name AssetPath;
        void Convert(CommandBuffer& commands, Entity entity) const override {
            commands.Add(entity, EmitParticleSystemComponent{AssetPath});
        }
        REFLECT(_, AssetPath)
    };
};
struct PlaySoundBaseOnEnemyType {};
struct TriggerHideBullet {};

class TriggerVFXOnHitSystem final : public System {
public:
    static constexpr auto Order = In<AbilityLogicEffectGroup>.After<DealDamageSystem, MonsterBarrierDamageSystem>();

    void OnCreate() override { Require<VFXOnHit>(); }
    void OnUpdate() override {
        // New views are only recorded here and come into being when the buffer is played back, so
        // the loop below does not alter the world it walks through.
        auto& commands = Commands<BeginInitialization>();
        // Has to come before the loop, because BlowOn does a binary search in the sorted list.
        FindBlows();
        ForEach<Without<EndTimeComponent>>([&](const VFXOnHit& wish, const AffectedTargetComponent& target) {
            const Entity blow = BlowOn(target.Value);
            if (!blow) return;
            // The anchor is the target itself or one of its parts. Without a transform there is no
            // place for a view, and the request is passed over.
            const WorldTransform* anchor = world.Find<WorldTransform>(AnchorOf(target.Value, blow));
            if (!anchor) return;
            auto* body = FindView<VisualController>(world, target.Value);
            SkeletonView* figure = body ? body->skeletonAnimation.Get() : nullptr;
            // Position: 0.5 m above the target on the screen, or the middle of its figure.
            // On the hero, the side that faces the attacker.
            const float middle = figure ? MiddleOf(*figure).y - figure->Owner().Position().y : 0.5f;
            const WorldTransform* from = PlaceOfCaster(blow);
            // Unit vector from the attacker to the anchor. It is zero if the attacker has no
            // transform, and then the hero's view is not shifted sideways either.
            const Vector3 way = from ? Normalize(anchor->Position() - from->Position()) : Vector3();
            // The minus sign leads back towards the attacker, by 0.45 m.
            const Vector3 side = world.Has<CharacterTag>(target.Value) ? way * -0.45f : Vector3();
            // Without a figure, middle is 0.5 and the height cancels out, leaving the offset (0,
            // 0, 0.5). A figure whose middle is 1.2 above its base gives (0, 0.7, 0.5).
            const LocalTransform place{
                anchor->Position() + side + Vector3{0, middle - 0.5f, 0.5f}, {}, anchor->Value.Scale().x};
            // Get needs no check, because FindBlows lists only entities that have a DealDamageTag.
            const auto& outcome = world.Get<DealDamageTag>(blow);
            // This component is optional. A hit without it is never weak and shows no counter
            // type.
            const auto* details = world.Find<BackPackDealDamageTag>(blow);
            const bool isWeak = details && details->CounterHitResult == CounterHitResult::Weak;
            auto show = [&](Name view, float seconds) {
                commands.Create(AddressablePathComponent{view}, WorldTransform{}, place, Duration{seconds, seconds},
                                ActivatedStateEntityOwner{}); // no owner: destroyed when its time is over
            };
            // Weak comes before critical: a weak critical hit shows Fx_Hit_Weak. A critical hit
            // that is not weak shows Fx_Hit_Crit only if the request allows it, otherwise Fx_Hit.
            show(isWeak ? "Fx_Hit_Weak" : outcome.IsCritical && wish.IsShowCritical ? "Fx_Hit_Crit" : "Fx_Hit", 1);
            // A second, shorter view on top of the first, named after the counter type.
            if (details && details->HasCounterType && !isWeak && !outcome.IsMiss)
                show(Format("Type_{0}", EnumText(details->CounterType)), 0.6f);
            const EnemyTag* enemy = world.Find<EnemyTag>(TargetOwnerProxy::Resolve(world, target.Value));
            // Sparks start at the middle of the figure and so need one. Weak hits and misses throw
            // none.
            if (isWeak || outcome.IsMiss || !enemy || !figure) return;
            // An enemy type other than the two named here gets the flesh sparks.
            Spray(enemy->Type == "Armored"    ? "Sparks_armour"
                  : enemy->Type == "Ethereal" ? "Sparks_glass"
                                              : "Sparks_flesh",
                  MiddleOf(*figure), way);
        });
    }

private:
    // The order of the members matters: the default comparison sorts by Target first, which puts
    // the hits on one target side by side for BlowOn.
    struct Landed {
        Entity Target, Blow;
        auto operator<=>(const Landed&) const = default;
    };

    // Collects the hits of this frame that cause damage or miss.
    void FindBlows() {
        blows.clear();
        ForEach<Without<EndTimeComponent>>(
            [&](Entity blow, const DealDamageTag& outcome, const AffectedTargetComponent& struck) {
                // A hit that neither missed nor caused damage is left out, so a request whose
                // target has only such hits shows nothing.
                if (outcome.OutputDamage > 0 || outcome.IsMiss) blows.push_back({struck.Value, blow});
            });
        std::ranges::sort(blows);
    }
    // Finds the first hit on the target, or NoEntity. The hits (7,2), (3,9), (3,4) are sorted to
    // (3,4), (3,9), (7,2), so target 3 yields 4. Requests on the same target thus see the same
    // hit, even if there were several.
    Entity BlowOn(Entity target) const {
        auto first = std::ranges::lower_bound(blows, target, {}, &Landed::Target);
        return first != blows.end() && first->Target == target ? first->Blow : NoEntity;
    }

    // Returns the body part that is nearest to the attacker.
    Entity AnchorOf(Entity target, Entity blow) {
        const WorldTransform* from = PlaceOfCaster(blow);
        // Stays the result if the target has no parts with a transform. Once there are parts, the
        // target's own position is not compared with theirs.
        Entity nearest = target;
        float least = std::numeric_limits<float>::max();
        ForEach([&](Entity part, const TargetOwnerProxy& proxy, const WorldTransform& place) {
            if (proxy.Owner != target) return;
            // With an unknown attacker, each part has distance 0, so the first one found is kept
            // and later ones fail the comparison below.
            const float distance = from ? DistanceSquared(place.Position(), from->Position()) : 0;
            if (distance >= least) return;
            least = distance;
            nearest = part;
        });
        return nearest;
    }

    // Null if the hit has no caster or the caster has no transform, so callers have to check.
    const WorldTransform* PlaceOfCaster(Entity blow) const {
        const CasterComponent* caster = world.Find<CasterComponent>(blow);
        return caster ? world.Find<WorldTransform>(caster->Value) : nullptr;
    }

    std::vector<Landed> blows;
};

// One emitter per template, which emits at the position of each request.
class EmitParticleSystem final : public System {
public:
    static constexpr auto Order = In<AbilityVisualEffectGroup>;

    void OnUpdate() override {
        ForEach([&](const EmitParticleSystemComponent& request, const WorldTransform& place) {
            // The entry is made before loading and stays empty if loading fails, so a bad address
            // is tried once and not in each frame.
            auto [known, isNew] = emitters.try_emplace(request.Value);
            if (isNew) known->second = Build(request.Value);
            if (!known->second) return;
            // Requests for the same template share one emitter, which is why it is moved right
            // before each emission.
            known->second->SetPosition(place.Position());
            // The added 1 makes a particle system with a Burst of 0 still emit one particle; a
            // Burst of 9 emits 10.
            for (Particles* one : known->second->GetAllInChildren<Particles>()) one->Emit(one->Burst + 1);
        });
    }

private:
    static Ref<Object> Build(Name address) {
        auto model = Assets::Load<Template>(address.View());
        if (!model.Succeeded()) return {};
        Object& object = model->Instantiate();
        // Stopped after creation, so that particles come from the explicit Emit calls and not from
        // the emitter playing by itself.
        for (Particles* one : object.GetAllInChildren<Particles>()) one->Stop(true);
        return object;
    }

    // Entries are kept as long as the system, so each template is instantiated at most once.
    std::unordered_map<Name, Ref<Object>> emitters;
};

class PlaySoundBaseOnEnemyTypeSystem final : public System {
public:
    static constexpr auto Order = In<AbilityVisualEffectGroup>;

    PlaySoundBaseOnEnemyTypeSystem(const EnemyTypeBlueprint& types, AudioManager& audio) : types(types), audio(audio) {}

    void OnUpdate() override {
        ForEach<With<PlaySoundBaseOnEnemyType>, Without<EndTimeComponent>>(
            [&](Entity effect, const AffectedTargetComponent& target) {
                const EnemyTag* enemy = world.Find<EnemyTag>(target.Value);
                if (!enemy) return;
                const EnemyTypeRecord* type = types.TryGetValue(enemy->Type.ToString());
                // A type that is missing from the blueprint is logged and ends the work for this
                // effect, including the sound for a critical hit.
                if (!type) return Log::Error("There is no EnemyType {0} to be heard", enemy->Type);
                // Read from the effect itself, whereas TriggerVFXOnHitSystem looks up the hit
                // through the target.
                const auto* details = world.Find<BackPackDealDamageTag>(effect);
                const bool isWeak = details && details->CounterHitResult == CounterHitResult::Weak;
                audio.PlaySound(type->HitSoundEffect, false, isWeak ? 0.6f : 1);
                // Optional: without an outcome the hit sound still plays, just not the critical
                // one on top.
                const auto* outcome = world.Find<DealDamageTag>(effect);
                if (outcome && outcome->IsCritical) audio.PlaySound("crit_hit");
            });
    }

private:
    const EnemyTypeBlueprint& types;
    AudioManager& audio;
};

struct TriggerHideBulletSystem final : System {
    static constexpr auto Order = In<AbilityVisualEffectGroup>;

    void OnUpdate() override {
        ForEach<With<TriggerHideBullet>>([&](const AffectedTargetComponent& target) {
            // Targets without such a view are passed over.
            if (auto* view = FindView<HideBulletOnLand>(world, target.Value)) view->HideBullet();
        });
    }
};

} // namespace

void RegisterHitEffects(SystemList& systems) {
    systems.Add<EmitParticleSystem, PlaySoundBaseOnEnemyTypeSystem, TriggerHideBulletSystem, TriggerVFXOnHitSystem>();
    CombatWords()
        .Add<EmitParticleSystemComponent::_>("EmitParticleSystemComponent+_")
        .Add<MarkWord<PlaySoundBaseOnEnemyType>>("PlaySoundBaseOnEnemyType")
        .Add<MarkWord<TriggerHideBullet>>("TriggerHideBullet")
        .Add<ActionWord<VFXOnHit>>("VFXOnHit+_");
}

} // namespace Game
