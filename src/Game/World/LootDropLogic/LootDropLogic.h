#pragma once
// Loot drops and their pickup. Coins fly to the hero from anywhere; items and hearts wait until he is near, except in the
// tower.
//
//     world.Create(DropTag{"W_Sword", place, enemyLevel});
//
// `IDropPickupHandler`s decide who collects what. They are asked in the order of their bindings.

#include "Engine/Animation/SkeletonView.h"
#include "Engine/Inject/Container.h"
#include "Engine/Render/SpriteRenderer.h"
#include "Foundation/EntityCore/EntityViews.h"
#include "Game/Data/Blueprints/Items.h"
#include "Game/Rules/UserData/Collectibles.h"

namespace Game {

// Request for a drop.
struct DropTag {
    Name AssetId;
    Vector3 Position;
    int EnemyLevel = 1, ItemInitialLevel = 0;
    float Amount = 1;
    Rarity RarityPool = Rarity::None;
    bool IsOneTime = false; // can't be won again: an item is saved before it is picked up
};

// A drop with an amount, such as coins or hearts.
struct AmountDropPayload final : IDropPayload {
    float Amount = 0;
    DroppedPayloadType Type = DroppedPayloadType::Misc;
    DroppedPayloadType PayloadType() const override { return Type; }
};

// ---- Components of dropped loot
struct DroppedLoot {
    std::shared_ptr<IDropPayload> Payload;
};
struct ItemDroppedComponent {
    Name ItemId, BlueprintItemId; // id of this item, id of its blueprint
    int Level = 0, EnemyLevel = 0;
    bool IsItem = false;
    DroppedPayloadType PayloadType = DroppedPayloadType::Unknown;
    REFLECT(ItemDroppedComponent, ItemId, BlueprintItemId, Level, EnemyLevel, IsItem, PayloadType)
};
struct ItemRarityComponent {
    Rarity Value = Rarity::Common;
};
struct ItemDropInitComponent {};
struct ItemDropWaitAnimationComponent {}; // being thrown: can't be picked up
struct ItemPickingUpComponent {};
struct PutDownByHeroComponent {}; // can't be picked up until the hero has moved away

// An item that didn't fit into the hero's storage. Screens offer to swap it.
struct DetectItemAroundWhenFullInventory {};

// View of a drop, an object with an entity of its own.
class ItemDropEntityBehaviour final : public EntityBehaviour {
public:
    float riseHeight = 2, dropDuration = 0.6f, minRadius = 1.5f, maxRadius = 3;
    float pushDistance = 1.5f, pushDuration = 0.25f, flyDuration = 0.6f;
    Ref<SpriteRenderer> spriteRenderer;
    Ref<SkeletonView> skeletonAnimation; // light beam in the colour of its rarity
    REFLECT_DERIVED(ItemDropEntityBehaviour, EntityBehaviour, riseHeight, dropDuration, minRadius, maxRadius,
                    pushDistance, pushDuration, flyDuration, spriteRenderer, skeletonAnimation)

    void Show(const ItemDropRecord& record, Rarity rarity, bool isItem);
    void PlayDropEffect();
    // Collect animation: away from the hero, then to him; then the object is released.
    // `onArrived` is only called if the hero still exists.
    void PlayCollectEffect(Entity hero, std::function<void(World&)> onArrived, float wait);

protected:
    void BindEntity(World& world, Entity entity) override;
    void OnDisableInternal() override;

private:
    void JumpTo(Vector3 place, std::function<void()> onLanded);
};

enum class DropPickupTrigger { Auto, InRange };

struct DropPickupContext {
    Engine::World& World;
    Entity CollectorEntity, DropEntity;
    ItemDropEntityBehaviour& DropBehaviour;
    const ItemDroppedComponent& DroppedComponent;
    IDropPayload* Payload; // may be null
    std::shared_ptr<IDropPayload> SharedPayload;
    bool AddToStorage; // false: only reported, and granted at the end of the run
};
struct DropPickupResult {
    bool ShouldCollect = false, NotifyInventoryFull = false, MarkAsPickingUp = false;
    float AnimationDelay = 0;
    std::function<void(World&)> OnCollectCompleted;
};

class IDropPickupHandler {
public:
    virtual ~IDropPickupHandler() = default;
    virtual DropPickupTrigger Trigger() const = 0;
    virtual bool CanHandle(DroppedPayloadType type) const = 0;
    virtual DropPickupResult TryPickUp(const DropPickupContext& context) = 0;
};

struct PickUpItemDropSystem;

// Drops an item beside the hero. The caller removes it from the storage.
void PutDownItem(World& world, const ItemDropRecord& look, std::shared_ptr<Item> item, Entity hero);

void InstallLootDropLogic(Container& project);

} // namespace Game
