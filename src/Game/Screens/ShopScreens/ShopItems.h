#pragma once
// Cards of the shop: single packages, bundles with all their contents, gachas with pity counters.
//
// The table "ShopLayout" names the view of each card, so a new look is a template and a class that derives from
// ShopItemCommonView.

#include "Game/Rules/Shop/PurchaseButton.h"
#include "Game/Screens/ClaimReward/AssetCells.h"
#include "Game/Screens/InventoryScreens/ItemWidgets.h"
#include "Game/Screens/InventoryScreens/SynergyBar.h"
#include "Kit/UIModule/Lists/MixedListAdapter.h"

namespace Game {

class IEventTimelineService;
class PoolSampler;
class UserDataManager;

// Graphics of a view that a table can colour, in order.
class ThemeConfig {
public:
    void Add(Image* element) {
        if (element) elements.emplace_back(element, element->Color);
    }
    bool IsEmpty() const { return elements.empty(); }
    void ApplyTheme(const std::vector<std::string>& palette) const; // graphics without a colour get their own back

private:
    std::vector<std::pair<Ref<Image>, Color>> elements;
};

struct ShopItemModel : MultiplePrefabsModel {
    ShopManager::Package ExchangePackage;
    std::string ViewName, PackageIcon; // without an icon: that of the first reward
    std::vector<std::string> ColorPalette;
    std::string TagDescription, TagIconAssetPath;

    std::string_view PrefabName() const override { return ViewName; }
    ItemPresenterType PresenterType() const override { return {}; } // bound by its section
};
struct ShopItemOfferModel final : ShopItemModel { // for popups of a single offer
    explicit ShopItemOfferModel(const ShopItemModel& model) : ShopItemModel(model) {}
    ItemPresenterType PresenterType() const override;
};

// Services of all cards, from the project.
struct ShopCardServices {
    ShopManager& Shop;
    const AssetService& Assets;
    const UserDataManager& User;
    ScreenManager& Screens;
    PoolSampler& Pools;
    const IEventTimelineService& Events;
    const RarityToAttributeBlueprint& Rarities;
    const SynergyBlueprint& Synergies;
    const CommonToolTipBlueprint& Terms;
    const SignalBus& Signals;
};

class ShopItemCommonView : public TViewMono {
public:
    Ref<Text> txtTitle, txtTag, txtRewardAmount;
    Ref<Image> imgIcon, iconTag, light;
    Ref<Button> btnRateInfo;
    std::string rewardFormat = "{0}";
    REFLECT(ShopItemCommonView, txtTitle, txtTag, txtRewardAmount, imgIcon, iconTag, light, btnRateInfo, rewardFormat)

    void OnConstructed(const ShopCardServices& services) { this->services = &services; }
    virtual void BindData(const std::shared_ptr<ShopItemModel>& model);

protected:
    const ShopCardServices* services = nullptr;
    virtual void OnBought(const ExchangePackageData&) {}

private:
    void BindPurchaseButton(const ShopItemModel& model);
    void BindRateInfoButton(const ShopItemModel& model);
    void ShowIcon(const ShopItemModel& model);
    void ShowRewardAmount(const ExchangePackageData& package);

    ThemeConfig theme;
};

// ---- Bundles with all their contents

class ShopItemOfferView final : public ShopItemCommonView {
public:
    Ref<GridAssetAdapter> rewardAdapter;
    REFLECT_DERIVED(ShopItemOfferView, ShopItemCommonView, rewardAdapter)
};
class ShopItemOfferPresenter final : public BaseUIItemPresenter<ShopItemCommonView, std::shared_ptr<ShopItemModel>> {
public:
    explicit ShopItemOfferPresenter(const ShopManager& shop) : shop(shop) {}
    void BindData(const std::shared_ptr<ShopItemModel>& model) override;

private:
    const ShopManager& shop;
};

// ---- Gachas

class ShopItemGachaView : public ShopItemCommonView {
public:
    Ref<Text> txtDescription, txtFreeIn;
    Ref<StarMonoController> itemStarController; // stars of the items at the player's level
    Ref<Image> auraVfx;
    REFLECT_DERIVED(ShopItemGachaView, ShopItemCommonView, txtDescription, txtFreeIn, itemStarController, auraVfx)

    void BindData(const std::shared_ptr<ShopItemModel>& model) override;
    void OnEnable() override { ShowFreeIn(); }
    void OnDisable() override { refreshDisposable = {}; }

private:
    void ShowFreeIn();

    std::shared_ptr<ShopItemModel> shown;
    Subscription refreshDisposable;
};

class ShopItemGachaBannerView final : public ShopItemGachaView {
public:
    Ref<ListRewardPoolAdapter> rewardAdapter; // all possible items
    REFLECT_DERIVED(ShopItemGachaBannerView, ShopItemGachaView, rewardAdapter)

    void BindData(const std::shared_ptr<ShopItemModel>& model) override;

private:
    void OnBought(const ExchangePackageData& package) override { GeneratePityInfo(package); }
    void GeneratePityInfo(const ExchangePackageData& package);
};

// ---- Banner of a limited-time chest, with a button for each of its exclusive items

class ShopUniqueGachaBannerView final : public ShopItemCommonView {
public:
    Ref<Text> txtEventTimer, txtDescription, txtSynergyName;
    std::string guaranteeTextKey;
    Ref<CounterIconView> btnSynergyTooltip;
    Ref<Image> synergyIcon;
    Ref<Object> guaranteedItemButtons; // its buttons are filled in order; the rest is hidden
    REFLECT_DERIVED(ShopUniqueGachaBannerView, ShopItemCommonView, txtEventTimer, txtDescription, txtSynergyName,
                    guaranteeTextKey, btnSynergyTooltip, synergyIcon, guaranteedItemButtons)

    void BindData(const std::shared_ptr<ShopItemModel>& model) override;
    void OnDisable() override { timerDisposable = {}; }

private:
    void OnBought(const ExchangePackageData& package) override { GeneratePityInfo(package); }
    void GeneratePityInfo(const ExchangePackageData& package);
    void BindGuaranteedItemInfoButton(Button& button, const std::string& itemId, Rarity rarity);
    void BindSynergyTooltip(const GachaRecord* gacha);
    void ShowEventTimer(const std::string& eventId);

    Subscription timerDisposable;
    std::shared_ptr<CounterIconPresenter> synergyTooltipPresenter;
};

void RegisterShopItems();

} // namespace Game
