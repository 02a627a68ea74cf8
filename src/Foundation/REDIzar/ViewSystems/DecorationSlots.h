#pragma once
// Attachment points of a figure (foot, head, weak point), each with an entity that moves with the unit.

#include "Foundation/EntityCore/EntityViews.h"

namespace Foundation {

class DecorationSlotController : public Component, public IEntityViewMono {
public:
    std::vector<Ref<Object>> DecorationSlots;
    REFLECT(DecorationSlotController, DecorationSlots)

    void BindEntity(World& world, Entity entity) override;
    void OnCompletedBindEntity() override;
    // The slot's object and its unit; null when there is no slot of that name.
    InitGameObjectHybridLink* GetSlotView(std::string_view slotName) const;

private:
    World* world = nullptr;
    Entity entity;
};

// Component on the unit: its decoration slots.
struct DecorationSlotHybridLink {
    Ref<DecorationSlotController> Value;
};

} // namespace Foundation
