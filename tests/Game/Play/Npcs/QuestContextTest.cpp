// NPCs with side quests, and the actions of their tasks.

#include "Engine/Entities/Transform.h"
#include "Engine/UI/Testing.h"
#include "Foundation/ToolsCollection/Wallet.h"
#include "Game/Play/Npcs/Npc.h"
#include "Game/Play/Npcs/QuestContexts.h"
#include "Game/Rules/QuestModule/Manager/QuestManager.h"
#include "Game/Rules/QuestModule/QuestProviders.h"
#include "Game/Rules/QuestModule/Signals.h"
#include "Support/Worlds.h"

#include "Foundation/EntityCore/ViewAssets.h"

namespace Game {
namespace {

// Sets up Bram one step from the hero with the quest side_oven. The tests talk to him and tap
// through the popups by control name; the frames after each step let the next popup open before it
// is looked for.
struct QuestContextTest : WorldsTest {
    QuestContextTest() {
        AddHero();
        bram = World().Create(LocalTransform{{1, 0, 0}}, WorldTransform{}, NPCComponent{"npc_bram", "Avatar/Bram"},
                              Buffer<QuestInfoBuffer>{{"side_oven"}}, AddressablePathComponent{"Bram"});
        Frames(10);
    }
    // Gives the sprite on Bram's button, or an empty string while the button is hidden.
    std::string Sign() {
        auto* button = FindView<InteractiveButton>(World(), bram);
        return button->button->Owner().IsActive() ? button->displayImg->Sprite.ToString() : "";
    }
    void Talk() {
        FindView<InteractiveButton>(World(), bram)->button->Press();
        Frames(60);
    }
    void Tap(std::string_view control) {
        Engine::Testing::Find<Button>(control).Press(); // directly: without a canvas there are no touches
        Frames(60);
    }

    Entity bram;
};

} // namespace

TEST_F(QuestContextTest, WhoeverWaitsSaysWhatFor) {
    // Overwrites the only quest in his buffer, so Bram offers side_moths instead of side_oven.
    World().Edit<QuestInfoBuffer>(bram).front() = {"side_moths"};
    Talk();
    Tap("btnAccept");
    Tap("DialogPopupView/btnClose");
    // Capturing starts after the quest was accepted, so the message has to come from the second
    // talk.
    Log::Capture toasts; // without a canvas they are logged
    Talk();
    EXPECT_TRUE(toasts.Contains("task_chase_moths")) << toasts.Text();
}

TEST_F(QuestContextTest, ATapDoesOneThing) {
    // The second quest is there to tempt him: once side_oven is finished, one tap could both give
    // the reward and offer side_moths.
    World().Edit<QuestInfoBuffer>(bram).push_back({"side_moths"});
    auto& quests = Get<QuestManager>();
    Talk();
    Tap("btnAccept");
    Tap("DialogPopupView/btnClose");
    Tap("ProvidePopupView/closeBtn");
    Get<WalletManager>().Add("stone", 10);
    Talk();
    Tap("ProvidePopupView/submitBtn");
    ASSERT_TRUE(quests.CheckCompleteNotReceivingRewardQuest("side_oven"));
    int offers = 0;
    // Subscribed just before the last talk, so the offer accepted at the beginning is not counted.
    // The subscription is kept in a variable to stay alive during that talk.
    const Subscription heard = Get<SignalBus>().Subscribe<ShowQuestInfoPopupSignal>([&] { ++offers; });
    Talk();
    EXPECT_TRUE(quests.IsQuestRewarded("side_oven"));
    EXPECT_EQ(offers, 0) << "the reward is in front";
}

TEST_F(QuestContextTest, BramNeedsStone) {
    auto& quests = Get<QuestManager>();
    EXPECT_EQ(Sign(), "Sign/talk");
    Talk();
    Tap("btnAccept");
    Tap("DialogPopupView/btnClose");
    EXPECT_TRUE(quests.CheckQuestAccepted("side_oven"));
    // Accepting the quest and closing the dialog already leads to the popup that asks for stone,
    // without another talk.
    ASSERT_TRUE(Get<ProvideAssetsQuestContext>().IsWaiting("npc_bram"));
    // Closing the popup without handing anything over must not end the waiting; the next Talk()
    // relies on this to open it again.
    Tap("ProvidePopupView/closeBtn");

    Get<WalletManager>().Add("stone", 10);
    Talk(); // he still waits for it
    Tap("ProvidePopupView/submitBtn");
    // All 10 stones are taken, and the quest is then complete with its reward still to be
    // collected, which takes a further talk.
    EXPECT_EQ(Get<WalletManager>().Get("stone")->Get(), 0);
    EXPECT_FALSE(Get<ProvideAssetsQuestContext>().IsWaiting("npc_bram"));
    EXPECT_TRUE(quests.CheckCompleteNotReceivingRewardQuest("side_oven"));
}

} // namespace Game
