#pragma once
// Level-up popup: rewards and newly unlocked features. The world is paused.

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

// A reward of the level.
struct LevelUpBonusFeatureModel {
    Game::FeatureRecord FeatureRecord;
    bool IsFeature = false; // a feature, shown by its name; others are an amount of something
    bool IsNew = false;     // unlocked by this level
    std::string FeatureValue;
    std::string Amount;
};
class LevelUpBonusFeatureItemView final : public TViewMono {
public:
    Ref<Button> btnShowInfo;
    Ref<Image> icon, bg;
    Ref<Text> amount, txtName;
    Ref<Object> statusObj; // marks new features
    Name newFeatureBg = "card_rare", baseFeatureBg = "pack_card";
    REFLECT(LevelUpBonusFeatureItemView, btnShowInfo, icon, bg, amount, txtName, statusObj, newFeatureBg, baseFeatureBg)
};
class LevelUpBonusFeatureItemPresenter final
    : public BaseUIItemPresenter<LevelUpBonusFeatureItemView, LevelUpBonusFeatureModel> {
public:
    explicit LevelUpBonusFeatureItemPresenter(TooltipControllerView* tooltips) : tooltips(tooltips) {}
    void BindData(const LevelUpBonusFeatureModel& model) override;

private:
    TooltipControllerView* tooltips; // null outside the play scene
};
class LevelUpBonusFeatureAdapter final
    : public BasicGridAdapter<LevelUpBonusFeatureModel, LevelUpBonusFeatureItemView, LevelUpBonusFeatureItemPresenter> {
public:
    bool IsTouchable() const override { return false; } // touches beside the tiles close the popup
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
    int LevelBefore = 0; // below 1: CurrentLevel - 1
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
    void CloseView() override; // also starts the flight of the rewards to their features

private:
    int GainOf(const PlayerProgressFeatureRecord& cap, int levelBefore) const;
    std::vector<LevelUpBonusFeatureModel> BonusesOf(int level, int levelBefore) const;
    std::vector<LevelUpBonusFeatureModel> MoneyOf(int levelBefore, int level) const;

    const UserDataManager& user;
    const UnlockManager& unlocks;
    const PlayerLevelProgressionBlueprint& progress;
    const FeatureBlueprint& features;
    const PlayerLevelAchievementBlueprint& levels;
    const ResourceBlueprint& resources;
};

// On an object that belongs to a feature: hides it until the feature is unlocked. Features without a button of their
// own, such as a larger backpack, have an empty object as flight target.
class FeatureItemMono final : public Component {
public:
    std::string FeatureId;
    REFLECT(FeatureItemMono, FeatureId)

    void OnConstructed(const UnlockManager& unlocks) { this->unlocks = &unlocks; }
    void OnEnable() override;

private:
    const UnlockManager* unlocks = nullptr;
};

void InstallPlayerLevel(Container& project);
void InstallPlayerLevelScene(Container& scene);
void AnnouncePlayerLevels(Container& scene); // opens the popup for each level-up; requires InstallPlayerLevelScene

} // namespace Game
