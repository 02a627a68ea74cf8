#pragma once
// Ada's cart: shelves below one another, each with its packages. What lies where, and how it looks, says the table
// "ShopLayout":
//
//     MainShop, chests, shop_chests, 2, FlexBoxView:ShopSectionFlexView, …, ShopItemGachaBannerView, …, gacha_weapon, …
//
// A shelf is a grid, a flow of cards of any size, or pages to leaf through. It is as high as what lies on it.

#include "Engine/UI/LayoutGroup.h"
#include "Game/Screens/ShopScreens/ShopItems.h"
#include "Kit/UIModule/ScreenPresenter.h"

namespace Game {

class IEventTimelineService;

struct ShopSectionModel final : MultiplePrefabsModel {
    explicit ShopSectionModel(const ShopSectionRecord& record) : SectionRecord(&record) {}
    const ShopSectionRecord* SectionRecord;
    bool HasPendingSizeChange = false; // something else lies on it now

    std::string_view PrefabName() const override { return SectionRecord->SectionTypeToPrefabView.second; }
    ItemPresenterType PresenterType() const override;
};

class ShopSectionView : public TViewMono {
public:
    Ref<Text> sectionTitle;
    Ref<Object> contentRoot;
    Ref<Image> awning;
    REFLECT(ShopSectionView, sectionTitle, contentRoot, awning)

    ThemeConfig themeConfig;
};
class ShopSectionGridView : public ShopSectionView {
public:
    Ref<Text> txtRefreshIn;
    REFLECT_DERIVED(ShopSectionGridView, ShopSectionView, txtRefreshIn)
};
class ShopSectionFlexView final : public ShopSectionGridView {
public:
    REFLECT_DERIVED(ShopSectionFlexView, ShopSectionGridView)
};
class ShopPageViewAdapter final : public MultiplePrefabsListAdapter<ShopItemModel, ShopItemCommonView> {};
class ShopSectionPageView final : public ShopSectionView {
public:
    Ref<Game::ShopPageViewAdapter> ShopPageViewAdapter;
    REFLECT_DERIVED(ShopSectionPageView, ShopSectionView, ShopPageViewAdapter)
};

class ShopSectionPresenter : public BaseUIItemPresenter<ShopSectionView, std::shared_ptr<ShopSectionModel>> {
public:
    ShopSectionPresenter(ShopManager& shop, IEventTimelineService& calendar) : shop(shop), calendar(calendar) {}
    void BindData(const std::shared_ptr<ShopSectionModel>& model) override;
    void RefreshContent();

protected:
    using Cards = std::vector<std::shared_ptr<ShopItemModel>>;
    virtual bool BindContent(const Cards& cards) = 0; // says whether the shelf may have another height now

private:
    Cards CardsOf(const ShopSectionRecord& section, bool& isTimed) const;

    ShopManager& shop;
    IEventTimelineService& calendar;
    std::shared_ptr<ShopSectionModel> model;
    bool isPrepared = false;
};
class ShopSectionGridPresenter final : public ShopSectionPresenter {
public:
    using ShopSectionPresenter::ShopSectionPresenter;

private:
    bool BindContent(const Cards& cards) override;
    void ShowRefreshIn(const Cards& cards);
    Subscription refreshDisposable;
};
using ShopSectionFlexPresenter = ShopSectionGridPresenter; // their templates arrange the cards
class ShopSectionPagePresenter final : public ShopSectionPresenter {
public:
    using ShopSectionPresenter::ShopSectionPresenter;

private:
    bool BindContent(const Cards& cards) override;
};

class ShopListSectionAdapter final : public MultiplePrefabsListAdapter<ShopSectionModel, ShopSectionView> {
public:
    void Update() override;
};
class ShopScreenView final : public BaseView {
public:
    Ref<Game::ShopListSectionAdapter> shopListSectionAdapter;
    Ref<Button> btnClose;
    REFLECT_DERIVED(ShopScreenView, BaseView, shopListSectionAdapter, btnClose)
};
class ShopScreenPresenter final : public BaseScreenPresenter<ShopScreenView> {
public:
    explicit ShopScreenPresenter(ShopManager& shop) : shop(shop) {}
    void OnViewReady() override;
    Task<> BindData() override;
    void RefreshView();

private:
    void RefreshSoon(); // once for all that happens in a frame

    ShopManager& shop;
    bool isInitialized = false;
    Subscription refreshing;
};

void InstallShopScreens(Container& project);

} // namespace Game
