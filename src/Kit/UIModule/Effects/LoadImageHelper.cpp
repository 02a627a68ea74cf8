#include "Kit/UIModule/Effects/LoadImageHelper.h"

#include "Engine/Base/Log.h"

namespace Kit {

Name LoadImageHelper::LoadLocalSprite(std::string_view address) {
    if (!address.empty()) return Name(address);
    Log::Error("[GameAssets] Unable to load sprite: key is empty or null");
    return Name("None_Texture");
}

} // namespace Kit
