#include "Engine/Base/Reflect.h"

#include "Engine/Base/Error.h"

#include <charconv>

namespace Engine {

namespace {
bool SameText(std::string_view a, std::string_view b, bool ignoreCase) {
    if (!ignoreCase) return a == b;
    auto lower = [](char c) { return c >= 'A' && c <= 'Z' ? char(c + 32) : c; };
    return std::equal(a.begin(), a.end(), b.begin(), b.end(), [&](char x, char y) { return lower(x) == lower(y); });
}

// "REDIzar.Systems.Hit+_, REDIzar" → "Hit+_"
std::string_view ClassPart(std::string_view name) {
    name = name.substr(0, name.find(','));
    size_t dot = name.rfind('.');
    return dot == std::string_view::npos ? name : name.substr(dot + 1);
}
} // namespace

const FieldInfo* TypeInfo::FindField(std::string_view name, bool ignoreCase) const {
    for (const FieldInfo& field : Fields) {
        if (SameText(field.Name, name, ignoreCase)) return &field;
    }
    return nullptr;
}

const Implementation* ImplementationList::Find(std::string_view name) const {
    for (const Implementation& item : list) {
        if (item.Name == name) return &item;
    }
    const Implementation* found = nullptr;
    for (const Implementation& item : list) {
        if (ClassPart(item.Name) != ClassPart(name)) continue;
        if (found) return nullptr;
        found = &item;
    }
    return found;
}

const Implementation* ImplementationList::Find(std::type_index id) const {
    for (const Implementation& item : list) {
        if (item.Id == id) return &item;
    }
    return nullptr;
}

void ImplementationList::Add(Implementation implementation) {
    for (const Implementation& item : list) {
        if (item.Name != implementation.Name) continue;
        if (item.Id == implementation.Id) return;
        throw Error("Two classes are registered as \"{0}\"", item.Name);
    }
    list.push_back(std::move(implementation));
}

std::string EnumText(const TypeInfo& type, int64_t value) {
    for (const EnumName& item : type.EnumNames) {
        if (item.Value == value) return std::string(item.Name);
    }
    return std::to_string(value);
}

std::optional<int64_t> EnumValue(const TypeInfo& type, std::string_view text) {
    for (const EnumName& item : type.EnumNames) {
        if (item.Name == text) return item.Value;
    }
    int64_t number = 0;
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (error == std::errc() && end == text.data() + text.size() && !text.empty()) return number;
    return std::nullopt;
}

} // namespace Engine
