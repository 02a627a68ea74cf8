/*
 * Builds the offer popups from one base presenter and small variations.
 * `BaseOfferPresenter::BindData` binds the common parts, then passes the packages on sale to the
 * virtual `ShowPackages`, which fills the rewards and chooses what the button sells; a popup with
 * other contents overrides just this step. `OfferPopupParts` does the work that doesn't depend on
 * the view's type and keeps it out of the template. The popup is closed through a weak pointer,
 * because a purchase can finish after it has gone.
 */
#pragma once
// Popups of interstitial offers: contents and price. The table "Interstitial" says which popup and which view an offer
// uses.

#include "Game/Rules/Shop/PurchaseButton.h"
#include "Game/Screens/ShopScreens/GachaCards.h"
#include "Game/Screens/ShopScreens/OfferButtons.h"

namespace Game {

// ---- Price

class OfferButtonView final : public TViewMono {
public:
    Ref<PurchaseButton> purchaseButton;
    Ref<Text> beforeDiscountPriceText, discountTagText;
    Ref<Object> discountTag, beforeDiscordPrice;
    REFLECT(OfferButtonView, purchaseButton, beforeDiscountPriceText, discountTagText, discountTag, beforeDiscordPrice)
};
// Bound in two steps: first the offer through `BindData`, then the package through
// `BindPurchaseButton`. The second step can be repeated for the same offer, as happens when the
// player changes tabs.
class OfferButtonPresenter final : public BaseUIItemPresenter<OfferButtonView, Offer> {
public:
    OfferButtonPresenter(IIapServices* store, ShopManager& shop) : store(store), shop(shop) {}
    void BindData(const Offer& offer) override;
    // Hides the button when there is no package.
    void BindPurchaseButton(const InterstitialRecord& offer, const std::string& packageId,
                            std::function<void()> onPurchaseComplete);

private:
    // May be null. The button still gets its package then, but the price before the discount stays
    // hidden.
    IIapServices* store;
    ShopManager& shop;
};

// ---- Common parts

class ShopSpecialOfferView : public BaseView {
public:
    // `OfferPopupParts::Bind` takes this base type, so these fields serve all derived views. It
    // dereferences `buttonView` without a test, so a template has to supply it.
    Ref<Text> titleText, availableTime;
    Ref<Button> btnClose;
    Ref<GridAssetAdapter> rewardAdapter;
    Ref<OfferButtonView> buttonView;
    REFLECT_DERIVED(ShopSpecialOfferView, BaseView, titleText, availableTime, btnClose, rewardAdapter, buttonView)
};

// `Bind` has to come first: `Sell` and `PackagesOnSale` read the offer that it stores, and `Sell`
// also uses its button presenter.
class OfferPopupParts {
public:
    OfferPopupParts(Container& services, InterstitialManager& offers, ShopManager& shop, SignalBus& signals)
        : services(services), offers(offers), shop(shop), signals(signals) {}

    // Binds title and remaining time. Calls `close` after a purchase or when a package is no longer available.
    void Bind(ShopSpecialOfferView& view, const Offer& offer, std::function<void()> close);
    void Sell(const std::string& packageId); // an empty id hides the button
    // Assigning an empty subscription ends the countdown, whose callback uses this object.
    void Dispose() { following = {}; }

    std::vector<ShopManager::Package> PackagesOnSale() const; // available packages of the offer
    AssetList RewardsOf(const std::vector<ShopManager::Package>& packages) const;

    // Public because the derived popups use them through `parts`: to create item presenters, ask
    // for rewards and fire signals. They are references and have to outlive the popup.
    Container& services;
    InterstitialManager& offers;
    ShopManager& shop;
    SignalBus& signals;

private:
    Offer offer;
    std::function<void()> close;
    std::shared_ptr<OfferButtonPresenter> offerButtonPresenter;
    Subscription following;
};

template<class TView> class BaseOfferPresenter : public BasePopupPresenter<TView, ShopSpecialOfferModel>,
                                                 public ICustomPresenter {
public:
    BaseOfferPresenter(Container& services, InterstitialManager& offers, ShopManager& shop, SignalBus& signals)
        : parts(services, offers, shop, signals) {}
    // Nothing is awaited here, so the returned task is already complete. `ShowPackages` comes
    // after `Bind`, as the list of packages depends on the bound offer.
    Task<> BindData(const ShopSpecialOfferModel& model) override {
        // Weak on purpose: the callback is handed on to the purchase. A shared pointer would keep
        // a closed popup alive, and a plain `this` could dangle; an expired weak pointer just
        // makes the call do nothing.
        parts.Bind(*this->View, model.Offer, [self = this->weak_from_this()] {
            if (auto popup = self.lock()) popup->CloseView();
        });
        ShowPackages(parts.PackagesOnSale());
        return {};
    }
    void Dispose() override { parts.Dispose(); }

protected:
    // Default contents: the rewards of the given packages in one list, and the first package on
    // the button. An empty list of packages leads to an empty id, which hides the button.
    virtual void ShowPackages(const std::vector<ShopManager::Package>& packages) {
        this->View->rewardAdapter->InitItemAdapter(parts.RewardsOf(packages));
        parts.Sell(packages.empty() ? "" : packages.front()->Record->PackageId);
    }
    OfferPopupParts parts;
};

// ---- Popups

class CommonOfferView final : public ShopSpecialOfferView {
public:
    // Adds no fields. The separate type lets this view be registered and bound on its own while
    // the common parts treat it like the others.
    REFLECT_DERIVED(CommonOfferView, ShopSpecialOfferView)
};
class IronCladHeroPackView final : public ShopSpecialOfferView {
public:
    REFLECT_DERIVED(IronCladHeroPackView, ShopSpecialOfferView)
};
class LunaHeroPackView final : public ShopSpecialOfferView {
public:
    REFLECT_DERIVED(LunaHeroPackView, ShopSpecialOfferView)
};
class MalphasHeroPackView final : public ShopSpecialOfferView {
public:
    REFLECT_DERIVED(MalphasHeroPackView, ShopSpecialOfferView)
};

class ShopSpecialOfferPresenter final : public BaseOfferPresenter<ShopSpecialOfferView> {
public:
    static constexpr PopupInfo Info{"ShopSpecialOfferView", false};
    using BaseOfferPresenter::BaseOfferPresenter;
};
class CommonOfferPresenter final : public BaseOfferPresenter<CommonOfferView> {
public:
    static constexpr PopupInfo Info{"CommonOfferView", false};
    using BaseOfferPresenter::BaseOfferPresenter;
};
// Typed on the common view and not on one hero's, so that the same presenter fits each of the
// three hero pack views above.
class HeroPackPresenter final : public BaseOfferPresenter<ShopSpecialOfferView> {
public:
    static constexpr PopupInfo Info{"IronCladHeroPackView", false};
    using BaseOfferPresenter::BaseOfferPresenter;
};

// Starter pack: its most valuable item is shown in front.
class StarterPackView final : public ShopSpecialOfferView {
public:
    Ref<FixedAssetItemView> firstRewardView;
    Ref<SkeletonView> popupAnim;
    // Either name may be empty, which leaves out that part of the animation.
    std::string introAnimName = "intro", loopAnimName = "idle";
    REFLECT_DERIVED(StarterPackView, ShopSpecialOfferView, firstRewardView, popupAnim, introAnimName, loopAnimName)
};
class StarterPackPresenter final : public BaseOfferPresenter<StarterPackView> {
public:
    static constexpr PopupInfo Info{"StarterPackView", false};
    using BaseOfferPresenter::BaseOfferPresenter;

private:
    void ShowPackages(const std::vector<ShopManager::Package>& packages) override;
    void PlayPopupAnimation();
    // Null until a pack with at least one reward is shown.
    std::shared_ptr<FixedAssetItemPresenter> firstReward;
};

// A bundle in an offer with several ones.
struct NewbiePackItemModel {
    // Shared, so that copies of the model refer to the same flag: setting it through the
    // presenter's `tabs` also reaches an item bound to a copy. The initializer runs for each new
    // model, so two tabs don't share one.
    std::shared_ptr<Observable<bool>> isSelected = std::make_shared<Observable<bool>>(false);
    std::string name;
    ShopManager::Package exchangePackageData;
    // May be empty; the item tests it before the call. The popup's actions capture its presenter
    // and must not be called after that is gone.
    std::function<void()> selectAction;
};
class NewbiePackItemView final : public TViewMono {
public:
    Ref<Text> packName;
    Ref<Object> tabOn, tabOff;
    Ref<Button> selectButton;
    REFLECT(NewbiePackItemView, packName, tabOn, tabOff, selectButton)
};
class NewbiePackItemPresenter final : public BaseUIItemPresenter<NewbiePackItemView, NewbiePackItemModel> {
public:
    void BindData(const NewbiePackItemModel& model) override;
};
class NewbiePackAdapter final
    : public BasicListAdapter<NewbiePackItemModel, NewbiePackItemView, NewbiePackItemPresenter> {};

class ShopNewbieView final : public ShopSpecialOfferView {
public:
    // Shown for a first reward that isn't an item; `firstItemReward` takes its place when it is
    // one.
    Ref<AssetItemView> firstReward;
    Ref<GachaAssetItemView> firstItemReward;
    Ref<NewbiePackAdapter> newbiePackAdapter;
    REFLECT_DERIVED(ShopNewbieView, ShopSpecialOfferView, firstReward, firstItemReward, newbiePackAdapter)
};
class ShopNewbiePresenter final : public BaseOfferPresenter<ShopNewbieView> {
public:
    static constexpr PopupInfo Info{"ShopNewbieView", false};
    using BaseOfferPresenter::BaseOfferPresenter;

private:
    void ShowPackages(const std::vector<ShopManager::Package>& packages) override;
    // Expects a valid index into `tabs`; it isn't checked.
    void Select(size_t tab);
    void ShowFirstReward(const std::shared_ptr<Asset>& reward);

    // The tabs' actions hold indexes into this vector, as does `selected`, so its order must not
    // change between two calls of `ShowPackages`.
    std::vector<NewbiePackItemModel> tabs;
    size_t selected = 0;
    // One presenter for each of the two reward views. Both stay null until a reward of their kind
    // comes up.
    std::shared_ptr<CommonAssetItemPresenter> anyReward;
    std::shared_ptr<GachaAssetItemPresenter> itemReward;
};

void RegisterOfferPopups();

} // namespace Game
