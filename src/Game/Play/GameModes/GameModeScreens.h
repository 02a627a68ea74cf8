#pragma once
// Base classes of the entry screens of game modes: choose, pay a key, start. The presenter also configures its mode during
// a run (`IGameModeScreenConfig`): its screens, and what happens when the run is won.
//
//     class TowerScreenPresenter final : public BaseGameModeScreenPresenter<TowerScreenView, EGameMode::Tower> {
//     public:
//         TowerScreenPresenter(const GameModeServices& services, TowerUserDataService& progress);
//         const ScreenClass* TargetScreenMode() const override { return &ScreenClassOf<TowerModeScreenPresenter>(); }
//
//     private:
//         bool EnterChallenge(bool isFirstTime) override {           // after the key was paid
//             return Challenge({EGameMode::Tower, scene, floor, rewards, true, !isFirstTime});
//         }
//     };
//
//     RegisterGameModeScreen<TowerScreenPresenter>();                // in the installer
//
// The key's price is refunded when the run is won, unless it was free or paid by an advertisement.

#include "Engine/Inject/Hooks.h"
#include "Game/Rules/Shop/PurchaseButton.h"
#include "Game/Screens/ClaimReward/AssetCells.h"
#include "Game/World/GameMode/GameMode.h"
#include "Game/World/GameMode/GameModeScreenConfig.h"
#include "Kit/UIModule/ScreenManager.h"

namespace Foundation {
class WalletManager;
}

namespace Game {

class GameModeBlueprint;
class TransitionServices;
class WayfarWorldController;

class BaseGameModeScreenView : public BaseView {
public:
    Ref<ListRewardPoolAdapter> rewardListAdapter;
    Ref<PurchaseButton> btnGetKey;
    REFLECT_DERIVED(BaseGameModeScreenView, BaseView, rewardListAdapter, btnGetKey)
};

// Constructor arguments shared by all these screens.
struct GameModeServices {
    GameModeServices(const GameModeBlueprint& modes, ShopManager& shop, WalletManager& wallet,
                     WayfarWorldController& worlds, SignalBus& signals)
        : Modes(modes), Shop(shop), Wallet(wallet), Worlds(worlds), Signals(signals) {}

    const GameModeBlueprint& Modes;
    ShopManager& Shop;
    WalletManager& Wallet;
    WayfarWorldController& Worlds;
    SignalBus& Signals;
};

// The part of these screens that does not depend on the type of their view: key and runs.
class GameModeScreenBase : public IGameModeScreenConfig {
public:
    explicit GameModeScreenBase(const GameModeServices& services) : services(services) {}

    // Exchange package that sells the key. Empty: the mode needs no key.
    std::string PackageId() const;
    // True when the last key was free or paid by a rewarded advertisement.
    bool EnteredWithoutKey() const { return enteredWithoutKey; }

    void SetOpenGameModeSignal(const OpenGameModeSignal& signal) override { onJoinGameMode = signal.OnJoinGameMode; }
    void OnCompleteDungeon() final; // ignored when called again for the same run

protected:
    // Starts a run, or the next one after a won run. False when there is nothing to play.
    virtual bool EnterChallenge(bool isFirstTime) = 0;
    virtual std::string OverridePackageId() const { return {}; }
    virtual void OnRunCompleted() { RefundEntryKey(); }

    void Join(); // closes the list of game modes, and returns the camera to the hero
    bool Challenge(ChallengeGameModeSignal run);
    void BindGetKeyButton(BaseGameModeScreenView& view, IScreenPresenter& screen);
    void RefundEntryKey();
    // Question whether to leave a run. `note`: localization key of the text that says what is lost.
    static std::shared_ptr<IScreenModel> CreateExitQuestion(const OpenDungeonPauseSignal& pause, std::string note);

    const GameModeServices& services;

private:
    void OnKeyPurchaseCompleted(IScreenPresenter& screen);

    std::function<void()> onJoinGameMode;
    bool enteredWithoutKey = false, isRunning = false;
};

// Localization key of the button: "tower_key_free_button" when the next key is free.
std::string_view GetKeyButtonLabelKey(const ShopManager::Package& key);

template<std::derived_from<BaseGameModeScreenView> TView, EGameMode ItsMode>
class BaseGameModeScreenPresenter : public BaseScreenPresenter<TView>, public GameModeScreenBase {
public:
    static constexpr EGameMode Mode = ItsMode;
    using GameModeScreenBase::GameModeScreenBase;
    EGameMode GameMode() const final { return Mode; }

protected:
    Task<> BindData() override {
        BindGetKeyButton(*this->View, *this);
        return {};
    }
    void BindRewardList(AssetList rewards) {
        if (this->View->rewardListAdapter) this->View->rewardListAdapter->InitItemAdapter(std::move(rewards));
    }
};

// Opens the screens and popups that a run asks for by signals, as configured by the current game mode.
class GameModeScreenService final : public IGameModeScreens, public IInitializable {
public:
    GameModeScreenService(ScreenManager& screens, SignalBus& signals, WayfarWorldController& worlds,
                          IRewardService& rewards, TransitionServices& transitions)
        : screens(screens), signals(signals), worlds(worlds), rewards(rewards), transitions(transitions) {}

    IGameModeScreenConfig* GetConfig(EGameMode mode) override;
    void Initialize() override;

    static void Register(EGameMode mode, const ScreenClass& screen) {
        modeScreens[static_cast<size_t>(mode)] = &screen;
    }

private:
    void OnOpenGameMode(const OpenGameModeSignal& signal);
    Task<> OnDungeonOpenScreen();
    void OnOpenDungeonResultPopup(const OpenDungeonResultPopupSignal& signal);
    void OnOpenPausePopup(const OpenDungeonPauseSignal& signal);
    IGameModeScreenConfig* CurrentConfig() { return GetConfig(GameModeManager::CurrentGameMode); }

    static inline std::array<const ScreenClass*, 5> modeScreens{};

    ScreenManager& screens;
    SignalBus& signals;
    WayfarWorldController& worlds;
    IRewardService& rewards;
    TransitionServices& transitions;
    Subscriptions subscriptions;
    CancelSource lifetime;
};

template<class P> void RegisterGameModeScreen() {
    RegisterScreens<P>();
    GameModeScreenService::Register(P::Mode, ScreenClassOf<P>());
}

void InstallGameModes(Container& project);
void InstallGameModesScene(Container& scene);

} // namespace Game
