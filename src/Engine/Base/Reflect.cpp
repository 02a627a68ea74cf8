/*
 * Fills and searches descriptions of types: their fields, enum names and registered
 * implementations. Field names come from lists split here, while the basic math types are
 * described by offsets, and dates and time spans get a pair of functions to and from text instead.
 * Searches by name report a miss as a null pointer or an empty optional, so the caller has to
 * check.
 */
#include "Engine/Base/Reflect.h"

#include "Engine/Base/Clock.h"
#include "Engine/Base/Error.h"
#include "Engine/Base/Math.h"
#include "Engine/Base/Name.h"

#include <charconv>
#include <cstddef>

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
    // No exact name: the class part alone decides, but only when a single item has it. Two items
    // with the same class part give null, since either choice could be wrong.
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
        // Registering the same class again under its name changes nothing; another class under
        // that name throws.
        if (item.Id == implementation.Id) return;
        throw Error("Two classes are registered as \"{0}\"", item.Name);
    }
    list.push_back(std::move(implementation));
}

std::string EnumText(const TypeInfo& type, int64_t value) {
    for (const EnumName& item : type.EnumNames) {
        if (item.Value == value) return std::string(item.Name);
    }
    // A value without a name is written as a number, which EnumValue reads back.
    return std::to_string(value);
}

std::optional<int64_t> EnumValue(const TypeInfo& type, std::string_view text) {
    for (const EnumName& item : type.EnumNames) {
        if (item.Name == text) return item.Value;
    }
    int64_t number = 0;
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    // The whole text must be the number: "12" gives 12, "12a" gives nothing.
    if (error == std::errc() && end == text.data() + text.size() && !text.empty()) return number;
    return std::nullopt;
}

namespace Detail {

std::vector<std::string_view> SplitNames(std::string_view names) {
    std::vector<std::string_view> list;
    while (!names.empty()) {
        size_t end = std::min(names.find(','), names.size());
        std::string_view name = names.substr(0, end);
        while (!name.empty() && name.front() == ' ') name.remove_prefix(1);
        while (!name.empty() && name.back() == ' ') name.remove_suffix(1);
        if (!name.empty()) list.push_back(name);
        // After the last name there is no comma to skip, so the count is capped at the length.
        names.remove_prefix(std::min(end + 1, names.size()));
    }
    return list;
}

void AddFields(TypeInfo& info, std::string_view names, std::initializer_list<FieldInfo> fields) {
    // Names go to the new fields in order, after those already in the list. There must not be more
    // names than new fields, or the write passes the end of the vector.
    size_t next = info.Fields.size();
    info.Fields.insert(info.Fields.end(), fields.begin(), fields.end());
    for (std::string_view name : SplitNames(names)) info.Fields[next++].Name = name;
}

const TypeInfo& NewTypeInfo(void (*describe)(TypeInfo&)) {
    auto* info = new TypeInfo;
    describe(*info);
    return *info;
}

std::string_view NextComputedName(std::string_view& rest) {
    while (!rest.empty() && (rest[0] == ' ' || rest[0] == ',')) rest.remove_prefix(1);
    std::string_view name = rest.substr(0, rest.find('('));
    // For "Sum(a), Max(b)" this returns Sum and leaves ", Max(b)". Without a ')' the rest is used
    // up. With an empty rest, both arguments of min are the largest size_t, and adding 1 wraps to
    // 0, so nothing is removed.
    rest.remove_prefix(std::min(rest.find(')', name.size()), rest.size() - 1) + 1);
    return name;
}

namespace {
// Local dates are written with their UTC offset, and read back as the same local time.
bool ReadDate(void* at, std::string_view text) {
    std::optional<DateTime> date = DateTime::Parse(text);
    if (!date) return false;
    bool withOffset = date->Kind == DateKind::Utc && text.find('Z') == std::string_view::npos;
    *static_cast<DateTime*>(at) = withOffset ? date->ToLocal() : *date;
    return true;
}

// Format: "[-][days.]hours:minutes:seconds[.fraction]"
bool ReadSpan(void* at, std::string_view text) {
    bool negative = text.starts_with('-');
    if (negative) text.remove_prefix(1);
    int64_t parts[3] = {}, days = 0, fraction = 0;
    const char *next = text.data(), *end = next + text.size();
    for (int i = 0; i < 3; ++i) {
        auto [stop, error] = std::from_chars(next, end, parts[i]);
        if (error != std::errc() || parts[i] < 0 || parts[i] > 10'675'199) return false;
        next = stop;
        if (i == 0 && next != end && *next == '.' && days == 0) {
            // In "1.02:03:04" the 1 is followed by a dot: it becomes the days, and stepping i back
            // reads the hours, 02, into the same part.
            days = parts[i--];
            ++next;
        } else if (i < 2 && (next == end || *next++ != ':')) {
            return false;
        }
    }
    if (next != end && *next == '.') {
        ++next;
        // The first digit counts tenths of a second, the next hundredths. Once `digit` has reached
        // 0, further digits are read but add nothing.
        for (int64_t digit = TimeSpan::PerSecond / 10; next != end && *next >= '0' && *next <= '9'; digit /= 10)
            fraction += (*next++ - '0') * digit;
    }
    // Hours stop at 23, so a full day has to be written "1.00:00:00". The target is written only
    // after this check, so a refused text leaves it unchanged.
    if (next != end || parts[0] > 23 || parts[1] > 59 || parts[2] > 59) return false;
    int64_t ticks =
        days * TimeSpan::PerDay + (parts[0] * 3600 + parts[1] * 60 + parts[2]) * TimeSpan::PerSecond + fraction;
    static_cast<TimeSpan*>(at)->Ticks = negative ? -ticks : ticks;
    return true;
}
} // namespace

void DescribeGroundType(TypeInfo& info) {
// Stores the address of TypeOf, not its result, so describing a type here does not yet describe
// the types of its fields.
#define FIELD(Type, name) info.Fields.push_back({#name, offsetof(Type, name), &TypeOf<decltype(Type::name)>})
    if (info.Key == KeyOf<DateTime>()) {
        info.ToText = [](const void* at) { return static_cast<const DateTime*>(at)->ToIso(); };
        info.FromText = ReadDate;
        return;
    }
    if (info.Key == KeyOf<TimeSpan>()) {
        info.ToText = [](const void* at) { return Format("{0}", *static_cast<const TimeSpan*>(at)); };
        info.FromText = ReadSpan;
        return;
    }
    // A key that matches none of the lines below stays a class without fields.
    info.Shape = Shape::Class;
    if (info.Key == KeyOf<Vector2>()) FIELD(Vector2, x), FIELD(Vector2, y);
    if (info.Key == KeyOf<Vector3>()) FIELD(Vector3, x), FIELD(Vector3, y), FIELD(Vector3, z);
    if (info.Key == KeyOf<Vector4>()) FIELD(Vector4, x), FIELD(Vector4, y), FIELD(Vector4, z), FIELD(Vector4, w);
    if (info.Key == KeyOf<Quaternion>())
        FIELD(Quaternion, x), FIELD(Quaternion, y), FIELD(Quaternion, z), FIELD(Quaternion, w);
    if (info.Key == KeyOf<Color>()) FIELD(Color, r), FIELD(Color, g), FIELD(Color, b), FIELD(Color, a);
    if (info.Key == KeyOf<Rect>()) FIELD(Rect, x), FIELD(Rect, y), FIELD(Rect, width), FIELD(Rect, height);
    if (info.Key == KeyOf<Bounds>()) FIELD(Bounds, Min), FIELD(Bounds, Max);
#undef FIELD
}

} // namespace Detail

// Explicit instantiations emit these descriptions here, where the includes above supply the full
// types.
template const TypeInfo& TypeOf<bool>();
template const TypeInfo& TypeOf<int>();
template const TypeInfo& TypeOf<int64_t>();
template const TypeInfo& TypeOf<float>();
template const TypeInfo& TypeOf<double>();
template const TypeInfo& TypeOf<std::string>();
template const TypeInfo& TypeOf<std::vector<std::string>>();
template const TypeInfo& TypeOf<Name>();
template const TypeInfo& TypeOf<DateTime>();
template const TypeInfo& TypeOf<Vector2>();
template const TypeInfo& TypeOf<Vector3>();
template const TypeInfo& TypeOf<Color>();

} // namespace Engine
