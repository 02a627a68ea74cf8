/*
 * Keeps downloaded bytes by address until the program ends; entries are not replaced or erased, so
 * a pointer from Find stays valid after further Adds.
 */
#include "Engine/Scene/Downloads.h"

namespace Engine {

namespace {
std::map<std::string, std::string, std::less<>>& All() {
    static std::map<std::string, std::string, std::less<>> all;
    return all;
}
} // namespace

void Downloads::Add(std::string address, std::string bytes) { All().emplace(std::move(address), std::move(bytes)); }

const std::string* Downloads::Find(std::string_view address) {
    auto found = All().find(address);
    return found == All().end() ? nullptr : &found->second;
}

} // namespace Engine
