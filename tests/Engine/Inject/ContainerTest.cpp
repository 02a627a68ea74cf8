#include "Engine/Inject/Container.h"

#include "Engine/Base/Log.h"

#include <gtest/gtest.h>

namespace Engine {
namespace {

struct IPayment {
    virtual ~IPayment() = default;
    virtual int Pay() = 0;
};
struct Wallet : IPayment {
    int Pay() override { return 7; }
};
struct Gems : IPayment {
    int Pay() override { return 9; }
};
struct Ads {};

struct Shop {
    Shop(Wallet& wallet, const std::shared_ptr<Wallet>& same, std::vector<std::shared_ptr<IPayment>> payments, Ads* ads, Lazy<Gems> gems,
         const Container& container)
        : WalletUsed(wallet), Same(same), Payments(std::move(payments)), AdsIfAny(ads), LazyGems(gems), Where(&container) {}
    Wallet& WalletUsed;
    std::shared_ptr<Wallet> Same;
    std::vector<std::shared_ptr<IPayment>> Payments;
    Ads* AdsIfAny;
    Lazy<Gems> LazyGems;
    const Container* Where;
};

// Every form that a constructor's parameter can have.
TEST(Container, FillsConstructors) {
    Container container;
    container.BindInterfacesAndSelf<Wallet, IPayment>();
    container.BindInterfacesAndSelf<Gems, IPayment>();
    container.Bind<Shop>();
    auto& shop = container.Resolve<Shop>();
    EXPECT_EQ(&shop, &container.Resolve<Shop>());
    EXPECT_EQ(&shop.WalletUsed, shop.Same.get());
    ASSERT_EQ(shop.Payments.size(), 2u);
    EXPECT_EQ(shop.Payments[0].get(), shop.Same.get());
    EXPECT_EQ(shop.Payments[1]->Pay(), 9);
    EXPECT_EQ(shop.AdsIfAny, nullptr);
    EXPECT_EQ(&shop.LazyGems.Get(), &container.Resolve<Gems>());
    EXPECT_EQ(shop.Where, &container);
}

} // namespace
} // namespace Engine
