/*
 * Builds the shop's sections from the layout and keeps them current. ShopScreenPresenter creates
 * the section models once and hands them to the list, whose presenters turn package rows into
 * cards. After a change of content a presenter only sets HasPendingSizeChange on its model;
 * ShopListSectionAdapter::Update picks that up and adjusts the height of the cell. Purchases and
 * ended events arrive as signals and are gathered into one refresh in the next frame.
 */
#include "Game/Screens/ShopScreens/ShopScreen.h"

#include "Engine/Async/Timers.h"
#include "Engine/Base/Log.h"
#include "Game/Data/Constants/LocalizeKeys.h"
#include "Game/Rules/EventTimeline/EventTimeline.h"
#include "Game/Rules/Services/DateTimeExtension.h"
#include "Game/Screens/ShopScreens/GachaRateInfoPopup.h"
#include "Game/Screens/ShopScreens/GachaReveal.h"
#include "Game/Screens/ShopScreens/OfferPopups.h"
#include "Kit/Utilities/ObjectPoolManager.h"

#include <ranges>

namespace Game {

// Every kind other than "PageView" gets the grid presenter, so "FlexBoxView" does too; the
// arrangement then comes from the prefab named by the pair's second part.
ItemPresenterType ShopSectionModel::PresenterType() const {
    const std::string& kind = SectionRecord->SectionTypeToPrefabView.first;
    return kind == "PageView" ? PresenterTypeOf<ShopSectionPagePresenter>()
                              : PresenterTypeOf<ShopSectionGridPresenter>();
}

// ---- Section

void ShopSectionPresenter::BindData(const std::shared_ptr<ShopSectionModel>& newModel) {
    // Compared before the model is replaced. Binding the same record again keeps the existing
    // cards, unless the last refresh failed or hid the section, which leaves isPrepared false.
    const bool isSame = isPrepared && model && model->SectionRecord == newModel->SectionRecord;
    model = newModel;
    const ShopSectionRecord& section = *model->SectionRecord;
    Localize(View->sectionTitle, DefaultTable, section.SectionName);
    if (View->themeConfig.IsEmpty()) View->themeConfig.Add(View->awning);
    View->themeConfig.ApplyTheme(section.SectionColorPalette);
    if (!isSame) RefreshContent();
}

// Rebuilds the cards and decides whether the section is visible. isPrepared is cleared first and
// set only at the end, so after an exception or a hidden result the next BindData tries again.
void ShopSectionPresenter::RefreshContent() {
    isPrepared = false;
    try {
        bool isTimed = false;
        const Cards cards = CardsOf(*model->SectionRecord, isTimed);
        // A section hides only if it has event packages and none of its cards can be shown now.
        // One without events stays visible, even when empty.
        const bool isShown = !isTimed || !cards.empty();
        View->Owner().SetActive(isShown);
        if (!isShown) {
            // Lets the adapter's Update collapse the cell, since this presenter doesn't set sizes
            // itself.
            model->HasPendingSizeChange = true;
            return;
        }
        // BindContent must stand on the left of the operator: the other way round, a timed section
        // would skip it and get no cards.
        model->HasPendingSizeChange = BindContent(cards) || isTimed; // a timed section may have been hidden
        isPrepared = true;
    } catch (const std::exception& error) {
        Log::Error("The shelf {0} stays as it is: {1}", model->SectionRecord->SectionId, error.what());
    }
}

// Sorts pointers to the rows, as the record itself is constant, and makes a card for each package
// that can be shown. Rows with equal order keep that of the table: orders 2, 1, 1 give the two 1s
// as listed, then the 2.
ShopSectionPresenter::Cards ShopSectionPresenter::CardsOf(const ShopSectionRecord& section, bool& isTimed) const {
    std::vector<const ShopPackageRecord*> rows;
    for (const ShopPackageRecord& row : section.PackageRecords) rows.push_back(&row);
    std::ranges::stable_sort(rows, {}, &ShopPackageRecord::ItemDisplayOrder);
    Cards cards;
    for (const ShopPackageRecord* row : rows) {
        const bool hasEvent = calendar.HasEvent(row->PackageId);
        // Noted before any row is skipped. Otherwise a section whose events are all over would
        // look untimed and remain as an empty shelf.
        isTimed |= hasEvent;
        const auto package = shop.QueryExchangePackage(row->PackageId);
        if (!package || !package->IsUnlocked || package->IsExpired()) continue;
        if (hasEvent && !calendar.IsDisplayable(row->PackageId)) continue;
        // A row's own value wins, and an empty one falls back to the common value. This works for
        // strings and palettes alike.
        auto otherwise = [](const auto& own, const auto& common) { return own.empty() ? common : own; };
        auto card = std::make_shared<ShopItemModel>();
        card->ExchangePackage = package;
        card->ViewName = otherwise(row->OverridePrefabView, section.SectionCommonPackagePrefabView);
        card->PackageIcon = otherwise(row->OverrideIcon, package->Record->PackageIcon);
        card->ColorPalette = otherwise(row->OverrideColorPalette, section.SectionCommonPackageColorPalette);
        card->TagDescription = row->TagDescription;
        card->TagIconAssetPath = row->TagIconAssetPath;
        cards.push_back(std::move(card));
    }
    return cards;
}

bool ShopSectionGridPresenter::BindContent(const Cards& cards) {
    refreshDisposable = {};
    Object& root = *View->contentRoot;
    // A copy of the list, because recycling a card may change the children of the root during the
    // loop.
    const std::vector<Object*> old(root.Children().begin(), root.Children().end());
    for (Object* card : std::views::reverse(old)) ObjectPoolManager::Instance().Recycle(card);
    for (const auto& model : cards)
        ObjectPoolManager::Instance().Spawn<ShopItemCommonView>(model->ViewName, &root).BindData(model);
    ShowRefreshIn(cards);
    return true;
}

// Shows when the first limited option refreshes, whether or not it can still be bought. Limited
// options with 6 and 2 hours left give 2 hours; without limited options the text is hidden. At
// zero the section is rebuilt, which also starts the next countdown.
void ShopSectionGridPresenter::ShowRefreshIn(const Cards& cards) {
    auto* view = dynamic_cast<ShopSectionGridView*>(View.Get());
    if (!view || !view->txtRefreshIn) return;
    constexpr TimeSpan never{std::numeric_limits<int64_t>::max()};
    TimeSpan shortest = never;
    for (const auto& card : cards) {
        for (PurchaseOptionData& option : card->ExchangePackage->PurchaseOptions) {
            option.IsAvailableToPurchase(); // updates its state: the period may have ended
            if (option.IsLimited()) shortest = std::min(shortest, option.RefreshIn());
        }
    }
    view->txtRefreshIn->Owner().SetActive(shortest != never);
    if (shortest == never) return;
    refreshDisposable =
        CountDown(*view->txtRefreshIn, shortest, Texts::ShopRefreshTimer, {}, [this] { RefreshContent(); });
}

bool ShopSectionPagePresenter::BindContent(const Cards& cards) {
    std::vector<std::shared_ptr<ShopItemModel>> pages;
    // Copied into the offer model because the pager needs a presenter type for each page, and the
    // plain ShopItemModel returns none.
    for (const auto& card : cards) pages.push_back(std::make_shared<ShopItemOfferModel>(*card));
    // A template of the wrong class makes this cast throw; RefreshContent catches and logs it.
    dynamic_cast<ShopSectionPageView&>(*View).ShopPageViewAdapter->InitItemAdapter(std::move(pages));
    return false;
}

// ---- Screen

void ShopListSectionAdapter::RefreshSections() {
    // The player can't scroll to hidden sections at the end of the list, so they get their height back. Cells that turn
    // out to be empty are hidden again.
    for (int i = static_cast<int>(Models().size()) - 1; i >= 0 && SizeOfItem(i) <= 0; --i) {
        // Only sections without a cell need this, since those with one are refreshed below. With
        // heights 300, -20, -20 the loop handles the last two and stops at the 300.
        if (!CellAt(i)) SetItemSize(i, Models()[i]->LastHeight);
    }
    for (auto* section : GetPresenters()) static_cast<ShopSectionPresenter*>(section)->RefreshContent();
}

void ShopListSectionAdapter::Update() {
    // The base class goes first, so that the loop sees the cells of this frame.
    MultiplePrefabsListAdapter::Update();
    for (int i = 0; i < static_cast<int>(Models().size()); ++i) {
        const ListCell* cell = CellAt(i); // a section that grows may push the next one out of view
        ShopSectionModel& model = *Models()[i];
        // The cell is tested first, so the flag of a section out of view survives until it has
        // one. The exchange clears it, and each change is measured once.
        if (!cell || !std::exchange(model.HasPendingSizeChange, false)) continue;
        const bool wasHidden = SizeOfItem(i) <= 0;
        if (!cell->Root->IsActive()) {
            // Skipped if the section was hidden before, or the negative size would replace the
            // real height.
            if (!wasHidden) model.LastHeight = SizeOfItem(i);
            // With a spacing of 20 the size becomes -20, and together with the gap of 20 the
            // section adds 0 to the list.
            SetItemSize(i, -Spacing); // a hidden section takes no space, nor does the gap below it
            continue;
        }
        if (wasHidden) SetItemSize(i, model.LastHeight); // the content of a pager doesn't set its height
        auto& rect = cell->Root->Require<RectTransform>();
        // Forces the layout now, because the height read next would otherwise still be that of the
        // old content.
        LayoutRebuilder::Rebuild(rect);
        SetItemSize(i, rect.Height());
    }
}

// A new view has an empty list, so the next BindData must fill it even if an earlier view was
// filled.
void ShopScreenPresenter::OnViewReady() { isInitialized = false; }

Task<> ShopScreenPresenter::BindData() {
    shop.FetchProducts();
    const ShopLayoutRecord* layout = shop.TryGetDefaultShopLayoutRecord();
    if (isInitialized) {
        // Back to the top only for a fresh opening; a player returning from another screen keeps
        // the scroll position.
        if (!IsOpened() && !IsReturning()) View->shopListSectionAdapter->ScrollTo(0);
        RefreshView();
    } else if (layout) {
        std::vector<std::shared_ptr<ShopSectionModel>> sections;
        for (const ShopSectionRecord& section : layout->Sections)
            sections.push_back(std::make_shared<ShopSectionModel>(section));
        std::ranges::stable_sort(sections, {}, [](auto& one) { return one->SectionRecord->SectionDisplayOrder; });
        View->shopListSectionAdapter->InitItemAdapter(std::move(sections));
        // Not reached without a layout, so the next BindData tries again.
        isInitialized = true;
    }
    subscriptions += Signals().Subscribe<ShopPurchasePackageSuccessSignal>([this] { RefreshSoon(); });
    subscriptions += Signals().Subscribe<RefreshShopSignal>([this] { RefreshSoon(); });
    return {};
}

void ShopScreenPresenter::RefreshSoon() {
    // Assigning replaces a refresh that is still waiting. A purchase and two ended events in one
    // frame therefore cause one refresh.
    refreshing = Timer::NextFrame([this] { RefreshView(); });
}

void ShopScreenPresenter::RefreshView() {
    // Also cancels a waiting refresh when BindData calls this directly.
    refreshing = {};
    View->shopListSectionAdapter->RefreshSections();
}

// Registers the shop's views and screens, and binds the services that each card receives in
// OnConstructed.
void InstallShopScreens(Container& project) {
    RegisterComponents<ShopListSectionAdapter, ShopPageViewAdapter, ShopScreenView, ShopSectionView,
                       ShopSectionFlexView, ShopSectionGridView, ShopSectionPageView>();
    RegisterScreens<ShopScreenPresenter>();
    RegisterGachaRateInfo();
    RegisterGachaReveal();
    RegisterOfferButtons();
    RegisterOfferPopups();
    RegisterShopItems();
    project.Bind<ShopCardServices>();
}

} // namespace Game
