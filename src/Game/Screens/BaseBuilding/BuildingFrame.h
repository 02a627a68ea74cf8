#pragma once
// What the popups of all houses share: the way out, tabs that switch between pages, and the house's own picture on top.
//
//     class ForgeView final : public FunctionBuildingView { … Ref<HeaderBuildingView> headerBuildingView; … };
//     class ForgePresenter final : public FunctionBuildingPresenter<ForgeView, BuildingPlotModel> {
//     public:
//         Task<> BindData(const BuildingPlotModel& plot) override {
//             BindFrame(plot);
//             ShowPart(header, *View->headerBuildingView, {"Smelting_Building", 2});
//             return {};
//         }
//
//     private:
//         std::shared_ptr<HeaderBuildingPresenter> header;
//     };
//
// A house with several pages overrides CreateNavigationBarModel, and names its tabs in its template:
//
//     buildingNavigationBarView  BuildingNavigationBarView footerTabs=tabBuilding,tabWorker

#include "Engine/UI/Button.h"
#include "Engine/UI/Image.h"
#include "Engine/UI/Text.h"
#include "Game/Data/Blueprints/Town.h"
#include "Kit/UIModule/ItemPresenter.h"
#include "Kit/UIModule/ScreenPresenter.h"
#include "Kit/Utilities/InjectionUtils.h"

namespace Game {

// ---- The way out, and the tabs

enum class BuildingFooterTabKey { None, Back, Building, Worker, ItemSalvager, StarUpgrade, RarityUpgrade };
REFLECT_ENUM(BuildingFooterTabKey, None, Back, Building, Worker, ItemSalvager, StarUpgrade, RarityUpgrade)

class BuildingFooterTabView final : public TViewMono {
public:
    BuildingFooterTabKey tabKey = BuildingFooterTabKey::None;
    bool selectedByDefault = false;
    bool selectOnClick = true; // otherwise it only tells that it was tapped
    Ref<Object> selectedBackground, unselectedBackground;
    Ref<Button> changeTabButton;
    Ref<RectTransform> icon;
    float selectedScale = 1.28f;
    Vector2 offset; // of the icon, while it is selected
    REFLECT(BuildingFooterTabView, tabKey, selectedByDefault, selectOnClick, selectedBackground, unselectedBackground,
            changeTabButton, icon, selectedScale, offset)

    void Show(bool isSelected);
};

class BuildingNavigationBarView final : public TViewMono {
public:
    Ref<Button> exitButton;
    std::vector<Ref<BuildingFooterTabView>> footerTabs; // in their order; all others below the bar are hidden
    REFLECT(BuildingNavigationBarView, exitButton, footerTabs)
};
struct BuildingNavigationBarModel {
    std::function<void()> ExitView;
    BuildingFooterTabKey SelectedFooterTabKey = BuildingFooterTabKey::None; // None: the view's own choice
    std::function<void(BuildingFooterTabKey)> OnFooterTabSelected{};
};
class BuildingNavigationBarPresenter final
    : public BaseUIItemPresenter<BuildingNavigationBarView, BuildingNavigationBarModel> {
public:
    void BindData(const BuildingNavigationBarModel& model) override;
    // False when there is no such tab.
    bool SelectFooterTab(BuildingFooterTabKey key, bool isTold);

private:
    void FindTabs();
    BuildingFooterTabKey ResolveSelectedFooterTabKey(BuildingFooterTabKey wanted) const;
    void Select(BuildingFooterTabKey key);

    std::vector<BuildingFooterTabView*> activeFooterTabs;
    std::function<void(BuildingFooterTabKey)> onSelected;
};

// ---- The house itself

struct HeaderBuildingModel {
    std::string BuildingId;
    int Level = 0;       // 0: it is yet to be built
    bool IsSite = false; // people are at work on it
};
class HeaderBuildingView final : public TViewMono {
public:
    Ref<Button> infoButton;
    Ref<Text> buildingName;
    Ref<Image> picture;
    Ref<Object> scaffold;
    REFLECT(HeaderBuildingView, infoButton, buildingName, picture, scaffold)
};
class HeaderBuildingPresenter final : public BaseUIItemPresenter<HeaderBuildingView, HeaderBuildingModel> {
public:
    HeaderBuildingPresenter(const BuildingBlueprint& buildings, ScreenManager& screens)
        : buildings(buildings), screens(screens) {}
    void BindData(const HeaderBuildingModel& model) override;

private:
    const BuildingBlueprint& buildings;
    ScreenManager& screens;
};

// Fills a part of a popup. Its presenter is made when it is first needed.
template<class TPresenter, class TView, class... TModel>
void ShowPart(std::shared_ptr<TPresenter>& part, TView& view, const TModel&... model) {
    if (!part) part = InjectionUtils::GetCurrentContainer().Create<TPresenter>();
    part->SetView(view);
    part->Show(model...);
}

// ---- The popup

// A plot of a town: what most of these popups are opened for.
struct BuildingPlotModel {
    std::string townId;
    int buildingSlotIndex = 0;
    REFLECT(BuildingPlotModel, townId, buildingSlotIndex)
};

class FunctionBuildingView : public BaseView {
public:
    Ref<BuildingNavigationBarView> buildingNavigationBarView;
    REFLECT_DERIVED(FunctionBuildingView, BaseView, buildingNavigationBarView)
};

// Its buttons make room for the house. It comes back when the last popup has closed.
void CloseMainScreen(const ScreenManager& screens);

template<std::derived_from<FunctionBuildingView> TView, class TModel> class FunctionBuildingPresenter
    : public BasePopupPresenter<TView, TModel> {
public:
    static constexpr PopupInfo Info{.Address = TypeName<TView>(), .IsEnableBlur = false};

protected:
    // Comes first in BindData.
    void BindFrame(const TModel& model) {
        if (this->View->buildingNavigationBarView)
            ShowPart(navigationBar, *this->View->buildingNavigationBarView, CreateNavigationBarModel(model));
        CloseMainScreen(this->Screens());
    }
    // He comes in. Otherwise he has been here before, and finds the page that he has left.
    bool IsEntered() const { return !this->IsOpened() && !this->IsReturning(); }
    virtual BuildingNavigationBarModel CreateNavigationBarModel(const TModel&) {
        return {[this] { this->CloseView(); }};
    }

private:
    std::shared_ptr<BuildingNavigationBarPresenter> navigationBar;
};

void RegisterBaseBuilding();

} // namespace Game
