/*
 * Loads a JSON object into memory, answers typed lookups with a fallback, and saves it back when
 * something differs. Open sets the path and lowers `changed`; Put, Delete and DeleteAll can raise
 * it; Flush writes and lowers it again.
 */
#include "Engine/Data/Preferences.h"

#include "Engine/Base/Error.h"
#include "Engine/Base/Log.h"
#include "Engine/Data/Files.h"

namespace Engine {

Preferences& Preferences::Shared() {
    static Preferences shared;
    return shared;
}

void Preferences::Open(const std::string& file) {
    std::optional<std::string> text = ReadFileIfThere(file); // throws if unreadable: it must not be overwritten
    Json read = Json::Object();
    try {
        if (text) read = Json::Parse(*text, file);
        if (!read.IsObject()) throw Error("{0}: expected an object, found {1}", file, read.KindName());
    } catch (const Error& error) {
        Log::Error("The preferences are damaged and begin anew. {0}", error.what());
        MoveFile(file, file + ".damaged");
        read = Json::Object();
    }
    // Nothing is assigned until reading is over, so if a step above throws, the earlier path and
    // values stay.
    path = file;
    values = std::move(read);
    changed = false;
}

std::string Preferences::GetText(std::string_view key, std::string_view otherwise) const {
    const Json& value = values[key];
    return value.IsText() ? value.AsText() : std::string(otherwise);
}

int Preferences::GetInt(std::string_view key, int otherwise) const {
    // Clamped because a plain cast would wrap: 3000000000 becomes 2147483647.
    return static_cast<int>(std::clamp<int64_t>(values[key].AsInt(otherwise), INT32_MIN, INT32_MAX));
}

void Preferences::Put(std::string_view key, Json value) {
    Json& place = values[key];
    // Compared before the move, which overwrites `place` and leaves `value` unspecified.
    changed = changed || !(place == value);
    place = std::move(value);
}

// Remove stands first; behind `changed ||` it would be skipped once the flag is set.
void Preferences::Delete(std::string_view key) { changed = values.Remove(key) || changed; }

void Preferences::DeleteAll() {
    changed = changed || values.Size() > 0;
    values = Json::Object();
}

void Preferences::Flush() {
    if (!changed || path.empty()) return;
    WriteFileWhole(path, values.ToText(true));
    changed = false;
}

} // namespace Engine
