#pragma once
// Zip archive reader for downloaded table archives. The bytes come from outside, so everything is validated.

namespace Engine {

class ZipReader {
public:
    struct Entry {
        std::string Name; // as in the archive; PathInside() turns it into a safe path
        size_t Size = 0;
        uint32_t PackedSize = 0, Crc = 0, Offset = 0;
        uint16_t Method = 0;
    };

    // Lists the files, without folders. Throws an Error if the archive is damaged, encrypted, larger than 4 GB, or
    // would unpack to more than `mostBytes` in total.
    explicit ZipReader(std::string archive, std::string name = "The archive", size_t mostBytes = size_t(256) << 20);

    const std::vector<Entry>& Entries() const { return entries; }
    const Entry* Find(std::string_view name) const;
    // Throws an Error if the content is damaged.
    std::string Read(const Entry& entry) const;

private:
    std::string bytes, archiveName;
    std::vector<Entry> entries;
};

} // namespace Engine
