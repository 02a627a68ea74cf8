/*
 * Forwards payments to the transaction manager and, for a list of costs, turns a failure into a
 * toast before rethrowing it, so callers still have to handle the exception. The single-cost
 * overload and PayOnRequirement hand on the manager's task directly, without a toast. The toasts
 * are optional: with a null pointer, payments run the same but silently.
 */
#include "Game/Rules/Services/PayServices.h"

#include "Engine/Base/Log.h"
#include "Game/Data/Constants/LocalizeKeys.h"

namespace Game {

Task<> PayServices::MakePayments(std::vector<CostRecord> costs, std::string location, int quantity) {
    try {
        // Awaited here instead of returned, since a failure during the payment would otherwise
        // surface outside this try block.
        co_await transactions.MakePayments(costs, location, quantity);
    } catch (const InsufficientAssetException& failure) {
        if (toasts) toasts->TellMissing(failure.CostRecord);
        throw;
    } catch (const PaymentServiceException& failure) {
        Tell(Texts::ToastMesPaymentError, failure.CostRecord.PaymentType);
        throw;
    } catch (const Cancelled&) { throw; } catch (const std::exception& failure) {
        // Cancellation was rethrown above, so it causes neither this toast nor a log entry.
        Tell(Texts::ToastMesTransactionFailed);
        Log::Failure(failure, "A payment for \"{0}\" failed: {1}", location);
        throw;
    }
}

Task<> PayServices::MakePayments(CostRecord cost, std::string location, int quantity) {
    std::vector<CostRecord> costs{cost};
    return transactions.MakePayments(costs, location, quantity);
}

void PayServices::TellMissing(const std::vector<CostRecord>& costs) const {
    const auto missing =
        std::ranges::find_if(costs, [this](const CostRecord& cost) { return !transactions.VerifyCost(cost); });
    if (toasts && missing != costs.end()) toasts->TellMissing(*missing);
}

std::vector<CostRecord> PayServices::CostsOf(const std::vector<RequirementsRecord>& requirements) {
    std::vector<CostRecord> costs;
    for (const RequirementsRecord& requirement : requirements) {
        if (requirement.RequirementType != PaymentTypes::Currency) continue;
        costs.push_back(
            {requirement.RequirementId, static_cast<float>(requirement.RequirementValue), PaymentTypes::Currency});
    }
    return costs;
}

Task<> PayServices::PayOnRequirement(std::vector<RequirementsRecord> requirements, TransactionManager& transactions,
                                     std::string location) {
    std::vector<CostRecord> costs = CostsOf(requirements);
    // Without a required currency there is nothing to pay, and the manager isn't called.
    if (costs.empty()) return Task<>();
    return transactions.MakePayments(costs, location);
}

} // namespace Game
