// Fuzz target: zip reader. The result is an Error, or files of the announced size.

#include "Engine/Base/Error.h"
#include "Engine/Data/Zip.h"

using namespace Engine;

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    try {
        ZipReader zip(std::string(reinterpret_cast<const char*>(data), size), "Fuzz", 1 << 20);
        for (const ZipReader::Entry& entry : zip.Entries()) {
            if (zip.Read(entry).size() != entry.Size) std::abort();
        }
    } catch (const Error&) {}
    return 0;
}
