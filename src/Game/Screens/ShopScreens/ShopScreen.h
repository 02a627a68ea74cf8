/*
 * Splits the shop screen into a screen presenter, a list adapter and one presenter per section.
 * Each ShopSectionModel names its prefab and its presenter, and it also carries size information
 * from that presenter back to the adapter. ShopSectionPresenter chooses the packages and the
 * visibility, while its subclasses only place the finished cards.
 */
#pragma once
// Shop screen: a list of sections, each with its packages. Layout from the table "ShopLayout":
//
//     MainShop, chests, shop_chests, 2, FlexBoxView:ShopSectionFlexView, …, ShopItemGachaBannerView, …, gacha_weapon, …
//
// A section is a grid, a flow layout or a pager. Its height follows from its content.

#include "Engine/UI/LayoutGroup.h"
#include "Game/Screens/ShopScreens/ShopItems.h"
#include "Kit/UIModule/ScreenPresenter.h"

namespace Game {

class IEventTimelineService;

struct ShopSectionModel final : MultiplePrefabsModel {
    explicit ShopSectionModel(const ShopSectionRecord& record) : SectionRecord(&record) {}
    // Not owned: the layout record must outlive the model. Presenters also compare this address to
    // recognise a section.
    const ShopSectionRecord* SectionRecord;
    // Set by the section's presenter and cleared by the adapter's Update, once the section has a
    // cell.
    bool HasPendingSizeChange = false; // its content has changed
    // Stays 0 until a section with a positive height is hidden for the first time.
    float LastHeight = 0;              // before the section was hidden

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
    // The type is qualified because the member bears the same name.
    Ref<Game::ShopPageViewAdapter> ShopPageViewAdapter;
    REFLECT_DERIVED(ShopSectionPageView, ShopSectionView, ShopPageViewAdapter)
};

class ShopSectionPresenter : public BaseUIItemPresenter<ShopSectionView, std::shared_ptr<ShopSectionModel>> {
public:
    ShopSectionPresenter(ShopManager& shop, IEventTimelineService& calendar) : shop(shop), calendar(calendar) {}
    void BindData(const std::shared_ptr<ShopSectionModel>& model) override;
    // Needs a model from an earlier BindData. Exceptions derived from std::exception are logged
    // here and don't reach the caller.
    void RefreshContent();

protected:
    using Cards = std::vector<std::shared_ptr<ShopItemModel>>;
    // Called with the section already active. It may throw, in which case the section counts as
    // not prepared.
    virtual bool BindContent(const Cards& cards) = 0; // returns true when the section's height may have changed

private:
    // Only ever sets isTimed to true, so the caller has to start it with false.
    Cards CardsOf(const ShopSectionRecord& section, bool& isTimed) const;

    ShopManager& shop;
    IEventTimelineService& calendar;
    std::shared_ptr<ShopSectionModel> model;
    // True only after a refresh that ended with visible content.
    bool isPrepared = false;
};
class ShopSectionGridPresenter final : public ShopSectionPresenter {
public:
    using ShopSectionPresenter::ShopSectionPresenter;

private:
    bool BindContent(const Cards& cards) override;
    void ShowRefreshIn(const Cards& cards);
    // Its callback uses this presenter, so the countdown must not outlive it; as a member it ends
    // with it.
    Subscription refreshDisposable;
};
using ShopSectionFlexPresenter = ShopSectionGridPresenter; // the template arranges the cards
class ShopSectionPagePresenter final : public ShopSectionPresenter {
public:
    using ShopSectionPresenter::ShopSectionPresenter;

private:
    bool BindContent(const Cards& cards) override;
};

class ShopListSectionAdapter final : public MultiplePrefabsListAdapter<ShopSectionModel, ShopSectionView> {
public:
    // Refreshes the content of the sections that have presenters; their sizes follow in the next
    // Update.
    void RefreshSections();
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
    void RefreshSoon(); // once for all changes of a frame

    ShopManager& shop;
    // Whether the current view's list has been filled with sections.
    bool isInitialized = false;
    // Holds at most one waiting refresh.
    Subscription refreshing;
};

void InstallShopScreens(Container& project);

} // namespace Game
