#include "Game/UIFeatures/PlayerLevel/PlayerLevelUpPopup.h"

#include "Engine/Animation/Tween.h"
#include "Game/Constants/StaticValue.h"
#include "Game/Services/Signals.h"
#include "Game/Sound/GameSoundServices.h"
#include "Game/UserData/UserDataManager.h"
#include "Kit/Localization/TextLocalizer.h"
#include "Kit/UIModule/ScreenManager.h"

namespace Game {

Task<> PlayerLevelUpPopupPresenter::BindData(const PlayerLevelUpPopupModel& model) {
    View->CurrentLevel->Value = std::to_string(model.CurrentLevel);
    View->BonusFeaturesTxt->Owner().SetActive(false); // until levels open something
    View->hero->SetData(Assets::Load<SkeletonData>(user.GetSelectedCharacterId()).Wait());
    View->hero->Animation().Set(0, "Win", true);
    Localize(View->TapToContinueTxt, DefaultTable, "player_level_up_tap_to_continue");
    Tweens::Kill(&View->TapToContinueTxt->Owner());
    View->TapToContinueTxt->Color.a = 0;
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
    RegisterComponents<PlayerLevelUpPopupView>();
    RegisterScreens<PlayerLevelUpPopupPresenter>();
}
void InstallPlayerLevelScene(Container& scene) { scene.Bind<PlayerLevelUpAnnouncer>().NonLazy(); }

} // namespace Game
