/*
 * Shows a single requirement or bonus cell with made-up data and checks its text, its colour and
 * where its button leads. The fixture installs the screens and the town model, starts the game and
 * hangs one cell under the current root screen; the tests then call Show on that cell again and
 * again. Since the cell is reused, a later Show also has to replace what an earlier one left
 * behind. Presses on the button are observed through the deep link signal.
 */
#include "Game/Screens/BaseBuilding/BuildingCells.h"

#include "Game/Rules/Services/DeepLinks.h"
#include "Game/Rules/TownModel/TownModel.h"
#include "Game/Screens/BaseBuilding/BuildingFrame.h"
#include "Game/Screens/InventoryScreens/InventoryScreen.h"
#include "Support/GameScreens.h"

using namespace Game;

struct BuildingCellsTest : GameScreensTest {
    BuildingCellsTest() {
        InstallInventoryScreens(project);
        InstallTownModel(project);
        RegisterBaseBuilding();
        project.DeclareSignal<DeepLinkSignal>();
        Start();
        // Has to wait for Start, because the view is taken from the current root screen.
        cell = project.Create<BuildingRequirementOrBonusItemPresenter>();
        cell->SetView(screens->CurrentRootScreen.Get());
    }
    std::shared_ptr<BuildingRequirementOrBonusItemPresenter> cell;
};

TEST_F(BuildingCellsTest, WhatIsMissingLeadsToWhereItIs) {
    cell->Show({.IsRequirement = true,
                .ItemId = "gold",
                .ItemType = "Currency",
                .CurrentAmount = 60,
                .RequireAmount = 50,
                .IsMet = true});
    EXPECT_EQ(cell->View->requirementAmount->Value, "60/50");
    // The colour of a met requirement is remembered, so the test needs no fixed colour value and
    // compares the unmet case with it.
    const Color enough = cell->View->requirementAmount->Color;
    EXPECT_FALSE(cell->View->btnOpenDeeplink->Interactable);

    cell->Show(
        {.IsRequirement = true, .ItemId = "gold", .ItemType = "Currency", .CurrentAmount = 30, .RequireAmount = 50});
    EXPECT_NE(cell->View->requirementAmount->Color, enough);
    std::vector<std::string> links;
    Subscription heard =
        project.Signals().Subscribe<DeepLinkSignal>([&](const auto& link) { links.push_back(link.DeeplinkUri); });
    cell->View->btnOpenDeeplink->Press();
    EXPECT_EQ(links, std::vector<std::string>{"to_enemy"});

    // No deep link leads to these; the second is a building, not a resource.
    for (const char* id : {"bp_point", "Bastion_Building"}) {
        cell->Show({.IsRequirement = true, .ItemId = id, .ItemType = "nothing", .RequireAmount = 1});
        cell->View->btnOpenDeeplink->Press();
    }
    EXPECT_EQ(links.size(), 1);
}

TEST_F(BuildingCellsTest, SharesAreShownAsPercent) {
    // Output increases come as shares, so 0.15 is shown as 15%, while scrap and percent stats are
    // percentages already and 5 stays 5%. The sum 0.15f + 0.2f is not exactly 0.35, so the text
    // must be rounded to 35.
    struct {
        const char *Id, *Type;
        float Amount;
        const char* Shown;
    } cases[] = {{"Mining", "worker_cap", 2, "+2"},
                 {"Mining", "generate_resource_increase_output", 0.15f, "+15%"},
                 {"Mining", "generate_resource_increase_output", 0.15f + 0.2f, "+35%"},
                 {"Salvage", "increase_scrap", 5, "+5%"},
                 {"MaxHealth", "player_flat_stat", 12.5f, "+12.5"},
                 {"MaxHealth", "player_percent_stat", 3, "+3%"}};
    for (const auto& one : cases) {
        cell->Show({.ItemId = one.Id, .ItemType = one.Type, .BonusAmount = one.Amount});
        EXPECT_EQ(cell->View->bonusAmount->Value, one.Shown) << one.Type;
    }
}
