// Anonymous account from the first start on, linking, restored sessions, failures.
#include "Kit/Auth/AuthService.h"

#include "Engine/Async/Loop.h"
#include "Engine/Base/Log.h"
#include "Engine/Data/Files.h"
#include "Engine/Services/Account.h"

#include <filesystem>
#include <gtest/gtest.h>

namespace Kit {
namespace {

// Drives the account service against a local account whose data lies in the profile folder. The
// constructor empties that folder, so each test begins as a first start, while a second Start
// within a test finds what the first one left. Finish turns the loop until a task is done, and
// changes of the session are collected in `told`. A service is local to its test and is destroyed
// before the fixture, so the tests end `following` while the service still exists.
struct Auth : testing::Test {
    Auth() { std::filesystem::remove_all(ProfileFolder()); }
    template<class T> T Finish(Task<T> task) {
        // At most 1000 steps of 0.1 s, that is 100 s of game time. A service that never answers
        // must be given up within that time.
        for (int i = 0; i < 1000 && !task.IsDone(); ++i) loop.Update(0.1f);
        return task.Result();
    }
    // The game is started.
    std::unique_ptr<IAuthService> Start() {
        account = std::make_unique<LocalAccount>();
        auto auth = MakeUGSAuthService(*account);
        following = auth->OnAuthStateChanged.Subscribe([this](const AuthSessionInfo& info) { told.push_back(info); });
        return auth;
    }
    Loop loop;
    Log::Capture log;
    std::unique_ptr<LocalAccount> account;
    std::vector<AuthSessionInfo> told;
    Subscription following;
};

TEST_F(Auth, GoesOnWithTheSessionOfTheLastRun) {
    auto first = Start();
    AuthResult none = Finish(first->InitializeAsync());
    EXPECT_EQ(none.ErrorMessage, "Initialized but no cached session. Call SignInAnonymouslyAsync().");
    EXPECT_EQ(first->State(), AuthState::SignedOut);
    AuthResult made = Finish(first->SignInAnonymouslyAsync());
    EXPECT_TRUE(made.IsSuccess && made.IsAnonymous && !made.IsSessionRestored);
    ASSERT_EQ(told.size(), 1u);
    EXPECT_EQ(told[0].PlayerId, made.PlayerId);

    following.End();
    auto second = Start();
    // The new service reads the session from the profile folder, so the player stays the same and
    // no second account is made.
    AuthResult restored = Finish(second->SignInAnonymouslyAsync()); // initializes by itself
    EXPECT_TRUE(restored.IsSessionRestored);
    EXPECT_EQ(restored.PlayerId, made.PlayerId);
    Finish(second->InitializeAsync());
    // One entry comes from each of the two sign-ins. Initializing again after the sign-in must not
    // tell the listeners anything.
    EXPECT_EQ(told.size(), 2u) << "nothing has changed since";
    following.End();
}

TEST_F(Auth, LinksAndLeadsBackToTheSamePlayer) {
    auto auth = Start();
    EXPECT_EQ(Finish(auth->LinkAccountAsync(AuthProvider::Apple, "me")), LinkResult::Failed) << "nobody is signed in";
    std::string player = Finish(auth->SignInAnonymouslyAsync()).PlayerId;
    EXPECT_EQ(Finish(auth->LinkAccountAsync(AuthProvider::Apple, "me")), LinkResult::Success);
    EXPECT_EQ(Finish(auth->LinkAccountAsync(AuthProvider::Anonymous, "me")), LinkResult::Failed);
    EXPECT_FALSE(auth->IsAnonymous());
    EXPECT_EQ(auth->LinkedProviders(), std::vector{AuthProvider::Apple});

    Finish(auth->SignOutAsync());
    EXPECT_EQ(told.back().State, AuthState::SignedOut);
    EXPECT_TRUE(auth->PlayerId().empty() && !auth->IsAnonymous() && auth->LinkedProviders().empty());
    // Signing out drops the cached session, so the next anonymous sign-in makes a new player
    // instead of restoring the old one.
    EXPECT_NE(Finish(auth->SignInAnonymouslyAsync()).PlayerId, player);
    // "me" still belongs to the first player. Linking must not move it to the new one; signing in
    // with it leads back to the first.
    EXPECT_EQ(Finish(auth->LinkAccountAsync(AuthProvider::Apple, "me")), LinkResult::AlreadyLinked);
    EXPECT_EQ(Finish(auth->SignInWithProviderAsync(AuthProvider::Anonymous, "")).ErrorMessage,
              "Unsupported provider for sign-in: Anonymous");
    EXPECT_EQ(Finish(auth->SignInWithProviderAsync(AuthProvider::Apple, "me")).PlayerId, player);
    Finish(auth->UnlinkAccountAsync(AuthProvider::Apple));
    EXPECT_TRUE(auth->IsAnonymous());
    following.End();
}

// The game starts all the same.
TEST_F(Auth, SurvivesAServiceThatRefusesOrNeverAnswers) {
    for (EAnswer answer : {EAnswer::Fails, EAnswer::NeverComes}) {
        auto auth = Start();
        // Set after Start and before the first call, so that the initialization itself meets the
        // trouble. The second round keeps the profile folder, and so the session, of the first.
        account->Answer = answer;
        EXPECT_FALSE(Finish(auth->InitializeAsync()).IsSuccess);
        EXPECT_EQ(auth->State(), AuthState::Error);
        AuthResult failed = Finish(auth->SignInAnonymouslyAsync());
        EXPECT_FALSE(failed.IsSuccess || failed.ErrorMessage.empty());
        account->Answer = EAnswer::Succeeds;
        // The same service object must recover from its Error state without a restart.
        EXPECT_TRUE(Finish(auth->SignInAnonymouslyAsync()).IsSuccess);
        following.End();
    }
    EXPECT_GT(log.Count(Log::Level::Warning), 0);
    EXPECT_EQ(log.Count(Log::Level::Error), 0) << log.Text();
}

TEST_F(Auth, AStandInPlaysWithoutAnyService) {
    auto auth = MakeEditorAuthService("this machine");
    std::string player = Finish(auth->SignInAnonymouslyAsync()).PlayerId;
    // "editor_" has 7 characters, which leaves 8 for the rest of the id.
    EXPECT_TRUE(player.starts_with("editor_") && player.size() == 15) << player;
    EXPECT_EQ(Finish(auth->LinkAccountAsync(AuthProvider::Apple, "")), LinkResult::Success);
    EXPECT_EQ(Finish(auth->LinkAccountAsync(AuthProvider::Apple, "")), LinkResult::AlreadyLinked);
    Finish(auth->SignOutAsync());
    EXPECT_FALSE(auth->IsSignedIn());
    EXPECT_EQ(Finish(auth->SignInAnonymouslyAsync()).PlayerId, player);
}

} // namespace
} // namespace Kit
