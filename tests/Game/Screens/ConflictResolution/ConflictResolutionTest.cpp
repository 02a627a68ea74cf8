// The player sees both copies, and his choice is applied.
#include "Game/Screens/ConflictResolution/ConflictResolutionService.h"

#include "Engine/UI/EventSystem.h"
#include "Kit/UIModule/NotificationPopup.h"
#include "Support/Screens.h"

using namespace Game;
using namespace Kit;

TEST_F(ScreensTest, ThePlayerDecidesWhichProgressStays) {
    project.DeclareSignal<BackupConflictSignal, BackupNeedsUpdateSignal>();
    InstallConflictResolution(project);
    Start();
    ConflictInfo info;
    // Only the local copy is filled in. 3725 seconds are 1 hour, 2 minutes and 5 seconds, and the
    // seconds are dropped. The cloud copy keeps its defaults, which have to show as a dash and a
    // question mark.
    info.LocalMetadata.PlayTimeSeconds = 3725;
    info.LocalMetadata.GameVersion = "0.5.0";
    info.LocalMetadata.LastSavedAt = {2025, 1, 31, 8, 5};
    for (auto choice : {ConflictChoice::KeepCloud, ConflictChoice::KeepLocal}) {
        BackupConflictSignal signal{info};
        project.Signals().Fire(signal);
        Frames(60);
        const std::string text = TextOf("TxtContent");
        // Two of the parts run from one copy into the other, so they also check that the local
        // copy is named first.
        for (auto part : {"Saved: 01-31 08:05", "Play: 1h 2mPlay: -", "Version: 0.5.0Version: ?"})
            EXPECT_NE(text.find(part), std::string::npos) << part << " in " << text;
        EventSystem::Current().FeedKey(EKey::Escape); // either answer replaces something, so Back is none
        Frames(20);
        ASSERT_FALSE(signal.Resolution.IsDone());
        // BtnOk means the cloud and BtnCancel the local copy. Swapped buttons would replace the
        // wrong progress.
        Press(choice == ConflictChoice::KeepCloud ? "BtnOk" : "BtnCancel");
        Frames(60);
        ASSERT_TRUE(signal.Resolution.IsDone());
        EXPECT_EQ(signal.Resolution.AsTask().Result(), choice);
    }
}

TEST_F(ScreensTest, ABackupOfANewerVersionIsExplained) {
    project.DeclareSignal<BackupConflictSignal, BackupNeedsUpdateSignal>();
    InstallConflictResolution(project);
    Start();
    // Seen is read from this object after the press, so the answer must reach the sender's own
    // signal.
    const BackupNeedsUpdateSignal signal{"0.6.0"};
    project.Signals().Fire(signal);
    Frames(20);
    EXPECT_NE(TextOf("TxtContent").find("newer version 0.6.0"), std::string::npos);
    Press("BtnOkNotice");
    EXPECT_TRUE(signal.Seen.IsDone());
}

TEST(ConflictResolution, TellsPlayTimes) {
    // Minutes are rounded down: 59 seconds give 0m and 90 give 1m. Zero means that nothing is
    // known and gives a dash.
    for (auto [seconds, text] : {std::pair(0, "-"), {59, "0m"}, {90, "1m"}, {3725, "1h 2m"}})
        EXPECT_EQ(ConflictResolutionService::FormatPlayTime(seconds), text);
}
