/*
 * Fills every registered table reader from the first source that has its table: the designer's
 * folder, then the downloaded catalog, then the program's assets. LoadAll fetches the catalog and
 * passes it to ReadAll. If that rejects it, a second pass without the catalog reads the tables
 * again from the other two sources. Both passes add to the same list of mistakes, which is logged
 * at the end.
 */
#include "Kit/DataManager/Blueprints.h"

#include "Engine/Base/Log.h"
#include "Engine/Data/Csv.h"
#include "Engine/Data/Files.h"
#include "Engine/Data/Zip.h"
#include "Engine/Scene/Assets.h"
#include "Engine/Services/Device.h"
#include "Kit/DataManager/BlueprintCatalog.h"
#include "Kit/Utilities/VersionComparer.h"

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
    // A copy, so that the version compared, downloaded and stored at the end is the same even if
    // the configuration changes during the wait.
    const std::string offered = config.currentBlueprintVersion;
    // Only a lower version is refused. With built-in tables 1.0.0, an offer of 0.9.0 stops here,
    // while 1.0.0 itself still asks for a catalog.
    if (VersionComparer::IsBelow(offered, builtInVersion)) {
        Log::Warning("The published tables {0} are older than those of the program, {1}, and aren't used", offered,
                     builtInVersion);
    } else if (!config.CatalogAddress.empty()) {
        auto& network = container.Resolve<INetwork>();
        auto opening = OpenBlueprintCatalog(network, config.CatalogAddress, offered, config.CatalogFolder);
        catalog = co_await WithCancel(opening, lifetime.Token());
    }
    // Cleared here and not in ReadAll, or the second pass would erase the reason why the catalog
    // was rejected.
    mistakes.clear();
    const bool isNewer = catalog && ReadAll(catalog.get());
    if (!isNewer) ReadAll(nullptr);
    version = isNewer ? offered : builtInVersion;
    for (const std::string& mistake : mistakes) Log::Error("{0}", mistake);
}

// Returns false when the catalog can't be used: one mistake rejects all its tables, since they belong together.
bool BlueprintService::ReadAll(const ZipReader* catalog) {
    // Tables in a designer's local folder are used in spite of mistakes, so that their effect can be seen.
    auto readLocal = [&](IGenericBlueprintReader& reader) {
        auto text = config.LocalFolder.empty() ? std::nullopt
                                               : ReadFileIfThere(PathInside(config.LocalFolder, reader.Table + ".csv"));
        // False sends the table on to the next source, for a missing file as well as for a damaged
        // one.
        if (!text) return false;
        std::string damage = FindTableDamage(*text);
        if (!damage.empty()) {
            mistakes.push_back(Format("The designer's table \"{0}\" {1}", reader.Table, damage));
            return false;
        }
        Append(mistakes, reader.DeserializeFromCsv(*text));
        newerTexts[reader.Table] = std::move(*text);
        return true;
    };
    auto readers = container.ResolveAll<IGenericBlueprintReader>();
    OrderedSet<std::string> newer;
    // Each pass starts anew, so texts of a rejected catalog don't remain listed as in use.
    newerTexts.clear();
    if (catalog && !HasTables(*catalog, readers)) return false;
    for (auto& reader : readers) {
        auto* entry = catalog ? catalog->Find(reader->Table + ".csv") : nullptr;
        // A catalog may hold just some of the tables; the loop below reads the others.
        if (!entry) continue;
        try {
            std::string text = catalog->Read(*entry), damage = FindTableDamage(text);
            if (!damage.empty()) throw Error("it {0}", damage);
            auto found = reader->DeserializeFromCsv(text);
            // By now the reader has already taken the new text. After a false result the caller
            // must therefore run a pass without the catalog, as LoadAll does.
            if (!found.empty()) throw Error("{0}", found[0]);
            newer.insert(reader->Table);
            newerTexts[reader->Table] = std::move(text);
        } catch (const Error& error) {
            mistakes.push_back(Format("The newer tables aren't used. \"{0}\": {1}", reader->Table, error.what()));
            return false;
        }
    }
    for (auto& reader : readers) {
        // The designer's table must be asked for first, because readLocal also does the reading.
        // In the other order a table from the catalog would hide it.
        if (readLocal(*reader) || newer.contains(reader->Table)) continue;
        if (auto text = ReadBuiltInBlueprint(reader->Table))
            Append(mistakes, reader->DeserializeFromCsv(*text));
        else
            mistakes.push_back(Format("Table \"{0}\" is not there", reader->Table));
    }
    if (catalog) {
        std::string names;
        for (const std::string& name : newer) names += (names.empty() ? "" : ", ") + name;
        Log::Info("Tables {0} are in use: {1}. All others are the program's.", config.currentBlueprintVersion, names);
    }
    return true;
}

// Names files that are no tables, since a misspelt one would have no effect. They are allowed: an archive may hold tables
// of newer versions of the game.
bool BlueprintService::HasTables(const ZipReader& catalog,
                                 const std::vector<std::shared_ptr<IGenericBlueprintReader>>& readers) {
    std::string unknown;
    size_t count = 0;
    for (const ZipReader::Entry& entry : catalog.Entries()) {
        // The name must match exactly: for the table "Enemy", neither "enemy.csv" nor
        // "tables/Enemy.csv" counts.
        auto isNamed = [&](const auto& reader) { return reader->Table + ".csv" == entry.Name; };
        if (std::ranges::any_of(readers, isNamed))
            ++count;
        else
            unknown += (unknown.empty() ? "" : ", ") + entry.Name;
    }
    if (count == 0)
        mistakes.push_back(
            Format("The newer tables aren't used: the archive has no table, but {0}. Files are named like "
                   "\"Enemy.csv\", without a folder.",
                   unknown.empty() ? "no file at all" : unknown));
    else if (!unknown.empty())
        Log::Warning("The archive of newer tables has files that are no tables: {0}", unknown);
    // One known table is enough. An archive with "Enemy.csv" and "notes.txt" is accepted with a
    // warning about the second file.
    return count > 0;
}

} // namespace Kit
