#include "Game/Screens/HeroScreens/HeroScreens.h"

#include "Game/Screens/HeroScreens/RequirementRows.h"

namespace Game {

void InstallHeroScreens(Container&) {
    RegisterComponents<HeroUpgradeRequirementItemView, HeroUpgradeRequirementAdapter>();
}

} // namespace Game
