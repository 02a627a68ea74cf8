/*
 * Unpacks zip archives that are held whole in memory. The constructor finds the end record,
 * follows it to the central directory and turns that into a list of entries, checking sizes on the
 * way. Read takes such an entry, goes to its local header, unpacks the content and compares length
 * and checksum with the list. Reads of header fields and packed data go through Bytes, which
 * throws when a range leaves the archive.
 */
#include "Engine/Data/Zip.h"

#include "Engine/Base/Error.h"

#include <zlib.h>

namespace Engine {

namespace {

constexpr uint32_t EndMark = 0x06054b50, EntryMark = 0x02014b50, FileMark = 0x04034b50;
constexpr size_t EndSize = 22, EntrySize = 46, FileSize = 30;
constexpr uint16_t Stored = 0, Deflated = 8;

// Reads little-endian numbers with bounds checks.
struct Bytes {
    // Both are references, so a Bytes must not outlive the strings it was made from.
    const std::string& All;
    const std::string& Name;

    [[noreturn]] void Damaged(std::string_view why) const { throw Error("{0} can't be unpacked: {1}", Name, why); }
    std::string_view Part(size_t at, size_t size) const {
        // Written as a subtraction because `at + size` could wrap around and pass the test.
        if (at > All.size() || size > All.size() - at) Damaged("it is cut off");
        return std::string_view(All).substr(at, size);
    }
    uint32_t Number(size_t at, size_t size) const {
        uint32_t value = 0;
        std::string_view part = Part(at, size);
        // Goes from the last byte to the first, so the bytes 50 4b 05 06 give 0x06054b50.
        for (size_t i = size; i-- > 0;) value = value << 8 | static_cast<uint8_t>(part[i]);
        return value;
    }
};

// Offset of the central directory's end record, which may be followed by a comment of up to 64 KB.
size_t FindEnd(const Bytes& in) {
    size_t size = in.All.size();
    // Searches backwards. The start is one past the last possible offset because `at--` lowers it
    // before the body runs: 22 bytes start at 1 and test offset 0. Anything shorter starts at 0
    // and skips the loop.
    for (size_t at = size >= EndSize ? size - EndSize + 1 : 0; at-- > 0 && size - at <= EndSize + 0xFFFF;) {
        // The comment length must lead exactly to the end of the archive, which rules out most
        // chance matches of the mark within a comment.
        if (in.Number(at, 4) == EndMark && at + EndSize + in.Number(at + 20, 2) == size) return at;
    }
    in.Damaged("it is no zip archive");
}

} // namespace

ZipReader::ZipReader(std::string archive, std::string name, size_t mostBytes)
    : bytes(std::move(archive)), archiveName(std::move(name)) {
    Bytes in{bytes, archiveName};
    size_t end = FindEnd(in), total = 0;
    size_t count = in.Number(end + 10, 2), at = in.Number(end + 16, 4);
    // Fields with all bits set are the sign of ZIP64, which keeps the real values in another
    // record.
    if (count == 0xFFFF || at == 0xFFFFFFFF) in.Damaged("it is too large");
    for (; count > 0; --count) {
        if (in.Number(at, 4) != EntryMark) in.Damaged("its list of files is damaged");
        Entry entry;
        size_t nameSize = in.Number(at + 28, 2);
        entry.Method = static_cast<uint16_t>(in.Number(at + 10, 2));
        entry.Crc = in.Number(at + 16, 4);
        entry.PackedSize = in.Number(at + 20, 4);
        entry.Size = in.Number(at + 24, 4);
        entry.Offset = in.Number(at + 42, 4);
        entry.Name = in.Part(at + EntrySize, nameSize);
        if (in.Number(at + 8, 2) & 1) in.Damaged("it is encrypted");
        total += entry.Size;
        if (total > mostBytes || entry.Size == 0xFFFFFFFF)
            in.Damaged(Format("it holds more than {0} bytes", mostBytes));
        // A record is followed by its name, extra field and comment. With a 5-byte name and
        // neither of the others, the next one begins 51 bytes on.
        at += EntrySize + nameSize + in.Number(at + 30, 2) + in.Number(at + 32, 2);
        // A name ending in a slash is a folder. Its size has still been added to `total`.
        if (!entry.Name.ends_with('/')) entries.push_back(std::move(entry));
    }
}

const ZipReader::Entry* ZipReader::Find(std::string_view name) const {
    auto found = std::find_if(entries.begin(), entries.end(), [&](const Entry& entry) { return entry.Name == name; });
    // Points into `entries`, so it is valid no longer than the reader's list.
    return found == entries.end() ? nullptr : &*found;
}

std::string ZipReader::Read(const Entry& entry) const {
    std::string entryName = Format("{0}: {1}", archiveName, entry.Name);
    Bytes in{bytes, entryName};
    if (in.Number(entry.Offset, 4) != FileMark) in.Damaged("it isn't where the archive says");
    // The local header has its own name and extra field lengths, and the latter may differ from
    // the central directory's, so both are read here. The size_t operands keep the sums from
    // wrapping at 32 bits.
    size_t begin = size_t(entry.Offset) + FileSize + in.Number(entry.Offset + size_t(26), 2) +
                   in.Number(entry.Offset + size_t(28), 2);
    std::string_view packed = in.Part(begin, entry.PackedSize);

    std::string content;
    if (entry.Method == Stored) {
        content = packed;
    } else if (entry.Method == Deflated) {
        // Deflate can't compress better than 1:1032, so a false size is detected before memory is allocated.
        if (entry.Size / 1032 > packed.size()) in.Damaged("it is smaller than it says");
        content.resize(entry.Size + 1); // one byte more than announced, to detect longer content
        z_stream stream{};
        stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(packed.data()));
        stream.avail_in = static_cast<uInt>(packed.size());
        stream.next_out = reinterpret_cast<Bytef*>(content.data());
        stream.avail_out = static_cast<uInt>(content.size());
        // Negative window bits select raw deflate data, without the zlib header and checksum that
        // zip entries lack.
        if (inflateInit2(&stream, -MAX_WBITS) != Z_OK) in.Damaged("there is no memory for it");
        // One call must finish the stream. Content that overruns the buffer doesn't reach
        // Z_STREAM_END; content just one byte too long does, and fails the size comparison below.
        int result = inflate(&stream, Z_FINISH);
        inflateEnd(&stream);
        if (result != Z_STREAM_END) in.Damaged("its content is damaged");
        content.resize(stream.total_out);
    } else {
        in.Damaged(Format("it is packed in an unknown way ({0})", entry.Method));
    }
    uint32_t crc = static_cast<uint32_t>(
        crc32(0, reinterpret_cast<const Bytef*>(content.data()), static_cast<uInt>(content.size())));
    if (content.size() != entry.Size || crc != entry.Crc) in.Damaged("its content is damaged");
    return content;
}

} // namespace Engine
