#pragma once
// Parses values in templates and scenes by type: 3.5 · true · Preferred · 1,2,3 · #ffcc00 · [JSON].

#include "Engine/Scene/Ref.h"

namespace Engine {

// Resolves a name to a reference; false if there is no such object or it lacks the component.
using FindReference = std::function<bool(const RefType& type, void* ref, std::string_view name)>;

// False for an invalid text, an Error for invalid JSON. The value may be partly changed then.
bool ReadValue(const TypeInfo& type, void* value, std::string_view text, const FindReference& find = {});
template<class T> bool ReadValue(std::string_view text, T& value) { return ReadValue(TypeOf<T>(), &value, text); }

} // namespace Engine
