/*
 * Builds random ids from four 32-bit draws of the random device, overwriting the version and
 * variant bits so that they form version 4 GUIDs.
 */
#include "Game/Rules/Services/NewId.h"

#include "Engine/Base/Format.h"

#include <random>

namespace Game {

std::string NewGuid() {
    static std::random_device device;
    uint32_t a = device(), b = device(), c = device(), d = device();
    return Format("{0:x8}-{1:x4}-4{2:x3}-{3:x4}-{4:x4}{5:x8}", a, b >> 16, b & 0xFFF, 0x8000 | (c >> 16 & 0x3FFF),
                  c & 0xFFFF, d);
}

std::string NewItemId(const std::string& blueprintId) { return blueprintId + "_" + NewGuid(); }

} // namespace Game
