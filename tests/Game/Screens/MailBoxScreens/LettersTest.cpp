// Built-in mails arrive by themselves, once each, and claims are confirmed to the server.

#include "Engine/Services/Cloud.h"
#include "Engine/Services/Device.h"
#include "Game/Rules/MailBoxModule/Manager/LocalMail.h"
#include "Game/Rules/MailBoxModule/Manager/MailBoxManager.h"
#include "Game/Rules/ThirdPartyServices/CloudCodeServices.h"
#include "Game/Screens/ClaimReward/RewardService.h"
#include "Game/Screens/MailBoxScreens/MailBoxScreen.h"
#include "Kit/Auth/AuthService.h"
#include "Support/GameScreens.h"

namespace Game {

// Follows one mail box through several days: mails arrive after sign-in, are claimed, change with
// the week, and are read again when the cloud's list changes. The steps build on each other, so
// each expected count rests on the deliveries before it. The helper "letters" refreshes the box
// and joins the titles in the order of the list, so one string shows both content and order.
TEST_F(GameScreensTest, LettersComeByThemselves) {
    Clock::Set(DateTime(2026, 12, 24, 8, 0, 0, DateKind::Utc)); // a Thursday
    project.Bind<ICloudCodeService>().FromFactory(
        [](Container& services) { return MakeCloudCodeService(services.Resolve<ICloudFunctions>()); });
    InstallMailBox(project);
    InstallClaimReward(project);
    InstallMailBoxScreens(project);
    Start();
    Finish(project.Resolve<IAuthService>().SignInAnonymouslyAsync());
    auto& mailBox = project.Resolve<MailBoxManager>();
    auto letters = [&] {
        Finish(mailBox.RefreshMailBox());
        std::string titles;
        for (const Mail* mail : mailBox.GetMails()) titles += mail->Title + "; ";
        return titles;
    };
    Frames(30);
    const std::string first = letters();
    EXPECT_TRUE(first.starts_with("Welcome, traveller; This week: ")) << first;
    // The letters for this version came during the frames above, so a second delivery for the same
    // version has nothing to add.
    EXPECT_FALSE(LocalMail::Deliver(BuildInformation::Current().Version));

    const int gems = Owned("gem");
    mailBox.ClaimAllMails().Result();
    Frames(30);
    EXPECT_EQ(Owned("gem"), gems + 20);
    // A claim stays open until the server has confirmed it, and 30 frames must be enough for that.
    EXPECT_TRUE(mailBox.Data->OpenClaims.empty()) << "confirmed";
    letters();
    EXPECT_FALSE(mailBox.HasClaimableMails());

    // Expires while it is open.
    Mail over = *mailBox.GetMails().back();
    over.MessageId = "over";
    Open<MailDetailPresenter>(MailDetailModel{over});
    EXPECT_FALSE(IsShown("ClaimButton"));
    EXPECT_TRUE(IsShown("DeleteButton"));

    // From Thursday the 24th, four days lead to the 28th and so into a new week. Its letter
    // replaces the last one: with the welcome and the letter for 9.0 that makes three, not four.
    Clock::Advance(4 * 86'400); // Monday
    EXPECT_TRUE(LocalMail::Deliver("9.0"));
    const std::string later = letters();
    EXPECT_NE(later.find("Your things are safe"), later.npos) << later;
    EXPECT_EQ(mailBox.GetMails().size(), 3u) << "another wind in place of the last one";

    // A mail published by hand, then an invalid one.
    LocalCloudSave::Share("global_mail", "mails_all", R"({"Mails": [{"MessageId": "mine", "Title": "Mine"}]})");
    // The list and its change log are shared separately. Nothing calls for a refresh here: within
    // 700 frames of 0.1 seconds, 70 seconds in all, the manager must find the new list by itself.
    LocalCloudSave::Share("global_mail", "global_mail_change_log", R"({"Version": 99})");
    for (int i = 0; i < 700; ++i) Frame(0.1f);
    ASSERT_FALSE(mailBox.GetMails().empty());
    EXPECT_EQ(mailBox.GetMails()[0]->Title, "Mine") << "without asking for it";
    Log::Capture log;
    LocalCloudSave::Share("global_mail", "mails_all", R"({"Mails": [{"MessageId": "mine",,]})");
    EXPECT_FALSE(LocalMail::Deliver("9.1"));
    EXPECT_TRUE(log.Contains("The letters in the cloud can't be read"));
}

} // namespace Game
