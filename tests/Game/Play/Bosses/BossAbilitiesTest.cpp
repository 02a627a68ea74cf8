// Abilities of bosses: thorn wall, swoop, spawned enemies, weapon views.

#include "Engine/Navigation/Agents.h"
#include "Foundation/EntityCore/ViewAssets.h"
#include "Foundation/EntityCore/ViewLink.h"
#include "Foundation/REDIzar/CasterSystems/Components.h"
#include "Game/Play/Bosses/Systems.h"
#include "Game/Play/Bosses/WeaponViews.h"
#include "Game/World/View/VisualController.h"
#include "Support/Worlds.h"

namespace Game {
namespace {

// Effects are written here as the ability table writes them and go through the same converter, so
// a test also fails when a component is no longer known by its name.
struct BossAbilitiesTest : WorldsTest {
    size_t Thorns() {
        size_t count = 0;
        World().ForEach([&](const AddressablePathComponent& view) { count += view.Value == Name("BloomQueenThorn"); });
        return count;
    }
    // Creates an effect on `target` from a component in ability-table notation.
    Entity AddEffect(const std::string& words, Entity target) {
        // Commands are only recorded until Play, so the components from the words and those given
        // here appear together, and no system sees half an effect.
        CommandBuffer commands(World());
        const Entity effect = commands.Create(LocalTransform{}, WorldTransform{}, AffectedTargetComponent{target},
                                              CasterComponent{target}, IgnoreCleanupTag{});
        // The words begin inside the quotes of $type, so they must close them themselves and may
        // add fields after that. "ForceCancelQueuedAbility, Game.Scripts\"" becomes one whole
        // object; without the last quote the text would not be JSON.
        for (const auto& word : EntityConverter::ConvertJsonToComponentsData(
                 "[{\"$type\":\"WayfarWorld.CombatSystem.AbilitySystemExtension.Components." + words + "}]"))
            word->Convert(commands, effect);
        commands.Play();
        return effect;
    }
};

} // namespace

TEST_F(BossAbilitiesTest, ThornsGrowBehindWhoeverWalksAndHoldTheHero) {
    const Entity hero = AddHero({5.8f, 0, 2});
    const Entity king = World().Create(LocalTransform{}, WorldTransform{});
    const Entity wall =
        AddEffect("BloomQueenThornWall+_, Game.Scripts\",\"NodeRadius\":0.6,\"PeriodToSpawnNode\":0.5", king);
    // He walks along z = 0 from x = 4.5 to about 8.1 and so passes between the hero, at x = 5.8
    // and z = 2, and the place the hero is sent to later.
    for (int frame = 0; frame < 120; ++frame) {
        World().Edit<LocalTransform>(king).Position.x = 4.5f + 0.03f * static_cast<float>(frame);
        Frames(1);
    }
    EXPECT_GE(Thorns(), 4u) << "where he began, and after each half of a second";
    const size_t grown = Thorns();
    Frames(90);
    EXPECT_LE(Thorns(), grown + 1) << "he stands still";
    // The destination lies beyond the row of thorns. The hero must still be on his side, above z =
    // 0.5, after a second that would otherwise take him across.
    World().Edit<AgentBody>(hero).SetDestination({5.8f, 0, -6});
    World().AddSwitched(hero, ManualControlMovementTag{}, true);
    Frames(60);
    EXPECT_GT(World().Get<LocalTransform>(hero).Position.z, 0.5f);

    // The thorns go with their wall. The hero gets no new order: he must find his way to the old
    // destination once it is free.
    World().Destroy(wall);
    Frames(3);
    EXPECT_EQ(Thorns(), 0u);
    Frames(120);
    EXPECT_LT(World().Get<LocalTransform>(hero).Position.z, -4);
}

TEST_F(BossAbilitiesTest, TheKingsThornsGrowByHisAbility) {
    AddHero({5, 0, 0});
    const Entity king = AddEnemy("BrambleKing", 1, {});
    Frames(5);
    World().Edit<RequestAddOrUpgradeAbility>(king).emplace_back("BrambleThorns", 1);
    // The condition also moves the king each time it is asked, since thorns grow only behind
    // somebody who walks.
    EXPECT_TRUE(Comes(
        [&] {
            World().Edit<LocalTransform>(king).Position.z += 0.03f;
            return Thorns() > 2;
        },
        5));
}

// A swoop goes to where the hero stood, strikes there and returns.
TEST_F(BossAbilitiesTest, ABumblerSwoopsAndComesToItsSenses) {
    const Entity hero = AddHero({6, 0, 0});
    const Entity bee = AddEnemy("Bee", 1, {});
    Frames(5);
    // Kept from before the swoop, as the speed is doubled during it and has to come back to
    // exactly this value.
    const float speed = World().Get<AgentLocomotion>(bee).Speed;
    AddEffect("SwoopTowardCasterAggro, Game.Scripts\"", bee);
    Frames(3);
    EXPECT_FALSE(World().IsOn<EnemyAggroComponent>(bee));
    EXPECT_FLOAT_EQ(World().Get<AgentLocomotion>(bee).Speed, 2 * speed);
    // He is moved only after the swoop has begun. The bee must still fly towards x = 6, where he
    // stood, and not after him.
    World().Edit<LocalTransform>(hero).Position = {0, 0, 40};
    // A hit in the middle of the swoop, which exists for one frame; the bee has to finish its
    // swoop in spite of it.
    const Entity blow = World().Create(DealDamageTag{false, false, 1}, AffectedTargetComponent{bee});
    Frames(1);
    World().Destroy(blow);
    // The bee returns before the wait is over, so where it ends says nothing; the greatest x on
    // its way shows that it got there.
    float farthest = 0;
    EXPECT_TRUE(Comes(
        [&] {
            farthest = std::max(farthest, World().Get<LocalTransform>(bee).Position.x);
            return World().IsOn<EnemyAggroComponent>(bee);
        },
        12));
    EXPECT_GT(farthest, 4);
    EXPECT_FALSE(World().Has<DisableAggroTag>(bee));
    Frames(60);
    EXPECT_EQ(FindView<VisualController>(World(), bee)->VisualOffset().y, 0) << "it flies no higher than before";
    EXPECT_FLOAT_EQ(World().Get<AgentLocomotion>(bee).Speed, speed);
    // With the hero 40 away, the bee that may be angry again has no one in reach and goes back on
    // guard.
    EXPECT_TRUE(Comes([&] { return World().IsOn<GuardStateTag>(bee); }, 20)) << "nobody is there to be chased";
}

// The tag on an expiring summon stops only the summon, not its target.
TEST_F(BossAbilitiesTest, OnlyEffectsStopTheAbilitiesOfTheirTarget) {
    const Entity king = World().Create(LocalTransform{}, WorldTransform{});
    // Carries the tag and a target like an effect, but its TimedSummonLifetime marks it as a
    // summon, so the tag must not be passed on to the king. The effect below has no such lifetime,
    // and there it must be.
    World().Create(ForceCancelQueuedAbility{}, TimedSummonLifetime{}, AffectedTargetComponent{king});
    Frames(3);
    EXPECT_FALSE(World().Has<ForceCancelQueuedAbility>(king));
    AddEffect("ForceCancelQueuedAbility, Game.Scripts\"", king);
    Frames(3);
    EXPECT_TRUE(World().Has<ForceCancelQueuedAbility>(king));
}

TEST_F(BossAbilitiesTest, EnemiesAreAsStrongAsWhoCallsThem) {
    AddHero({40, 0, 0});
    const Entity master = AddEnemy("Slime", 7, {});
    Frames(3);
    // The effect stays on its target during all five frames. Were it carried out in each of them,
    // there would be ten wolves and not two.
    AddEffect("SpawnEnemyAtAffectedTarget+_, Game.Scripts\",\"EnemyId\":\"Wolf\",\"Amount\":2", master);
    Frames(5);
    int wolves = 0;
    // Counts only wolves of the level of their master, so one of another level makes the sum too
    // small.
    World().ForEach([&](const EnemyTag& enemy) { wolves += enemy.Id == Name("Wolf") && enemy.Level == 7; });
    EXPECT_EQ(wolves, 2) << "once, not in every frame";
}

TEST_F(BossAbilitiesTest, AWhipWithoutThatSideKeepsNoOtherWhipStill) {
    auto addWhip = [&](std::vector<StrikeVariant> sides) {
        Object& object = Object::Create("Whip");
        object.SetActive(false); // until all its components are added
        SkeletonView& figure = object.Add<SkeletonView>();
        BloomQueenWhip& whip = object.Add<BloomQueenWhip>();
        whip.skeletonAnimation = figure;
        object.SetActive(true);
        // Only whether the list is empty matters; its content is not handed on. A whip that is not
        // lame keeps the variants it was created with.
        if (sides.empty()) whip.whipVariants.clear();
        const Entity weapon = World().Create(LocalTransform{}, WorldTransform{});
        whip.BindEntity(World(), weapon);
        return std::pair(weapon, &object);
    };
    const auto [lame, lameObject] = addWhip({});
    const auto [sound, soundObject] = addWhip({{}});
    // Names its side itself, so the direction of a caster plays no part here. The closing bracket
    // is added where the text is put together.
    const char* strike = "SetBloomQueenWhipType+_, Game.Scripts\",\"WhipVariantType\":\"Left\"";
    Log::Capture log;
    for (Entity weapon : {lame, sound}) {
        CommandBuffer commands(World());
        const std::string prefix = "WayfarWorld.CombatSystem.AbilitySystemExtension.Components.";
        for (const auto& word : EntityConverter::ConvertJsonToComponentsData("[{\"$type\":\"" + prefix + strike + "}]"))
            word->Convert(commands, weapon);
        commands.Play();
    }
    Frames(3);
    // Three frames pass, but the lame whip may complain only once, and the other one must still be
    // turned round.
    EXPECT_EQ(log.Count(Log::Level::Error), 1u) << "once, not in every frame";
    EXPECT_LT(soundObject->LocalScale().x, 0) << "it strikes to the other side";
    lameObject->Destroy();
    soundObject->Destroy();
}

TEST_F(BossAbilitiesTest, AWhipStrikesToWhereItsCasterFaces) {
    Object& object = Object::Create("Whip");
    object.SetActive(false); // until all its components are added
    SkeletonView& figure = object.Add<SkeletonView>();
    BloomQueenWhip& whip = object.Add<BloomQueenWhip>();
    whip.skeletonAnimation = figure;
    whip.whipVariants.clear();
    // Each variant gets a scale of its own, its number plus one, so the scale of the object tells
    // which was chosen. The one added keeps the variant with number 0 from having a scale of 0.
    for (auto type : {WhipVariantType::TopRight, WhipVariantType::TopLeft, WhipVariantType::Right,
                      WhipVariantType::Left, WhipVariantType::BottomRight, WhipVariantType::BottomLeft})
        whip.whipVariants.push_back({type, "", static_cast<float>(type) + 1, 0});
    object.SetActive(true);
    // The last two cases show that the sides reach further than half way to the corners: 65 is 20
    // from TopRight at 45 and 25 from Right at 90, and still counts as Right. The same holds for
    // -115 and Left.
    struct {
        float degrees; // of the caster, clockwise from the top of the screen
        WhipVariantType type;
    } cases[] = {{90, WhipVariantType::Right}, {45, WhipVariantType::TopRight}, {135, WhipVariantType::BottomRight},
                 {-90, WhipVariantType::Left}, {-45, WhipVariantType::TopLeft}, {-135, WhipVariantType::BottomLeft},
                 {65, WhipVariantType::Right}, {-115, WhipVariantType::Left}};
    for (const auto& c : cases) {
        const Entity king =
            World().Create(LocalTransform{{}, Quaternion::AngleAxis(c.degrees, Vector3::Up())}, WorldTransform{});
        const Entity weapon = World().Create(LocalTransform{}, WorldTransform{}, CasterComponent{king});
        whip.BindEntity(World(), weapon);
        CommandBuffer commands(World());
        // No WhipVariantType is given, so the side has to come from the rotation of the caster
        // that the weapon names.
        for (const auto& word : EntityConverter::ConvertJsonToComponentsData(
                 R"([{"$type":"WayfarWorld.CombatSystem.AbilitySystemExtension.Components.SetBloomQueenWhipType+_"}])"))
            word->Convert(commands, weapon);
        commands.Play();
        Frames(2);
        EXPECT_EQ(object.LocalScale().x, static_cast<float>(c.type) + 1) << c.degrees;
        // The same whip is bound to a new weapon in the next round, so the old one goes first and
        // a frame passes for that to take effect.
        World().Destroy(weapon);
        Frames(1);
    }
    object.Destroy();
}

// Two bosses with the same trap: only the trap of the one that has hit closes.
TEST_F(BossAbilitiesTest, AnEffectReachesOnlyTheWeaponsOfItsOwnActivation) {
    // Both traps carry the same AbilityEffectId, "trap", so only the activation that owns them can
    // tell them apart.
    const Entity activations[] = {World().Create(), World().Create()};
    std::vector<BountyHunterTrapAnimation*> traps;
    for (Entity activation : activations) {
        Object& object = Object::Create("Trap");
        object.SetActive(false);
        SkeletonView& figure = object.Add<SkeletonView>();
        // Set while the object is still inactive, so that the figure already has its address when
        // it wakes.
        figure.Address = "BrambleKing_Roots";
        traps.push_back(&object.Add<BountyHunterTrapAnimation>());
        traps.back()->skeletonAnimation = figure;
        object.SetActive(true);
        const Entity trap = World().Create(LocalTransform{}, WorldTransform{}, AbilityEffectId{0, "trap"},
                                           ActivatedStateEntityOwner{activation}, IgnoreCleanupTag{});
        traps.back()->BindEntity(World(), trap);
    }
    const Entity victim = World().Create(LocalTransform{}, WorldTransform{});
    const Entity snap = AddEffect("TriggerBountyHunterTrapAnimation, Game.Scripts\",\"Activated\":true,"
                                  "\"FromAbilityEffectId\":\"trap\"",
                                  victim);
    // AddEffect knows nothing of activations, so the owner is added afterwards. It has to be there
    // before the next frame, in which the effect looks for its trap.
    World().Add(snap, ActivatedStateEntityOwner{activations[1]});
    Frames(2);
    // The first trap must still be in the state it was in when thrown; a search by the effect's id
    // alone would have closed it, too.
    EXPECT_EQ(traps[0]->State(), BountyHunterTrapAnimation::TrapVisualState::Throwing);
    EXPECT_EQ(traps[1]->State(), BountyHunterTrapAnimation::TrapVisualState::Activated);
    for (auto* trap : traps) trap->Owner().Destroy();
}

} // namespace Game
