/*
 * Loads the shared mails and the player's flags, answers queries about them, and grants
 * attachments on the device before the server confirms the claim. RefreshMailBox is the hub: it
 * loads, compares open claims with the loaded flags, prunes old flags and confirms what is still
 * open. Claim grants the attachments and records them in Data->OpenClaims; Confirm saves the
 * profile, calls the server, and then closes the claim, leaves it open for another try or takes
 * the attachments back. `asked` lists the ids whose confirmation is under way, so that a refresh
 * neither closes nor repeats them.
 */
#include "Game/Rules/MailBoxModule/Manager/MailBoxManager.h"

#include "Engine/Async/Timeout.h"
#include "Engine/Base/IgnoreCase.h"
#include "Engine/Base/Log.h"
#include "Engine/Data/JsonObjects.h"
#include "Engine/Services/Cloud.h"
#include "Engine/Services/NextTry.h"
#include "Foundation/ToolsCollection/TransactionManager.h"
#include "Game/Data/Blueprints/MiscParam.h"
#include "Game/Data/Constants/Assets.h"
#include "Game/Data/Constants/LocalizeKeys.h"
#include "Game/Data/Constants/Locations.h"
#include "Game/Rules/MailBoxModule/Manager/LocalMail.h"
#include "Game/Rules/Services/AssetService.h"
#include "Game/Rules/Services/IRewardService.h"
#include "Game/Rules/Services/Signals.h"
#include "Game/Rules/ThirdPartyServices/CloudCodeServices.h"
#include "Game/Rules/Toasts/ToastMessageService.h"
#include "Kit/Auth/AuthService.h"
#include "Kit/DataManager/HandleLocalDataServices.h"

namespace Game {

SAVED_RECORD(MailClaimData)

namespace {

using namespace StaticValue::CloudSave;

constexpr double LongestAnswer = 15; // seconds

std::vector<std::string> Only(const char* key) { return std::vector<std::string>(1, key); }

bool Has(const std::vector<std::string>& ids, const std::string& id) { return std::ranges::find(ids, id) != ids.end(); }

bool IsOver(const Mail& mail, DateTime utcNow) { // times without a time zone are UTC
    // The end is exclusive: a mail with EndTime 12:00 is over at 12:00 sharp.
    return mail.EndTime && (mail.EndTime->Kind == DateKind::Local ? mail.EndTime->ToUtc() : *mail.EndTime) <= utcNow;
}

// None when the cloud has no value for the key.
template<class T> std::optional<T> Read(const OrderedMap<std::string, std::string>& texts, const char* key) {
    auto text = texts.find(key);
    // An empty text counts as no value too. The caller then keeps what it had instead of replacing
    // it with an empty record.
    if (text == texts.end() || text->second.empty()) return {};
    return ReadJson<T>(text->second, {.IgnoreCase = true, .Name = key});
}

} // namespace

// ---- Sign-in and sign-out

void MailBoxManager::OnDataInitialized() {
    subscriptions += signals.Subscribe<AuthStateChangedSignal>([this](const AuthStateChangedSignal& change) {
        if (change.SessionInfo.State == AuthState::Authenticated) RefreshMailBox().Forget();
        if (change.SessionInfo.State == AuthState::SignedOut) {
            ClearRuntimeData();
            signals.Fire(MailInboxUpdatedSignal());
        }
    });
    // This waits for the sign-in by itself. If the signal arrives meanwhile, its own refresh
    // returns at once, because isFetching is set.
    RefreshMailBox().Forget();
}

void MailBoxManager::Dispose() {
    subscriptions.Clear();
    ClearRuntimeData();
}

void MailBoxManager::ClearRuntimeData() {
    // Tasks take their token when they start, so work begun before this point isn't tied to the
    // new source.
    lifetime = CancelSource();
    data = {};
    metaData = {};
    changelog = {};
    asked.clear();
    // A cancelled refresh or retry skips the lines that clear its flag. Without this reset,
    // isFetching or isRetryPlanned could stay set and block every later one.
    hasLoadedGlobalInbox = isFetching = isRetryPlanned = false;
    // Minus infinity makes the next RefreshMailBoxIfDue due at once, whatever the clock says.
    lastFetchTime = -std::numeric_limits<double>::infinity();
}

Task<> MailBoxManager::WaitForAuthenticated() {
    const CancelToken token = lifetime.Token();
    while (!auth.IsSignedIn()) co_await NextFrame(token);
}

// ---- Loading

Task<> MailBoxManager::RefreshMailBox() {
    // One refresh runs at a time; a second caller isn't queued and gets a finished task, without a
    // signal of its own.
    if (isFetching) co_return;
    isFetching = true;
    const CancelToken token = lifetime.Token();
    try {
        co_await WaitForAuthenticated();
        co_await WithCancel(LoadInboxFromCloud(), token);
        co_await WithCancel(PruneMeta(), token);
        // Not awaited, since it makes a server call per claim and each Confirm may start a
        // refresh, which would return at once while isFetching is still set.
        AskAgain().Forget();
    } catch (const Cancelled&) { throw; } catch (const std::exception& failure) {
        Log::Warning("The mailbox could not be refreshed: {0}", failure.what());
        RefreshLater().Forget();
    }
    // A failed attempt also starts the cooldown; its retry comes from RefreshLater instead.
    lastFetchTime = Clock::RealTime();
    isFetching = false;
    signals.Fire(MailInboxUpdatedSignal());
}

// Several failures share one retry.
Task<> MailBoxManager::RefreshLater() {
    if (std::exchange(isRetryPlanned, true)) co_return;
    co_await NextTry(lifetime.Token());
    // Cleared before the refresh starts, so that a failure of that refresh can plan the next
    // retry.
    isRetryPlanned = false;
    RefreshMailBox().Forget();
}

void MailBoxManager::RefreshMailBoxIfDue() {
    if (!isFetching && Clock::RealTime() - lastFetchTime >= params.MailFetchCooldownSeconds) RefreshMailBox().Forget();
}

Task<> MailBoxManager::LoadInboxFromCloud() {
    const CancelToken token = lifetime.Token();
    // The flags are loaded every time, while the mails, the larger part, are loaded only if the
    // changelog differs from the one known.
    auto own = co_await WithTimeout(cloud.Load(Only(MailMetaState)), LongestAnswer, token);
    if (auto read = Read<MailBoxMetaData>(own, MailMetaState)) metaData = std::move(*read);
    // The loaded flags don't know of claims that are still open. Settling them with no wait in
    // between keeps a query from seeing such a mail as unclaimed and offering its attachments
    // again.
    SettleClaims();

    auto changes = co_await WithTimeout(cloud.LoadShared(MailGameDataId, Only(MailChangelogKey)), LongestAnswer, token);
    const auto newest = Read<MailChangelog>(changes, MailChangelogKey);
    // Once mails are loaded, a missing changelog counts as no change. If the known version is 4
    // and the cloud also has 4 with the same time, the mails are not loaded; version 5 loads them.
    if (hasLoadedGlobalInbox && (!newest || *newest == changelog)) co_return;
    auto letters = co_await WithTimeout(cloud.LoadShared(MailGameDataId, Only(MailGlobalKey)), LongestAnswer, token);
    if (const auto text = letters.find(MailGlobalKey); text != letters.end() && !text->second.empty()) {
        // This replaces all mails, so pointers from GetMails or FindVisible are invalid
        // afterwards.
        data.Mails = ReadMails(text->second);
        hasLoadedGlobalInbox = true;
        // Stored only after the mails have been read. If loading or parsing throws, the old
        // changelog stays and the next refresh tries the mails again.
        changelog = newest.value_or(MailChangelog());
    }
}

// A mail with a mistake is held back: if TargetUserIds were misspelt or unreadable, it would go to all players.
std::vector<Mail> MailBoxManager::ReadMails(const std::string& text) const {
    std::vector<Mail> mails;
    const Json box = Json::Parse(text, MailGlobalKey);
    for (const JsonMember& member : box.Members()) {
        if (!IsSameWord(member.Name, "Mails")) continue;
        // Each mail is read on its own, so a mistake in one holds back that mail and not its
        // neighbours.
        for (const Json& json : member.Value.Items()) {
            int unreadable = 0;
            Mail& mail = mails.emplace_back();
            FromJson(json, mail,
                     {.IgnoreCase = true, .RefuseUnknown = true, .Name = MailGlobalKey, .Skipped = &unreadable});
            // The mail is already in the list and counts itself, so more than 1 means an earlier
            // mail has the same id. The first stays visible and the later one is held back, since
            // flags are found by MessageId and both would share them.
            const bool isKnown = std::ranges::count(mails, mail.MessageId, &Mail::MessageId) > 1;
            const std::string mistake = unreadable ? "a value can't be read"
                                        : isKnown  ? "another mail has this MessageId"
                                                   : MistakeIn(mail);
            // A mail held back stays in the list, so PruneMeta keeps its flags and Claim can
            // notice it.
            mail.IsHeldBack = !mistake.empty();
            if (mail.IsHeldBack) Log::Warning("The mail \"{0}\" is held back: {1}", mail.MessageId, mistake);
        }
    }
    return mails;
}

// Returns the first mistake found, as text for the log, or an empty string if there is none.
std::string MailBoxManager::MistakeIn(const Mail& mail) const {
    namespace Kind = StaticValue::AssetDefaultType;
    constexpr int64_t MaxItems = 1000;
    if (mail.MessageId.empty()) return "it has no MessageId";
    int64_t items = 0;
    for (const PayoutRecord& attachment : mail.Attachments) {
        const auto& [id, type] = std::tie(attachment.PayoutAssetId, attachment.AssetType);
        if (!transactions.FindPayoutService(type)) return Format("there is no AssetType \"{0}\"", type);
        // Without an asset service the ids can't be checked and are accepted as they are.
        if (assets && !assets->Exists(id, type)) return Format("there is no {0} \"{1}\"", type, id);
        if (attachment.PayoutAmount < 1) return Format("the amount of {0} is {1}", id, attachment.PayoutAmount);
        const bool isNumber = type == Kind::Currency || type == Kind::Exp;
        // 5000 of a currency and 3 items count as 3. Two attachments of 600 and 500 items make
        // 1100, and the mail is held back.
        if (!isNumber) items += attachment.PayoutAmount; // granted one by one
    }
    return items > MaxItems ? Format("it contains {0} items, and at most {1} are allowed", items, MaxItems) : "";
}

// Removes the flags of mails that no longer exist.
Task<> MailBoxManager::PruneMeta() {
    // Before the first successful load the list is empty, so all flags would look left over and be
    // erased.
    if (!hasLoadedGlobalInbox) co_return;
    const size_t pruned = std::erase_if(metaData.MailMetadata, [this](const MailMetaData& meta) {
        return std::ranges::find(data.Mails, meta.MessageId, &Mail::MessageId) == data.Mails.end();
    });
    if (pruned) co_await SaveMailBox();
}

// A claim that the server has not confirmed yet is stored as unclaimed, or the server would refuse it.
Task<> MailBoxManager::SaveMailBox() {
    // The change is made in a copy: on the device the mail still counts as claimed while the cloud
    // gets it as unclaimed.
    MailBoxMetaData judged = metaData;
    for (MailMetaData& meta : judged.MailMetadata) meta.IsClaimed &= !IsOpen(meta.MessageId);
    OrderedMap<std::string, std::string> texts;
    texts[MailMetaState] = JsonText(judged);
    return WithTimeout(cloud.Save(std::move(texts)), LongestAnswer, lifetime.Token());
}

// ---- Queries

bool MailBoxManager::IsForPlayer(const Mail& mail) const {
    return mail.TargetUserIds.empty() || Has(mail.TargetUserIds, auth.PlayerId());
}

// The pointers lead into data.Mails and hold only until a refresh or a sign-out replaces it. Don't
// keep them across a co_await; keep the MessageId and look the mail up again.
std::vector<const Mail*> MailBoxManager::GetMails() const {
    const DateTime now = Clock::UtcNow();
    std::vector<const Mail*> mails;
    for (const Mail& mail : data.Mails) {
        const MailMetaData* meta = FindMeta(mail.MessageId);
        if (IsForPlayer(mail) && !mail.IsHeldBack && !(meta && meta->IsDeleted) && !IsOver(mail, now))
            mails.push_back(&mail);
    }
    return mails;
}

bool MailBoxManager::HasUnreadOrUnclaimed() const {
    return std::ranges::any_of(
        GetMails(), [this](const Mail* mail) { return !IsRead(mail->MessageId) || HasUnclaimedAttachment(*mail); });
}
bool MailBoxManager::HasClaimableMails() const {
    return std::ranges::any_of(GetMails(), [this](const Mail* mail) { return HasUnclaimedAttachment(*mail); });
}
bool MailBoxManager::HasReadMailsToDelete() const {
    return std::ranges::any_of(GetMails(), [this](const Mail* mail) { return CanDeleteWithDeleteAllRead(*mail); });
}
bool MailBoxManager::CanDeleteMail(const std::string& messageId) const {
    const Mail* mail = FindVisible(messageId);
    return mail && CanDeleteMail(*mail);
}
bool MailBoxManager::CanDeleteWithDeleteAllRead(const Mail& mail) const {
    // A read mail with attachments still to claim is left out, so deleting all read mails can't
    // discard them.
    return IsRead(mail.MessageId) && !HasUnclaimedAttachment(mail);
}
bool MailBoxManager::IsRead(const std::string& messageId) const {
    const MailMetaData* meta = FindMeta(messageId);
    return meta && meta->IsRead;
}
bool MailBoxManager::IsClaimed(const std::string& messageId) const {
    const MailMetaData* meta = FindMeta(messageId);
    return meta && meta->IsClaimed;
}

const Mail* MailBoxManager::FindVisible(const std::string& messageId) const {
    auto mails = GetMails();
    auto found = std::ranges::find(mails, messageId, [](const Mail* mail) { return mail->MessageId; });
    return found == mails.end() ? nullptr : *found;
}

const MailMetaData* MailBoxManager::FindMeta(const std::string& messageId) const {
    auto found = std::ranges::find(metaData.MailMetadata, messageId, &MailMetaData::MessageId);
    return found == metaData.MailMetadata.end() ? nullptr : &*found;
}

MailMetaData& MailBoxManager::GetOrCreateMeta(const std::string& messageId) {
    // Dropping const is allowed because metaData isn't const in this method. The reference
    // returned holds only until the next flags are added or erased, as the vector may move its
    // elements.
    if (const MailMetaData* known = FindMeta(messageId)) return const_cast<MailMetaData&>(*known);
    return metaData.MailMetadata.emplace_back(MailMetaData{messageId});
}

AssetList MailBoxManager::GetAttachmentAssets(const Mail& mail) const {
    AssetList assets;
    for (const PayoutRecord& present : mail.Attachments) {
        assets.push_back(std::make_shared<Asset>(present.PayoutAssetId, static_cast<float>(present.PayoutAmount),
                                                 present.AssetType));
    }
    return assets;
}

// ---- Reading and deleting

Task<> MailBoxManager::UpdateMail(std::string messageId, bool isRead) {
    if (!FindVisible(messageId)) co_return;
    GetOrCreateMeta(messageId).IsRead = isRead;
    co_await SaveMailBox();
    signals.Fire(MailInboxUpdatedSignal());
}

Task<> MailBoxManager::DeleteMail(std::string messageId) {
    // All flags are saved as one text, and the server's claim functions write that same text. A
    // save during such a call could overwrite the claim it records. The mail is checked after the
    // wait, since the call may have changed its state.
    co_await WithCancel(server.WaitForActiveCallAsync(), lifetime.Token());
    if (!CanDeleteMail(messageId)) co_return;
    GetOrCreateMeta(messageId).IsDeleted = true;
    co_await SaveMailBox();
    signals.Fire(MailDeletedSignal{messageId, {}});
    signals.Fire(MailInboxUpdatedSignal());
}

Task<> MailBoxManager::DeleteAllReadMails() {
    co_await WithCancel(server.WaitForActiveCallAsync(), lifetime.Token());
    std::vector<std::string> ids;
    for (const Mail* mail : GetMails()) {
        if (CanDeleteWithDeleteAllRead(*mail)) ids.push_back(mail->MessageId);
    }
    if (ids.empty()) co_return;
    // All flags are set first and saved once, rather than once per mail.
    for (const std::string& id : ids) GetOrCreateMeta(id).IsDeleted = true;
    co_await SaveMailBox();
    signals.Fire(MailDeletedSignal{"", ids});
    signals.Fire(MailInboxUpdatedSignal());
}

// ---- Attachments

Task<> MailBoxManager::ClaimMail(std::string messageId) {
    const Mail* mail = FindVisible(messageId);
    // Claim grants the attachments before it returns, and the confirmation goes on in the
    // background. The finished task therefore says nothing about the server's answer.
    if (mail && HasUnclaimedAttachment(*mail)) Claim({mail}, messageId);
    return {};
}

Task<> MailBoxManager::ClaimAllMails() {
    std::vector<const Mail*> mails = GetMails();
    std::erase_if(mails, [this](const Mail* mail) { return !HasUnclaimedAttachment(*mail); });
    for (const Mail* mail : mails) GetOrCreateMeta(mail->MessageId).IsRead = true;
    if (!mails.empty()) Claim(mails, "");
    return {};
}

void MailBoxManager::Claim(const std::vector<const Mail*>& mails, const std::string& messageId) {
    AssetList assets;
    std::vector<std::string> ids;
    for (const Mail* mail : mails) {
        AssetList presents = GetAttachmentAssets(*mail);
        assets.insert(assets.end(), presents.begin(), presents.end());
        ids.push_back(mail->MessageId);
        // The flag and the open claim are set before the grant, with no wait in between, so no
        // second claim can slip in and the next save holds both the claim and its attachments.
        GetOrCreateMeta(mail->MessageId).IsClaimed = true;
        // The attachments are copied because a rollback may come after the mail has left the list.
        Data->OpenClaims.push_back({auth.PlayerId(), mail->MessageId, mail->Attachments});
    }
    const std::string location = StaticValue::Location::MailBoxClaim + ("_" + messageId);
    IRewardService::Claim(rewards, transactions, TransactionResult(location, assets));
    signals.Fire(MailClaimedSignal{messageId, assets});
    signals.Fire(MailInboxUpdatedSignal());
    // The server's function for all mails also claims hidden ones: held back, or expired by a wrong date of the device.
    const auto isHidden = [this](const Mail& mail) {
        // The mails just claimed are flagged above and no longer count, so unclaimed attachments
        // found here belong to mails GetMails left out. With three mails claimed and one held
        // back, three separate calls are made.
        return IsForPlayer(mail) && (mail.IsHeldBack || HasUnclaimedAttachment(mail));
    };
    if (messageId.empty() && std::ranges::any_of(data.Mails, isHidden))
        ConfirmEach(std::move(ids), false).Forget();
    else
        Confirm(std::move(ids), messageId).Forget();
}

// The server hears of a claim only when the attachments are saved: so they are neither lost nor granted twice, wherever
// the game is closed.
Task<> MailBoxManager::Confirm(std::vector<std::string> messageIds, std::string messageId, bool isAskedAgain,
                               bool isOneOfSeveral) {
    namespace Function = StaticValue::MailBoxFunction;
    const CancelToken token = lifetime.Token();
    // ConfirmEach has entered its ids already, so an id may be listed twice; the erasing below
    // removes both entries.
    asked.insert(asked.end(), messageIds.begin(), messageIds.end());
    bool isSaved = false;
    try {
        if (saves) co_await WithCancel(saves->SaveCurrentProfile(), token);
        // Set before the flags are saved: if only that second save fails, the attachments are
        // stored already and the server can still be asked.
        isSaved = true;
        if (messageId.empty()) co_await WithCancel(SaveMailBox(), token); // ClaimAllMails has marked them as read
    } catch (const Cancelled&) { throw; } catch (const std::exception& failure) {
        Log::Warning("A claim of mail attachments could not be saved: {0}", failure.what());
    }
    if (!isSaved) {
        // The claims remain open, and releasing their ids lets AskAgain pick them up after the
        // planned refresh.
        std::erase_if(asked, [&](const std::string& id) { return Has(messageIds, id); });
        RefreshLater().Forget();
        co_return;
    }
    co_await WaitForAuthenticated();
    CloudCodeResult result;
    if (messageId.empty()) {
        result = co_await WithCancel(server.CallModuleEndpointAsync(Function::MailBoxModule, Function::ClaimAllMails),
                                     token);
    } else {
        Json request = Json::Object(), arguments = Json::Object();
        request["mailId"] = messageId;
        arguments["request"] = request;
        result = co_await WithCancel(
            server.CallModuleEndpointAsync(Function::MailBoxModule, Function::ClaimMail, arguments), token);
    }
    std::erase_if(asked, [&](const std::string& id) { return Has(messageIds, id); });
    // The server may have recorded the claim, and only its answer was lost: the next refresh tells. Several calls in a row
    // may exceed the rate limit, which is no reason to take attachments back. A repeated confirmation never does.
    if (result.ErrorKind == CloudCodeErrorKind::Unknown ||
        (isOneOfSeveral && result.ErrorKind == CloudCodeErrorKind::RateLimited)) {
        // The claims are still open here. If the loaded flags show a mail as claimed, SettleClaims
        // closes its claim; otherwise AskAgain confirms it again.
        co_await DelayReal(params.MailFetchCooldownSeconds, token);
        RefreshMailBox().Forget();
        co_return;
    }
    // Must come before any refresh below: SettleClaims would mark a refused claim as claimed again
    // if it were still open.
    const std::vector<OpenMailClaim> claims = TakeClaims(messageIds);
    // A repeated confirmation closes the claim even when it is refused, as the server may have
    // recorded the first one.
    if (result.IsSuccess || isAskedAgain) {
        RefreshMailBox().Forget();
        co_return;
    }
    ShowFailure(result);
    for (const std::string& id : messageIds) GetOrCreateMeta(id).IsClaimed = false; // until the refresh tells
    co_await RefreshMailBox();
    AssetList assets;
    for (const OpenMailClaim& claim : claims) {
        // A temporary mail with nothing but the stored attachments, to reuse the conversion that
        // the grant went through.
        AssetList presents = GetAttachmentAssets({.Attachments = claim.Attachments});
        assets.insert(assets.end(), presents.begin(), presents.end());
    }
    const std::string location = StaticValue::Location::MailBoxClaim + ("_" + (messageId.empty() ? "All" : messageId));
    co_await RollbackGrantedAssets(assets, location + "_Rollback");
}

bool MailBoxManager::IsOpen(const std::string& messageId) const {
    return std::ranges::any_of(Data->OpenClaims, [&](const OpenMailClaim& claim) {
        // Claims are saved with the profile and may belong to another account used on this device,
        // so the player is compared as well as the mail.
        return claim.MessageId == messageId && claim.PlayerId == auth.PlayerId();
    });
}

std::vector<OpenMailClaim> MailBoxManager::TakeClaims(const std::vector<std::string>& messageIds) {
    std::vector<OpenMailClaim> taken;
    std::erase_if(Data->OpenClaims, [&](OpenMailClaim& claim) {
        // Claims of other players stay, even for the same shared mail, until their own account is
        // signed in.
        if (claim.PlayerId != auth.PlayerId() || !Has(messageIds, claim.MessageId)) return false;
        taken.push_back(std::move(claim));
        return true;
    });
    return taken;
}

void MailBoxManager::SettleClaims() {
    std::vector<std::string> known;
    for (const OpenMailClaim& claim : Data->OpenClaims) {
        // A loaded flag that says claimed means the server has recorded it. Ids in `asked` are
        // passed over because their Confirm still needs the claim, perhaps for a rollback.
        if (IsClaimed(claim.MessageId) && !Has(asked, claim.MessageId)) known.push_back(claim.MessageId);
    }
    TakeClaims(known);
    for (const OpenMailClaim& claim : Data->OpenClaims) {
        if (claim.PlayerId != auth.PlayerId()) continue;
        // What is still open is marked as claimed over the loaded flags. With A and B open and
        // only A claimed in the cloud, A is closed here, while B is marked and then sent by
        // AskAgain.
        MailMetaData& meta = GetOrCreateMeta(claim.MessageId);
        meta.IsClaimed = meta.IsRead = true;
    }
}

Task<> MailBoxManager::AskAgain() {
    // The ids are collected first because OpenClaims changes while the confirmations run.
    std::vector<std::string> ids;
    for (const OpenMailClaim& claim : Data->OpenClaims) {
        if (claim.PlayerId == auth.PlayerId() && !Has(asked, claim.MessageId)) ids.push_back(claim.MessageId);
    }
    co_await ConfirmEach(std::move(ids), true);
}

Task<> MailBoxManager::ConfirmEach(std::vector<std::string> messageIds, bool isAskedAgain) {
    asked.insert(asked.end(), messageIds.begin(), messageIds.end()); // so that a refresh doesn't confirm them, too
    for (const std::string& id : messageIds) {
        std::vector<std::string> one(1, id);
        // One call at a time, and each Confirm releases only its own id. With A, B and C, `asked`
        // holds B and C after A's answer, so the refresh that A starts leaves them alone.
        co_await Confirm(std::move(one), id, isAskedAgain, true);
    }
}

Task<> MailBoxManager::RollbackGrantedAssets(AssetList assets, std::string location) {
    std::vector<CostRecord> costs;
    // The attachments are taken back as a payment of the same ids, types and amounts.
    for (auto& asset : assets) costs.push_back({asset->AssetId, asset->Amount, asset->AssetType});
    try {
        co_await transactions.MakePayments(costs, location);
    } catch (const std::exception& failure) { // the player has spent some of it already
        Log::Warning("Failed to rollback mail rewards at {0}: {1}", location, failure.what());
    }
}

void MailBoxManager::ShowFailure(const CloudCodeResult& result) {
    if (!toasts) return;
    if (result.ErrorKind == CloudCodeErrorKind::RateLimited && result.RetryAfterSeconds > 0) {
        // Rounded up, so that 2.1 seconds shows as 3 and the player isn't told to try too early.
        toasts->ShowText("Try again in {0}s", ToInt(std::ceil(result.RetryAfterSeconds)));
    } else {
        toasts->ShowText(result.Message.empty() ? Texts::ToastMesTransactionFailed : result.Message);
    }
}

void InstallMailBox(Container& project) {
    project.DeclareSignal<MailInboxUpdatedSignal, MailClaimedSignal, MailDeletedSignal>();
    project.Bind<MailBoxManager>().NonLazy();
    InstallLocalMail(project);
}

} // namespace Game
