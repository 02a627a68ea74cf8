#pragma once
// Values as people write them in templates and scenes: 3.5 · true · Preferred · 1,2,3 · #ffcc00 · [JSON].

#include "Engine/Scene/Ref.h"

namespace Engine {

// How names in the text become references; false when there is no such object or it lacks the component.
using FindReference = std::function<bool(const RefType& type, void* ref, std::string_view name)>;

// False when the text is no such value, an Error when it is broken JSON; what was there may then be half changed.
bool ReadValue(const TypeInfo& type, void* value, std::string_view text, const FindReference& find = {});
template<class T> bool ReadValue(std::string_view text, T& value) { return ReadValue(TypeOf<T>(), &value, text); }

} // namespace Engine
