#pragma once
// Batched transform sync: objects follow others without being their children, such as a health bar its unit. One
// manager per kind updates all visible ones after everything else has moved.
//
//     class VisualObjectHolderSyncManager final : public TransformPositionSyncBatchManagerBase {
//     public:
//         bool Register(VisualController* view, Object* holder) {
//             return AddOrUpdatePositionSync(view, &view->Owner(), holder);    // the holder follows the view
//         }
//     protected:
//         bool SyncScale() const override { return true; }
//     };
//     container.BindInterfacesAndSelf<VisualObjectHolderSyncManager, ITransformAccessBatchManager>();

#include "Engine/Inject/Hooks.h"
#include "Engine/Scene/Object.h"

namespace Foundation {

// Bind derived classes in the main scene's container, which updates them once a frame.
struct ITransformAccessBatchManager : ILateTickable, IDisposable {};

class TransformPositionSyncBatchManagerBase : public ITransformAccessBatchManager {
public:
    void LateTick() final;
    void Dispose() override { entries.clear(), places.clear(), isDisposed = true; }

protected:
    virtual bool SyncScale() const { return false; } // true: the target also gets the source's world scale

    // An item has one target; adding it again replaces its entry. Returns false when one of the objects was destroyed.
    bool AddOrUpdatePositionSync(const void* item, Object* source, Object* target);
    bool Remove(const void* item); // entries of destroyed objects are removed automatically
    size_t Count() const { return entries.size(); }

private:
    struct Entry {
        const void* Item;
        Ref<Object> Source, Target;
    };
    void RemoveAt(size_t place); // the last entry takes its place

    std::vector<Entry> entries;
    std::unordered_map<const void*, size_t> places;
    bool isDisposed = false;
};

} // namespace Foundation
