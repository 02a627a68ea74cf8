// A paid product is granted exactly once, whenever the game is killed.
#include "Platform/IAPServices/IapServices.h"

#include "Engine/Async/Loop.h"
#include "Engine/Base/Log.h"
#include "Engine/Data/Files.h"

#include <filesystem>
#include <gtest/gtest.h>

namespace Platform {
namespace {

// A killed game is played by throwing away the store and the handler. What lasts into the next run
// is the profile folder and `saved`, which stands for the player's save. `count` goes on over all
// runs of a test.
struct Iap : testing::Test {
    Iap() { std::filesystem::remove_all(ProfileFolder()); }
    void Run() {
        for (int i = 0; i < 9; ++i) loop.Update(0.1f);
    }
    // Starts the game; a running one is killed.
    void Start() {
        // The handler works on a reference to the store, so it has to go before the store is
        // replaced.
        iap.reset();
        store = std::make_unique<LocalStore>();
        iap = MakeEngineIAPHandler(*store);
        // This is set before Open(), because the handler can meet unfinished purchases while it
        // initialises and has to ask whether their goods were given.
        iap->IsGiven = [this](const std::string& id) { return saved.contains(id); };
        confirmed = iap->OnPurchaseConfirmed.Subscribe([this] { ++count; });
        Open();
    }
    // Can be called again on a running handler, as happens when the game is loaded anew.
    void Open() {
        iap->Initialize({{"gems", ProductType::Consumable}, {"hero", ProductType::NonConsumable}}).Forget();
        Run();
    }
    Loop loop;
    Log::Capture log;
    std::unique_ptr<LocalStore> store;
    std::unique_ptr<IIapServices> iap;
    Subscription confirmed;
    int count = 0;
    std::set<std::string> saved; // transactions that the save lists as given
};

TEST_F(Iap, SellsWhatTheStoreKnows) {
    Start();
    Open(); // the game was loaded anew
    EXPECT_THROW(iap->PurchaseProduct("moon").Result(), IAPPurchaseFailedException);
    EXPECT_EQ(iap->GetLocalizedPriceString("moon", "$9"), "$9");
    EXPECT_EQ(iap->GetLocalizedPriceString("gems", "$9"), "$0.99");

    // Two purchases at the same time are two orders, and each confirmation closes one. The first
    // brings the count to 1; of the next two, one brings it to 2 and the other finds nothing to
    // close.
    Task<> first = iap->PurchaseProduct("gems"), second = iap->PurchaseProduct("gems");
    Run();
    EXPECT_TRUE(first.IsDone() && second.IsDone());
    iap->ConfirmPurchase("gems");
    Run();
    EXPECT_EQ(count, 1);
    iap->ConfirmPurchase("gems");
    iap->ConfirmPurchase("gems");
    Run();
    EXPECT_EQ(count, 2);

    store->Answer = EAnswer::Fails;
    Task<> refused = iap->PurchaseProduct("gems");
    Run();
    EXPECT_THROW(refused.Result(), IAPPurchaseFailedException);

    store->Answer = EAnswer::Succeeds;
    // A deferred purchase stays open while frames pass and ends inside Approve(), without another
    // frame.
    store->Defers = true;
    Task<> asked = iap->PurchaseProduct("hero");
    Run();
    EXPECT_FALSE(asked.IsDone());
    store->Approve();
    EXPECT_TRUE(asked.IsDone());
}

TEST_F(Iap, WhatWasPaidIsNotPaidAgain) {
    Start();
    Task<> paid = iap->PurchaseProduct("gems");
    Run();
    EXPECT_TRUE(paid.IsDone());
    Start(); // killed before the goods were saved
    // Start() has already opened the store. The second Open() must not list the same payment
    // twice.
    Open();
    EXPECT_EQ(iap->UnclaimedProducts(), std::vector<std::string>{"gems"});
    // No frame runs before the check, so the task has to be finished by the earlier payment and
    // not by the store.
    Task<> again = iap->PurchaseProduct("gems");
    EXPECT_TRUE(again.IsDone()) << "he has paid for this one";
    EXPECT_TRUE(iap->UnclaimedProducts().empty());
    iap->ConfirmPurchase("gems");
    Run();
    EXPECT_EQ(count, 1);
    Start();
    Task<> next = iap->PurchaseProduct("gems");
    EXPECT_FALSE(next.IsDone()) << "this one costs money";
    Run();
    EXPECT_TRUE(next.IsDone());

    store->Answer = EAnswer::Fails; // the network fails after the goods were saved
    // The order is written to the save before it is confirmed, and the confirmation then fails. In
    // the next run IsGiven() answers yes for it, so the handler confirms it without handing it
    // out, and the count rises from 1 to 2.
    saved.insert(iap->OrdersToGive("gems").at(0));
    iap->ConfirmPurchase("gems");
    Run();
    Start();
    EXPECT_EQ(count, 2) << "the store hears of it in the next run";
    next = iap->PurchaseProduct("gems");
    EXPECT_FALSE(next.IsDone()) << "and he gets nothing twice";
}

} // namespace
} // namespace Platform
