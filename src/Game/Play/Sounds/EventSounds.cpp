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

// Translates signals into sounds. Initialize makes all subscriptions once, and each handler
// decides from the signal's content whether to play something. Most sounds play once through
// `audio`; result popups use `music` instead, because their track lasts as long as the popup and
// competes with other music by priority.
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
    // For signals whose content doesn't matter. Only the pointer is captured, so the name must
    // outlive the subscription, as a string literal does.
    template<class Signal> void On(const char* sound) {
        subscriptions += signals.Subscribe<Signal>([this, sound] { audio.PlaySound(sound); });
    }

    void ListenToScreens() {
        subscriptions += signals.Subscribe<PopupShowedSignal>([this](PopupShowedSignal news) {
            // Popups are recognized by class name. After a class is renamed, its entry here no
            // longer matches and the popup falls back to the "open" sound.
            const std::string_view popup = news.ScreenPresenter->Class().Name;
            if (const char* result = ResultMusic(popup)) return music.PushBackGroundMusic(result, resultPriority);
            // MailDetailPresenter finds its entry and plays "letter"; a popup that isn't in the
            // table reaches the end and plays "open".
            const auto* own = std::ranges::find(PopupSounds, popup, &PopupSound::Popup);
            audio.PlaySound(own == std::end(PopupSounds) ? "open" : own->Sound);
        });
        subscriptions += signals.Subscribe<PopupHiddenSignal>([this](PopupHiddenSignal news) {
            const char* result = ResultMusic(news.ScreenPresenter->Class().Name);
            // Must name the same track that was pushed when the popup opened. Its priority drops
            // from 50 to 0, so it no longer outranks other music, and "close" isn't played.
            result ? music.ChangeBgmPriority(result, 0) : audio.PlaySound("close");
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
        // The signal also comes from other modes, so the current mode decides; outside the tower
        // it stays silent.
        subscriptions += signals.Subscribe<OnCompleteDungeonSignal>([this] {
            if (GameModeManager::CurrentGameMode == EGameMode::Tower) audio.PlaySound("floor_won");
        });
        subscriptions += signals.Subscribe<DefenderWaveChangedSignal>([this](const DefenderWaveChangedSignal& news) {
            // A change to wave 0 makes no sound.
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

    // Music of the popups at the end of a run; null for other popups.
    static const char* ResultMusic(std::string_view popup) {
        if (popup == "DungeonResultPopupPresenter" || popup == "TowerResultPopupPresenter" ||
            popup == "DefenderResultPopupPresenter")
            return "victory_music";
        // RevivePopupPresenter, the popup of the open world, isn't listed and so gets the plain
        // "open" and "close" sounds.
        if (popup == "DungeonReVivePopupPresenter" || popup == "DefenderRevivePopupPresenter") return "defeat_music";
        return nullptr;
    }

    struct PopupSound {
        std::string_view Popup, Sound;
    };
    static constexpr PopupSound PopupSounds[] = {{"MailDetailPresenter", "letter"}};
    static constexpr int resultPriority = 50; // above all other music (BGMPriority)

    SignalBus& signals;
    AudioManager& audio;
    GameSoundServices& music;
    const ShopManager& shop;
    Subscriptions subscriptions;
};

} // namespace

// No other code can name EventSounds, so it has to be created without a request.
void InstallSounds(Container& project) { project.Bind<EventSounds>().NonLazy(); }

} // namespace Game
