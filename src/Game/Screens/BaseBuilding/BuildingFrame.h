#pragma once
// Base view and presenter of all building popups: close button, tabs, header with the building's picture.
//
//     class ForgeView final : public FunctionBuildingView { … Ref<HeaderBuildingView> headerBuildingView; … };
//     class ForgePresenter final : public FunctionBuildingPresenter<ForgeView, BuildingPlotModel> {
//     public:
//         Task<> BindData(const BuildingPlotModel& plot) override {
//             BindFrame(plot);
//             ShowPart(header, *View->headerBuildingView, HeaderBuildingModel{"Smelting_Building", 2});
//             return {};
//         }
//
//     private:
//         std::shared_ptr<HeaderBuildingPresenter> header;
//     };
//
// A building with several tabs overrides CreateNavigationBarModel, and lists them in its template:
//
//     buildingNavigationBarView  BuildingNavigationBarView footerTabs=tabBuilding,tabWorker

#include "Engine/UI/Button.h"
#include "Engine/UI/Image.h"
#include "Engine/UI/Text.h"
#include "Game/Data/Blueprints/Town.h"
#include "Kit/UIModule/ItemPresenter.h"
#include "Kit/UIModule/ScreenPresenter.h"

namespace Game {

// ---- Close button and tabs

enum class BuildingFooterTabKey { None, Back, Building, Worker, ItemSalvager, StarUpgrade, RarityUpgrade };
REFLECT_ENUM(BuildingFooterTabKey, None, Back, Building, Worker, ItemSalvager, StarUpgrade, RarityUpgrade)

class BuildingFooterTabView final : public TViewMono {
public:
    BuildingFooterTabKey tabKey = BuildingFooterTabKey::None;
    bool selectedByDefault = false;
    bool selectOnClick = true; // false: a tap only calls OnFooterTabSelected
    Ref<Object> selectedBackground, unselectedBackground;
    Ref<Button> changeTabButton;
    Ref<RectTransform> icon;
    float selectedScale = 1.28f;
    Vector2 offset; // of the icon while the tab is selected
    REFLECT(BuildingFooterTabView, tabKey, selectedByDefault, selectOnClick, selectedBackground, unselectedBackground,
            changeTabButton, icon, selectedScale, offset)

    void Show(bool isSelected);
};

class BuildingNavigationBarView final : public TViewMono {
public:
    Ref<Button> exitButton;
    std::vector<Ref<BuildingFooterTabView>> footerTabs; // in display order; all other tabs below the bar are hidden
    REFLECT(BuildingNavigationBarView, exitButton, footerTabs)
};
struct BuildingNavigationBarModel {
    std::function<void()> ExitView;
    BuildingFooterTabKey SelectedFooterTabKey = BuildingFooterTabKey::None; // None: the view's default tab
    std::function<void(BuildingFooterTabKey)> OnFooterTabSelected{};
};
class BuildingNavigationBarPresenter final
    : public BaseUIItemPresenter<BuildingNavigationBarView, BuildingNavigationBarModel> {
public:
    void BindData(const BuildingNavigationBarModel& model) override;
    // Returns false when there is no such tab. With `isTold`, OnFooterTabSelected is called.
    bool SelectFooterTab(BuildingFooterTabKey key, bool isTold);

private:
    void FindTabs();
    BuildingFooterTabKey ResolveSelectedFooterTabKey(BuildingFooterTabKey wanted) const;
    void Select(BuildingFooterTabKey key);

    std::vector<BuildingFooterTabView*> activeFooterTabs;
    std::function<void(BuildingFooterTabKey)> onSelected;
};

// ---- Header

struct HeaderBuildingModel {
    std::string BuildingId;
    int Level = 0;       // 0: not built yet
    bool IsSite = false; // under construction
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

// Shows a part of a list cell or tab; its presenter is created on first use.
template<class TPresenter, class TView, class... TModel>
void ShowPart(Container& services, std::shared_ptr<TPresenter>& part, TView& view, const TModel&... model) {
    if (!part) part = services.Create<TPresenter>();
    part->SetView(view);
    part->Show(model...);
}

// ---- Popup

// A building slot of a town: the model of most building popups.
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

// Hides the main screen so that the building can be seen. It returns when the last popup has closed.
void CloseMainScreen(const ScreenManager& screens);

template<std::derived_from<FunctionBuildingView> TView, class TModel> class FunctionBuildingPresenter
    : public BasePopupPresenter<TView, TModel> {
public:
    static constexpr PopupInfo Info{.Address = TypeName<TView>(), .IsEnableBlur = false};

protected:
    // Call this first in BindData.
    void BindFrame(const TModel& model) {
        if (this->View->buildingNavigationBarView)
            ShowPart(navigationBar, *this->View->buildingNavigationBarView, CreateNavigationBarModel(model));
        CloseMainScreen(this->Screens());
    }
    // Shows a part of the popup; its presenter is created on first use.
    template<class P, class TPart, class... TPartModel>
    void ShowPart(std::shared_ptr<P>& part, TPart& view, const TPartModel&... model) {
        if (!part) part = this->template CreatePart<P>();
        part->SetView(view);
        part->Show(model...);
    }
    // True when the popup was opened anew, false when it returns from behind another one.
    bool IsEntered() const { return !this->IsOpened() && !this->IsReturning(); }
    virtual BuildingNavigationBarModel CreateNavigationBarModel(const TModel&) {
        return {[this] { this->CloseView(); }};
    }

private:
    std::shared_ptr<BuildingNavigationBarPresenter> navigationBar;
};

void RegisterBaseBuilding();

} // namespace Game
