#pragma once
// The hero has fallen. The world stands still, he sits down against his pack, and the player sees what rolls away. He may
// pay, and the hero gets up where he is with everything he had. Otherwise he wakes where he last came through a teleport,
// or by the fire of the first town.

#include "Engine/Entities/World.h"
#include "Game/Rules/Shop/PurchaseButton.h"
#include "Game/Screens/InventoryScreens/InventoryScreen.h"
#include "Game/World/WorldController/WayfarWorldController.h"

namespace Game {

class GameSoundServices;
class UserCommonManager;

class RevivePopupView final : public BaseView {
public:
    Ref<PurchaseButton> revive;
    Ref<Button> quickSurrender;
    Ref<Text> countDown;
    Ref<StorageItemAdapter> dropItemAdapter;
    REFLECT_DERIVED(RevivePopupView, BaseView, revive, quickSurrender, countDown, dropItemAdapter)
};

struct RevivePopupModel {
    std::function<void(bool isRevived)> ReviveAction; // told once
    std::vector<Asset> DropResult;
};

class RevivePopupPresenter final : public BasePopupPresenter<RevivePopupView, RevivePopupModel> {
public:
    static constexpr PopupInfo Info{.Address = "RevivePopupView", .IsEnableBlur = false, .IsOverlay = true};

    RevivePopupPresenter(const MiscParam& params, GameSoundServices& sounds) : params(params), sounds(sounds) {}
    void OnViewReady() override;
    Task<> BindData(const RevivePopupModel& model) override;
    void Dispose() override;

private:
    void StartCountDown();
    Task<> CountDownNumber(CancelToken token);
    void OnPay();
    void OnReviveFailed();
    Task<> Resolve(bool isRevived); // the first answer counts
    Task<> RevivePlayer();

    const MiscParam& params;
    GameSoundServices& sounds;
    bool isResolved = false;
    int payments = 0; // under way; nobody gives up meanwhile
    CancelSource countdown;
};

// What his death costs. Nothing is taken before it is certain that he goes home.
struct DeathLosses {
    std::shared_ptr<Item> LostItem;
    int Gold = 0, Exp = 0;
};

class PlayerDeathService {
public:
    PlayerDeathService(InventoryManager& inventory, UserDataManager& user, const CharacterBlueprint& heroes,
                       SignalBus& signals, ScreenManager& screens, WayfarWorldController& worlds,
                       UserCommonManager& common, const MiscParam& params, WalletManager& wallet, PayServices& pay)
        : inventory(inventory), user(user), heroes(heroes), signals(signals), screens(screens), worlds(worlds),
          common(common), params(params), wallet(wallet), pay(pay) {}

    void OnHeroFell(World& world, Entity hero);
    DeathLosses ChooseLosses() const;
    void Take(const DeathLosses& losses, bool isOpenWorld);

private:
    static constexpr float DeathSlowMotionScale = 0.3f, DeathSlowMotionDuration = 1, StandUpDelay = 0.5f;
    static constexpr char ReviveGraceAbilityId[] = "ReviveGraceAbility", SpawnFxPath[] = "Fx_Spawn";

    Task<> Fall(Entity hero, DeathLosses losses);
    Task<> WakeUp(Vector3 place, bool isRevived);

    InventoryManager& inventory;
    UserDataManager& user;
    const CharacterBlueprint& heroes;
    SignalBus& signals;
    ScreenManager& screens;
    WayfarWorldController& worlds;
    UserCommonManager& common;
    const MiscParam& params;
    WalletManager& wallet;
    PayServices& pay;
    Entity fallen;
    CancelSource lifetime; // of the scene
};

void InstallRevive(Container& project);
void InstallReviveScene(Container& scene);

} // namespace Game
