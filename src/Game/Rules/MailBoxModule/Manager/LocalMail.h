#pragma once
// Offline fake of the mail server, for desktop builds: delivers a welcome mail, one a week and one after an update, and
// confirms claims. Texts: `assets/letters`, a file per language; a mail keeps the language in which it was delivered.

#include "Engine/Inject/Arguments.h"
#include "Engine/Services/StandIn.h"
#include "Kit/DataManager/BaseDataManager.h"

namespace Engine {
class Container;
class IAccount;
class LocalCloudFunctions;
} // namespace Engine

namespace Game {

class MailBoxManager;

class LocalMail final : public IDataManagerLifecycle, public IDisposable, private StandIn {
public:
    // `server` is null with a real cloud service, which has mails of its own.
    LocalMail(LocalCloudFunctions* server, IAccount& account, Lazy<MailBoxManager> mailBox)
        : server(server), account(account), mailBox(mailBox) {}
    void OnDataInitialized() override;
    void Dispose() override { lifetime.Cancel(); }

    static bool Deliver(const std::string& gameVersion); // true when mails were added or removed

private:
    void End() override { Dispose(); }
    Task<> Watch();
    Json ConfirmClaims(const std::string& mailId); // empty: all mails

    LocalCloudFunctions* server;
    IAccount& account;
    Lazy<MailBoxManager> mailBox;
};

void InstallLocalMail(Container& project);

} // namespace Game
