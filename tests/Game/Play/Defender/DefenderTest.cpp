// A Defender stage from the key to the reward, and the destruction and revive of the mill.

#include "Engine/Services/Ads.h"
#include "Engine/UI/Testing.h"
#include "Foundation/EntityCore/GameState.h"
#include "Foundation/REDIzar/CasterSystems/Components.h"
#include "Foundation/REDIzar/LogicEffectSystems/Effects.h"
#include "Foundation/ToolsCollection/Wallet.h"
#include "Game/Play/Defender/AbilityEffects.h"
#include "Game/Play/Defender/Components.h"
#include "Game/Play/Defender/DefenderModeScreen.h"
#include "Game/Play/Defender/DefenderPopups.h"
#include "Game/Play/Defender/DefenderScreen.h"
#include "Game/Play/Defender/DefendObjectViews.h"
#include "Game/Rules/UserData/ModeProgress.h"
#include "Game/Rules/UserData/UserDataManager.h"
#include "Game/Screens/ClaimReward/ResultPopups.h"
#include "Game/World/CommonSystems/Components.h"
#include "Game/World/CommonSystems/WorldStart.h"
#include "Game/World/GameMode/DungeonGameState.h"
#include "Game/World/GameMode/GameMode.h"
#include "Game/World/GameMode/ModeLevel.h"
#include "Game/World/POISpawnerSystem/Components.h"
#include "Game/World/TeleportFlow/TransitionServices.h"
#include "Support/Worlds.h"

namespace Game {
namespace {

using namespace Engine::Testing;

// Plays Defender stages through the real screens, signals and systems, and checks what is left in
// progress, wallet and abilities afterwards. Enter takes the hero from the key to the room with
// the mill, and tests that need a running stage call it before they use Mill(). Others skip it and
// talk to the services or the entry screen directly. Because the mill and the hero can be replaced
// by new entities, Mill() looks its entity up on each call, while hero has to be set again by the
// test that replaces him.
struct DefenderTest : SeenWorldsTest {
    // The mode is a static value that outlives the fixture, so without this reset the next test
    // would start in Defender mode.
    ~DefenderTest() override { GameModeManager::CurrentGameMode = EGameMode::Normal; }

    Entity Mill() { return World().SingleOrNone<Present<DefendObjectTag>>(); }
    // Enemies with an active DeathTag are left out even while their entities still exist.
    int Enemies() { return static_cast<int>(World().CountOf<With<EnemyTag>, Without<DeathTag>>()); }
    // The tags go through the EndFixedStep commands, so the enemies are not dead yet when this
    // returns; frames have to pass first.
    void KillAll() {
        World().ForEach<With<EnemyTag>>(
            [&](Entity who) { World().CommandsAt<EndFixedStep>().AddSwitched(who, DeathTag{}, true); });
    }
    // True when all waves were sent and enemies of the last one are alive.
    bool AreLastThere() {
        const Entity run = World().SingleOrNone<Present<DefenderRunContext>>();
        // Without this, a pause between waves or a spawn still on its way could pass for the end.
        if (!run || Enemies() == 0 || World().Any<Present<PendingSpawnComponent>>()) return false;
        const auto& spawners = World().Get<DefenderRunContext>(run).StageSpawners;
        return std::ranges::all_of(spawners, [&](const DefenderStageSpawner& spawner) {
            const auto& waves = World().Get<WaveSpawnerInfoBuffer>(spawner.Entity);
            // The index has to be past the last wave, not on it: if the last WaveIndex is 2,
            // CurrentWaveIndex must be 3 or more.
            return World().Get<WaveSpawnerComponent>(spawner.Entity).CurrentWaveIndex > waves.back().WaveIndex;
        });
    }
    // False as well when no screen is active, since casting a null pointer gives null.
    template<class P> bool IsInFront() {
        return dynamic_cast<P*>(Get<ScreenManager>().CurrentActiveScreen.Get().get()) != nullptr;
    }
    bool IsPaused() { return World().GetSingle<CurrentGameState>().Value == GameStates::Pause; }

    // Buys a key on the entry screen, and waits until the hero is in the room.
    void Enter() {
        hero = AddHero();
        Get<SignalBus>().Fire(OpenGameModeSignal{EGameMode::Defender});
        Frames(60);
        Press("btnGetKey");
        // The mill can exist while the transition still runs or the world is paused, so its
        // presence alone doesn't mean that the stage has begun.
        auto isThere = [&] { return Mill() && !Get<TransitionServices>().IsRunning() && !IsPaused(); };
        ASSERT_TRUE(Comes(isThere, 20));
        ASSERT_TRUE(IsInFront<DefenderModeScreenPresenter>());
        Frames(2);
    }

    Entity hero;
};

} // namespace

TEST_F(DefenderTest, AStageIsWon) {
    Enter();
    const float health = Stat(Mill(), "MaxHealth");
    const float bonus = World().GetSingle<DefenderRunContext>().Stage()->HealthBonusPercent;
    EXPECT_GT(bonus, 0);
    // The mill's health is the hero's plus a percentage: with 200 points and a bonus of 50, it
    // would be 300. One point of difference is allowed for rounding.
    EXPECT_NEAR(health, Stat(hero, "MaxHealth") * (1 + bonus / 100), 1);
    EXPECT_FALSE(World().Has<AggroableTag>(hero)) << "nobody turns on the one who defends";
    ASSERT_TRUE(Comes([&] { return Enemies() > 0; }, 10));
    EXPECT_TRUE(Comes([&] { return Stat(Mill(), "Health") < health; }, 30)) << "they do not reach the mill";
    // Thirty metres is far outside the hero's area; two frames later he has to be back within 5 of
    // the mill.
    World().Edit<LocalTransform>(hero).Position.x += 30;
    Frames(2);
    EXPECT_LT(Distance(World().Get<LocalTransform>(hero).Position, World().Get<LocalTransform>(Mill()).Position), 5);

    auto& progress = Get<DefenderUserDataService>();
    // The condition plays the stage itself: each check kills the enemies present and picks an
    // ability when asked, until the result popup is in front.
    EXPECT_TRUE(Comes(
        [&] {
            if (AreLastThere()) // the mill is destroyed together with the last enemies
                World().CommandsAt<EndFixedStep>().AddSwitched(Mill(), DeathTag{}, true);
            // Comes after the mill's DeathTag is queued. Both go into the same EndFixedStep
            // commands, so the mill and the last enemies fall together.
            KillAll();
            // An open choice holds the world still, so the waves would stop here if nobody picked
            // a card.
            if (IsShown("AbilityChoicePanel")) Press("AbilityChoiceItemsRoot/ChoiceButton");
            if (Get<DungeonGameState>().IsKilledBoss()) // after the stage is won, its destruction must not count
                World().Edit<StatHashMap>(Mill()).SetStatValue(StatName::Health, 0);
            // Checked in each round, because a revive popup that shows briefly and vanishes would
            // be missed afterwards.
            EXPECT_FALSE(IsInFront<DefenderRevivePopupPresenter>());
            return IsInFront<DefenderResultPopupPresenter>();
        },
        120));
    // Progress has moved from stage 1 to 2, and the abilities of the run are gone while the result
    // is still shown.
    EXPECT_EQ(progress.GetSavedStage("OldMill"), 2);
    EXPECT_TRUE(Get<DefenderAbilityEffectService>().AcquiredAbilities().empty());
    Frames(40);
    Press("btnClose");
    EXPECT_TRUE(Comes([&] { return World().GetSingle<GameModeStateData>().Current == EGameMode::Normal && !Mill(); }));
    Frames(5);
    // Enemies may turn on the hero again after the run; Enter had left him without this tag.
    EXPECT_TRUE(World().Has<AggroableTag>(hero));
}

// An area attack hits several proxies of the mill, and must count once.
TEST_F(DefenderTest, AWideBlowHitsTheMillOnce) {
    Enter();
    const Vector3 door = World().Get<LocalTransform>(Mill()).Position + Vector3{2.2f, 0, 0};
    const Entity suit = AddEnemy("EmptySuit", 1, door);
    const float damage = Stat(suit, "Damage"), health = Stat(Mill(), "MaxHealth");
    ASSERT_TRUE(Comes([&] { return Stat(Mill(), "Health") < health; }, 6));
    // The wait ends at the first loss of health. With a damage of 10, one blow may take up to 16,
    // while two full ones would take 20 and fail.
    EXPECT_LE(health - Stat(Mill(), "Health"), damage * 1.6f);
}

// The hero can't leave his area, so enemies with a long range have to come near, and one that stays outside is moved back.
TEST_F(DefenderTest, EnemiesStayWithinTheHerosReach) {
    Enter();
    const Vector3 mill = World().Get<LocalTransform>(Mill()).Position;
    const Entity goblin = AddEnemy("TollGoblin", 1, mill + Vector3{0, 0, 9});
    auto distance = [&](Entity enemy) { return Distance(World().Get<LocalTransform>(enemy).Position, mill); };
    EXPECT_TRUE(Comes([&] { return distance(goblin) < 5; }, 6)) << distance(goblin);

    // A bare entity with no movement of its own, so any step towards the mill must come from the
    // system that moves enemies back.
    const Entity bee = World().Create(EnemyTag{}, StatHashMap{}, LocalTransform{mill});
    float turn = 0;
    auto circles = [&] {
        turn += 0.02f;
        // The bee is created on the mill, at distance 0, so the first checks would pass by
        // mistake. Waiting for turn > 1 gives about fifty checks, each of which puts it back on a
        // circle of radius 7.
        if (distance(bee) < 5 && turn > 1) return true;
        World().Edit<LocalTransform>(bee).Position = mill + Vector3{std::cos(turn), 0, std::sin(turn)} * 7;
        return false;
    };
    EXPECT_TRUE(Comes(circles, 18));
}

TEST_F(DefenderTest, AFallenMillGetsASecondTryOrTheHeroGoesHome) {
    Enter();
    // Kept to tell the new mill from the fallen one, as a revive creates another entity.
    const Entity first = Mill();
    World().Edit<StatHashMap>(first).SetStatValue(StatName::Health, 0);
    ASSERT_TRUE(Comes([&] { return IsInFront<DefenderRevivePopupPresenter>(); }));
    EXPECT_TRUE(IsPaused());
    EXPECT_EQ(Find<SkeletonView>("DefenderRevivePopupView/hero").Address, "DefendMill");
    Get<SignalBus>().Fire(ModeLevelUpSignal{2}); // the last defeated enemy gave a level
    // Gives the popup time to open before its button is pressed.
    Frames(40);
    Press("revive");
    ASSERT_TRUE(Comes([&] { return Mill() && Mill() != first; }));
    EXPECT_EQ(Stat(Mill(), "Health"), Stat(Mill(), "MaxHealth"));
    Frames(3);
    // Closing the revive popup must not release the pause, because the choice for level 2 is still
    // waiting behind it.
    EXPECT_TRUE(IsPaused()) << "until he has chosen";
    Press("AbilityChoiceItemsRoot/ChoiceButton");
    // Proxies of the new mill can't be targeted at first. If the count of proxies equals the count
    // of spared ones, none of the old mill's is left; later the protection has to end.
    auto spared = [&] { return World().CountOf<With<DefendObjectProxyTag, UntargetableTag>>(); };
    EXPECT_GT(spared(), 0u);
    EXPECT_EQ(World().CountOf<With<DefendObjectProxyTag>>(), spared()) << "those of the fallen one have gone";
    EXPECT_TRUE(Comes([&] { return spared() == 0; }));

    World().Edit<StatHashMap>(Mill()).SetStatValue(StatName::Health, 0);
    ASSERT_TRUE(Comes([&] { return IsInFront<DefenderRevivePopupPresenter>(); }));
    Get<SignalBus>().Fire(ModeLevelUpSignal{3}); // an open choice doesn't keep the hero there
    Frames(40);
    Press("quickSurrender");
    EXPECT_TRUE(Comes([&] { return World().GetSingle<GameModeStateData>().Current == EGameMode::Normal; }));
    // A surrender doesn't count as a win, so the saved stage is still the first.
    EXPECT_EQ(Get<DefenderUserDataService>().GetSavedStage("OldMill"), 1);
}

// Each new mode level offers abilities; a revived mill gets its abilities again.
TEST_F(DefenderTest, IdeasAreChosenWhileTheWorldWaits) {
    Enter();
    // A reference, so the checks further down see later picks and the clearing at the exit without
    // asking again.
    const auto& abilities = Get<DefenderAbilityEffectService>().AcquiredAbilities();
    for (int level = 2; level <= 4; ++level) {
        Get<SignalBus>().Fire(ModeLevelUpSignal{level});
        Frames(3);
        ASSERT_TRUE(IsShown("AbilityChoicePanel"));
        for (int press = 0; press < 3; ++press) { // Back opens and closes the pause popup in front of the choice
            // Read before each press: the first finds the choice alone, the second the pause popup
            // over it, the third the choice again. The pause has to hold in all three cases.
            EXPECT_TRUE(IsPaused()) << press;
            Get<ScreenManager>().GoBack();
            Frames(40);
        }
        // Three presses leave the pause popup open. Resuming closes it but not the choice, so the
        // world stays paused until a card is picked.
        Press("BtnResume");
        Frames(40);
        EXPECT_TRUE(IsPaused());
        Press("AbilityChoiceItemsRoot/ChoiceButton");
        Frames(3);
        EXPECT_FALSE(IsShown("AbilityChoicePanel"));
        EXPECT_FALSE(IsPaused());
    }
    size_t picks = 0;
    // Picks are summed, not abilities, because the same ability can be picked more than once and
    // then has one entry with several picks.
    for (const auto& [id, ability] : abilities) picks += ability.Picks.size();
    EXPECT_EQ(picks, 3u);

    // An odd number of presses again, so that the popup with BtnExit is open at the end.
    for (bool isPaused : {true, false, true}) { // Back opens and closes the pause popup
        Get<ScreenManager>().GoBack();
        Frames(40);
        EXPECT_EQ(IsPaused(), isPaused);
    }
    EXPECT_TRUE(IsShown("AbilityAdapter/btnShowInfo"));
    Press("BtnExit");
    EXPECT_TRUE(Comes([&] { return World().GetSingle<GameModeStateData>().Current == EGameMode::Normal; }));
    EXPECT_TRUE(Comes([&] { return abilities.empty(); }));
}

// The pause popup is opened over a choice that nobody answers, and leaving from there must still
// bring the normal mode back.
TEST_F(DefenderTest, TheExitEndsAnOpenChoice) {
    Enter();
    Get<SignalBus>().Fire(ModeLevelUpSignal{2});
    Frames(20);
    Get<ScreenManager>().GoBack();
    Frames(40);
    Press("BtnExit");
    EXPECT_TRUE(Comes([&] { return World().GetSingle<GameModeStateData>().Current == EGameMode::Normal; }));
}

// New cards replace the old ones at once: the second half of a double tap neither picks one of them nor pays again.
TEST_F(DefenderTest, ADoubleTapTakesNoUnseenIdeas) {
    Enter();
    auto& wallet = Get<WalletManager>();
    wallet.Add("gem", 50);
    const float gems = wallet.Get("gem")->Get();
    auto& shop = Get<ShopManager>();
    // The package is entered among the purchased ones and kept in reroll, so the purchases noted
    // below count for the shop's own entry.
    const auto reroll = shop.Data->PurchasedPackages["defender_reroll"] = shop.QueryExchangePackage("defender_reroll");
    for (int gift : {0, 1}) reroll->PurchaseOptions[gift].OnPurchase(3); // used up; the next one costs gems
    // Two levels at once make two choices, the second of which waits for the first.
    for (int level : {2, 3}) Get<SignalBus>().Fire(ModeLevelUpSignal{level});
    Frames(20);
    // No frame passes between the presses, so the second one meets whatever the first has left
    // behind.
    for (int tap = 0; tap < 2; ++tap) Press("BtnReroll");
    Frames(20);
    // One reroll costs 5 gems; had both taps paid, 10 would be missing.
    EXPECT_EQ(wallet.Get("gem")->Get(), gems - 5);
    // The first tap picks a card and brings the second level's cards. The second tap must not pick
    // one of those, so one ability is owned and the panel is still open.
    for (int tap = 0; tap < 2; ++tap) Press("AbilityChoiceItemsRoot/ChoiceButton");
    Frames(20);
    EXPECT_TRUE(IsShown("AbilityChoicePanel")) << "the second level's choice";
    EXPECT_EQ(Get<DefenderAbilityEffectService>().AcquiredAbilities().size(), 1u);
}

TEST_F(DefenderTest, AFilmThatEndsEarlyLeavesTheGemsAlone) {
    Enter();
    auto& wallet = Get<WalletManager>();
    wallet.Add("gem", 50);
    const int gems = wallet.Get("gem")->Get();
    auto& shop = Get<ShopManager>();
    const auto reroll = shop.Data->PurchasedPackages["defender_reroll"] = shop.QueryExchangePackage("defender_reroll");
    reroll->PurchaseOptions[0].OnPurchase(1); // the free one; the next one costs a film
    auto& films = Get<LocalAds>();
    // The film runs but earns nothing, so this reroll is neither granted nor paid for.
    films.EarnsReward = false;
    Get<SignalBus>().Fire(ModeLevelUpSignal{2});
    Frames(20);
    Press("BtnReroll");
    films.Answer = EAnswer::NeverComes; // the next one takes its time to load
    Frames(20);
    // With no film ready, the first tap may change the offer to gems, and the second must not pay
    // a price the player has hardly seen.
    for (int tap = 0; tap < 2; ++tap) Press("BtnReroll"); // the first one only shows the price in gems
    Frames(20);
    EXPECT_EQ(wallet.Get("gem")->Get(), gems);
}

TEST_F(DefenderTest, AbilitiesForAllWeaponsReachThoseInFlight) {
    hero = AddHero();
    Frames(5);
    const Entity weapon = World().OnlyOne<With<WeaponInfo>>();
    // Without its Parent the weapon is no longer held, as when it is thrown. The plain entity
    // created next takes its place, so the holder isn't empty but has no weapon in it.
    World().Remove<Parent>(weapon);
    World().Create(LocalTransform{}, WorldTransform{}, Parent{World().Get<WeaponHolderComponent>(hero).Value});
    Frames(2);
    const AbilityDefenderRecord& record = Get<AbilityDefenderBlueprint>().GetDataById("MillChaff");
    Get<SignalBus>().Fire(DefenderAbilityPickedSignal{{.Rarity = Rarity::Common, .Record = &record, .Level = 1}});
    Frames(5);
    const auto& abilities = World().Get<AbilityContainerElement>(weapon);
    // Exactly one: the weapon in flight was neither left out nor given the ability twice.
    EXPECT_EQ(std::ranges::count(abilities, Name("MillChaff"), &AbilityContainerElement::AbilityId), 1);
}

// A revived hero is a new entity, with new weapons.
TEST_F(DefenderTest, ARevivedHeroKeepsHisAbilities) {
    hero = AddHero();
    Frames(5);
    const AbilityDefenderRecord& record = Get<AbilityDefenderBlueprint>().GetDataById("MillChaff");
    Get<SignalBus>().Fire(DefenderAbilityPickedSignal{{.Rarity = Rarity::Common, .Record = &record, .Level = 1}});
    Frames(5);
    // The ability was picked before, so the new weapon can get it just from what the service
    // remembers, once the respawn signal arrives.
    World().Destroy(hero);
    hero = AddHero();
    Get<SignalBus>().Fire(PlayerRespawnSingal{.isRevive = true});
    Frames(10);
    const auto& abilities = World().Get<AbilityContainerElement>(World().OnlyOne<With<WeaponInfo>>());
    EXPECT_EQ(std::ranges::count(abilities, Name("MillChaff"), &AbilityContainerElement::AbilityId), 1);
}

// Two keys a day are free; the third one costs gems, which are refunded when the stage is won.
TEST_F(DefenderTest, APaidKeyComesBackOnce) {
    auto& wallet = Get<WalletManager>();
    // Empties the wallet, so that the gems counted later come from the test alone.
    wallet.Pay("gem", static_cast<int>(wallet.Get("gem")->Get()));
    int runs = 0;
    // Counts the runs that really start, as opposed to presses of the key button.
    auto begun = Get<SignalBus>().Subscribe<ChallengeGameModeSignal>([&] { ++runs; });
    // Opens the entry screen, tries to get a key and returns the gems left, whether or not a run
    // began.
    auto buy = [&] {
        Get<SignalBus>().Fire(OpenGameModeSignal{EGameMode::Defender});
        Frames(40);
        Press("btnGetKey");
        Frames(10);
        return static_cast<int>(wallet.Get("gem")->Get());
    };
    auto mill = Get<ScreenManager>().GetScreenInfo<DefenderScreenPresenter>();
    auto win = [&] {
        mill->OnCompleteDungeon();
        mill->OnCompleteDungeon(); // fired twice when two enemies are defeated in one frame
        return static_cast<int>(wallet.Get("gem")->Get());
    };
    buy();
    EXPECT_EQ(win(), 0) << "it was a gift";
    buy();
    // The third key isn't free and the wallet is empty, so no run starts and runs stays at 2.
    buy();
    EXPECT_EQ(runs, 2);
    EXPECT_TRUE(mill->IsOpened()) << "he may think about it";
    wallet.Add("gem", 50);
    // The key costs 20: 50 - 20 = 30. The win gives those 20 back once, for 50; paying for both
    // calls would give 70.
    EXPECT_EQ(buy(), 30);
    EXPECT_EQ(runs, 3);
    EXPECT_EQ(win(), 50);
}

TEST_F(DefenderTest, AFirstWinLeadsToTheNextStage) {
    auto& progress = Get<DefenderUserDataService>();
    Get<UserDataManager>().AddCharacter("Luna");
    Get<UserDataManager>().SelectCharacter("Luna");
    Get<SignalBus>().Fire(OpenGameModeSignal{EGameMode::Defender});
    Frames(40);
    EXPECT_EQ(Testing::FindControl("DefenderScreenView/scene/hero").Require<SkeletonView>().Address, "Luna");
    auto mill = Get<ScreenManager>().GetScreenInfo<DefenderScreenPresenter>();
    // Builds the result popup's model and takes its way to the next floor, then returns the stage
    // that would be played.
    auto goOn = [&] {
        auto result = mill->CreateResultPopupModel({});
        EXPECT_TRUE(dynamic_cast<DefenderResultPopupModel&>(*result).OnNextFloor());
        return progress.TakeCurrentStage("OldMill");
    };
    progress.AdvanceStage("OldMill", 10);
    EXPECT_EQ(goOn(), 2);
    progress.AdvanceStage("OldMill", 10);
    EXPECT_EQ(goOn(), 3);
    // No AdvanceStage came before this call, so the hero stays on stage 3 instead of moving to 4.
    EXPECT_EQ(goOn(), 3) << "won before";
}

TEST_F(DefenderTest, AnEarlierStageShowsItsOwnWaves) {
    // Nine wins lead from stage 1 to 10. The seven presses below go back from 10 to 3, whose own
    // count of waves the title has to show.
    for (int won = 0; won < 9; ++won) Get<DefenderUserDataService>().AdvanceStage("OldMill", 10);
    AddHero();
    Get<SignalBus>().Fire(OpenGameModeSignal{EGameMode::Defender});
    Frames(60);
    for (int stage = 10; stage > 3; --stage) Press("btnNextLeft");
    Press("btnGetKey");
    ASSERT_TRUE(Comes([&] { return Mill() && IsInFront<DefenderModeScreenPresenter>(); }, 20));
    EXPECT_EQ(TextOf("TxtWaveTitle"), "Wave 0/3");
}

// Damage stages at 75, 50 and 25 percent of health; the last one begins at 5 percent.
TEST_F(DefenderTest, TheMillLosesItsColours) {
    Object& object = Object::Create("DefendMill");
    object.Add<SkeletonView>();
    auto& looks = object.Add<DefendObjectSpineExecutor>();
    // The executor is used without its prefab, so its link to the skeleton is set by hand before
    // the first call.
    looks.skeletonAnimation = object.Get<SkeletonView>();
    auto show = [&](float health, float change) {
        looks.UpdateStatView(StatDataElement(StatName::Health, health), change);
    };
    // The maximum comes before the health, as a share of health can't be told without it.
    looks.InitStatView(StatDataElement(StatName::MaxHealth, 200));
    looks.InitStatView(StatDataElement(StatName::Health, 200));
    SkeletonAnimation& figure = looks.skeletonAnimation->Animation();
    EXPECT_EQ(figure.Current(0)->Name, "100_idle");
    // 180 of 200 is 90 percent, so the look on track 0 is kept while the blow plays on track 1.
    show(180, -20);
    EXPECT_EQ(figure.Current(1)->Name, "100_damaged");
    struct {
        float Health;
        const char* Look;
    } cases[] = {{150, "75_idle"}, {52, "50_idle"}, {50, "25_idle"}, {12, "25_idle"}, {10, "0_idle"}};
    // Limits belong to the lower look: 52 of 200 is 26 percent and still 50_idle, 50 is exactly 25
    // percent and already 25_idle. Likewise 12 is 6 percent and 10 is 5.
    for (auto [health, look] : cases) {
        show(health, -1);
        // Twenty seconds of animation, enough for a change of look to finish and its idle to
        // begin.
        for (int i = 0; i < 200; ++i) figure.Update(0.1f);
        EXPECT_EQ(figure.Current(0)->Name, look) << health;
    }
    object.DestroyNow();
}

} // namespace Game
