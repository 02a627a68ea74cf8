// Floating combat text: damage, healing, rewards. The numbers rise from above the target's head.

#include "Engine/Animation/Ease.h"
#include "Engine/Entities/Transform.h"
#include "Foundation/EntityCore/ViewLink.h"
#include "Game/Rules/Settings/GameSettingManager.h"
#include "Game/World/CommonSystems/Components.h"
#include "Game/World/View/FloatingHealthStatText.h"
#include "Game/World/View/VisualController.h"
#include "Game/World/WorldController/Groups.h"
#include "Kit/Localization/StringTables.h"
#include "Kit/Utilities/ObjectPoolManager.h"

namespace Game {

namespace {

// Size and movement of a kind of text.
struct Manner {
    float Size = 1;
    float Rises = 0.55f; // metres
};
// Blows have no entry here: Strike works out their size from the damage.
constexpr Manner Heal{.Size = 0.8f}, Reward{.Size = 0.95f}, Word{.Size = 0.85f};

// Look of a damage number.
struct BlowLook {
    Name Tag; // of the target
    bool IsCritical = false;
    CounterType Kind{};
    CounterHitResult Result = CounterHitResult::Neutral;

    void Show(FloatingHealthStatText& text, float amount) const {
        // Both calls get the same sum, but ShowCounterHit takes it as a negative change.
        if (IsCritical)
            text.ShowCritical(amount);
        else
            text.ShowCounterHit(Tag, -amount, Kind, Result);
    }
};

// Numbers are larger the greater their share of the target's health, most of all for the hero.
float SizeOfBlow(float share, bool isHero) { return share < 0.05f ? 0.7f : share <= 0.15f ? 1 : isHero ? 1.5f : 1.1f; }

} // namespace

// Collects the texts of a frame and animates those on show. Spring takes a view from the pool and
// adds it to `shown`; Strike does the same for damage, but first tries to add the hit to a recent
// number on the same target. Move then ages the entries, recycles the finished ones and places the
// rest.
class ShowFloatingHealthTextSystem final : public System {
public:
    static constexpr auto Order = In<WayfarPresentGroup>;
    static constexpr char FloatingDamageTextAssetPath[] = "FloatingHealthText";

    explicit ShowFloatingHealthTextSystem(const GameSettingManager& settings) : settings(settings) {}

    void OnUpdate() override {
        // Spring reads this too. With the setting off, the requests below are still switched off,
        // so they do not appear late when it is turned on again.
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
                // Switching the request off makes it count once; otherwise the text would spring
                // up again in the next frame.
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
            // Requests carry no details of the blow, so the look is neither critical nor a counter
            // hit.
            Strike(who, {tag.Value}, request.Damage);
            asked.Off();
        });
        if (!shown.empty()) Move(Time().Delta);
    }

    void OnDestroy() override {
        // The views belong to the pool, so they are given back before the list goes.
        for (Number& number : shown) End(number);
    }

private:
    static constexpr float Life = 0.75f;     // of the template's timeline
    static constexpr float SumWithin = 0.4f; // seconds: hits on one target within this time are added up
    // Limit of texts on show; when it is reached, Spring drops the oldest.
    static constexpr size_t Most = 12;

    struct Number {
        Ref<FloatingHealthStatText> View;
        Entity Target;
        Manner How;
        // Fixed when the text appears: it rises from there and does not follow a moving target.
        Vector3 From;
        float Age = 0;
        // Of hits: sum, strongest one (which decides the look), seconds since the first.
        float Amount = 0, Strongest = 0, SinceFirst = 0;
        BlowLook Look{};
    };

    void ShowBlows() {
        ForEach<Without<EndTimeComponent>>([&](Entity effect, const AffectedTargetComponent& target,
                                               const DealDamageTag& blow) {
            const TagComponent* tagged = world.Find<TagComponent>(target.Value);
            const Name tag = tagged ? tagged->Value : Name();
            // Blocked is tested before missed, so a blow with both marks shows as blocked. Blows
            // without these details keep the neutral look.
            const auto* details = world.Find<BackPackDealDamageTag>(effect);
            if (details && details->IsBarrierBlocked) {
                Spring(target.Value, Word, 0, [](auto& text, float) { text.ShowBlocked(Localized("hit_blocked")); });
            } else if (blow.IsMiss) {
                Spring(target.Value, Word, 0, [](auto& text, float) { text.ShowMiss(Localized("hit_missed")); });
            } else {
                BlowLook look{tag, blow.IsCritical};
                if (details) look.Kind = details->CounterType, look.Result = details->CounterHitResult;
                Strike(target.Value, look, blow.OutputDamage);
            }
        });
    }

    void ShowHeals() {
        ForEach<With<HealingTag>, Without<EndTimeComponent>>(
            [&](const AffectedTargetComponent& target, const Buffer<ModifierAggregatorData>& aggregates) {
                const float lacked = LackedBefore(target.Value);
                // A target at full health gets no healing text.
                if (lacked <= 0) return;
                const TagComponent* tag = world.Find<TagComponent>(target.Value);
                for (const ModifierAggregatorData& change : aggregates) {
                    // Written as a negation so that NaN is skipped along with zero and losses.
                    if (change.TargetStat != StatName::Health || !(change.Add > 0)) continue;
                    Spring(target.Value, Heal, std::min(change.Add, lacked),
                           [&](auto& text, float amount) { text.Show(tag ? tag->Value : Name(), amount); });
                }
            });
    }

    // Health that was missing before this frame: healing shows no more than that.
    float LackedBefore(Entity who) const {
        const auto* changes = world.Find<StatChangeElement>(who);
        const StatHashMap* stats = world.Find<StatHashMap>(who);
        // The maximum stands for "unknown": without stats or a recorded health change, healing is
        // shown in full.
        float lacked = std::numeric_limits<float>::max();
        if (!changes || !stats) return lacked;
        for (const StatChangeElement& change : *changes) {
            if (change.Value.StatName == StatName::Health)
                lacked = std::min(lacked, stats->Current(StatName::MaxHealth) - change.Value.OldCurrentValue);
        }
        return lacked;
    }

    void Strike(Entity target, const BlowLook& look, float damage) {
        // Words, heals and rewards keep Amount at 0, so hits never merge into them. The window
        // runs from the first hit: after hits at 0 and 0.3 s, one at 0.5 s starts a new number.
        auto found = std::ranges::find_if(shown, [&](const Number& number) {
            return number.Target == target && number.Amount > 0 && number.SinceFirst <= SumWithin && number.View;
        });
        // The pointer leads into `shown` and holds until the vector next grows or shrinks. The
        // callback is empty because the text is written below, once sum and look are known.
        Number* number = found != shown.end() ? &*found : Spring(target, {}, damage, [](auto&, float) {});
        if (!number) return;
        if (number->Amount > 0) {
            // A further hit replays the rise and extends the life, but leaves SinceFirst alone, or
            // a quick series would never end its number.
            number->Age = std::min(number->Age, 0.03f);
            number->View->JumpAgain();
        }
        number->Amount += damage;
        // A critical 30 followed by a plain 20 shows 50 in the critical look. Of equal hits, the
        // later one decides.
        if (damage >= number->Strongest) number->Strongest = damage, number->Look = look;
        // The text sits at the target, while health and the hero's tag are read from the entity
        // that the proxy resolves to.
        const Entity body = TargetOwnerProxy::Resolve(world, target);
        const StatHashMap* stats = world.Find<StatHashMap>(body);
        const float most = stats ? stats->Current(StatName::MaxHealth) : 0;
        // The share is that of the sum, so a number can grow with each hit: 40 of 1000 gives size
        // 0.7, 120 gives 1. Unknown health counts as a share of 0.1, which is size 1.
        number->How.Size = SizeOfBlow(most > 0 ? number->Amount / most : 0.1f, world.Has<CharacterTag>(body));
        number->Look.Show(*number->View, number->Amount);
        // Comes last because it uses the size and look set above.
        Place(*number);
    }

    // Null when nothing is shown.
    template<class F> Number* Spring(Entity target, const Manner& how, float amount, F&& show) {
        // Nothing springs up with the setting off or from a target without a position; callers
        // must expect null.
        const WorldTransform* place = isOn ? world.Find<WorldTransform>(target) : nullptr;
        if (!place) return nullptr;
        if (shown.size() >= Most) {
            // New texts are added at the back, so the front is the oldest. Its view is recycled
            // before the entry goes.
            End(shown.front());
            shown.erase(shown.begin());
        }
        auto& view = ObjectPoolManager::Instance().Spawn<FloatingHealthStatText>(FloatingDamageTextAssetPath);
        // Read once, before Place scales a view for the first time. Pooled views may come back
        // scaled, and reading them again would multiply the sizes.
        if (plainScale == 0) plainScale = view.Owner().LocalScale().x;
        show(view, amount);
        shown.push_back({view, target, how, HeadOf(target, place->Position())});
        Place(shown.back());
        return &shown.back();
    }

    // Above the health bar.
    Vector3 HeadOf(Entity target, Vector3 feet) const {
        const VisualController* figure = FindView<VisualController>(world, target);
        const Vector3 aside{AsideOfHero(target, feet), 0, 0};
        // With a health bar the text starts 0.3 m above it; other targets use 2 m above their
        // feet.
        if (figure && figure->healthBarView)
            return figure->healthBarView->Owner().Position() + Vector3{0, 0.3f, 0} + aside;
        return feet + Vector3{0, 2, 0} + aside;
    }

    // Numbers of enemies close to the hero move outwards, so that only his own are above his head.
    float AsideOfHero(Entity target, Vector3 feet) const {
        const Entity hero = world.SingleOrNone<With<CharacterTag>>();
        // The hero gets no shift from himself, and without a hero there is none for anyone.
        const auto* place = hero == target ? nullptr : world.Find<WorldTransform>(hero);
        if (!place || Length(feet - place->Position()) > 2.5f) return 0;
        const float apart = feet.x - place->Position().x;
        // Pushes the number to about 1.5 m from the hero, by 1.1 m at most. An enemy 0.5 m to the
        // right gets 1 m more, one 1 m to the left gets -0.5, and from 1.5 m on nothing is added.
        return std::copysign(std::clamp(1.5f - std::abs(apart), 0.f, 1.1f), apart);
    }

    void Move(float delta) {
        std::erase_if(shown, [&](Number& number) {
            number.Age += delta;
            number.SinceFirst += delta;
            // Entries whose view is gone are dropped here, since Place uses the view without a
            // test.
            const bool isOver = number.Age >= Life || !number.View;
            if (isOver) End(number);
            return isOver;
        });
        for (Number& number : shown) Place(number);
    }

    // Upwards on the screen: the camera looks down by 45 degrees.
    void Place(const Number& number) const {
        Object& board = number.View->Owner();
        // The rise slows down and ends after 0.5 s; the text then rests until its life is over.
        const float rise = number.How.Rises * Evaluate(Ease::OutCubic, Clamp01(number.Age / 0.5f));
        board.SetPosition(number.From + Vector3{0, 0.7071f, 0.7071f} * rise);
        board.SetLocalScale(Vector3::One() * (plainScale * number.How.Size));
        // Critical numbers start tilted by 9 degrees, hold that for 0.05 s and are upright at 0.2
        // s; at 0.125 s the tilt is 4.5. A merged hit sets the age back and so tilts them again.
        const float tilt = number.Look.IsCritical ? 9 * (1 - Clamp01((number.Age - 0.05f) / 0.15f)) : 0;
        board.SetLocalEuler({45, 0, tilt});
    }
    static void End(Number& number) {
        // Gives back the view alone; removing the entry from `shown` is up to the caller.
        if (number.View) Recycle(*number.View);
    }

    // Held by reference, so the settings must outlive the system.
    const GameSettingManager& settings;
    bool isOn = false;
    std::vector<Number> shown;
    float plainScale = 0; // scale of the template
};

void RegisterFloatingText(SystemList& systems) { systems.Add<ShowFloatingHealthTextSystem>(); }

} // namespace Game
