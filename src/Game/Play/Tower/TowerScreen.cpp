/*
 * Runs the tower from its entry screen: picks the next floor from the player's progress, starts
 * the fight and advances after a win. BindData fills the screen from the table and hands over to
 * ClimbTo, which scrolls the list, then counts the numbers up or down through ShowNumbers and
 * closes the clouds at the end. EnterChallenge serves both the first entry and the result popup's
 * way to the next floor. It passes tower and floor to the fight screen through the shared game
 * state.
 */
#include "Game/Play/Tower/TowerScreen.h"

#include "Engine/Async/Loop.h"
#include "Game/Data/Constants/LocalizeKeys.h"
#include "Game/Play/GameModes/EnemyPowerService.h"
#include "Game/Play/Tower/TowerModeScreen.h"
#include "Game/Rules/Services/PoolSampler.h"
#include "Game/Screens/ClaimReward/ResultPopups.h"
#include "Game/Screens/Widgets/TextAnimation.h"

namespace Game {

// ---- Floors

const TowerRecord* TowerScreenPresenter::Tower() const {
    return towers.begin() == towers.end() ? nullptr : &towers.begin()->second;
}

const TowerFloorRecord* TowerScreenPresenter::NextFloor() const {
    const TowerRecord* tower = Tower();
    if (!tower) return nullptr;
    // Floors are keyed by their number as text. Past the last floor there is no such key: with 20
    // floors and a current floor of 21 the result is null, which stops EnterChallenge and clears
    // HasNextFloor.
    auto floor = tower->Floors.find(std::to_string(progress.GetCurrentFloor(tower->TowerId)));
    return floor == tower->Floors.end() ? nullptr : &floor->second;
}

std::string TowerScreenPresenter::OverridePackageId() const {
    const TowerFloorRecord* floor = NextFloor();
    return floor ? floor->OverridePackageId : std::string();
}

bool TowerScreenPresenter::EnterChallenge(bool) {
    const TowerFloorRecord* floor = NextFloor();
    if (!floor) return false;
    // NextFloor gave a floor, so there is a tower and the pointer can't be null.
    const TowerRecord& tower = *Tower();
    // Stored before Challenge, because the fight screen reads both for its ribbon and floor text.
    playing.CurrentTowerId = tower.TowerId;
    playing.SetCurrentFloor(tower.TowerId, floor->Floor);
    // No room swap: the hero is moved to the start of each floor.
    return Challenge({.GameMode = EGameMode::Tower,
                      .DungeonSceneId = tower.DungeonSceneId,
                      .DungeonRoomBlueprintId = floor->DungeonRoomBlueprintId,
                      .RewardPoolId = floor->RewardPoolId});
}

// Refund first: the price of the key depends on the current floor.
void TowerScreenPresenter::OnRunCompleted() {
    RefundEntryKey();
    if (const TowerRecord* tower = Tower()) progress.AdvanceFloor(tower->TowerId);
}

const ScreenClass* TowerScreenPresenter::TargetScreenMode() const { return &ScreenClassOf<TowerModeScreenPresenter>(); }

const ScreenClass* TowerScreenPresenter::TargetResultPopupMode() const {
    return &ScreenClassOf<TowerResultPopupPresenter>();
}

std::shared_ptr<ClaimRewardPopupModel>
TowerScreenPresenter::CreateResultPopupModel(const OpenDungeonResultPopupSignal& end) {
    auto result = std::make_shared<TowerResultPopupModel>(end.Assets, end.OnClaimComplete);
    // Continuing from the popup takes the same way as an entry, with the floor looked up again at
    // the tap.
    result->OnNextFloor = [this] { return EnterChallenge(false); };
    result->PackageId = PackageId();
    result->HasNextFloor = NextFloor() != nullptr;
    result->NextFloorWithoutKey = EnteredWithoutKey();
    return result;
}

// ---- Screen

Task<> TowerScreenPresenter::BindData() {
    const TowerRecord* tower = Tower();
    if (!tower) return {};
    // The number of floors serves as the highest floor, which needs floors numbered from 1 without
    // gaps. With 20 floors and a next floor of 21, floor becomes 20, so ribbon and rewards stay
    // those of the last floor, and `next > highest` switches to the finished state.
    const int highest = static_cast<int>(tower->Floors.size()), next = progress.GetCurrentFloor(tower->TowerId);
    const int floor = std::min(next, highest);
    Localize(View->txtTitle, DefaultTable, tower->TowerId);
    View->ribbonImage->Sprite = IsEliteFloor(floor) ? View->eliteRibbonSprite : View->normalRibbonSprite;
    View->cloudContainer->Owner().SetActive(false);
    View->disableOnComingSoon->SetActive(next <= highest);
    View->allDone->SetActive(next > highest);
    auto row = tower->Floors.find(std::to_string(floor));
    BindRewardList(row == tower->Floors.end() ? AssetList() : pools.SampleAllMaxValues(row->second.RewardPoolId));

    std::vector<TowerFloorViewModel> floors;
    // If floor 10 is current and elite, rows 9, 10 and 11 get the elite picture. The finished
    // state applies to all rows at once.
    for (const auto& [number, record] : tower->Floors) {
        // The neighbours of an elite floor are drawn like it.
        floors.push_back({record.Floor, FindBossElementId(rooms, spawners, enemies, record.DungeonRoomBlueprintId),
                          IsEliteFloor(floor) && std::abs(record.Floor - floor) <= 1, next > highest});
    }
    // Highest floor first. ClimbTo computes positions from this order.
    std::ranges::sort(floors, std::greater(), &TowerFloorViewModel::Floor);
    View->floorAdapter->InitItemAdapter(std::move(floors));
    // The exchange hands over the floor displayed last time and remembers the new one in one step.
    // Binding doesn't wait for the scrolling.
    ClimbTo(floor, std::exchange(lastFloor, floor), next > highest).Forget();
    return BaseGameModeScreenPresenter::BindData();
}

// Ends a running ClimbTo at its wait, so it doesn't go on with a closed screen.
void TowerScreenPresenter::Dispose() { showing.Cancel(); }

// Scrolls from the floor that was displayed last time to the current one.
Task<> TowerScreenPresenter::ClimbTo(int floor, int from, bool isAllDone) {
    showing = {};
    const CancelToken token = showing.Token();
    const int count = View->floorAdapter->Count();
    if (count == 0) co_return;
    // Of 20 floors, floor 20 is at place 0, floor 17 at 3 and floor 1 at 19. The clamp keeps
    // numbers outside the list on its first or last row.
    auto placeOf = [count](int number) { return std::clamp(count - number, 0, count - 1); }; // the highest is first
    // Without an earlier floor the list starts at its goal and doesn't move.
    const int start = placeOf(from < 1 ? floor : from);
    // Once all floors are won the list rests one row below the top floor, or on the last row if
    // there is no other.
    const int end = isAllDone ? std::min(placeOf(floor) + 1, count - 1) : placeOf(floor);
    View->floorAdapter->ScrollTo(start, 1, 1);
    co_await NextFrame(token);
    // 0.3 seconds for a row, up to 1.2: two rows take 0.6, four or more take 1.2.
    const float seconds = std::min(static_cast<float>(std::abs(end - start)) * 0.3f, 1.2f);
    View->floorAdapter->SmoothScrollTo(end, seconds, 1, 1);
    ShowNumbers(floor);
    co_await DelayReal(seconds, token);
    View->cloudContainer->CloseIn();
}

void TowerScreenPresenter::ShowNumbers(int floor) {
    auto floorText = [](float value) { return Localized(Texts::TowerFloorFormat, std::lrint(value)); };
    TextAnimation::AnimateValue(floorTween, View->txtCurrentFloor, displayedFloor, static_cast<float>(floor), floorText,
                                true);

    // BindData has returned early without a tower, so Tower() is not null here. A floor without a
    // row shows a power of 0.
    auto row = Tower()->Floors.find(std::to_string(floor));
    const int power = row == Tower()->Floors.end() ? 0 : powers.CalculateBossPower(row->second.DungeonRoomBlueprintId);
    const std::string_view sign =
        IsEliteFloor(floor) ? "<size=55%><sprite name=\"boss\"></size>" : "<size=100%><sprite name=\"monster\"></size>";
    // The sign is a view of a literal, so it stays valid for as long as the tween calls this.
    auto powerText = [sign](float value) { return Format("{0} {1}", sign, std::lrint(value)); };
    // More power means a harder boss, hence red for an increase and green for a decrease.
    TextAnimation::AnimateValue(powerTween, View->txtPower, displayedPower, static_cast<float>(power), powerText, false,
                                {.Increase = {1, 0, 0, 1}, .Decrease = {0, 1, 0, 1}});

    // The power badge slides up to its place.
    badgeTween.Kill(true);
    RectTransform& badge = *View->powerRect;
    auto& visibility = badge.Owner().Require<CanvasGroup>();
    // The resting place is read when the tween is made. That is why the former tween is completed
    // first: taken in the middle of a slide, the place would be too low and the badge would stay
    // there.
    badgeTween = Tween::Float(1, 0, 0.8f,
                              [&badge, &visibility, place = badge.AnchoredPosition](float left) {
                                  // At the start left is 1: the badge is 100 units below its place
                                  // with an alpha of 4/9. At 0 it is in place and opaque.
                                  badge.AnchoredPosition = place - Vector2{0, 100 * left};
                                  visibility.Alpha = 1 - left * 5 / 9;
                              })
                     .SetEase(Ease::OutCubic)
                     .SetOwner(View->powerRect);
    badge.Owner().SetLocalScale({0.9f, 0.9f, 1});
    Tween::Scale(badge.Owner(), {1, 1, 1}, 0.8f).SetEase(Ease::OutBack);
}

void InstallTower(Container& project) {
    RegisterComponents<TowerClouds, TowerFloorAdapter, TowerFloorItemView, TowerModeScreenView, TowerScreenView>();
    RegisterScreens<TowerModeScreenPresenter>();
    RegisterGameModeScreen<TowerScreenPresenter>();
    // One state in the project's container, shared by the entry screen that writes it and the
    // fight screen that reads it.
    project.Bind<TowerGameState>();
}

} // namespace Game
