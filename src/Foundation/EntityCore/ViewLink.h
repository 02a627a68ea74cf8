#pragma once
// Component that links an entity to a view script, so that systems can query views by class:
//
//     void WeaponSlotView::BindEntity(World& world, Entity entity) { LinkView(world, entity, *this); }
//
//     ForEach([](const ViewLink<WeaponSlotView>& view) {
//         if (view.Value) view.Value->ScaleWeapon(2); });
//     if (auto* camera = SingleView<CameraController>(world)) …

#include "Engine/Entities/World.h"
#include "Engine/Scene/Ref.h"

namespace Foundation {

template<class T> struct ViewLink {
    Ref<T> Value; // null after the object was destroyed
};

// All view links of an entity, which are removed when its object returns to the pool.
struct LinkedViewType {
    using Kind = BufferElement;
    ComponentId Link = 0;
};

// Call it in `BindEntity`. Replaces a link to an earlier view of the same class.
template<class T> void LinkView(World& world, Entity entity, T& view) {
    if (!world.Has<ViewLink<T>>(entity)) world.Ensure<LinkedViewType>(entity).push_back({ComponentIdOf<ViewLink<T>>()});
    world.Add(entity, ViewLink<T>{view});
}
void UnlinkViews(World& world, Entity entity);

// Returns null when the entity has no such view.
template<class T> T* FindView(const World& world, Entity entity) {
    const ViewLink<T>* link = world.Find<ViewLink<T>>(entity);
    return link ? link->Value.Get() : nullptr;
}
// Returns the only view of its class, or null before it exists. Two of them are an error.
template<class T> T* SingleView(World& world) { return FindView<T>(world, world.SingleOrNone<Present<ViewLink<T>>>()); }

} // namespace Foundation
