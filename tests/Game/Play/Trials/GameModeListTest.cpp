// The list of game modes: required level of each, and opening one.

#include "Game/Play/Trials/GameModeList.h"

#include "Engine/UI/Testing.h"
#include "Game/Rules/UserData/UserDataManager.h"
#include "Game/World/GameMode/Signals.h"
#include "Kit/UIModule/ScreenManager.h"
#include "Support/Worlds.h"

namespace Game {
namespace {

using namespace Engine::Testing;
using GameModeListTest = SeenWorldsTest;

} // namespace

// Opens the screen for a player of level 7 and compares three cards with a table of expected
// texts. Then it presses a locked card and an open one and listens for OpenGameModeSignal.
TEST_F(GameModeListTest, OpensWithThePlayersLevel) {
    // The level is set before the screen opens, so the cards are filled with it.
    Get<UserDataManager>().PlayerLevel() = 7;
    Get<ScreenManager>().OpenScreen<GameModeScreenPresenter>().Forget();
    Frames(60);
    std::vector<EGameMode> opened;
    auto heard = Get<SignalBus>().Subscribe<OpenGameModeSignal>(
        [&](const OpenGameModeSignal& signal) { opened.push_back(signal.GameMode); });
    // An empty Lock stands for an open mode, whose lock text must be hidden. Level 7 is below the
    // 10 that Expeditions asks for.
    struct {
        std::string_view Name, Enter, Lock;
    } cards[] = {{"The Old Mill", "Enter", ""},
                 {"The Windy Tower", "Enter", ""},
                 {"Expeditions", "Locked", "Opens at level 10"}};
    auto& list = Find<GameModeAdapter>("gameModeAdapter");
    for (int i = 0; i < 3; ++i) {
        auto* card = list.CellAt(i)->Get<GameModeItemView>();
        EXPECT_EQ(card->txtName->PlainValue(), cards[i].Name);
        EXPECT_EQ(card->txtEnter->PlainValue(), cards[i].Enter);
        EXPECT_EQ(card->txtLockInfo->Owner().IsActive(), !cards[i].Lock.empty());
        if (!cards[i].Lock.empty()) { EXPECT_EQ(card->txtLockInfo->PlainValue(), cards[i].Lock); }
        EXPECT_EQ(card->noticeIcon->IsActive(), i < 2) << "a key is free";
    }
    // The locked card comes first, so the final comparison with one entry also proves that its
    // press had no late effect.
    Press(list.CellAt(2)->Get<GameModeItemView>()->btnSelect->Owner());
    EXPECT_TRUE(opened.empty());
    Press(list.CellAt(1)->Get<GameModeItemView>()->btnSelect->Owner());
    EXPECT_EQ(opened, std::vector{EGameMode::Tower});
}

} // namespace Game
