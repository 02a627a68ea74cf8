/*
 * Registers the components and screens of the hero pages at startup, and draws the selected hero
 * for others, as an animated figure or as a portrait. Both drawing functions look up the selected
 * hero at the time of the call and do not follow later changes of the selection.
 */
#include "Game/Screens/HeroScreens/HeroScreens.h"

#include "Game/Rules/UserData/UserDataManager.h"
#include "Game/Screens/HeroScreens/HeroCards.h"
#include "Game/Screens/HeroScreens/HeroPanel.h"

namespace Game {

void RegisterHeroScreens() {
    // Views and list adapters go here. A new one has to be added to the list; presenters are not
    // part of it, apart from the screens below.
    RegisterComponents<BackPackHeroScaler, HeroAscendBonusAdapter, HeroAscendBonusItemView, HeroDetailScreenView,
                       HeroDetailTab, HeroItemListAdapter, HeroItemView, HeroOverviewView, HeroPassiveSkillView,
                       HeroRarityView, HeroStatAdapter, HeroStatItemView, HeroStatView, HeroUpgradeRequirementAdapter,
                       HeroUpgradeRequirementItemView, HeroView, PassiveSkillDetailAdapter, PassiveSkillDetailView>();
    RegisterScreens<HeroDetailScreenPresenter, HeroStatPresenter>();
}

void ShowSelectedHero(SkeletonView& figure, const UserDataManager& user) {
    const std::string& address = user.GetCharacterRecord(user.GetSelectedCharacterId()).ModelAssetPath;
    // Waits for the skeleton to load, because the animation set next belongs to the new data.
    figure.SetData(Assets::Load<SkeletonData>(address).Wait());
    figure.Animation().Set(0, figure.StartAnimation, figure.StartLoops);
}

void ShowSelectedHero(Image& portrait, const UserDataManager& user) {
    // The suffix is joined to the avatar's name to ask for its round form.
    portrait.Sprite = user.GetCharacterRecord(user.GetSelectedCharacterId()).Avatar + "|round";
}

} // namespace Game
