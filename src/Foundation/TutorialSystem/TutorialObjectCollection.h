#pragma once
// Finds scene objects for tutorial steps, by name or by a path "a/b/c" from the root of the scene.

#include "Engine/Scene/Object.h"

namespace Foundation {

class TutorialObjectCollection {
public:
    // Returns null if nothing is found, and logs it if wanted. Results are cached; a hidden object is replaced by a
    // visible one of the same name.
    static Object* GetObjectInstanceByPath(std::string_view path, bool isShowLog = true);
    static void Clear() { ObjectCollectionDic.clear(); }

private:
    static inline std::map<std::string, Ref<Object>, std::less<>> ObjectCollectionDic;
};

} // namespace Foundation
