#pragma once
// The player has reached a new level: everything stands still for a moment, and he sees it.

#include "Engine/Animation/SkeletonView.h"
#include "Engine/UI/Button.h"
#include "Engine/UI/Image.h"
#include "Engine/UI/Text.h"
#include "Game/Data/Blueprints/Progression.h"
#include "Game/Data/Blueprints/Quests.h"
#include "Kit/UIModule/Lists/ListAdapter.h"
#include "Kit/UIModule/ScreenPresenter.h"

namespace Kit {
class ScreenManager;
}

namespace Foundation {
class ResourceBlueprint;
}

namespace Game {

class TooltipControllerView;
class UnlockManager;
class UserDataManager;

// Something that the level brings.
struct LevelUpBonusFeatureModel {
    Game::FeatureRecord FeatureRecord;
    bool IsFeature = false; // it stands for itself; others are so much more of something
    bool IsNew = false;     // and it is open now
    std::string FeatureValue;
    std::string Amount = "+1";
};
class LevelUpBonusFeatureItemView final : public TViewMono {
public:
    Ref<Button> btnShowInfo;
    Ref<Image> icon, bg;
    Ref<Text> amount, txtName;
    Ref<Object> statusObj; // marks what is new
    Name newFeatureBg = "card_rare", baseFeatureBg = "pack_card";
    REFLECT(LevelUpBonusFeatureItemView, btnShowInfo, icon, bg, amount, txtName, statusObj, newFeatureBg, baseFeatureBg)
};
class LevelUpBonusFeatureItemPresenter final
    : public BaseUIItemPresenter<LevelUpBonusFeatureItemView, LevelUpBonusFeatureModel> {
public:
    explicit LevelUpBonusFeatureItemPresenter(TooltipControllerView* tooltips) : tooltips(tooltips) {}
    void BindData(const LevelUpBonusFeatureModel& model) override;

private:
    TooltipControllerView* tooltips; // none outside the world
};
class LevelUpBonusFeatureAdapter final
    : public BasicGridAdapter<LevelUpBonusFeatureModel, LevelUpBonusFeatureItemView, LevelUpBonusFeatureItemPresenter> {
};

class PlayerLevelUpPopupView final : public BaseView {
public:
    Ref<Text> CurrentLevel, TapToContinueTxt, BonusFeaturesTxt;
    Ref<Game::LevelUpBonusFeatureAdapter> LevelUpBonusFeatureAdapter;
    Ref<SkeletonView> hero;
    REFLECT_DERIVED(PlayerLevelUpPopupView, BaseView, CurrentLevel, TapToContinueTxt, BonusFeaturesTxt,
                    LevelUpBonusFeatureAdapter, hero)
};

struct PlayerLevelUpPopupModel {
    int CurrentLevel = 0;
    int LevelBefore = 0; // below 1: the one before
    REFLECT(PlayerLevelUpPopupModel, CurrentLevel, LevelBefore)
};

class PlayerLevelUpPopupPresenter final : public BasePopupPresenter<PlayerLevelUpPopupView, PlayerLevelUpPopupModel> {
public:
    static constexpr PopupInfo Info{.Address = "PlayerLevelUpPopupView", .IsEnableBlur = false, .IsCelebration = true};

    PlayerLevelUpPopupPresenter(const UserDataManager& user, const UnlockManager& unlocks,
                                const PlayerLevelProgressionBlueprint& progress, const FeatureBlueprint& features,
                                const PlayerLevelAchievementBlueprint& levels, const ResourceBlueprint& resources)
        : user(user), unlocks(unlocks), progress(progress), features(features), levels(levels), resources(resources) {}
    Task<> BindData(const PlayerLevelUpPopupModel& model) override;
    void CloseView() override; // what it has brought flies to its place

private:
    std::vector<LevelUpBonusFeatureModel> BonusesOf(int level) const;
    std::vector<LevelUpBonusFeatureModel> MoneyOf(int levelBefore, int level) const;

    const UserDataManager& user;
    const UnlockManager& unlocks;
    const PlayerLevelProgressionBlueprint& progress;
    const FeatureBlueprint& features;
    const PlayerLevelAchievementBlueprint& levels;
    const ResourceBlueprint& resources;
};

// On what belongs to a feature: it is hidden until the player has that. What is shown in another place, such as a larger
// pack, has an empty object there, only to fly to.
class FeatureItemMono final : public Component {
public:
    std::string FeatureId;
    REFLECT(FeatureItemMono, FeatureId)

    void OnEnable() override;
};

void InstallPlayerLevel(Container& project);
void InstallPlayerLevelScene(Container& scene);
void AnnouncePlayerLevels(Container& scene); // by the popup; after InstallPlayerLevelScene

} // namespace Game
