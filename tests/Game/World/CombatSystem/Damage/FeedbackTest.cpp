// Feedback of hits: effects, sounds, vibration, camera.

#include "Engine/Base/Clock.h"
#include "Engine/Entities/Transform.h"
#include "Engine/Services/Device.h"
#include "Foundation/EntityCore/ViewAssets.h"
#include "Foundation/EntityCore/ViewLink.h"
#include "Foundation/REDIzar/CasterSystems/Components.h"
#include "Game/Rules/Settings/GameSettingManager.h"
#include "Game/Rules/UserData/UserDataManager.h"
#include "Game/World/View/BlindMask.h"
#include "Game/World/View/CameraController.h"
#include "Game/World/View/EffectViews.h"
#include "Game/World/View/EnemyVisual.h"
#include "Game/World/View/FloatingHealthStatText.h"
#include "Game/World/View/MonsterModifierVisual.h"
#include "Game/World/View/VisualController.h"
#include "Kit/Localization/StringTables.h"

#include "Engine/Scene/Scene.h"

#include "DamageFixture.h"

namespace Game {
namespace {

// Adds figures with views to the damage fixture, and readings of what hits have put on the screen.
// The readings search the world or the scene anew at each call, so a test lets frames pass first
// and compares afterwards.
struct FeedbackTest : DamageTest {
    // Addresses of the views that hits have created.
    std::vector<Name> Effects() {
        std::vector<Name> all;
        // The owner component keeps figures out of the list: they have a view address too, but
        // Figure gives them no such owner.
        World().ForEach<With<ActivatedStateEntityOwner>>(
            [&](const AddressablePathComponent& view) { all.push_back(view.Value); });
        return all;
    }
    // Reads the scene and not the world, so a number counts for as long as its text object exists,
    // even if the blow is already destroyed.
    std::vector<std::string> Texts() {
        std::vector<std::string> all;
        for (auto* text : Scene::FindComponents<FloatingHealthStatText>()) all.push_back(text->tmpText->Value);
        return all;
    }
    Entity Figure(Name view = "Enemy_Slime") {
        Entity who = Unit({{StatName::Health, 100}, {StatName::MaxHealth, 100}});
        World().Add(who, AddressablePathComponent{view});
        // The view appears only after the address has been seen by the systems. Callers use
        // FindView right after this, so the frames must pass here.
        Frames(2);
        return who;
    }
    // The warning area of an attack: a cone.
    Entity Warning(float seconds) {
        Entity sign = Figure("Danger");
        // Added after the two frames in Figure, so the given seconds start to count when this
        // method returns.
        World().Add(sign, Duration{seconds, seconds});
        // The converter only writes into the command buffer. The sign has no size or angle until
        // Play is called.
        CommandBuffer commands(World());
        EntityConverter::ConvertJsonToComponentsData(
            R"([{"$type":"WayfarWorld.CombatSystem.AbilitySystemExtension.Components.IndicatorSize+_, Game.Scripts","X":3.6,"Y":3.6,"IsCircle":true,"Angle":110,"EaseType":"Linear"}])")
            [0]
                ->Convert(commands, sign);
        commands.Play();
        return sign;
    }
    // Number of abilities with this id on all weapons.
    int CountAbilities(Name id) {
        int count = 0;
        World().ForEach<With<WeaponInfo>>([&](const Buffer<AbilityContainerElement>& abilities) {
            // Entries are counted, not weapons: an ability that stands twice on one weapon counts
            // as two. That lets the tests notice a gift made twice.
            count += static_cast<int>(std::ranges::count(abilities, id, &AbilityContainerElement::AbilityId));
        });
        return count;
    }
};

// A suite of its own, because its base brings the cameras whose shaking is measured below.
struct BeatenTest : SeenWorldsTest {};

} // namespace

TEST_F(FeedbackTest, ABlowShowsAStarAndItsNumber) {
    Entity enemy = Figure();
    World().Add(enemy, EnemyTag{"Slime", 1, "Fleshy"});
    // The fraction is cut off and not rounded: 12.7 must show as 12.
    Entity blow = Strike(NoEntity, enemy, 12.7f);
    Entity star = Effect(NoEntity, enemy, "VFXOnHit+_", ",\"IsShowCritical\":true");
    Frames(1);
    EXPECT_EQ(Texts(), std::vector<std::string>{"12"});
    // Blow and star go before the effects are looked at. The view they caused must outlive them
    // and end by itself within the next 70 frames.
    World().Destroy(blow);
    World().Destroy(star);
    Frames(2);
    EXPECT_EQ(Effects(), std::vector<Name>{"Fx_Hit"});
    EXPECT_GT(FindView<VisualController>(World(), enemy)->skeletonAnimation->Flash.a, 0);
    Frames(70);
    EXPECT_TRUE(Effects().empty());
    EXPECT_TRUE(Texts().empty());

    // The same figure is used again after its screen is empty, so a text found below could only
    // come from the new blow.
    Get<GameSettingManager>().UpdateFloatingTextValue(false);
    blow = Strike(NoEntity, enemy, 5);
    Frames(1);
    EXPECT_TRUE(Texts().empty()) << "the player does not want them";
    World().Destroy(blow);
}

// A weak weapon type shows only dust.
TEST_F(FeedbackTest, ABlowShowsTheKindOfItsWeapon) {
    struct {
        CounterType Kind;
        float Multiplier;
        // Expected addresses in alphabetical order. A multiplier of 1 or above shows the hit and
        // its type; 0.8 shows only the weak hit, without a type.
        std::vector<Name> Shown;
    } cases[] = {{CounterType::Blast, 1.3f, {"Fx_Hit", "Type_Blast"}},
                 {CounterType::Magic, 1, {"Fx_Hit", "Type_Magic"}},
                 {CounterType::Slash, 0.8f, {"Fx_Hit_Weak"}}};
    for (auto& one : cases) {
        Entity enemy = Figure(), weapon = World().Create(WeaponInfo{.CounterType = one.Kind});
        World().Add(enemy, EnemyTag{"Slime", 1, "Fleshy"});
        // The multiplier is found by the word "Fleshy", which must be the same here and in the
        // enemy's tag.
        World().Ensure<WeaponCounterInfo>(weapon).push_back({"Fleshy", one.Multiplier});
        Entity blow = Strike(weapon, enemy, 10), star = Effect(weapon, enemy, "VFXOnHit+_");
        Frames(1);
        World().Destroy(blow);
        World().Destroy(star);
        Frames(2);
        std::vector<Name> shown = Effects();
        // Sorted so that the comparison doesn't depend on the order in which the world lists its
        // entities.
        std::ranges::sort(shown, {}, [](Name name) { return name.View(); });
        EXPECT_EQ(shown, one.Shown);
        // Long enough for the effects to vanish. Otherwise the next case would find them in its
        // own list.
        Frames(70);
    }
}

// Periodic damage gives feedback only when it is applied: twice a second.
TEST_F(FeedbackTest, WhatHurtsAgainAndAgainRestsInBetween) {
    Entity hero = AddHero();
    Entity burn = Strike(NoEntity, hero, 1);
    // Turns the single blow into a lasting one: the instant mark goes, and a period of half a
    // second within a duration of nine takes its place. The period's end starts switched off, so
    // nothing is applied at once.
    World().Remove<InstantEffect>(burn);
    World().Add(burn, PeriodEffect{}, DurationEffect{}, Duration{9, 9});
    World().AddSwitched(burn, EndTimeComponent{.AmountTime = 0.5f}, false);
    CommandBuffer commands(World());
    EntityConverter::ConvertJsonToComponentsData(
        R"([{"$type":"WayfarWorld.CombatSystem.AbilitySystemExtension.Components.VFXOnHit+_, Game.Scripts"}])")[0]
        ->Convert(commands, burn);
    commands.Play();
    auto& hand = Get<LocalHaptics>();
    // Only the difference counts, so vibrations from before don't matter.
    const int felt = hand.Count;
    // At sixty frames to the second this is a little over one second, so the damage falls due at
    // 0.5 and at 1.0. Feedback in every frame would give about 65 instead of 2.
    Frames(65);
    EXPECT_EQ(hand.Count - felt, 2);
    // The effect of the first application is still visible when the second appears, hence two
    // equal entries.
    EXPECT_EQ(Effects(), std::vector<Name>(2, "Fx_Hit"));
}

// All converters of this module are registered.
TEST_F(FeedbackTest, TablesKnowAllWordsOfBlows) {
    for (std::string_view word : {"BackPackDamageStatModifierEntityAuthoring",
                                  "BlindComponent",
                                  "ChangeTimeScaleComponent+_",
                                  "ConvertStackStatToHealComponent+_",
                                  "DurationEffectControlByAffectedTargetStat+_",
                                  "DurationEffectControlByCasterStat+_",
                                  "EmitParticleSystemComponent+_",
                                  "HideHealthBarComponent",
                                  "IndicatorSize+_",
                                  "LifeTimeBaseOnStat+_",
                                  "LifeTimeChangeBaseOnStat+_",
                                  "LowHpStatBoostAuthoring",
                                  "ManualChangeCameraStateComponent+_",
                                  "MarkMonsterBarrier+_",
                                  "MonsterModifierVisualComponent+_",
                                  "MonsterUndyingGuard+_",
                                  "PassStatFromAffectedTarget+_",
                                  "PassStatFromCaster+_",
                                  "PlaySoundBaseOnEnemyType",
                                  "ReflectDamageTag+_",
                                  "RemoveAllStatusEffectByNameComponent+_",
                                  "RemoveBlindComponent",
                                  "RemoveRandomStatusEffectComponentAuthoring",
                                  "ResetDamageStatistic",
                                  "StartMonsterBarrierClosingVisual+_",
                                  "StatusEffectComponentAuthoring",
                                  "StatusEffectTag+_",
                                  "StunComponent",
                                  "TriggerByStatusEffect+_",
                                  "TriggerCameraShake+_",
                                  "TriggerHaptic+_",
                                  "TriggerHideBullet",
                                  "TriggerOnLethalDamage+_",
                                  "TriggerSpineAnimation+_",
                                  "TriggerTimelineSpineAnimation+_",
                                  "VFXOnHit+_"}) {
        // Conversion alone is checked. No frame follows, so it doesn't matter that the effects
        // have neither caster nor target.
        EXPECT_NO_THROW(Effect(NoEntity, NoEntity, word)) << word;
    }
    // The time scale belongs to the whole process and would outlast this test, so it is set back.
    Clock::SetTimeScale(1);
}

// Damage numbers of one frame are merged: sum, and style of the strongest hit.
TEST_F(FeedbackTest, BlowsThatFollowEachOtherAreOneNumber) {
    Entity enemy = Figure();
    struct {
        float Damage;
        bool IsCritical;
        const char* Text;
        float Size;
    } blows[] = {{3, false, "3", 0.7f}, {6, true, "9", 1}, {4, false, "13", 1}, {20, false, "33", 1.1f}};
    float plain = 0;
    for (auto& blow : blows) {
        // The blow enters through the commands of the end of the simulation and not directly, so
        // the systems meet it at that point of the frame.
        World().CommandsAt<EndSimulation>().Create(AffectedTargetComponent{enemy},
                                                   DealDamageTag{blow.IsCritical, false, blow.Damage});
        Frames(1);
        // Removes the finished blow so that it isn't added to the sum again. The merging has to
        // bridge the three frames from one blow to the next.
        World().ForEach<With<AffectedTargetComponent>>(
            [&](Entity done, const DealDamageTag&) { World().Destroy(done); });
        Frames(2);
        ASSERT_EQ(Texts(), std::vector<std::string>{blow.Text});
        auto* text = Scene::FindComponent<FloatingHealthStatText>();
        const float size = text->Owner().LocalScale().x;
        // The first number is known to have size 0.7, which gives the scale of size 1. The
        // comparisons below then hold whatever scale the prefab has.
        if (plain == 0) plain = size / 0.7f;
        EXPECT_NEAR(size / plain, blow.Size, 0.01f) << blow.Text;
        // The mark of a critical hit stays on for the sum 13, since the critical 6 is still the
        // strongest, and goes off at 33, since the 20 was not critical.
        EXPECT_EQ(text->crit->IsSetActive(), blow.Damage == 6 || blow.Damage == 4) << "as the strongest";
    }
    // After this pause the old number is still on the screen but takes no more damage in, so the 2
    // opens a second text.
    Frames(30);
    World().Create(AffectedTargetComponent{enemy}, DealDamageTag{false, false, 2});
    Frames(1);
    EXPECT_EQ(Texts().size(), 2) << "the next one is another";
}

TEST_F(FeedbackTest, WhatTheHeroLosesStandsAloneOverHisHead) {
    const Entity hero = Figure("Arthur"), enemy = Figure();
    World().Add(hero, CharacterTag{});
    // The enemy stands to the left of the hero. His number must move further out, past -1.3, while
    // the hero's stays at x 0 over his head.
    World().Edit<LocalTransform>(enemy).Position = {-0.6f, 0, 0};
    Frames(2);
    std::map<Entity, Vector3> places;
    std::map<Entity, float> sizes;
    for (Entity struck : {hero, enemy}) {
        // Both lose the same 40, so a difference in size can only come from who was struck.
        const Entity blow = World().Create(AffectedTargetComponent{struck}, DealDamageTag{false, false, 40});
        Frames(1);
        World().Destroy(blow);
        const Object& number = Scene::FindComponent<FloatingHealthStatText>()->Owner();
        places[struck] = number.Position();
        sizes[struck] = number.LocalScale().x;
        // The number must be gone before the next round, because FindComponent would otherwise
        // return the old one.
        Frames(60);
    }
    EXPECT_NEAR(places[hero].x, 0, 0.01f);
    EXPECT_LT(places[enemy].x, -1.3f);
    EXPECT_GT(sizes[hero], sizes[enemy] * 1.3f);
}

TEST_F(FeedbackTest, NobodyIsHealedOfMoreThanHeLacks) {
    const Entity puddle = AddEnemy("Slime");
    Frames(2);
    // Leaves exactly 5 points of room below the maximum.
    World().Edit<StatHashMap>(puddle).SetStatValue(StatName::Health, Stat(puddle, StatName::MaxHealth) - 5);
    Frames(2);
    World().Create(CasterComponent{puddle}, AffectedTargetComponent{puddle}, InstantEffect{}, HealingTag{},
                   Buffer<ModifierAggregatorData>{{StatName::Health, 9999}});
    Frames(5);
    EXPECT_EQ(Stat(puddle, StatName::Health), Stat(puddle, StatName::MaxHealth));
    // The number shows what was really gained, 5, and not the 9999 that were offered.
    EXPECT_EQ(Texts(), std::vector<std::string>{"5"});
}

TEST_F(FeedbackTest, WordsAreInThePlayersLanguage) {
    const Entity puddle = Figure();
    // Language 0 comes last on purpose: it stays selected, and the word for blindness below is
    // expected in it.
    for (auto [language, expected] : {std::pair(1, "Trượt"), {0, "Miss"}}) {
        StringTables::Select(language);
        World().Create(AffectedTargetComponent{puddle}, DealDamageTag{.IsMiss = true}, Duration{});
        Frames(1);
        // In the second round the first word may still hang there, so only the last text is
        // compared.
        EXPECT_EQ(Texts().back(), expected);
    }
    // Made by hand, without a blow in the world, so it also has to be destroyed by hand at the
    // end.
    auto& text = Instantiate<FloatingHealthStatText>("FloatingHealthText");
    text.ShowStatusEffect("blind");
    EXPECT_EQ(text.tmpText->Value, "Blinded");
    text.Owner().Destroy();
}

TEST_F(FeedbackTest, NumbersSayWhatTheyMean) {
    auto& text = Instantiate<FloatingHealthStatText>("FloatingHealthText");
    struct {
        float Value;
        // From 1 upwards the fraction is cut towards zero, so -12.7 gives -12 and not -13. Below 1
        // one decimal stays, so that half a point doesn't read as 0. Negative zero loses its sign.
        std::string_view Shown;
    } cases[] = {{999.9f, "999"}, {-12.7f, "-12"}, {0.5f, "0.5"}, {-0.f, "0.0"}};
    for (auto& one : cases) EXPECT_EQ(FloatingHealthStatText::GetValueString(one.Value), one.Shown);
    text.ShowCounterHit("Enemy", -24, CounterType::Magic, CounterHitResult::Strong);
    EXPECT_EQ(text.tmpText->Value, "24<size=60%><sprite name=\"power_up\">");
    EXPECT_TRUE(text.counterTypeIcon->Owner().IsSetActive());
    // The same text object is used again, so the neutral hit must also clear away the sign that
    // the strong one added.
    text.ShowCounterHit("Enemy", -24, CounterType::Magic, CounterHitResult::Neutral);
    EXPECT_EQ(text.tmpText->Value, "24");
    // The minus is dropped for an enemy but kept for a character; the value passed in is the same.
    text.Show("Character", -24);
    EXPECT_EQ(text.tmpText->Value, "-24") << "only he loses";
    text.Show("Enemy", -24);
    // A copy, so the next call to Show can't change the colour it is compared with.
    const Color hurt = text.tmpText->Color;
    text.Show("Enemy", 5);
    EXPECT_EQ(text.tmpText->Value, "5");
    EXPECT_NE(text.tmpText->Color, hurt) << "healing has a colour of its own";
    text.Owner().Destroy();
}

TEST_F(FeedbackTest, TheGroundWarnsAndTheHandFeelsIt) {
    Entity sign = Warning(2);
    Frames(30);
    const DangerSign& danger = *FindView<IndicatorView>(World(), sign)->sign;
    EXPECT_EQ(danger.Shape, EDangerShape::Cone);
    // The reach is half of the given size: 3.6 / 2 = 1.8.
    EXPECT_EQ(danger.Reach, 1.8f);
    EXPECT_TRUE(danger.IsWarning());

    auto& hand = Get<LocalHaptics>();
    Effect(NoEntity, sign, "TriggerHaptic+_", ",\"PresetId\":\"boss\"");
    Frames(1);
    EXPECT_EQ(hand.Last.Seconds, 0.4f);
    // The vibration effect is still in the world when the setting changes. The count must stand
    // still from then on.
    Get<GameSettingManager>().UpdateVibrationValue(false);
    const int felt = hand.Count;
    Frames(1);
    EXPECT_EQ(hand.Count, felt);

    Effect(NoEntity, sign, "ChangeTimeScaleComponent+_", ",\"Value\":0.5");
    Frames(1);
    EXPECT_EQ(Clock::TimeScale(), 0.5f);
    // Set back at once, since a slowed clock would carry over into the tests that follow.
    Clock::SetTimeScale(1);
}

// Warning areas are still visible after a pause.
TEST_F(FeedbackTest, AWarningWaitsWhileTheGameIsPaused) {
    Entity sign = Warning(1);
    Frames(10);
    const DangerSign& danger = *FindView<IndicatorView>(World(), sign)->sign;
    RequestGameState(World(), "Pause");
    // The pause lasts two seconds, twice the whole warning. If its time ran on, the sign would be
    // over long before the check.
    Frames(120);
    EXPECT_TRUE(danger.IsWarning());
    RequestGameState(World(), "InBattle");
    // Together with the 10 frames before the pause this makes 70, just past the one second of the
    // warning.
    Frames(60);
    EXPECT_FALSE(danger.IsWarning());
}

TEST_F(FeedbackTest, APowerIsSeenUntilTheLastOneThatShowsItEnds) {
    Entity snail = Figure("Enemy_Worm_Snail");
    auto* barrier = FindView<MonsterModifierVisualController>(World(), snail)->TryGetVisual<BarrierModifierVisual>();
    Entity first =
        Effect(snail, snail, "MonsterModifierVisualComponent+_", ",\"ModifierId\":\"MonsterBarrierAbility\"");
    // A second effect with the same modifier, so that ending one of them can be told apart from
    // ending both.
    Entity second =
        Effect(snail, snail, "MonsterModifierVisualComponent+_", ",\"ModifierId\":\"MonsterBarrierAbility\"");
    Frames(1);
    EXPECT_TRUE(barrier->activeVisual->IsActive());
    World().Destroy(first);
    Frames(1);
    EXPECT_TRUE(barrier->IsVisualActive);
    // The closing starts while the second effect still holds the barrier up. The check comes one
    // frame later, before that effect is destroyed.
    Effect(snail, snail, "StartMonsterBarrierClosingVisual+_");
    Frames(1);
    EXPECT_TRUE(barrier->closingVisual->IsActive()) << "it lasts for no time at all";
    World().Destroy(second);
    Frames(1);
    EXPECT_FALSE(barrier->IsVisualActive);
}

TEST_F(FeedbackTest, WhoIsStunnedOrShieldedLooksLikeIt) {
    Entity slime = Figure();
    const Object& view = FindView<VisualController>(World(), slime)->Owner();
    // A part that doesn't exist counts as not shown, so the check works whether the view creates
    // its parts late or only hides them.
    auto has = [&](std::string_view name) {
        const Object* found = view.Find(name);
        return found && found->IsActive();
    };
    Entity stun = Effect(slime, slime, "StunComponent");
    // 0.2 seconds are 12 frames. The stun shows after 1 frame and must be gone after 21.
    World().Add(stun, Duration{0.2f, 0.2f});
    World().Edit<StatHashMap>(slime).Add(StatName::Shield, 5);
    Frames(1);
    EXPECT_TRUE(has("State_Stun"));
    EXPECT_TRUE(has("State_Shield"));
    Frames(20);
    EXPECT_FALSE(has("State_Stun"));
    EXPECT_TRUE(has("State_Shield"));
    // The shield has no duration: it shows for as long as the stat is above zero, and setting the
    // stat to 0 hides it by the next frame.
    World().Edit<StatHashMap>(slime).SetStatValue(StatName::Shield, 0);
    Frames(1);
    EXPECT_FALSE(has("State_Shield"));
}

TEST_F(FeedbackTest, TheDarkClosesInAndOpens) {
    Entity moth = Unit({});
    Effect(moth, moth, "BlindComponent");
    Frames(1);
    auto* mask = Scene::FindComponent<BlindMask>();
    ASSERT_TRUE(mask);
    // The mask must stay closed without a new effect, so it is looked at again half a second
    // later.
    Frames(30);
    EXPECT_TRUE(mask->Owner().IsActive());
    // The effect that blinded is still alive here. The opening comes from this second effect and
    // needs some frames, so the mask isn't checked at once.
    Effect(moth, moth, "RemoveBlindComponent");
    Frames(30);
    EXPECT_FALSE(mask->Owner().IsActive());
}

// Blindness also ends when a change of the pack removes the ability that caused it.
TEST_F(FeedbackTest, TheDarkOpensWhenNobodyIsLeftToOpenIt) {
    Entity hero = AddHero();
    Frames(5);
    World().Ensure<RequestAddOrUpgradeAbility>(hero).emplace_back("DustyEyes", 1);
    // The new ability needs stacks of dust on the hero before it darkens the screen; four are
    // given at once instead of being gathered in play.
    World().Add(hero, Buffer<StackCountComponent>{{NoEntity, "dust", 4}});
    // Searches again at every call, because the mask may not exist before the first blindness.
    auto isDark = [] {
        auto* mask = Scene::FindComponent<BlindMask>();
        return mask && mask->Owner().IsActive();
    };
    // Without this stop the last check would pass trivially if the screen had never been dark.
    ASSERT_TRUE(Comes(isDark));
    Get<UserDataManager>().RecalculateHeroAndWeaponStat();
    EXPECT_TRUE(Comes([&] { return !isDark(); }));
}

TEST_F(FeedbackTest, HealthComesBackWithoutABlow) {
    Entity sick = Unit({{StatName::Health, 20}, {StatName::MaxHealth, 100}});
    World().Add(sick, Buffer<StackCountComponent>{{NoEntity, "Tea", 60}});
    // 60 stacks would lift health from 20 to 80, but the gain is limited to half of the maximum of
    // 100, so it ends at 70.
    Entity heal = Effect(sick, sick, "ConvertStackStatToHealComponent+_", ",\"StatusEffectName\":\"Tea\"");
    World().Add(heal, HealingTag{}, InstantEffect{});
    Frames(1);
    World().Destroy(heal);
    EXPECT_EQ(Stat(sick, StatName::Health), 70) << "never more than half of the whole";

    Entity gnome = Unit({{StatName::Health, 50}, {StatName::MaxHealth, 50}, {StatName::Regen, 1}});
    World().Add(gnome, TeamOwnerId{2});
    World().Create(AbilityId{"GnomeHeal"}, CasterComponent{gnome});
    // The sick one becomes an enemy and the gnome's teammate only now, after his health has been
    // checked. The healing needs both.
    for (Entity who : {gnome, sick}) World().Add(who, EnemyTag{"Somebody"}, TeamOwnerId{2});
    Frames(2);
    EXPECT_EQ(Stat(sick, StatName::Health), 80);
    // One second without a second portion: the gnome's healing pauses for longer than that.
    Frames(60);
    EXPECT_EQ(Stat(sick, StatName::Health), 80) << "the gnome rests";

    Entity hero = Unit({{StatName::Health, 50}, {StatName::MaxHealth, 50}, {StatName::Regen, 1}});
    // Same team and same regeneration as the gnome, but without the mark of an enemy, so the sick
    // one's health must stay as it is.
    World().Add(hero, TeamOwnerId{2});
    World().Create(AbilityId{"RegenFullHealthAbility"}, CasterComponent{hero});
    Frames(2);
    EXPECT_EQ(Stat(sick, StatName::Health), 80) << "only enemies mend their friends";
}

TEST_F(FeedbackTest, StaminaKeepsToItsMaximum) {
    Entity runner = Unit({{StatName::Stamina, 50}, {StatName::MaxStamina, 100}});
    Frames(2);
    // Writes past the maximum directly, which the map itself allows. The value is brought back to
    // 100 in the next frame.
    World().Edit<StatHashMap>(runner).SetStatValue(StatName::Stamina, 130);
    Frames(1);
    EXPECT_EQ(Stat(runner, StatName::Stamina), 100);
}

TEST_F(FeedbackTest, LowHealthGivesTheWeaponsMore) {
    Entity hero = AddHero();
    Frames(5);
    Entity watch = Effect(hero, hero, "LowHpStatBoostAuthoring", ",\"BuffAbilityId\":\"QuickHands\"");
    Frames(5);
    // Makes sure the ability isn't there at full health, so the later count can only come from the
    // drop to 10.
    EXPECT_EQ(CountAbilities("QuickHands"), 0);
    World().Edit<StatHashMap>(hero).SetStatValue(StatName::Health, 10);
    Frames(6);
    EXPECT_GT(CountAbilities("QuickHands"), 0);
    // The effect outlives the hero it watches. It must notice that he is gone and fall back to
    // inactive instead of keeping its last state.
    World().Destroy(hero);
    Frames(3);
    EXPECT_FALSE(World().Get<LowHpStatBoost>(watch).IsActive);
}

TEST_F(FeedbackTest, LowHealthCountsForWeaponsInFlight) {
    Entity hero = AddHero();
    Frames(5);
    // Weapons in flight have left their parent, so a search through the children of the holder
    // wouldn't find them.
    World().ForEach<With<WeaponInfo>>([&](Entity weapon) { World().Remove<Parent>(weapon); });
    // Puts a child that is no weapon into the holder. The boost must neither stop at it nor take
    // it for a weapon.
    World().Create(LocalTransform{}, WorldTransform{}, Parent{World().Get<WeaponHolderComponent>(hero).Value});
    Frames(2);
    Effect(hero, hero, "LowHpStatBoostAuthoring", ",\"BuffAbilityId\":\"QuickHands\"");
    World().Edit<StatHashMap>(hero).SetStatValue(StatName::Health, 10);
    Frames(6);
    EXPECT_EQ(CountAbilities("QuickHands"), 1);
}

TEST_F(FeedbackTest, WhatLowHealthGivesGoesWithTheThing) {
    Entity hero = AddHero();
    Frames(5);
    Entity gloves = Effect(hero, hero, "LowHpStatBoostAuthoring", ",\"BuffAbilityId\":\"QuickHands\"");
    World().Edit<StatHashMap>(hero).SetStatValue(StatName::Health, 10);
    Frames(6);
    // Replaces the weapons while health is still low. The new ones must receive the ability, and
    // once only.
    Get<UserDataManager>().RestoreWeapon();
    Frames(6);
    EXPECT_EQ(CountAbilities("QuickHands"), 1) << "new weapons have it, too";
    // Health stays at 10, so the ability leaves because its source is gone, not because the hero
    // has recovered.
    World().Destroy(gloves);
    Frames(6);
    EXPECT_EQ(CountAbilities("QuickHands"), 0);
}

TEST_F(BeatenTest, TheGreaterTheEnemyTheHeavierHisFall) {
    // Three ranks of enemies: the first falls without a trace, the second shakes the camera, the
    // third shakes it and also slows time to 0.3.
    struct {
        std::string Id;
        bool Shakes;
        float TimeScale;
    } cases[] = {{"Slime", false, 1}, {"SergeantAnvil", true, 1}, {"BrambleKing", true, 0.3f}};
    for (auto& one : cases) {
        Entity enemy = AddEnemy(one.Id);
        Frames(3);
        World().Edit<StatHashMap>(enemy).SetStatValue(StatName::Health, 0);
        // Looks right after the enemy has vanished, while shaking and slow motion are still under
        // way.
        ASSERT_TRUE(Comes([&] { return !World().Exists(enemy); }));
        const VirtualCamera* eye = cameras->Get<CameraController>()->playerTrackingCamera;
        EXPECT_EQ(eye->Noise.Amplitude > 0, one.Shakes) << one.Id;
        EXPECT_EQ(Clock::TimeScale(), one.TimeScale) << one.Id;
        // Both effects must end by themselves within these frames, which also gives the next case
        // a still camera and normal time.
        Frames(30);
        EXPECT_EQ(eye->Noise.Amplitude, 0);
        EXPECT_EQ(Clock::TimeScale(), 1);
    }
}

} // namespace Game
