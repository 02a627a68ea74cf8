/*
 * Lists the popups of the town. Most entries first bring a building slot of town "1" into a
 * certain state, empty, under construction or finished, and then open the popup that belongs to
 * it. They share the slots and don't clear them, so the order of the list is part of the set-up.
 */
#include "Journey/GameScreens.h"

#include "Game/Rules/UserData/InventoryManager.h"
#include "Game/Screens/TownScreens/BookPopups.h"
#include "Game/Screens/TownScreens/HallPopups.h"
#include "Game/Screens/TownScreens/TownScreens.h"
#include "Game/Screens/TownScreens/WorkerPanels.h"

using namespace Game;

namespace {

// The popup of a building slot whose building is finished or under construction.
GameScreen Plot(std::string name, int plot, std::string building, int level, bool isBuilt = true) {
    // Captures copies, because the entry outlives this call and is opened several times. Each
    // opening repeats the whole set-up.
    return {std::move(name), [=](Player& player) {
                auto& towns = player.Get<TownManager>();
                // Level 0 starts nothing, which is how the entries for an empty slot are written.
                // Result() waits for the start to be done, so that the next line finds something
                // to finish.
                if (level > 0) towns.StartBuildBuilding("1", plot, building, level, true, true).Result();
                // Without this the slot remains a building site, as in Site and HallSite.
                if (isBuilt) towns.FinishBuildBuilding("1", plot);
                OpenBuildingPopup(player.Get<ScreenManager>(), towns, {"1", plot});
            }};
}

} // namespace

std::vector<GameScreen> ScreensOfTown() {
    // Slot 0 is used for Build before the Town_Center goes up there in levels 1, 2 and 3; moved
    // behind Hall, Build would meet a slot already in use. Slot 5 is left to BuildNothing, so
    // build nothing else on it. Nested Then entries go one control deeper each time: StarQuestion
    // passes the tab, the item and confirmButton, and ends at confirmButton again. Resign shows
    // workers without a task, which GiveHimThings provides.
    return {
        Plot("Build", 0, "", 0),
        Then(Plot("", 0, "", 0), "BuildIt", "buildButton"),
        Plot("BuildNothing", 5, "", 0),
        Plot("Site", 0, "Town_Center", 1, false),
        Plot("Hall", 0, "Town_Center", 1),
        Then(Plot("", 0, "Town_Center", 2), "HallUpgrade", "upgradeButton"),
        Plot("HallSite", 0, "Town_Center", 3, false),
        Plot("HallMost", 0, "Town_Center", 3),
        Plot("Mine", 1, "Mining_Building", 2),
        Then(Plot("", 1, "Mining_Building", 3), "MineWorkers", "tabWorker/changeTabButton"),
        Then(Then(Plot("", 1, "Mining_Building", 3), "", "tabWorker/changeTabButton"), "MineSend",
             "stone/manageWorkerButton"),
        Plot("Smelter", 2, "Smelting_Building", 3),
        Plot("Salvage", 3, "Salvage_Building", 2),
        Then(Plot("", 3, "Salvage_Building", 3), "SalvageArrange", "add/selectButton"),
        Then(Then(Plot("", 3, "Salvage_Building", 3), "", "tabStar/changeTabButton"), "StarFood",
             "upgradeMainPickerAdapter/baseItemCardView"),
        Then(Then(Then(Then(Plot("", 3, "Salvage_Building", 3), "", "tabStar/changeTabButton"), "",
                       "upgradeMainPickerAdapter/baseItemCardView"),
                  "", "confirmButton"),
             "StarQuestion", "confirmButton"),
        Then(Then(Plot("", 3, "Salvage_Building", 3), "", "tabRarity/changeTabButton"), "RarityPot",
             "upgradeMainPickerAdapter/baseItemCardView"),
        Plot("Shed", 4, "Armory", 2),
        Then(Plot("", 4, "Armory", 2), "ShedShelf", "ItemCollectionTypeItemView/showDetailButton"),
        Opens<AchievementBuildingPresenter>("Deeds", BuildingPlotModel{}),
        Then(Opens<AchievementBuildingPresenter>("", BuildingPlotModel{}), "DeedsPage",
             "AchievementTypeItemView/OpenDetailButton"),
        Then(Plot("", 3, "Salvage_Building", 3), "SalvageStar", "tabStar/changeTabButton"),
        Then(Plot("", 3, "Salvage_Building", 3), "SalvageRarity", "tabRarity/changeTabButton"),
        Opens<BastionBuildingPresenter>("Bastion", BuildingPlotModel{}),
        Opens<AddFundPresenter>("Fund", AddFundModel{}),
        Shows<WorkerResignPresenter>(
            "Resign",
            [](auto& player) { return WorkerResignModel{player.template Get<WorkerManager>().GetInactiveWorkers()}; }),
    };
}
