/*
 * Builds the popup around a list of milestones. Its presenter holds the player data and the level
 * progression by const reference, so it reads them without changing them. The popup's view carries
 * a list adapter, which ties each milestone model to a cell view and an item presenter. Whether a
 * level is reached, current or next travels in the model's two flags, so a cell needs nothing from
 * its neighbours.
 */
#pragma once
// List of all player levels and what each unlocks.

#include "Engine/UI/Button.h"
#include "Engine/UI/Text.h"
#include "Game/Data/Blueprints/Progression.h"
#include "Kit/UIModule/Lists/ListAdapter.h"
#include "Kit/UIModule/ScreenPresenter.h"

namespace Game {

class UserDataManager;

struct LevelBonusMilestoneModel {
    // Not owned: the record must outlive the models that point at it. Null until it is set.
    const PlayerLevelProgressRecord* Record = nullptr;
    int ProgressLevel = 0;
    bool IsCurrent = false, IsNext = false; // neither: already reached
};
class LevelBonusMilestoneItemView final : public TViewMono {
public:
    Ref<Object> previousObject, currentObj, nextObject;
    Ref<Text> previousTxt, currentTxt, nextTxt, level;
    REFLECT(LevelBonusMilestoneItemView, previousObject, currentObj, nextObject, previousTxt, currentTxt, nextTxt,
            level)
};
class LevelBonusMilestoneItemPresenter final
    : public BaseUIItemPresenter<LevelBonusMilestoneItemView, LevelBonusMilestoneModel> {
public:
    explicit LevelBonusMilestoneItemPresenter(const FeatureBlueprint& features) : features(features) {}
    void BindData(const LevelBonusMilestoneModel& model) override;

private:
    // Held by reference, so the blueprint must outlive the presenters of the cells.
    const FeatureBlueprint& features;
};
class LevelBonusMilestoneAdapter final
    : public BasicListAdapter<LevelBonusMilestoneModel, LevelBonusMilestoneItemView, LevelBonusMilestoneItemPresenter> {
};

class LevelBonusPopupView final : public BaseView {
public:
    Ref<LevelBonusMilestoneAdapter> levelBonusMilestoneAdapter;
    Ref<Button> btnClose;
    REFLECT_DERIVED(LevelBonusPopupView, BaseView, levelBonusMilestoneAdapter, btnClose)
};
class LevelBonusPopupPresenter final : public BasePopupPresenter<LevelBonusPopupView> {
public:
    static constexpr PopupInfo Info{.Address = "LevelBonusPopupView", .IsEnableBlur = false};

    LevelBonusPopupPresenter(const UserDataManager& user, const PlayerLevelProgressionBlueprint& levels)
        : user(user), levels(levels) {}
    Task<> BindData() override;

private:
    const UserDataManager& user;
    const PlayerLevelProgressionBlueprint& levels;
};

} // namespace Game
