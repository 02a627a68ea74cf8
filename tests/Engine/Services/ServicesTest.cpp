/*
 * Tries the local versions of the game's services, which imitate accounts, cloud, remote values,
 * ads and a store without any server. Most calls only start something: the answer arrives as a
 * finished task or an event while the loop is updated, so a test makes the call, drives the loop
 * and then looks at the outcome. What accounts, cloud texts and orders store outlives the service
 * object, and a second object in the same test therefore plays the next run of the game. The last
 * test checks that the container binds interfaces to these local classes.
 */
#include "Engine/Services/Services.h"
#include "Engine/Async/Loop.h"
#include "Engine/Data/Files.h"
#include "Engine/Inject/Container.h"
#include "Engine/Services/Ads.h"
#include "Engine/Services/Cloud.h"
#include "Engine/Services/Device.h"
#include "Engine/Services/Reports.h"
#include "Engine/Services/Store.h"

#include <gtest/gtest.h>

using namespace Engine;

namespace {

struct ServicesTest : testing::Test {
    ServicesTest() {
        // Accounts or orders left by an earlier test would otherwise be found again and change the
        // outcome.
        for (auto& file : ListFiles(ProfileFolder())) DeleteFile(ProfileFolder() + "/" + file);
    }
    // Updates the loop up to five times until the task is done. Done includes failed, so callers
    // still have to look at Result. A failing ASSERT leaves only this function and not the test
    // that called it.
    template<class T> void Finish(const Task<T>& task) {
        for (int i = 0; i < 5 && !task.IsDone(); ++i) loop.Update(0.1f);
        ASSERT_TRUE(task.IsDone());
    }
    Loop loop;
};

AccountCredential From(std::string provider, std::string token) { return {provider, token, "", "", "", ""}; }

} // namespace

// Accounts and their cloud texts survive a restart; another player has his own.
TEST_F(ServicesTest, AccountsAndTheirTextsOutliveTheRun) {
    std::string player;
    {
        LocalAccount account;
        LocalCloudSave cloud(account);
        // Nobody is signed in yet, so there is no player to save for, and the task fails with a
        // ServiceError.
        Task<> tooEarly = cloud.Save({{"a", "1"}});
        Finish(tooEarly);
        EXPECT_THROW(tooEarly.Result(), ServiceError);
        Finish(account.Initialize());
        EXPECT_FALSE(account.IsSignedIn());
        Finish(account.SignInAnonymously());
        Finish(account.Link(From("apple.com", "me")));
        Finish(cloud.Save({{"a", "1"}, {"b", "2"}}));
        player = account.PlayerId();
    }
    // New objects stand for the next start of the game. Initialize alone has to bring the player
    // back, without another sign-in.
    LocalAccount account;
    LocalCloudSave cloud(account);
    Finish(account.Initialize());
    EXPECT_EQ(account.PlayerId(), player);
    EXPECT_EQ(account.Identities(), std::vector<std::string>{"apple.com"});
    auto load = cloud.Load({"b", "c", "a"});
    Finish(load);
    // "c" was never saved and is left out instead of coming back empty. The others keep the order
    // in which they were asked for, b before a.
    EXPECT_EQ(load.Result(), (OrderedMap<std::string, std::string>{{"b", "2"}, {"a", "1"}}));

    account.SignOut(true);
    Finish(account.SignInAnonymously());
    // After that sign-out an anonymous sign-in makes a new player, and the texts of the first one
    // are not visible to him.
    EXPECT_NE(account.PlayerId(), player);
    load = cloud.Load({"a"});
    Finish(load);
    EXPECT_TRUE(load.Result().empty());
    // "me" still belongs to the first player. Linking it to the second must fail with
    // AlreadyLinked, while signing in with it leads back to the first.
    Task<> link = account.Link(From("apple.com", "me"));
    Finish(link);
    try {
        link.Result();
        FAIL() << "The identity leads to somebody else";
    } catch (const ServiceError& error) { EXPECT_EQ(error.Code, IAccount::AlreadyLinked); }
    Finish(account.SignIn(From("apple.com", "me")));
    EXPECT_EQ(account.PlayerId(), player);
}

TEST_F(ServicesTest, ServicesFailOrStaySilentWhenTold) {
    // Declared outside the block because both tasks have to outlive the functions object that made
    // them.
    std::optional<Task<Json>> silent, late;
    {
        LocalCloudFunctions functions;
        // The key joins module and function with a slash, as CallModule looks it up. The function
        // adds one to Id, so 4 gives 5.
        functions.Functions["Mail/Claim"] = [](const Json& arguments) { return Json(arguments["Id"].AsInt() + 1); };
        Json arguments = Json::Object({{"Id", 4}});
        auto call = functions.CallModule("Mail", "Claim", arguments);
        EXPECT_FALSE(call.IsDone()); // never within the call
        Finish(call);
        EXPECT_EQ(call.Result().AsInt(), 5);

        functions.Answer = EAnswer::Fails;
        functions.Failure = {429, "Slower"};
        call = functions.CallModule("Mail", "Claim", arguments);
        // The way to answer is fixed when a call is made: the call above still fails although
        // Answer changes before the loop runs.
        functions.Answer = EAnswer::NeverComes; // for calls from now on
        silent = functions.CallModule("Mail", "Claim", arguments);
        Finish(call);
        EXPECT_THROW(call.Result(), ServiceError);
        // A hundred simulated seconds pass, and the silent call neither succeeds nor fails by
        // itself.
        for (int i = 0; i < 100; ++i) loop.Update(1);
        EXPECT_FALSE(silent->IsDone());
        functions.Answer = EAnswer::Succeeds;
        late = functions.CallModule("Mail", "Claim", arguments);
    }
    loop.Update(1);
    // The block has destroyed the functions object. That cancels the call that would have
    // succeeded as well as the silent one, so nobody keeps waiting.
    EXPECT_THROW(late->Result(), Cancelled);
    EXPECT_TRUE(silent->IsDone());
    EXPECT_THROW(silent->Result(), Cancelled);
}

TEST_F(ServicesTest, RemoteValuesCountOnceActivated) {
    LocalRemoteConfiguration remote;
    remote.Values = Json::Object({{"enable_ads", true}, {"version", "v2"}});
    Finish(remote.Fetch());
    EXPECT_EQ(remote.FetchStatus(), EFetch::Succeeded);
    // Fetching only stores the values; until Activate they can't be found, so they don't change in
    // the middle of a game.
    EXPECT_FALSE(remote.Find("version"));
    Finish(remote.Activate());
    EXPECT_EQ(remote.Find("version"), "v2");
    // Values are handed out as text, so the boolean true arrives as "true".
    EXPECT_EQ(remote.Find("enable_ads"), "true");
    remote.Answer = EAnswer::Fails;
    Finish(remote.Fetch());
    EXPECT_EQ(remote.FetchStatus(), EFetch::Failed);
}

TEST_F(ServicesTest, AdsTellTheirStoryInLaterFrames) {
    LocalAds ads;
    std::vector<EAdEvent> story;
    auto listening = ads.OnEvent.Subscribe([&](const AdEvent& event) { story.push_back(event.Kind); });
    auto show = [&] {
        ads.Load(EAdFormat::Rewarded, "unit");
        loop.Update(0.1f);
        // Forgets events of the loading, so that the story holds only what Show causes. Nothing
        // may be added within Show itself, which the check after it proves.
        story.clear();
        ads.Show(EAdFormat::Rewarded, "unit", "double_gold");
        EXPECT_TRUE(story.empty());
        for (int i = 0; i < 3; ++i) loop.Update(0.1f);
        return story;
    };
    using enum EAdEvent;
    EXPECT_EQ(show(), (std::vector{Displayed, RevenuePaid, RewardEarned, Hidden}));
    // Showing uses the ad up. The next show() works only because it begins with another Load.
    EXPECT_FALSE(ads.IsReady(EAdFormat::Rewarded, "unit"));
    ads.EarnsReward = false;
    EXPECT_EQ(show(), (std::vector{Displayed, RevenuePaid, Hidden}));
    ads.Answer = EAnswer::Fails;
    EXPECT_EQ(show(), (std::vector{DisplayFailed}));
}

// A paid order that wasn't confirmed before the game ended is reported again.
TEST_F(ServicesTest, OrdersComeAgainUntilTheyAreConfirmed) {
    std::vector<StoreProduct> catalogue(1);
    catalogue[0].Id = "gems";
    {
        LocalStore store;
        // Holds purchases back until Approve, which is why no order is pending after the update
        // below. The unknown product fails regardless of this.
        store.Defers = true;
        Finish(store.Fetch(catalogue));
        int pending = 0;
        std::string failure;
        auto paid = store.OnPending.Subscribe([&] { ++pending; });
        auto failed = store.OnFailed.Subscribe([&](const StoreOrder& order) { failure = order.FailureReason; });
        store.Purchase("gems");
        store.Purchase("nothing");
        loop.Update(0.1f);
        EXPECT_EQ(pending, 0);
        EXPECT_EQ(failure, "ProductUnavailable");
        store.Approve();
        EXPECT_EQ(pending, 1);
    }
    // Two more runs of the game. The first gets the unconfirmed order again and confirms it, so
    // the second gets none.
    for (int expected : {1, 0}) {
        LocalStore store;
        std::vector<StoreOrder> pending;
        // Subscribed before Fetch, because that is when open orders are reported again; a later
        // listener would miss them.
        auto paid = store.OnPending.Subscribe([&](const StoreOrder& order) { pending.push_back(order); });
        Finish(store.Fetch(catalogue));
        ASSERT_EQ(int(pending.size()), expected);
        for (auto& order : pending) store.Confirm(order);
        loop.Update(0.1f);
    }
}

TEST_F(ServicesTest, EveryServiceIsBound) {
    Container container;
    InstallServices(container);
    container.Start();
    // The interface and the local class lead to one object, so a test can inspect through the
    // class what the game did through the interface.
    EXPECT_EQ(&container.Resolve<ICloudSave>(), &container.Resolve<LocalCloudSave>());
    container.Resolve<IAnalytics>().Log("level_up", Json::Object({{"Level", 3}}));
    EXPECT_EQ(container.Resolve<LocalAnalytics>().Find("level_up")->Parameters["Level"].AsInt(), 3);
    // An event logged for analytics isn't passed on to attribution.
    EXPECT_EQ(container.Resolve<LocalAttribution>().Find("level_up"), nullptr);
    // Nothing is compared from here on; that each interface can be resolved is the test.
    container.Resolve<IStore>(), container.Resolve<IAds>(), container.Resolve<INetwork>(),
        container.Resolve<IBrowser>();
    container.Resolve<IHaptics>(), container.Resolve<ICrashReports>(), container.Resolve<IRemoteConfiguration>();
}
