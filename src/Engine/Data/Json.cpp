/*
 * Parses JSON text into a tree of Json values, writes trees back as text and gives access to their
 * content. While parsing, rapidjson calls Builder for each value, key and bracket, and Builder
 * adds them to the innermost open list or object; a failure is thrown with its line and column.
 * Write walks the tree the other way and replaces invalid UTF-8 and numbers that JSON can't
 * express. Reading a value of the wrong kind gives a fallback or something empty, whereas the
 * accessors for changing a list or object turn null into one and throw for other kinds.
 */
#include "Engine/Data/Json.h"

#include "Engine/Base/Error.h"

#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wclass-memaccess"
#include <rapidjson/error/en.h>
#include <rapidjson/memorystream.h>
#include <rapidjson/prettywriter.h>
#include <rapidjson/reader.h>
#include <rapidjson/stringbuffer.h>
#pragma GCC diagnostic pop

#include <charconv>

namespace Engine {

namespace {

// Returned by reference for missing members and items, so that a lookup such as json["a"]["b"]
// needs no checks in between.
const Json nullValue;

constexpr const char* HalfCharacter = "An escape names half of a character.";

// Length of the first UTF-8 character in bytes; 0 if it is invalid.
size_t CharacterLength(std::string_view text) {
    // Validate copies what it reads to an output, which isn't needed here.
    struct {
        void Put(char) {}
    } nowhere;
    rapidjson::MemoryStream in(text.data(), text.size());
    // The stream gives 0 at its end, so a character that is cut off there is invalid and nothing
    // behind the text is read.
    return rapidjson::UTF8<>::Validate(in, nowhere) ? in.Tell() : 0;
}

bool IsSound(std::string_view text) {
    // Quick way for plain ASCII, which is always valid UTF-8.
    if (std::all_of(text.begin(), text.end(), [](uint8_t c) { return c < 128; })) return true;
    for (size_t length; !text.empty(); text.remove_prefix(length)) {
        if (!(length = CharacterLength(text))) return false;
    }
    return true;
}

// Replaces invalid UTF-8, such as a name cut within a character: it must not make a whole save unreadable.
std::string Mended(std::string_view text) {
    std::string mended;
    while (!text.empty()) {
        const size_t length = CharacterLength(text);
        mended += length ? text.substr(0, length) : "\uFFFD";
        // Skips a single byte after an error, so that the next valid character is kept. The first
        // two bytes of a character of three thus become two replacement marks.
        text.remove_prefix(std::max<size_t>(length, 1));
    }
    return mended;
}

// Calls f with the text as valid UTF-8.
template<class F> void WithSound(const std::string& text, F&& f) {
    // Valid text is passed on without a copy. A mended one lives only during the call, so f must
    // not keep a reference to it.
    if (IsSound(text)) return f(text);
    f(Mended(text));
}

// SAX handler that builds the tree. Open lists and objects stay in place until they are closed.
struct Builder {
    Json root;
    // The path from the root to the innermost open value. The pointers stay valid although they
    // point into vectors, because only the innermost one grows while its owners wait.
    std::vector<Json*> open;
    const char* refusal = nullptr; // why the handler stopped the parser

    Json* Put(Json value) {
        if (open.empty()) return &(root = std::move(value));
        if (open.back()->IsList()) return &open.back()->Items().emplace_back(std::move(value));
        // Key has already added the member with a null value, which is filled in here.
        return &(open.back()->Members().back().Value = std::move(value));
    }
    bool Open(Json value) {
        // Write calls itself once for each level, so this limit also bounds its use of the stack.
        if (open.size() >= Json::MaxDepth) return Refuse("Nested too deeply.");
        open.push_back(Put(std::move(value)));
        return true;
    }
    bool Refuse(const char* why) {
        // Returning false makes the parser stop with a general error. Parse shows this reason
        // instead.
        refusal = why;
        return false;
    }
    bool Close() {
        open.pop_back();
        return true;
    }

    bool Null() { return Put({}); }
    bool Bool(bool value) { return Put(value); }
    // Receives numbers as text, already checked by the parser.
    bool RawNumber(const char* text, unsigned length, bool) {
        const char* end = text + length;
        int64_t whole = 0;
        uint64_t large = 0;
        double real = 0;
        auto reads = [&](auto& number) {
            auto [stop, error] = std::from_chars(text, end, number);
            return stop == end && error == std::errc();
        };
        // The order keeps integers exact: "12" is an int64_t, 18446744073709551615 only fits the
        // uint64_t, and "1.5" leaves a rest after the 1 and becomes a double.
        if (reads(whole)) return Put(whole);
        if (reads(large)) return Put(large);
        if (reads(real)) return Put(real);
        // std::from_chars reports numbers that are too small and too large alike, so strtod tells
        // them apart: 1e-400 becomes 0, while 1e999 becomes infinity and is refused.
        real = std::strtod(std::string(text, end).c_str(), nullptr); // out of range: 0 or infinity
        return std::isinf(real) ? Refuse("The number is too large.") : Put(real) != nullptr;
    }
    // The parser requires these five handlers but doesn't call them, since its flags send numbers
    // to RawNumber.
    bool Int(int) { return false; }
    bool Uint(unsigned) { return false; }
    bool Int64(int64_t) { return false; }
    bool Uint64(uint64_t) { return false; }
    bool Double(double) { return false; }
    bool String(const char* text, unsigned length, bool) {
        return IsSound({text, length}) ? Put(std::string(text, length)) != nullptr : Refuse(HalfCharacter);
    }
    bool StartObject() { return Open(Json::Object()); }
    bool Key(const char* text, unsigned length, bool) {
        if (!IsSound({text, length})) return Refuse(HalfCharacter);
        // A repeated name is added again, and Find then returns the last one.
        open.back()->Members().push_back({std::string(text, length), {}});
        return true;
    }
    bool EndObject(unsigned) { return Close(); }
    bool StartArray() { return Open(Json::List()); }
    bool EndArray(unsigned) { return Close(); }
};

// Writes the shortest text that reads back as the same number. JSON has no infinity or NaN, so these are written as
// strings.
template<class Writer, class Number> void WriteReal(Writer& writer, Number number) {
    if (!std::isfinite(number)) {
        // Only NaN differs from itself.
        writer.String(number != number ? "NaN" : number > 0 ? "Infinity" : "-Infinity");
        return;
    }
    char text[40];
    // Works on the member's own type: the float 0.1 is written as 0.1, not with the many digits it
    // has as a double. The buffer keeps room for the ending added below.
    char* end = std::to_chars(text, text + 32, number).ptr;
    // Without this, 5.0 would be written as "5" and read back as an integer.
    if (std::string_view(text, end).find_first_of(".e") == std::string_view::npos) {
        *end++ = '.';
        *end++ = '0';
    }
    writer.RawValue(text, end - text, rapidjson::kNumberType);
}

template<class Writer> void Write(Writer& writer, const Json& json) {
    if (json.IsObject()) {
        writer.StartObject();
        for (const JsonMember& member : json.Members()) {
            WithSound(member.Name,
                      [&](const std::string& name) { writer.Key(name.data(), static_cast<unsigned>(name.size())); });
            Write(writer, member.Value);
        }
        writer.EndObject();
    } else if (json.IsList()) {
        writer.StartArray();
        for (const Json& item : json.Items()) Write(writer, item);
        writer.EndArray();
    } else {
        json.Visit([&](const auto& value) {
            using T = std::decay_t<decltype(value)>;
            if constexpr (std::is_same_v<T, bool>)
                writer.Bool(value);
            else if constexpr (std::is_same_v<T, int64_t>)
                writer.Int64(value);
            else if constexpr (std::is_same_v<T, uint64_t>)
                writer.Uint64(value);
            else if constexpr (std::is_floating_point_v<T>)
                WriteReal(writer, value);
            else if constexpr (std::is_same_v<T, std::string>)
                WithSound(value, [&](const std::string& text) {
                    writer.String(text.data(), static_cast<unsigned>(text.size()));
                });
            else
                writer.Null();
        });
    }
}

} // namespace

Json Json::Parse(std::string_view text, std::string_view name) {
    // Skips a byte order mark, which the parser would refuse.
    if (text.starts_with("\xEF\xBB\xBF")) text.remove_prefix(3);
    rapidjson::MemoryStream stream(text.data(), text.size());
    rapidjson::Reader reader;
    Builder builder;
    // The iterative parser doesn't use the call stack for nested values, and numbers arrive as
    // text so that large integers aren't rounded.
    constexpr unsigned flags =
        rapidjson::kParseIterativeFlag | rapidjson::kParseNumbersAsStringsFlag | rapidjson::kParseValidateEncodingFlag;
    auto result = reader.Parse<flags>(stream, builder);
    if (!result) {
        std::string_view before = text.substr(0, result.Offset());
        size_t line = std::count(before.begin(), before.end(), '\n') + 1;
        // Counts bytes from 1. For an error at offset 4 in "{", a line break, two spaces and "x",
        // the last break is at 1, so the column is 4 - 2 + 1 = 3. On the first line npos + 1 wraps
        // to 0.
        size_t column = before.size() - (before.rfind('\n') + 1) + 1;
        throw Error("{0}, line {1}, column {2}: {3}", name, line, column,
                    builder.refusal ? builder.refusal : rapidjson::GetParseError_En(result.Code()));
    }
    return std::move(builder.root);
}

std::string Json::ToText(bool pretty) const {
    rapidjson::StringBuffer buffer;
    if (pretty) {
        rapidjson::PrettyWriter writer(buffer);
        writer.SetIndent(' ', 2);
        Write(writer, *this);
    } else {
        rapidjson::Writer writer(buffer);
        Write(writer, *this);
    }
    return {buffer.GetString(), buffer.GetSize()};
}

Json Json::List(std::vector<Json> items) {
    Json json;
    json.value = std::move(items);
    return json;
}
Json Json::Object(std::initializer_list<JsonMember> members) {
    Json json;
    json.value = std::vector<JsonMember>(members);
    return json;
}
Json Json::Object() { return Object({}); }

std::string_view Json::KindName() const {
    return IsNull()     ? "null"
           : IsBool()   ? "true or false"
           : IsNumber() ? "a number"
           : IsText()   ? "a text"
           : IsList()   ? "a list"
                        : "an object";
}

bool Json::AsBool(bool otherwise) const {
    const bool* found = std::get_if<bool>(&value);
    // There is no conversion: the number 1 gives the fallback.
    return found ? *found : otherwise;
}

int64_t Json::AsInt(int64_t otherwise) const {
    if (auto* whole = std::get_if<int64_t>(&value)) return *whole;
    // Larger values are held at the maximum instead of turning negative.
    if (auto* large = std::get_if<uint64_t>(&value)) return static_cast<int64_t>(std::min<uint64_t>(*large, INT64_MAX));
    if (!IsNumber()) return otherwise;
    double real = AsFloat();
    // Converting a double that doesn't fit is undefined behaviour, so the limits lie slightly
    // inside the range of int64_t. NaN gives 0, and fractions are cut off: 2.9 gives 2.
    return real >= 9.2e18 ? INT64_MAX : real <= -9.2e18 ? INT64_MIN : real == real ? static_cast<int64_t>(real) : 0;
}

uint64_t Json::AsUnsigned(uint64_t otherwise) const {
    if (auto* large = std::get_if<uint64_t>(&value)) return *large;
    // Negative numbers give 0. Real numbers pass through AsInt and so end at INT64_MAX.
    return IsNumber() ? static_cast<uint64_t>(std::max<int64_t>(AsInt(), 0)) : otherwise;
}

double Json::AsFloat(double otherwise) const {
    if (auto* real = std::get_if<double>(&value)) return *real;
    if (auto* single = std::get_if<float>(&value)) return *single;
    if (auto* whole = std::get_if<int64_t>(&value)) return static_cast<double>(*whole);
    // Integers beyond 2^53 may be rounded here.
    if (auto* large = std::get_if<uint64_t>(&value)) return static_cast<double>(*large);
    return otherwise;
}

const std::string& Json::AsText() const {
    // Gives the reference something to refer to if this is no text. Numbers aren't converted.
    static const std::string none;
    const std::string* text = std::get_if<std::string>(&value);
    return text ? *text : none;
}

const std::vector<Json>& Json::Items() const {
    static const std::vector<Json> none;
    auto* items = std::get_if<std::vector<Json>>(&value);
    return items ? *items : none;
}
std::vector<Json>& Json::Items() {
    // A new value can thus be filled without declaring its kind first. Even a mere look through
    // this overload changes null into an empty list.
    if (IsNull()) value = std::vector<Json>();
    if (!IsList()) throw Error("Expected a list, found {0}", KindName());
    return std::get<std::vector<Json>>(value);
}
// The reference is valid until the list grows again.
Json& Json::Add(Json item) { return Items().emplace_back(std::move(item)); }
const Json& Json::operator[](size_t index) const { return index < Items().size() ? Items()[index] : nullValue; }

const std::vector<JsonMember>& Json::Members() const {
    static const std::vector<JsonMember> none;
    auto* members = std::get_if<std::vector<JsonMember>>(&value);
    return members ? *members : none;
}
std::vector<JsonMember>& Json::Members() {
    if (IsNull()) value = std::vector<JsonMember>();
    if (!IsObject()) throw Error("Expected an object, found {0}", KindName());
    return std::get<std::vector<JsonMember>>(value);
}

const Json* Json::Find(std::string_view name) const {
    const std::vector<JsonMember>& members = Members();
    // Searches backwards, so the last of several members with the same name counts.
    for (size_t i = members.size(); i-- > 0;) {
        if (members[i].Name == name) return &members[i].Value;
    }
    return nullptr;
}
const Json& Json::operator[](std::string_view name) const {
    const Json* found = Find(name);
    return found ? *found : nullValue;
}
Json& Json::operator[](std::string_view name) {
    if (Json* found = Find(name)) return *found;
    // A missing member is created as null, ready for an assignment. Adding another member may
    // invalidate the reference. Other kinds than null and objects throw in Members.
    return Members().emplace_back(JsonMember{std::string(name), {}}).Value;
}
bool Json::Remove(std::string_view name) {
    // Asks for the kind first, because Members would turn null into an object and throw for a
    // list. Removes all members of that name.
    return IsObject() && std::erase_if(Members(), [&](const JsonMember& member) { return member.Name == name; }) > 0;
}

bool Json::operator==(const Json& other) const {
    // Numbers stored in different types are compared as doubles, so 1 equals 1.0. Within one type
    // the comparison below is exact. Objects are equal only if their members have the same order.
    if (IsNumber() && other.IsNumber() && value.index() != other.value.index()) return AsFloat() == other.AsFloat();
    return value == other.value;
}

} // namespace Engine
