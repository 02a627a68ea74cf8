/*
 * Opens a popup with a sound when a level-up signal is fired, and fills it with the new level, its
 * bonuses, the selected character and a pulsing hint. The announcer keeps the subscription for as
 * long as it lives, while the presenter turns the level's row in the progression table into list
 * items.
 */
#include "Game/UIFeatures/PlayerLevel/PlayerLevelUpPopup.h"

#include "Engine/Animation/Tween.h"
#include "Game/Constants/StaticValue.h"
#include "Game/Services/Signals.h"
#include "Game/Sound/GameSoundServices.h"
#include "Game/UIFeatures/PlayerLevel/PlayerProgressionManager.h"
#include "Game/UserData/UserDataManager.h"
#include "Kit/Localization/TextLocalizer.h"
#include "Kit/UIModule/ScreenManager.h"

namespace Game {

void LevelUpBonusFeatureItemPresenter::BindData(const LevelUpBonusFeatureModel& model) {
    View->icon->Sprite = model.FeatureRecord->IconPath;
    Localize(View->amount, DefaultTable, model.FeatureRecord->FeatureName, model.FeatureValue);
}

// Reads the row by a key such as "Level_5" for level 5. A level without a row gives an empty list,
// and a feature found neither by value nor by type is left out.
std::vector<LevelUpBonusFeatureModel> PlayerLevelUpPopupPresenter::BonusesOf(int level) const {
    std::vector<LevelUpBonusFeatureModel> bonuses;
    const PlayerLevelProgressRecord* row = progress.TryGetValue(Format("Level_{0}", level));
    if (!row) return bonuses;
    for (const PlayerProgressFeatureRecord& feature : row->Features) {
        // The value is tried as a feature's key first, so a feature with a record of its own wins;
        // otherwise the type names the record and the value only fills in its text.
        if (const FeatureRecord* named = features.TryGetValue(feature.FeatureValue)) {
            bonuses.push_back({named, true, feature.FeatureValue});
        } else if (const FeatureRecord* kind = features.TryGetValue(feature.FeatureType)) {
            bonuses.push_back({kind, false, feature.FeatureValue});
        }
    }
    return bonuses;
}

Task<> PlayerLevelUpPopupPresenter::BindData(const PlayerLevelUpPopupModel& model) {
    View->CurrentLevel->Value = std::to_string(model.CurrentLevel);
    auto bonuses = BonusesOf(model.CurrentLevel);
    // Has to be asked before the next line moves the list away.
    View->BonusFeaturesTxt->Owner().SetActive(!bonuses.empty());
    View->LevelUpBonusFeatureAdapter->InitItemAdapter(std::move(bonuses));
    View->hero->SetData(Assets::Load<SkeletonData>(user.GetSelectedCharacterId()).Wait());
    View->hero->Animation().Set(0, "Win", true);
    Localize(View->TapToContinueTxt, DefaultTable, "player_level_up_tap_to_continue");
    // An earlier opening may have left its endless fade on this object, and two fades would fight
    // over the same alpha.
    Tweens::Kill(&View->TapToContinueTxt->Owner());
    View->TapToContinueTxt->Color.a = 0;
    // From clear to opaque in half a second and back again, without end; unscaled, so that it does
    // not depend on the game's time scale.
    Tween::Fade(View->TapToContinueTxt->Owner(), 1, 0.5f).SetLoops(-1, ELoop::Yoyo).SetUnscaled();
    return {};
}

namespace {

class PlayerLevelUpAnnouncer {
public:
    PlayerLevelUpAnnouncer(SignalBus& signals, ScreenManager& screens, GameSoundServices& sounds) {
        heard = signals.Subscribe<PlayerLevelUpSignal>([&screens, &sounds](const PlayerLevelUpSignal& news) {
            sounds.PlaySound(StaticValue::SoundString::LevelUpAudio);
            screens.OpenScreen<PlayerLevelUpPopupPresenter>(PlayerLevelUpPopupModel{news.LevelAfter}).Forget();
        });
    }

private:
    Subscription heard;
};

} // namespace

void InstallPlayerLevel(Container&) {
    RegisterComponents<LevelUpBonusFeatureItemView, LevelUpBonusFeatureAdapter, PlayerLevelUpPopupView>();
    RegisterScreens<PlayerLevelUpPopupPresenter>();
}
void InstallPlayerLevelScene(Container& scene) { scene.Bind<PlayerProgressionManager>().NonLazy(); }
void AnnouncePlayerLevels(Container& scene) { scene.Bind<PlayerLevelUpAnnouncer>().NonLazy(); }

} // namespace Game
