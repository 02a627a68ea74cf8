/*
 * Gets the archive of one version in two stages that meet only in the files of the folder. Refresh
 * first brings the folder up to date from the server, within a time limit. Then the kept catalog
 * and its archive are read from there, even if the first stage failed or took too long.
 */
#include "Kit/DataManager/BlueprintCatalog.h"

#include "Engine/Async/Timeout.h"
#include "Engine/Base/Error.h"
#include "Engine/Base/Log.h"
#include "Engine/Data/Files.h"
#include "Engine/Data/JsonObjects.h"
#include "Engine/Data/Zip.h"
#include "Engine/Services/Device.h"
#include "Kit/DataManager/EncryptionService.h"

namespace Kit {

namespace {

constexpr double LongestDownload = 5, LongestLook = 1; // the start of the game waits at most this long

// Named by its hash, a new archive never overwrites the one that the kept catalog still needs.
std::string ArchiveOf(const BlueprintCatalog& catalog, const std::string& folder) {
    return PathInside(folder, catalog.Hash + ".zip");
}
bool IsWhole(const std::optional<std::string>& archive, const BlueprintCatalog& catalog) {
    return archive && EncryptionService::Checksum(*archive) == catalog.Hash;
}

// Downloads a new catalog and its archive. The catalog is written last, so that its archive always exists.
Task<> Refresh(INetwork& network, std::string address, std::string version, std::string folder) {
    const std::string source = address + "/" + version + "/catalog.json";
    std::string text = co_await network.Download(source);
    auto catalog = ReadJson<BlueprintCatalog>(text, {.Strict = true, .Name = source});
    if (catalog.Version != version) throw Error("The catalog is of version {0}", catalog.Version);
    std::string file = ArchiveOf(catalog, folder);
    // The content is checked, not just the name, so a damaged file is downloaded again and an
    // intact one is not.
    if (!IsWhole(ReadFileIfThere(file), catalog)) {
        std::string archive = co_await network.Download(address + "/" + version + "/" + catalog.File);
        if (!IsWhole(archive, catalog)) throw Error("{0} is not the archive that the catalog names", catalog.File);
        WriteFileWhole(file, archive);
    }
    WriteFileWhole(PathInside(folder, version + ".json"), text);
    // Old archives go last: until the new catalog is written, the kept one may still refer to one
    // of them.
    for (const std::string& other : ListFiles(folder, ".zip")) {
        if (folder + "/" + other != file) DeleteFile(folder + "/" + other);
    }
}

} // namespace

Task<std::shared_ptr<ZipReader>> OpenBlueprintCatalog(INetwork& network, std::string address, std::string version,
                                                      std::string folder) {
    try {
        // The hash comes from the same server as the archive: it detects a broken download, not a forged one.
        if (!address.starts_with("https://")) throw Error("{0} is no safe address", address);
        Task<> refresh = Refresh(network, address, version, folder);
        // Only the catalog is looked for. It shortens the wait even if its archive turns out to be
        // damaged below.
        const bool isKept = ReadFileIfThere(PathInside(folder, version + ".json")).has_value();
        co_await WithTimeout(refresh, isKept ? LongestLook : LongestDownload);
    } catch (const Error& error) { Log::Warning("No newer tables were found: {0}", error.what()); }
    try {
        auto kept = ReadFileIfThere(PathInside(folder, version + ".json"));
        if (!kept) co_return nullptr;
        auto catalog = ReadJson<BlueprintCatalog>(*kept, {.Strict = true, .Name = "catalog.json"});
        auto archive = ReadFileIfThere(ArchiveOf(catalog, folder));
        // Checked at every opening, since the file may have changed on the device. A missing
        // archive ends here, too.
        if (!IsWhole(archive, catalog)) throw Error("The archive is damaged");
        co_return std::make_shared<ZipReader>(std::move(*archive), "The archive of tables");
    } catch (const Error& error) { Log::Error("The downloaded tables can't be used: {0}", error.what()); }
    co_return nullptr;
}

} // namespace Kit
