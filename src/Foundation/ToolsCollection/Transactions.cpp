/*
 * Sets up step-by-step payment progress, payment errors and reward rows.
 */
#include "Foundation/ToolsCollection/Transactions.h"

#include "Engine/Base/Random.h"

namespace Foundation {

PaymentProgress::PaymentProgress(Foundation::CostRecord cost, int quantity) : CostRecord(std::move(cost)) {
    // Both amounts start at the multiplied price: 1 advertisement with a quantity of 3 owes 3.
    CostRecord.CostAmount *= static_cast<float>(quantity);
    RemainingAmount = CostRecord.CostAmount;
}

std::string PaymentProgress::ToValueString() const {
    // Shows the paid part first: with 1 of 3 remaining, 3 - 1 gives "2/3".
    return Format("{0}/{1}", CostRecord.CostAmount - RemainingAmount, CostRecord.CostAmount);
}

// Copies the cost, so that a handler can read it after the original is gone.
PaymentServiceException::PaymentServiceException(const Foundation::CostRecord& cost)
    : Error("Payment service {0} is not available", cost.PaymentType), CostRecord(cost) {}

InsufficientAssetException::InsufficientAssetException(const Foundation::CostRecord& cost)
    : Error("Payment service {0}: not enough {1}", cost.PaymentType, cost.CostAssetId), CostRecord(cost) {}

PayoutRecord::PayoutRecord(std::string assetId, int amount, std::string assetType, float chance)
    : PayoutAmount(amount) {
    // Assigned in the body, because a constructor can't initialise inherited members in its list.
    PayoutAssetId = std::move(assetId);
    AssetType = std::move(assetType);
    Chance = chance;
}

int PayoutMinMaxRecord::GetAmount() const { return Random::Shared().NextInt(MinAmount, MaxAmount); }

} // namespace Foundation
