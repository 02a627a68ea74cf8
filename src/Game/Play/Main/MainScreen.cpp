/*
 * Runs the HUD over the world. OnViewReady creates the child panels and connects buttons and
 * signals, BindData ties the screen to the current world and shows the panels, and Dispose puts
 * them away. Town signals set `isInTown`, which steers the portal button and the camera toggle,
 * while the camera's mode decides which input control is active. Most helpers ask for the world
 * anew and cope with there being none.
 */
#include "Game/Play/Main/MainScreen.h"

#include "Foundation/EntityCore/ViewLink.h"
#include "Foundation/ToolsCollection/Wallet.h"
#include "Game/Data/Blueprints/MiscParam.h"
#include "Game/Data/Constants/LocalizeKeys.h"
#include "Game/Play/Main/QuietInFights.h"
#include "Game/Play/Main/WayfarLoadingScreen.h"
#include "Game/Rules/QuestModule/Signals.h"
#include "Game/Rules/Services/RewardVfxCollectServices.h"
#include "Game/Rules/Shop/InterstitialManager.h"
#include "Game/Rules/Sound/GameSoundServices.h"
#include "Game/Rules/Toasts/ToastMessageService.h"
#include "Game/Rules/UserData/InventoryManager.h"
#include "Game/Rules/UserData/UserCommonManager.h"
#include "Game/Screens/PlayerLevel/PlayerLevelUpPopup.h"
#include "Game/World/CharacterController/CharacterController.h"
#include "Game/World/CommonSystems/Components.h"
#include "Game/World/CommonSystems/WorldStart.h"
#include "Game/World/LootDropLogic/LootDropLogic.h"
#include "Game/World/TeleportFlow/TeleportManager.h"
#include "Game/World/View/CameraController.h"
#include "Game/World/WorldMap/Components.h"
#include "Kit/UIModule/ScreenManager.h"

namespace Game {

// Each child comes from the container and gets its view here, before BindData or a signal can show
// it. The town signal is followed from now on, so `isInTown` is already known when BindData reads
// it.
void MainScreenPresenter::OnViewReady() {
    quests = container.Create<QuestManagerItemPresenter>();
    quests->SetView(*View->QuestManagerItemView);
    combat = container.Create<UICombatPresenter>();
    combat->SetView(*View->UICombatView);
    idle = container.Create<AfkPresenter>();
    idle->SetView(*View->AfkView);
    swap = container.Create<SwapSuggestionPresenter>();
    swap->SetView(*View->SwapSuggestionView);
    subscriptions += Signals().Subscribe<EnterTownSignal>([this](const EnterTownSignal& town) { OnEnterTown(town); });
    subscriptions += Signals().Subscribe<EnterAreaSignal>([this] { ShowPortalButton(); }); // perhaps of another region
    // The button goes away when the teleport manager calls back, not at the click. The next town
    // or area signal decides again whether it is shown.
    View->btnOpenPortal->OnClick.Add(
        [this] { teleports.OpenPortal([this] { View->btnOpenPortal->Owner().SetActive(false); }); });
    View->ToggleCameraInTownMode->OnChanged.Add([this](bool isOn) { LookOverTown(isOn); });
    LetResourcesFlyToPack();
    FollowOffers();
}

void MainScreenPresenter::FollowOffers() {
    auto& offers = container.Resolve<InterstitialManager>();
    offers.IsFighting = [this] { return IsFighting(); };
    // Runs when the subscriptions are released. Without it the offer manager would keep a function
    // that captures this presenter, and could call it after the presenter is gone.
    subscriptions += Subscription([&offers] { offers.IsFighting = nullptr; });
    subscriptions += Signals().Subscribe<RefreshInterstitialOfferButtonSignal>([this] { ShowOffers(); });
    subscriptions += Signals().Subscribe<PlayerRespawnSingal>(
        [&offers](const PlayerRespawnSingal& back) { offers.ShowInterstitialOfferAfterRespawn(back.isRevive); });
    offers.ShowActiveInterstitialOfferInQueue(0.2f);
}

void MainScreenPresenter::ShowOffers() {
    auto& offers = container.Resolve<InterstitialManager>();
    offers.RefreshInterstitialOffers();
    View->interstitialOfferCollapsibleView->InitOffers(
        offers.ActiveInterstitialOffers(), container, container.Resolve<MiscParam>().InterstitialCollapsedVisibleCount);
}

// One entity with the aggro tag is enough. Without a world the answer is no, so offers can ask at
// any time.
bool MainScreenPresenter::IsFighting() const {
    World* world = worlds.WorldInstance();
    bool isFighting = false;
    if (world) world->ForEach<With<AggroStateTag>>([&](Entity) { isFighting = true; });
    return isFighting;
}

// Resources in the storage have no counter on this screen, so their reward animation ends at the backpack button.
void MainScreenPresenter::LetResourcesFlyToPack() {
    auto& flights = container.Resolve<RewardVfxCollectServices>();
    auto& pack = View->BtnInventory->Owner().Require<ButtonAnimation>();
    const auto& stored = container.Resolve<MiscParam>().StorageVisibleCategories;
    for (const auto& [id, resource] : container.Resolve<ResourceBlueprint>()) {
        // One shared category is enough: a resource in categories A and B is registered when only
        // B is among the stored ones. A resource with no stored category gets no target here.
        if (std::ranges::find_first_of(resource.Categories, stored) != resource.Categories.end())
            subscriptions += flights.RegisterAssetFlyingTarget(AssetDefaultType::Currency, id, pack);
    }
}

Task<> MainScreenPresenter::BindData() {
    // The joystick is connected here and not in OnViewReady, because the view may be created
    // before the world is ready.
    if (World* world = worlds.WorldInstance()) world->FindSystem<GetInputSystem>()->SetJoystick(*View->Joystick);
    View->ToggleCameraInTownMode->Owner().SetActive(isInTown);
    ShowPortalButton();
    if (CameraController* camera = Camera()) {
        // The joystick is hidden while the hero can't be controlled.
        subscriptions += camera->CurrentMode.Subscribe([this](CameraMode mode) {
            View->Joystick->Owner().SetActive(mode == CameraMode::PlayerTracking ||
                                              mode == CameraMode::CombatBossTracking || mode == CameraMode::IdleMode);
            // Free mode hands the input to the town camera. In a mode that is neither Free nor one
            // of the three above, both controls are hidden.
            View->TownCameraInputHandler->Owner().SetActive(mode == CameraMode::Free);
        });
    }
    for (FeatureItemMono* mark : View->Owner().GetAllInChildren<FeatureItemMono>(true)) mark->OnEnable();
    ShowOffers();
    quests->Show();
    combat->Show();
    idle->Show();
    subscriptions += Signals().Subscribe<DetectItemAroundWhenFullInventory>([this] { OfferSwap(); });
    return {};
}

void MainScreenPresenter::Dispose() {
    // The four children are created together in OnViewReady, so this one check covers them all. A
    // screen whose view was never made has nothing to dispose of.
    if (!quests) return;
    quests->Dispose();
    combat->Dispose();
    idle->Dispose();
    swap->Dispose();
}

// Answers each signal about an item found near a full inventory. If there is room again, the
// suggestion is closed; if it is already open, nothing happens, so the toast isn't repeated with
// every signal.
void MainScreenPresenter::OfferSwap() {
    if (inventory.CheckCanAddItem()) return swap->Dispose();
    if (swap->IsShown()) return;
    toasts.ShowText(Texts::ToastMesInventoryFull);
    swap->Show();
}

// Null without a world, so callers must check the result. A camera that isn't null also proves
// that the world exists, which LookOverTown relies on.
CameraController* MainScreenPresenter::Camera() const {
    World* world = worlds.WorldInstance();
    return world ? SingleView<CameraController>(*world) : nullptr;
}

void MainScreenPresenter::OnEnterTown(const EnterTownSignal& town) {
    isInTown = town.IsEnter;
    View->ToggleCameraInTownMode->Owner().SetActive(isInTown);
    ShowPortalButton();
    // Leaving ends here, so the quest signal and the music push below belong to entering only. The
    // town track isn't removed but falls to priority 0.
    if (!isInTown) return sounds.ChangeBgmPriority(StaticValue::SoundString::TownBGM, 0);
    // Every visit begins with the overview switched off, whatever the toggle showed at the last
    // one.
    View->ToggleCameraInTownMode->Set(false);
    // Reports the visit to the quests as one step, with the region's id as the place that was
    // entered.
    Signals().Fire(TrackingQuestSignal{StaticValue::RequirementQuestStaticValue::EnterPlace, {town.RegionId}, 1});
    sounds.PushBackGroundMusic(StaticValue::SoundString::TownBGM, BGMPriority::TownBgm);
}

// Not every region has a town to return to.
bool MainScreenPresenter::HasTown() const {
    World* world = worlds.WorldInstance();
    // The town's point id is derived from the current region and then looked up among the
    // interactive points of the world. Points lie in several buffers, so `found` gathers the
    // results with |=, and a later buffer without the town can't undo a hit.
    const Name town = TownPointId(common.CurrentRegionId());
    bool found = false;
    if (world) {
        world->ForEach([&](const Buffer<InteractivePointBlob>& points) {
            found |= std::ranges::find(points, town, &InteractivePointBlob::PointId) != points.end();
        });
    }
    return found;
}

void MainScreenPresenter::ShowPortalButton() {
    // The cheap checks come first: in town or at the start position, the search through the
    // world's points is skipped.
    View->btnOpenPortal->Owner().SetActive(!isInTown && !common.IsStartPosition() && HasTown());
}

// Town overview: a camera from above, in place of the one that follows the hero.
void MainScreenPresenter::LookOverTown(bool isOn) {
    CameraController* camera = Camera();
    if (!camera) return;
    namespace State = StaticValue::CameraController;
    if (isOn) {
        // The town camera is aimed at the hero before the transition below, so the overview opens
        // where he stands and not where it was left last time. If no entity has the character tag,
        // the camera keeps its place.
        VirtualCamera& town = camera->CameraOfState(State::StateTown);
        worlds.WorldInstance()->ForEach<With<CharacterTag>>(
            [&](const WorldTransform& hero) { camera->LookAndZoomAt(hero.Position(), 24, town, 0.01f); });
        View->TownCameraInputHandler->Look(*worlds.WorldInstance(), *camera);
    }
    // Only the camera's state is changed here. Joystick and town input aren't switched by this
    // method: they follow CurrentMode through the subscription made in BindData.
    camera->TransitToState(isOn ? State::StateTown : State::StatePlayer);
}

void InstallMain(Container&) {
    // Registration goes by type and leaves the container alone. The lists also cover the loading
    // screen and the fading component, which the main screen's presenter never mentions.
    RegisterComponents<AfkView, MainScreenView, QuestManagerItemView, QuestItemView, QuietInFights,
                       StatusEffectListAdapter, StatusEffectUIItemView, TownCameraInputHandler, UICombatView,
                       WayfarLoadingScreenView>();
    RegisterScreens<MainScreenPresenter, WayfarLoadingScreenPresenter>();
}

} // namespace Game
