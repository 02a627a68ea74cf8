/*
 * Keeps the offer buttons current and folds their list. `FollowOffer` updates a countdown every
 * second and reports once when the offer has lost a package; the button's presenter turns this
 * report into a refresh signal instead of changing the list itself. The list view receives offers
 * and services through `InitOffers`, and until then `RefreshAdapter` does nothing. Later toggles
 * reuse what was stored there, so the services have to outlive the view's use of them.
 */
#include "Game/Screens/ShopScreens/OfferButtons.h"

#include "Engine/Async/Timers.h"
#include "Game/Rules/Services/DateTimeExtension.h"
#include "Kit/Localization/TextLocalizer.h"
#include "Kit/UIModule/Effects/LoadImageHelper.h"

namespace Game {

namespace {
constexpr float FoldTime = 0.25f;
// A remaining time equal to this stands for an offer without an end.
constexpr TimeSpan Unending{std::numeric_limits<int64_t>::max()};
} // namespace

Subscription FollowOffer(const InterstitialManager& offers, Text* availableTime, const Offer& offer,
                         std::function<void()> onChanged) {
    // The label is a `Ref` that is tested on each run, since the timer may outlast it. `offers` is
    // captured by reference and has to outlive the subscription.
    auto show = [&offers, label = Ref(availableTime), offer] {
        const TimeSpan left = offers.GetDisplayRemainingTime(*offer);
        if (!label) return;
        label->Owner().SetActive(left != Unending);
        if (left != Unending) label->Value = ToLocalizedCountdownString(left);
    };
    show();
    // The baseline for the comparison below. With 3 packages at the start, 3 or 4 go on and 2 is
    // reported; a rise doesn't move the baseline. The test for more than zero covers an offer that
    // had no active package from the beginning: 0 >= 0 alone would follow it forever.
    const int initial = offers.GetActivePackageCount(*offer);
    return Timer::Every(1, [&offers, offer, show, initial, onChanged = std::move(onChanged)] {
        const int count = offers.GetActivePackageCount(*offer);
        if (count > 0 && count >= initial) {
            show();
            return true;
        }
        const auto changed = onChanged; // copied: the call may end this timer
        changed();
        // Ends the timer, so the report isn't repeated.
        return false;
    });
}

void InterstitialOfferButtonItemPresenter::BindData(const Offer& offer) {
    Localize(View->offerName, DefaultTable, offer->StaticData->Name);
    View->offerIcon->Sprite = LoadImageHelper::LoadLocalSprite(offer->StaticData->IconAddressablePath);
    // The callbacks capture `this`, so they must not outlive the presenter's binding;
    // `subscriptions` collects them for that.
    subscriptions += View->openOfferButton->OnClick.Subscribe([this, offer] { offers.ShowInterstitialOffer(offer); });
    subscriptions += FollowOffer(offers, View->availableTime, offer,
                                 [this] { signals.Fire(RefreshInterstitialOfferButtonSignal{}); });
}

// ---- List

void InterstitialOfferCollapsibleView::Awake() {
    toggleButton->OnClick.Add(this, &InterstitialOfferCollapsibleView::ToggleState);
    if (adapter) adapter->DragEnabled = false;
}

void InterstitialOfferCollapsibleView::OnDestroy() { resizing.Kill(); }

void InterstitialOfferCollapsibleView::InitOffers(std::vector<Offer> offers, Container& newServices, int visibleCount) {
    activeOffers = std::move(offers);
    services = &newServices;
    // A given count replaces the view's own one for later toggles too. 0 is valid and shows no
    // button until the list is unfolded.
    if (visibleCount >= 0) collapsedVisibleCount = visibleCount;
    Owner().SetActive(!activeOffers.empty());
    if (activeOffers.empty()) return;
    const int count = static_cast<int>(activeOffers.size());
    offerCountText->Value = std::to_string(count);
    toggleButton->Owner().SetActive(collapsedVisibleCount < count);
    // The fold state survives a new list of offers, so the arrow is set to match it, without
    // animation.
    toggleArrowIcon->Owner().SetLocalEuler({0, 0, isExpanded ? 180.f : 0.f});
    RefreshAdapter(false);
}

void InterstitialOfferCollapsibleView::ToggleState() {
    isExpanded = !isExpanded;
    Tween::Rotate(toggleArrowIcon->Owner(), {0, 0, isExpanded ? 180.f : 0.f}, FoldTime).SetEase(Ease::OutCubic);
    RefreshAdapter(true);
}

void InterstitialOfferCollapsibleView::RefreshAdapter(bool animate) {
    if (!adapter || activeOffers.empty()) return;
    const int all = static_cast<int>(activeOffers.size());
    const int count = isExpanded ? all : std::min(all, collapsedVisibleCount);
    adapter->InitItemAdapter({activeOffers.begin(), activeOffers.begin() + count}, *services);
    UpdateAdapterSize(count, animate);
}

void InterstitialOfferCollapsibleView::UpdateAdapterSize(int count, bool animate) {
    if (!resizeAdapterToFit || !adapterRect || count == 0) return;
    // With the default sizes, three buttons need 120 * 3 + 10 * 2 = 380, and one needs 120.
    const float size = itemSize * count + itemSpacing * std::max(count - 1, 0);
    auto set = [rect = adapterRect, isVertical = isVerticalList](float length) {
        if (rect) isVertical ? rect->SetHeight(length) : rect->SetWidth(length);
    };
    // An earlier fold may still be running and would write to the same length. The new one starts
    // at the current length, so a toggle halfway continues from there without a jump.
    resizing.Kill();
    if (!animate) return set(size);
    resizing = Tween::Float(isVerticalList ? adapterRect->Height() : adapterRect->Width(), size, FoldTime, set)
                   .SetEase(Ease::OutCubic);
}

void RegisterOfferButtons() {
    RegisterComponents<InterstitialOfferButtonItemAdapter, InterstitialOfferButtonItemView,
                       InterstitialOfferCollapsibleView>();
}

} // namespace Game
