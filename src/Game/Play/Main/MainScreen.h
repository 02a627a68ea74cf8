/*
 * Pairs a view that only holds references to the widgets with a presenter that holds the
 * behaviour. The presenter borrows its services by reference and shares ownership of four child
 * presenters, one for each panel. OnViewReady has to come before BindData, since it creates those
 * children.
 */
#pragma once
// Main screen: the HUD over the open world.

#include "Engine/UI/Button.h"
#include "Engine/UI/Joystick.h"
#include "Engine/UI/Toggle.h"
#include "Game/Play/Main/CombatPanel.h"
#include "Game/Play/Main/QuestPanel.h"
#include "Game/Play/Main/TownCameraInput.h"
#include "Game/Rules/Services/Signals.h"
#include "Game/Screens/ShopScreens/OfferButtons.h"
#include "Game/Screens/SwapItem/SwapItem.h"
#include "Game/World/WorldController/WayfarWorldController.h"
#include "Kit/UIModule/ScreenPresenter.h"

namespace Game {

class GameSoundServices;
class TeleportManager;
class ToastMessageService;
class UserCommonManager;

class MainScreenView final : public BaseView {
public:
    // Several fields bear the name of their own type, so the types are written with their
    // namespace; otherwise the field would hide the type inside this class.
    Ref<Engine::Joystick> Joystick;
    Ref<Button> BtnInventory, btnOpenPortal;
    Ref<InterstitialOfferCollapsibleView> interstitialOfferCollapsibleView;
    Ref<Game::QuestManagerItemView> QuestManagerItemView;
    Ref<Game::UICombatView> UICombatView;
    Ref<Game::AfkView> AfkView;
    Ref<Game::SwapSuggestionView> SwapSuggestionView;
    Ref<Toggle> ToggleCameraInTownMode;
    Ref<Game::TownCameraInputHandler> TownCameraInputHandler;
    // Each reference above is also listed here, so a new field has to be added in both places.
    REFLECT_DERIVED(MainScreenView, BaseView, Joystick, BtnInventory, btnOpenPortal, QuestManagerItemView, UICombatView,
                    AfkView, SwapSuggestionView, ToggleCameraInTownMode, TownCameraInputHandler,
                    interstitialOfferCollapsibleView)
};

class MainScreenPresenter final : public BaseScreenPresenter<MainScreenView>, public IMainPlayScreen {
public:
    MainScreenPresenter(Container& container, WayfarWorldController& worlds, const InventoryManager& inventory,
                        const UserCommonManager& common, TeleportManager& teleports, GameSoundServices& sounds,
                        ToastMessageService& toasts)
        : container(container), worlds(worlds), inventory(inventory), common(common), teleports(teleports),
          sounds(sounds), toasts(toasts) {}
    void OnViewReady() override;
    Task<> BindData() override;
    void Dispose() override;

private:
    // Null while there is no world.
    CameraController* Camera() const;
    void OfferSwap();
    void OnEnterTown(const EnterTownSignal& town);
    void LookOverTown(bool isOn);
    void LetResourcesFlyToPack();
    void FollowOffers();
    void ShowOffers();
    bool IsFighting() const;
    // False without a world, too, which keeps the portal button hidden.
    bool HasTown() const;
    void ShowPortalButton(); // outside the town

    // The services are references and must outlive the presenter.
    Container& container;
    WayfarWorldController& worlds;
    const InventoryManager& inventory;
    const UserCommonManager& common;
    TeleportManager& teleports;
    GameSoundServices& sounds;
    ToastMessageService& toasts;
    // Kept from the last town signal, because BindData and ShowPortalButton need it at times when
    // no signal arrives.
    bool isInTown = false;
    // The child presenters are null until OnViewReady. Dispose tests only `quests`, so all four
    // must go on being created together.
    std::shared_ptr<QuestManagerItemPresenter> quests;
    std::shared_ptr<UICombatPresenter> combat;
    std::shared_ptr<AfkPresenter> idle;
    std::shared_ptr<SwapSuggestionPresenter> swap;
};

void InstallMain(Container& project);

} // namespace Game
