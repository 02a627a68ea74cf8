/*
 * Shows prices as rows coloured by whether the player can pay them, and offers helpers to read
 * balances and to react when they change. The rows compare against the balance read when they were
 * built, so they have to be shown again after a change.
 */
#include "Game/Screens/HeroScreens/RequirementRows.h"

#include "Foundation/ToolsCollection/Wallet.h"
#include "Game/Data/Constants/LocalizeKeys.h"
#include "Game/Rules/Services/AssetKinds.h"
#include "Game/Rules/Services/AssetService.h"
#include "Game/Rules/Services/IconLoadService.h"
#include "Game/Rules/Toasts/ToastMessageService.h"

namespace Game {

// A currency without a balance in the wallet counts as 0 owned.
int AmountOwned(const WalletManager& wallet, const std::string& currency) {
    const Currency* balance = wallet.Get(currency);
    return balance ? balance->Get() : 0;
}

void FollowBalances(const WalletManager& wallet, const std::vector<std::string>& currencies,
                    const std::function<void()>& then, Subscriptions& subscriptions) {
    for (const std::string& id : currencies) {
        Currency* balance = wallet.Get(id);
        if (!balance) continue;
        // Each subscription has its own isFirst and swallows its first call, so the callback runs
        // only from the second one on. Currencies without a balance were skipped above and are not
        // followed.
        subscriptions += balance->Subscribe([then, isFirst = true](const Currency&) mutable {
            if (!std::exchange(isFirst, false)) then();
        });
    }
}

void HeroUpgradeRequirementItemPresenter::BindData(const HeroUpgradeRequirementItemModel& model) {
    // Exactly the required amount is enough: 50 owned pays for 50.
    const bool isEnough = model.CurrentValue >= model.RequirementValue;
    icons.Show(model.RequirementId, PaymentTypes::Currency, *View->requirementIcon, View->iconContainer);
    View->requirementValueText->Value = std::to_string(model.RequirementValue);
    View->requirementValueText->Color = isEnough ? EnoughColor : TooLittleColor;
    // Assigned rather than added, so binding the cell again replaces the old handler. It uses the
    // result from bind time, so the toast agrees with the colour shown.
    View->OnClick = [this, isEnough, id = model.RequirementId] {
        if (!isEnough)
            toasts.ShowText(Texts::ToastMesRequireResource, assets.GetLocalizedName(id, PaymentTypes::Currency));
    };
}

void HeroUpgradeRequirementAdapter::Show(const Prices& prices, const WalletManager& wallet) {
    std::vector<HeroUpgradeRequirementItemModel> rows;
    for (const auto& [id, amount] : prices) rows.push_back({id, amount, AmountOwned(wallet, id)});
    // A list without prices hides its whole object, frame included, instead of standing empty.
    Owner().SetActive(!rows.empty());
    InitItemAdapter(std::move(rows));
}

} // namespace Game
