// Rerolls for a rewarded advertisement: as often as the shop allows, and only when it was watched to its end.

#include "Foundation/ToolsCollection/CoreServices.h"
#include "Game/Rules/QuestModule/Signals.h"
#include "Game/Rules/Shop/ShopManager.h"
#include "Game/Rules/UserData/ItemService.h"
#include "Game/Screens/InventoryScreens/InventoryScreens.h"
#include "Game/Screens/InventoryScreens/ItemDetail.h"

namespace Game {
namespace {

// Showing a film merely stores its two callbacks; the test calls End for one watched to its end or
// Leave for one broken off.
struct Cinema final : IRewardedAds {
    bool IsAdsInitialized() const override { return true; }
    bool IsRewardedAdReady(const std::string&) const override { return IsLoaded; }
    void ShowRewardedAd(const std::string&, std::function<void()> completed, std::function<void()> failed) override {
        ++Films;
        // The callbacks of an earlier film are replaced here, so a test has to call them before
        // the next film starts.
        End = std::move(completed);
        Leave = std::move(failed);
    }
    std::function<void()> End, Leave;
    int Films = 0;
    bool IsLoaded = true;
};

struct RerollByAdsTest : GameScreensTest {
    RerollByAdsTest() {
        project.Bind<IRewardedAds>().FromInstance(cinema);
        InstallSettings(project);
        InstallShop(project);
        InstallInventoryScreens(project);
        InstallInventoryModuleScene(project);
        Start();
    }
    // Although declared below the constructor, it is initialized before the constructor's body
    // binds it.
    std::shared_ptr<Cinema> cinema = std::make_shared<Cinema>();
};

TEST_F(RerollByAdsTest, AFilmForNewExtras) {
    Inventory().AddItemToStorage("mine", "W_Hammer", 1, 1, Rarity::Common, "test", true, true);
    const auto item = Inventory().GetSpecificItem("mine");
    User().UpgradeItemRarity("mine", Rarity::Epic, false, false);
    project.Resolve<ItemService>().ModifierRoll(*item, {}, true);
    // Counting starts after the roll that prepares the item, so that one is not included.
    int rolls = 0;
    Subscription counting = project.Signals().Subscribe<TrackingQuestSignal>(
        [&](const TrackingQuestSignal& deed) { rolls += deed.RequirementType == "reroll_weapon_modifier"; });

    Open<InventoryItemDetailPresenter>(InventoryItemDetailModel{item});
    {
        Log::Capture log; // warnings are expected
        Press("btnRerollAds");
        // A film broken off gives no roll, yet it counts in Films, which is why the loop expects 1
        // + film.
        cinema->Leave();
        Frames(30);
    }
    EXPECT_EQ(rolls, 0);
    for (int film = 1; film <= 3; ++film) {
        ASSERT_TRUE(IsShown("btnRerollAds"));
        Press("btnRerollAds");
        // Set before End, so that the page finds the new state when the reward arrives. After the
        // second and third film nothing is loaded and the button has to go.
        cinema->IsLoaded = film == 1; // without advertisements the next one is there at once
        cinema->End();
        Frames(5);
        EXPECT_EQ(rolls, film);
        // Five frames after the reward the button is pressed again, and Films must still be 2 at
        // the check below.
        if (film == 1) Press("btnRerollAds");
        Frames(20);
        EXPECT_EQ(cinema->Films, 1 + film) << "a double tap shows one";
        EXPECT_EQ(IsShown("btnRerollAds"), film == 1);
        // Loading again brings the button back for the third round, where the assertion at the top
        // of the loop needs it.
        cinema->IsLoaded = true;
        Frames(60);
    }
    // An advertisement is loaded here, so it is the limit of three rewarded films that hides the
    // button. The one broken off did not use up a turn.
    EXPECT_FALSE(IsShown("btnRerollAds")) << "that is all for today";
}

} // namespace
} // namespace Game
