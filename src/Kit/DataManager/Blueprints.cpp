#include "Kit/DataManager/Blueprints.h"

#include "Engine/Base/Log.h"
#include "Engine/Data/Files.h"
#include "Engine/Data/Zip.h"
#include "Engine/Outside/Device.h"
#include "Engine/Scene/Assets.h"
#include "Kit/DataManager/BlueprintCatalog.h"

namespace Kit {

std::optional<std::string> ReadBuiltInBlueprint(std::string_view table) {
    std::string file = Assets::FindFile(Format("tables/{0}", table), {"csv"});
    if (file.empty()) return std::nullopt;
    return Assets::ReadText(file);
}

Task<> BlueprintService::LoadAll() {
    std::shared_ptr<ZipReader> catalog;
    if (config.source == BlueprintSourceType::Cloud && !config.CatalogAddress.empty()) {
        auto& network = container.Resolve<INetwork>();
        catalog = co_await OpenBlueprintCatalog(network, config.CatalogAddress, config.currentBlueprintVersion,
                                                config.CatalogFolder);
    }
    auto find = [&](const std::string& table) -> std::optional<std::string> {
        std::string file = table + ".csv";
        if (!config.LocalFolder.empty()) {
            if (auto text = ReadFileIfThere(PathInside(config.LocalFolder, file))) return text;
        }
        if (auto* entry = catalog ? catalog->Find(file) : nullptr) {
            try {
                return catalog->Read(*entry);
            } catch (const Error& error) { Log::Error("{0}", error.what()); }
        }
        return ReadBuiltInBlueprint(table);
    };

    mistakes.clear();
    for (auto& reader : container.ResolveAll<IGenericBlueprintReader>()) {
        if (auto text = find(reader->Table)) {
            for (std::string& mistake : reader->DeserializeFromCsv(*text)) mistakes.push_back(std::move(mistake));
        } else {
            mistakes.push_back(Format("Table \"{0}\" is not there", reader->Table));
        }
    }
    for (const std::string& mistake : mistakes) Log::Error("{0}", mistake);
}

} // namespace Kit
