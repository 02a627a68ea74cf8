#include "Debug/Console/Commands.h"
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

} // namespace

Commands ScreenCommands() {
    return {
        {"OpenDungeonRewardScreenView", "",
         [] { Log::Warning("[CheatTool] There is no such screen: a run shows its reward when it ends."); }},
        {"OpenChestGachaScreenView", "specialChest=false",
         [](bool) {
             AssetList drawn;
             for (int i = 0; i < 8; ++i)
                 drawn.push_back(std::make_shared<Asset>(Get<WeaponBlueprint>().begin()->first, 1.f, "Item"));
             Open<ChestGachaScreenPresenter>(
                 ChestGachaScreenModel{.TransactionResult = {"Cheat", drawn}, .OrbType = OrbType::Premium});
         }},
        {"OpenStarUpgradePopup", "", [] { OpenUpgrade(ItemUpgradePreviewMode::Star); }},
        {"OpenRarityUpgradePopup", "", [] { OpenUpgrade(ItemUpgradePreviewMode::Rarity); }},
        {"OpenCommunityMainView", "", [] { Open<CommunityPopupPresenter>(); }},
        {"OpenRatingPopup", "", [] { Get<RatingManager>().OpenRatingPopupForced(); }},
    };
}

} // namespace Debug
