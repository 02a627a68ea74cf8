/*
 * Runs a mailbox manager against a scripted cloud and server, to check which mails a player sees
 * and that attachments are paid once. The fake cloud holds JSON texts for the manager to load,
 * while the fake server leaves claims open until a test completes its answer, so the time between
 * payout and reply can be examined. A test signs in and starts the manager in either order, runs
 * some frames, then compares visible ids, gold and recorded server calls. Gold starts at 100 and
 * the usual present adds 50. Two tests build a second manager with local saves, for claims that
 * can't be written to disk.
 */
#include "Game/Rules/MailBoxModule/Manager/MailBoxManager.h"

#include "Engine/Async/Loop.h"
#include "Engine/Base/Log.h"
#include "Engine/Data/Files.h"
#include "Engine/Data/Json.h"
#include "Engine/Services/Cloud.h"
#include "Foundation/REDIzar/AbilityBlueprint.h"
#include "Foundation/ToolsCollection/Economy.h"
#include "Game/Data/Blueprints/Gacha.h"
#include "Game/Data/Blueprints/MiscParam.h"
#include "Game/Data/Blueprints/Modes.h"
#include "Game/Data/Blueprints/Town.h"
#include "Game/Rules/Services/AssetService.h"
#include "Game/Rules/Services/DropTableService.h"
#include "Game/Rules/Services/Signals.h"
#include "Game/Rules/ThirdPartyServices/CloudCodeServices.h"
#include "Kit/Auth/AuthService.h"
#include "Kit/DataManager/Blueprints.h"
#include "Kit/DataManager/HandleLocalDataServices.h"

#include <filesystem>
#include <gtest/gtest.h>
#include <unistd.h>

namespace Game {
namespace {

// Answers when the test completes `Answer`.
struct Server : ICloudCodeService {
    // All calls share one Answer: a single Set settles every open call, and calls made after it
    // are answered at once.
    Task<CloudCodeResult> CallEndpointAsync(std::string, Json) override { return Answer.AsTask(); }
    Task<CloudCodeResult> CallModuleEndpointAsync(std::string, std::string function, Json arguments) override {
        // A space ends each call, so comparing the whole text also checks how many calls there
        // were.
        Asked += function + arguments.ToText() + " ";
        return Answer.AsTask();
    }
    Task<> WaitForActiveCallAsync() override { return Task<>(); }
    CompletionSource<CloudCodeResult> Answer;
    std::string Asked;
};

// Contents of the cloud, and how often each text was loaded.
struct Cloud : ICloudSave {
    using Texts = OrderedMap<std::string, std::string>;
    Task<> Save(Texts values) override {
        for (auto& [key, text] : values) Held[key] = text;
        return Task<>();
    }
    Task<Texts> Load(std::vector<std::string> keys) override {
        // Waits before Find, so a load that hangs is not counted in Reads. Nothing completes
        // `silence`: a load begun in the silent time never returns, and a new one has to be
        // started.
        if (IsSilent) co_await silence.AsTask();
        co_return Find(keys);
    }
    Task<> Delete(std::string) override { return Task<>(); }
    Task<Texts> LoadShared(std::string, std::vector<std::string> keys) override { co_return Find(keys); }
    Texts Find(const std::vector<std::string>& keys) {
        Texts found;
        for (auto& key : keys) {
            ++Reads[key];
            if (Held.contains(key)) found[key] = Held[key];
        }
        return found;
    }
    Texts Held;
    std::map<std::string, int> Reads;
    bool IsSilent = false;
    CompletionSource<> silence;
};

// Members are built in the order of their declaration, before the constructor's body runs. The
// manager therefore exists before its signals are declared and before the cooldown and Data are
// set; all of that has to be in place when OnDataInitialized is called.
struct MailBoxTest : Economy {
    MailBoxTest() {
        Clock::Set({2026, 5, 1, 8, 0, 0, DateKind::Utc});
        container.DeclareSignal<MailInboxUpdatedSignal, MailClaimedSignal, MailDeletedSignal, AuthStateChangedSignal>();
        heard += container.Signals().Subscribe<MailInboxUpdatedSignal>([this] { ++updates; });
        params.MailFetchCooldownSeconds = 60;
        mailBox.Data = std::make_shared<MailClaimData>();
        // Only `gift` and `news` are for the player. `others` names somebody else, and `over` ends
        // at exactly the time on the clock, so the end itself no longer counts. `news` is accepted
        // with a small m in its key, and its start in 2030 does not hide it.
        cloud.Held["mails_all"] = R"({"Mails":[
            {"MessageId":"gift","Attachments":[{"PayoutAssetId":"gold","AssetType":"Currency","PayoutAmount":50}]},
            {"messageId":"news","title":"Hello","StartTime":"2030-01-01T00:00:00Z"},
            {"MessageId":"others","TargetUserIds":["somebody"]},
            {"MessageId":"over","EndTime":"2026-05-01T08:00:00Z"}]})";
        cloud.Held["global_mail_change_log"] = R"({"Version":1})";
        cloud.Held["mail_meta_state"] = R"({"MailMetadata":[{"MessageId":"long_gone","IsRead":true}]})";
    }
    // The clock is shared by the whole process; without this, the set time would reach later
    // tests.
    ~MailBoxTest() override { Clock::Reset(); }
    void SignIn() {
        auth->InitializeAsync().Result();
        auth->SignInAnonymouslyAsync().Result();
        Run();
    }
    void Run() {
        for (int i = 0; i < 5; ++i) loop.Update(0.01f);
    }
    AssetService& BindAssets() {
        BindBlueprints<WeaponBlueprint, EquipmentBlueprint, AbilityBlueprint, BuildingBlueprint, ItemModifierBlueprint,
                       RarityToAttributeBlueprint, ExpeditionMapTicketBlueprint, GachaBlueprint,
                       LootPoolTablesBlueprint, ItemDropRateTableBlueprint, MiscParam>(container);
        InstallRandomRewards(container);
        container.Bind<AssetService>();
        return container.Resolve<AssetService>();
    }
    std::string Visible() {
        std::string ids;
        for (const Mail* mail : mailBox.GetMails()) ids += mail->MessageId + " ";
        return ids;
    }
    Loop loop;
    Cloud cloud;
    Server server;
    MiscParam params;
    std::unique_ptr<IAuthService> auth = MakeEditorAuthService("phone");
    AssetService& assets = BindAssets();
    std::shared_ptr<Purse> charms = AddPurse("Charm");
    // Has to stay below the members it is given. The third null pointer is where the disk tests
    // pass their local saves, so this manager works without any.
    MailBoxManager mailBox{
        container.Signals(), *auth, cloud, server, params, Start(), nullptr, nullptr, nullptr, &assets};
    Subscriptions heard;
    int updates = 0;
};

} // namespace

TEST_F(MailBoxTest, ShowsWhatIsForThePlayerOnceHeIsSignedIn) {
    mailBox.OnDataInitialized();
    Run();
    EXPECT_EQ(Visible(), "");
    SignIn();
    EXPECT_EQ(Visible(), "gift news ");
    EXPECT_EQ(cloud.Held["mail_meta_state"].find("long_gone"), std::string::npos) << "of a letter that is no more";
    EXPECT_TRUE(mailBox.HasUnreadOrUnclaimed());

    // After 10 s the 60 s cooldown still holds; after 10 + 51 = 61 s it is over and the change log
    // is read again. Its version is still 1, so the mails are not loaded a second time.
    Clock::Advance(10);
    mailBox.RefreshMailBoxIfDue();
    EXPECT_EQ(cloud.Reads["global_mail_change_log"], 1);
    Clock::Advance(51);
    mailBox.RefreshMailBoxIfDue();
    EXPECT_EQ(cloud.Reads["global_mail_change_log"], 2);
    EXPECT_EQ(cloud.Reads["mails_all"], 1) << "nothing has changed";

    const int before = updates;
    container.Signals().Fire(AuthStateChangedSignal{{AuthState::SignedOut}});
    EXPECT_EQ(Visible(), "");
    EXPECT_EQ(updates, before + 1);
}

// The connection is lost right after the sign-in.
TEST_F(MailBoxTest, LettersComeWhenASilentCloudSpeaksAgain) {
    Log::Capture log;
    cloud.IsSilent = true;
    mailBox.OnDataInitialized();
    SignIn();
    // 20 s of silence, then 70 s with a cloud that answers. No refresh is called here, so the
    // mailbox has to try again by itself.
    for (int i = 0; i < 200; ++i) loop.Update(0.1f);
    EXPECT_EQ(Visible(), "");
    cloud.IsSilent = false;
    for (int i = 0; i < 700; ++i) loop.Update(0.1f);
    EXPECT_EQ(Visible(), "gift news ");
}

TEST_F(MailBoxTest, PresentsAreGrantedAtOnceAndOnlyOnce) {
    SignIn();
    mailBox.OnDataInitialized();
    Run();
    mailBox.DeleteMail("gift").Result();
    EXPECT_EQ(Visible(), "gift news ") << "there is something to claim";
    // Pays 100 + 50 while Answer is still open: the payout does not wait for the server.
    mailBox.ClaimMail("gift").Result();
    EXPECT_EQ(Gold(), 150);
    EXPECT_EQ(server.Asked, R"(ClaimAttachment{"request":{"mailId":"gift"}} )");

    // Until the server has answered, the mail can't be claimed again, and the cloud stores it as unclaimed.
    mailBox.UpdateMail("gift", true).Result();
    EXPECT_NE(cloud.Held["mail_meta_state"].find(R"("IsClaimed":false)"), std::string::npos);
    mailBox.RefreshMailBox().Result();
    mailBox.ClaimMail("gift").Result();
    mailBox.ClaimAllMails().Result();
    EXPECT_EQ(Gold(), 150);

    // The state that the server would have stored by the time it answers, put in place first so
    // that whatever is loaded afterwards agrees with the answer.
    cloud.Held["mail_meta_state"] = R"({"MailMetadata":[{"MessageId":"gift","IsRead":true,"IsClaimed":true}]})";
    server.Answer.Set(CloudCodeResult::Success());
    Run();
    EXPECT_FALSE(mailBox.HasClaimableMails());
    mailBox.DeleteAllReadMails().Result();
    EXPECT_EQ(Visible(), "news ");
}

TEST_F(MailBoxTest, PresentsThatTheServerRefusesAreTakenBack) {
    SignIn();
    mailBox.OnDataInitialized();
    Run();
    mailBox.ClaimAllMails().Result();
    EXPECT_EQ(Gold(), 150);
    server.Answer.Set(CloudCodeResult::Failure(CloudCodeErrorKind::RateLimited, "", 2.3f));
    Run();
    EXPECT_EQ(Gold(), 100);
    EXPECT_TRUE(mailBox.HasClaimableMails());
}

TEST_F(MailBoxTest, MailsWithMistakesAreHeldBackUntilTheyAreCorrected) {
    struct {
        const char *mail, *reason;
    } cases[] = {
        {R"("TargetUserIds":"somebody")", "a value can't be read"},
        {R"("TargetUserId":["somebody"])", "there is no member \"TargetUserId\""},
        {R"("EndTime":"tomorrow")", "a value can't be read"},
        {R"("Attachments":[{"PayoutAssetId":"gold","AssetType":"Curency","PayoutAmount":5}])", "Curency"},
        {R"("Attachments":[{"PayoutAssetId":"golld","AssetType":"Currency","PayoutAmount":5}])", "golld"},
        {R"("Attachments":[{"PayoutAssetId":"gold","AssetType":"Currency","PayoutAmount":0}])", "gold is 0"},
        {R"("Attachments":[{"PayoutAssetId":"gold","AssetType":"Currency","PayoutAmount":-5}])", "gold is -5"},
        {R"("Attachments":[{"PayoutAssetId":"Luck","AssetType":"Charm","PayoutAmount":1001}])", "1001 items"},
    };
    SignIn();
    mailBox.OnDataInitialized();
    Run();
    int version = 1;
    // The version has to rise each time, since mails_all is not loaded again for an unchanged one;
    // the eight cases use 2 to 9. RefreshMailBox is called because it does not wait for the
    // cooldown. `gift` follows the faulty mail, to show that one mistake does not cost the other
    // mails.
    auto publish = [&](std::string mail) {
        cloud.Held["mails_all"] = Format(R"({{"Mails":[{{"MessageId":"new",{0}}},{{"MessageId":"gift","Attachments":[
            {{"PayoutAssetId":"gold","AssetType":"Currency","PayoutAmount":50}}]}}]}})",
                                         mail);
        cloud.Held["global_mail_change_log"] = Format(R"({{"Version":{0}}})", ++version);
        mailBox.RefreshMailBox().Result();
    };
    for (const auto& c : cases) {
        Log::Capture log;
        publish(c.mail);
        EXPECT_EQ(Visible(), "gift ") << c.mail;
        EXPECT_TRUE(log.Contains("\"new\" is held back")) << c.mail;
        EXPECT_TRUE(log.Contains(c.reason)) << c.mail;
    }
    mailBox.ClaimAllMails().Result();
    EXPECT_EQ(Gold(), 150);
    EXPECT_EQ(server.Asked, R"(ClaimAttachment{"request":{"mailId":"gift"}} )") << "and not for all";
    server.Answer.Set(CloudCodeResult::Failure(CloudCodeErrorKind::AttachmentAlreadyClaimed, "on another device"));
    Run();
    EXPECT_EQ(Gold(), 100);
    publish(R"("Attachments":[{"PayoutAssetId":"gold","AssetType":"Currency","PayoutAmount":5}])");
    // The old Answer is already completed with a failure, so the next claim would be refused at
    // once. A fresh server leaves it open, and the 5 gold stay: 100 + 5.
    server = Server();
    mailBox.ClaimMail("new").Result();
    EXPECT_EQ(Gold(), 105);
}

// The server knows the right date, and would also claim what isn't shown.
TEST_F(MailBoxTest, AWrongDateCostsNoAttachments) {
    cloud.Held["mails_all"] = R"({"Mails":[
        {"MessageId":"gift","Attachments":[{"PayoutAssetId":"gold","AssetType":"Currency","PayoutAmount":50}]},
        {"MessageId":"week","EndTime":"2026-05-08T00:00:00Z",
         "Attachments":[{"PayoutAssetId":"gold","AssetType":"Currency","PayoutAmount":7}]}]})";
    SignIn();
    mailBox.OnDataInitialized();
    Run();
    // `week` ends after the mails were loaded, without a refresh in between. Claiming all then
    // pays for `gift` alone, 150 and not 157, and the server is asked for that one mail by its id.
    Clock::Set({2026, 6, 1, 8, 0, 0, DateKind::Utc});
    mailBox.ClaimAllMails().Result();
    EXPECT_EQ(Gold(), 150);
    EXPECT_EQ(server.Asked, R"(ClaimAttachment{"request":{"mailId":"gift"}} )");
    server.Answer.Set(CloudCodeResult::Failure(CloudCodeErrorKind::RateLimited, "", 2));
    Run();
    EXPECT_EQ(Gold(), 150) << "asks again later";
}

// Otherwise the attachments would be lost when the game is closed.
TEST_F(MailBoxTest, OnAFullDiskTheServerHearsOfAClaimLater) {
    // A plain file at this path keeps the save folder below it from being created, as if the disk
    // were full. The process id separates test runs that go on side by side.
    const std::string blocked = testing::TempDir() + "full-mail-" + std::to_string(::getpid());
    WriteFileWhole(blocked, "a file where the folder should be");
    Log::Capture log;
    LocalSaveConfig config{blocked + "/save"};
    auto saves = MakeLocalDataServices(config, "1");
    saves->InitializeAsync().Result();
    MailBoxManager saved(container.Signals(), *auth, cloud, server, params, container.Resolve<TransactionManager>(),
                         nullptr, nullptr, saves.get(), &assets);
    saved.Data = saves->LoadData<MailClaimData>();
    // Goes on after the given frames while a save is still being written, so the checks that
    // follow do not depend on the speed of the disk.
    auto play = [&](int frames) {
        for (; frames > 0 || saves->IsSavingCurrentProfile(); --frames) loop.Update(0.1f);
    };
    SignIn();
    saved.OnDataInitialized();
    play(5);
    saved.ClaimMail("gift").Result();
    // For 10 s the claim can't be stored: the player has the gold, but the server is not asked.
    // Once the file is gone, 70 s are enough for a retry that stores the claim and asks the server
    // without paying again.
    play(100);
    EXPECT_EQ(Gold(), 150);
    EXPECT_EQ(server.Asked, "");
    DeleteFile(blocked);
    play(700);
    EXPECT_NE(server.Asked, "");
    EXPECT_EQ(Gold(), 150);
    EXPECT_FALSE(saved.HasClaimableMails());
    // The manager was given a plain pointer to `saves`, so it is stopped before they are
    // destroyed. The folder goes last, when nothing writes to it any more.
    saved.Dispose();
    saves.reset();
    std::filesystem::remove_all(blocked);
}

// A refresh retries all open claims: one new refresh for each failed claim would multiply them.
TEST_F(MailBoxTest, OnAFullDiskSeveralClaimsShareOneRetry) {
    const std::string blocked = testing::TempDir() + "full-mails-" + std::to_string(::getpid());
    WriteFileWhole(blocked, "a file where the folder should be");
    Log::Capture log;
    auto saves = MakeLocalDataServices({blocked + "/save"}, "1");
    saves->InitializeAsync().Result();
    MailBoxManager saved(container.Signals(), *auth, cloud, server, params, container.Resolve<TransactionManager>(),
                         nullptr, nullptr, saves.get(), &assets);
    saved.Data = saves->LoadData<MailClaimData>();
    SignIn();
    for (int i = 0; i < 6; ++i)
        saved.Data->OpenClaims.push_back({auth->PlayerId(), std::to_string(i), {PayoutRecord("gold", 50, "Currency")}});
    saved.OnDataInitialized();
    // 600 steps of one second. One refresh a minute makes about ten reads, while a separate retry
    // for each of the six claims would make about sixty. The inner loop passes no time, so slow
    // saves don't shift the count.
    for (int second = 0; second < 10 * 60; ++second) {
        loop.Update(1);
        while (saves->IsSavingCurrentProfile()) loop.Update(0); // in no time
    }
    EXPECT_GE(cloud.Reads["mail_meta_state"], 5);
    EXPECT_LE(cloud.Reads["mail_meta_state"], 12) << "one a minute";
    saved.Dispose();
    saves.reset();
    DeleteFile(blocked);
}

// The answer was lost, or the game was closed before it came.
TEST_F(MailBoxTest, AClaimWithoutAnAnswerIsSettledWithTheMailbox) {
    // The open claim stands for gold that was paid earlier, so the balance stays at 100 in both
    // passes. If the cloud says claimed, the claim is dropped without a call. If not, the server
    // is asked again, and an unknown failure leaves the claim open for another try.
    for (bool hasHeard : {true, false}) {
        SCOPED_TRACE(hasHeard);
        mailBox.Data->OpenClaims = {{auth->PlayerId(), "gift", {PayoutRecord("gold", 50, "Currency")}}};
        cloud.Held["mail_meta_state"] =
            Format(R"({{"MailMetadata":[{{"MessageId":"gift","IsClaimed":{0}}}]}})", hasHeard ? "true" : "false");
        server = Server();
        if (!auth->IsSignedIn()) SignIn();
        // In the first pass the claim was written before the sign-in, so it gets the id of the
        // player who is signed in now.
        mailBox.Data->OpenClaims[0].PlayerId = auth->PlayerId();
        mailBox.OnDataInitialized();
        Run();
        EXPECT_EQ(server.Asked.empty(), hasHeard) << "asked again only when it does not know";
        EXPECT_FALSE(mailBox.HasClaimableMails());
        server.Answer.Set(CloudCodeResult::Failure(CloudCodeErrorKind::Unknown, "no network"));
        Run();
        EXPECT_EQ(Gold(), 100) << "neither paid again nor taken back";
        EXPECT_EQ(mailBox.Data->OpenClaims.empty(), hasHeard);
        // Ends this session, so that the next pass can start the same manager anew with another
        // stored state.
        mailBox.Dispose();
    }
}

} // namespace Game
