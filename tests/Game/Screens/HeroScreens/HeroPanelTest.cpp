// Heroes are promoted as far as currencies and level cap allow, and nothing is paid twice.

#include "Game/Screens/HeroScreens/HeroPanel.h"
#include "Game/Rules/UserData/HeroManager.h"

#include "Engine/UI/EventSystem.h"
#include "Foundation/ToolsCollection/Wallet.h"
#include "Game/Rules/EventTimeline/EventTimeline.h"
#include "Game/Rules/Shop/ShopManager.h"
#include "Game/Screens/HeroScreens/HeroCards.h"
#include "Game/Screens/HeroScreens/HeroScreens.h"
#include "Game/Screens/InventoryModule/InventorySignals.h"
#include "Support/GameScreens.h"

namespace Game {
namespace {

struct HeroPanelTest : GameScreensTest {
    HeroPanelTest() {
        DeclareInventorySignals(project.Signals());
        RegisterHeroScreens();
        InstallEventTimeline(project);
        InstallShop(project); // tells what is missing
        Start();
        // The cap of 4 lies below what the currencies of the first test can pay for, so the cap is
        // what stops the promotion there.
        Unlocks().SaveBaseHeroLevelCap(4);
    }
    int Level(const std::string& id = "Arthur") { return User().GetCharacter(id)->CurrentLevel; }
    void Show(const std::string& id) {
        Open<HeroDetailScreenPresenter>(HeroModel{id});
        Frames(3);
    }
    // Both presses come before the next frame, as if the player had tapped twice by mistake. They
    // must count as one order; the 60 frames let it finish.
    void Promote(std::string_view button) {
        Press(button);
        Press(button); // repeated taps
        Frames(60);
    }
};

} // namespace

TEST_F(HeroPanelTest, HeIsPromotedByOneLevelOrAllTheWay) {
    // This is exactly the price of the first promotion, so both amounts must be zero afterwards
    // and a second one cannot be paid.
    Own("gold", 60);
    Own("arthur_heroshard", 10);
    Show("Arthur");
    EXPECT_EQ(TextOf("upgradeHeroButtonText"), "Promote");
    const std::string health = TextOf("heroHealth");
    Promote("upgradeHeroButton");
    EXPECT_EQ(Level(), 2);
    EXPECT_EQ(TextOf("heroLevel"), "2");
    EXPECT_EQ(Owned("gold") + Owned("arthur_heroshard"), 0);
    Press("upgradeHeroButton");
    // The toast is read after a single frame, while it is still on the screen. Gold is missing as
    // well, but the message names the shards.
    Frames(1);
    EXPECT_EQ(TextOf("TextOnlyToastView/text"), "Not enough: Arthur's Shard");
    Frames(60);
    EXPECT_EQ(Level(), 2) << "he cannot pay";

    Own("gold", 10'000);
    Own("arthur_heroshard", 500);
    // One order leads from level 2 to level 4, with the second press ignored.
    Promote("maxUpgradeButton");
    EXPECT_EQ(Level(), 4) << "the player's own level allows no more";
    // Remembers the gold at the cap. Whatever is pressed from here on may neither raise the level
    // nor take anything.
    const int left = Owned("gold");
    Promote("upgradeHeroButton");
    Promote("maxUpgradeButton");
    EXPECT_EQ(Level(), 4);
    EXPECT_EQ(Owned("gold"), left);

    // With a cap of 100 and more than enough of both currencies, what ends the promotion now is
    // the hero's own highest level. Then the price and the second button disappear.
    Unlocks().SaveBaseHeroLevelCap(100);
    Own("gold", 10'000'000);
    Own("arthur_heroshard", 100'000);
    Promote("maxUpgradeButton");
    EXPECT_TRUE(project.Resolve<HeroManager>().IsReachedMaxLevel("Arthur"));
    EXPECT_EQ(TextOf("upgradeHeroButtonText"), "Highest rank");
    EXPECT_FALSE(IsShown("maxUpgradeButton"));
    EXPECT_FALSE(IsShown("heroUpgradeRequirementAdapter"));
}

TEST_F(HeroPanelTest, WhoeverIsNotHiredYetCostsShards) {
    Show("Luna");
    EXPECT_EQ(TextOf("upgradeHeroButtonText"), "Unlock");
    EXPECT_FALSE(IsShown("maxUpgradeButton"));
    EXPECT_FALSE(IsShown("openHeroDetailStatButton"));
    Press("upgradeHeroButton");
    Frames(1);
    EXPECT_EQ(TextOf("TextOnlyToastView/text"), "Not enough: Luna's Shard");
    Frames(60);
    EXPECT_FALSE(User().IsCharacterUnlocked("Luna"));
    Own("luna_heroshard", 1000);
    Own("gold", 1000);
    // The place is taken once, before the first tap. The button changes from Unlock to Promote
    // under the finger, and the second tap must meet it there.
    const Vector2 finger = Find<RectTransform>("upgradeHeroButton").ScreenRect().Center();
    // Unlike Promote, this lets frames pass between the taps, so the hero may be unlocked already
    // when the second one arrives. The 1000 gold would pay for a promotion, so an untouched amount
    // shows that none took place.
    for (int tap = 0; tap < 2; ++tap) {
        EventSystem::Current().Feed({PointerInput::Down, 0, finger, {}});
        Frames(2);
        EventSystem::Current().Feed({PointerInput::Up, 0, finger, {}});
        Frames(2);
    }
    Frames(60);
    EXPECT_EQ(Level("Luna"), 1) << "a double tap only unlocks";
    EXPECT_EQ(Owned("gold"), 1000);
    EXPECT_EQ(Level(), 1) << "Arthur has nothing of it";
    EXPECT_EQ(TextOf("upgradeHeroButtonText"), "Promote");
    Press("openHeroDetailStatButton");
    Frames(30);
    EXPECT_TRUE(IsShown("HeroStatView/heroStatAdapter/statValue"));
}

// The power of heroes who aren't selected includes their pack, so that it compares with the selected hero's.
TEST_F(HeroPanelTest, WhoeverStaysBehindKeepsThePowerOfThePack) {
    User().AddCharacter("Luna");
    Show("Luna");
    // Nothing has been stored as her power yet, so the panel shows what she has by herself. The
    // value is kept to find out later how much of the power is her own.
    const int base = std::stoi(TextOf("heroCombatPower"));
    EXPECT_GT(base, 0) << "never selected";
    Press("closeButton");
    Frames(30);

    // Stands for the power she had with her pack when she was last selected, her own share
    // included.
    User().GetCharacter("Luna")->CurrentPower = 2000;
    Own("gold", 60);
    Own("luna_heroshard", 10);
    Show("Luna");
    EXPECT_EQ(TextOf("heroCombatPower"), "2000");
    Promote("upgradeHeroButton");
    EXPECT_EQ(Level("Luna"), 2);
    // Only her own share grows with the level; the rest of the 2000 is kept. If her own power rose
    // from 300 to 330, the panel would show 2030.
    EXPECT_EQ(TextOf("heroCombatPower"), std::to_string(2000 + User().HeroBasePower("Luna") - base));
}

TEST_F(HeroPanelTest, AllHeroesStandInARing) {
    Show("Arthur");
    std::set<std::string> names;
    // Five steps must show five different names and end at Arthur again, so the ring has exactly
    // five heroes and leaves none out.
    for (int i = 0; i < 5; ++i) {
        names.insert(TextOf("heroName"));
        // The tab is switched for each hero, because the next button has to lead back to the
        // overview and not keep the tab of the hero before.
        Press("passiveSkillTab");
        Frames(3);
        EXPECT_TRUE(IsShown("passiveSkillDetailAdapter/nameText"));
        Press("nextHeroButton");
        Frames(3);
        EXPECT_TRUE(IsShown("heroOverviewView"));
    }
    EXPECT_EQ(names.size(), 5u);
    EXPECT_EQ(TextOf("heroName"), "Arthur");
}

} // namespace Game
