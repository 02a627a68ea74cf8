#pragma once
// Key-value settings of the device that belong to no save: language, volume, hints already shown.

#include "Engine/Data/Json.h"

namespace Engine {

class Preferences {
public:
    // The settings of the running program. Kept in memory only until Open().
    static Preferences& Shared();

    // Reads the file if it exists. A damaged one is logged, kept beside it as "….damaged" and replaced by the next
    // Flush.
    void Open(const std::string& path);

    bool Has(std::string_view key) const { return values.Has(key); }
    std::string GetText(std::string_view key, std::string_view otherwise = {}) const;
    int GetInt(std::string_view key, int otherwise = 0) const;
    void Set(std::string_view key, std::string_view text) { Put(key, text); }
    void Set(std::string_view key, const char* text) { Put(key, text); }
    void Set(std::string_view key, int number) { Put(key, number); }
    void Delete(std::string_view key);
    void DeleteAll();

    // Writes the file if anything has changed. Throws an Error on failure; the next call tries again.
    void Flush();

private:
    void Put(std::string_view key, Json value);

    std::string path;
    Json values = Json::Object();
    bool changed = false;
};

} // namespace Engine
