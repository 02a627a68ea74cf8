#pragma once
// Objects that follow others without being their children: a health bar its unit, what a figure carries its hand. One
// manager for each kind moves those that are shown in one pass, after everything else of the frame has moved.
//
//     class VisualObjectHolderSyncManager final : public TransformPositionSyncBatchManagerBase {
//     public:
//         bool Register(VisualController* view, Object* holder) { return AddOrUpdatePositionSync(view, &view->Owner(),
//         holder); }
//     protected:
//         bool SyncScale() const override { return true; }
//     };
//     container.BindInterfacesAndSelf<VisualObjectHolderSyncManager, ITransformAccessBatchManager>();

#include "Engine/Inject/Hooks.h"
#include "Engine/Scene/Object.h"

namespace Foundation {

// Whatever is of this kind belongs into the container of the main scene, which runs it once a frame.
struct ITransformAccessBatchManager : ILateTickable, IDisposable {};

class TransformPositionSyncBatchManagerBase : public ITransformAccessBatchManager {
public:
    void LateTick() final;
    void Dispose() override { entries.clear(), places.clear(), isDisposed = true; }

protected:
    virtual bool SyncScale() const { return false; } // the target's own scale becomes the source's in the world

    // An item has one target; adding it again changes its entry. False when one of the two objects has gone.
    bool AddOrUpdatePositionSync(const void* item, Object* source, Object* target);
    bool Remove(const void* item); // entries of destroyed objects go by themselves
    size_t Count() const { return entries.size(); }

private:
    struct Entry {
        const void* Item;
        Ref<Object> Source, Target;
    };
    void RemoveAt(size_t place); // the last one takes its place

    std::vector<Entry> entries;
    std::unordered_map<const void*, size_t> places;
    bool isDisposed = false;
};

} // namespace Foundation
