// Profile screen, settings and the popups around them.

#include "Game/Screens/PlayerProfile/PlayerProfileScreen.h"

#include "Engine/Base/Log.h"
#include "Engine/Data/Json.h"
#include "Engine/Services/Account.h"
#include "Engine/Services/Cloud.h"
#include "Engine/Services/Device.h"
#include "Engine/Services/Identities.h"
#include "Engine/UI/EventSystem.h"
#include "Game/Rules/Settings/GameSettingManager.h"
#include "Game/Screens/CombatScreens/Signals.h"
#include "Game/Screens/InventoryModule/InventoryModule.h"
#include "Game/Screens/InventoryScreens/InventoryScreen.h"
#include "Game/Screens/PlayerProfile/AccountLinkingService.h"
#include "Game/Screens/PlayerProfile/CodePopups.h"
#include "Game/Screens/PlayerProfile/CommunityPopup.h"
#include "Game/Screens/PlayerProfile/LevelBonusPopup.h"
#include "Game/Screens/PlayerProfile/RatingManager.h"
#include "Kit/Auth/AuthService.h"
#include "Kit/Backup/BackupService.h"
#include "Support/GameScreens.h"

namespace Game {
namespace {

// Runs the profile screen, its settings and its popups on local services whose answers can be made
// to succeed, fail or never come. The account tests sign in first, then change those answers, and
// check that input returns and that no progress is lost. The other tests set up the player's
// things, press controls by name and read the texts. Time moves only by frames and by the test
// clock, so waits and daily limits can be checked exactly.
struct MainScreenView final : BaseView {};
// The least a screen needs to be opened: its binding is an empty task. The rating test uses it as
// the screen that is open when the boss falls.
struct PlayPresenter final : BaseScreenPresenter<MainScreenView> {
    Task<> BindData() override { return {}; }
};

struct PlayerProfileTest : GameScreensTest {
    PlayerProfileTest() {
        InstallInventoryScreens(project);
        InstallClaimReward(project);
        InstallSettings(project);
        InstallBackup(project);
        // Declared by hand because the last test fires this signal and the fixture doesn't call an
        // installer for the combat screens.
        project.DeclareSignal<BossDefeatedSignal>();
        InstallPlayerProfile(project);
    }
    // The clock is shared by all tests, so a date set in one of them must not reach the next.
    ~PlayerProfileTest() override { Clock::Reset(); }
};

TEST_F(PlayerProfileTest, HeSeesWhatHeHasAndSetsHowHeLikesIt) {
    Own("gold", 1234);
    User().AddCharacter("Luna");
    User().SelectCharacter("Luna");
    Open<PlayerProfileScreenPresenter>();
    EXPECT_EQ(Find<SkeletonView>("profileTabView/hero").Address, "Luna");
    EXPECT_EQ(TextOf("levelTxt"), "Level 1");
    EXPECT_TRUE(IsShown("profileTabView"));

    Press("btnSettingTab");
    Frames(2);
    EXPECT_FALSE(IsShown("profileTabView"));
    // Nobody has signed in, so there is no id to show and nothing to log out from, but the warning
    // for guests is there.
    EXPECT_EQ(TextOf("txtUserId"), "User ID: Offline");
    EXPECT_FALSE(IsShown("btnLogout"));
    EXPECT_TRUE(IsShown("txtAnonymousWarning"));
    auto& settings = project.Resolve<GameSettingManager>();
    // The volume starts above zero, so the first press has something to mute and the second one
    // brings it back.
    settings.UpdateSoundValue(0.5f);
    for (bool isMuted : {true, false}) {
        Press("btnSound");
        EXPECT_EQ(settings.IsMuteSound(), isMuted);
    }
    Press("btnProfileTab");
    EXPECT_TRUE(IsShown("profileTabView"));
}

TEST_F(PlayerProfileTest, HisOwnThingsOpenAsTheyAre) {
    InstallInventoryModuleScene(project);
    Inventory().AddItemToStorage("mine", "W_Bow", 7, 1, Rarity::Mythic, "test", true, true);
    Open<PlayerProfileScreenPresenter>();
    Frames(5);
    Press("profileTabView/Steel/btnShowInfo");
    Frames(30);
    // The item was stored at level 7 while the player is new, so a detail view that fell back to a
    // default level would show here.
    EXPECT_EQ(TextOf("InventoryItemDetailView/txtLevel"), "Level 7");
}

TEST_F(PlayerProfileTest, WhoChoosesALanguageStaysWhereHeIs) {
    Open<PlayerProfileScreenPresenter>();
    Press("btnSettingTab");
    Frames(2);
    // A change of language renews the texts of the open screen. It must not send the player back
    // to the first tab.
    StringTables::Changed();
    Frames(5);
    EXPECT_TRUE(IsShown("settingTabView"));
    Press("btnShowDropDown");
    // Going back closes one layer at a time: first the list of languages, then the screen. Opened
    // again, the screen starts with the profile tab and doesn't remember the settings.
    screens->GoBack();
    Frames(30);
    EXPECT_FALSE(IsShown("dropDownBg")) << "the list of languages";
    EXPECT_TRUE(IsShown("settingTabView"));
    screens->GoBack();
    Frames(30);
    EXPECT_FALSE(IsShown("settingTabView"));
    Open<PlayerProfileScreenPresenter>();
    EXPECT_TRUE(IsShown("profileTabView"));
}

TEST_F(PlayerProfileTest, AnAbandonedSignInPageBlocksNothing) {
    Open<PlayerProfileScreenPresenter>();
    Press("btnSettingTab");
    Frames(5);
    // The sign-in page never answers, so the binding stays pending for the rest of the test.
    // Saving must neither wait for it nor find the input blocked.
    project.Resolve<LocalIdentities>().Answer = EAnswer::NeverComes;
    Press("accountBindingAdapter/btnBind");
    Frames(5);
    Press("btnForceSave");
    Frames(40);
    EXPECT_TRUE(IsShown("UIPopupNotice")) << "it says where the progress was saved";
}

// The cached credential is refused, so the switch asks for a fresh one, and the player leaves that page.
TEST_F(PlayerProfileTest, ASwitchEndsWithAMessageWhenItsSignInPageIsAbandoned) {
    constexpr AuthProvider email = AuthProvider::EnginePlayerAccount;
    Open<PlayerProfileScreenPresenter>();
    auto& auth = project.Resolve<IAuthService>();
    auto& accounts = project.Resolve<AccountLinkingService>();
    auto& account = project.Resolve<LocalAccount>();
    auto& identities = project.Resolve<LocalIdentities>();
    // The first guest links the identity and signs out. The next guest tries to link the same one
    // and is told that it belongs to another account, which is the state the switch starts from.
    Finish(auth.SignInAnonymouslyAsync());
    EXPECT_EQ(Finish(accounts.LinkAccountAsync(email)), LinkResult::Success);
    Frames(60);
    Finish(auth.SignOutAsync());
    Finish(auth.SignInAnonymouslyAsync());
    EXPECT_EQ(Finish(accounts.LinkAccountAsync(email)), LinkResult::AlreadyLinked);

    accounts.ShowAlreadyLinkedConfirmation(email);
    Frames(40);
    // Both answers are needed: the account refuses the credential it is given, and the page that
    // should bring a new one stays open without an answer.
    account.Answer = EAnswer::Fails;
    identities.Answer = EAnswer::NeverComes;
    Press("BtnOk");
    Frames(60);
    // Input has to work while the page is open, or a player who comes back from it could do
    // nothing.
    EXPECT_TRUE(EventSystem::Current().IsListening());
    account.Answer = identities.Answer = EAnswer::Succeeds;
    // This save is not awaited, because the message about the failed switch must be on the overlay
    // one frame after another account action has begun.
    accounts.ForceSaveAsync().Forget();
    Frame();
    const std::string told = Localized("account_switch_error");
    EXPECT_TRUE(std::ranges::any_of(screens->CurrentOverlayRoot->GetAllInChildren<Text>(),
                                    [&](Text* text) { return text->Value == told; }));
    Frames(60);
    EXPECT_TRUE(IsShown("UIPopupNotice")) << "saved on this device only";
    EXPECT_EQ(Finish(accounts.LinkAccountAsync(email)), LinkResult::AlreadyLinked) << "the switch can be tried again";
}

TEST_F(PlayerProfileTest, OnlyAGuestWithProgressIsWarnedOfALoss) {
    Start();
    Finish(project.Resolve<IAuthService>().SignInAnonymouslyAsync());
    // Opens the confirmation, reads its title and cancels. As the switch is never carried out,
    // each call judges the progress that the test has just set. The title alone tells the warning
    // for guests from the plain question.
    auto isWarned = [&] {
        project.Resolve<AccountLinkingService>().ShowAlreadyLinkedConfirmation(AuthProvider::EnginePlayerAccount);
        Frames(40);
        const std::string title = TextOf("UIPopupNotice/TxtTitle");
        Press("UIPopupNotice/BtnCancel");
        Frames(40);
        return title == Localized("account_switch_guest_title");
    };
    EXPECT_FALSE(isWarned()) << "a new player";
    Own("gold", 1);
    EXPECT_TRUE(isWarned());
    // Each kind of progress is taken away before the next one is added, so gold, experience and a
    // found item each have to cause the warning alone.
    Own("gold", 0);
    User().ReceiveExp(1);
    EXPECT_TRUE(isWarned());
    User().Data->PlayerLevel.CurrentExp = 0;
    Inventory().AddItemToStorage("found", "W_Bow", 1, 1, Rarity::Common, "dungeon", true, true);
    EXPECT_TRUE(isWarned());
    Inventory().RemoveItemFromStorage("found", "");
    EXPECT_FALSE(isWarned());
}

// The local profile is deleted after the upload: progress made in between would be lost.
TEST_F(PlayerProfileTest, SigningOutBlocksInput) {
    Start();
    auto& accounts = project.Resolve<AccountLinkingService>();
    Finish(project.Resolve<IAuthService>().SignInAnonymouslyAsync());
    Finish(accounts.LinkAccountAsync(AuthProvider::EnginePlayerAccount));
    Frames(60);
    // From here the cloud doesn't answer, so the upload that precedes the sign-out hangs while the
    // overlay covers the screen.
    project.Resolve<LocalCloudSave>().Answer = EAnswer::NeverComes;
    Log::Capture log;
    accounts.ShowLogoutConfirmation();
    Frames(40);
    Press("BtnOk");
    Frames(40);
    EXPECT_TRUE(IsShown("UILoadingOverlayView"));
    EXPECT_FALSE(EventSystem::Current().IsListening());
    // Waits for at most 3000 frames of 0.1 seconds, which is 300 seconds of game time, and stops
    // as soon as input is back. That happens when the upload is given up.
    for (int i = 0; i < 3000 && !EventSystem::Current().IsListening(); ++i) Frame(0.1f);
    EXPECT_FALSE(IsShown("UILoadingOverlayView")) << "the upload has failed";
    // The link is still there, so the failed upload has ended the sign-out before the account was
    // left.
    EXPECT_TRUE(accounts.HasLinkedProviders());

    // Another phone has backed up with a newer version of the game: the notice waits for a tap.
    auto& cloud = project.Resolve<LocalCloudSave>();
    cloud.Answer = EAnswer::Succeeds;
    const std::vector<std::string> keys{"backup_manifest"};
    auto texts = Finish(cloud.Load(keys));
    // The stored manifest is loaded, changed and saved again, so that its entry appears to come
    // from another device with a higher game version and a higher backup version than this one.
    Json manifest = Json::Parse(texts["backup_manifest"], "manifest");
    Json& entry = manifest["profileMetadata"]["default"];
    entry["gameVersion"] = "99.0.0";
    entry["deviceId"] = "other";
    entry["backupVersion"] = 99;
    texts["backup_manifest"] = manifest.ToText();
    Finish(cloud.Save(texts));
    // The signal carries the source that its sender waits for. Keeping it lets the test decide
    // when the notice counts as read.
    CompletionSource<> seen;
    Subscription notice = project.Signals().Subscribe<BackupNeedsUpdateSignal>(
        [&](const BackupNeedsUpdateSignal& signal) { seen = signal.Seen; });
    accounts.ShowLogoutConfirmation();
    Frames(40);
    Press("BtnOk");
    Frames(40);
    // The notice needs a tap, so the input blocked for the sign-out must be free again while it
    // waits.
    EXPECT_TRUE(EventSystem::Current().IsListening());
    seen.Set();
    Frames(40);
    EXPECT_TRUE(accounts.HasLinkedProviders()) << "the progress is not in the cloud";
}

TEST_F(PlayerProfileTest, AMilestoneForEachLevelTheHighestOnTop) {
    auto popup = Open<LevelBonusPopupPresenter>();
    const auto& models = popup->View->levelBonusMilestoneAdapter->Models();
    ASSERT_GT(models.size(), 5u);
    EXPECT_EQ(models.back().ProgressLevel, 1);
    EXPECT_TRUE(models.back().IsCurrent);
    EXPECT_TRUE(models.front().IsNext);
    // The list runs from the highest level down to 1. If the first id carries the number of
    // entries, as "Level_50" would with 50 of them, no level is left out or doubled.
    EXPECT_EQ(models.front().Record->Id, Format("Level_{0}", models.size()));
}

TEST_F(PlayerProfileTest, TheFirstVisitBringsAPresent) {
    Own("gem", 0);
    Open<CommunityPopupPresenter>();
    Press("linkButton");
    Frames(5);
    EXPECT_EQ(Owned("gem"), 20);
    Press("btnClaim");
    Frames(60);
    EXPECT_EQ(project.Resolve<LocalBrowser>().Last, "https://example.org/campfire");
    // Pressing a control that isn't there throws, which shows that the popup has closed after the
    // reward.
    EXPECT_THROW(Press("linkButton"), Error) << "its row closes it";
}

TEST_F(PlayerProfileTest, HeIsAskedForStarsThreeTimesAtMost) {
    // One minute before midnight, so a rule that only compared dates would ask again almost at
    // once. One day after "later" is still too early, two days are enough.
    Clock::Set(DateTime(2026, 3, 16, 23, 59, 0, DateKind::Utc));
    Start();
    auto& rating = project.Resolve<RatingManager>();
    for (int i = 0; i < RatingManager::MaxShowCount; ++i) {
        EXPECT_TRUE(rating.IsEligibleToShow());
        rating.HandleLaterTapped();
        EXPECT_FALSE(rating.IsEligibleToShow());
        Clock::Advance(86'400);
        EXPECT_FALSE(rating.IsEligibleToShow());
        Clock::Advance(86'400);
    }
    // Two days have passed since the last answer, so the waiting time can't be the reason any
    // more: the number of requests is used up.
    EXPECT_FALSE(rating.IsEligibleToShow());
}

TEST_F(PlayerProfileTest, HeIsAskedForStarsAMomentAfterTheBossHasFallen) {
    RegisterComponents<MainScreenView>();
    {
        Log::Capture ignored; // most services of that screen are not installed
        Open<PlayPresenter>();
    }
    project.Signals().Fire(BossDefeatedSignal{});
    // The cast gives null for any other screen, so the result serves as yes or no.
    auto isAsked = [&] { return dynamic_cast<RatingPopupPresenter*>(screens->CurrentActiveScreen.Get().get()); };
    Frames(45); // 0.9 seconds
    EXPECT_FALSE(isAsked());
    // At 0.02 seconds a frame, 60 frames make 1.2 seconds. The popup must therefore come between
    // 0.9 and 1.2 seconds after the signal.
    Frames(15);
    EXPECT_TRUE(isAsked());
}

} // namespace
} // namespace Game
