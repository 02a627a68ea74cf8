/*
 * Declares the screens that follow the purchase of gacha draws: a button that sells them, a popup
 * with the chest opening, a popup with the resulting cards, and a claim popup with a button for
 * another purchase. The models carry the data along this path: transaction result, package,
 * quantity and a closing callback are in the opening's model and again in the result's model. The
 * opening and the result run as tasks that take a cancel token, and both presenters own a cancel
 * source for them. The opening also keeps the draw in `unseen`, so that an interrupted animation
 * doesn't leave it without a result screen.
 */
#pragma once
// Gacha opening animation and its result screens. The drawn items are saved from the payment on (`ShopManager::Owe`),
// whatever interrupts the animation.

#include "Game/Rules/Shop/PurchaseButton.h"
#include "Game/Screens/ClaimReward/RewardPopups.h"
#include "Game/Screens/ShopScreens/GachaCards.h"

namespace Game {

// Button that sells draws from a gacha and starts the opening animation.
class PurchaseGachaButton final : public PurchaseButton {
public:
    Ref<Text> txtQuantity;
    REFLECT_DERIVED(PurchaseGachaButton, PurchaseButton, txtQuantity)

    using PurchaseButton::BindData;
    // The using-declaration above keeps the base's other `BindData` overloads visible, which this
    // override would otherwise hide. The default for `order` is chosen by the static type at the
    // call, so a call through the base class doesn't use this one.
    void BindData(ShopManager::Package package, PurchaseOrder order = {}) override;

private:
    // Private, as the base class reaches it through its virtual function and nobody should call it
    // on this type.
    Completed WhenPaid(const ShopManager::Package& package, const PurchaseOrder& order) override;
};

// The opening animation and the result view each hold their own copy, so the same timing can be
// tuned separately for the two.
struct UxGachaConfig { // seconds
    float GachaAnimFadeInIntervalTime = 0.15f, CharacterMoveUpTime = 0.7f;
    REFLECT(UxGachaConfig, GachaAnimFadeInIntervalTime, CharacterMoveUpTime)
};

// ---- Opening animation

class GachaVisualController final : public Component {
public:
    Ref<SkeletonView> characterSkeletonAnimation, orbSkeletonAnimation;
    UxGachaConfig uxGachaConfig;
    // Defaults, not constants: the names are reflected with the other fields. They have to match
    // the names in the skeleton data.
    std::string OpenNormalIdleAnimName = "open_normal_idle", OpenNormalAnimName = "open_normal", IdleAnimName = "idle",
                OpenPremiumIdleAnimName = "open_premium_idle", OpenPremiumAnimName = "open_premium",
                OrbPremium1AnimName = "premium_orb_1", OrbPremium2AnimName = "premium_orb_2",
                OrbWeaponAnimName = "weapon_orb", OrbEquipmentAnimName = "equipment_orb", OrbEvent = "show";
    REFLECT(GachaVisualController, characterSkeletonAnimation, orbSkeletonAnimation, uxGachaConfig,
            OpenNormalIdleAnimName, OpenNormalAnimName, IdleAnimName, OpenPremiumIdleAnimName, OpenPremiumAnimName,
            OrbPremium1AnimName, OrbPremium2AnimName, OrbWeaponAnimName, OrbEquipmentAnimName, OrbEvent)

    // Completes when the gacha is open. The light has the colour of the highest rarity inside.
    Task<> PlayCharacterSequence(OrbType type, Rarity best, CancelToken token);
    void SkipToLight(); // shortly before it opens

    // Holds string views, so a result is valid only while the strings behind it are alive and
    // unmodified. Don't keep one longer than the controller.
    struct Names {
        std::string_view Open, OpenIdle, Orb;
    };
    Names GetAnimationName(OrbType type, bool hasRareItem) const;

private:
    Task<> MoveCharacterUp(CancelToken token);

    // Empty until a place has been recorded; a zero vector couldn't say that, since (0, 0) is a
    // possible place. Moving the character up changes its current position, so the original one
    // has to be kept apart for a later opening to start from.
    std::optional<Vector2> place; // of the character in the template
    Tween rising;
    std::shared_ptr<TrackEntry> opening;
};

struct ChestGachaScreenModel {
    Foundation::TransactionResult TransactionResult; // drawn, not granted yet
    // This member has the name of its type. The type has to be written qualified in such a case,
    // because an unqualified name would change its meaning within the class, which C++ doesn't
    // allow. The other members of this kind below follow the same rule.
    Game::OrbType OrbType = Game::OrbType::Equipment;
    // A pointer, null unless the opener sets it.
    ShopManager::Package CachedExchangePackage{};
    int CachedQuantity = 1;
    // Empty by default. Calling an empty `std::function` throws, so test it first.
    std::function<void()> OnClaimComplete{};
};
class ChestGachaScreenView final : public BaseView, public IPointerClick {
public:
    Ref<Button> tapToCloseBtn, btnSkipAll;
    Ref<GachaVisualController> gachaVisualController;
    Ref<Text> text;
    float textYoYoDuration = 0.8f;
    Ref<GachaAssetItemView> itemWithNameCardView;
    Ref<Image> darkBg;
    REFLECT_DERIVED(ChestGachaScreenView, BaseView, tapToCloseBtn, btnSkipAll, gachaVisualController, text,
                    textYoYoDuration, itemWithNameCardView, darkBg)

    Event<> OnClick;
    // The view just passes the click on. Whether it counts at this moment is up to the presenter,
    // which keeps `canClick` for it.
    void OnPointerClick(PointerEvent&) override { OnClick(); }
};
class ChestGachaScreenPresenter final : public BasePopupPresenter<ChestGachaScreenView, ChestGachaScreenModel> {
public:
    // A tap outside must not close this popup, because taps are input for the reveal itself.
    static constexpr PopupInfo Info{
        .Address = "ChestGachaScreenView", .IsEnableBlur = false, .IsCloseWhenTapOutside = false};
    ChestGachaScreenPresenter(Container& services, ShopManager& shop) : services(services), shop(shop) {}
    void OnViewReady() override;
    Task<> BindData(const ChestGachaScreenModel& model) override;
    Task<> CloseViewAsync() override;
    void Dispose() override;

private:
    // The model is taken by value because a task can be suspended while the caller goes on: the
    // reference that `BindData` receives may be gone by the time the task resumes. The list of
    // rare items below is passed by value for the same reason.
    Task<> Reveal(ChestGachaScreenModel model, CancelToken token);
    Task<> ShowAllRareItems(std::vector<std::shared_ptr<ItemAsset>> rareItems, CancelToken token);
    void OpenResult(const ChestGachaScreenModel& model);
    void HideShowcase();

    // References, so both objects have to outlive the presenter.
    Container& services;
    ShopManager& shop;
    std::shared_ptr<GachaAssetItemPresenter> itemCardPresenter;
    AssetList revealed;
    // Optional, so that "nothing left to show" differs from a draw with an empty result.
    std::optional<TransactionResult> unseen; // the draw, until the result screen shows it
    bool canClick = false, skipAllRequested = false;
    // Source of cancellation for the reveal, which may still be suspended when the popup goes
    // away.
    CancelSource revealing;
};

// ---- Result

struct GachaResutlModel {
    TransactionResult transactionResult;
    std::shared_ptr<Game::ExchangePackageData> ExchangePackageData{};
    int Quantity = 1;
    std::function<void()> onClose{};
};
class GachaResultView final : public BaseView {
public:
    Ref<Object> gachaAssetItemViews; // slots, in order of appearance
    // Separate from the slots above: a single draw is shown here.
    Ref<GachaAssetItemView> gachaAssetItemView;
    Ref<Button> btnClose;
    Game::UxGachaConfig UxGachaConfig;
    Ref<PurchaseGachaButton> continueButton;
    Ref<Text> text;
    Ref<Image> darkBg;
    REFLECT_DERIVED(GachaResultView, BaseView, gachaAssetItemViews, gachaAssetItemView, btnClose, UxGachaConfig,
                    continueButton, text, darkBg)
};
class GachaResultPresenter final : public BasePopupPresenter<GachaResultView, GachaResutlModel> {
public:
    static constexpr PopupInfo Info{
        .Address = "GachaResultView", .IsEnableBlur = false, .IsCloseWhenTapOutside = false};
    GachaResultPresenter(Container& services, ShopManager& shop) : services(services), shop(shop) {}
    void OnViewReady() override;
    Task<> BindData(const GachaResutlModel& model) override;
    Task<> CloseViewAsync() override;
    bool ClosePanel() override; // Back does what the button does, as soon as all cards are there

private:
    using Card = std::shared_ptr<GachaAssetItemPresenter>;
    Card MakeCard(GachaAssetItemView& view) const;
    Task<> ShowCards(AssetList assets, CancelToken token);
    // Card and item are shared pointers by value, so both stay alive while the task is suspended,
    // even if the presenter's own lists are cleared meanwhile.
    Task<> ShowItemCard(Card card, std::shared_ptr<ItemAsset> item, CancelToken token);
    void OfferAgain();
    void HideCards();

    Container& services;
    ShopManager& shop;
    std::vector<Card> gachaAssetItemPresenters;
    Card gachaAssetItemPresenter; // for a single draw
    AssetList shown;
    // This has to be found out before the drawn items are added to the player's own, as afterwards
    // none of them would count as new. Being a set, it has one entry for an item that was drawn
    // twice.
    OrderedSet<std::string> newKinds; // of the drawn items: the player had none of them before
    CancelSource showing;
};

// ---- Reward popup with a button that draws again

struct ClaimItemGachaPopupModel final : ClaimRewardPopupModel {
    using ClaimRewardPopupModel::ClaimRewardPopupModel;
    std::shared_ptr<Game::ExchangePackageData> ExchangePackageData;
    int Quantity = 1;
    // Only the quantity is reflected; the package is a plain runtime pointer and stays out of this
    // list.
    REFLECT_DERIVED(ClaimItemGachaPopupModel, ClaimRewardPopupModel, Quantity)
};
class ClaimItemGachaPopupView final : public ClaimRewardPopupView {
public:
    Ref<PurchaseGachaButton> continueButton;
    REFLECT_DERIVED(ClaimItemGachaPopupView, ClaimRewardPopupView, continueButton)
};
class ClaimItemGachaPopupPresenter final
    : public BaseClaimRewardPopupPresenter<ClaimItemGachaPopupView, ClaimItemGachaPopupModel> {
public:
    static constexpr PopupInfo Info{"ClaimItemGachaPopupView", false};
    using BaseClaimRewardPopupPresenter::BaseClaimRewardPopupPresenter;
    Task<> BindData(const ClaimItemGachaPopupModel& model) override;
};

void RegisterGachaReveal();

} // namespace Game
