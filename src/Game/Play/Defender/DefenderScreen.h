/*
 * Declares the view and presenter with which a stage is chosen and a run started. The presenter
 * keeps a sorted list of stages and two indices into it, which the paging, the rewards and the
 * start of the run all share. It also answers the common dungeon code's questions about which
 * screens, popups and camera target to use.
 */
#pragma once
// Entry screen of the Defender mode: choice of a stage, its rewards, and the key.

#include "Engine/Animation/SkeletonView.h"
#include "Engine/Animation/Tween.h"
#include "Game/Play/GameModes/GameModeScreens.h"

namespace Game {

class DefenderUserDataService;
class PoolSampler;
class UserDataManager;

class DefenderScreenView final : public BaseGameModeScreenView {
public:
    Ref<Button> btnClose, btnNextLeft, btnNextRight;
    Ref<Text> txtTitle;
    Ref<SkeletonView> hero;
    REFLECT_DERIVED(DefenderScreenView, BaseGameModeScreenView, btnClose, btnNextLeft, btnNextRight, txtTitle, hero)
};

class DefenderScreenPresenter final : public BaseGameModeScreenPresenter<DefenderScreenView, EGameMode::Defender> {
public:
    DefenderScreenPresenter(const GameModeServices& services, const DefenderBlueprint& defenders, PoolSampler& pools,
                            DefenderUserDataService& progress, const UserDataManager& user)
        : BaseGameModeScreenPresenter(services), defenders(defenders), pools(pools), progress(progress), user(user) {}
    void OnViewReady() override;
    Task<> BindData() override;

    const ScreenClass* TargetScreenMode() const override;
    const ScreenClass* TargetResultPopupMode() const override;
    const ScreenClass* TargetPausePopupMode() const override;
    std::shared_ptr<IScreenModel> CreatePausePopupModel(const OpenDungeonPauseSignal& pause) override;
    std::shared_ptr<ClaimRewardPopupModel> CreateResultPopupModel(const OpenDungeonResultPopupSignal& end) override;
    bool SkipTeleportOnBossClear() const override { return true; }
    Object* CameraFocusTarget() override; // the defended object

private:
    static constexpr float SlideDuration = 0.15f; // seconds, once out and once in

    bool EnterChallenge(bool isFirstTime) override;
    const DefenderStageRecord* DisplayedStage() const;
    void ChooseNewestStage();
    // The direction is the side to which the old number leaves: 1 for right, -1 for left. The new
    // number enters from the opposite side.
    void GoToStage(int index, float direction);
    void ShowNumber();
    void ShowStage();

    const DefenderBlueprint& defenders;
    PoolSampler& pools;
    DefenderUserDataService& progress;
    const UserDataManager& user;
    // Ascending by stage number; the records belong to the blueprint.
    std::vector<const DefenderStageRecord*> orderedStages;
    // Invariant: 0 <= displayedStageIndex <= maxNavigableIndex, and the latter is a valid index
    // unless the list is empty, when both are 0.
    int displayedStageIndex = 0, maxNavigableIndex = 0;
    // Kept so that GoToStage can end a slide still running before it starts another.
    Tween slide;
};

} // namespace Game
