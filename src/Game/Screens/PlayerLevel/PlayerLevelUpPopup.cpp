/*
 * Shows what a level-up brought, and lets the reward icons fly to their places on the screen when
 * the popup closes. The announcer turns each PlayerLevelUpSignal into a queued popup. BindData
 * joins the features of the new level and the summed currencies into one grid, and CloseView goes
 * through the same grid to find a FeatureItemMono for each tile. The tweens are set to unscaled
 * time, so they run on while game time stands still.
 */
#include "Game/Screens/PlayerLevel/PlayerLevelUpPopup.h"

#include "Engine/Animation/Tween.h"
#include "Engine/UI/Groups.h"
#include "Foundation/ToolsCollection/Wallet.h"
#include "Game/Data/Constants/LocalizeKeys.h"
#include "Game/Rules/Services/Signals.h"
#include "Game/Rules/Services/TooltipControllerView.h"
#include "Game/Rules/Sound/GameSoundServices.h"
#include "Game/Rules/UserData/UnlockManager.h"
#include "Game/Screens/HeroScreens/HeroScreens.h"
#include "Game/Screens/PlayerLevel/PlayerProgressionManager.h"
#include "Game/Screens/Widgets/Widgets.h"
#include "Kit/Localization/TextLocalizer.h"
#include "Kit/UIModule/DeferredActions.h"
#include "Kit/UIModule/RootUICanvas.h"
#include "Kit/UIModule/SceneDirector.h"
#include "Kit/Utilities/Extensions.h"

namespace Game {

// A feature puts its name, centred, into the amount text and hides txtName. Other rewards show the
// name of their kind in txtName and the amount at the right.
void LevelUpBonusFeatureItemPresenter::BindData(const LevelUpBonusFeatureModel& model) {
    const FeatureRecord& feature = model.FeatureRecord;
    View->icon->Sprite = feature.IconPath;
    View->bg->Sprite = model.IsFeature ? View->newFeatureBg : View->baseFeatureBg;
    View->statusObj->SetActive(model.IsNew);
    View->amount->Align = model.IsFeature ? ETextAlign::Center : ETextAlign::Right;
    View->txtName->Owner().SetActive(!model.IsFeature);
    Localize(model.IsFeature ? View->amount : View->txtName, DefaultTable, feature.FeatureName);
    if (!model.IsFeature) SetLocalizedText(View->amount, model.Amount);
    subscriptions += View->btnShowInfo->OnClick.Subscribe([this, model] {
        if (tooltips)
            tooltips->ShowToolTip({DefaultTable, model.FeatureRecord.TooltipDes}, View->Owner(),
                                  TooltipPositionType::Auto, true, {TextArgument(model.FeatureValue)});
    });
}

// By how much a cap has risen since `levelBefore`; the table has the caps themselves.
int PlayerLevelUpPopupPresenter::GainOf(const PlayerProgressFeatureRecord& cap, int levelBefore) const {
    auto numberOf = [](const PlayerProgressFeatureRecord& feature) {
        // Text that is not a number counts as 0.
        return ParseInt(feature.FeatureValue).value_or(0);
    };
    // Not every level lists every cap, so the search goes down to the nearest level that does.
    // With a new cap of 30, levelBefore 4, no entry at level 4 and 20 at level 3, the gain is 30 -
    // 20 = 10.
    for (int level = levelBefore; level > 0; --level) {
        const PlayerLevelProgressRecord* row = progress.TryGetValue(Format("Level_{0}", level));
        if (!row) continue;
        const auto known = std::ranges::find(row->Features, cap.FeatureType, &PlayerProgressFeatureRecord::FeatureType);
        if (known != row->Features.end()) return numberOf(cap) - numberOf(*known);
    }
    // No earlier level lists this cap, so its whole value is the gain.
    return numberOf(cap);
}

std::vector<LevelUpBonusFeatureModel> PlayerLevelUpPopupPresenter::BonusesOf(int level, int levelBefore) const {
    std::vector<LevelUpBonusFeatureModel> bonuses;
    const PlayerLevelProgressRecord* row = progress.TryGetValue(Format("Level_{0}", level));
    if (!row) return bonuses;
    for (const PlayerProgressFeatureRecord& feature : row->Features) {
        // The value is tried first, as the id of a feature that gets unlocked. Otherwise the type
        // names the kind of reward and the value is its amount. An entry that matches neither gets
        // no tile.
        if (const FeatureRecord* named = features.TryGetValue(feature.FeatureValue)) {
            bonuses.push_back({*named, true, unlocks.IsFeatureUnlocked(named->Id), feature.FeatureValue});
        } else if (const FeatureRecord* kind = features.TryGetValue(feature.FeatureType)) {
            bonuses.push_back(
                {*kind, false, false, feature.FeatureValue, Format("+{0}", GainOf(feature, levelBefore))});
        }
    }
    return bonuses;
}

// Rewards of the levels from `levelBefore` up to the one before `level`, summed by currency.
std::vector<LevelUpBonusFeatureModel> PlayerLevelUpPopupPresenter::MoneyOf(int levelBefore, int level) const {
    OrderedMap<std::string, int> sums;
    for (const auto& [id, row] : levels) {
        // From level 3 to 5, the rows of levels 3 and 4 count and that of level 5 does not.
        if (row.LevelPlayer < levelBefore || row.LevelPlayer >= level) continue;
        for (const QuestRewardRecord& reward : row.QuestRewardRecords)
            sums[reward.QuestRewardId] += reward.QuestRewardValue;
    }
    std::vector<LevelUpBonusFeatureModel> tiles;
    for (const auto& [id, sum] : sums) {
        // Ids that are no resource get no tile. The currency id becomes the Id of the record, so
        // CloseView can find a flight target for money too.
        if (const ResourceRecord* money = resources.TryGetValue(id))
            tiles.push_back(
                {{id, money->Name, money->Icon, money->Description}, false, false, "", Format("+{0}", sum)});
    }
    return tiles;
}

Task<> PlayerLevelUpPopupPresenter::BindData(const PlayerLevelUpPopupModel& model) {
    View->CurrentLevel->Value = std::to_string(model.CurrentLevel);
    const int before = model.LevelBefore < 1 ? model.CurrentLevel - 1 : model.LevelBefore;
    auto bonuses = BonusesOf(model.CurrentLevel, before);
    std::ranges::move(MoneyOf(before, model.CurrentLevel), std::back_inserter(bonuses));
    View->BonusFeaturesTxt->Owner().SetActive(!bonuses.empty());
    // Two rows fit. With more than six rewards they get a fourth column: nobody would look for a third row.
    View->LevelUpBonusFeatureAdapter->CellsPerRow = std::max(3, (static_cast<int>(bonuses.size()) + 1) / 2);
    View->LevelUpBonusFeatureAdapter->InitItemAdapter(std::move(bonuses));
    ShowSelectedHero(*View->hero, user);
    Localize(View->TapToContinueTxt, DefaultTable, Texts::PlayerLevelUpTapToContinue);
    // The blinking below loops without end, so one left from an earlier binding has to be stopped
    // first.
    Tweens::Kill(&View->TapToContinueTxt->Owner());
    View->TapToContinueTxt->Color.a = 0;
    Tween::Fade(View->TapToContinueTxt->Owner(), 1, 0.5f).SetLoops(-1, ELoop::Yoyo).SetUnscaled();
    return {};
}

// ---- Rewards fly to their features on the screen

void FeatureItemMono::OnEnable() { Owner().SetActive(unlocks->IsFeatureUnlocked(FeatureId)); }

namespace {

// Flies a copy of the icon, since the cell itself goes away with the popup. The move ends after
// 0.7 s, the fade after 0.655 s and the shrinking after 0.705 s, so the last of them destroys the
// copy. Changed durations must keep that order.
void PlayFlyToFeatureSequence(const RectTransform& source, Object& target, Object& layer) {
    Object& icon = source.Owner().Copy(&layer);
    icon.Name = source.Owner().Name + "_FlyClone";
    // The copy has another parent, so it takes size and position from the source again.
    icon.Require<RectTransform>().Pin({0.5f, 0.5f}, {}, source.Size());
    icon.SetPosition(source.Owner().Position());
    Tween::Move(icon, target.Position(), 0.7f).SetEase(Ease::InOutCubic).SetUnscaled();
    Tween::Fade(icon, 0, 0.2f).SetDelay(0.455f).SetUnscaled();
    Tween::Scale(icon, {0.25f, 0.25f, 1}, 0.25f)
        .SetDelay(0.455f)
        .SetEase(Ease::InBack)
        .SetUnscaled()
        .OnComplete([icon = Ref<Object>(&icon)] { icon->Destroy(); });

    target.SetActive(true); // OnEnable hides features that are still locked
    // The icon still flies to a locked feature, but the target does not pop up.
    if (!target.IsSetActive()) return;
    // The target appears while the icon arrives: it fades in from 0.35 to 0.65 s, grows from 0.85
    // to 1.1 between 0.45 and 0.65 s, and settles at 1 after 0.8 s.
    target.Require<CanvasGroup>().Alpha = 0;
    target.SetLocalScale({0.85f, 0.85f, 1});
    Tween::Fade(target, 1, 0.3f).SetDelay(0.35f).SetUnscaled();
    Sequence pop = Sequence::Create();
    pop.SetDelay(0.45f).SetUnscaled();
    pop.Append(Tween::Scale(target, {1.1f, 1.1f, 1}, 0.2f).SetEase(Ease::OutBack))
        .Append(Tween::Scale(target, {1, 1, 1}, 0.15f));
}

} // namespace

// The flights must start before the base class closes the popup, because they copy icons out of
// its cells.
void PlayerLevelUpPopupPresenter::CloseView() {
    if (!IsOpened()) return BasePopupPresenter::CloseView(); // second tap while closing
    const auto marks = Screens().RootUICanvas->Owner().GetAllInChildren<FeatureItemMono>(true);
    auto find = [&](const std::string& id) {
        auto mark = std::ranges::find(marks, id, &FeatureItemMono::FeatureId);
        // An empty id finds nothing; otherwise a feature without FlyTargetId could match a mark
        // whose FeatureId was left empty.
        return id.empty() || mark == marks.end() ? nullptr : *mark;
    };
    const auto& grid = *View->LevelUpBonusFeatureAdapter;
    for (size_t i = 0; i < grid.Models().size(); ++i) {
        const FeatureRecord& feature = grid.Models()[i].FeatureRecord;
        FeatureItemMono* target = find(feature.Id);
        // The feature's own mark comes first, the substitute target only if there is none.
        if (!target) target = find(feature.FlyTargetId);
        const auto* cell = grid.GetPresenterAtIndex(static_cast<int>(i));
        if (target && cell && cell->View)
            PlayFlyToFeatureSequence(cell->View->icon->Transform(), target->Owner(), *Screens().CurrentOverlayRoot);
    }
    BasePopupPresenter::CloseView();
}

namespace {

class PlayerLevelUpAnnouncer {
public:
    PlayerLevelUpAnnouncer(SignalBus& signals, GameQueueActionContext& later, GameSoundServices& sounds) {
        // The handler keeps references to the queue and the sounds, so both must outlive the
        // subscription.
        heard = signals.Subscribe<PlayerLevelUpSignal>([&later, &sounds](const PlayerLevelUpSignal& news) {
            sounds.PlaySound(StaticValue::SoundString::LevelUpAudio);
            // The id contains the level, so levels 5 and 6 are queued as separate entries,
            // LevelUp_5 and LevelUp_6.
            later.AddScreenToQueueAction<PlayerLevelUpPopupPresenter>(
                PlayerLevelUpPopupModel{news.LevelAfter, news.LevelBefore}, Format("LevelUp_{0}", news.LevelAfter),
                SceneDirector::CurrentSceneName + "/MainScreenView");
        });
    }

private:
    Subscription heard;
};

} // namespace

void InstallPlayerLevel(Container&) {
    RegisterWidgets();
    RegisterComponents<FeatureItemMono, LevelUpBonusFeatureItemView, LevelUpBonusFeatureAdapter,
                       PlayerLevelUpPopupView>();
    RegisterScreens<PlayerLevelUpPopupPresenter>();
}
void InstallPlayerLevelScene(Container& scene) { scene.Bind<PlayerProgressionManager>().NonLazy(); }
// The announcer works only through its subscription and nothing here requests it, hence NonLazy.
void AnnouncePlayerLevels(Container& scene) { scene.Bind<PlayerLevelUpAnnouncer>().NonLazy(); }

} // namespace Game
