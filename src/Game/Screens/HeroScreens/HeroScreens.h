#pragma once
// Installs the hero screens: details as popup and as tab of the inventory, and the hero cards. Other screens use
// ShowSelectedHero for their pictures of the hero.

#include "Engine/Animation/SkeletonView.h"
#include "Engine/Inject/Container.h"
#include "Engine/UI/Image.h"

namespace Game {

class UserDataManager;

void RegisterHeroScreens();

// Replaces the figure by the selected hero, who plays its StartAnimation.
void ShowSelectedHero(SkeletonView& figure, const UserDataManager& user);
// Shows the selected hero's round portrait.
void ShowSelectedHero(Image& portrait, const UserDataManager& user);

} // namespace Game
