/*
 * Carries the hero from the death tag to standing up again. PlayerDeathHandleSystem finds the
 * tagged hero and calls PlayerDeathService, which pauses the world, chooses the losses, plays the
 * fall and opens one of two popups. The popup gives a single answer through ReviveAction: yes
 * wakes the hero where he lies, no takes the losses and respawns him at the last teleport
 * position. The losses are fixed before the popup opens, so those it lists are the ones taken.
 * Player input stays off from the fall until WakeUp has finished the standing up.
 */
#include "Game/Play/Revive/Revive.h"

#include "Engine/Async/Loop.h"
#include "Foundation/EntityCore/GlobalRandom.h"
#include "Foundation/EntityCore/ViewLink.h"
#include "Foundation/REDIzar/CasterSystems/Components.h"
#include "Foundation/ToolsCollection/Wallet.h"
#include "Game/Data/Blueprints/Units.h"
#include "Game/Data/Constants/Assets.h"
#include "Game/Data/Constants/LocalizeKeys.h"
#include "Game/Data/Constants/Locations.h"
#include "Game/Play/Bosses/Components.h"
#include "Game/Rules/Services/PayServices.h"
#include "Game/Rules/Services/SpawnVfx.h"
#include "Game/Rules/Sound/GameSoundServices.h"
#include "Game/Rules/UserData/InventoryManager.h"
#include "Game/Rules/UserData/UserCommonManager.h"
#include "Game/Rules/UserData/UserDataManager.h"
#include "Game/Screens/HeroScreens/HeroScreens.h"
#include "Game/World/CharacterController/CharacterController.h"
#include "Game/World/CommonSystems/Components.h"
#include "Game/World/CommonSystems/WorldStart.h"
#include "Game/World/GameMode/DungeonGameState.h"
#include "Game/World/GameMode/GameMode.h"
#include "Game/World/TeleportFlow/TeleportManager.h"
#include "Game/World/View/SlowMotion.h"
#include "Game/World/View/VisualController.h"
#include "Game/World/WorldController/Groups.h"
#include "Kit/Localization/TextLocalizer.h"
#include "Kit/UIModule/ScreenManager.h"

namespace Game {

// ---- Popup

void RevivePopupPresenter::OnViewReady() {
    View->quickSurrender->OnClick.Add([this] {
        if (payments == 0) OnAcceptPenalty().Forget();
    });
}

Task<> RevivePopupPresenter::BindData(const RevivePopupModel&) {
    isResolved = false;
    payments = 0;
    ShowFallen();
    View->dropItemAdapter->InitItemAdapter(CollectDropItems());
    StartCountDown();
    const std::weak_ptr self = weak_from_this(); // the payment may end after the popup was destroyed
    auto revive = [this, self](auto&) {
        if (!self.expired()) RevivePlayer().Forget();
    };
    auto fail = [this, self](auto&) {
        if (!self.expired()) OnReviveFailed();
    };
    // OnTap counts a payment up and OnFailed counts it down. OnComplete leaves the count alone, so
    // giving up stays blocked while the popup closes after a success.
    View->revive->BindData(params.RevivePackageId, {.OnComplete = revive,
                                                    .OnFailed = fail,
                                                    .OnTap = [this] { OnPay(); },
                                                    .LabelKey = Texts::RevivePopupResurrectNow,
                                                    .OpenRewardPopup = false});
    return {};
}

void RevivePopupPresenter::ShowFallen() const { ShowSelectedHero(*View->hero, user); }

std::vector<StorageItemModel> RevivePopupPresenter::CollectDropItems() const {
    std::vector<StorageItemModel> lost;
    for (const Asset& asset : Model->DropResult)
        lost.push_back({.Id = asset.AssetId, .AssetType = asset.AssetType, .Value = ToInt(asset.Amount)});
    return lost;
}

// A tap outside closes the popup, but its countdown continues: the player gives up when it is over.
void RevivePopupPresenter::Dispose() {
    if (ScreenStatus() != ScreenStatus::Closed) countdown.Cancel();
}

void RevivePopupPresenter::StartCountDown() {
    // OnPay may have cancelled the previous source, so every start takes a new one and counts from
    // 5 again.
    countdown = {};
    CountDownNumber(countdown.Token()).Forget();
}

void RevivePopupPresenter::OnPay() {
    ++payments;
    countdown.Cancel(); // no time limit while paying
}

// A second tap during a payment fails at once; the first payment is still running.
void RevivePopupPresenter::OnReviveFailed() {
    // Two taps make the count 2. The second tap's failure lowers it to 1 and nothing restarts; if
    // the first payment fails too, it reaches 0 and the countdown begins anew.
    if (--payments == 0 && !isResolved) StartCountDown();
}

Task<> RevivePopupPresenter::CountDownNumber(CancelToken token) {
    // Shows 5, 4, 3, 2, 1 for a second each, then gives up for the player.
    for (int seconds = 5; seconds >= 1; --seconds) {
        Localize(View->countDown, DefaultTable, Texts::TxtRevive, seconds);
        co_await Delay(1, token);
    }
    co_await Resolve(false);
}

Task<> RevivePopupPresenter::Resolve(bool isRevived) {
    // The countdown, the surrender button and a finished payment can all end up here; the first
    // one sets the flag and the others return.
    if (std::exchange(isResolved, true)) co_return;
    countdown.Cancel();
    // Copied into the coroutine because the presenter and its model may be gone once the view has
    // closed. After the wait only locals are used.
    auto answer = Model->ReviveAction;
    co_await CloseViewAsync();
    answer(isRevived);
}

Task<> RevivePopupPresenter::RevivePlayer() {
    const auto self = shared_from_this(); // the scene may be unloaded while the popup closes
    co_await Resolve(true);
    sounds.PlaySound(StaticValue::SoundString::ReviveAudio);
}

// ---- Popup in a dungeon

// The loot of the run. The player keeps it, whatever he answers.
std::vector<StorageItemModel> DungeonReVivePopupPresenter::CollectDropItems() const {
    // Replaces the list of losses, so DropResult isn't shown here. Each collectible gets an entry
    // of its own with value 1, while a currency is one entry with its amount.
    std::vector<StorageItemModel> items;
    const DungeonLoot& found = dungeon.GetCachedLootSnapshot();
    for (const auto& [id, thing] : found.Collectibles)
        items.push_back({.Id = thing->BlueprintId,
                         .AssetType = EnumText(thing->PayloadType()),
                         .Value = 1,
                         .Level = thing->GetInitialLevel()});
    for (const auto& [id, money] : found.Currencies)
        items.push_back({.Id = id, .AssetType = money.AssetType, .Value = ToInt(money.Amount)});
    return items;
}

Task<> DungeonReVivePopupPresenter::OnAcceptPenalty() {
    // Resolve ignores a second answer, but the request to leave below would still be sent again
    // without this check.
    if (IsResolved()) co_return;
    // Taken before the wait, as the presenter may be destroyed while the popup closes. Resolving
    // with true also keeps Take from being called.
    DungeonGameState& left = dungeon;
    co_await Resolve(true);
    left.RequestOutDungeon(false);
}

// ---- Losses

DeathLosses PlayerDeathService::ChooseLosses() const {
    DeathLosses losses;
    // Each surrender without a lost item raises the count, and losing one resets it. With a base
    // of 0.1, a step of 0.05 and a count of 3, the chance is 0.25.
    const float chance = params.BaseItemDeathDropPercent +
                         params.StepItemDeathDropPercent * static_cast<float>(user.GetItemDropStepCount());
    // The first test matters for a chance of 0: a roll of exactly 0 would pass the second.
    if (chance > 0 && GlobalRandom::NextFloat() <= chance) {
        // The rule is read from the record of level 1, whatever the hero's level. Without that
        // record, equipped items can't be lost.
        const auto* first = heroes.GetDataById(user.GetSelectedCharacterId()).GetLevelRecordOrNull(1);
        const bool isWornToo = first && first->IsDropEquippedItem;
        std::vector<std::shared_ptr<Item>> candidates;
        for (const auto& [id, item] : inventory.GetStorageItems()) {
            if (StaticValue::Location::IsLooted(item->FromSource) && !item->IsSalvaging &&
                (isWornToo || !item->IsEquipped))
                candidates.push_back(item);
        }
        // The size is the upper bound, so NextInt must exclude it. With no candidates LostItem
        // stays null, and Take counts the death as one without a loss.
        if (!candidates.empty())
            losses.LostItem = candidates[GlobalRandom::NextInt(0, static_cast<int>(candidates.size()))];
    }
    // The smaller value counts: with a penalty of 0.1 and current progress of 0.04, only 0.04 is
    // converted to experience.
    losses.Exp =
        ToInt(user.ConvertPercentToExpValue(std::min(params.ExpDeathDropPercent, user.GetCurrentExpPercentValue())));
    float share = params.MinDeathDropGoldPercent;
    // A step of 0 or less turns the roll off and leaves the minimum share; it would also be a
    // divisor below.
    if (const float step = params.DeathDropGoldStepPercent; step > 0) {
        share = GlobalRandom::Range(params.MinDeathDropGoldPercent, params.MaxDeathDropGoldPercent);
        // Snaps the roll to a multiple of the step: 0.13 with a step of 0.05 gives 2.6, rounded to
        // 3, so the share is 0.15.
        share = step * static_cast<float>(RoundHalfEven(share / step));
    }
    const Currency* gold = wallet.Get(StaticValue::CurrencyType::Gold);
    // Rounded down: a share of 0.15 of 333 gold is 49.95, so 49 is lost.
    losses.Gold = gold ? ToInt(std::floor(share * static_cast<float>(gold->Get()))) : 0;
    return losses;
}

void PlayerDeathService::Take(const DeathLosses& losses, bool isOpenWorld) {
    if (losses.LostItem) {
        // The reference stays valid after the removal below, because `losses` shares ownership of
        // the item.
        const std::string& id = losses.LostItem->Id;
        // A worn item is first taken off, while the inventory still holds it.
        if (losses.LostItem->IsEquipped) {
            user.RemoveItemFromBackpack(id);
            inventory.ChangeItemEquipState(id, false);
        }
        inventory.TryRemove(id, StaticValue::Location::HeroDeath);
        user.ResetItemDropStepCount();
    } else {
        user.IncreaseItemDropStepCount();
    }
    if (!isOpenWorld) return; // gold and experience are only lost in the open world
    if (losses.Exp > 0) user.ReceiveExp(-losses.Exp);
    if (losses.Gold > 0) {
        const CostRecord price{StaticValue::CurrencyType::Gold, static_cast<float>(losses.Gold), "Currency"};
        pay.MakePayments(price, StaticValue::Location::HeroDeath).Forget();
    }
}

// ---- Death and revive

void PlayerDeathService::OnHeroFell(World& world, Entity hero) {
    world.Switch<DeathTag>(hero, false); // keeps the entity until the hero is created anew
    // Health stays 0, so the tag returns whenever the world runs, for instance after another screen was closed.
    if (std::exchange(fallen, hero) == hero) return;
    // Reached once per hero entity. A tag that came back is stopped above, while the new entity
    // made after WakeUp differs from `fallen` and can die again.
    worlds.PauseGame();
    // Sends the enemies that were chasing back to their guard places, so they don't go on with the
    // fight after the pause.
    world.ForEach<Present<EnemyAggroComponent, ReturnGuardStateTag>, With<AggroStateTag>>([&](Entity enemy) {
        world.Switch<AggroStateTag>(enemy, false);
        world.Switch<ReturnGuardStateTag>(enemy, true);
    });
    Fall(hero, ChooseLosses()).Forget();
}

Task<> PlayerDeathService::Fall(Entity hero, DeathLosses losses) {
    const CancelToken token = lifetime.Token();
    signals.Fire(PlayerInputStateSignal{false});
    if (Ref<VisualController> figure = FindView<VisualController>(*worlds.WorldInstance(), hero)) {
        // Lives until the end of this block, so normal speed is back before the popup opens.
        const SlowMotion slowly(DeathSlowMotionScale);
        auto fall = figure->SetAnimation(VisualController::Dead, 1, 0.1f);
        // The figure may be destroyed during the fall; the wait then ends instead of reading a
        // dead view.
        auto lies = [figure, fall] { return !figure || fall->HasEnded; };
        co_await Until(lies, token);
        // Real time, because the game is slowed to 0.3: one second of game time would last about
        // 3.3 seconds.
        co_await DelayReal(DeathSlowMotionDuration, token);
    }

    // The player may have opened another screen during the fall. The countdown begins when he is back.
    auto isBack = [this] { return !worlds.IsCovered(); };
    co_await Until(isBack, token);

    RevivePopupModel model;
    if (losses.LostItem) model.DropResult.emplace_back(losses.LostItem->BlueprintId, 1.f, "Item");
    if (losses.Gold > 0)
        model.DropResult.emplace_back(StaticValue::CurrencyType::Gold, static_cast<float>(losses.Gold), "Currency");
    if (losses.Exp > 0) model.DropResult.emplace_back("Exp", static_cast<float>(losses.Exp), "Exp");
    // The losses are captured by value, which also keeps the lost item alive until the answer
    // comes.
    model.ReviveAction = [this, losses](bool isRevived) {
        if (!worlds.IsWorldAlive()) return; // the scene was unloaded while the popup closed
        if (isRevived) return WakeUp(true).Forget();
        signals.Fire(ChangeEntrySignal{ChangeEntrySignal::DeathWithoutRevive});
        Take(losses, GameModeManager::IsOpenWorld(*worlds.WorldInstance()));
        WakeUp(false).Forget();
    };
    if (dungeon.IsOnDungeon)
        co_await screens.OpenScreen<DungeonReVivePopupPresenter>(std::move(model));
    else
        co_await screens.OpenScreen<RevivePopupPresenter>(std::move(model));
}

Task<> PlayerDeathService::WakeUp(bool isRevived) {
    const CancelToken token = lifetime.Token();
    World& world = *worlds.WorldInstance();
    Vector3 place = common.GetLastTeleportPosition();
    // The old position has to be read before the entity is destroyed. In a respawn the teleport
    // position stays.
    if (Entity old = world.SingleOrNone<Present<CharacterTag>>()) {
        if (isRevived) place = world.Get<LocalTransform>(old).Position; // he may have been moved since his death
        world.Destroy(old);
    }
    signals.Fire(PlayerRespawnSingal{user.GetSelectedCharacterId(), place, false, isRevived});
    // The signal above asks for a new hero, who doesn't exist yet. He is looked up after three
    // frames, and the code below allows for finding none.
    co_await Frames(3, token);
    const Entity hero = world.SingleOrNone<Present<CharacterTag>>();
    if (hero && isRevived) { // protection from the enemies around him
        auto& commands = world.CommandsAt<EndSimulation>();
        commands.EnsureBuffer<RequestAddOrUpgradeAbility>(hero);
        commands.Append(hero, RequestAddOrUpgradeAbility(ReviveGraceAbilityId, 1));
    } else if (hero) {
        CreateVfx(world, SpawnFxPath, hero, 1);
    }
    if (Ref<VisualController> figure = FindView<VisualController>(world, hero)) {
        if (!isRevived) figure->FadeInOut(true, 0.6f);
        figure->SetAnimation(VisualController::Dead, 1, 0)->TrackTime = 10; // starts at the end of the animation: lying
        co_await Delay(StandUpDelay, token);
        if (figure) figure->SetAnimation(VisualController::Idle, 1, 0.5f);
    }
    signals.Fire(PlayerInputStateSignal{true});
    if (isRevived) co_return;
    co_await Delay(StandUpDelay, token);
    // Follows the DeathWithoutRevive entry sent at the surrender; a revived hero gets neither of
    // them.
    signals.Fire(ChangeEntrySignal{ChangeEntrySignal::Walk});
}

namespace {

class PlayerDeathHandleSystem final : public System {
public:
    static constexpr auto Order = In<WayfarPresentGroup>.Last();

    explicit PlayerDeathHandleSystem(PlayerDeathService& service) : service(service) {}
    void OnUpdate() override {
        // The loop only remembers the hero. OnHeroFell switches tags and runs a query of its own,
        // so it is called after the iteration has ended.
        Entity fallen;
        ForEach<With<DeathTag, CharacterTag>, Without<MainStoryPlayerTag>>([&](Entity hero) { fallen = hero; });
        if (fallen) service.OnHeroFell(world, fallen);
    }

private:
    PlayerDeathService& service;
};

} // namespace

void InstallRevive(Container& project) {
    RegisterComponents<RevivePopupView>();
    RegisterScreens<DungeonReVivePopupPresenter, RevivePopupPresenter>();
    project.Resolve<SystemList>().Add<PlayerDeathHandleSystem>();
}

void InstallReviveScene(Container& scene) { scene.Bind<PlayerDeathService>(); }

} // namespace Game
