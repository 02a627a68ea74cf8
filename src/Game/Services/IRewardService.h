#pragma once
// Grants what the player has won, and lets him see it.

#include "Engine/Scene/Object.h"
#include "Foundation/ToolsCollection/TransactionManager.h"

namespace Game {

class IRewardService {
public:
    virtual ~IRewardService() = default;
    // `onTaken` is called when the player has closed the popup with his rewards.
    virtual Task<> ClaimAndShowPopup(TransactionResult result, std::function<void()> onTaken,
                                     bool playEffectOnClose) = 0;
    // Without a popup: it flies from there to its places. Done when it has arrived.
    virtual Task<> ClaimAndPlayVfx(TransactionResult result, Ref<Object> source) = 0;

    // The same where there may be no popup: what was won is granted all the same. Nobody waits for it.
    static void Claim(IRewardService* rewards, TransactionManager& transactions, TransactionResult result,
                      std::function<void()> onTaken = nullptr) {
        if (rewards) return rewards->ClaimAndShowPopup(std::move(result), std::move(onTaken), true).Forget();
        Grant(transactions, std::move(result), std::move(onTaken)).Forget();
    }

private:
    static Task<> Grant(TransactionManager& transactions, TransactionResult result, std::function<void()> onTaken) {
        co_await transactions.ReceivePayouts(result);
        if (onTaken) onTaken();
    }
};

} // namespace Game
