/*
 * Gives the console its commands for opening screens and popups and for pressing a control by
 * name. Most open a presenter directly with a model made on the spot; pressing is a coroutine,
 * since the control may not be there yet.
 */
#include "Debug/Console/Commands.h"
#include "Engine/Async/Loop.h"
#include "Engine/Base/Clock.h"
#include "Engine/UI/EventSystem.h"
#include "Engine/UI/Testing.h"
#include "Game/Rules/UserData/InventoryManager.h"
#include "Game/Screens/InventoryScreens/ItemUpgradePreview.h"
#include "Game/Screens/PlayerProfile/CommunityPopup.h"
#include "Game/Screens/PlayerProfile/RatingManager.h"
#include "Game/Screens/ShopScreens/GachaReveal.h"

namespace Debug {

namespace {

void OpenUpgrade(ItemUpgradePreviewMode mode) {
    Open<ItemUpgradePreviewPopupPresenter>(ItemUpgradePreviewPopupModel{.Mode = mode});
}

// Presses a control like a finger: waits until its screen is open.
Task<> PressWhenShown(std::string control) {
    co_await DelayReal(0.55); // otherwise two commands may count as a double tap, which is ignored when a popup closes
    // Tries once per frame for up to 5 seconds of game time and ends at the first press that
    // succeeds.
    for (const double end = Clock::GameTime() + 5;; co_await NextFrame()) {
        const bool isLast = Clock::GameTime() >= end;
        // While input is not being listened to, the frame is skipped, except for the last try,
        // which is made regardless.
        if (!EventSystem::Current().IsListening() && !isLast) continue;
        try {
            Engine::Testing::Press(control);
            co_return;
        } catch (const Error&) {
            // Earlier failures just mean another try; the last one is passed on, so the caller
            // learns why the press failed.
            if (isLast) throw;
        }
    }
}

} // namespace

Commands ScreenCommands() {
    return {
        {"OpenDungeonRewardScreenView", "",
         [] { Log::Warning("[CheatTool] There is no such screen: a run shows its reward when it ends."); }},
        {"OpenChestGachaScreenView", "specialChest=false",
         [](bool) {
             AssetList drawn;
             // Fills the reveal with eight copies of the first weapon in the table, which must
             // therefore not be empty.
             for (int i = 0; i < 8; ++i)
                 drawn.push_back(std::make_shared<Asset>(Get<WeaponBlueprint>().begin()->first, 1.f, "Item"));
             Open<ChestGachaScreenPresenter>(
                 ChestGachaScreenModel{.TransactionResult = {"Cheat", drawn}, .OrbType = OrbType::Premium});
         }},
        {"OpenStarUpgradePopup", "", [] { OpenUpgrade(ItemUpgradePreviewMode::Star); }},
        {"OpenRarityUpgradePopup", "", [] { OpenUpgrade(ItemUpgradePreviewMode::Rarity); }},
        {"OpenCommunityMainView", "", [] { Open<CommunityPopupPresenter>(); }},
        {"Press", "control", PressWhenShown},
        {"OpenRatingPopup", "", [] { Get<RatingManager>().OpenRatingPopupForced(); }},
    };
}

} // namespace Debug
