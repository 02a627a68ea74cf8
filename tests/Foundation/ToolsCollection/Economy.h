/*
 * Gives tests a wallet and a transaction manager in a container, with outside services that act on
 * purses. A test and the services made for it share one purse, so the test can change its mood or
 * read its balance at any time. Tests call AddPurse before Start, which starts the container and
 * resolves the manager from what has been bound.
 */
#pragma once
// Fixture: a wallet with 100 gold, 10 gems and a few capped keys,
// and payment services that succeed or fail as a test says.

#include "Engine/Base/Log.h"
#include "Foundation/ToolsCollection/CoreServices.h"
#include "Foundation/ToolsCollection/TransactionManager.h"
#include "Foundation/ToolsCollection/Wallet.h"

#include <gtest/gtest.h>

namespace Foundation {

// A payment and payout service with a balance of its own.
struct Purse {
    float Owned = 100;
    enum { Pays, Refuses, Throws, NeverAnswers, AnswersLater } Mood = Pays;
    CompletionSource<> Answer;
    int Asked = 0, Granted = 0;
};

struct PursePaymentService : IPaymentService {
    PursePaymentService(std::string type, std::shared_ptr<Purse> purse, bool canGiveBack = true)
        : type(type), purse(purse), canGiveBack(canGiveBack) {}
    std::string_view PaymentType() const override { return type; }
    bool VerifyCost(const std::string&, float value) const override { return purse->Owned >= value; }
    // The result is the part left unpaid: the whole value after a refusal, 0 once the value has
    // been taken.
    Task<float> MakePayment(std::string, float value) override {
        ++purse->Asked;
        if (purse->Mood == Purse::Refuses) co_return value;
        if (purse->Mood == Purse::Throws) throw Error("The purse is torn");
        // The comparison relies on the order of the enumerators and covers both last moods.
        // Nothing is taken until a test calls Set on Answer.
        if (purse->Mood >= Purse::NeverAnswers) co_await purse->Answer.AsTask();
        purse->Owned -= value;
        co_return 0;
    }
    bool CanGiveBack() const override { return canGiveBack; }
    void GiveBack(const std::string&, float value) override { purse->Owned += value; }

    std::string type;
    std::shared_ptr<Purse> purse;
    bool canGiveBack;
};

struct PursePayoutService : IPayoutService {
    PursePayoutService(std::string type, std::shared_ptr<Purse> purse) : type(type), purse(purse) {}
    std::string_view AssetType() const override { return type; }
    Task<> ReceivePayout(std::shared_ptr<Asset> asset, std::string) override { // not a coroutine: throws at once
        if (purse->Mood == Purse::Throws) throw Error("The purse is torn");
        // Returns before the amount is added, so Owned and Granted stay as they are even if the
        // answer comes later.
        if (purse->Mood == Purse::NeverAnswers) return purse->Answer.AsTask();
        purse->Owned += asset->Amount;
        ++purse->Granted;
        return Task<>();
    }
    std::string type;
    std::shared_ptr<Purse> purse;
};

struct Economy : testing::Test {
    Economy() {
        resources.DeserializeFromCsv("Id,HasCap,DefaultValue,DefaultCapValue\n"
                                     "gold,FALSE,100,0\n"
                                     "gem,FALSE,10,0\n"
                                     "key,TRUE,5,8\n");
        container.Bind<ResourceBlueprint>().FromInstance(resources);
        InstallWallet(container);
        // Transactions and the test's direct calls must work on the same balances, so the
        // fixture's own wallet replaces the installed one.
        container.Rebind<WalletManager>().FromInstance(wallet);
        InstallTransactions(container);
        wallet.Data = std::make_shared<WalletData>();
        // Fills the empty data with the default balances, so Data must be assigned first.
        wallet.OnDataInitialized();
    }
    int Gold() { return wallet.Get("gold")->Get(); }

    std::shared_ptr<Purse> AddPurse(std::string type, bool canGiveBack = true) {
        auto purse = std::make_shared<Purse>();
        // The lambda copies the shared pointer, so each service made here uses the purse that the
        // test holds.
        container.Bind<IPaymentService>().FromFactory(
            [=] { return std::make_shared<PursePaymentService>(type, purse, canGiveBack); });
        container.Bind<IPayoutService>().FromFactory([=] { return std::make_shared<PursePayoutService>(type, purse); });
        return purse;
    }
    TransactionManager& Start() {
        container.Start();
        return container.Resolve<TransactionManager>();
    }

    ResourceBlueprint resources;
    Container container;
    // Its initializer uses the container and the resources, so it must be declared after both.
    WalletManager wallet{container.Signals(), resources};
};

} // namespace Foundation
