#pragma once
// What enemies leave behind, and how it comes to the hero: it leaps out, lies for a moment and flies to him. Coins come
// from wherever they lie; items and hearts wait until he walks by.
//
//     world.Create(DropTag{"W_Sword", place, enemyLevel});       // anybody may drop something
//
// Who takes up what is decided by handlers, asked in the order in which they are bound.

#include "Engine/Animation/SkeletonView.h"
#include "Engine/Inject/Container.h"
#include "Engine/Render/SpriteRenderer.h"
#include "Foundation/EntityCore/EntityViews.h"
#include "Game/Data/Blueprints/Items.h"
#include "Game/Rules/UserData/Collectibles.h"

namespace Game {

// Asks for something to be dropped.
struct DropTag {
    Name AssetId;
    Vector3 Position;
    int EnemyLevel = 1, ItemInitialLevel = 0;
    float Amount = 1;
    Rarity RarityPool = Rarity::None;
};

// Coins, hearts and whatever else is an amount of something.
struct AmountDropPayload final : IDropPayload {
    float Amount = 0;
    DroppedPayloadType Type = DroppedPayloadType::Misc;
    DroppedPayloadType PayloadType() const override { return Type; }
};

// On what lies there.
struct DroppedLoot {
    std::shared_ptr<IDropPayload> Payload;
};
struct ItemDroppedComponent {
    Name ItemId, BlueprintItemId; // this piece, and its kind
    int Level = 0, EnemyLevel = 0;
    bool IsItem = false;
    DroppedPayloadType PayloadType = DroppedPayloadType::Unknown;
    REFLECT(ItemDroppedComponent, ItemId, BlueprintItemId, Level, EnemyLevel, IsItem, PayloadType)
};
struct ItemRarityComponent {
    Rarity Value = Rarity::Common;
};
struct ItemDropInitComponent {};
struct ItemDropWaitAnimationComponent {}; // it flies, and cannot be taken
struct ItemPickingUpComponent {};
struct PutDownByHeroComponent {}; // he takes it up again only after he has been away from it

// An item that the hero could not take. Screens offer him to swap it for another one.
struct DetectItemAroundWhenFullInventory {};

// The thing as one sees it, on an entity of its own.
class ItemDropEntityBehaviour final : public EntityBehaviour {
public:
    float riseHeight = 2, dropDuration = 0.6f, minRadius = 1.5f, maxRadius = 3;
    float pushDistance = 1.5f, pushDuration = 0.25f, flyDuration = 0.6f;
    Ref<SpriteRenderer> spriteRenderer;
    Ref<SkeletonView> skeletonAnimation; // the beam of its rarity
    REFLECT_DERIVED(ItemDropEntityBehaviour, EntityBehaviour, riseHeight, dropDuration, minRadius, maxRadius,
                    pushDistance, pushDuration, flyDuration, spriteRenderer, skeletonAnimation)

    void Show(const ItemDropRecord& record, Rarity rarity, bool isItem);
    void PlayDropEffect();
    // Away from him first, then to him, and gone, also when he has gone meanwhile. `onArrived` comes only with him.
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
    IDropPayload* Payload; // may be none
    std::shared_ptr<IDropPayload> SharedPayload;
    bool AddToStorage; // else it is only told, and counted when the run is over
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

// Lays an item from the hero's storage down beside him. Taking it out of there is the caller's.
void PutDownItem(World& world, const ItemDropRecord& look, std::shared_ptr<Item> item, Entity hero);

void InstallLootDropLogic(Container& project);

} // namespace Game
