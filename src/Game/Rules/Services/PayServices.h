#pragma once
// How screens pay: through the transaction manager, and the player is told why when it fails.
//
//     co_await pay.MakePayments(hero.Costs, "promote_hero");       // the failure still reaches the caller

#include "Foundation/ToolsCollection/TransactionManager.h"
#include "Game/Rules/Services/EconomyOwners.h"

namespace Game {

class PayServices {
public:
    PayServices(TransactionManager& transactions, IPaymentToasts* toasts)
        : transactions(transactions), toasts(toasts) {}

    Task<> MakePayments(std::vector<CostRecord> costs, std::string location, int quantity = 1);
    // Of a single cost: its callers tell the player themselves.
    Task<> MakePayments(CostRecord cost, std::string location, int quantity = 1);
    bool VerifyCosts(const std::vector<CostRecord>& costs, int quantity = 1) const {
        return transactions.VerifyCosts(costs, quantity);
    }

    // Currency that is required is also taken; other requirements are only looked at.
    static Task<> PayOnRequirement(std::vector<RequirementsRecord> requirements, TransactionManager& transactions,
                                   std::string location);

private:
    void Tell(const std::string& key, const std::vector<std::string>& arguments = {}) {
        if (toasts) toasts->ShowText(key, arguments);
    }

    TransactionManager& transactions;
    IPaymentToasts* toasts;
};

} // namespace Game
