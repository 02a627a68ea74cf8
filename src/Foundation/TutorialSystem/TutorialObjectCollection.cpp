#include "Foundation/TutorialSystem/TutorialObjectCollection.h"

#include "Engine/Base/Log.h"
#include "Engine/Scene/Scene.h"

namespace Foundation {

Object* TutorialObjectCollection::GetObjectInstanceByPath(std::string_view path, bool isShowLog) {
    if (path.empty()) return nullptr;
    auto known = ObjectCollectionDic.find(path);
    // Cells of recycled lists get new names, so a cached object only counts while its name matches.
    const bool isKnown = known != ObjectCollectionDic.end() && known->second && path.ends_with(known->second->Name);
    if (isKnown && known->second->IsActive()) return known->second;
    if (Object* found = Scene::Find(path)) {
        if (known != ObjectCollectionDic.end())
            known->second = found;
        else
            ObjectCollectionDic.emplace(path, found);
        return found;
    }
    if (isKnown) return known->second;
    if (isShowLog) Log::Error("Don't find {0} object in scene", path);
    return nullptr;
}

} // namespace Foundation
