/*
 * Holds the data, views and presenters behind the popup. A package comes in as the model and
 * becomes a list of groups, each with a key, a title and its items. Each group then gets a copied
 * view with a list adapter of its own, whose cells are filled by the item presenter.
 */
#pragma once
// Drop rates of a gacha, grouped by rarity, highest first; items exclusive to this gacha on top.

#include "Game/Rules/Shop/ShopManager.h"
#include "Game/Screens/ClaimReward/AssetCells.h"

namespace Game {

class PoolSampler;

struct GachaRateInfoPopupModel {
    // May be null, in which case no groups are built.
    std::shared_ptr<Game::ExchangePackageData> ExchangePackageData;
};

struct GachaRateAsset final : ItemAsset {
    using ItemAsset::ItemAsset;
    float DropRate = 0; // for one draw, 0 to 1
    // When set, the cell shows a text in place of the rate.
    bool IsGuaranteedUnique = false;
};

struct RateGroupKey {
    // None for the group of unique items, which mixes rarities.
    Game::Rarity Rarity = Game::Rarity::None;
    bool IsUnique = false;
    // Compares rarity first, then uniqueness. That is enough for a map key, but the order on
    // screen puts uniqueness first and is made by a separate sort.
    auto operator<=>(const RateGroupKey&) const = default;
};
struct GachaRateGroupModel {
    RateGroupKey Key;
    std::string Title;
    std::vector<std::shared_ptr<GachaRateAsset>> Items;
};

class GachaRateItemPresenter final : public BaseUIItemPresenter<AssetItemView, std::shared_ptr<GachaRateAsset>> {
public:
    explicit GachaRateItemPresenter(Container& services) : services(services) {}
    void BindData(const std::shared_ptr<GachaRateAsset>& asset) override;
    static std::string FormatRate(float rate); // 0.0525 → "5.25%"

private:
    Container& services;
    std::shared_ptr<CommonAssetItemPresenter> cell;
};
class GachaRateItemAdapter final
    : public BasicListAdapter<std::shared_ptr<GachaRateAsset>, AssetItemView, GachaRateItemPresenter> {};

class GachaRateInfoGroupView final : public TViewMono {
public:
    Ref<Text> txtTitle;
    Ref<GachaRateItemAdapter> rewardAdapter;
    REFLECT(GachaRateInfoGroupView, txtTitle, rewardAdapter)
};
class GachaRateInfoPopupView final : public BaseView {
public:
    Ref<Button> btnClose;
    Ref<Text> txtTitle, txtSubtitle;
    Ref<Object> groupRoot;
    // Stays hidden and unfilled; its copies are placed under groupRoot.
    Ref<GachaRateInfoGroupView> groupTemplate;
    REFLECT_DERIVED(GachaRateInfoPopupView, BaseView, btnClose, txtTitle, txtSubtitle, groupRoot, groupTemplate)
};

class GachaRateInfoPopupPresenter final : public BasePopupPresenter<GachaRateInfoPopupView, GachaRateInfoPopupModel> {
public:
    GachaRateInfoPopupPresenter(const ShopManager& shop, PoolSampler& pools, const AssetService& assets)
        : shop(shop), pools(pools), assets(assets) {}
    void OnViewReady() override;
    Task<> BindData(const GachaRateInfoPopupModel& model) override;
    void CloseView() override;

    // Touches no view, so the result does not depend on the popup being open.
    std::vector<GachaRateGroupModel> BuildRateGroups(const ExchangePackageData* package) const;

private:
    static std::string GetGroupTitle(const RateGroupKey& key);
    void ClearGroups();

    const ShopManager& shop;
    PoolSampler& pools;
    const AssetService& assets;
    // The copies of the latest bind. The template is not among them, so clearing leaves it in
    // place.
    std::vector<Ref<Object>> spawnedGroups;
};

void RegisterGachaRateInfo();

} // namespace Game
