#include "Kit/DataManager/Blueprints.h"

#include "Engine/Base/Log.h"
#include "Engine/Scene/Assets.h"

namespace Kit {

std::optional<std::string> ReadBuiltInBlueprint(std::string_view table) {
    std::string file = Assets::FindFile(Format("tables/{0}", table), {"csv"});
    if (file.empty()) return std::nullopt;
    return Assets::ReadText(file);
}

void BlueprintService::LoadAll() {
    mistakes.clear();
    for (auto& reader : container.ResolveAll<IGenericBlueprintReader>()) {
        if (auto text = ReadBuiltInBlueprint(reader->Table)) {
            for (std::string& mistake : reader->DeserializeFromCsv(*text)) mistakes.push_back(std::move(mistake));
        } else {
            mistakes.push_back(Format("{0}: there is no such table", reader->Table));
        }
    }
    for (const std::string& mistake : mistakes) Log::Error("{0}", mistake);
}

} // namespace Kit
