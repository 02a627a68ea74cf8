#include "Kit/DataManager/Blueprints.h"

#include "Engine/Base/Log.h"
#include "Engine/Data/Csv.h"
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

static void Append(std::vector<std::string>& all, std::vector<std::string> more) {
    std::ranges::move(more, std::back_inserter(all));
}

Task<> BlueprintService::LoadAll() {
    std::shared_ptr<ZipReader> catalog;
    if (config.source == BlueprintSourceType::Cloud && !config.CatalogAddress.empty()) {
        auto& network = container.Resolve<INetwork>();
        catalog = co_await OpenBlueprintCatalog(network, config.CatalogAddress, config.currentBlueprintVersion,
                                                config.CatalogFolder);
    }
    // Newer tables count only when they are whole. A designer's own may have mistakes: he wants to see what they do.
    auto readLocal = [&](IGenericBlueprintReader& reader) {
        auto text = config.LocalFolder.empty() ? std::nullopt
                                               : ReadFileIfThere(PathInside(config.LocalFolder, reader.Table + ".csv"));
        if (!text) return false;
        std::string damage = FindTableDamage(*text);
        if (damage.empty())
            Append(mistakes, reader.DeserializeFromCsv(*text));
        else
            mistakes.push_back(Format("The designer's table \"{0}\" {1}", reader.Table, damage));
        return damage.empty();
    };
    auto readCatalog = [&](IGenericBlueprintReader& reader) {
        auto* entry = catalog ? catalog->Find(reader.Table + ".csv") : nullptr;
        if (!entry) return false;
        try {
            std::string text = catalog->Read(*entry), damage = FindTableDamage(text);
            if (!damage.empty()) throw Error("it {0}", damage);
            auto found = reader.DeserializeFromCsv(text);
            if (!found.empty()) throw Error("{0}", found[0]);
            return true;
        } catch (const Error& error) {
            mistakes.push_back(Format("The newer table \"{0}\" isn't used: {1}", reader.Table, error.what()));
            return false;
        }
    };

    mistakes.clear();
    for (auto& reader : container.ResolveAll<IGenericBlueprintReader>()) {
        if (readLocal(*reader) || readCatalog(*reader)) continue;
        if (auto text = ReadBuiltInBlueprint(reader->Table))
            Append(mistakes, reader->DeserializeFromCsv(*text));
        else
            mistakes.push_back(Format("Table \"{0}\" is not there", reader->Table));
    }
    for (const std::string& mistake : mistakes) Log::Error("{0}", mistake);
}

} // namespace Kit
