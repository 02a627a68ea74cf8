#pragma once
// Price in currencies: a cell for each, green when the player has enough. A tap on a red one says what is missing.
//
//     View->requirementAdapter->Show({{"gold", 120}}, wallet);

#include "Engine/UI/Image.h"
#include "Engine/UI/Pointer.h"
#include "Engine/UI/Text.h"
#include "Kit/UIModule/Lists/ListAdapter.h"

namespace Foundation {
class WalletManager;
}

namespace Game {

class AssetService;
class IconLoadService;
class ToastMessageService;

// Text colours for "enough" and "too little", readable on the canvas background.
inline constexpr Color EnoughColor{0.561f, 0.878f, 0.627f, 1}, TooLittleColor{1, 0.541f, 0.478f, 1};

struct HeroUpgradeRequirementItemModel {
    std::string RequirementId; // a currency id
    int RequirementValue = 0, CurrentValue = 0;
};
class HeroUpgradeRequirementItemView final : public TViewMono, public IPointerClick {
public:
    Ref<Image> requirementIcon;
    Ref<Object> iconContainer;
    Ref<Text> requirementValueText;
    REFLECT(HeroUpgradeRequirementItemView, requirementIcon, iconContainer, requirementValueText)

    std::function<void()> OnClick;
    void OnPointerClick(PointerEvent&) override {
        if (OnClick) OnClick();
    }
};
class HeroUpgradeRequirementItemPresenter final
    : public BaseUIItemPresenter<HeroUpgradeRequirementItemView, HeroUpgradeRequirementItemModel> {
public:
    HeroUpgradeRequirementItemPresenter(const IconLoadService& icons, const AssetService& assets,
                                        ToastMessageService& toasts)
        : icons(icons), assets(assets), toasts(toasts) {}
    void BindData(const HeroUpgradeRequirementItemModel& model) override;

private:
    const IconLoadService& icons;
    const AssetService& assets;
    ToastMessageService& toasts;
};
class HeroUpgradeRequirementAdapter final
    : public BasicListAdapter<HeroUpgradeRequirementItemModel, HeroUpgradeRequirementItemView,
                              HeroUpgradeRequirementItemPresenter> {
public:
    using Prices = std::vector<std::pair<std::string, int>>;      // currencies and amounts
    void Show(const Prices& prices, const WalletManager& wallet); // hides the list when `prices` is empty
};

// The player's balance; 0 for an unknown currency.
int AmountOwned(const WalletManager& wallet, const std::string& currency);
// Calls `then` at each change of one of these balances.
void FollowBalances(const WalletManager& wallet, const std::vector<std::string>& currencies,
                    const std::function<void()>& then, Subscriptions& subscriptions);

} // namespace Game
