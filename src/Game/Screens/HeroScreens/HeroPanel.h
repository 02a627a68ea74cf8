/*
 * A panel presenter owns one presenter for each of its three parts and switches between the two
 * lower pages, while the figure stays. The popup's presenter owns a panel and passes its model
 * through unchanged, so the same panel works in either place. Children come from the container and
 * exist only once the view is ready.
 */
#pragma once
// Hero details: his figure above, stats and passive skills below. Shown as a tab of the inventory screen and as a
// popup:
//
//     screens.OpenScreen<HeroDetailScreenPresenter>(HeroModel{"Luna"}).Forget();

#include "Game/Screens/HeroScreens/HeroDetail.h"
#include "Game/Screens/HeroScreens/HeroOverview.h"
#include "Game/Screens/HeroScreens/HeroStats.h"

namespace Game {

struct HeroModel {
    std::string HeroId;
    // Handed to the figure's presenter and kept across refreshes; the two pages below do not
    // receive it.
    bool IsOpenFromInventory = false;
    REFLECT(HeroModel, HeroId, IsOpenFromInventory)
};
class HeroView final : public TViewMono {
public:
    Ref<HeroDetailTab> heroDetailView;
    Ref<HeroOverviewView> heroOverviewView;
    Ref<HeroPassiveSkillView> heroPassiveSkillView;
    // Each tab button shows its own page and hides the other. Their images are swapped between the
    // two sprites below.
    Ref<Button> overViewTab, passiveSkillTab;
    // Turned off by opening the skills page or by changing to another hero.
    Ref<Object> news; // notice badge: the last promotion unlocked a passive skill
    Name selectedTabSprite = "tab_on", unselectedTabSprite = "tab_off";
    REFLECT(HeroView, heroDetailView, heroOverviewView, heroPassiveSkillView, overViewTab, passiveSkillTab, news,
            selectedTabSprite, unselectedTabSprite)
};
class HeroPresenter final : public BaseUIItemPresenter<HeroView, HeroModel> {
public:
    HeroPresenter(Container& container, const CharacterBlueprint& characters, const UserDataManager& user)
        : container(container), characters(characters), user(user) {}
    void BindData(const HeroModel& model) override;
    void Dispose() override;

protected:
    void OnViewReady() override;

private:
    // Const because only objects of the view change; the presenter does not remember which page is
    // open, and every bind returns to the overview.
    void ShowPage(bool isOverview) const;

    Container& container;
    const CharacterBlueprint& characters;
    const UserDataManager& user;
    // Empty until OnViewReady, which must therefore run before the first bind or Dispose.
    std::shared_ptr<HeroDetailPresenter> detail;
    std::shared_ptr<HeroOverviewPresenter> overview;
    std::shared_ptr<HeroPassiveSkillPresenter> gifts;
};

class HeroDetailScreenView final : public BaseView {
public:
    Ref<Button> closeButton;
    Ref<HeroView> heroView;
    REFLECT_DERIVED(HeroDetailScreenView, BaseView, closeButton, heroView)
};
class HeroDetailScreenPresenter final : public BasePopupPresenter<HeroDetailScreenView, HeroModel> {
public:
    static constexpr PopupInfo Info{.Address = "HeroDetailView", .IsEnableBlur = false};
    explicit HeroDetailScreenPresenter(Container& container) : container(container) {}
    void OnViewReady() override;
    Task<> BindData(const HeroModel& model) override;
    // Passes the end of the popup on to the panel, which disposes its three children.
    void Dispose() override { panel->Dispose(); }

private:
    Container& container;
    // Created in OnViewReady and bound anew with each model the popup receives.
    std::shared_ptr<HeroPresenter> panel;
};

} // namespace Game
