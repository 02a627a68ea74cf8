// One player, two devices, one cloud, with the whole game on each device.

#include "Engine/Application/Application.h"
#include "Engine/Async/KeepAwake.h"
#include "Engine/Base/Clock.h"
#include "Engine/Base/Log.h"
#include "Engine/Data/Files.h"
#include "Engine/Data/Preferences.h"
#include "Engine/Scene/SceneManager.h"
#include "Engine/Services/Ads.h"
#include "Engine/Services/Cloud.h"
#include "Engine/Services/Device.h"
#include "Engine/Services/Identities.h"
#include "Engine/Services/Store.h"
#include "Engine/UI/Testing.h"
#include "Foundation/ToolsCollection/TransactionManager.h"
#include "Foundation/ToolsCollection/Wallet.h"
#include "Game/Rules/Shop/ShopManager.h"
#include "Game/Rules/UserData/InventoryManager.h"
#include "Game/Screens/PlayerProfile/AccountLinkingService.h"
#include "Game/Screens/ShopScreens/GachaReveal.h"
#include "Game/Screens/ShopScreens/ShopScreen.h"
#include "Game/Start/Installers/GameProjectInstaller.h"
#include "Game/Start/Installers/GameSceneDirector.h"
#include "Kit/Auth/AuthService.h"
#include "Kit/Backup/BackupService.h"
#include "Kit/DataManager/HandleLocalDataServices.h"
#include "Kit/UIModule/RootUICanvas.h"
#include "Kit/UIModule/ScreenManager.h"
#include "Platform/AdsServices/AdServices.h"
#include "Platform/IAPServices/IapServices.h"
#include "Platform/RemoteConfig/RemoteConfig.h"

#include <filesystem>
#include <gtest/gtest.h>
#include <set>
#include <thread>
#include <unistd.h>

using namespace Game;
using namespace Engine::Testing;

namespace {

// Runs the whole game for one device at a time, with a data folder per device and one cloud folder
// that they share. Take ends the running game and starts it on the named device, Comes runs frames
// until a control is visible, and Leave sends the game to the background until its save is written
// and uploaded. A test therefore takes a device, waits for the main screen, plays, and leaves
// before it changes over; without Leave the change is a kill. The tests then check what progress,
// purchases and sign-ins have become after such changes and after network failures.
struct TwoDevices : testing::Test {
    // The folder name contains the process id, which the system can give out again, so remains of
    // an earlier run are removed first.
    TwoDevices() { std::filesystem::remove_all(root); }
    ~TwoDevices() override {
        // The game goes first, since it still writes into the folder that is deleted below.
        game.reset();
        Clock::Reset();
        std::filesystem::remove_all(root);
    }

    // Switches to this device; the game on the other one is killed.
    void Take(const std::string& phone, EAnswer network = EAnswer::Succeeds) {
        // Ends the old game before the new one is made, so two never run at once. References to
        // its services are invalid from here on.
        game.reset();
        Options options;
        options.Headless = true;
        // The device's folder outlives the game, so taking the same device again continues with
        // what was saved there.
        options.Data = root + "/" + phone;
        options.Cloud = root + "/cloud";
        game = std::make_unique<Application>(options);
        Preferences::Shared().Set("EnableFTUE", 0); // no story
        InstallGame(game->Services());
        game->Services().Start();
        // The services have to be started before their answers can be changed, and the loading
        // scene has to come afterwards to meet the failure.
        if (network != EAnswer::Succeeds) CutOff(network);
        SceneManager::Load(GameSceneDirector::LoadingScene).Forget();
    }
    // All external services fail or don't answer.
    void CutOff(EAnswer answer) {
        // A lambda's template arguments are awkward to name in a call, so the types travel as
        // empty std::type_identity values, and the fold expression sets the answer of one service
        // after the other.
        auto cut = [&]<class... Service>(std::type_identity<Service>...) {
            ((game->Services().Resolve<Service>().Answer = answer), ...);
        };
        cut(std::type_identity<LocalAccount>(), std::type_identity<LocalAds>(),
            std::type_identity<LocalCloudFunctions>(), std::type_identity<LocalCloudSave>(),
            std::type_identity<LocalIdentities>(), std::type_identity<LocalRemoteConfiguration>(),
            std::type_identity<LocalStore>());
        // The network itself either works or fails. When the services are to stay silent, it
        // counts as failed.
        game->Services().Resolve<LocalNetwork>().Answer = answer == EAnswer::Succeeds ? answer : EAnswer::Fails;
    }
    void Frames(int count) {
        for (; count > 0; --count) {
            game->Frame(1 / 60.f);
            std::this_thread::sleep_for(std::chrono::microseconds(100)); // records are written beside the game
        }
    }
    bool Comes(std::string_view control) {
        // Waits up to 1200 frames, 20 seconds of game time. IsShown throws as long as the control
        // doesn't exist, which here means to go on waiting. The 40 frames after the find let the
        // screen settle before something is pressed.
        for (int i = 0; i < 1200; ++i) {
            Frames(1);
            try {
                if (IsShown(control)) return Frames(40), true;
            } catch (const Error&) {} // not there yet
        }
        return false;
    }
    template<class T> T Finish(Task<T> task) {
        // The task moves on with the game's frames, so they have to run while it is awaited. The
        // limit of 2000 keeps a task that never ends from running frames forever.
        for (int i = 0; i < 2000 && !task.IsDone(); ++i) Frames(1);
        return task.Result();
    }
    // Ends when the last save is written and uploaded, however busy the machine is.
    void Leave() {
        // Going to the background starts the save. The frames that follow have a length of 0: they
        // carry the work on without letting game time pass. The game stays in the background
        // afterwards, so a test that plays on must bring it back itself.
        Application::SetInBackground(true);
        for (int i = 0; KeepAwake::IsNeeded() && i < 5000; ++i) {
            game->Frame(0);
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
    }
    WalletManager& Wallet() { return game->Services().Resolve<WalletManager>(); }
    int Gold() { return Wallet().Get("gold")->Get(); }

    // Uses the memory file system where there is one, since these tests write and delete many
    // files. It has to stand before root, because members are initialized in the order of their
    // declaration.
    std::string folders = std::filesystem::exists("/dev/shm") ? "/dev/shm/" : testing::TempDir();
    std::string root = folders + "phones-" + std::to_string(::getpid());
    std::unique_ptr<Application> game;
    Subscription subscription;
};

TEST_F(TwoDevices, ProgressIsNeverLostBetweenThem) {
    Take("a");
    ASSERT_TRUE(Comes("MainScreenView"));
    const int start = Gold();
    Wallet().Add("gold", 100);
    auto& account = game->Services().Resolve<IAuthService>();
    EXPECT_EQ(Finish(account.LinkAccountAsync(AuthProvider::Apple, "me")), LinkResult::Success);
    Leave();

    // Signs in on the other device.
    Take("b");
    ASSERT_TRUE(Comes("MainScreenView"));
    // Before the sign-in this device has a new player of its own, without the 100 gold from the
    // first.
    EXPECT_EQ(Gold(), start);
    EXPECT_TRUE(
        Finish(game->Services().Resolve<IAuthService>().SignInWithProviderAsync(AuthProvider::Apple, "me")).IsSuccess);
    // The restore replaces the saved profile; the reload after it makes the running game use it.
    Finish(game->Services().Resolve<IBackupService>().RestoreProfileAsync("default"));
    Finish(game->Services().Resolve<GameSceneDirector>().ReloadGame());
    ASSERT_TRUE(Comes("MainScreenView"));
    EXPECT_EQ(Gold(), start + 100);
    Wallet().Add("gold", 1000);
    Leave();

    // The first device still has the older progress, and has continued offline.
    Take("a");
    ASSERT_TRUE(Comes("MainScreenView"));
    EXPECT_EQ(Gold(), start + 1100) << "nothing was played here since";
    // Followed by a change without Leave, so this gold doesn't reach the cloud. The other device
    // then goes from 1100 to 11100 above the start and uploads, and the two have parted.
    Wallet().Add("gold", 7);
    Take("b");
    ASSERT_TRUE(Comes("MainScreenView"));
    Wallet().Add("gold", 10000);
    Leave();

    Take("a");
    ASSERT_TRUE(Comes("UIPopupNotice")) << "both have gone on, and he is asked";
    // OK takes the cloud's progress and gives up what was won here alone.
    Press("BtnOk");
    ASSERT_TRUE(Comes("MainScreenView"));
    EXPECT_EQ(Gold(), start + 11100) << "the cloud's";

    Wallet().Add("gold", 3);
    Take("b");
    ASSERT_TRUE(Comes("MainScreenView"));
    Wallet().Add("gold", 50000);
    Leave();
    Take("a");
    ASSERT_TRUE(Comes("UIPopupNotice"));
    // Cancel keeps this phone's progress, about 11100 above the start, against 61100 in the cloud.
    // The limit of 50000 lies between them, so the check doesn't depend on whether the last 3 gold
    // were saved before the kill.
    Press("BtnCancel");
    ASSERT_TRUE(Comes("MainScreenView"));
    const int kept = Gold();
    EXPECT_LT(kept, start + 50000) << "this phone's";
    // Uploads the decision, so the other device finds it in the cloud and takes it over without a
    // question.
    Leave();
    Take("b");
    ASSERT_TRUE(Comes("MainScreenView"));
    EXPECT_EQ(Gold(), kept) << "he has decided for both";
}

TEST_F(TwoDevices, TheLogTellsHowThePlayerWasSignedIn) {
    // The order matters, as the three starts share one device: the first gets no answer, the
    // second signs in for the first time, and the third finds the session of the second.
    std::pair<EAnswer, const char*> starts[] = {
        {EAnswer::NeverComes, "[GameInit] Auth failed: no answer yet. Continuing offline."},
        {EAnswer::Succeeds, "[GameInit] Anonymous auth complete. PlayerId: "},
        {EAnswer::Succeeds, "[GameInit] Auth session restored. PlayerId: "}};
    for (const auto& [answer, message] : starts) {
        // Made before the start, so that it also catches what is logged while the game loads.
        Log::Capture log;
        Take("a", answer);
        ASSERT_TRUE(Comes("MainScreenView"));
        EXPECT_TRUE(log.Contains(message)) << message;
    }
}

TEST_F(TwoDevices, WithoutANetworkEverythingElseGoesOn) {
    int gold = 0;
    for (const EAnswer answer : {EAnswer::Fails, EAnswer::NeverComes}) {
        Log::Capture log;
        Take("a", answer);
        ASSERT_TRUE(Comes("MainScreenView")) << static_cast<int>(answer);
        // The second round starts from the files of the first, so the gold must have survived on
        // the device alone.
        EXPECT_GE(Gold(), gold) << "what he won is kept on the phone";
        Wallet().Add("gold", 100);
        gold = Gold();
        Press("BtnInventory");
        ASSERT_TRUE(Comes("InventoryScreenView"));
        Leave();
    }
    Take("a");
    ASSERT_TRUE(Comes("MainScreenView"));
    EXPECT_EQ(Gold(), gold);
    Leave();
    // The last start has a network, and leaving has uploaded, so a backup version now exists.
    EXPECT_GT(game->Services().Resolve<IHandleLocalDataServices>().GetCurrentProfileMetadata()->BackupVersion, 0);
}

// Started offline. When the player returns to the game, or after a while, the network works and everything is loaded.
TEST_F(TwoDevices, WhoGetsANetworkLaterHasEverythingThen) {
    // Like Comes, but counts the frames and returns without the settling time: 90 frames are 1.5
    // seconds.
    auto secondsToStart = [this] {
        int frames = 0;
        for (bool plays = false; !plays && frames < 1200; ++frames) {
            Frames(1);
            try {
                plays = IsShown("MainScreenView");
            } catch (const Error&) {} // not there yet
        }
        return frames / 60.0;
    };
    Take("home");
    // A start with a working network is the yardstick, so the limits below don't depend on how
    // long loading takes by itself.
    const double usual = secondsToStart();
    for (const EAnswer answer : {EAnswer::Fails, EAnswer::NeverComes}) {
        SCOPED_TRACE(static_cast<int>(answer));
        Log::Capture log;
        // A device of its own for each case, so that neither has a backup or a session from the
        // other.
        Take(answer == EAnswer::Fails ? "train" : "hotel", answer);
        // A failure is known at once and may cost 0.3 seconds. Silence has to be waited out before
        // the game goes on, hence 4.5.
        EXPECT_LT(secondsToStart(), usual + (answer == EAnswer::Fails ? 0.3 : 4.5));
        Container& services = game->Services();
        auto& data = services.Resolve<IHandleLocalDataServices>();
        EXPECT_EQ(data.GetCurrentProfileMetadata()->BackupVersion, 0);

        CutOff(EAnswer::Succeeds);
        if (answer == EAnswer::Fails) {
            Leave();
            // Coming back to the foreground is what makes the game try the services again; the 400
            // frames give it almost seven seconds for that.
            Application::SetInBackground(false);
            Frames(400);
        } else {
            // 800 frames of 0.1 seconds are 80 seconds, so at least one retry falls into them
            // without the player leaving the game.
            for (int i = 0; i < 800; ++i) game->Frame(0.1f); // the services are retried once a minute
        }
        EXPECT_TRUE(services.Resolve<IAuthService>().IsSignedIn());
        EXPECT_TRUE(services.Resolve<IAdServices>().IsRewardedAdReady(""));
        EXPECT_TRUE(services.Resolve<IIapServices>().IsProductAvailable("gem_pouch"));
        EXPECT_EQ(services.Resolve<IIapServices>().GetLocalizedPriceString("gem_trunk", ""), "$9.99");
        EXPECT_TRUE(services.Resolve<IRemoteConfig>().IsConfigFetchedSucceed());
        EXPECT_GT(data.GetCurrentProfileMetadata()->BackupVersion, 0) << "his progress is in the cloud";
    }
}

// The sign-in succeeds while the game loads, and the player has continued on another device since.
TEST_F(TwoDevices, TheNetworkComesWhileTheGameBegins) {
    const AuthProvider apple = AuthProvider::Apple;
    Take("a");
    ASSERT_TRUE(Comes("MainScreenView"));
    EXPECT_EQ(Finish(game->Services().Resolve<IAuthService>().LinkAccountAsync(apple, "me")), LinkResult::Success);
    Leave();
    Take("b");
    ASSERT_TRUE(Comes("MainScreenView"));
    Finish(game->Services().Resolve<IAuthService>().SignInWithProviderAsync(apple, "me"));
    Finish(game->Services().Resolve<IBackupService>().RestoreProfileAsync("default"));
    Finish(game->Services().Resolve<GameSceneDirector>().ReloadGame());
    ASSERT_TRUE(Comes("MainScreenView"));
    Leave();
    // The number of frames after which the network returns, so that the sign-in falls into
    // different stages of loading.
    for (const int frames : {1, 20, 34, 50}) {
        SCOPED_TRACE(frames);
        Take("a");
        ASSERT_TRUE(Comes("MainScreenView"));
        // The first device gets ahead in every round, so the second always has something newer to
        // fetch.
        Wallet().Add("gold", 1000);
        const int gold = Gold();
        Leave();

        Log::Capture log;
        Take("b", EAnswer::Fails);
        Frames(frames);
        CutOff(EAnswer::Succeeds);
        // Leaving and returning at once sets off the retry, without waiting for a save as Leave
        // does.
        Application::SetInBackground(true);
        Application::SetInBackground(false);
        auto has = [&](std::string_view control) {
            try {
                return IsShown(control);
            } catch (const Error&) { return false; } // not there yet
        };
        // Gold is asked for once the main screen is there, as the left side is evaluated first.
        // The loop ends as soon as the cloud's amount has arrived.
        for (int i = 0; i < 900 && !(has("MainScreenView") && Gold() == gold); ++i) {
            Frames(1);
            if (!has("UIPopupNotice")) continue; // the game was saved here meanwhile
            Frames(40);
            // If both sides have changes, OK chooses the cloud's, which is the amount the loop
            // waits for.
            Press("BtnOk");
            Frames(60);
        }
        EXPECT_TRUE(has("MainScreenView"));
        EXPECT_EQ(Gold(), gold) << log.Text();
        Leave();
    }
}

// Newer design tables don't count as progress on this device.
TEST_F(TwoDevices, NewSettingsAreNoProgress) {
    Take("a");
    ASSERT_TRUE(Comes("MainScreenView"));
    Finish(game->Services().Resolve<IAuthService>().LinkAccountAsync(AuthProvider::Apple, "me"));
    Leave();
    Take("b");
    ASSERT_TRUE(Comes("MainScreenView"));
    Finish(game->Services().Resolve<IAuthService>().SignInWithProviderAsync(AuthProvider::Apple, "me"));
    Finish(game->Services().Resolve<IBackupService>().RestoreProfileAsync("default"));
    Finish(game->Services().Resolve<GameSceneDirector>().ReloadGame());
    ASSERT_TRUE(Comes("MainScreenView"));
    Wallet().Add("gold", 1000);
    const int gold = Gold();
    Leave();
    // Lies ready before the device starts, so the game meets a newer version of its tables while
    // it loads.
    WriteFileWhole(root + "/a/services/remote.json", R"({"BlueprintVersion": "1.0.7"})");
    Take("a");
    Frames(5);
    // Saves in the middle of loading. If the new tables counted as progress, this device would
    // seem to have gone on by itself, and the next start would ask instead of showing the main
    // screen.
    Leave(); // while it loads
    Take("a");
    ASSERT_TRUE(Comes("MainScreenView")) << "he is asked which of the two is his";
    EXPECT_EQ(Gold(), gold);
}

// All account functions of the settings.
TEST_F(TwoDevices, HisAccountTakesHisProgressAlong) {
    // Resolved anew at each call, because Take replaces the game and its services.
    auto accounts = [this]() -> AccountLinkingService& { return game->Services().Resolve<AccountLinkingService>(); };
    const AuthProvider email = AuthProvider::EnginePlayerAccount;
    Take("a");
    ASSERT_TRUE(Comes("MainScreenView"));
    const int start = Gold();
    Wallet().Add("gold", 100);
    EXPECT_EQ(Finish(accounts().LinkAccountAsync(email)), LinkResult::Success);
    Frames(200);

    Wallet().Add("gold", 11);
    auto& network = game->Services().Resolve<LocalNetwork>();
    // The 11 gold just won may not be in the cloud yet. Logging out now would lose them, so it has
    // to fail and leave the account linked.
    network.Answer = EAnswer::Fails;
    {
        Log::Capture log;
        accounts().ShowLogoutConfirmation();
        ASSERT_TRUE(Comes("UIPopupNotice"));
        Press("BtnOk");
        Frames(200);
        EXPECT_TRUE(log.Contains("[AccountLinking] Logout failed"));
    }
    EXPECT_TRUE(accounts().HasLinkedProviders()) << "his progress is nowhere else";
    EXPECT_EQ(Gold(), start + 111);
    network.Answer = EAnswer::Succeeds;
    accounts().ShowLogoutConfirmation();
    ASSERT_TRUE(Comes("UIPopupNotice"));
    Press("BtnOk");
    Frames(100);
    ASSERT_TRUE(Comes("MainScreenView"));
    // The logout has put a new player in his place, who begins with the usual amount.
    EXPECT_EQ(Gold(), start) << "somebody else plays here now";

    Take("b");
    ASSERT_TRUE(Comes("MainScreenView"));
    EXPECT_EQ(Finish(accounts().LinkAccountAsync(email)), LinkResult::AlreadyLinked);
    accounts().ShowAlreadyLinkedConfirmation(email);
    ASSERT_TRUE(Comes("UIPopupNotice"));
    Press("BtnOk");
    Frames(100);
    ASSERT_TRUE(Comes("MainScreenView"));
    // Includes the 11 gold, so the logout uploaded the latest progress before it cleared the
    // device.
    EXPECT_EQ(Gold(), start + 111);
    EXPECT_TRUE(accounts().HasLinkedProviders());
}

// Killed during a purchase with real money: the goods are granted once, at the latest after the restart.
TEST_F(TwoDevices, WhatHePaidIsGivenOnce) {
    // A set, because the store may report an unfinished order again after a restart; the same
    // transaction must count once.
    std::set<std::string> paid;
    int start = -1;
    auto gems = [this] { return Wallet().Get("gem")->Get(); };
    auto begin = [&] {
        Take("a");
        // Subscribed before the first frame runs, so that orders reported during loading are noted
        // too.
        subscription = game->Services().Resolve<LocalStore>().OnPending.Subscribe(
            [&](const StoreOrder& order) { paid.insert(order.TransactionId); });
        // Returns a bool because the fatal assertions of GoogleTest need a function without a
        // result; the caller asserts instead.
        if (!Comes("MainScreenView")) return false;
        Frames(60);
        return true;
    };
    auto buy = [this] {
        auto& shop = game->Services().Resolve<ShopManager>();
        shop.PurchaseExchangePackage(shop.QueryExchangePackage("gem_pouch"), 1,
                                     [this](const TransactionResult& bought) {
                                         game->Services().Resolve<TransactionManager>().ReceivePayouts(bought).Forget();
                                     });
    };
    Log::Capture log;
    // How many frames the purchase gets before the next start kills the game, from none at all to
    // a full second. The short steps between aim at the moments when the order is paid but not yet
    // granted.
    for (const int frames : {0, 1, 60, 2, 3, 4, 5, 6, 8, 10, 12, 15, 20, 60, 1}) {
        ASSERT_TRUE(begin());
        if (start < 0) start = gems();
        // Each order brings 100 gems: with three noted he must have 300 more than at first,
        // neither 200 nor 400.
        EXPECT_EQ(gems(), start + 100 * std::ssize(paid)) << "killed before frame " << frames;
        buy();
        Frames(frames);
    }
    ASSERT_TRUE(begin());
    EXPECT_EQ(gems(), start + 100 * std::ssize(paid));
    // Makes sure that purchases did go through; with no orders the comparisons above would hold
    // without proving anything.
    EXPECT_GT(paid.size(), 3u);
}

// Killed after drawing from a chest, before it was opened.
TEST_F(TwoDevices, WhatHeHasDrawnIsHis) {
    size_t things = 0;
    auto count = [this] { return game->Services().Resolve<InventoryManager>().GetStorageItems().size(); };
    for (const int frames : {30, 90, 200, 400}) {
        Take("a");
        ASSERT_TRUE(Comes("MainScreenView"));
        Frames(60);
        // The first round has nothing to compare with and checks the count against itself. Each
        // later one must find the ten items that were drawn before the kill.
        EXPECT_EQ(count(), things > 0 ? things + 10 : count()) << "killed before frame " << frames;
        things = count();
        Wallet().Add("gem", 270);
        game->Services().Resolve<ScreenManager>().OpenScreen<ShopScreenPresenter>().Forget();
        Frames(60);
        for (auto* button :
             game->Services().Resolve<ScreenManager>().RootUICanvas->Owner().GetAllInChildren<PurchaseGachaButton>()) {
            // The shop has several such buttons, so the one for ten is picked by its label and the
            // search ends there.
            if (button->txtQuantity->Value != "Draw 10") continue;
            button->Button().Press();
            break;
        }
        // The next start kills the game after this, between half a second and almost seven seconds
        // into the draw.
        Frames(frames);
    }
    Take("a");
    ASSERT_TRUE(Comes("MainScreenView"));
    Frames(60);
    EXPECT_EQ(count(), things + 10);
}

} // namespace
