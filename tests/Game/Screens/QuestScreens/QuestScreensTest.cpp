// Quest log popup, and the popup that offers a side quest.

#include "Game/Rules/QuestModule/QuestProviders.h"
#include "Game/Screens/QuestScreens/NewQuestPopup.h"
#include "Game/Screens/QuestScreens/QuestRewardPopup.h"
#include "Support/GameScreens.h"

namespace Game {
namespace {

// Plays quests through the signals that the game itself sends: deeds are reported, the popups are
// opened, and the buttons decide what is paid or accepted. The fixture starts the services before
// a test fires its first signal, and each helper lets some frames pass so that the answer has
// arrived before it is checked. The quest manager is asked at the end, as the views alone don't
// prove that the state has changed.
struct QuestScreensTest : GameScreensTest {
    QuestScreensTest() {
        InstallQuestScreens(project);
        Start();
    }
    QuestManager& Quests() { return project.Resolve<QuestManager>(); }
    void Do(const char* deed, const char* what, int count) {
        project.Signals().Fire(TrackingQuestSignal{deed, {what}, count});
        Frames(20);
    }
};

} // namespace

TEST_F(QuestScreensTest, WhatIsDoneIsPaidOnce) {
    Do("kill_enemy", "Slime", 5);
    auto popup = Open<QuestRewardPopupPresenter>();
    EXPECT_FALSE(popup->View->currentMainQuest->btnClaim->Owner().IsActive());
    auto* done = popup->View->questListRewardAdapter->GetPresenterAtIndex(0);
    ASSERT_TRUE(done);
    EXPECT_EQ(done->View->txtProgress->Value, "5/5");
    const int gold = Owned("gold");
    done->View->btnClaim->Press();
    Frames(5);
    EXPECT_EQ(Owned("gold"), gold + 50);
    // With the button gone, the same reward can't be asked for a second time. The manager's own
    // record is checked on the next line.
    EXPECT_FALSE(done->View->btnClaim->Owner().IsActive());
    EXPECT_TRUE(Quests().IsQuestRewarded("main_1"));
    EXPECT_EQ(popup->View->currentMainQuest->txtProgress->Value, "0/3") << "the next one, with its last task";
}

TEST_F(QuestScreensTest, AFavourBeginsWhenThePlayerSaysYes) {
    auto& favours = project.Resolve<SideQuestBlueprint>();
    // Makes the offer, waits for the popup and gives the answer. The same quest is offered twice,
    // so declining must leave it free to be accepted later.
    auto ask = [&](const char* answer) {
        project.Signals().Fire(ShowQuestInfoPopupSignal{favours.TryGetValue("side_totems"), "npc_mole"});
        Frames(60);
        Press(answer);
        Frames(60);
    };
    ask("btnDecline");
    EXPECT_FALSE(Quests().CheckQuestAccepted("side_totems"));
    ask("btnAccept");
    EXPECT_EQ(Quests().GetQuest("side_totems")->QuestStatus, QuestStatus::InProgress);
}

} // namespace Game
