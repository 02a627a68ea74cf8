#pragma once
// A view on its entity, for systems that need more of it than its object: they ask for the view by its class, as they
// ask for data.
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
    Ref<T> Value; // none when the object has been destroyed
};

// Which links an entity has. When its object goes back to the pool, they go too: it will serve somebody else.
struct LinkedViewType {
    using Kind = BufferElement;
    ComponentId Link = 0;
};

// In `BindEntity`. The next view of the same class takes the place of this one.
template<class T> void LinkView(World& world, Entity entity, T& view) {
    if (!world.Has<ViewLink<T>>(entity)) world.Ensure<LinkedViewType>(entity).push_back({ComponentIdOf<ViewLink<T>>()});
    world.Add(entity, ViewLink<T>{view});
}
void UnlinkViews(World& world, Entity entity);

// None when the entity has no such view.
template<class T> T* FindView(const World& world, Entity entity) {
    const ViewLink<T>* link = world.Find<ViewLink<T>>(entity);
    return link ? link->Value.Get() : nullptr;
}
// The only one of its class; none before it is there. A second one is an error.
template<class T> T* SingleView(World& world) { return FindView<T>(world, world.SingleOrNone<Present<ViewLink<T>>>()); }

} // namespace Foundation
