#pragma once
// The player has reached a new level: everything stands still for a moment, and he sees it.

#include "Engine/Animation/SkeletonView.h"
#include "Engine/UI/Text.h"
#include "Kit/UIModule/ScreenPresenter.h"

namespace Kit {
class ScreenManager;
}

namespace Game {

class UserDataManager;

class PlayerLevelUpPopupView final : public BaseView {
public:
    Ref<Text> CurrentLevel, TapToContinueTxt, BonusFeaturesTxt;
    Ref<SkeletonView> hero;
    REFLECT_DERIVED(PlayerLevelUpPopupView, BaseView, CurrentLevel, TapToContinueTxt, BonusFeaturesTxt, hero)
};

struct PlayerLevelUpPopupModel {
    int CurrentLevel = 0;
    REFLECT(PlayerLevelUpPopupModel, CurrentLevel)
};

class PlayerLevelUpPopupPresenter final : public BasePopupPresenter<PlayerLevelUpPopupView, PlayerLevelUpPopupModel> {
public:
    static constexpr PopupInfo Info{.Address = "PlayerLevelUpPopupView", .IsEnableBlur = false};

    explicit PlayerLevelUpPopupPresenter(const UserDataManager& user) : user(user) {}
    Task<> BindData(const PlayerLevelUpPopupModel& model) override;

private:
    const UserDataManager& user;
};

void InstallPlayerLevel(Container& project);
void InstallPlayerLevelScene(Container& scene); // where he plays, and can see it

} // namespace Game
