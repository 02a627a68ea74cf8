/*
 * Turns an asset that stands for a random draw into the concrete assets drawn. The shared base
 * rolls through the virtual GenerateRandomPayout and passes the result on to the transaction
 * manager, so a subclass defines only its asset type and its way of rolling. Gacha draws consult
 * the shop's pity counters between rolls, while pool draws are independent samples that are
 * flattened together at the end.
 */
#include "Game/Rules/Shop/DrawnPayouts.h"

#include "Engine/Inject/Container.h"
#include "Game/Data/Constants/Assets.h"
#include "Game/Rules/Services/AssetKinds.h"
#include "Game/Rules/Services/DropTableService.h"
#include "Game/Rules/Shop/ShopManager.h"
#include "Game/Rules/UserData/UserDataManager.h"

namespace Game {

namespace {

class DrawnPayoutService : public IRandomGeneratePayoutService {
public:
    // Only stores the container; the services are resolved at the time of a call, when the cycle
    // noted below no longer matters.
    explicit DrawnPayoutService(Container& services) : services(services) {}
    bool IsAutoGenerate() const override { return true; }
    Task<> ReceivePayout(std::shared_ptr<Asset> asset, std::string location) override {
        return services.Resolve<TransactionManager>().ReceivePayouts({location, GenerateRandomPayout(*asset)});
    }

protected:
    Container& services; // the shop depends on the transactions, which depend on this
};

class GachaPayoutService final : public DrawnPayoutService {
public:
    using DrawnPayoutService::DrawnPayoutService;
    std::string_view AssetType() const override { return StaticValue::AssetDefaultType::Gacha; }

    AssetList GenerateRandomPayout(const Asset& asset) override {
        auto& shop = services.Resolve<ShopManager>();
        const std::string id = asset.AssetId;
        const GachaRecord* gacha = shop.TryGetGachaRecord(id);
        // An unknown gacha yields an empty list rather than an error.
        if (!gacha) return {};
        // The callback may swap the rolled row for a guaranteed one, so pity is settled inside the
        // roll and not on the finished drops.
        auto drops = services.Resolve<DropTableService>().RollGacha(
            gacha->RarityRecords, ToInt(asset.Amount), [&](const GachaRarityRecord& rolled) {
                GachaRarityRecord result = shop.CheckPullResult(id, rolled);
                shop.ResetUniquePityForDropPool(id, result.DropPoolId); // before the next draw, which counts again
                return result;
            });
        AssetList drawn;
        // Items are rebuilt to carry the rarity of their row; other assets pass through as they
        // were drawn.
        for (GachaDrop& drop : drops)
            drawn.push_back(drop.Asset->AssetType == AssetDefaultType::Item ? MakeItem(drop) : drop.Asset);
        return drawn;
    }

private:
    std::shared_ptr<Asset> MakeItem(const GachaDrop& drop) const {
        auto item = std::make_shared<ItemAsset>(drop.Asset->AssetId, drop.Asset->Amount, AssetDefaultType::Item);
        // Rarity comes from the row that won, which may be the guaranteed one.
        item->Rarity = drop.Row.Rarity;
        item->ForceAddToInventory = true;
        item->InitialLevel = services.Resolve<UserDataManager>().ResolveRewardInitialLevel(0);
        return item;
    }
};

class PoolPayoutService final : public DrawnPayoutService {
public:
    using DrawnPayoutService::DrawnPayoutService;
    std::string_view AssetType() const override { return StaticValue::AssetDefaultType::Pool; }

    AssetList GenerateRandomPayout(const Asset& asset) override {
        auto& pools = services.Resolve<PoolSampler>();
        AssetList drawn;
        // Samples once per unit of the amount: an amount of 3 samples the pool three times, and
        // one sample may add several assets.
        for (int draw = 0; draw < asset.Amount; ++draw) {
            for (auto& one : pools.Sample(asset.AssetId)) drawn.push_back(std::move(one));
        }
        return services.Resolve<TransactionManager>().FlattenPayoutAssets(drawn);
    }
};

} // namespace

void BindDrawnPayouts(Container& project) {
    project.BindInterfacesAndSelf<GachaPayoutService, IPayoutService>();
    project.BindInterfacesAndSelf<PoolPayoutService, IPayoutService>();
}

} // namespace Game
