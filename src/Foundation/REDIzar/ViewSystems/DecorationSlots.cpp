/*
 * Turns the marked places of a unit's view into slot entities that are children of the unit.
 * BindEntity has to come first, since it stores the world and entity that OnCompletedBindEntity
 * works with. That second step creates the slots, links each place to its entity, and resolves the
 * weak point by name.
 */
#include "Foundation/REDIzar/ViewSystems/DecorationSlots.h"

#include "Foundation/REDIzar/AbilityMainFlow/Components.h"

namespace Foundation {

void DecorationSlotController::BindEntity(World& world, Entity entity) {
    this->world = &world;
    this->entity = entity;
    world.Add(entity, DecorationSlotHybridLink{this});
}

void DecorationSlotController::OnCompletedBindEntity() {
    Buffer<DecorationSlot> slots;
    // Gives offsets relative to the unit: for an unrotated, unscaled unit at x = 10, a place at x
    // = 12 gets a local x of 2.
    const Matrix4 toUnit = Inverse(Owner().WorldMatrix());
    for (auto& place : DecorationSlots) {
        if (!place) continue;
        Matrix4 offset = toUnit * place->WorldMatrix();
        Entity slot = world->Create(EntityName{place->Name}, LocalTransform{offset.T, offset.Rotation()},
                                    WorldTransform{}, Parent{entity});
        place->Require<InitGameObjectHybridLink>().LinkedEntity = slot;
        slots.push_back({place->Name, slot});
    }
    auto& group = world->Ensure<LinkedEntity>(entity); // the slot entities are destroyed with the unit
    // A new group begins with the unit itself, ahead of its slots.
    if (group.empty()) group.push_back({entity});
    for (const DecorationSlot& slot : slots) group.push_back({slot.LinkedEntity});

    // A weak point that is already set is kept.
    if (WeakPoint* weak = world->TryEdit<WeakPoint>(entity); weak && !weak->WeakPointEntity) {
        auto found = std::find_if(slots.begin(), slots.end(),
                                  [&](auto& slot) { return slot.DecorationSlotName == weak->WeakPointName; });
        if (found != slots.end()) weak->WeakPointEntity = found->LinkedEntity;
    }
    // Moved last, because the steps above still read the list.
    world->Add(entity, std::move(slots));
}

InitGameObjectHybridLink* DecorationSlotController::GetSlotView(std::string_view slotName) const {
    for (auto& place : DecorationSlots) {
        if (place && place->Name == slotName) return place->Get<InitGameObjectHybridLink>();
    }
    return nullptr;
}

} // namespace Foundation
