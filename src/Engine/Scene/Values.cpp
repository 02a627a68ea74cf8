/*
 * Converts the text of a value into a field of any described type. ReadValue first handles the
 * types and notations that need special treatment, then chooses by the shape of the type, and
 * calls itself for members, list elements and optional values. References are left to the function
 * passed in, which is handed down through these calls. The order of the tests matters, since one
 * text can fit several of them.
 */
#include "Engine/Scene/Values.h"

#include "Engine/Base/Math.h"
#include "Engine/Data/JsonObjects.h"

#include <charconv>

namespace Engine {

namespace {

template<class Number> std::optional<Number> ReadNumber(std::string_view text) {
    Number number{};
    // std::from_chars doesn't accept a leading plus sign.
    if (text.starts_with('+')) text.remove_prefix(1);
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    // The whole text must be used up: "12px" stops after 12 and is refused.
    if (text.empty() || error != std::errc() || end != text.data() + text.size()) return std::nullopt;
    return number;
}

std::vector<std::string_view> SplitAtCommas(std::string_view text) {
    std::vector<std::string_view> parts;
    // "1, 2" gives "1" and "2". A comma at the end adds no part, but "1,,2" has an empty one in
    // the middle. The parts point into `text`.
    while (!text.empty()) {
        std::string_view part = text.substr(0, text.find(','));
        text.remove_prefix(std::min(part.size() + 1, text.size()));
        while (part.starts_with(' ')) part.remove_prefix(1);
        while (part.ends_with(' ')) part.remove_suffix(1);
        parts.push_back(part);
    }
    return parts;
}

// "1,2,3" sets the members in order; a single number sets all members of a vector.
bool ReadMembers(const TypeInfo& type, void* value, std::string_view text, const FindReference& find) {
    auto parts = SplitAtCommas(text);
    // Fewer parts than members are allowed, and the remaining members keep their values; more are
    // refused.
    if (parts.empty() || parts.size() > type.Fields.size()) return false;
    bool isVector = std::all_of(type.Fields.begin(), type.Fields.end(),
                                [](const FieldInfo& field) { return field.Type().Shape == Shape::Float; });
    // Repeats a single number for each member, so that "2" for three floats is read as 2,2,2.
    if (parts.size() == 1 && isVector) parts.resize(type.Fields.size(), parts[0]);
    for (size_t i = 0; i < parts.size(); ++i) {
        if (!ReadValue(type.Fields[i].Type(), type.Fields[i].In(value), parts[i], find)) return false;
    }
    return true;
}

} // namespace

bool ReadValue(const TypeInfo& type, void* value, std::string_view text, const FindReference& find) {
    // Without a `find` function a reference can't be read.
    if (const RefType* ref = FindRefType(type)) return find && find(*ref, value, text);
    // Comes before the test for JSON, so that a text such as "[new]" is stored as it is.
    if (type.Shape == Shape::Text) {
        type.SetText(value, text);
        return true;
    }
    if (text.starts_with('[') || text.starts_with('{')) {
        return FromJson(Json::Parse(text, type.Name), type, value, {.IgnoreCase = true, .Strict = true});
    }
    if (type.FromText) return type.FromText(value, text);
    // If ParseColor refuses the text, it is not lost yet: the switch below tries it by the shape
    // of the type.
    if (type.Key == KeyOf<Color>()) {
        if (auto color = ParseColor(text)) {
            *static_cast<Color*>(value) = *color;
            return true;
        }
    }
    // A rotation is written as three angles in degrees: "0,90,0" is a quarter turn about the y
    // axis.
    if (type.Key == KeyOf<Quaternion>()) {
        Vector3 degrees;
        if (!ReadValue(text, degrees)) return false;
        *static_cast<Quaternion*>(value) = Quaternion::Euler(degrees);
        return true;
    }
    switch (type.Shape) {
    case Shape::Bool:
        if (text != "true" && text != "false") return false;
        type.SetInt(value, text == "true");
        return true;
    case Shape::Int:
        // "3.5" is refused here, because the dot is left over after the 3.
        if (auto number = ReadNumber<int64_t>(text)) {
            type.SetInt(value, *number);
            return true;
        }
        return false;
    case Shape::Float:
        if (auto number = ReadNumber<double>(text)) {
            type.SetFloat(value, *number);
            return true;
        }
        return false;
    case Shape::Enum:
        if (auto number = EnumValue(type, text)) {
            type.SetInt(value, *number);
            return true;
        }
        return false;
    case Shape::Class: return ReadMembers(type, value, text, find);
    case Shape::List: {
        if (!type.Clear || !type.Insert) return false;
        // The new elements replace the old ones. If one fails, those before it stay: "1,x,3" for
        // integers leaves a list with 1 and returns false. An empty text gives an empty list.
        type.Clear(value);
        // The text is split before its elements are read, so an element that contains a comma
        // needs the JSON form.
        for (std::string_view part : SplitAtCommas(text)) {
            AnyValue element(type.ElementType());
            if (!ReadValue(type.ElementType(), element.Get(), part, find) ||
                !type.Insert(value, nullptr, element.Get()))
                return false;
        }
        return true;
    }
    case Shape::Maybe:
        // "none" empties the value even if the element type could read that word. Any other text
        // is read into a newly created element.
        if (text == "none") type.Reset(value);
        return text == "none" || ReadValue(type.ElementType(), type.Emplace(value), text, find);
    default: return false;
    }
}

} // namespace Engine
