/*
 * Checks that a failed payment is both thrown to the caller and told to the player by a toast that
 * fits the reason. The fixture binds a recording toast list and PayServices in its constructor, so
 * both are in place when a test calls Start() and resolves the service. Payments by requirement go
 * through a static function that needs only the transaction manager.
 */
#include "Game/Rules/Services/PayServices.h"

#include "Foundation/ToolsCollection/Economy.h"

namespace Game {
namespace {

struct Toasts : IPaymentToasts {
    void TellMissing(const CostRecord& cost) override { Shown.push_back("no " + cost.CostAssetId); }
    void ShowText(const std::string& key, const std::string& argument) override {
        Shown.push_back(key + " " + argument);
    }
    std::vector<std::string> Shown;
};

struct PayServicesTest : Economy {
    PayServicesTest() {
        container.Bind<IPaymentToasts>().FromInstance(toasts);
        container.Bind<PayServices>();
    }
    Toasts toasts;
};

TEST_F(PayServicesTest, TellsThePlayerWhyAPaymentFailed) {
    auto torn = AddPurse("torn");
    torn->Mood = Purse::Throws;
    Start();
    auto& pay = container.Resolve<PayServices>();
    Log::Capture log;
    EXPECT_THROW(pay.MakePayments({{"gem", 99, "Currency"}}, "shop").Result(), InsufficientAssetException);
    EXPECT_THROW(pay.MakePayments({{"gem", 1, "Gems"}}, "shop").Result(), PaymentServiceException);
    EXPECT_THROW(pay.MakePayments({{"", 1, "torn"}}, "shop").Result(), Error);
    // The payment is left open and then cancelled from the purse's side. Cancelling throws but
    // shows no toast, so the expected list has no entry for it.
    torn->Mood = Purse::NeverAnswers;
    auto paying = pay.MakePayments({{"", 1, "torn"}}, "shop");
    torn->Answer.Cancel();
    EXPECT_THROW(paying.Result(), Cancelled);
    // Gold is covered by the balance, so only the key is named.
    pay.TellMissing({{"gold", 1, "Currency"}, {"key", 50, "Currency"}});
    EXPECT_EQ(toasts.Shown, (std::vector<std::string>{"no gem", "toast_mes_payment_error Gems",
                                                      "toast_mes_transaction_failed ", "no key"}));
}

TEST_F(PayServicesTest, PaysOnlyRequiredCurrencies) {
    auto& transactions = Start();
    // The building level is a condition and not a price, so 100 - 30 leaves 70.
    std::vector<RequirementsRecord> needs{{"gold", 30, "Currency"}, {"Armory", 9, "building_level"}};
    PayServices::PayOnRequirement(needs, transactions, "building").Result();
    EXPECT_EQ(Gold(), 70);
}

} // namespace
} // namespace Game
