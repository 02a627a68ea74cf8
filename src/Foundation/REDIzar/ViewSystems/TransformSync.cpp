/*
 * Copies positions, and scales if wanted, from sources to targets in one pass per LateTick.
 * Entries lie in a dense vector, and a map from item to index makes adding and removing fast; both
 * must change together.
 */
#include "Foundation/REDIzar/ViewSystems/TransformSync.h"

namespace Foundation {

bool TransformPositionSyncBatchManagerBase::AddOrUpdatePositionSync(const void* item, Object* source, Object* target) {
    if (isDisposed || !source || !target || !source->IsAlive() || !target->IsAlive()) return false;
    auto [place, isNew] = places.try_emplace(item, entries.size());
    if (isNew) entries.emplace_back();
    entries[place->second] = {item, source, target};
    return true;
}

bool TransformPositionSyncBatchManagerBase::Remove(const void* item) {
    auto found = places.find(item);
    if (found == places.end()) return false;
    RemoveAt(found->second);
    return true;
}

void TransformPositionSyncBatchManagerBase::RemoveAt(size_t place) {
    places.erase(entries[place].Item);
    if (place + 1 < entries.size()) {
        entries[place] = entries.back();
        // The moved entry needs its new index: removing place 1 of 4 puts the entry from place 3
        // there.
        places[entries[place].Item] = place;
    }
    entries.pop_back();
}

void TransformPositionSyncBatchManagerBase::LateTick() {
    // Runs backwards, because RemoveAt fills the gap with the last entry, which has then been
    // checked already.
    for (size_t i = entries.size(); i-- > 0;) {
        if (!entries[i].Source || !entries[i].Target) RemoveAt(i);
    }
    const bool withScale = SyncScale();
    for (Entry& entry : entries) {
        Object &source = *entry.Source, &target = *entry.Target;
        if (!target.IsActive()) continue;
        if (target.Position() != source.Position()) target.SetPosition(source.Position());
        if (withScale && !Approximately(target.LocalScale(), source.Scale())) target.SetLocalScale(source.Scale());
    }
}

} // namespace Foundation
