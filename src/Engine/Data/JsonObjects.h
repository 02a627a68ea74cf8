#pragma once
// Objects of the game as JSON and back, by their field lists.
//
//     std::string text = JsonText(hero);              // {"Id":"Arthur","Weapons":[…]}
//     auto effects = ReadJson<std::vector<EntityData>>(cell);
//     FromJson(json, savedRecord);
//
// - Members go by their exact names, enums by name (numbers are read too), nulls are left out, unknown members ignored.
// - "$type" comes first where an object's class differs from the declared one; Implementations<Base>() knows the names.
// - Computed members are written, never read. A date is a text.
// - What a record's constructor put into a list or map is replaced by what was saved.

#include "Engine/Base/Reflect.h"
#include "Engine/Data/Json.h"

namespace Engine {

struct JsonOptions {
    bool IgnoreCase = false; // names of members match in any case
    // Saved records keep what can be read of them: an unreadable member is skipped and logged with its path. Data of
    // the game's own is read strictly: the first such member throws an Error.
    bool Strict = false;
    // A member that the object does not have is a mistake, like an unreadable one. For what people write by hand: saves
    // and answers from outside may hold more than this version knows.
    bool RefuseUnknown = false;
    std::string_view Name = {}; // what is being read, for messages
    int* Skipped = nullptr;     // counts the unreadable members
};

Json ToJson(const TypeInfo& type, const void* object);
// False, with the object as it was, when the value as a whole is of the wrong kind.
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
// Throws an Error that says where the mistake is, both for text that is no JSON and for values that do not fit.
template<class T> T ReadJson(std::string_view text, JsonOptions options = {.Strict = true}) {
    return FromJson<T>(Json::Parse(text, options.Name.empty() ? std::string_view("JSON") : options.Name), options);
}

} // namespace Engine
