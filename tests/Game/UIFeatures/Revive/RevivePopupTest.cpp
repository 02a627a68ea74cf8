// He gets up once, and only for what it costs.

#include "Game/UIFeatures/Revive/Revive.h"

#include "Game/InventoryModule/UIs/InventoryScreen.h"
#include "Support/GameScreens.h"

namespace Game {
namespace {

struct RevivePopupTest : GameScreensTest {
    RevivePopupTest() {
        InstallInventoryScreens(project);
        InstallShop(project);
        InstallRevive(project);
        Start();
        Own("gem", 15);
    }
    void Fall() {
        answers.clear();
        Open<RevivePopupPresenter>(
            RevivePopupModel{.ReviveAction = [this](bool isRevived) { answers.push_back(isRevived); }});
    }
    std::vector<bool> answers;
};

TEST_F(RevivePopupTest, OnceADayForNothingThenForGems) {
    for (int gems : {15, 5}) {
        Fall();
        Press("revive");
        Press("quickSurrender"); // too late
        Frames(60);
        EXPECT_EQ(answers, std::vector{true});
        EXPECT_EQ(Owned("gem"), gems);
    }
    Fall();
    Press("revive"); // he cannot pay, and the time begins anew
    Frames(150);
    EXPECT_TRUE(answers.empty());
    for (int i = 0; i < 60; ++i) Frame(0.1f);
    EXPECT_EQ(answers, std::vector{false});
    EXPECT_EQ(Owned("gem"), 5);
}

} // namespace
} // namespace Game
