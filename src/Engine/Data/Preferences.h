#pragma once
// Small settings that belong to the device and not to a saved game: language, volume, what was shown once.

#include "Engine/Data/Json.h"

namespace Engine {

class Preferences {
public:
    // The ones of this run. They live in memory alone until a file is opened.
    static Preferences& Shared();

    // Reads the file if it is there. A damaged one is reported, kept beside it as "….damaged", and replaced by the next
    // flush.
    void Open(const std::string& path);

    bool Has(std::string_view key) const { return values.Has(key); }
    std::string GetText(std::string_view key, std::string_view otherwise = {}) const;
    int GetInt(std::string_view key, int otherwise = 0) const;
    void Set(std::string_view key, std::string_view text) { Put(key, text); }
    void Set(std::string_view key, const char* text) { Put(key, text); }
    void Set(std::string_view key, int number) { Put(key, number); }
    void Delete(std::string_view key);
    void DeleteAll();

    // Writes them if they have changed; throws an Error when that fails, and they count as changed still.
    void Flush();

private:
    void Put(std::string_view key, Json value);

    std::string path;
    Json values = Json::Object();
    bool changed = false;
};

} // namespace Engine
