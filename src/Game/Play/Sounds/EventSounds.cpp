// Sounds for signals of screens, the shop, the town and game modes. Sounds of quests and upgrades: QuestSounds.cpp.

#include "Engine/Inject/Hooks.h"
#include "Game/Play/Defender/Signals.h"
#include "Game/Rules/Shop/ShopManager.h"
#include "Game/Rules/Sound/GameSoundServices.h"
#include "Game/Rules/TownModel/Signals.h"
#include "Game/World/GameMode/GameMode.h"
#include "Game/World/GameMode/Signals.h"
#include "Kit/SoundManager/AudioManager.h"
#include "Kit/UIModule/ScreenManager.h"

namespace Game {

namespace {

class EventSounds final : public IInitializable {
public:
    EventSounds(SignalBus& signals, AudioManager& audio, GameSoundServices& music, const ShopManager& shop)
        : signals(signals), audio(audio), music(music), shop(shop) {}

    void Initialize() override {
        ListenToScreens();
        ListenToTownAndShop();
        ListenToModes();
    }

private:
    template<class Signal> void On(const char* sound) {
        subscriptions += signals.Subscribe<Signal>([this, sound] { audio.PlaySound(sound); });
    }

    void ListenToScreens() {
        subscriptions += signals.Subscribe<PopupShowedSignal>([this](PopupShowedSignal news) {
            const std::string_view popup = news.ScreenPresenter->Class().Name;
            if (IsResult(popup)) return music.PushBackGroundMusic(ResultMusic(), resultPriority);
            const auto* own = std::ranges::find(PopupSounds, popup, &PopupSound::Popup);
            audio.PlaySound(own == std::end(PopupSounds) ? "open" : own->Sound);
        });
        subscriptions += signals.Subscribe<PopupHiddenSignal>([this](PopupHiddenSignal news) {
            if (!IsResult(news.ScreenPresenter->Class().Name)) return audio.PlaySound("close");
            for (const char* result : {"victory_music", "defeat_music"}) music.ChangeBgmPriority(result, 0);
        });
        subscriptions += signals.Subscribe<ScreenShowSignal>([this](ScreenShowSignal news) {
            if (news.ScreenPresenter->Class().Name == "CombatBossScreenPresenter") audio.PlaySound("boss_drum");
        });
    }

    void ListenToTownAndShop() {
        subscriptions +=
            signals.Subscribe<ShopPurchasePackageSuccessSignal>([this](const ShopPurchasePackageSuccessSignal& news) {
                if (news.PurchasedPackage && !shop.GachaOf(*news.PurchasedPackage))
                    audio.PlaySound("purchase"); // chests have their own
            });
        subscriptions += signals.Subscribe<BuildingVFXSignal>([this](const BuildingVFXSignal& news) {
            if (news.Action == "Finish") audio.PlaySound("house_done");
        });
    }

    void ListenToModes() {
        subscriptions += signals.Subscribe<OnCompleteDungeonSignal>([this] {
            hasWon = true;
            if (GameModeManager::CurrentGameMode == EGameMode::Tower) audio.PlaySound("floor_won");
        });
        subscriptions += signals.Subscribe<ChallengeGameModeSignal>([this] { hasWon = false; });
        subscriptions += signals.Subscribe<DefenderStageClearedSignal>([this] { hasWon = true; });
        subscriptions += signals.Subscribe<DefenderWaveChangedSignal>([this](const DefenderWaveChangedSignal& news) {
            if (news.CurrentWave > 0) audio.PlaySound("wave_next");
        });
        subscriptions += signals.Subscribe<DefendObjectDeathSignal>([this](DefendObjectDeathSignal news) {
            if (news.IsDead) audio.PlaySound("mill_break");
        });
        On<DefenderAbilityChoicesSignal>("choice_offer");
        On<DefenderAbilityPickedSignal>("choice_taken");
        On<DungeonEnterRoomSignal>("portal_through");
        On<DungeonMapLayoutChange>("map_draw");
    }

    static bool IsResult(std::string_view popup) {
        return popup == "DungeonResultPopupPresenter" || popup == "TowerResultPopupPresenter" ||
               popup == "DefenderResultPopupPresenter";
    }
    const char* ResultMusic() const { return hasWon ? "victory_music" : "defeat_music"; }

    struct PopupSound {
        std::string_view Popup, Sound;
    };
    static constexpr PopupSound PopupSounds[] = {{"MailDetailPresenter", "letter"}};
    static constexpr int resultPriority = 50; // above all other music (BGMPriority)

    SignalBus& signals;
    AudioManager& audio;
    GameSoundServices& music;
    const ShopManager& shop;
    bool hasWon = false; // the current run
    Subscriptions subscriptions;
};

} // namespace

void InstallSounds(Container& project) { project.Bind<EventSounds>().NonLazy(); }

} // namespace Game
