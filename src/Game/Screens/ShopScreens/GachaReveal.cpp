/*
 * Takes a paid draw from the purchase button through the opening animation to the result cards,
 * and sees that its rewards are granted. The button opens the chest screen, which plays the
 * character and orb, shows the better items one tap at a time and then opens the result screen.
 * That screen receives the rewards while its cards appear. If the chest fails to open, or is
 * disposed of before the result, the rewards are received from there instead. Both screens run
 * their animation under a cancel source that is replaced for each new draw.
 */
#include "Game/Screens/ShopScreens/GachaReveal.h"

#include "Engine/Async/Loop.h"
#include "Engine/Base/IgnoreCase.h"
#include "Engine/UI/EventSystem.h"
#include "Game/Data/Constants/LocalizeKeys.h"
#include "Game/Rules/Services/AssetService.h"
#include "Game/Rules/Shop/InterstitialManager.h"
#include "Game/Rules/Sound/GameSoundServices.h"
#include "Game/Rules/UserData/InventoryManager.h"
#include "Kit/UIModule/ScreenManager.h"

namespace Game {

namespace {

constexpr float DarkAlpha = 150 / 255.f;

// Common is the floor, so an empty list gives Common too.
Rarity BestOf(const AssetList& assets) {
    Rarity best = Rarity::Common;
    for (const auto& asset : assets) best = std::max(best, AssetService::GetAssetRarity(*asset));
    return best;
}

// A fade that is still running is killed first, as two tweens would fight over the same alpha.
// Unscaled time keeps the fade independent of the game's time scale.
void Darken(Image& background) {
    Tweens::Kill(&background.Owner());
    background.Color.a = 0;
    Tween::Fade(background.Owner(), DarkAlpha, 0.4f).SetUnscaled();
}
void Lighten(Image& background) {
    // Without this, a fade still under way would raise the alpha again after the reset.
    Tweens::Kill(&background.Owner());
    background.Color.a = 0;
}

void Pulse(Text& hint, float halfPeriod) {
    Tweens::Kill(&hint.Owner());
    hint.Color.a = 0;
    // Repeats until it is killed. The duration covers one direction, so 0.5 makes a full blink
    // last one second.
    Tween::Fade(hint.Owner(), 1, halfPeriod).SetLoops(-1, ELoop::Yoyo).SetUnscaled();
}

// The draw is paid: if the animation fails to open, the rewards are granted directly.
Task<> OpenChest(ScreenManager& screens, ShopManager& shop, ChestGachaScreenModel model) {
    // Copied before the model is moved away, because the failure path still needs it.
    const TransactionResult drawn = model.TransactionResult;
    std::exception_ptr failure;
    try {
        co_await screens.OpenScreen<ChestGachaScreenPresenter>(std::move(model));
    } catch (const Cancelled&) { co_return; } catch (...) {
        // Kept until the rewards are on their way, then thrown again so that the caller still
        // learns of the error.
        failure = std::current_exception();
    }
    if (!failure) co_return;
    shop.Receive(drawn).Forget();
    std::rethrow_exception(failure);
}

} // namespace

// ---- Button

void PurchaseGachaButton::BindData(ShopManager::Package package, PurchaseOrder order) {
    PurchaseButton::BindData(package, std::move(order));
    // The package is null when nothing is on offer, as from the result screen after an event has
    // ended.
    if (!package || !txtQuantity) return;
    // A label of its own in the template, such as "Again", stays.
    const std::string& own = txtQuantity->Owner().Require<TextLocalizer>().Entry;
    // The draw key itself also counts as replaceable, so a button that carries it can get a new
    // number.
    if (!own.empty() && own != Texts::ShopGachaButtonDraw) return;
    const auto payouts = package->GetPayouts();
    // Only the first payout counts: an amount of 10 bought twice reads 20. Without payouts, or
    // with an amount of 0, one draw per purchase is assumed.
    const int draws = payouts.empty() ? 1 : std::max(payouts.front().PayoutAmount, 1);
    Localize(txtQuantity, DefaultTable, Texts::ShopGachaButtonDraw, draws * quantity);
}

// Decides what follows the payment. Without a gacha, or when the order wants no reward popup, the
// base behaviour applies; otherwise the returned callback leads into the opening animation.
PurchaseButton::Completed PurchaseGachaButton::WhenPaid(const ShopManager::Package& package,
                                                        const PurchaseOrder& order) {
    const GachaRecord* gacha = services->Shop.GachaOf(*package);
    if (!gacha || !order.OpenRewardPopup) return PurchaseButton::WhenPaid(package, order);
    // Does not capture the button, which may be gone when the payment completes. The services and
    // the gacha record are not copied, so they must outlive the purchase.
    return [package, order, gacha, &services = *services, draws = quantity](const TransactionResult& result) {
        services.Shop.Owe(result);
        // Comes before the chest opens, so that a result popup whose "again" button was used can
        // start closing first.
        if (order.OnComplete) order.OnComplete(result);
        // The success signal travels along in the model and fires when the result is closed with
        // its button, not at payment.
        ChestGachaScreenModel model{result, gacha->AnimType, package, draws, [package, &signals = services.Signals] {
                                        signals.Fire(ShopPurchasePackageSuccessSignal{package});
                                    }};
        OpenChest(services.Screens, services.Shop, std::move(model)).Forget();
    };
}

// ---- Opening animation

GachaVisualController::Names GachaVisualController::GetAnimationName(OrbType type, bool hasRareItem) const {
    // Only the premium orb tells a rare hit apart. Types without a case of their own use the
    // normal opening with the first premium orb.
    switch (type) {
    case OrbType::Premium:
        return {OpenPremiumAnimName, OpenPremiumIdleAnimName, hasRareItem ? OrbPremium2AnimName : OrbPremium1AnimName};
    case OrbType::Weapon: return {OpenNormalAnimName, OpenNormalIdleAnimName, OrbWeaponAnimName};
    case OrbType::Equipment: return {OpenNormalAnimName, OpenNormalIdleAnimName, OrbEquipmentAnimName};
    default: return {OpenNormalAnimName, OpenNormalIdleAnimName, OrbPremium1AnimName};
    }
}

Task<> GachaVisualController::MoveCharacterUp(CancelToken token) {
    auto& character = characterSkeletonAnimation->Owner().Require<RectTransform>();
    // The resting place is noted once. A later run may start while the character is still rising
    // and would otherwise take a point too low as its goal.
    if (!place) place = character.AnchoredPosition;
    characterSkeletonAnimation->Animation().Set(0, IdleAnimName, true);
    // Starts 150 units below the resting place and ends on it. The reference is tested at each
    // step because the character may be destroyed during the tween.
    auto rise = [rect = Ref(character), to = *place](float below) {
        if (rect) rect->AnchoredPosition = to - Vector2{0, below};
    };
    rising.Kill();
    rising = Tween::Float(150, 0, uxGachaConfig.CharacterMoveUpTime, rise).SetUnscaled();
    co_await DelayReal(uxGachaConfig.CharacterMoveUpTime, token);
}

Task<> GachaVisualController::PlayCharacterSequence(OrbType type, Rarity best, CancelToken token) {
    const Names names = GetAnimationName(type, best > Rarity::Rare);
    Object& orb = orbSkeletonAnimation->Owner();
    // Hidden until the character has risen, and the skin is changed before it is shown again, so
    // the skin of the last draw does not flash up.
    orb.SetActive(false);
    co_await MoveCharacterUp(token);
    orbSkeletonAnimation->Skin = EnumText(best);
    orb.SetActive(true);
    PlayEffect(best > Rarity::Rare ? "chest_wait_gold" : "chest_wait");

    SkeletonAnimation& chest = orbSkeletonAnimation->Animation();
    // Declared before the two subscriptions that write to it, so they are released first when the
    // coroutine ends or is cancelled.
    bool isOpen = false;
    // Kept in a member so that a tap can move this track forward through SkipToLight. The event
    // handler also compares against it, which ignores events from another track.
    opening = chest.Set(0, names.Orb, false);
    // A gacha whose animation lacks this event opens when the animation ends.
    Subscription shown = chest.Happened.Subscribe(
        [&](TrackEntry& entry, const std::string& name) { isOpen |= &entry == opening.get() && name == OrbEvent; });
    Subscription ended = opening->Ended.Subscribe([&] { isOpen = true; });
    SkeletonAnimation& ada = characterSkeletonAnimation->Animation();
    ada.Set(0, names.Open, false);
    ada.Queue(0, names.OpenIdle, true);
    auto isShown = [&] { return isOpen; };
    co_await Until(isShown, token);
    PlayEffect("chest");
    // The effect name is built from the rarity's text, so a renamed rarity would ask for a
    // different sound.
    PlayEffect("light_" + Lower(EnumText(best)));
}

void GachaVisualController::SkipToLight() {
    // Nothing to skip before the orb has started or after its track has ended.
    if (!opening || !opening->Animation || opening->HasEnded) return;
    for (const SkeletonData::Event& event : opening->Animation->Events) {
        // Stops just short of the event, so that it still fires and ends the wait in
        // PlayCharacterSequence. With the event at 2.0 s, a tap at 0.5 s jumps to 1.9 s; at 1.95 s
        // the time stays, as it must not run backwards.
        if (event.Name == OrbEvent) opening->TrackTime = std::max(opening->TrackTime, event.Time - 0.1f);
    }
}

void ChestGachaScreenPresenter::OnViewReady() {
    // Clearing canClick releases the card that is waiting, and the flag then ends the loop before
    // the next one.
    subscriptions += View->btnSkipAll->OnClick.Subscribe([this] { skipAllRequested = true, canClick = false; });
    subscriptions += View->OnClick.Subscribe([this] {
        // While a card waits, the tap is used up to dismiss it. At other times it hurries the orb
        // along.
        if (!std::exchange(canClick, false)) View->gachaVisualController->SkipToLight();
    });
    itemCardPresenter = services.Create<GachaAssetItemPresenter>();
    itemCardPresenter->SetView(*View->itemWithNameCardView);
    // Needs the card presenter, so it comes after its creation.
    HideShowcase();
}

Task<> ChestGachaScreenPresenter::BindData(const ChestGachaScreenModel& model) {
    const AssetList& drawn = model.TransactionResult.Assets;
    // Compares the new draw with the last one and stores it in one step. The stored list is empty
    // after closing, so an empty draw would look known at once; the test below lets it play unless
    // the screen is being returned to.
    const bool isKnown = std::exchange(revealed, drawn) == drawn;
    if (isKnown && (IsReturning() || !drawn.empty())) return {}; // returning from behind the result: close
    HideShowcase();
    View->tapToCloseBtn->Owner().SetActive(false);
    // The former reveal must stop first, or two coroutines would drive the same view.
    revealing.Cancel();
    revealing = CancelSource();
    // Set before the reveal starts, because OpenResult clears it at the end.
    unseen = model.TransactionResult;
    Reveal(model, revealing.Token()).Forget();
    return {};
}

// Takes the model by value, since the coroutine goes on after BindData and its reference are gone.
Task<> ChestGachaScreenPresenter::Reveal(ChestGachaScreenModel model, CancelToken token) {
    const AssetList& drawn = model.TransactionResult.Assets;
    std::vector<std::shared_ptr<ItemAsset>> rareItems;
    for (const auto& asset : drawn) {
        auto item = std::dynamic_pointer_cast<ItemAsset>(asset);
        if (item && item->Rarity > Rarity::Rare) rareItems.push_back(std::move(item));
    }
    co_await View->gachaVisualController->PlayCharacterSequence(model.OrbType, BestOf(drawn), token);
    // A draw of one asset skips the showcase and goes straight to the result.
    if (drawn.size() >= 2 && !rareItems.empty()) co_await ShowAllRareItems(std::move(rareItems), token);
    OpenResult(model);
}

Task<> ChestGachaScreenPresenter::ShowAllRareItems(std::vector<std::shared_ptr<ItemAsset>> rareItems,
                                                   CancelToken token) {
    skipAllRequested = false;
    View->btnSkipAll->Owner().SetActive(true);
    Darken(*View->darkBg);
    Localize(View->text, DefaultTable, "shop_tap_to_continue");
    Pulse(*View->text, View->textYoYoDuration);
    Object& card = View->itemWithNameCardView->Owner();
    auto isTapped = [this] { return !canClick; };
    for (const auto& item : rareItems) {
        itemCardPresenter->SetActiveView(false);
        if (skipAllRequested) co_return;
        // Set before the ten frames of waiting, so a tap during them counts already and the card
        // gives way as soon as it has appeared.
        canClick = true;
        itemCardPresenter->Show(item);
        co_await Frames(10, token);
        card.SetLocalScale({3, 3, 3});
        Tween::Scale(card, {1, 1, 1}, 0.3f).SetEase(Ease::OutBack).SetUnscaled();
        itemCardPresenter->SetActiveView(true);
        co_await Until(isTapped, token);
    }
}

void ChestGachaScreenPresenter::HideShowcase() {
    canClick = false;
    View->btnSkipAll->Owner().SetActive(false);
    Lighten(*View->darkBg);
    itemCardPresenter->SetActiveView(false);
    Tweens::Kill(&View->text->Owner());
    SetLocalizedText(View->text, "");
}

void ChestGachaScreenPresenter::OpenResult(const ChestGachaScreenModel& model) {
    HideShowcase();
    // From here on the result screen receives the draw, and Dispose must not do it a second time.
    unseen.reset();
    // This screen stays open behind the result and is closed by the callback, before the model's
    // own callback runs.
    GachaResutlModel result{model.TransactionResult, model.CachedExchangePackage, model.CachedQuantity,
                            [this, done = model.OnClaimComplete] {
                                CloseView();
                                if (done) done();
                            }};
    Screens().OpenScreen<GachaResultPresenter>(std::move(result)).Forget();
}

Task<> ChestGachaScreenPresenter::CloseViewAsync() {
    // Forgotten on closing, so that a later draw of the same items is played as a new one.
    revealed.clear();
    return BasePopupPresenter::CloseViewAsync();
}

// When all screens close or the scene is unloaded during the animation, the rewards are granted all the same.
void ChestGachaScreenPresenter::Dispose() {
    revealing.Cancel();
    // The exchange empties the member, so a repeated call grants nothing more.
    if (auto drawn = std::exchange(unseen, std::nullopt)) shop.Receive(*drawn).Forget();
}

// ---- Result

GachaResultPresenter::Card GachaResultPresenter::MakeCard(GachaAssetItemView& view) const {
    Card card = services.Create<GachaAssetItemPresenter>();
    card->SetView(view);
    return card;
}

void GachaResultPresenter::OnViewReady() {
    gachaAssetItemPresenter = MakeCard(*View->gachaAssetItemView);
    gachaAssetItemPresenters.clear();
    // The order in which the slots are found is the order in which the cards fill them.
    for (GachaAssetItemView* slot : View->gachaAssetItemViews->GetAllInChildren<GachaAssetItemView>(true))
        gachaAssetItemPresenters.push_back(MakeCard(*slot));
    subscriptions += View->btnClose->OnClick.Subscribe([this] {
        // Copied first, so that the callback does not depend on the model once the view has
        // closed.
        const auto onClose = Model->onClose;
        CloseView();
        if (onClose) onClose();
    });
}

Task<> GachaResultPresenter::BindData(const GachaResutlModel& model) {
    const AssetList& drawn = model.transactionResult.Assets;
    const bool isKnown = std::exchange(shown, drawn) == drawn;
    if (isKnown && (IsReturning() || !drawn.empty())) { // a popup that covered it has closed
        // Bound again only if it was on show already, as price or availability may have changed in
        // the meantime.
        if (View->continueButton->Owner().IsSetActive()) OfferAgain();
        return {};
    }
    HideCards();
    View->btnClose->Owner().SetActive(false);
    View->continueButton->Owner().SetActive(false);
    Darken(*View->darkBg);
    showing.Cancel();
    showing = CancelSource();
    // Has to be filled before ShowCards reads it and before Receive adds the draw to the
    // inventory, after which every item would count as owned. Two copies of a new item are both
    // marked.
    newKinds.clear();
    for (const auto& asset : drawn) {
        if (!services.Resolve<InventoryManager>().HaveItemWithBlueprintId(asset->AssetId))
            newKinds.insert(asset->AssetId);
    }
    ShowCards(drawn, showing.Token()).Forget();
    shop.Receive(model.transactionResult).Forget();
    return {};
}

// Cards appear one after the other, each in its slot; a single item is shown large. Items without a slot cause no
// delay.
Task<> GachaResultPresenter::ShowCards(AssetList assets, CancelToken token) {
    size_t slot = 0;
    const auto only = assets.size() == 1 ? TryCreateItemAsset(assets.front()) : nullptr;
    // One item with an amount of 3 is not shown large but fills three slots below. A lone asset
    // that is no item gets no card; clearing the list spares it the slot and the delay.
    if (assets.size() == 1 && (!only || only->Amount <= 1)) {
        if (only) co_await ShowItemCard(gachaAssetItemPresenter, only, token);
        assets.clear();
    }
    for (const auto& asset : assets) {
        const auto item = TryCreateItemAsset(asset);
        // The slot runs on across assets: amounts of 2 and 3 fill slots 0 to 4. An asset that is
        // no item still uses up its slots and their delays, but they stay empty.
        for (int unit = 0; unit < asset->Amount && slot < gachaAssetItemPresenters.size(); ++unit, ++slot) {
            // Not awaited, so the interval runs from the start of one card to the start of the
            // next.
            if (item) ShowItemCard(gachaAssetItemPresenters[slot], item, token).Forget();
            co_await DelayReal(View->UxGachaConfig.GachaAnimFadeInIntervalTime, token);
        }
    }
    // Closing is possible from now on, while the button for another draw waits a second longer.
    View->btnClose->Owner().SetActive(true);
    Pulse(*View->text, 0.5f);
    // Taps that are meant to skip the animation must not buy another draw, even if they go on.
    co_await DelayReal(1, token);
    EventSystem::Current().IgnoreDoubleTap();
    OfferAgain();
}

// Shows the button for another draw with its current price, unless the chest's event has ended.
void GachaResultPresenter::OfferAgain() {
    const auto& package = Model->ExchangePackageData;
    const bool isOffered =
        package && services.Resolve<InterstitialManager>().IsPackageAvailable(package->InstancePackageId);
    // Closes without the model's onClose, which belongs to the close button; the purchase itself
    // opens the chest again.
    PurchaseOrder again{.Quantity = Model->Quantity, .OnComplete = [this](const TransactionResult&) { CloseView(); }};
    View->continueButton->BindData(isOffered ? package : nullptr, again);
}

// Card and item are passed by value, as the caller's loop has moved on while this still waits.
Task<> GachaResultPresenter::ShowItemCard(Card card, std::shared_ptr<ItemAsset> item, CancelToken token) {
    card->Show(item);
    card->View->assetStatus->SetActive(newKinds.contains(item->AssetId)); // the draw has been received by now
    co_await Frames(10, token);
    card->SetActiveView(true); // activating it starts its animation
}

Task<> GachaResultPresenter::CloseViewAsync() {
    // Stopped before the cards are hidden, or a card that is still waiting would show itself
    // afterwards.
    showing.Cancel();
    shown.clear();
    Task<> closing = BasePopupPresenter::CloseViewAsync();
    Lighten(*View->darkBg);
    HideCards();
    return closing;
}

bool GachaResultPresenter::ClosePanel() {
    // Goes through the button so that its callback runs too. While the button cannot be pressed,
    // the request has no effect here.
    if (View->btnClose->CanInteract()) View->btnClose->Press();
    return true;
}

void GachaResultPresenter::HideCards() {
    gachaAssetItemPresenter->SetActiveView(false);
    for (const Card& card : gachaAssetItemPresenters) card->SetActiveView(false);
}

// ---- Reward popup

Task<> ClaimItemGachaPopupPresenter::BindData(const ClaimItemGachaPopupModel& model) {
    PurchaseOrder again{.Quantity = model.Quantity, .OnComplete = [this](const TransactionResult&) {
                            // Copied before closing, then called once the popup has been told to
                            // close.
                            const auto done = Model->OnClaimComplete;
                            CloseView();
                            if (done) done();
                        }};
    View->continueButton->BindData(model.ExchangePackageData, again);
    return BaseClaimRewardPopupPresenter::BindData(model);
}

void RegisterGachaReveal() {
    RegisterComponents<AssetItemWithNameView, ChestGachaScreenView, ClaimItemGachaPopupView, GachaAssetItemView,
                       GachaResultView, GachaVisualController, PurchaseGachaButton>();
    RegisterScreens<ChestGachaScreenPresenter, ClaimItemGachaPopupPresenter, GachaResultPresenter>();
}

} // namespace Game
