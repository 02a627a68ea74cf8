#pragma once
// Buttons of active offers on the main screen, with the remaining time. `collapsedVisibleCount` are visible, the others
// unfold.

#include "Engine/UI/Button.h"
#include "Engine/UI/Image.h"
#include "Engine/UI/LayoutGroup.h"
#include "Game/Rules/Shop/InterstitialManager.h"
#include "Kit/UIModule/Lists/ListAdapter.h"

namespace Game {

class AssetService;

class InterstitialOfferButtonItemView final : public TViewMono {
public:
    Ref<Text> offerName, availableTime;
    Ref<Image> offerIcon;
    Ref<Button> openOfferButton;
    REFLECT(InterstitialOfferButtonItemView, offerName, availableTime, offerIcon, openOfferButton)
};
class InterstitialOfferButtonItemPresenter final : public BaseUIItemPresenter<InterstitialOfferButtonItemView, Offer> {
public:
    InterstitialOfferButtonItemPresenter(SignalBus& signals, InterstitialManager& offers)
        : signals(signals), offers(offers) {}
    void BindData(const Offer& offer) override;

private:
    SignalBus& signals;
    InterstitialManager& offers;
};
class InterstitialOfferButtonItemAdapter final
    : public BasicListAdapter<Offer, InterstitialOfferButtonItemView, InterstitialOfferButtonItemPresenter> {
    bool IsTouchable() const override { return false; } // touches between the buttons reach the world
};

// Shows the offer's remaining time while the subscription lasts, and calls `onChanged` once when one of its packages
// has been sold or has expired. Offers without an end show no time.
[[nodiscard]] Subscription FollowOffer(const InterstitialManager& offers, Text* availableTime, const Offer& offer,
                                       std::function<void()> onChanged);

class InterstitialOfferCollapsibleView final : public Component {
public:
    int collapsedVisibleCount = 1;
    Ref<Button> toggleButton;
    Ref<Image> toggleArrowIcon;
    Ref<Text> offerCountText;
    Ref<InterstitialOfferButtonItemAdapter> adapter;
    bool resizeAdapterToFit = false;
    Ref<RectTransform> adapterRect;
    float itemSize = 120, itemSpacing = 10;
    bool isVerticalList = true;
    REFLECT(InterstitialOfferCollapsibleView, collapsedVisibleCount, toggleButton, toggleArrowIcon, offerCountText,
            adapter, resizeAdapterToFit, adapterRect, itemSize, itemSpacing, isVerticalList)

    void Awake() override;
    void OnDestroy() override;
    // -1: the view's own count
    void InitOffers(std::vector<Offer> offers, Container& services, int visibleCount = -1);
    void ToggleState();

private:
    void RefreshAdapter(bool animate);
    void UpdateAdapterSize(int count, bool animate);

    bool isExpanded = false;
    std::vector<Offer> activeOffers;
    Container* services = nullptr;
    Tween resizing;
};

void RegisterOfferButtons();

} // namespace Game
