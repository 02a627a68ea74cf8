#pragma once
// Finds what a step points at: a button, a screen, a lamp, by its name or by a path "a/b/c" from the top of its scene.

#include "Engine/Scene/Object.h"

namespace Foundation {

class TutorialObjectCollection {
public:
    // None when there is none, which is logged if wanted. What has been found is remembered as long as it lives; when it
    // is out of sight, another one of that name that can be seen takes its place.
    static Object* GetObjectInstanceByPath(std::string_view path, bool isShowLog = true);
    static void Clear() { ObjectCollectionDic.clear(); }

private:
    static inline std::map<std::string, Ref<Object>, std::less<>> ObjectCollectionDic;
};

} // namespace Foundation
