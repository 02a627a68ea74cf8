#include "Game/Rules/Services/IRewardService.h"
#include "Game/Rules/Shop/ShopManager.h"
#include "Kit/UIModule/SceneDirector.h"
#include "Platform/IAPServices/IapServices.h"

namespace Game {

namespace {

// Grants, when the play scene starts, what was paid but not granted before the game was closed: drawn gacha rewards,
// and orders of the store.
class PaidGoods {
public:
    PaidGoods(ShopManager& shop, TransactionManager& transactions, IRewardService* rewards, IIapServices* store)
        : shop(shop), transactions(transactions), rewards(rewards) {
        for (const TransactionResult& result : shop.TakeOwed()) Give(result);
        GiveOrders();
        if (store) unclaimed = store->OnUnclaimed.Subscribe([this] { GiveOrders(); });
    }

private:
    void GiveOrders() {
        shop.GiveUnclaimedOrders([this](const TransactionResult& result) { Give(result); });
    }
    void Give(const TransactionResult& result) {
        transactions.ReceivePayouts(result).Forget();
        if (rewards)
            rewards
                ->ShowClaimedRewardPopup(result.Assets, {}, true, SceneDirector::CurrentSceneName + "/MainScreenView")
                .Forget();
    }

    ShopManager& shop;
    TransactionManager& transactions;
    IRewardService* rewards;
    Subscription unclaimed;
};

} // namespace

void InstallShopScene(Container& scene) { scene.Bind<PaidGoods>().NonLazy(); }

} // namespace Game
