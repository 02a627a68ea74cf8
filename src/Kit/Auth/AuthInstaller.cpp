/*
 * Binds the authentication config and service, and forwards the service's state changes to the
 * signal bus, so listeners need not know the service.
 */
#include "Engine/Inject/Container.h"
#include "Engine/Services/Account.h"
#include "Kit/Auth/AuthService.h"
#include "Kit/Utilities/GameConfig.h"

namespace Kit {

namespace {
struct AuthAnnouncer {
    AuthAnnouncer(IAuthService& auth, SignalBus& bus)
        : following(auth.OnAuthStateChanged.Subscribe(
              [&bus](const AuthSessionInfo& session) { bus.Fire(AuthStateChangedSignal{session}); })) {}
    // Held as a member so that it lasts as long as the announcer.
    Subscription following;
};
} // namespace

void InstallAuth(Container& project) {
    project.DeclareSignal<AuthStateChangedSignal>();
    project.Bind<AuthConfig>().FromFactory([] { return std::make_shared<AuthConfig>(GetGameConfig<AuthConfig>()); });
    project.Bind<IAuthService>().FromFactory(
        [](Container& services) { return MakeUGSAuthService(services.Resolve<IAccount>()); });
    // Nothing here asks for the announcer, so without NonLazy it might not be created and no
    // change would be signalled.
    project.Bind<AuthAnnouncer>().NonLazy();
}

} // namespace Kit
