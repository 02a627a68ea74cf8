#pragma once
// Death and revive of the hero. The world is paused and a popup shows the losses. The hero revives on the spot for a
// price, or respawns at his last teleport position, at first in the first town.

#include "Engine/Animation/SkeletonView.h"
#include "Engine/Entities/World.h"
#include "Engine/Inject/Hooks.h"
#include "Game/Rules/Shop/PurchaseButton.h"
#include "Game/Screens/InventoryScreens/StorageTab.h"
#include "Game/World/WorldController/WayfarWorldController.h"
#include "Kit/UIModule/ScreenPresenter.h"

namespace Game {

class CharacterBlueprint;
class DungeonGameState;
class GameSoundServices;
class InventoryManager;
class PayServices;
class UserCommonManager;
class UserDataManager;

class RevivePopupView final : public BaseView {
public:
    Ref<PurchaseButton> revive;
    Ref<Button> quickSurrender;
    Ref<Text> countDown;
    Ref<StorageItemAdapter> dropItemAdapter;
    Ref<SkeletonView> hero;
    REFLECT_DERIVED(RevivePopupView, BaseView, revive, quickSurrender, countDown, dropItemAdapter, hero)
};

struct RevivePopupModel {
    std::function<void(bool isRevived)> ReviveAction; // called once
    std::vector<Asset> DropResult;
};

class RevivePopupPresenter : public BasePopupPresenter<RevivePopupView, RevivePopupModel> {
public:
    static constexpr PopupInfo Info{.Address = "RevivePopupView", .IsEnableBlur = false, .IsOverlay = true};

    RevivePopupPresenter(const MiscParam& params, GameSoundServices& sounds, const UserDataManager& user)
        : params(params), sounds(sounds), user(user) {}
    void OnViewReady() override;
    Task<> BindData(const RevivePopupModel& model) override;
    void Dispose() override;

protected:
    virtual void ShowFallen() const;                                // the figure above the popup
    virtual std::vector<StorageItemModel> CollectDropItems() const; // shown in the popup
    virtual Task<> CountDownNumber(CancelToken token);
    virtual Task<> OnAcceptPenalty() { return Resolve(false); }
    bool IsResolved() const { return isResolved; }
    Task<> Resolve(bool isRevived); // later answers are ignored

private:
    void StartCountDown();
    void OnPay();
    void OnReviveFailed();
    Task<> RevivePlayer();

    const MiscParam& params;
    GameSoundServices& sounds;
    const UserDataManager& user;
    bool isResolved = false;
    int payments = 0; // in progress; giving up is disabled meanwhile
    CancelSource countdown;
};

// Revive popup during a run: no countdown, and no losses. Giving up revives the hero and leaves the dungeon.
class DungeonReVivePopupPresenter final : public RevivePopupPresenter {
public:
    // Without a countdown, a popup closed by a tap outside would leave the hero dead.
    static constexpr PopupInfo Info{
        .Address = "DungeonRevivePopupView", .IsEnableBlur = false, .IsCloseWhenTapOutside = false, .IsOverlay = true};

    DungeonReVivePopupPresenter(const MiscParam& params, GameSoundServices& sounds, const UserDataManager& user,
                                DungeonGameState& dungeon)
        : RevivePopupPresenter(params, sounds, user), dungeon(dungeon) {}

private:
    std::vector<StorageItemModel> CollectDropItems() const override;
    Task<> CountDownNumber(CancelToken) override { return {}; }
    Task<> OnAcceptPenalty() override;

    DungeonGameState& dungeon;
};

// Losses of a death. Taken only when the player doesn't revive.
struct DeathLosses {
    std::shared_ptr<Item> LostItem;
    int Gold = 0, Exp = 0;
};

class PlayerDeathService final : public IDisposable {
public:
    PlayerDeathService(InventoryManager& inventory, UserDataManager& user, const CharacterBlueprint& heroes,
                       SignalBus& signals, ScreenManager& screens, WayfarWorldController& worlds,
                       UserCommonManager& common, const MiscParam& params, WalletManager& wallet, PayServices& pay,
                       const DungeonGameState& dungeon)
        : inventory(inventory), user(user), heroes(heroes), signals(signals), screens(screens), worlds(worlds),
          common(common), params(params), wallet(wallet), pay(pay), dungeon(dungeon) {}

    void Dispose() override { lifetime.Cancel(); } // the service outlives its scene's world
    void OnHeroFell(World& world, Entity hero);
    DeathLosses ChooseLosses() const;
    void Take(const DeathLosses& losses, bool isOpenWorld);

private:
    static constexpr float DeathSlowMotionScale = 0.3f, DeathSlowMotionDuration = 1, StandUpDelay = 0.5f;
    static constexpr char ReviveGraceAbilityId[] = "ReviveGraceAbility", SpawnFxPath[] = "Fx_Spawn";

    Task<> Fall(Entity hero, DeathLosses losses);
    Task<> WakeUp(bool isRevived); // on the spot, or at the last teleport position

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
    const DungeonGameState& dungeon;
    Entity fallen;
    CancelSource lifetime; // of the scene
};

void InstallRevive(Container& project);
void InstallReviveScene(Container& scene);

} // namespace Game
