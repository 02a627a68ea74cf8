// Parses CSV cells by type: numbers, lists, maps, pairs, colours, enums, dates.

#include "Engine/Data/CsvCells.h"
#include "Engine/Base/Math.h"

#include <charconv>

namespace Engine {

namespace {

// Built on first use, so a converter can be registered while other globals are still being
// initialised.
std::unordered_map<TypeKey, CellConverter>& Converters() {
    static std::unordered_map<TypeKey, CellConverter> converters;
    return converters;
}

std::string_view Trim(std::string_view text) {
    while (!text.empty() && (text.front() == ' ' || text.front() == '\t')) text.remove_prefix(1);
    while (!text.empty() && (text.back() == ' ' || text.back() == '\t')) text.remove_suffix(1);
    return text;
}

template<class Number> bool Parse(std::string_view text, Number& number) {
    // std::from_chars accepts a minus sign but no plus sign, so "+5" is read as "5".
    if (text.starts_with('+')) text.remove_prefix(1);
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    // The number must reach the end of the text: "12a" stops at the "a" and fails. An empty text
    // fails too, so callers test for it before they call.
    return error == std::errc() && end == text.data() + text.size();
}

bool ReadInt(const TypeInfo& type, void* value, std::string_view cell) {
    int64_t number = 0;
    cell = Trim(cell);
    // Only eight-byte unsigned members can hold more than an int64_t. Their bits travel in it
    // unchanged: 18446744073709551615 is passed on as -1.
    if (type.Unsigned && type.Size == 8) {
        uint64_t large = 0;
        if (!cell.empty() && !Parse(cell, large)) return false;
        number = static_cast<int64_t>(large);
    } else if (!cell.empty() && !Parse(cell, number)) {
        return false;
    }
    // The member is written before the range is known. After a false result its content means
    // nothing, and the caller has to reset it.
    type.SetInt(value, number);
    return type.GetInt(value) == number; // otherwise it is out of range
}

bool ReadFloat(const TypeInfo& type, void* value, std::string_view cell) {
    double number = 0;
    cell = Trim(cell);
    // std::from_chars also reads "inf" and "nan", which a table must not bring into a member.
    if (!cell.empty() && (!Parse(cell, number) || !std::isfinite(number))) return false;
    type.SetFloat(value, number);
    return true;
}

bool ReadBool(const TypeInfo& type, void* value, std::string_view cell) {
    cell = Trim(cell);
    bool yes = cell == "TRUE" || cell == "true" || cell == "True" || cell == "1";
    type.SetInt(value, yes);
    // An unknown word such as "yes" has stored false by now, but is still refused.
    return yes || cell.empty() || cell == "FALSE" || cell == "false" || cell == "False" || cell == "0";
}

bool ReadEnum(const TypeInfo& type, void* value, std::string_view cell) {
    cell = Trim(cell);
    // An empty cell is the number 0, whether or not the enum has a name for it. An unknown name
    // leaves the value untouched.
    std::optional<int64_t> number = cell.empty() ? 0 : EnumValue(type, cell);
    if (number) type.SetInt(value, *number);
    return number.has_value();
}

// A pair "a:b".
bool ReadPair(const TypeInfo& first, void* one, const TypeInfo& second, void* two, std::string_view cell) {
    // Splits at the first colon, so "a:b:c" is the pair "a" and "b:c". If the second half is
    // invalid, the first has already been written.
    size_t colon = cell.find(':');
    return colon != std::string_view::npos && ReadCell(first, one, Trim(cell.substr(0, colon))) &&
           ReadCell(second, two, Trim(cell.substr(colon + 1)));
}

// Calls f for each part of "a,b,c" until it returns false. An empty part is an error, since it must be a typing
// mistake.
template<class F> bool EachPart(std::string_view cell, F&& f) {
    cell = Trim(cell);
    while (!cell.empty()) {
        size_t comma = cell.find(',');
        std::string_view part = Trim(cell.substr(0, comma));
        // Refuses a trailing comma, as in "a,", which would otherwise leave an empty rest and end
        // the loop as a success. Without a comma, npos + 1 wraps to 0, which is never the size
        // here.
        if (part.empty() || comma + 1 == cell.size() || !f(part)) return false;
        cell.remove_prefix(comma == std::string_view::npos ? cell.size() : comma + 1);
    }
    return true;
}

bool ReadList(const TypeInfo& type, void* list, std::string_view cell) {
    const TypeInfo& element = type.ElementType();
    // A type that lacks these functions can't be filled part by part, so the cell counts as
    // invalid.
    if (!type.Insert || !type.Clear || !element.Construct) return false;
    type.Clear(list);
    if (cell.empty()) return true;
    // One value serves all parts and is overwritten by each. Parts inserted before an invalid one
    // stay in the list, so a false result leaves it half filled.
    AnyValue value(element);
    CellReader read = CellReaderOf(element);
    return EachPart(cell, [&](std::string_view part) {
        return read(element, value.Get(), part) && type.Insert(list, nullptr, value.Get());
    });
}

bool ReadMap(const TypeInfo& type, void* map, std::string_view cell) {
    const TypeInfo &keyType = type.KeyType(), &element = type.ElementType();
    if (!element.Construct) return false;
    type.Clear(map);
    if (cell.empty()) return true;
    AnyValue key(keyType), value(element);
    return EachPart(cell, [&](std::string_view part) {
        // Insert also returns false for a key that is already there, which makes the whole cell
        // invalid.
        return ReadPair(keyType, key.Get(), element, value.Get(), part) && type.Insert(map, key.Get(), value.Get());
    });
}

// A pair "a:b", a colour, or numbers in the order of the members, "9,8". An empty cell leaves a vector at its default.
bool ReadClass(const TypeInfo& type, void* value, std::string_view cell) {
    cell = Trim(cell);
    // An empty cell leaves both halves as they are, so the caller must pass a fresh object to get
    // defaults.
    if (type.Fields.size() == 2 && type.Fields[0].Name == "Item1") {
        const FieldInfo &one = type.Fields[0], &two = type.Fields[1];
        return cell.empty() || ReadPair(one.Type(), one.In(value), two.Type(), two.In(value), cell);
    }
    // Without a comma the cell is a colour in text form; with one it falls through to the list of
    // numbers below.
    if (type.Key == KeyOf<Color>() && cell.find(',') == std::string_view::npos) {
        std::optional<Color> color = cell.empty() ? Color() : ParseColor(cell);
        if (color) *static_cast<Color*>(value) = *color;
        return color.has_value();
    }
    size_t next = 0;
    bool fits = EachPart(cell, [&](std::string_view part) {
        // Refuses a number too many, and classes with a member that is no floating-point number.
        if (next == type.Fields.size() || type.Fields[next].Type().Shape != Shape::Float) return false;
        const FieldInfo& field = type.Fields[next++];
        return ReadFloat(field.Type(), field.In(value), part);
    });
    // All members or none: "9,8" for three members fails, though two of them are written by then.
    return fits && (next == 0 || next == type.Fields.size());
}

bool ReadMaybe(const TypeInfo& type, void* value, std::string_view cell) {
    bool empty = Trim(cell).empty();
    // The inner value has to exist before it can be parsed into. If that fails, the reset below
    // removes it again, while a blank cell validly means no value.
    if (!empty && ReadCell(type.ElementType(), type.Emplace(value), cell)) return true;
    type.Reset(value);
    return empty;
}

// Types with a text form, such as dates.
bool ReadOther(const TypeInfo& type, void* value, std::string_view cell) {
    cell = Trim(cell);
    return type.FromText && (cell.empty() || type.FromText(value, cell));
}

} // namespace

void SetCellConverter(TypeKey type, CellConverter converter) {
    if (converter)
        Converters()[type] = std::move(converter);
    else
        Converters().erase(type);
}

bool HasCellConverter(TypeKey type) { return Converters().contains(type); }

CellReader CellReaderOf(const TypeInfo& type) {
    // A CellReader is a plain function pointer and can't carry the converter, so it looks it up
    // again for each cell. The converter must stay registered while such a reader is in use, as
    // at() throws otherwise.
    if (HasCellConverter(type.Key)) {
        return [](const TypeInfo& type, void* value, std::string_view cell) {
            return Converters().at(type.Key)(value, cell);
        };
    }
    switch (type.Shape) {
    case Shape::Text:
        // Text is passed on untrimmed, unlike numbers and names.
        return [](const TypeInfo& type, void* value, std::string_view cell) {
            type.SetText(value, cell);
            return true;
        };
    case Shape::Int: return ReadInt;
    case Shape::Float: return ReadFloat;
    case Shape::Bool: return ReadBool;
    case Shape::Enum: return ReadEnum;
    case Shape::List: return ReadList;
    case Shape::Map: return ReadMap;
    case Shape::Class: return ReadClass;
    case Shape::Maybe: return ReadMaybe;
    default: return ReadOther;
    }
}

bool ReadCell(const TypeInfo& type, void* value, std::string_view cell) {
    return CellReaderOf(type)(type, value, cell);
}

} // namespace Engine
