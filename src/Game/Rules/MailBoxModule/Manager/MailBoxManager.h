#pragma once
// The player's mailbox: loads mails and flags from the cloud, and grants attachments.
//
//     for (const Mail* mail : mailBox.GetMails()) …
//     co_await mailBox.ClaimMail(mail->MessageId);        // grants the attachments at once
//
// Claims are optimistic: attachments are granted at once and taken back if the server refuses, because they were
// claimed on another device. Until the server has answered, the mail is stored as claimed here and as unclaimed in the
// cloud. Unanswered claims are saved together with the attachments and retried after the next refresh.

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

// Keys of the cloud save, and functions of the game server.
namespace StaticValue::CloudSave {
inline constexpr char MailGameDataId[] = "global_mail", MailMetaState[] = "mail_meta_state",
                      MailGlobalKey[] = "mails_all", MailChangelogKey[] = "global_mail_change_log";
}
namespace StaticValue::MailBoxFunction {
inline constexpr char ClaimMail[] = "ClaimAttachment", ClaimAllMails[] = "ClaimAllAttachments",
                      MailBoxModule[] = "ZederadoziDadazi";
}

class AssetService;
class ICloudCodeService;
class IRewardService;
class MiscParam;
class ToastMessageService;
struct CloudCodeResult;

struct OpenMailClaim { // granted, and not confirmed yet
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
                   ToastMessageService* toasts, IHandleLocalDataServices* saves, const AssetService* assets)
        : signals(signals), auth(auth), cloud(cloud), server(server), params(params), transactions(transactions),
          rewards(rewards), toasts(toasts), saves(saves), assets(assets) {}
    void OnDataInitialized() override;
    void Dispose() override;

    // ---- Queries
    std::vector<const Mail*> GetMails() const; // for this player, neither deleted nor expired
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

    // ---- Actions
    Task<> RefreshMailBox();
    void RefreshMailBoxIfDue(); // for screens: refreshes no more often than MiscParam allows
    Task<> UpdateMail(std::string messageId, bool isRead);
    Task<> DeleteMail(std::string messageId); // does nothing while there are unclaimed attachments
    Task<> DeleteAllReadMails();
    Task<> ClaimMail(std::string messageId);
    Task<> ClaimAllMails();
    Task<> SaveMailBox();

private:
    void ClearRuntimeData();
    bool IsForPlayer(const Mail& mail) const;
    const Mail* FindVisible(const std::string& messageId) const;
    const MailMetaData* FindMeta(const std::string& messageId) const;
    MailMetaData& GetOrCreateMeta(const std::string& messageId);

    Task<> WaitForAuthenticated();
    Task<> LoadInboxFromCloud();
    std::vector<Mail> ReadMails(const std::string& text) const;
    std::string MistakeIn(const Mail& mail) const; // empty: none
    Task<> RefreshLater();
    Task<> PruneMeta();
    void Claim(const std::vector<const Mail*>& mails, const std::string& messageId); // empty id: all
    Task<> Confirm(std::vector<std::string> messageIds, std::string messageId, bool isAskedAgain = false,
                   bool isOneOfSeveral = false);
    void SettleClaims(); // ends claims that the cloud has recorded
    Task<> AskAgain();
    Task<> ConfirmEach(std::vector<std::string> messageIds, bool isAskedAgain);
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
    const AssetService* assets;

    MailBoxData data;
    MailBoxMetaData metaData;
    MailChangelog changelog;
    bool hasLoadedGlobalInbox = false, isFetching = false, isRetryPlanned = false;
    double lastFetchTime = -std::numeric_limits<double>::infinity(); // real time at which the last refresh ended
    std::vector<std::string> asked;                                  // mails whose confirmation is under way
    CancelSource lifetime;                                           // cancelled at sign-out
};

void InstallMailBox(Container& project);

} // namespace Game
