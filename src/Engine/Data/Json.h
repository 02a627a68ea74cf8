#pragma once
// JSON value, parser and writer, for saves, table cells and answers of services. Members keep their order, also through
// files, since results of the game depend on it.
//
//     Json json = Json::Parse(R"({"Id": "Arthur", "Level": 3})", "hero.json");
//     int64_t level = json["Level"].AsInt();
//     json["Skills"].Add("Slash");
//     std::string text = json.ToText();
//
// JsonObjects.h converts objects to JSON and back.

namespace Engine {

class Json;

// A member of an object. (A template, so that Json can hold a list of members before it is complete.)
template<class T> struct NamedValue {
    std::string Name;
    T Value;
    bool operator==(const NamedValue&) const = default;
};
using JsonMember = NamedValue<Json>;

class Json {
public:
    static constexpr int MaxDepth = 128; // nesting; deeper texts are rejected

    Json() = default; // null
    Json(std::nullptr_t) {}
    template<class T>
    requires std::is_arithmetic_v<T> Json(T number) {
        if constexpr (std::is_same_v<T, bool> || std::is_same_v<T, float>)
            value = number;
        else if constexpr (std::is_floating_point_v<T>)
            value = static_cast<double>(number);
        else if constexpr (std::is_unsigned_v<T> && sizeof(T) == 8)
            value = static_cast<uint64_t>(number);
        else
            value = static_cast<int64_t>(number);
    }
    Json(const char* text) : value(std::string(text)) {}
    Json(std::string_view text) : value(std::string(text)) {}
    Json(std::string text) : value(std::move(text)) {}
    static Json List(std::vector<Json> items = {});
    static Json Object(std::initializer_list<JsonMember> members);
    static Json Object();

    // Throws an Error with name, line and column for invalid JSON.
    static Json Parse(std::string_view text, std::string_view nameForErrors = "JSON");
    std::string ToText(bool pretty = false) const;

    bool IsNull() const { return value.index() == 0; }
    bool IsBool() const { return std::holds_alternative<bool>(value); }
    bool IsNumber() const {
        return IsWhole() || std::holds_alternative<float>(value) || std::holds_alternative<double>(value);
    }
    bool IsWhole() const { return std::holds_alternative<int64_t>(value) || std::holds_alternative<uint64_t>(value); }
    bool IsText() const { return std::holds_alternative<std::string>(value); }
    bool IsList() const { return std::holds_alternative<std::vector<Json>>(value); }
    bool IsObject() const { return std::holds_alternative<std::vector<JsonMember>>(value); }
    std::string_view KindName() const; // "a number", "an object", for error messages

    // Numbers convert to each other and saturate. Other kinds return `otherwise`.
    bool AsBool(bool otherwise = false) const;
    int64_t AsInt(int64_t otherwise = 0) const;
    uint64_t AsUnsigned(uint64_t otherwise = 0) const;
    double AsFloat(double otherwise = 0) const;
    const std::string& AsText() const; // empty for other kinds

    // Lists. Other kinds have no items; adding to null makes it a list.
    const std::vector<Json>& Items() const;
    std::vector<Json>& Items();
    Json& Add(Json item);
    const Json& operator[](size_t index) const; // null beyond the end

    // Objects. Other kinds have no members; adding a member to null makes it an object.
    const std::vector<JsonMember>& Members() const;
    std::vector<JsonMember>& Members();
    const Json* Find(std::string_view name) const; // null if missing; the last one of duplicates
    Json* Find(std::string_view name) { return const_cast<Json*>(std::as_const(*this).Find(name)); }
    bool Has(std::string_view name) const { return Find(name) != nullptr; }
    const Json& operator[](std::string_view name) const; // a null value if missing
    Json& operator[](std::string_view name);             // added if missing
    const Json& operator[](const char* name) const { return (*this)[std::string_view(name)]; }
    Json& operator[](const char* name) { return (*this)[std::string_view(name)]; }
    bool Remove(std::string_view name);

    size_t Size() const { return IsObject() ? Members().size() : Items().size(); }
    bool operator==(const Json& other) const; // numbers by value, members in order

    // std::visit over the C++ value: std::monostate for null, bool, a number, std::string, the items or the members.
    template<class F> decltype(auto) Visit(F&& f) const { return std::visit(std::forward<F>(f), value); }

private:
    std::variant<std::monostate, bool, int64_t, uint64_t, float, double, std::string, std::vector<Json>,
                 std::vector<JsonMember>>
        value;
};

} // namespace Engine
