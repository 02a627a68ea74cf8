#pragma once
// Every challenge has a screen where the player chooses what to play, pays with a key and begins. The same presenter
// answers for its mode while a run goes on: which screens it has, what is to be done when it is won.
//
//     class TowerScreenPresenter final : public BaseGameModeScreenPresenter<TowerScreenView, EGameMode::Tower> {
//     public:
//         TowerScreenPresenter(const GameModeServices& services, TowerManager& tower);
//         const ScreenClass* TargetScreenMode() const override { return &ScreenClassOf<TowerModeScreenPresenter>(); }
//
//     private:
//         bool EnterChallenge(bool isFirstTime) override {           // the key is paid
//             return Challenge({EGameMode::Tower, scene, floor, rewards, true, !isFirstTime});
//         }
//     };
//
//     RegisterGameModeScreen<TowerScreenPresenter>();                // in the installer
//
// Keys that were paid come back when the run is won.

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

// What all these screens need.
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

// The part of such a screen that does not depend on its view: the key, and the runs that it opens.
class GameModeScreenBase : public IGameModeScreenConfig {
public:
    explicit GameModeScreenBase(const GameModeServices& services) : services(services) {}

    // The package that sells the key; empty: none is needed.
    std::string PackageId() const;
    // The last key was a gift, or paid with a film.
    bool EnteredWithoutKey() const { return enteredWithoutKey; }

    void SetOpenGameModeSignal(const OpenGameModeSignal& signal) override { onJoinGameMode = signal.OnJoinGameMode; }
    void OnCompleteDungeon() final; // counts once for each run

protected:
    // Begins a run, or goes on from one that was won. False: there is nothing to play.
    virtual bool EnterChallenge(bool isFirstTime) = 0;
    virtual std::string OverridePackageId() const { return {}; }
    virtual void OnRunCompleted() { RefundEntryKey(); }

    void Join(); // a run begins: the list closes, and the player sees his hero again
    bool Challenge(ChallengeGameModeSignal run);
    void BindGetKeyButton(BaseGameModeScreenView& view, IScreenPresenter& screen);
    void RefundEntryKey();

    const GameModeServices& services;

private:
    void OnKeyPurchaseCompleted(IScreenPresenter& screen);

    std::function<void()> onJoinGameMode;
    bool enteredWithoutKey = false, isRunning = false;
};

// "tower_key_free_button" when the next key is a gift.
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

// Shows what a run asks for, each time in the way of the mode that is played.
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
