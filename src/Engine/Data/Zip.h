#pragma once
// Reads zip archives: downloaded catalogs of design tables. Their bytes are foreign, so everything in them is checked.

namespace Engine {

class ZipReader {
public:
    struct Entry {
        std::string Name; // as it stands in the archive; PathInside() makes a safe path of it
        size_t Size = 0;
        uint32_t PackedSize = 0, Crc = 0, Offset = 0;
        uint16_t Method = 0;
    };

    // Lists the files of the archive, without folders. Throws an Error when it is damaged, encrypted, larger than 4 GB,
    // or would unpack to more than `mostBytes` altogether.
    explicit ZipReader(std::string archive, std::string name = "The archive", size_t mostBytes = size_t(256) << 20);

    const std::vector<Entry>& Entries() const { return entries; }
    const Entry* Find(std::string_view name) const;
    // Throws an Error when the content is damaged.
    std::string Read(const Entry& entry) const;

private:
    std::string bytes, archiveName;
    std::vector<Entry> entries;
};

} // namespace Engine
