#pragma once
// The named places of a figure: its foot, its head, a weak point. What is attached there, or aimed there, finds an
// entity that moves with the unit.

#include "Foundation/EntityCore/EntityViews.h"

namespace Foundation {

class DecorationSlotController : public Component, public IEntityViewMono {
public:
    std::vector<Ref<Object>> DecorationSlots;
    REFLECT(DecorationSlotController, DecorationSlots)

    void BindEntity(World& world, Entity entity) override;
    void OnCompletedBindEntity() override;
    // The object of that place, and whose it is; null when there is none of that name.
    InitGameObjectHybridLink* GetSlotView(std::string_view slotName) const;

private:
    World* world = nullptr;
    Entity entity;
};

// On the unit.
struct DecorationSlotHybridLink {
    Ref<DecorationSlotController> Value;
};

} // namespace Foundation
