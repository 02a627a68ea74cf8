/*
 * One panel joins three presenters, for the figure, the overview and the passive skills, and binds
 * them all to the same hero. The figure and the overview get a callback that shows the whole panel
 * again, for the same or another hero, so a change in one part reaches the others. The popup
 * merely hosts such a panel.
 */
#include "Game/Screens/HeroScreens/HeroPanel.h"

#include "Engine/UI/EventSystem.h"
#include "Game/Rules/UserData/UserDataManager.h"

namespace Game {

// The children are created once and given their views here; BindData and Dispose rely on them.
void HeroPresenter::OnViewReady() {
    detail = container.Create<HeroDetailPresenter>();
    detail->SetView(*View->heroDetailView);
    overview = container.Create<HeroOverviewPresenter>();
    overview->SetView(*View->heroOverviewView);
    gifts = container.Create<HeroPassiveSkillPresenter>();
    gifts->SetView(*View->heroPassiveSkillView);
    subscriptions += View->overViewTab->OnClick.Subscribe([this] { ShowPage(true); });
    subscriptions += View->passiveSkillTab->OnClick.Subscribe([this] { ShowPage(false); });
}

void HeroPresenter::BindData(const HeroModel& model) {
    // The model is captured by value, as the children keep this callback after BindData has
    // returned. The badge survives a refresh of the same hero, since a promotion sets it just
    // before refreshing, but it must not carry over to another hero.
    const auto refresh = [this, model](const std::string& heroId) {
        if (heroId != model.HeroId) View->news->SetActive(false);
        Show({heroId, model.IsOpenFromInventory});
    };
    ShowPage(true);
    detail->Show({model.HeroId, model.IsOpenFromInventory, refresh});
    overview->Show({model.HeroId, refresh, [this, id = model.HeroId] {
                        detail->Cheer();
                        // Runs after the levels were gained, so the hero is owned and CurrentLevel
                        // is already the new one.
                        if (characters.GetDataById(id).IsPassiveAcquireLevel(user.GetCharacter(id)->CurrentLevel))
                            View->news->SetActive(true);
                    }});
    gifts->Show({model.HeroId});
}

// The panel created the children, so it has to dispose them too; for the overview this stops a
// pending promotion.
void HeroPresenter::Dispose() {
    BaseUIItemPresenter::Dispose();
    detail->Dispose();
    overview->Dispose();
    gifts->Dispose();
}

void HeroPresenter::ShowPage(bool isOverview) const {
    View->heroOverviewView->Owner().SetActive(isOverview);
    View->heroPassiveSkillView->Owner().SetActive(!isOverview);
    View->overViewTab->Owner().Get<Image>()->Sprite = isOverview ? View->selectedTabSprite : View->unselectedTabSprite;
    View->passiveSkillTab->Owner().Get<Image>()->Sprite =
        isOverview ? View->unselectedTabSprite : View->selectedTabSprite;
    // Opening the skills page counts as having seen the news.
    if (!isOverview) View->news->SetActive(false);
}

// ---- Popup

void HeroDetailScreenPresenter::OnViewReady() {
    panel = container.Create<HeroPresenter>();
    panel->SetView(*View->heroView);
}

Task<> HeroDetailScreenPresenter::BindData(const HeroModel& model) {
    // Nothing has to be awaited, so the work is done directly and an empty task returned.
    panel->Show(model);
    EventSystem::Current().IgnoreDoubleTap(); // the button that promotes can lie where the hero was tapped
    return {};
}

} // namespace Game
