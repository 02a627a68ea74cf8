#pragma once
// JSON serialisation of objects, by their REFLECT lists.
//
//     std::string text = JsonText(hero);              // {"Id":"Arthur","Weapons":[…]}
//     auto effects = ReadJson<std::vector<EntityData>>(cell);
//     FromJson(json, savedRecord);
//
// - Names of members are case-sensitive. Enums are written by name, and read by name or number. Nulls are left out,
// unknown members ignored.
// - "$type" comes first if an object's class differs from the declared one; Implementations<Base>() lists the valid
// names.
// - Computed members are written, never read. Dates are texts.
// - Lists and maps are replaced by the saved content, not merged with what the constructor put in.

#include "Engine/Base/Reflect.h"
#include "Engine/Data/Json.h"

namespace Engine {

struct JsonOptions {
    bool IgnoreCase = false; // for names of members
    // For the game's own data: the first invalid member throws an Error. Otherwise, as in saves, invalid members are
    // skipped and logged with their path.
    bool Strict = false;
    // Treats unknown members as invalid. For files written by hand; saves and answers of services may come from a newer
    // version.
    bool RefuseUnknown = false;
    std::string_view Name = {}; // name of the file or record, for messages
    int* Skipped = nullptr;     // counts the skipped members
};

Json ToJson(const TypeInfo& type, const void* object);
// False, with the object unchanged, if the JSON value is of the wrong kind.
bool FromJson(const Json& json, const TypeInfo& type, void* object, const JsonOptions& options = {});

template<class T> Json ToJson(const T& object) { return ToJson(TypeOf<T>(), &object); }
template<class T> bool FromJson(const Json& json, T& object, const JsonOptions& options = {}) {
    return FromJson(json, TypeOf<T>(), &object, options);
}
template<class T> T FromJson(const Json& json, const JsonOptions& options = {}) {
    T object{};
    FromJson(json, object, options);
    return object;
}

template<class T> std::string JsonText(const T& object, bool pretty = false) { return ToJson(object).ToText(pretty); }
// Throws an Error with the position for invalid JSON and for values that don't fit.
template<class T> T ReadJson(std::string_view text, JsonOptions options = {.Strict = true}) {
    return FromJson<T>(Json::Parse(text, options.Name.empty() ? std::string_view("JSON") : options.Name), options);
}

} // namespace Engine
