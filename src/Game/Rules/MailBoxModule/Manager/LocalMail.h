#pragma once
// Who writes letters on a desk computer, where the cloud is a stand-in: a welcome, the wind of each week, a word after an
// update. It also confirms what is claimed, as the game's server does. The texts lie in assets/letters, a file for each
// language; a letter keeps the language in which it was delivered.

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
    // Without the stand-in the cloud is a real one, and has letters of its own.
    LocalMail(LocalCloudFunctions* server, IAccount& account, Lazy<MailBoxManager> mailBox)
        : server(server), account(account), mailBox(mailBox) {}
    void OnDataInitialized() override;
    void Dispose() override { lifetime.Cancel(); }

    static bool Deliver(const std::string& gameVersion); // true when there are other letters than before

private:
    void End() override { Dispose(); }
    Task<> Watch();
    Json ConfirmClaims(const std::string& mailId); // empty: all

    LocalCloudFunctions* server;
    IAccount& account;
    Lazy<MailBoxManager> mailBox;
};

void InstallLocalMail(Container& project);

} // namespace Game
