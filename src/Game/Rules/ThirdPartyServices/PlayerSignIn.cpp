#include "Game/Rules/ThirdPartyServices/PlayerSignIn.h"

#include "Engine/Async/Timeout.h"
#include "Engine/Base/Log.h"
#include "Engine/Outside/NextTry.h"
#include "Kit/Auth/AuthService.h"
#include "Kit/Backup/BackupService.h"
#include "Kit/DataManager/MasterDataManager.h"

namespace Game {

Task<> PlayerSignIn::SignIn(double longest) {
    if (first.IsDone()) first = Try();
    try {
        co_await WithTimeout(first, longest, lifetime.Token());
    } catch (const TimedOut&) { Log::Warning("[Auth] There is no answer yet. Continuing offline."); }
    if (!auth.IsSignedIn() && later.IsDone()) later = TryLater();
}

Task<> PlayerSignIn::Try() {
    AuthResult result = co_await WithCancel(auth.InitializeAsync(), lifetime.Token());
    if (!result.IsSuccess && auth.State() != AuthState::Error)
        result = co_await WithCancel(auth.SignInAnonymouslyAsync(), lifetime.Token());
    if (result.IsSuccess)
        Log::Info("[Auth] Signed in. PlayerId: {0}", result.PlayerId);
    else
        Log::Warning("[Auth] Auth failed: {0}. Continuing offline.", result.ErrorMessage);
}

Task<> PlayerSignIn::TryLater() {
    Task<> answer = first;
    co_await WithCancel(answer, lifetime.Token());
    while (auth.State() == AuthState::Error) { // whoever has signed out himself stays so
        co_await NextTry(lifetime.Token());
        if (auth.State() == AuthState::Error) co_await Try();
    }
    auto isPlaying = [this] { return data.IsReady(); };
    co_await Until(isPlaying, lifetime.Token()); // a backup that comes down then loads the game anew
    if (auth.IsSignedIn()) co_await WithCancel(backups.CheckAndRecoverAsync(), lifetime.Token());
}

} // namespace Game
