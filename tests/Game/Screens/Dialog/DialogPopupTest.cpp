/*
 * Opens a dialogue popup, closes it twice and counts the quest signals and OnClose calls, which
 * must come once each, with OnClose first.
 */
#include "Game/Screens/Dialog/DialogPopup.h"

#include "Game/Rules/QuestModule/Signals.h"
#include "Support/GameScreens.h"

using namespace Game;

TEST_F(GameScreensTest, ADialogueCountsOnceHoweverOftenItIsClosed) {
    InstallDialog(project);
    Start();
    int deeds = 0, closed = 0;
    auto listening = project.Signals().Subscribe<TrackingQuestSignal>([&](const TrackingQuestSignal& signal) {
        EXPECT_EQ(signal.RequirementType, "complete_dialog");
        EXPECT_EQ(closed, 1) << "who opened it hears of it first";
        ++deeds;
    });
    DialogPopupModel model{"dialog_hello"};
    model.OnClose = [&] { ++closed; };
    auto popup = Open<DialogPopupPresenter>(model);
    // No frame passes between the two presses, so the first one must already shut out the second.
    popup->View->btnClose->Press();
    popup->View->btnClose->Press();
    EXPECT_EQ(deeds, 1);
    EXPECT_EQ(closed, 1);
}
