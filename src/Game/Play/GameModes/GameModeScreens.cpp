/*
 * Sells the entry key of a game mode, starts the run, and opens the screens and popups that the
 * run asks for. A purchase leads to OnKeyPurchaseCompleted and the mode's EnterChallenge, which
 * can call Challenge to mark the run as running and fire the start signal. GameModeScreenService
 * answers a run's signals with the config of the mode that is current at that moment. The flags
 * set by purchase and Join are read again at completion, so both must reach the same presenter
 * object.
 */
#include "Game/Play/GameModes/GameModeScreens.h"

#include "Engine/Async/Loop.h"
#include "Foundation/EntityCore/ViewLink.h"
#include "Foundation/ToolsCollection/Wallet.h"
#include "Game/Data/Constants/LocalizeKeys.h"
#include "Game/Play/GameModes/EnemyPowerService.h"
#include "Game/Play/GameModes/ModeLevelBar.h"
#include "Game/World/GameMode/GameModeBlueprint.h"
#include "Game/World/GameMode/ModeLevel.h"
#include "Game/World/TeleportFlow/TransitionServices.h"
#include "Game/World/View/CameraController.h"
#include "Game/World/WorldController/WayfarWorldController.h"

namespace Game {

// ---- Key

std::string GameModeScreenBase::PackageId() const {
    // A subclass's own package id wins over the one in the mode's record. Without either the
    // result is empty, and BindGetKeyButton hides the button.
    if (std::string other = OverridePackageId(); !other.empty()) return other;
    const GameModeRecord* mode = services.Modes.TryGetValue(EnumText(GameMode()));
    return mode ? mode->PackageId : std::string();
}

// The first option that has a record and can be bought decides. With a sold-out free option, a
// paid one and then a free one, the first is skipped, the second ends the loop, and the start
// label is returned.
std::string_view GetKeyButtonLabelKey(const ShopManager::Package& key) {
    if (key) {
        for (PurchaseOptionData& option : key->PurchaseOptions) {
            if (!option.Record || !option.IsAvailableToPurchase()) continue;
            const auto& costs = option.Record->Costs;
            if (!costs.empty() && costs.front().PaymentType == PaymentTypes::Free) return Texts::TowerKeyFreeButton;
            break;
        }
    }
    return Texts::TowerKeyStartButton;
}

void GameModeScreenBase::BindGetKeyButton(BaseGameModeScreenView& view, IScreenPresenter& screen) {
    if (!view.btnGetKey) return;
    const std::string packageId = PackageId();
    if (packageId.empty()) return view.btnGetKey->Owner().SetActive(false);
    const ShopManager::Package key = services.Shop.QueryExchangePackage(packageId);
    // A rewarded video may end after the screen was destroyed.
    auto complete = [this, shown = screen.weak_from_this()](const TransactionResult& result) {
        // BindData passes the presenter itself as `screen`, so this lock also keeps `this` alive
        // until the callback ends.
        const auto screen = shown.lock();
        if (!screen) return;
        // Mixed costs count as paid, an empty list as free. The flag must be set before
        // OnKeyPurchaseCompleted, which may refund at once.
        enteredWithoutKey = std::ranges::all_of(result.CostRecords, [](const CostRecord& cost) {
            return cost.PaymentType == PaymentTypes::Free || cost.PaymentType == PaymentTypes::Ads;
        });
        OnKeyPurchaseCompleted(*screen);
    };
    view.btnGetKey->BindData(
        key, {.OnComplete = complete, .LabelKey = std::string(GetKeyButtonLabelKey(key)), .OpenRewardPopup = false});
}

void GameModeScreenBase::OnKeyPurchaseCompleted(IScreenPresenter& screen) {
    // False means there was nothing to play, so the price goes back right away.
    if (!EnterChallenge(true)) RefundEntryKey();
    screen.CloseView();
}

void GameModeScreenBase::RefundEntryKey() {
    if (enteredWithoutKey) return;
    const CostRecord cost = services.Shop.GetPackageCost(PackageId());
    if (!cost.CostAssetId.empty()) services.Wallet.Add(cost.CostAssetId, static_cast<int>(cost.CostAmount));
}

std::shared_ptr<IScreenModel> GameModeScreenBase::CreateExitQuestion(const OpenDungeonPauseSignal& pause,
                                                                     std::string note) {
    auto question = std::make_shared<ClaimRewardPopupModel>(pause.Assets, pause.OnExit);
    question->PlayVfxOnClose = false;
    question->Note = std::move(note);
    return question;
}

// ---- Runs

void GameModeScreenBase::Join() {
    // Challenge calls Join before it fires the signal, so the run is already marked when listeners
    // react.
    isRunning = true;
    if (services.Worlds.IsWorldAlive()) {
        if (auto* camera = SingleView<CameraController>(*services.Worlds.WorldInstance()))
            camera->TransitToState(StaticValue::CameraController::StatePlayer);
    }
    if (onJoinGameMode) onJoinGameMode();
}

bool GameModeScreenBase::Challenge(ChallengeGameModeSignal run) {
    Join();
    services.Signals.Fire(run);
    return true;
}

void GameModeScreenBase::OnCompleteDungeon() {
    // The flag is cleared before the hook runs. The hook may start the next run, whose Join sets
    // the flag again; clearing it afterwards would make that run's completion go unnoticed.
    if (std::exchange(isRunning, false)) OnRunCompleted();
}

// ---- Screens during a run

namespace {
struct DungeonScreenConfig final : IGameModeScreenConfig {
    EGameMode GameMode() const override { return EGameMode::Dungeon; }
};
} // namespace

IGameModeScreenConfig* GameModeScreenService::GetConfig(EGameMode mode) {
    static DungeonScreenConfig dungeon;
    // The mode is a direct index into the five entries of modeScreens, so a new mode must fit
    // there. The result is null when the registered presenter is no config, and callers check for
    // that.
    if (const ScreenClass* screen = modeScreens[static_cast<size_t>(mode)])
        return dynamic_cast<IGameModeScreenConfig*>(screens.GetScreenInfo(*screen).get());
    return mode == EGameMode::Dungeon ? &dungeon : nullptr;
}

void GameModeScreenService::Initialize() {
    subscriptions += signals.Subscribe<OpenGameModeSignal>([this](auto& signal) { OnOpenGameMode(signal); });
    subscriptions += signals.Subscribe<DungeonOpenScreenSignal>([this] { OnDungeonOpenScreen().Forget(); });
    subscriptions +=
        signals.Subscribe<OpenDungeonResultPopupSignal>([this](auto& signal) { OnOpenDungeonResultPopup(signal); });
    subscriptions += signals.Subscribe<OpenDungeonPauseSignal>([this](auto& signal) { OnOpenPausePopup(signal); });
    subscriptions += signals.Subscribe<OnCompleteDungeonSignal>([this] {
        if (auto* config = CurrentConfig()) config->OnCompleteDungeon();
    });
}

void GameModeScreenService::OnOpenGameMode(const OpenGameModeSignal& signal) {
    auto* config = GetConfig(signal.GameMode);
    const ScreenClass* screen = modeScreens[static_cast<size_t>(signal.GameMode)];
    // The dungeon fallback has a config but no screen, so both are checked.
    if (!config || !screen) return;
    // Stored before the screen opens, so that Join finds the callback when the key is paid.
    config->SetOpenGameModeSignal(signal);
    screens.OpenScreen(*screen).Forget();
}

// Opening the screen resumes the world. Pauses it again while the screen wipe is still covering it.
Task<> GameModeScreenService::OnDungeonOpenScreen() {
    const CancelToken token = lifetime.Token();
    const auto* config = CurrentConfig();
    const ScreenClass* screen = config ? config->TargetScreenMode() : nullptr;
    if (!screen) co_return;
    co_await screens.OpenScreen(*screen);
    co_await NextFrame(token);
    // Checked after the waits, because the wipe may have ended by then and the world should go on
    // running.
    if (transitions.IsRunning()) worlds.PauseGame();
}

void GameModeScreenService::OnOpenDungeonResultPopup(const OpenDungeonResultPopupSignal& signal) {
    auto* config = CurrentConfig();
    const ScreenClass* popup = config ? config->TargetResultPopupMode() : nullptr;
    if (!popup) return;
    if (auto model = config->CreateResultPopupModel(signal))
        rewards.ShowGameModeResultPopup(*popup, std::move(model)).Forget();
}

void GameModeScreenService::OnOpenPausePopup(const OpenDungeonPauseSignal& signal) {
    auto* config = CurrentConfig();
    const ScreenClass* popup = config ? config->TargetPausePopupMode() : nullptr;
    // A mode without a pause popup or model gets the common exit question, whereas a missing
    // result popup shows nothing.
    auto model = popup ? config->CreatePausePopupModel(signal) : nullptr;
    if (model)
        screens.OpenScreen(*popup, std::move(model)).Forget();
    else
        rewards.ShowConfirmExitDungeonPopup(signal.Assets, signal.OnExit).Forget();
}

void RegisterModeCamera(SystemList& systems);

void InstallGameModes(Container& project) {
    RegisterComponents<ModeLevelBarView>();
    project.DeclareSignal<ModeExpChangedSignal, ModeLevelUpSignal>();
    project.Bind<EnemyPowerService>();
    RegisterModeLevel(project.Resolve<SystemList>());
    RegisterModeCamera(project.Resolve<SystemList>());
}

void InstallGameModesScene(Container& scene) {
    // Bound per scene because this struct holds plain references, among them the controller of the
    // scene's world. The registered screens are static and outlast the scene.
    scene.Bind<GameModeServices>();
    scene.BindInterfacesAndSelf<GameModeScreenService, IGameModeScreens>();
}

} // namespace Game
