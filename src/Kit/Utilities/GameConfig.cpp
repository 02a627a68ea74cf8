/*
 * Reads settings from one JSON file, in which each section is named after its class. Each call
 * finds and parses the file anew; a missing file is no error and leaves the defaults.
 */
#include "Kit/Utilities/GameConfig.h"

#include "Engine/Data/JsonObjects.h"
#include "Engine/Scene/Assets.h"

namespace Kit {

static std::string FileOfSettings() { return Assets::FindFile("GameConfigs/ZelkConfig", {"json"}); }

bool ReadGameConfig(const TypeInfo& type, void* config) {
    const std::string file = FileOfSettings();
    if (file.empty()) return false;
    const Json all = Json::Parse(Assets::ReadText(file), file);
    const Json& own = all[type.Name];
    // An absent section reads as null and leaves `config` untouched.
    return !own.IsNull() &&
           FromJson(own, type, config,
                    {.Strict = true, .RefuseUnknown = true, .Name = Format("{0}: {1}", file, type.Name)});
}

void RefuseOtherSections(std::span<const std::string_view> sections) {
    const std::string file = FileOfSettings();
    if (file.empty()) return;
    const Json all = Json::Parse(Assets::ReadText(file), file);
    for (const JsonMember& section : all.Members()) {
        // Names must match exactly, so a section in different case is refused too.
        if (std::ranges::find(sections, section.Name) == sections.end())
            throw Error("{0} has a section \"{1}\", which nothing reads", file, section.Name);
    }
}

} // namespace Kit
