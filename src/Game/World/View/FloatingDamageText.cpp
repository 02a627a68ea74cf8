// Numbers over those who are hurt, healed or rewarded. They spring from the head and rise.

#include "Engine/Animation/Ease.h"
#include "Engine/Entities/Transform.h"
#include "Foundation/EntityCore/ViewLink.h"
#include "Game/Rules/Settings/GameSettingManager.h"
#include "Game/World/CommonSystems/Components.h"
#include "Game/World/View/FloatingHealthStatText.h"
#include "Game/World/View/VisualController.h"
#include "Game/World/WorldController/Groups.h"
#include "Kit/Utilities/ObjectPoolManager.h"

namespace Game {

namespace {

// How a kind of text stands among the others.
struct Manner {
    float Size = 1;
    float Rises = 0.55f; // metres
    bool Sums = false;   // blows that follow each other quickly are one number
    bool operator==(const Manner&) const = default;
};
constexpr Manner Blow{.Sums = true}, BlowOnHero{.Size = 1.1f, .Sums = true}, Critical{.Size = 1.5f, .Sums = true},
    Strong{.Size = 1.12f, .Sums = true}, Weak{.Size = 0.78f, .Rises = 0.3f, .Sums = true}, Heal, Reward{.Size = 0.95f},
    Word{.Size = 0.85f};

} // namespace

class ShowFloatingHealthTextSystem final : public System {
public:
    static constexpr auto Order = In<WayfarPresentGroup>;
    static constexpr char FloatingDamageTextAssetPath[] = "FloatingHealthText";

    explicit ShowFloatingHealthTextSystem(const GameSettingManager& settings) : settings(settings) {}

    void OnUpdate() override {
        isOn = settings.IsFloatingTextEnabled();
        if (isOn) {
            ShowBlows();
            ShowHeals();
            ForEach<Without<EndTimeComponent>>(
                [&](const AffectedTargetComponent& target, const StatusEffectTag& effect) {
                    Spring(target.Value, Word, 0,
                           [&](auto& text, float) { text.ShowStatusEffect(effect.StatusEffectName.View()); });
                });
        }
        ForEach<With<WorldTransform>>(
            [&](Entity who, const ShowExpTextComponent& gain, Switch<ShowExpTextComponent> asked) {
                Spring(who, Reward, gain.ExpAmount, [](auto& text, float amount) { text.ShowExp(amount); });
                asked.Off();
            });
        ForEach<With<WorldTransform>>(
            [&](Entity who, const ShowGoldTextComponent& gain, Switch<ShowGoldTextComponent> asked) {
                Spring(who, Reward, static_cast<float>(gain.GoldAmount),
                       [](auto& text, float amount) { text.ShowGold(amount); });
                asked.Off();
            });
        ForEach<With<WorldTransform>>([&](Entity who, const TagComponent& tag, const ShowFloatingDamageRequest& request,
                                          Switch<ShowFloatingDamageRequest> asked) {
            Spring(who, Blow, -request.Damage, [&](auto& text, float amount) { text.Show(tag.Value, amount); });
            asked.Off();
        });
        if (!shown.empty()) Move(Time().Delta);
    }

    void OnDestroy() override {
        for (Number& number : shown) End(number);
    }

private:
    static constexpr float Life = 0.75f; // of the template's timeline
    static constexpr float SumWithin = 0.15f;
    static constexpr size_t Most = 12;

    struct Number {
        Ref<FloatingHealthStatText> View;
        Entity Target;
        Manner How;
        Vector3 From;
        float Amount = 0, Age = 0;
    };

    void ShowBlows() {
        ForEach<Without<EndTimeComponent>>(
            [&](Entity effect, const AffectedTargetComponent& target, const DealDamageTag& blow) {
                const TagComponent* tagged = world.Find<TagComponent>(target.Value);
                const Name tag = tagged ? tagged->Value : Name();
                const auto* details = world.Find<BackPackDealDamageTag>(effect);
                if (details && details->IsBarrierBlocked) {
                    Spring(target.Value, Word, 0, [](auto& text, float) { text.ShowBlocked("Blocked"); });
                } else if (blow.IsMiss) {
                    Spring(target.Value, Word, 0, [](auto& text, float) { text.ShowMiss("Miss"); });
                } else if (blow.IsCritical) {
                    Spring(target.Value, Critical, blow.OutputDamage,
                           [](auto& text, float amount) { text.ShowCritical(amount); });
                } else if (details && details->CounterHitResult != CounterHitResult::Neutral) {
                    const bool isStrong = details->CounterHitResult == CounterHitResult::Strong;
                    Spring(target.Value, isStrong ? Strong : Weak, -blow.OutputDamage, [&](auto& text, float amount) {
                        text.ShowCounterHit(tag, amount, details->CounterType, details->CounterHitResult);
                    });
                } else {
                    Spring(target.Value, world.Has<CharacterTag>(target.Value) ? BlowOnHero : Blow, -blow.OutputDamage,
                           [&](auto& text, float amount) { text.Show(tag, amount); });
                }
            });
    }

    void ShowHeals() {
        ForEach<With<HealingTag>, Without<EndTimeComponent>>(
            [&](const AffectedTargetComponent& target, const Buffer<ModifierAggregatorData>& aggregates) {
                if (WasWhole(target.Value)) return;
                const TagComponent* tag = world.Find<TagComponent>(target.Value);
                for (const ModifierAggregatorData& change : aggregates) {
                    if (change.TargetStat != StatName::Health || !(change.Add > 0)) continue;
                    Spring(target.Value, Heal, change.Add,
                           [&](auto& text, float amount) { text.Show(tag ? tag->Value : Name(), amount); });
                }
            });
    }

    // Who lacked nothing before this frame was not healed.
    bool WasWhole(Entity who) const {
        const auto* changes = world.Find<StatChangeElement>(who);
        const StatHashMap* stats = world.Find<StatHashMap>(who);
        return changes && stats && std::ranges::any_of(*changes, [&](const StatChangeElement& change) {
                   return change.Value.StatName == StatName::Health &&
                          change.Value.OldCurrentValue >= stats->Current(StatName::MaxHealth);
               });
    }

    template<class F> void Spring(Entity target, const Manner& how, float amount, F&& show) {
        const WorldTransform* place = isOn ? world.Find<WorldTransform>(target) : nullptr;
        if (!place) return;
        for (Number& number : shown) {
            if (!how.Sums || number.Target != target || number.How != how || number.Age > SumWithin || !number.View)
                continue;
            show(*number.View, number.Amount += amount);
            number.Age = std::min(number.Age, 0.03f);
            number.View->JumpAgain();
            return;
        }
        if (shown.size() >= Most) {
            End(shown.front());
            shown.erase(shown.begin());
        }
        auto& view = ObjectPoolManager::Instance().Spawn<FloatingHealthStatText>(FloatingDamageTextAssetPath);
        if (plainScale == 0) plainScale = view.Owner().LocalScale().x;
        show(view, amount);
        shown.push_back({view, target, how, HeadOf(target, place->Position()), amount});
        Place(shown.back());
    }

    // Over the health bar, which stands over the figure's head.
    Vector3 HeadOf(Entity target, Vector3 feet) const {
        const VisualController* figure = FindView<VisualController>(world, target);
        if (figure && figure->healthBarView) return figure->healthBarView->Owner().Position() + Vector3{0, 0.3f, 0};
        return feet + Vector3{0, 2, 0};
    }

    void Move(float delta) {
        std::erase_if(shown, [&](Number& number) {
            number.Age += delta;
            const bool isOver = number.Age >= Life || !number.View;
            if (isOver) End(number);
            return isOver;
        });
        for (Number& number : shown) Place(number);
    }

    // Up on the screen: the eye looks down by 45 degrees.
    void Place(const Number& number) const {
        Object& board = number.View->Owner();
        const float rise = number.How.Rises * Evaluate(Ease::OutCubic, Clamp01(number.Age / 0.5f));
        board.SetPosition(number.From + Vector3{0, 0.7071f, 0.7071f} * rise);
        board.SetLocalScale(Vector3::One() * (plainScale * number.How.Size));
        const float tilt = number.How == Critical ? 9 * (1 - Clamp01((number.Age - 0.05f) / 0.15f)) : 0;
        board.SetLocalEuler({45, 0, tilt});
    }
    static void End(Number& number) {
        if (number.View) Recycle(*number.View);
    }

    const GameSettingManager& settings;
    bool isOn = false;
    std::vector<Number> shown;
    float plainScale = 0; // of the template
};

void RegisterFloatingText(SystemList& systems) { systems.Add<ShowFloatingHealthTextSystem>(); }

} // namespace Game
