// Names, icons and rarities of assets, with the game's tables.

#include "Game/Rules/Services/AssetService.h"

#include "Game/Rules/Services/AssetKinds.h"
#include "Game/Start/Installers/GameProjectInstaller.h"
#include "Kit/DataManager/Blueprints.h"

#include <gtest/gtest.h>

namespace Game {
namespace {

// Fills a container with the game's services and built-in tables and asks AssetService for icons,
// names, rarities and item models. WithTables installs the services first, then lets each
// registered blueprint reader parse its table, and only then resolves the service. Each test gets
// its own container, so no test sees what another one has changed.
struct AssetServiceTest : testing::Test {
    static AssetService& WithTables(Container& services) {
        InstallGame(services);
        for (auto& reader : services.ResolveAll<IGenericBlueprintReader>())
            reader->DeserializeFromCsv(ReadBuiltInBlueprint(reader->Table).value_or(""));
        return services.Resolve<AssetService>();
    }
    // Has to stand before `assets`, whose initializer passes it to WithTables: members are built
    // in the order of their declaration.
    Container services;
    AssetService& assets = WithTables(services);
};

} // namespace

TEST_F(AssetServiceTest, EveryKindOfThingHasAFace) {
    struct {
        const char *Id, *Type, *Icon, *Name;
    } cases[] = {
        {"gold", "Currency", "gold", "gold"},
        {"W_Sword", "Item", "", "item_w_sword"},
        {"5", "Exp", "exp", "asset_type_Exp"},
        {"no_ticket", "Ticket", "no_ticket", "no_ticket"},
        {"x", "Stat", "x", "x"},
    };
    for (auto& one : cases) {
        std::string icon = assets.GetIconPath(one.Id, one.Type);
        EXPECT_FALSE(icon.empty()) << one.Id;
        // Icon is only a part that the path must contain, while Name has to match exactly.
        EXPECT_NE(icon.find(one.Icon), icon.npos) << icon;
        EXPECT_EQ(assets.GetName(one.Id, one.Type), one.Name);
    }
    // An unknown item is an error, whereas the unknown ticket above simply gets its id as its
    // name.
    EXPECT_THROW(assets.GetIconPath("W_Spoon", "Item"), Error);
    // For player_flat_stat the first argument selects the icon, and MaxHealth shares that of
    // Health. For worker_cap the kind of bonus itself names the icon and "x" plays no part.
    EXPECT_EQ(AssetService::GetBuildingBonusIcon("MaxHealth", "player_flat_stat"), "GameIcons[Health]");
    EXPECT_EQ(AssetService::GetBuildingBonusIcon("x", "worker_cap"), "GameIcons[worker_cap]");
}

TEST_F(AssetServiceTest, RewardsOfOneKindAreShownOnce) {
    PayoutRows rows(
        std::vector<PayoutRecord>{{"gold", 10, "Currency"}, {"W_Sword", 1, "Item"}, {"gold", 5, "Currency"}});
    AssetList all = assets.GetPossiblePayoutAssets(rows);
    // Both gold rows become one asset of 10 + 5 = 15 at the place of the first, which leaves two
    // assets from three rows.
    ASSERT_EQ(all.size(), 2u);
    EXPECT_EQ(all[0]->Amount, 15);
}

TEST_F(AssetServiceTest, AGachasItemsAreShownInTheirBestRarity) {
    PayoutRows rows(std::vector<PayoutRecord>{{"weapon_box", 1, "Gacha"}});
    const AssetList all = assets.GetPossiblePayoutAssets(rows, true);
    // The single row is opened up into what the box can give.
    EXPECT_GT(all.size(), 1u);
    std::set<std::string> ids;
    for (const auto& asset : all) {
        EXPECT_TRUE(ids.insert(asset->AssetId).second) << asset->AssetId << " is shown twice";
        if (asset->AssetType == "Item") { EXPECT_EQ(AssetService::GetAssetRarity(*asset), Rarity::Legendary); }
    }
}

TEST_F(AssetServiceTest, AnItemOfNobodyCanBeShown) {
    ItemAsset sword("W_Sword", 1, "Item");
    sword.Rarity = Rarity::Epic;
    auto item = assets.GetItemModel(sword, 3, 4);
    ASSERT_TRUE(item);
    EXPECT_EQ(item->Rarity, Rarity::Epic);
    EXPECT_EQ(item->InitialLevel, 3);
    EXPECT_EQ(item->Id.size(), 36u);
    // Each call makes a new id, so two models of the same asset stay distinct.
    EXPECT_NE(item->Id, assets.GetItemModel(sword, 3, 4)->Id);
    EXPECT_EQ(AssetService::GetPrimarySynergyId(item.get()), "Steel");
    // What is not an item gives no model instead of an error.
    EXPECT_EQ(assets.GetItemModel(Asset("gold", 1, "Currency"), 1, 1), nullptr);
    EXPECT_NE(assets.GetAssetRarityColor(Rarity::Epic), assets.GetAssetRarityColor(Rarity::None));
}

} // namespace Game
