// Star and rarity upgrades, and no item of a backpack preset is used up.

#include "Game/Screens/ItemUpgrades/ItemUpgrades.h"

#include "Engine/UI/Canvas.h"
#include "Engine/UI/RectTransform.h"
#include "Foundation/EntityCore/GlobalRandom.h"
#include "Game/Rules/Settings/SettingPopup.h"
#include "Game/Screens/InventoryModule/InventoryModule.h"
#include "Game/Screens/InventoryScreens/InventoryScreen.h"
#include "Game/Screens/ItemUpgrades/RarityTab.h"
#include "Game/Screens/ItemUpgrades/StarTab.h"
#include "Support/GameScreens.h"

namespace Game {
namespace {

// Puts a single upgrade page on a canvas of its own and works it through its buttons, with the
// amounts of currency set by each test.
struct ItemUpgradesTest : GameScreensTest {
    Object& canvas = Object::Create("Canvas");
    int count = 0;

    ItemUpgradesTest() {
        InstallSettings(project);
        InstallInventoryScreens(project);
        InstallInventoryModuleScene(project);
        InstallItemUpgrades(project);
        Start();
        canvas.Add<Canvas>().SortingOrder = -1;
        // Own sets an amount and does not add to it, so from here a test has just what it grants
        // itself.
        for (const auto* currency : {"gold", "star_fragment", "evolution_fragment", "item_upgrade_mat"})
            Own(currency, 0);
    }
    ~ItemUpgradesTest() override { canvas.Destroy(); }

    std::string Add(const std::string& kind) {
        const std::string id = Format("{0}_{1}", kind, ++count);
        Inventory().AddItemToStorage(id, kind, 1, 1, Rarity::Common, "test", true, true);
        return id;
    }
    // P is the presenter and V its view, which is instantiated by the name of its type. The tests
    // call Dispose on the returned page when they are done with it.
    template<class P, class V> std::shared_ptr<P> Show() {
        auto& view = Instantiate<V>(TypeName<V>(), &canvas);
        view.Owner().template Require<RectTransform>().Pin({0.5f, 0.5f}, {}, {1008, 1564});
        auto page = project.Create<P>();
        page->SetView(view);
        page->Show();
        Frames(3);
        return page;
    }
    // Chooses through the card's own button, as a player would. Models without an item are passed
    // over, and an id that is not offered throws.
    void Pick(ItemSalvageArrangeGridAdapter& grid, const std::string& id) {
        for (size_t i = 0; i < grid.Models().size(); ++i) {
            if (!grid.Models()[i].Item || grid.Models()[i].Item->Id != id) continue;
            Press(grid.CellAt(static_cast<int>(i))->Get<ItemSalvageArrangeItemView>()->selectButton->Owner());
            return Frames(3);
        }
        throw Error("{0} cannot be picked", id);
    }
};

} // namespace

TEST_F(ItemUpgradesTest, TwoOfAKindMakeAStar) {
    const std::string axe = Add("W_Axe"), other = Add("W_Axe"), packed = Add("W_Axe");
    auto& hero = *User().GetSelectedCharacter();
    // The third axe lies in a preset that is not selected, which must protect it just as the
    // current one would.
    hero.Backpack.AllPresets.push_back({"preset1", {{packed, {packed, "W_Axe"}}}}); // not in use
    const auto page = Show<ItemUpgradeStarBuildingTabPresenter, ItemUpgradeStarBuildingTabView>();
    EXPECT_FALSE(Find<Button>("confirmButton").Interactable);
    Pick(*page->View->upgradeMainPickerAdapter, axe);
    const auto& food = *page->View->upgradeFoodPickerAdapter;
    // Of three axes one is being improved and one is packed, which leaves a single candidate.
    ASSERT_EQ(food.Models().size(), 1u);
    EXPECT_EQ(food.Models()[0].Item->Id, other) << "what lies in a pack is left alone";
    EXPECT_EQ(TextOf("confirmButton"), "Choose for me");
    // The button has two steps: the first press fills in the food, and the next one, under its new
    // label, pays and improves.
    Press("confirmButton");
    Frames(3);
    EXPECT_EQ(TextOf("confirmButton"), "Improve");
    EXPECT_FALSE(Find<Button>("confirmButton").Interactable) << "no gold";

    Own("gold", 150);
    // Clears the choice, so that both steps are gone through again, this time with enough gold.
    Press("cancelButton");
    Pick(*page->View->upgradeMainPickerAdapter, axe);
    // No frame passes between these presses. The first chooses the food, and the second must not
    // go on to use it up.
    Press("confirmButton");
    Press("confirmButton");
    Frames(30);
    EXPECT_TRUE(Inventory().HaveItem(other)) << "a double tap only chooses";
    EXPECT_FALSE(IsShown("itemCardRoot"));
    Press("confirmButton");
    Frames(30);
    EXPECT_TRUE(IsShown("itemCardRoot"));
    Frames(300);
    EXPECT_FALSE(IsShown("itemCardRoot"));
    // One star has become two for one axe and all 150 gold, and the packed axe is untouched.
    EXPECT_EQ(Inventory().GetSpecificItem(axe)->GetItemStar(), 2);
    EXPECT_FALSE(Inventory().HaveItem(other));
    EXPECT_TRUE(Inventory().HaveItem(packed));
    EXPECT_EQ(Owned("gold"), 0);
    // The improved axe has two stars now, and the packed one is no candidate, so the press ends in
    // a message.
    Press("confirmButton"); // the next star, without anything to use up
    Frames(1);
    EXPECT_EQ(TextOf("TextOnlyToastView/text"), "2 more needed, with the same sign and as many stars");
    page->Dispose();
}

TEST_F(ItemUpgradesTest, NobodyLosesAThingOfWorthWithoutAQuestion) {
    // Either reason alone must bring up the question: a higher rarity at level 1, or a common item
    // that has been levelled. The level is named in the second case.
    struct {
        Rarity rarity;
        int level;
        const char* told;
    } cases[] = {{Rarity::Rare, 1, "Second Thoughts (Rare)"}, {Rarity::Common, 8, "Second Thoughts (Common, Level 8)"}};
    const auto page = Show<ItemUpgradeStarBuildingTabPresenter, ItemUpgradeStarBuildingTabView>();
    for (const auto& c : cases) {
        const std::string axe = Add("W_Axe"), food = Add("W_Axe");
        // Changed on the stored item before the page is shown, so that the page meets it in this
        // state.
        Inventory().GetSpecificItem(food)->Rarity = c.rarity;
        Inventory().GetSpecificItem(food)->CurrentLevel = c.level;
        Own("gold", 150);
        // The same page serves both rounds and is shown again to take in the new items.
        page->Show();
        Frames(3);
        Pick(*page->View->upgradeMainPickerAdapter, axe);
        Press("confirmButton");
        Frames(30);
        Press("confirmButton");
        Frames(30);
        EXPECT_NE(TextOf("TxtContent").find(c.told), std::string::npos) << TextOf("TxtContent");
        // Refusing keeps the food as well as the choice, so a single press below leads straight
        // back to the question.
        Press("BtnCancel");
        Frames(30);
        EXPECT_TRUE(Inventory().HaveItem(food));
        Press("confirmButton");
        Frames(30);
        Press("BtnOk");
        Frames(300);
        EXPECT_FALSE(Inventory().HaveItem(food));
    }
    page->Dispose();
}

TEST_F(ItemUpgradesTest, TheFullerThePotTheLikelierIsABetterThing) {
    const std::string axe = Add("W_Axe");
    Own("evolution_fragment", 20);
    Own("item_upgrade_mat", 4);
    const auto page = Show<ItemUpgradeRarityBuildingTabPresenter, ItemUpgradeRarityBuildingTabView>();
    Pick(*page->View->upgradeMainPickerAdapter, axe);
    EXPECT_EQ(TextOf("chanceText"), "0% / 90%");
    EXPECT_FALSE(Find<Button>("confirmButton").Interactable);
    // Looks the cell up anew on each call. Row 0 holds evolution_fragment and row 2
    // item_upgrade_mat.
    const auto row = [&](int index, std::string_view part) {
        return page->View->resourceSettingUpgradeRarityAdapter->CellAt(index)->Root->FindBelow(part);
    };
    Press(*row(2, "addButton"));
    EXPECT_EQ(TextOf("chanceText"), "3% / 90%");
    // A fragment adds 10% and the one material above 3%. Nine fragments would make 93%, over the
    // limit of 90%, so the amount is cut to eight: 80 + 3 = 83%.
    row(0, "amountSlider")->Get<Slider>()->Set(9); // all that helps without other materials
    Frames(2);
    EXPECT_EQ(TextOf("chanceText"), "83% / 90%") << "beside the others one less is enough";
    EXPECT_EQ(row(0, "amountInputField")->Get<InputField>()->Value, "8");

    // A fixed seed makes the run of failures and the final success repeatable.
    GlobalRandom::Seed(1);
    const int attempts = 40;
    int successes = 0;
    // Ends with the first success, so the count can only be 0 or 1; 40 attempts are the upper
    // bound.
    for (int i = 0; i < attempts && successes == 0; ++i) {
        // Refilled for each attempt, so the check on what is left holds in every round.
        Own("evolution_fragment", 20);
        Own("item_upgrade_mat", 4);
        row(0, "amountSlider")->Get<Slider>()->Set(8);
        Frames(2);
        Press("confirmButton");
        // Checked before another frame is run: 20 - 8 = 12, so the payment does not wait for the
        // outcome.
        EXPECT_EQ(Owned("evolution_fragment"), 12) << "it is gone either way";
        Frames(300);
        successes += Inventory().GetSpecificItem(axe)->Rarity == Rarity::Rare;
    }
    EXPECT_EQ(successes, 1);
    // The choice of materials is back to nothing, and the limit for the next rarity is lower.
    EXPECT_EQ(TextOf("chanceText"), "0% / 80%") << "and on to the next one";
    page->Dispose();
}

// A tap on the result can come just after it has vanished.
TEST_F(ItemUpgradesTest, ALateTapOnAFailurePaysForNothing) {
    const std::string axe = Add("W_Axe");
    Own("item_upgrade_mat", 100);
    const auto page = Show<ItemUpgradeRarityBuildingTabPresenter, ItemUpgradeRarityBuildingTabView>();
    Pick(*page->View->upgradeMainPickerAdapter, axe);
    Press(*page->View->resourceSettingUpgradeRarityAdapter->CellAt(2)->Root->FindBelow("addButton"));
    Frames(30);
    GlobalRandom::Seed(1);
    // Presses and then waits until the result card is gone. The first five frames run regardless,
    // as the card may not be up yet, and 300 is the limit. It returns right after the card has
    // vanished, so a following attempt presses at that very moment.
    const auto attempt = [&] {
        Press("confirmButton");
        for (int i = 0; i < 300 && (i < 5 || IsShown("itemCardRoot")); ++i) Frame();
    };
    attempt();
    // The test needs a failure first; if the seeded roll succeeded, the rest would prove nothing.
    ASSERT_EQ(Inventory().GetSpecificItem(axe)->Rarity, Rarity::Common);
    ASSERT_EQ(Owned("item_upgrade_mat"), 99);
    // This press comes without a pause after the card has gone and must be ignored, so the amount
    // stays at 99.
    attempt();
    EXPECT_EQ(Owned("item_upgrade_mat"), 99);
    // After a pause the same press counts again and takes one more, without the material being
    // added anew.
    Frames(30);
    attempt();
    EXPECT_EQ(Owned("item_upgrade_mat"), 98);
    page->Dispose();
}

TEST_F(ItemUpgradesTest, WhoLeavesBeforeTheEndHasWhatHePaidFor) {
    const std::string axe = Add("W_Axe"), other = Add("W_Axe");
    Own("gold", 150);
    const auto page = Show<ItemUpgradeStarBuildingTabPresenter, ItemUpgradeStarBuildingTabView>();
    Pick(*page->View->upgradeMainPickerAdapter, axe);
    Press("confirmButton");
    Frames(30);
    Press("confirmButton");
    // Long enough for the upgrade to begin, but the page is closed well before the 300 frames
    // other tests allow for the result.
    Frames(5);
    page->Dispose();
    Frames(5);
    EXPECT_EQ(Inventory().GetSpecificItem(axe)->GetItemStar(), 2);
    // A disposed page can be shown again and has to start afresh, with neither the old result card
    // nor the old choice.
    page->Show();
    Frames(5);
    EXPECT_FALSE(IsShown("itemCardRoot"));
    EXPECT_EQ(TextOf("confirmButton"), "Choose a thing");
    page->Dispose();
}

} // namespace Game
