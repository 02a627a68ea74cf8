#include "Game/Screens/HeroScreens/HeroScreens.h"

#include "Game/Screens/HeroScreens/HeroCards.h"
#include "Game/Screens/HeroScreens/HeroPanel.h"

namespace Game {

void RegisterHeroScreens() {
    RegisterComponents<BackPackHeroScaler, HeroAscendBonusAdapter, HeroAscendBonusItemView, HeroDetailScreenView,
                       HeroDetailTab, HeroItemListAdapter, HeroItemView, HeroOverviewView, HeroPassiveSkillView,
                       HeroRarityView, HeroStatAdapter, HeroStatItemView, HeroStatView, HeroUpgradeRequirementAdapter,
                       HeroUpgradeRequirementItemView, HeroView, PassiveSkillDetailAdapter, PassiveSkillDetailView>();
    RegisterScreens<HeroDetailScreenPresenter, HeroStatPresenter>();
}

} // namespace Game
