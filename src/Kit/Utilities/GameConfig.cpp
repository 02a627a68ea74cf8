#include "Kit/Utilities/GameConfig.h"

#include "Engine/Data/JsonObjects.h"
#include "Engine/Scene/Assets.h"

namespace Kit {

bool ReadGameConfig(const TypeInfo& type, void* config) {
    std::string file = Assets::FindFile("GameConfigs/ZelkConfig", {"json"});
    if (file.empty()) return false;
    const Json all = Json::Parse(Assets::ReadText(file), file);
    const Json& own = all[type.Name];
    return !own.IsNull() && FromJson(own, type, config, {.Strict = true, .Name = file});
}

} // namespace Kit
