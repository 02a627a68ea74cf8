#pragma once
// The player's mailbox.
//
//     for (const Mail* mail : mailBox.GetMails()) …
//     co_await mailBox.ClaimMail(mail->MessageId);        // he has the presents at once
//
// What is claimed is granted at once, and the game's server asked afterwards. If it refuses, because the presents were
// taken on another device, they are taken back. Until it has answered, the letter counts as claimed here and as
// unclaimed in the cloud, whatever else is read or written meanwhile. Claims without an answer are saved with the
// presents: the next reading of the mailbox tells whether the server has heard of them, and else it is asked again.

#include "Engine/Async/Cancel.h"
#include "Engine/Inject/SignalBus.h"
#include "Game/Rules/MailBoxModule/Manager/Mail.h"
#include "Kit/DataManager/BaseDataManager.h"

namespace Engine {
class Container;
class ICloudSave;
} // namespace Engine
namespace Foundation {
class TransactionManager;
}
namespace Kit {
class IAuthService;
class IHandleLocalDataServices;
} // namespace Kit

namespace Game {

// How the cloud calls the letters, and what it does for them.
namespace StaticValue::CloudSave {
inline constexpr char MailGameDataId[] = "global_mail", MailMetaState[] = "mail_meta_state",
                      MailGlobalKey[] = "mails_all", MailChangelogKey[] = "global_mail_change_log";
}
namespace StaticValue::MailBoxFunction {
inline constexpr char ClaimMail[] = "ClaimAttachment", ClaimAllMails[] = "ClaimAllAttachments",
                      MailBoxModule[] = "ZederadoziDadazi";
}

class ICloudCodeService;
class IRewardService;
class MiscParam;
class ToastMessageService;
struct CloudCodeResult;

struct OpenMailClaim { // granted, and not answered yet
    std::string PlayerId, MessageId;
    std::vector<PayoutRecord> Attachments;
    REFLECT(OpenMailClaim, PlayerId, MessageId, Attachments)
};
struct MailClaimData {
    std::vector<OpenMailClaim> OpenClaims;
    REFLECT(MailClaimData, OpenClaims)
};

class MailBoxManager : public BaseDataManager<MailClaimData> {
public:
    MailBoxManager(SignalBus& signals, IAuthService& auth, ICloudSave& cloud, ICloudCodeService& server,
                   const MiscParam& params, TransactionManager& transactions, IRewardService* rewards,
                   ToastMessageService* toasts, IHandleLocalDataServices* saves)
        : signals(signals), auth(auth), cloud(cloud), server(server), params(params), transactions(transactions),
          rewards(rewards), toasts(toasts), saves(saves) {}
    void OnDataInitialized() override;
    void Dispose() override;

    // ---- What there is to see
    std::vector<const Mail*> GetMails() const; // those for this player that are neither deleted nor over
    bool IsVisible(const std::string& messageId) const { return FindVisible(messageId) != nullptr; }
    bool HasUnreadOrUnclaimed() const;
    bool HasClaimableMails() const;
    bool HasReadMailsToDelete() const;
    bool CanDeleteMail(const std::string& messageId) const;
    bool CanDeleteMail(const Mail& mail) const { return !HasUnclaimedAttachment(mail); }
    bool CanDeleteWithDeleteAllRead(const Mail& mail) const;
    bool HasAttachment(const Mail& mail) const { return !mail.Attachments.empty(); }
    bool HasUnclaimedAttachment(const Mail& mail) const { return HasAttachment(mail) && !IsClaimed(mail.MessageId); }
    bool IsRead(const std::string& messageId) const;
    bool IsClaimed(const std::string& messageId) const;
    AssetList GetAttachmentAssets(const Mail& mail) const;

    // ---- What he does
    Task<> RefreshMailBox();
    void RefreshMailBoxIfDue(); // when a screen shows it: not more often than the tables allow
    Task<> UpdateMail(std::string messageId, bool isRead);
    Task<> DeleteMail(std::string messageId); // not while there is something to claim
    Task<> DeleteAllReadMails();
    Task<> ClaimMail(std::string messageId);
    Task<> ClaimAllMails();
    Task<> SaveMailBox();

private:
    void ClearRuntimeData();
    const Mail* FindVisible(const std::string& messageId) const;
    const MailMetaData* FindMeta(const std::string& messageId) const;
    MailMetaData& GetOrCreateMeta(const std::string& messageId);

    Task<> WaitForAuthenticated();
    Task<> LoadInboxFromCloud();
    Task<> RefreshLater();
    Task<> PruneMeta();
    void Claim(const std::vector<const Mail*>& mails, const std::string& messageId); // empty: all
    Task<> Confirm(std::vector<std::string> messageIds, std::string messageId, bool isAskedAgain);
    void SettleClaims(); // that the cloud knows of
    Task<> AskAgain();
    bool IsOpen(const std::string& messageId) const;
    std::vector<OpenMailClaim> TakeClaims(const std::vector<std::string>& messageIds);
    Task<> RollbackGrantedAssets(AssetList assets, std::string location);
    void ShowFailure(const CloudCodeResult& result);

    SignalBus& signals;
    IAuthService& auth;
    ICloudSave& cloud;
    ICloudCodeService& server;
    const MiscParam& params;
    TransactionManager& transactions;
    IRewardService* rewards;
    ToastMessageService* toasts;
    IHandleLocalDataServices* saves;

    MailBoxData data;
    MailBoxMetaData metaData;
    MailChangelog changelog;
    bool hasLoadedGlobalInbox = false, isFetching = false;
    double lastFetchTime = -std::numeric_limits<double>::infinity(); // when a refresh has ended, in real time
    std::vector<std::string> asked;                                  // about these the server is being asked
    CancelSource lifetime; // of whatever waits for the player who is signed in
};

void InstallMailBox(Container& project);

} // namespace Game
