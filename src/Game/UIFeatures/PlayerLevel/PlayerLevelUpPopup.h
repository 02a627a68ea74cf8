/*
 * Declares the level-up popup, the items of its bonus list and the functions that install them.
 * The popup's model carries only the level; the presenter works out the bonuses from the
 * blueprints and gives them to the grid adapter, whose item presenter draws one model each.
 */
#pragma once
// The player has reached a new level: everything stands still for a moment, and he sees it.

#include "Engine/Animation/SkeletonView.h"
#include "Engine/UI/Image.h"
#include "Engine/UI/Text.h"
#include "Game/Blueprints/Progression.h"
#include "Kit/UIModule/Lists/ListAdapter.h"
#include "Kit/UIModule/ScreenPresenter.h"

namespace Kit {
class ScreenManager;
}

namespace Game {

class UserDataManager;

// Something that the level brings.
struct LevelUpBonusFeatureModel {
    // Not owned: it points at a record of the feature blueprint, which has to outlive this model.
    const Game::FeatureRecord* FeatureRecord = nullptr;
    bool IsFeature = false; // it has a name of its own; others are one more of something
    // The feature's own key if IsFeature is set; either way it is the argument for the localized
    // name.
    std::string FeatureValue;
};
class LevelUpBonusFeatureItemView final : public TViewMono {
public:
    Ref<Image> icon;
    Ref<Text> amount;
    REFLECT(LevelUpBonusFeatureItemView, icon, amount)
};
class LevelUpBonusFeatureItemPresenter final
    : public BaseUIItemPresenter<LevelUpBonusFeatureItemView, LevelUpBonusFeatureModel> {
public:
    void BindData(const LevelUpBonusFeatureModel& model) override;
};
class LevelUpBonusFeatureAdapter final
    : public BasicGridAdapter<LevelUpBonusFeatureModel, LevelUpBonusFeatureItemView, LevelUpBonusFeatureItemPresenter> {
};

class PlayerLevelUpPopupView final : public BaseView {
public:
    Ref<Text> CurrentLevel, TapToContinueTxt, BonusFeaturesTxt;
    // The member hides its type's name within the class, hence the namespace.
    Ref<Game::LevelUpBonusFeatureAdapter> LevelUpBonusFeatureAdapter;
    Ref<SkeletonView> hero;
    REFLECT_DERIVED(PlayerLevelUpPopupView, BaseView, CurrentLevel, TapToContinueTxt, BonusFeaturesTxt,
                    LevelUpBonusFeatureAdapter, hero)
};

struct PlayerLevelUpPopupModel {
    int CurrentLevel = 0;
    REFLECT(PlayerLevelUpPopupModel, CurrentLevel)
};

class PlayerLevelUpPopupPresenter final : public BasePopupPresenter<PlayerLevelUpPopupView, PlayerLevelUpPopupModel> {
public:
    static constexpr PopupInfo Info{.Address = "PlayerLevelUpPopupView", .IsEnableBlur = false};

    PlayerLevelUpPopupPresenter(const UserDataManager& user, const PlayerLevelProgressionBlueprint& progress,
                                const FeatureBlueprint& features)
        : user(user), progress(progress), features(features) {}
    Task<> BindData(const PlayerLevelUpPopupModel& model) override;

private:
    // The result points into features, so it must not be kept longer than that blueprint.
    std::vector<LevelUpBonusFeatureModel> BonusesOf(int level) const;

    // Held by reference, so all three must outlive the presenter.
    const UserDataManager& user;
    const PlayerLevelProgressionBlueprint& progress;
    const FeatureBlueprint& features;
};

void InstallPlayerLevel(Container& project);
void InstallPlayerLevelScene(Container& scene);
void AnnouncePlayerLevels(Container& scene); // by the popup; after InstallPlayerLevelScene

} // namespace Game
