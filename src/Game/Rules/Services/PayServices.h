#pragma once
// Payments by screens: calls the transaction manager and shows a toast when a payment fails.
//
//     co_await pay.MakePayments(hero.Costs, "promote_hero");       // the failure still reaches the caller

#include "Foundation/ToolsCollection/TransactionManager.h"

namespace Game {

// Tells the player why a payment failed. The shop implements it (`PaymentToasts`).
class IPaymentToasts {
public:
    virtual ~IPaymentToasts() = default;
    virtual void TellMissing(const CostRecord& cost) = 0;
    virtual void ShowText(const std::string& key, const std::string& argument) = 0;
};

class PayServices {
public:
    PayServices(TransactionManager& transactions, IPaymentToasts* toasts)
        : transactions(transactions), toasts(toasts) {}

    Task<> MakePayments(std::vector<CostRecord> costs, std::string location, int quantity = 1);
    // A single cost. Shows no toast: its callers do.
    Task<> MakePayments(CostRecord cost, std::string location, int quantity = 1);
    bool VerifyCosts(const std::vector<CostRecord>& costs, int quantity = 1) const {
        return transactions.VerifyCosts(costs, quantity);
    }

    // Names the first cost that the player can't pay.
    void TellMissing(const std::vector<CostRecord>& costs) const;

    static std::vector<CostRecord> CostsOf(const std::vector<RequirementsRecord>& requirements); // required currencies
    // Takes required currencies; other requirements are only checked.
    static Task<> PayOnRequirement(std::vector<RequirementsRecord> requirements, TransactionManager& transactions,
                                   std::string location);

private:
    void Tell(const std::string& key, const std::string& argument = {}) const {
        if (toasts) toasts->ShowText(key, argument);
    }

    TransactionManager& transactions;
    IPaymentToasts* toasts;
};

} // namespace Game
