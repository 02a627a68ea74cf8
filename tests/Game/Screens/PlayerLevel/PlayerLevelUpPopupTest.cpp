// The level-up popup shows the level's rewards, and each flies to its feature on the screen.

#include "Game/Screens/PlayerLevel/PlayerLevelUpPopup.h"

#include "Kit/UIModule/RootUICanvas.h"
#include "Support/GameScreens.h"

namespace Game {

// Opens the level-up popup for chosen levels and compares its cells with the expected gains, then
// watches the rewards fly over the overlay once it has closed. The targets are found by feature
// id, so the first test puts marked objects on the canvas before it opens the popup. The second
// test walks through the levels and checks that the last cell ends within the grid.
TEST_F(GameScreensTest, WhatALevelBringsFliesToItsPlace) {
    InstallPlayerLevel(project);
    Start();
    Object& canvas = screens->RootUICanvas->Owner();
    // Creates an inactive target for the flight of one feature. Being inactive at first, it shows
    // later whether the arrival has switched it on.
    auto mark = [&](const char* feature) -> Object& {
        Object& place = Object::Create(feature, &canvas);
        place.SetActive(false);
        place.Require<RectTransform>();
        place.Add<FeatureItemMono>().FeatureId = feature;
        return place;
    };
    Object &idle = mark("afk"), &room = mark("MaxBackpackAdditionalCount");
    // Only "afk" is unlocked, which is why its object is active after the flight while the
    // backpack's object stays hidden.
    Unlocks().TryAddNewUnlockFeature("afk");

    const auto popup = Open<PlayerLevelUpPopupPresenter>(PlayerLevelUpPopupModel{3});
    auto& grid = Find<LevelUpBonusFeatureAdapter>("LevelUpBonusFeatureAdapter");
    ASSERT_EQ(grid.Models().size(), 5u);
    EXPECT_EQ(grid.GetPresenterAtIndex(4)->View->amount->Value, "+40") << "what the second level has paid";
    EXPECT_EQ(grid.GetPresenterAtIndex(0)->View->amount->Value, "+1");
    EXPECT_EQ(grid.GetPresenterAtIndex(3)->View->amount->Value, "Auto play");
    EXPECT_TRUE(grid.GetPresenterAtIndex(3)->View->statusObj->IsSetActive());

    screens->GoBack();
    // Closing twice must not start the flights twice, so the overlay still holds three of them.
    popup->CloseView(); // two taps
    Object& layer = *screens->CurrentOverlayRoot;
    EXPECT_EQ(layer.Children().size(), 3u) << "one has no place";
    Frames(60);
    EXPECT_EQ(layer.Children().size(), 0u);
    EXPECT_TRUE(idle.IsSetActive());
    EXPECT_FALSE(room.IsSetActive()) << "only a place to fly to";

    // The table has the caps, the popup shows by how much they have risen.
    const struct {
        int Level, Before;
        // The gain is the difference between two levels: from 1 to 2 it is +2 and from 2 to 3 it
        // is +1, so a player who rises from 1 to 3 at once sees +3.
        const char* Cells;
    } gains[] = {{2, 1, "+2"}, {3, 1, "+3"}, {3, 2, "+1"}};
    for (const auto& [level, before, cells] : gains) {
        Open<PlayerLevelUpPopupPresenter>(PlayerLevelUpPopupModel{level, before});
        // The grid was found in the first popup, so this loop relies on later popups using the
        // same view.
        EXPECT_EQ(grid.GetPresenterAtIndex(0)->View->amount->Value, cells) << before << " to " << level;
        screens->GoBack();
        Frames(60);
    }

    const auto tapped = Open<PlayerLevelUpPopupPresenter>(PlayerLevelUpPopupModel{3});
    Drag("LevelUpBonusFeatureAdapter", {}); // a tap into the gap between two tiles
    EXPECT_FALSE(tapped->IsOpened()) << "\"Tap to go on\" holds beside the tiles, too";
}

TEST_F(GameScreensTest, AllThatALevelBringsIsInSight) {
    InstallPlayerLevel(project);
    for (int level = 2; level <= 50; ++level) {
        const auto popup = Open<PlayerLevelUpPopupPresenter>(PlayerLevelUpPopupModel{level});
        const auto& grid = *popup->View->LevelUpBonusFeatureAdapter;
        // A list has a cell only for what it currently displays, so a missing last cell already
        // means that the rewards don't fit.
        const ListCell* last = grid.CellAt(grid.Count() - 1);
        ASSERT_TRUE(last) << level;
        const auto bottomOf = [](const Object& object) {
            const Rect rect = object.Get<RectTransform>()->ScreenRect();
            return rect.y + rect.height;
        };
        // Screen coordinates grow downwards here, so the lower edge is y plus height. One unit is
        // allowed for rounding.
        EXPECT_LE(bottomOf(*last->Root), bottomOf(grid.Owner()) + 1) << level;
        popup->CloseView();
        Frames(30);
    }
}

} // namespace Game
