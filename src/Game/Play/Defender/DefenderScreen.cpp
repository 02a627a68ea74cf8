/*
 * Lets the player page through the stages of the first Defender record and starts a run on the
 * displayed one. BindData sorts the stages, finds the newest open one and shows it; the arrows
 * then move displayedStageIndex between 0 and maxNavigableIndex. EnterChallenge hands the
 * displayed stage to the progress service and starts the dungeon. The remaining overrides supply
 * the screens, popup models and camera target that belong to this mode.
 */
#include "Game/Play/Defender/DefenderScreen.h"

#include "Foundation/EntityCore/EntityViews.h"
#include "Game/Data/Constants/LocalizeKeys.h"
#include "Game/Play/Defender/Components.h"
#include "Game/Play/Defender/DefenderModeScreen.h"
#include "Game/Play/Defender/DefenderPopups.h"
#include "Game/Play/Defender/Stages.h"
#include "Game/Rules/Services/PoolSampler.h"
#include "Game/Rules/UserData/ModeProgress.h"
#include "Game/Screens/ClaimReward/ResultPopups.h"
#include "Game/Screens/HeroScreens/HeroScreens.h"
#include "Game/World/WorldController/WayfarWorldController.h"

namespace Game {

// ---- Configuration of the mode

const ScreenClass* DefenderScreenPresenter::TargetScreenMode() const {
    return &ScreenClassOf<DefenderModeScreenPresenter>();
}
const ScreenClass* DefenderScreenPresenter::TargetResultPopupMode() const {
    return &ScreenClassOf<DefenderResultPopupPresenter>();
}
const ScreenClass* DefenderScreenPresenter::TargetPausePopupMode() const {
    return &ScreenClassOf<DefenderPausePopupPresenter>();
}

std::shared_ptr<IScreenModel> DefenderScreenPresenter::CreatePausePopupModel(const OpenDungeonPauseSignal& pause) {
    auto model = std::make_shared<DefenderPausePopupModel>();
    model->OnExit = pause.OnExit;
    return model;
}

std::shared_ptr<ClaimRewardPopupModel>
DefenderScreenPresenter::CreateResultPopupModel(const OpenDungeonResultPopupSignal& end) {
    auto result = std::make_shared<DefenderResultPopupModel>(end.Assets, end.OnClaimComplete);
    // The callback holds a plain pointer to this presenter, which therefore has to be alive when
    // the popup calls it. After an older stage the index stays where it is, so that stage is
    // entered again.
    result->OnNextFloor = [this] {
        if (displayedStageIndex == maxNavigableIndex) ChooseNewestStage(); // the first win has opened another one
        return EnterChallenge(false);
    };
    result->PackageId = PackageId();
    result->HasNextFloor = true;
    // A run entered without a key carries this on to the next one.
    result->NextFloorWithoutKey = EnteredWithoutKey();
    return result;
}

// Returns null while there is no world, or no defended object that is already linked to its view.
Object* DefenderScreenPresenter::CameraFocusTarget() {
    World* world = services.Worlds.WorldInstance();
    const Entity mill = world ? world->OnlyOne<Present<DefendObjectTag, GameObjectHybridLink>>() : Entity();
    return mill ? world->Get<GameObjectHybridLink>(mill).Value.Get() : nullptr;
}

bool DefenderScreenPresenter::EnterChallenge(bool isFirstTime) {
    const DefenderRecord* defender = DefenderStageUtility::FirstDefender(defenders);
    if (!defender) return false;
    const DefenderStageRecord* stage = DisplayedStage();
    // The stage number isn't part of the request below and travels through the progress service,
    // so it has to be set before Challenge. Without a stage the run is still requested, with an
    // empty reward pool.
    if (stage) progress.SetStageOverride(stage->Stage);
    return Challenge({.GameMode = EGameMode::Defender,
                      .DungeonSceneId = defender->DungeonSceneId,
                      .DungeonRoomBlueprintId = defender->DungeonRoomBlueprintId,
                      .RewardPoolId = stage ? stage->StageRewardPoolId : std::string(),
                      .IsRoomSwap = !isFirstTime});
}

const DefenderStageRecord* DefenderScreenPresenter::DisplayedStage() const {
    // Only the upper bound needs a check: ChooseNewestStage and GoToStage, which write the index,
    // keep it at 0 or above. An empty list gives null.
    const bool isThere = displayedStageIndex < static_cast<int>(orderedStages.size());
    return isThere ? orderedStages[displayedStageIndex] : nullptr;
}

// ---- Screen

void DefenderScreenPresenter::OnViewReady() {
    subscriptions += View->btnNextLeft->OnClick.Subscribe([this] { GoToStage(displayedStageIndex - 1, 1); });
    subscriptions += View->btnNextRight->OnClick.Subscribe([this] { GoToStage(displayedStageIndex + 1, -1); });
}

Task<> DefenderScreenPresenter::BindData() {
    const DefenderRecord* defender = DefenderStageUtility::FirstDefender(defenders);
    if (!defender) return {};
    orderedStages.clear();
    // The pointers refer to records inside the blueprint, so they hold only as long as its stages
    // stay in place.
    for (const auto& [key, stage] : defender->Stages) orderedStages.push_back(&stage);
    std::ranges::sort(orderedStages, {}, &DefenderStageRecord::Stage);
    // Needs the sorted list, and sets the index that ShowNumber and ShowStage read.
    ChooseNewestStage();
    ShowNumber();
    ShowStage();
    ShowSelectedHero(*View->hero, user);
    return BaseGameModeScreenPresenter::BindData();
}

void DefenderScreenPresenter::ChooseNewestStage() {
    const DefenderRecord* defender = DefenderStageUtility::FirstDefender(defenders);
    const int saved = defender ? progress.GetSavedStage(defender->DefenderId) : 0;
    const auto next = std::ranges::find(orderedStages, saved, &DefenderStageRecord::Stage);
    const int last = std::max(static_cast<int>(orderedStages.size()) - 1, 0);
    // With stages 1 to 5 and 3 saved, the index is 2. With 6 saved, the search ends at 5, past the
    // list, and is cut to 4. For an empty list both values are 0.
    maxNavigableIndex = std::min(static_cast<int>(next - orderedStages.begin()), last);
    displayedStageIndex = maxNavigableIndex;
}

void DefenderScreenPresenter::ShowNumber() {
    if (const DefenderStageRecord* stage = DisplayedStage())
        Localize(View->txtTitle, DefaultTable, Texts::DefenderStageFormat, stage->Stage);
}

void DefenderScreenPresenter::ShowStage() {
    View->btnNextLeft->Owner().SetActive(displayedStageIndex > 0);
    // Compares with the newest open stage and not with the end of the list, so locked stages can't
    // be reached.
    View->btnNextRight->Owner().SetActive(displayedStageIndex < maxNavigableIndex);
    const DefenderStageRecord* stage = DisplayedStage();
    const bool hasRewards = stage && !stage->StageRewardPoolId.empty();
    BindRewardList(hasRewards ? pools.SampleAllMaxValues(stage->StageRewardPoolId) : AssetList());
}

// Slides the old stage number out to one side, and the new one in from the other.
void DefenderScreenPresenter::GoToStage(int index, float direction) {
    if (index < 0 || index > maxNavigableIndex) return;
    // Has to come before rest is read: a title caught halfway through a slide would make its
    // passing position the new resting place.
    slide.Kill(true);
    displayedStageIndex = index;
    RectTransform& title = View->txtTitle->Owner().Require<RectTransform>();
    // With rest 0, width 400 and direction 1, the old number moves from 0 to 400 and the new one
    // from -400 to 0.
    const float rest = title.AnchoredPosition.x, away = title.Width() * direction;
    // The lambdas refer to the title component itself and not to a local copy, so they remain
    // usable after this function returns, as long as the component exists.
    auto move = [&title](float from, float to, Ease ease) {
        return Tween::Float(from, to, SlideDuration, [&title](float x) { title.AnchoredPosition.x = x; })
            .SetEase(ease)
            .SetOwner(Ref(&title));
    };
    slide = Sequence::Create()
                .Append(move(rest, away, Ease::InCubic))
                .AppendCallback([this] { ShowNumber(); })
                .Append(move(-away, rest, Ease::OutCubic));
    // Arrows and rewards change at once, while the number changes only between the two halves of
    // the slide.
    ShowStage();
}

} // namespace Game
