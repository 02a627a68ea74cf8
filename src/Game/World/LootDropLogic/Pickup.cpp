// Creates drops and lets the hero pick them up.

#include "Engine/Async/Loop.h"
#include "Engine/Base/Log.h"
#include "Foundation/EntityCore/ViewLink.h"
#include "Foundation/REDIzar/AbilityMainFlow/Components.h"
#include "Foundation/REDIzar/CasterSystems/Components.h"
#include "Foundation/REDIzar/LogicEffectSystems/Components.h"
#include "Foundation/ToolsCollection/TransactionManager.h"
#include "Game/Data/Blueprints/MiscParam.h"
#include "Game/Data/Constants/Assets.h"
#include "Game/Data/Constants/Locations.h"
#include "Game/Rules/Services/AssetService.h"
#include "Game/Rules/Services/Signals.h"
#include "Game/Rules/UserData/InventoryManager.h"
#include "Game/Rules/UserData/ItemService.h"
#include "Game/World/CommonSystems/Components.h"
#include "Game/World/CommonSystems/NavMeshUtils.h"
#include "Game/World/GameMode/GameMode.h"
#include "Game/World/LootDropLogic/LootDropLogic.h"
#include "Game/World/WorldController/Groups.h"
#include "Kit/DataManager/HandleLocalDataServices.h"
#include "Kit/Utilities/Extensions.h"
#include "Kit/Utilities/ObjectPoolManager.h"

namespace Game {

namespace {

namespace Kind = StaticValue::AssetDefaultType;
// Used both to find the ability on the hero and to request it, so the two can't drift apart.
constexpr auto heartAbility = "PickupHeartAbility";

// Makes what a drop carries.
class DropPayloadService {
public:
    DropPayloadService(const AssetService& assets, ItemService& items, const ExpeditionMapTicketBlueprint& tickets,
                       const ExpeditionContentBlueprint& contents)
        : assets(assets), items(items), tickets(tickets), contents(contents) {}

    // The kind in the drop's table decides the class of the payload: an `Item`, a `Ticket`, or an
    // amount for everything else. The payload's type later selects the pickup handler.
    std::shared_ptr<IDropPayload> Create(const ItemDropRecord& record, const DropTag& drop) const {
        const std::string id = drop.AssetId.ToString();
        if (record.AssetType == Kind::Item) {
            // A level of 0 means that none was rolled, and the enemy's level is used.
            // `DropTag{"W_Sword", place, 7}` therefore gives an item of level 7.
            auto item = assets.GetItemModel(id, drop.RarityPool,
                                            drop.ItemInitialLevel >= 1 ? drop.ItemInitialLevel : drop.EnemyLevel, 1);
            items.GenerateStat(*item, true);
            return item;
        }
        if (record.AssetType == Kind::Ticket) return CreateTicket(id, drop);
        auto amount = std::make_shared<AmountDropPayload>();
        amount->Id = NewGuid();
        amount->BlueprintId = id;
        amount->Amount = drop.Amount;
        // The three handlers below don't accept `Misc`. Such a drop is left lying unless another
        // handler that takes it is bound.
        amount->Type = record.AssetType == Kind::Currency ? DroppedPayloadType::Currency
                       : record.AssetType == Kind::Heal   ? DroppedPayloadType::Heal
                                                          : DroppedPayloadType::Misc;
        return amount;
    }

private:
    std::shared_ptr<IDropPayload> CreateTicket(const std::string& id, const DropTag& drop) const {
        const ExpeditionMapTicketRecord& record = tickets.GetDataById(id);
        auto ticket = std::make_shared<Ticket>();
        ticket->Id = NewGuid();
        ticket->BlueprintId = id;
        // Points into the blueprint instead of copying, so the record must live as long as the
        // ticket.
        ticket->StaticData = &record;
        // The ticket follows the enemy's level, within the limits of the content it opens.
        ticket->CurrentLevel = contents.GetDataById(record.ContentId).ClampLevel(drop.EnemyLevel);
        ticket->Rarity = drop.RarityPool;
        return ticket;
    }

    const AssetService& assets;
    ItemService& items;
    const ExpeditionMapTicketBlueprint& tickets;
    const ExpeditionContentBlueprint& contents;
};

// Shared by fresh drops and items that the hero puts down. Takes a view from the pool and fills
// the entity linked to it. `payload` must not be null, since its type is read at once.
ItemDropEntityBehaviour& LayDown(World& world, const ItemDropRecord& look, ItemDroppedComponent dropped,
                                 std::shared_ptr<IDropPayload> payload, Rarity rarity, Vector3 place) {
    auto& view = ObjectPoolManager::Instance().Spawn<ItemDropEntityBehaviour>(look.ViewAddress, nullptr, place);
    const Entity loot = view.LinkedEntity;
    // Type, class and id are read here because the payload is moved into `DroppedLoot` below.
    dropped.PayloadType = payload->PayloadType();
    // Decided by the payload's class and not by the table. It controls the id, the rarity
    // component and the light beam.
    dropped.IsItem = dynamic_cast<IDroppedCollectible*>(payload.get()) != nullptr;
    if (dropped.IsItem) dropped.ItemId = payload->Id; // items only: a `Name` is never freed, and there are many coins
    world.Add(loot, dropped);
    world.Add(loot, DroppedLoot{std::move(payload)});
    world.Add(loot, TeamOwnerId{look.TeamId});
    if (dropped.IsItem) world.Add(loot, ItemRarityComponent{rarity});
    // Ties the loot to the current run. Outside the open world, `PickUpItemDropSystem` skips loot
    // without this tag.
    if (GameModeManager::CurrentGameMode != EGameMode::Normal) world.Add(loot, DungeonRuntimeSpawnerTag{});
    view.Show(look, rarity, dropped.IsItem);
    return view;
}

// Turns `DropTag` requests into loot on the ground. Requests are first copied and their entities
// queued for destruction, then spawned one by one. A request that fails is logged and not tried
// again.
class DropSystem final : public System {
public:
    static constexpr auto Order = In<WayfarSimulationGroup>;

    DropSystem(const ItemDropBlueprint& looks, const DropPayloadService& payloads, InventoryManager& inventory)
        : looks(looks), payloads(payloads), inventory(inventory) {}

    void OnUpdate() override {
        wishes.clear();
        ForEach([&](Entity wish, const DropTag& drop) {
            wishes.push_back(drop);
            Commands<EndSimulation>().Destroy(wish);
        });
        for (const DropTag& drop : wishes) {
            try {
                Spawn(drop);
            } catch (const std::exception& error) { // the other drops are still created
                Log::Error("{0} can't be dropped: {1}", drop.AssetId, error.what());
            }
        }
    }
    // Returns the views of dropped items to their pool. Pooled objects outlive the world: in the next one, the views
    // would still be visible, without an entity that can be picked up.
    void OnDestroy() override {
        // Disabled entities are included, since their views come from the same pool and have to go
        // back as well.
        ForEach<IncludeDisabled>([](const ViewLink<ItemDropEntityBehaviour>& view) {
            if (view.Value) view.Value->CleanupEntityBehaviour();
        });
    }

private:
    void Spawn(const DropTag& drop) {
        const ItemDropRecord& look = looks.GetDataById(drop.AssetId.ToString());
        const Vector3 place = NavMeshUtils::GetValidPositionAround(world, drop.Position, 0.5f, 1,
                                                                   {.MaxTries = 10, .MinEdgeDistance = 1.5f});
        // A ticket lies on the ground with the look and sound of a common item, whatever its
        // rarity. The ticket itself keeps the rolled one.
        const Rarity rarity = look.AssetType == Kind::Ticket ? Rarity::Common : drop.RarityPool;
        std::shared_ptr<IDropPayload> payload = payloads.Create(look, drop);
        // Must come before `LayDown`, which takes over the payload. The inventory then shares the
        // item with the loot on the ground.
        if (auto item = std::dynamic_pointer_cast<Item>(payload); item && drop.IsOneTime)
            inventory.Data->DroppedOnce.emplace(item->Id, item);
        LayDown(
            world, look,
            {.BlueprintItemId = drop.AssetId, .Level = static_cast<int>(drop.Amount), .EnemyLevel = drop.EnemyLevel},
            std::move(payload), rarity, place);
    }

    const ItemDropBlueprint& looks;
    const DropPayloadService& payloads;
    InventoryManager& inventory;
    std::vector<DropTag> wishes;
};

// Starts the throw of new loot, once for each, as the marker is removed right after. It runs
// before the pickup because `PlayDropEffect` adds the component that blocks it; in the other
// order, coins could be collected before they were thrown.
struct ItemDropInitSystem final : System {
    static constexpr auto Order = In<WayfarSimulationGroup>.Before<PickUpItemDropSystem>();

    void OnUpdate() override {
        ForEach<With<ItemDropInitComponent>>([&](Entity loot, const ViewLink<ItemDropEntityBehaviour>& view) {
            if (view.Value) view.Value->PlayDropEffect();
            world.Remove<ItemDropInitComponent>(loot);
        });
    }
};

} // namespace

void PutDownItem(World& world, const ItemDropRecord& look, std::shared_ptr<Item> item, Entity hero) {
    // Between 1 and 2 units from the hero, so the item may well lie within his reach.
    const Vector3 place = NavMeshUtils::GetValidPositionAround(world, world.Get<WorldTransform>(hero).Position(), 1, 2,
                                                               {.MaxTries = 10, .MinEdgeDistance = 1.5f});
    const ItemDroppedComponent dropped{.BlueprintItemId = item->BlueprintId, .Level = item->CurrentLevel};
    // Copied before `item` is moved into the call: the order in which arguments are evaluated
    // isn't fixed.
    const Rarity rarity = item->Rarity;
    const auto& view = LayDown(world, look, dropped, std::move(item), rarity, place);
    // Without it, the pickup would take the item straight back into the storage that it has just
    // left.
    world.Add(view.LinkedEntity, PutDownByHeroComponent{});
}

// Decides in each update which loot is collected. Loot that is ready and belongs to the current
// place goes to the first handler that accepts its type. If that handler agrees, the loot is
// locked and flies to the hero, and the handler's callback runs on arrival.
struct PickUpItemDropSystem final : System {
    static constexpr auto Order = In<WayfarSimulationGroup>;

    PickUpItemDropSystem(const MiscParam& params, SignalBus& signals,
                         std::vector<std::shared_ptr<IDropPickupHandler>> handlers)
        : params(params), signals(signals), handlers(std::move(handlers)) {}

    void OnUpdate() override {
        const Entity hero = world.SingleOrNone<Present<CharacterTag>>();
        const auto* him = world.Find<WorldTransform>(hero);
        if (!him) return;
        const bool isOpenWorld = GameModeManager::IsOpenWorld(world);
        // Squared once, so that distances can be compared without a root: a range of 3 is compared
        // as 9.
        const float reach = params.PickUpItemDropRange * params.PickUpItemDropRange;
        // In the tower, the result follows two seconds after the guest: nobody has the time to fetch what he has left.
        const bool comesByItself = GameModeManager::CurrentGameMode == EGameMode::Tower;
        bool isFull = false;
        ForEach<Without<ItemDropWaitAnimationComponent>>([&](Entity loot, const ItemDroppedComponent& dropped,
                                                             const WorldTransform& place, const DroppedLoot& carried,
                                                             const ViewLink<ItemDropEntityBehaviour>& view) {
            if (!view.Value) return;
            // Loot in the open world belongs to no run: it waits until the hero is back.
            if (!isOpenWorld && !world.Has<DungeonRuntimeSpawnerTag>(loot)) return;
            const Vector3 way = place.Value.T - him->Value.T;
            // Height is ignored. With a range of 2, an offset of (1, 5, 1) gives 1 + 1 = 2, which
            // is within 4.
            const bool isInRange = comesByItself || way.x * way.x + way.z * way.z <= reach;
            if (world.Has<PutDownByHeroComponent>(loot)) {
                // Stepping out of range only lifts the block. The item can be taken in a later
                // update, once the hero is back.
                if (!isInRange) world.Remove<PutDownByHeroComponent>(loot);
                return;
            }
            // Out of range, only handlers with the trigger `Auto` are considered. The first match
            // wins even if it then refuses, so the order of the bindings matters.
            auto handler = std::ranges::find_if(handlers, [&](auto& one) {
                return (isInRange || one->Trigger() == DropPickupTrigger::Auto) && one->CanHandle(dropped.PayloadType);
            });
            if (handler == handlers.end()) return;
            // The context refers to data of this loop and is valid only during the call. Handlers
            // that need something later copy it, as the callbacks below do with the hero.
            DropPickupResult result = (*handler)->TryPickUp(
                {world, hero, loot, *view.Value, dropped, carried.Payload.get(), carried.Payload, isOpenWorld});
            isFull |= result.NotifyInventoryFull;
            // Refused loot is left unchanged and offered again in the next update, so an item is
            // picked up as soon as there is room.
            if (result.NotifyInventoryFull || !result.ShouldCollect) return;
            // Excludes the loot from this query while it flies. Without it, the next update would
            // grant the same loot again.
            world.Add(loot, ItemDropWaitAnimationComponent{});
            if (result.MarkAsPickingUp) world.Add(loot, ItemPickingUpComponent{});
            view.Value->PlayCollectEffect(hero, std::move(result.OnCollectCompleted), result.AnimationDelay);
        });
        // Fired at most once in an update, however many items didn't fit.
        if (isFull) signals.Fire<DetectItemAroundWhenFullInventory>();
    }

private:
    const MiscParam& params;
    SignalBus& signals;
    std::vector<std::shared_ptr<IDropPickupHandler>> handlers;
};

namespace {

// Collects coins at any distance. The money is granted at once; the flight and the floating number
// that follows are only for show, so nothing is lost if the hero vanishes before the coins arrive.
class CurrencyDropPickupHandler final : public IDropPickupHandler {
public:
    CurrencyDropPickupHandler(TransactionManager& transactions, SignalBus& signals)
        : transactions(transactions), signals(signals) {}
    DropPickupTrigger Trigger() const override { return DropPickupTrigger::Auto; }
    bool CanHandle(DroppedPayloadType type) const override { return type == DroppedPayloadType::Currency; }

    DropPickupResult TryPickUp(const DropPickupContext& context) override {
        auto* coins = dynamic_cast<AmountDropPayload*>(context.Payload);
        // Without an amount payload, the rounded amount in `Level` is used.
        const float amount = coins ? coins->Amount : static_cast<float>(context.DroppedComponent.Level);
        auto asset =
            std::make_shared<Asset>(context.DroppedComponent.BlueprintItemId.ToString(), amount, Kind::Currency);
        if (context.AddToStorage) {
            transactions.ReceivePayout(asset, StaticValue::Location::Wayfar).Forget();
        } else {
            // In a run, the coins are only announced by this signal, with no collectible in its
            // first field.
            signals.Fire(CollectItemSignal{nullptr, asset});
        }
        const int value = context.DroppedComponent.Level;
        // The delay lets coins lie for a second before they fly; `PlayCollectEffect` adds the
        // stagger.
        return {.ShouldCollect = true,
                .AnimationDelay = 1,
                .OnCollectCompleted = [hero = context.CollectorEntity, value](World& world) {
                    // One floating number for all coins that arrive together.
                    auto* shown = world.TryEdit<ShowGoldTextComponent>(hero);
                    // A hero without the component simply shows no number.
                    if (!shown) return;
                    // While the number is switched on, coins add to it: 10, 10 and 5 show 10, 20
                    // and 25. Once it is off, the old sum is ignored and counting starts anew.
                    shown->GoldAmount = value + (world.IsOn<ShowGoldTextComponent>(hero) ? shown->GoldAmount : 0);
                    world.Switch<ShowGoldTextComponent>(hero, true);
                }};
    }

private:
    TransactionManager& transactions;
    SignalBus& signals;
};

// Collects items and tickets within reach. They are stored or reported before the animation
// starts, so no callback on arrival is needed.
class CollectibleDropPickupHandler final : public IDropPickupHandler {
public:
    CollectibleDropPickupHandler(InventoryManager& inventory, SignalBus& signals, IHandleLocalDataServices& saves)
        : inventory(inventory), signals(signals), saves(saves) {}
    DropPickupTrigger Trigger() const override { return DropPickupTrigger::InRange; }
    bool CanHandle(DroppedPayloadType type) const override {
        return type == DroppedPayloadType::Item || type == DroppedPayloadType::Ticket;
    }

    DropPickupResult TryPickUp(const DropPickupContext& context) override {
        auto item = std::dynamic_pointer_cast<Item>(context.SharedPayload);
        auto ticket = std::dynamic_pointer_cast<Ticket>(context.SharedPayload);
        if (!item && !ticket) return {};
        // Only items that go into the storage need room. Tickets, and items collected during a
        // run, skip this check.
        if (item && context.AddToStorage && !inventory.CheckCanAddItem()) return {.NotifyInventoryFull = true};
        if (!context.AddToStorage) {
            // The shared pointer is passed on, so the item outlives the entity that lay on the
            // ground.
            signals.Fire(CollectItemSignal{std::dynamic_pointer_cast<IDroppedCollectible>(context.SharedPayload)});
        } else if (item) {
            inventory.AddItemToStorage(item, StaticValue::Location::Wayfar, false);
        } else {
            inventory.AddExpeditionTicket(ticket);
        }
        // `exchange` returns the old value, so only the first pickup starts a task. Pickups at 0,
        // 0.2 and 0.4 s lead to one save at 0.5 s.
        if (!std::exchange(isSaveDue, true)) SaveSoon().Forget();
        return {.ShouldCollect = true, .MarkAsPickingUp = true};
    }

private:
    // Items that are picked up within half a second share a save.
    Task<> SaveSoon() {
        co_await DelayReal(0.5, lifetime.Token());
        // Reset before saving, so that a pickup from now on plans a save of its own.
        isSaveDue = false;
        saves.SaveInBackground();
    }

    InventoryManager& inventory;
    SignalBus& signals;
    IHandleLocalDataServices& saves;
    bool isSaveDue = false;
    // Its token ends the wait in `SaveSoon`, which uses members of this handler afterwards.
    CancelSource lifetime;
};

// Collects hearts within reach. Healing is left to an ability and is requested only when the heart
// arrives, so a hero who is gone by then gets none.
class HealDropPickupHandler final : public IDropPickupHandler {
public:
    DropPickupTrigger Trigger() const override { return DropPickupTrigger::InRange; }
    bool CanHandle(DroppedPayloadType type) const override { return type == DroppedPayloadType::Heal; }

    DropPickupResult TryPickUp(const DropPickupContext& context) override {
        return {.ShouldCollect = true, .OnCollectCompleted = [hero = context.CollectorEntity](World& world) {
                    if (const auto* abilities = world.Find<AbilityContainerElement>(hero)) {
                        auto heart =
                            std::ranges::find(*abilities, Name(heartAbility), &AbilityContainerElement::AbilityId);
                        // The hero already has the ability from an earlier heart: its instance is
                        // asked to activate, and no second one is added.
                        if (heart != abilities->end())
                            return world.AddSwitched(heart->AbilityInstance, RequestActivate{}, true);
                    }
                    // Otherwise the ability is requested at level 1. `Ensure` supplies the list if
                    // the hero has none, and requests that are already in it are kept.
                    world.Ensure<RequestAddOrUpgradeAbility>(hero).emplace_back(heartAbility, 1);
                }};
    }
};

} // namespace

// Defined in EnemyDrop.cpp and declared here instead of in a header; both signatures must match.
void RegisterEnemyDrop(SystemList& systems);

void RegisterFindDrops(SystemList& systems);

// Bindings come before the systems whose constructors use them: `DropSystem` takes the payload
// service and `PickUpItemDropSystem` the list of handlers.
void InstallLootDropLogic(Container& project) {
    RegisterComponents<ItemDropEntityBehaviour>();
    project.DeclareSignal<DetectItemAroundWhenFullInventory>();
    project.Bind<DropPayloadService>();
    // The order of these three lines is the order in which handlers are asked. They accept
    // different types, so at present it changes nothing; a new handler for one of these types has
    // to be placed with care.
    project.BindInterfacesAndSelf<CurrencyDropPickupHandler, IDropPickupHandler>();
    project.BindInterfacesAndSelf<CollectibleDropPickupHandler, IDropPickupHandler>();
    project.BindInterfacesAndSelf<HealDropPickupHandler, IDropPickupHandler>();
    auto& systems = project.Resolve<SystemList>();
    RegisterEnemyDrop(systems);
    systems.Add<DropSystem, ItemDropInitSystem, PickUpItemDropSystem>();
    RegisterFindDrops(systems);
}

} // namespace Game
